/*
 * The bar above the pages: a close button, the heading with its page count, then the edit button
 * and the menu. It holds no state; what it shows comes from the props, and presses go back through
 * the callbacks. A missing title, subtitle or edit callback, or an empty menu, simply leaves its
 * part out.
 */
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { FileName } from "@/design/FileName";
import type { MenuAction } from "@/design/menus/menuAction";
import { NativeGlassMenu } from "@/design/menus/NativeGlassMenu";
import { Text } from "@/design/Text";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./bars.module.css";

interface ViewerTopBarProps {
  title?: string;
  subtitle?: string;
  /** From 1. The count shows only with several pages. */
  page: number;
  pageCount: number;
  editLabel: string;
  menu: readonly MenuAction[];
  onClose: () => void;
  /**
   * Undefined hides the edit button, and `editLabel` then goes unused.
   */
  onEdit: (() => void) | undefined;
  /**
   * Gets the id of the chosen entry of `menu`.
   */
  onMenu: (id: string) => void;
}

export function ViewerTopBar(props: ViewerTopBarProps) {
  const { title, subtitle, page, pageCount, editLabel, menu, onClose, onEdit, onMenu } = props;
  const { strings } = useAppLanguage();
  // The count is written twice: on page 2 of 5, "2 / 5" is for the eye and hidden from screen
  // readers, which get the same numbers with a word between them. With neither an edit button nor
  // a menu, an empty span stands at the end in their place.
  return (
    <div className={styles.topBar} data-testid="viewer-top-bar">
      <NativeGlassButton
        symbol="close"
        label={strings.closeViewer}
        testID="media-viewer-close"
        onPress={onClose}
      />
      <div className={styles.heading}>
        {title && (
          <FileName
            as="h1"
            name={title}
            lines={1}
            variant="footnoteStrong"
            className={styles.title}
            testID="viewer-title"
          />
        )}
        {subtitle && (
          <Text variant="caption" color="textSecondary" lines={1} testID="viewer-subtitle">
            {subtitle}
          </Text>
        )}
        {pageCount > 1 && (
          <Text role="status" variant="caption" color="textSecondary" className={styles.count}>
            <span aria-hidden data-testid="media-viewer-count">{`${page} / ${pageCount}`}</span>
            <span className="visually-hidden">{`${page} ${strings.viewerCountOf} ${pageCount}`}</span>
          </Text>
        )}
      </div>
      {onEdit && <NativeGlassButton symbol="draw" label={editLabel} testID="viewer-edit" onPress={onEdit} />}
      {menu.length > 0 && (
        <NativeGlassMenu label={strings.viewerMore} actions={menu} testID="viewer-more" onAction={onMenu} />
      )}
      {!onEdit && menu.length === 0 && <span className={styles.balance} />}
    </div>
  );
}
