import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import type { MenuAction } from "@/design/menus/menuAction";
import { NativeGlassMenu } from "@/design/menus/NativeGlassMenu";
import { Text } from "@/design/Text";
import { splitGraphemes } from "@/domain";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./bars.module.css";

/** Enough for a file's ending and a number before it. */
const KEPT_END = 9;

interface ViewerTopBarProps {
  title?: string;
  subtitle?: string;
  /** From 1. The count shows only with several pages. */
  page: number;
  pageCount: number;
  editLabel: string;
  menu: readonly MenuAction[];
  onClose: () => void;
  onEdit: (() => void) | undefined;
  onMenu: (id: string) => void;
}

/** A title that is too long loses its middle. */
function Title({ text }: { text: string }) {
  const graphemes = splitGraphemes(text);
  return (
    <div
      role="heading"
      aria-level={1}
      aria-label={text}
      dir="auto"
      className={styles.title}
      data-testid="viewer-title"
    >
      <span className={styles.titleStart}>{graphemes.slice(0, -KEPT_END).join("")}</span>
      <span>{graphemes.slice(-KEPT_END).join("")}</span>
    </div>
  );
}

export function ViewerTopBar(props: ViewerTopBarProps) {
  const { title, subtitle, page, pageCount, editLabel, menu, onClose, onEdit, onMenu } = props;
  const { strings } = useAppLanguage();
  return (
    <div className={styles.topBar} data-testid="viewer-top-bar">
      <NativeGlassButton
        symbol="close"
        label={strings.closeViewer}
        testID="media-viewer-close"
        onPress={onClose}
      />
      <div className={styles.heading}>
        {title && <Title text={title} />}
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
