import { type ReactNode, useRef } from "react";
import { MorphGlassPill } from "@/design/controls/MorphGlassPill";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { css } from "@/design/css";
import { Pressable } from "@/design/Pressable";
import { ProgressiveHeaderBackdrop } from "@/design/panes/ProgressiveHeaderBackdrop";
import { Text } from "@/design/Text";
import { spacing } from "@/design/theme/tokens";
import { useTheme } from "@/design/theme/useTheme";
import { useStore } from "@/lib/useStore";
import { fontScale, safeAreaInsets } from "@/platform/window";
import type { Tag } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { TitledTags } from "../../shared/TagChip";
import { titleContent } from "../../shared/titleContent";
import { useHeightReport } from "../useHeightReport";
import styles from "./ConversationHeader.module.css";

/** The least height of the main row, without the safe area above it. */
export const CONVERSATION_HEADER_HEIGHT = 56;
const TITLE_CAP = 2;

interface TitleProps {
  title: string;
  duplicated?: boolean;
  tags?: readonly Tag[];
  /** Makes the title a button. */
  onPressTitle?: () => void;
}

interface ConversationHeaderProps extends TitleProps {
  onBack: () => void;
  /** Controls for the pill at the right. */
  actions?: ReactNode;
  /** A strip under the main row. */
  below?: ReactNode;
  /** The header is only the grip and name of a card that has been pulled down. */
  contextRevealed?: boolean;
  /** The whole height, with the safe area and the strip. */
  onHeightChange?: (height: number) => void;
}

function Title({ title, duplicated, tags, onPressTitle }: TitleProps) {
  const { strings } = useAppLanguage();
  return (
    <div className={styles.title}>
      <TitledTags
        as="h1"
        variant="title"
        title={title}
        tags={tags}
        duplicatedTag={duplicated && "header-duplicated-tag"}
      />
      {/* Over the heading, not around it: a button would hide it from the list of headings. */}
      {onPressTitle && (
        <Pressable
          label={strings.openChatPanel}
          className="fill"
          testID="conversation-title-button"
          onPress={onPressTitle}
        />
      )}
    </div>
  );
}

function CardTitle({ title }: { title: string }) {
  return (
    <div className={styles.cardTitle} data-testid="temporal-header-center">
      <span className={styles.grip} aria-hidden data-testid="temporal-close-grip" />
      <Text variant="headline" cap={TITLE_CAP} lines={1} testID="temporal-card-title">
        {titleContent(title)}
      </Text>
    </div>
  );
}

/** Floats over the top of its positioned parent. */
export function ConversationHeader({
  onBack,
  actions,
  below,
  contextRevealed = false,
  onHeightChange,
  ...title
}: ConversationHeaderProps) {
  const { strings } = useAppLanguage();
  const insets = useStore(safeAreaInsets);
  const scale = Math.min(useStore(fontScale), TITLE_CAP);
  const titleHeight = Math.ceil(useTheme().type.title.lineHeight * scale);
  const header = useRef<HTMLElement>(null);
  useHeightReport(header, onHeightChange);

  const row = css({
    minHeight: Math.max(CONVERSATION_HEADER_HEIGHT, titleHeight + spacing.lg),
    paddingLeft: Math.max(insets.left, spacing.sm),
    paddingRight: Math.max(insets.right, spacing.sm),
  });
  return (
    <header
      ref={header}
      className={styles.header}
      style={{ paddingTop: insets.top }}
      data-testid="conversation-header"
    >
      <ProgressiveHeaderBackdrop withTrack={!contextRevealed && Boolean(below)} />
      <div className={styles.row} style={row}>
        {contextRevealed ? (
          <CardTitle title={title.title} />
        ) : (
          <>
            <NativeGlassButton symbol="back" label={strings.back} onPress={onBack} />
            <Title {...title} />
            {actions && (
              <MorphGlassPill control className={styles.actions} testID="conversation-header-actions">
                {actions}
              </MorphGlassPill>
            )}
          </>
        )}
      </div>
      {!contextRevealed && below && <div className={styles.below}>{below}</div>}
    </header>
  );
}
