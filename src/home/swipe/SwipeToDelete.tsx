/*
 * Draws a row whose content slides aside to uncover its actions, and ties it to the sliding row
 * that owns the motion, the phase and the deletion. Gestures and buttons go to that object; its
 * phase comes back through a store and decides what is rendered, while its offset reaches the
 * styles as `--slide`.
 */
import { type ReactNode, useEffect, useRef, useState } from "react";
import { animatedStyle } from "@/design/animation/useAnimatedValue";
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable } from "@/design/Pressable";
import { together } from "@/lib/listen";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useStore } from "@/lib/useStore";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./SwipeToDelete.module.css";
import { createSlidingRow } from "./slidingRow";
import { SWIPE_ACTION_WIDTH } from "./swipeOutcome";

const ACTION_SIZE = { width: SWIPE_ACTION_WIDTH };

interface SwipeToDeleteProps {
  children: ReactNode;
  /** Answers whether the item was deleted; if not, the row slides back. */
  onDelete: () => Promise<boolean>;
  onArchive?: () => void;
  /** Chooses the label of the archive action. */
  archived?: boolean;
  testID?: string;
}

/** A row that a finger slides to the right, to uncover Archive and Delete. A new `key` starts it closed. */
export function SwipeToDelete({
  children,
  onDelete,
  onArchive,
  archived = false,
  testID,
}: SwipeToDeleteProps) {
  const { strings } = useAppLanguage();
  const container = useRef<HTMLDivElement>(null);
  // The row below is created once and keeps this callback for life, so it has to lead to the
  // `onDelete` of the latest render.
  const deleteItem = useLatestCallback(onDelete);
  // The resting offset is fixed at the first render: two action widths with `onArchive`, one
  // without.
  const [row] = useState(() => createSlidingRow(SWIPE_ACTION_WIDTH * (onArchive ? 2 : 1), deleteItem));
  const phase = useStore(row.phase);
  const slides = animatedStyle([row.translate], () => ({ "--slide": `${row.translate.get()}px` }));

  useEffect(() => {
    // Vacating on unmount keeps the app-wide reference to the open row from pointing at one that
    // is gone.
    if (container.current) return together(row.attach(container.current), row.vacate);
  }, [row]);

  // The actions exist only while the row isn't closed, and stay inert until it is open, so a
  // half-uncovered button takes no press or focus. An open row's content lies under a layer that
  // closes it on a click.
  return (
    <div ref={container} className={styles.container} data-phase={phase} data-testid={testID}>
      {phase !== "closed" && (
        <div ref={slides} className={styles.actions} inert={phase !== "open"}>
          {onArchive && (
            <Pressable
              className={styles.archive}
              style={ACTION_SIZE}
              label={archived ? strings.unarchive : strings.archive}
              testID="swipe-archive-action"
              onPress={() => {
                row.close();
                onArchive();
              }}
            >
              <NativeControlIcon name="archive" size={22} />
            </Pressable>
          )}
          <Pressable
            className={styles.delete}
            style={ACTION_SIZE}
            label={strings.delete}
            testID="swipe-delete-action"
            onPress={row.pressDelete}
          >
            <NativeControlIcon name="delete" size={22} />
          </Pressable>
        </div>
      )}
      <div ref={slides} className={styles.content}>
        {children}
        {phase === "open" && (
          <div className="fill" aria-hidden data-testid="swipe-delete-dismiss" onClick={row.close} />
        )}
      </div>
    </div>
  );
}
