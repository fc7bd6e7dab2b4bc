import { useState } from "react";
import { classes } from "@/design/css";
import { MessageMenuTrigger } from "@/design/menus/MessageMenuTrigger";
import { Text } from "@/design/Text";
import type { ColorRole } from "@/design/theme/colorRoles";
import { radius as radii } from "@/design/theme/tokens";
import { openWebAddress } from "@/platform/links";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./LinkPreview.module.css";
import { previewsOutOfReach } from "./linkPreviewCache";
import { PreviewPicture } from "./PreviewPicture";
import { useLinkPicture, useLinkPreviewResult } from "./useLinkPreview";

/** A narrower icon would be blurred. */
const LEAST_ICON_WIDTH = 48;

interface LinkPreviewCardProps {
  url: string;
  /** It lies on one of the user's own bubbles. */
  own: boolean;
  textColor: ColorRole;
  secondaryColor: ColorRole;
  radius?: number;
}

/** What a message's link leads to. Its long press is the message's. */
export function LinkPreviewCard({
  url,
  own,
  textColor,
  secondaryColor,
  radius = radii.md,
}: LinkPreviewCardProps) {
  const { strings } = useAppLanguage();
  const { preview, done } = useLinkPreviewResult(url);
  const picture = useLinkPicture(preview?.image ?? null);
  // Offline, every link that scrolls into view would open a box only to close it again.
  const [outOfReach] = useState(previewsOutOfReach);
  const look = { className: classes(styles.card, own && styles.own), style: { borderRadius: radius } };

  if (!preview) {
    if (done || outOfReach) return null;
    return (
      <div {...look} className={classes(look.className, styles.pending)} data-testid="link-preview-pending" />
    );
  }

  const { site, title, description, image, icon } = preview;
  return (
    <MessageMenuTrigger
      feedback="opacity"
      {...look}
      role="link"
      label={[site, title, description].filter(Boolean).join(". ")}
      hint={strings.openLink}
      onPress={() => openWebAddress(preview.url)}
      testID="link-preview"
    >
      {!icon && picture !== null && (
        <PreviewPicture
          key={image}
          picture={picture}
          whole={false}
          className={styles.wide}
          testID="link-preview-image"
        />
      )}
      <span className={styles.cardRow}>
        {icon && picture !== null && (!picture || picture.width >= LEAST_ICON_WIDTH) && (
          <PreviewPicture
            key={image}
            picture={picture}
            whole
            className={styles.icon}
            testID="link-preview-icon"
          />
        )}
        <span className={styles.words}>
          {site && (
            <Text dir="auto" variant="caption" color={secondaryColor} lines={1} cap={1.5}>
              {site}
            </Text>
          )}
          {title && (
            <Text dir="auto" variant="calloutStrong" color={textColor} lines={2} cap={1.6}>
              {title}
            </Text>
          )}
          {description && (
            <Text dir="auto" variant="footnote" color={secondaryColor} lines={2} cap={1.6}>
              {description}
            </Text>
          )}
        </span>
      </span>
    </MessageMenuTrigger>
  );
}
