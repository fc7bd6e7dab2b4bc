import { useState } from "react";
import { Skeleton } from "@/design/controls/Skeleton";
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { radius, typography } from "@/design/theme/tokens";
import { extractLinks } from "@/domain";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./LinkPreview.module.css";
import { PreviewPicture } from "./PreviewPicture";
import type { LinkPreview } from "./parseLinkPreview";
import { useLinkPicture, useLinkPreviewResult } from "./useLinkPreview";

/** Its usual colour is that of the row's ground. */
const SKELETON = { background: "color-mix(in srgb, currentColor 12%, transparent)" };

function ComposerLinkPending({ url }: { url: string }) {
  const { strings } = useAppLanguage();
  const host = extractLinks(url)[0]?.host ?? url;
  return (
    <div
      role="img"
      aria-busy
      aria-label={`${strings.linkPreviewLoading}: ${host}`}
      className={styles.row}
      data-testid="composer-link-loading"
    >
      <Skeleton width={48} height={48} radius={radius.sm} style={SKELETON} />
      <span className={styles.loadingWords}>
        <Text variant="caption" color="textSecondary" lines={1} cap={1.4}>
          {host}
        </Text>
        <Skeleton width="75%" height={typography.footnote.lineHeight - 4} style={SKELETON} />
      </span>
    </div>
  );
}

function PreviewRow({ preview, onDismiss }: { preview: LinkPreview; onDismiss(): void }) {
  const { strings } = useAppLanguage();
  const { site, title, image, icon = false } = preview;
  const picture = useLinkPicture(image);
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset is for the fields of a form
    <div
      role="group"
      aria-label={[site, title].filter(Boolean).join(". ")}
      className={styles.previewRow}
      data-testid="composer-link-preview"
    >
      {picture !== null && (
        <PreviewPicture key={image} picture={picture} whole={icon} className={styles.small} />
      )}
      <span className={styles.words}>
        {site && (
          <Text dir="auto" variant="caption" color="textSecondary" lines={1} cap={1.4}>
            {site}
          </Text>
        )}
        {title && (
          <Text dir="auto" variant="footnoteStrong" color="textPrimary" lines={2} cap={1.4}>
            {title}
          </Text>
        )}
      </span>
      <Pressable
        label={strings.hideLinkPreview}
        hitSlop={12}
        className={styles.dismiss}
        onPress={onDismiss}
        testID="composer-link-preview-dismiss"
      >
        <NativeControlIcon name="close" size={12} />
      </Pressable>
    </div>
  );
}

interface ComposerLinkPreviewProps {
  url: string;
  /** The link is still being typed: nothing is fetched for it. */
  pending: boolean;
  onDismiss(): void;
}

/** The preview of the link that is being written. The one before stays while a new address loads. */
export function ComposerLinkPreview({ url, pending, onDismiss }: ComposerLinkPreviewProps) {
  const { preview, done } = useLinkPreviewResult(pending ? null : url);
  const [last, setLast] = useState(preview);
  if (done && preview !== last) setLast(preview);
  const shown = done ? preview : last;
  if (shown) return <PreviewRow preview={shown} onDismiss={onDismiss} />;
  return pending || !done ? <ComposerLinkPending url={url} /> : null;
}
