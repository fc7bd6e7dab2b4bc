/*
 * Shows one line of selectable text and pads its bottom with what floatingBottom makes of the
 * window's bottom inset and the medium spacing, using the composer dock's stylesheet.
 */
import { floatingBottom } from "@/design/floatingBottom";
import { Text } from "@/design/Text";
import { spacing } from "@/design/theme/tokens";
import { useStore } from "@/lib/useStore";
import { safeAreaInsets } from "@/platform/window";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./ComposerDock.module.css";

/** Stands in the composer's place in an archived conversation. */
export function ArchivedNotice() {
  const { strings } = useAppLanguage();
  // Only the bottom edge counts for this line, whereas ComposerDock takes all four insets.
  const bottomInset = useStore(safeAreaInsets, (insets) => insets.bottom);
  return (
    <Text
      as="p"
      variant="callout"
      color="textSecondary"
      align="center"
      selectable
      className={styles.archived}
      style={{ paddingBottom: floatingBottom(bottomInset, spacing.md) }}
    >
      {strings.archivedConversation}
    </Text>
  );
}
