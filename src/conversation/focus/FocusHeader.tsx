/*
 * Lays a back button, a preview toggle and a close button over a focus view's list, padded clear
 * of the window's safe area, and measures itself. The measured height leaves through `report` to
 * `onLayout`, which the shell turns into the list's top padding, and to the
 * `FeedbackHeaderContext` callback. Showing or folding the preview changes that height, so the
 * owner decides through `onLayout` whether the list hears of it.
 */
import { type ReactNode, useContext, useLayoutEffect, useRef } from "react";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { ProgressiveHeaderBackdrop } from "@/design/panes/ProgressiveHeaderBackdrop";
import { spacing } from "@/design/theme/tokens";
import { useLaidOutHeight } from "@/design/useLaidOutHeight";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useStore } from "@/lib/useStore";
import { safeAreaInsets } from "@/platform/window";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { FeedbackHeaderContext } from "./contexts";
import styles from "./FocusHeader.module.css";

interface FocusHeaderProps {
  /** Spoken as the heading, not drawn. */
  title: string;
  /**
   * Read out as the toggle's hint. Missing or empty, it gives way to the title.
   */
  countLabel?: string;
  preview?: ReactNode;
  collapsed?: boolean;
  /** Adds the button that folds the preview. */
  onToggleCollapsed?: () => void;
  /** Adds the back button. */
  backLabel?: string;
  closeLabel: string;
  onBack: () => void;
  onClose: () => void;
  onLayout?: (height: number) => void;
}

/** The buttons that float over a focus view's list, with the preview of its lead between them. */
export function FocusHeader({
  title,
  countLabel,
  preview,
  collapsed = false,
  onToggleCollapsed,
  backLabel,
  closeLabel,
  onBack,
  onClose,
  onLayout,
}: FocusHeaderProps) {
  const { strings } = useAppLanguage();
  const { top, left, right } = useStore(safeAreaInsets);
  // The shell hands over `false` when there is nothing to preview, hence the Boolean. A folded
  // preview isn't rendered, though its toggle stays to bring it back.
  const showsPreview = Boolean(preview) && !collapsed;

  const header = useRef<HTMLElement>(null);
  const height = useLaidOutHeight(header, showsPreview);
  const reportHeight = useContext(FeedbackHeaderContext);
  const report = useLatestCallback((laidOut: number) => {
    onLayout?.(laidOut);
    // The top padding alone exceeds the inset, so a height that doesn't is no real layout and is
    // kept from the context. With an inset of 50, a height of 50 stops here and 51 goes on.
    // `onLayout` gets both.
    if (laidOut > top) reportHeight?.(laidOut);
  });
  // In a layout effect, the state that `onLayout` sets is rendered before the paint, so the rows
  // aren't first seen at the old padding. Null means that nothing has been measured yet.
  useLayoutEffect(() => {
    if (height !== null) report(height);
  }, [height, report]);

  return (
    <header
      ref={header}
      className={styles.header}
      style={{
        paddingTop: top + spacing.xs,
        paddingLeft: Math.max(left, spacing.sm),
        paddingRight: Math.max(right, spacing.sm),
      }}
      data-testid="thought-focus-header"
    >
      <ProgressiveHeaderBackdrop />
      {backLabel && (
        <NativeGlassButton symbol="back" label={backLabel} testID="thought-focus-back" onPress={onBack} />
      )}
      {onToggleCollapsed && (
        <NativeGlassButton
          symbol={collapsed ? "chevronDown" : "chevronUp"}
          label={collapsed ? strings.expandPreview : strings.collapseMergePreview}
          hint={countLabel || title}
          testID="focus-preview-toggle"
          onPress={onToggleCollapsed}
        />
      )}
      {!backLabel && !onToggleCollapsed && <div className={styles.balance} />}
      <div className={styles.centre}>
        <h2 className="visually-hidden">{title}</h2>
        {showsPreview && <div data-testid="focus-target-preview">{preview}</div>}
      </div>
      <NativeGlassButton symbol="close" label={closeLabel} testID="thought-focus-close" onPress={onClose} />
    </header>
  );
}
