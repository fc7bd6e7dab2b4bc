/*
 * Keeps a native reveal surface standing around the conversation and, while there is a sheet,
 * fills the slot beneath the lifted card with the lazily loaded preview of the combination. The
 * sheet belongs to the parent; the measured height, the edit mode, whether the text was rewritten
 * and how far the opening has come are held here, per sheet key. The height goes up from the
 * preview, through `revealGeometry`, and comes back as the surface's fraction and the slot's top.
 * A wish to close goes to the parent first; the card returns only when the sheet is marked as
 * closing, and `onClose` then tells that it's over.
 */
import { type ReactNode, useEffect, useId, useState } from "react";
import { leaveEdits } from "@/design/alerts/leaveEdits";
import { classes } from "@/design/css";
import { LazyView, lazyComponent } from "@/design/LazyView";
import { ProgressiveHeaderBackdrop } from "@/design/panes/ProgressiveHeaderBackdrop";
import { useTheme } from "@/design/theme/useTheme";
import { useReduceMotion } from "@/design/useReduceMotion";
import { useReduceTransparency } from "@/design/useReduceTransparency";
import type { MarkedText } from "@/domain";
import { createStore } from "@/lib/store";
import { useStore } from "@/lib/useStore";
import { keyboard } from "@/platform/keyboard/keyboard";
import { systemTimers } from "@/platform/timers";
import { safeAreaInsets } from "@/platform/window";
import { useAppLanguage } from "@/strings/useAppLanguage";
import {
  NativeSurfaceForeground,
  NativeSurfaceHost,
  NativeSurfaceRevealed,
} from "@/surfaces/host/NativeSurfaceHost";
import { RevealCloseScrim } from "@/surfaces/host/RevealCloseScrim";
import { isRewritten, type MergeSheetState } from "../selection/selectionFlow";
import styles from "./MergePreview.module.css";
import { CARD_SCALE, revealGeometry, SLOT_INSET } from "./revealGeometry";

/** The longest that the card waits for its content to be measured. */
const READY_DELAY_MS = 300;

/**
 * Fetched by a dynamic import when it is first needed. If it can't be had, `onMissing` below asks
 * for the sheet to be closed, so that the card doesn't stay lifted over an empty slot.
 */
export const mergeResultPreview = lazyComponent(() =>
  import("./MergeResultPreview").then((module) => module.MergeResultPreview),
);

interface MergePreviewProps {
  sheet: MergeSheetState | null;
  /** The conversation's background, for the card while it is lifted. */
  backdrop: ReactNode;
  onTextChange(draft: MarkedText): void;
  /**
   * Gets the draft as it was typed, not the trimmed text that the bubble shows.
   */
  onConfirm(combined: MarkedText): void;
  /**
   * Only a wish: the sheet stays until the parent marks it as closing.
   */
  onRequestClose(): void;
  /** The card lies in its place again. */
  onClose(): void;
  children: ReactNode;
}

/** What is known of one sheet's showing. */
function useSession(sheet: MergeSheetState | null) {
  // Undefined without a sheet, so the session also starts afresh when a sheet goes, not just when
  // another takes its place.
  const key = sheet?.key;
  const fresh = {
    key,
    contentHeight: null as number | null,
    editing: false,
    /** The text isn't the prefilled one any more. */
    changed: sheet !== null && isRewritten(sheet),
    ready: false,
    opened: false,
  };
  const [held, setHeld] = useState(fresh);
  // Set during the render, so React renders again before anything is painted. This pass already
  // uses `fresh`, and the height or edit mode of the sheet before can't reach the new one.
  if (held.key !== key) setHeld(fresh);
  const session = held.key === key ? held : fresh;
  // Merges into the latest state, not into the `session` of this render, so that two changes
  // within one event both stay.
  const change = (facts: Partial<typeof fresh>) => setHeld((before) => ({ ...before, ...facts }));

  const waits = key !== undefined && !session.ready;
  // The fallback for content that reports no height in time. A height that comes first sets
  // `ready` as well, `waits` turns false and the cleanup calls the timer off; another key starts
  // it anew.
  useEffect(() => {
    if (waits)
      return systemTimers.after(READY_DELAY_MS, () => setHeld((before) => ({ ...before, ready: true })));
  }, [waits, key]);
  return { ...session, change };
}

/**
 * Always stands around the conversation. While there is a sheet, it lifts that as a card and shows the
 * combined message beneath.
 */
export function MergePreview({
  sheet,
  backdrop,
  onTextChange,
  onConfirm,
  onRequestClose,
  onClose,
  children,
}: MergePreviewProps) {
  const { strings } = useAppLanguage();
  const id = useId();
  const { mode } = useTheme();
  const { contentHeight, editing, changed, ready, opened, change } = useSession(sheet);
  const presented = sheet !== null;
  // False as soon as the sheet is closing, while `presented` stays true. The content thus remains
  // mounted until the card has come back down.
  const open = presented && !sheet.closing;
  const interactive = open && sheet.status.kind !== "merging";

  // Followed only while presented: the keyboard changes it on every frame.
  const [laidOutHeight] = useState(() => createStore(0));
  const height = useStore(laidOutHeight, (value) => (presented ? value : 0));
  const insets = useStore(safeAreaInsets);
  // While editing, the last measured height is withheld, as it belongs to the rendered message and
  // not to the editor.
  const { fraction, slotTop } = revealGeometry({ height, insets }, editing ? null : contentHeight);

  // A surface that never came to rest open reports no close.
  const closedEarly = presented && !open && !opened;
  // For example, a sheet that closes 100 ms after it came, with no height reported yet, has never
  // been `ready`: the surface was not told to open, and without this call the parent would wait
  // for `onClose` for good.
  useEffect(() => {
    if (closedEarly) onClose();
  }, [closedEarly, onClose]);

  // Does nothing while the messages are being merged or the card is already on its way back. The
  // grip, the scrim and the preview's own close button all end here, so edits are treated alike
  // whichever is used.
  function requestClose() {
    if (!interactive) return;
    keyboard.dismiss();
    leaveEdits(changed, onRequestClose);
  }

  // Two hooks are called within these props, so the element has to be built on every render, sheet
  // or not. A gesture that commits to "closed" merely calls `requestClose`; `open` itself follows
  // the sheet.
  const host = (
    <NativeSurfaceHost
      surface="context-reveal"
      contextId={`${id}:${sheet?.key ?? 0}`}
      open={open && ready}
      revealDirection="up"
      revealFraction={fraction}
      cardScale={CARD_SCALE}
      cornerRadius={24}
      interactiveRegion="grip"
      gestureEnabled={interactive}
      progressEvents="none"
      reducedMotion={useReduceMotion()}
      reducedTransparency={useReduceTransparency()}
      colorScheme={mode}
      className={presented ? styles.presented : styles.clear}
      testID="merge-preview-host"
      onLayout={(size) => laidOutHeight.set(size.height)}
      onCommit={({ to }) => to === "closed" && requestClose()}
      onOpen={() => change({ opened: true })}
      onClose={onClose}
    >
      <NativeSurfaceRevealed
        aria-label={strings.combineMessages}
        className={classes(styles.slot, mode === "dark" && styles.dark)}
        style={{ inset: SLOT_INSET, top: slotTop, paddingBottom: insets.bottom }}
        testID="merge-revealed-slot"
      >
        {sheet && (
          <LazyView
            of={mergeResultPreview}
            onMissing={requestClose}
            key={sheet.key}
            sheet={sheet}
            shown={open && ready}
            editing={editing}
            onEditingChange={(value) => change({ editing: value })}
            onTextChange={(draft) => {
              // Judged by the draft just typed, because `sheet` is still the one from before this
              // edit. `requestClose` hands the answer to `leaveEdits`.
              change({ changed: isRewritten(sheet, draft) });
              onTextChange(draft);
            }}
            onContentHeight={(value) => change({ contentHeight: value, ready: true })}
            onConfirm={onConfirm}
            onClose={requestClose}
          />
        )}
      </NativeSurfaceRevealed>
      <NativeSurfaceForeground className={classes(!presented && styles.clear)} testID="merge-foreground-slot">
        {presented && backdrop}
        {children}
        {interactive && <RevealCloseScrim label={strings.close} onPress={() => opened && requestClose()} />}
      </NativeSurfaceForeground>
    </NativeSurfaceHost>
  );

  return (
    <>
      {host}
      {presented && (
        <div
          className={styles.topEdge}
          style={{ paddingTop: insets.top }}
          data-testid="merge-reveal-top-edge"
        >
          <ProgressiveHeaderBackdrop />
        </div>
      )}
    </>
  );
}
