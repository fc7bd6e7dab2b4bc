import { type ReactNode, useLayoutEffect, useRef } from "react";
import { OrvellineMark } from "@/design/OrvellineMark";
import { ProgressiveHeaderBackdrop } from "@/design/panes/ProgressiveHeaderBackdrop";
import { Text } from "@/design/Text";
import { spacing } from "@/design/theme/tokens";
import { useTheme } from "@/design/theme/useTheme";
import { useStore } from "@/lib/useStore";
import { observeSize } from "@/platform/measure";
import { fontScale, safeAreaInsets } from "@/platform/window";
import styles from "./HomeHeader.module.css";

/** The least height of the header below the safe area. */
export const HOME_HEADER_HEIGHT = 56;

const TITLE_CAP = 2;

interface HomeHeaderProps {
  title: string;
  actions: ReactNode;
  /** The calendar shows, and the home is a card with a grip. */
  contextRevealed: boolean;
  /** Called with every new height, the safe area included. */
  onHeightChange: (height: number) => void;
}

/** Floats over the list, which takes the touches on its empty parts. */
export function HomeHeader({ title, actions, contextRevealed, onHeightChange }: HomeHeaderProps) {
  const header = useRef<HTMLDivElement>(null);
  const insets = useStore(safeAreaInsets);
  const titleHeight = useTheme().type.title.lineHeight * Math.min(useStore(fontScale), TITLE_CAP);

  useLayoutEffect(() => {
    if (header.current) return observeSize(header.current, ({ height }) => onHeightChange(height));
  }, [onHeightChange]);

  return (
    <div ref={header} className={styles.header} style={{ paddingTop: insets.top }} data-testid="home-header">
      <ProgressiveHeaderBackdrop />
      <div
        className={styles.row}
        data-testid={contextRevealed ? "home-reveal-header" : undefined}
        style={{
          minHeight: Math.max(HOME_HEADER_HEIGHT, Math.ceil(titleHeight) + spacing.lg),
          paddingLeft: Math.max(insets.left, spacing.lg),
          paddingRight: Math.max(insets.right, spacing.lg),
        }}
      >
        {contextRevealed ? (
          <span className={styles.grip} aria-hidden data-testid="home-reveal-grip" />
        ) : (
          <>
            <OrvellineMark size={25} />
            <Text as="h1" variant="title" cap={TITLE_CAP} lines={1} className={styles.title}>
              {title}
            </Text>
            {actions}
          </>
        )}
      </div>
    </div>
  );
}
