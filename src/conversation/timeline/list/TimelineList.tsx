import {
  type ReactNode,
  type Ref,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from "react";
import { flushSync } from "react-dom";
import { classes } from "@/design/css";
import { layoutMotionRef } from "@/design/motion/layoutMotion";
import { together } from "@/lib/listen";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { ViewportScrollView } from "../scroll/ViewportScrollView";
import { createListDriver, type ListDriver } from "./listDriver";
import type { ListListener, TimelineListHandle } from "./listTypes";
import { attachRowFocus } from "./rowFocus";
import styles from "./TimelineList.module.css";

/** Drawn before anything is measured. A phone shows about as many. */
const FIRST_ROWS = 6;

interface TimelineListProps<Item> {
  items: readonly Item[];
  /** Whether more of them may come before the first. */
  hasOlder: boolean;
  /** Its last element is the row's body: what stands before it may come and go without moving the body. */
  draw(item: Item, index: number): ReactNode;
  header?: ReactNode;
  footer?: ReactNode;
  empty?: ReactNode;
  /** The heights hidden under a header and a dock, which a focused row stays clear of. */
  insets: { top: number; bottom: number };
  /** A new listener starts the list anew. */
  listener: ListListener;
  hidden?: boolean;
  testID?: string;
  ref?: Ref<TimelineListHandle>;
}

/** The indices of the wanted rows that still exist, in the list's order. */
function indicesOf(keys: readonly string[], wanted: readonly string[], kept: string | null): number[] {
  const mounted = new Set([...wanted, kept]);
  const indices: number[] = [];
  keys.forEach((key, index) => {
    if (mounted.has(key)) indices.push(index);
  });
  return indices;
}

/** A list that starts at its end, mounts only the rows around the viewport, and never moves those in view. */
export function TimelineList<Item extends { id: string }>(props: TimelineListProps<Item>) {
  const { items, hasOlder, draw, header, footer, empty, insets, listener, hidden, testID, ref } = props;
  // The driver takes a new list of keys for a change of rows.
  const keys = useMemo(() => items.map((item) => item.id), [items]);
  const [wanted, setWanted] = useState<readonly string[]>(() => keys.slice(-FIRST_ROWS));
  const [kept, setKept] = useState<string | null>(null);
  const scrollerRef = useRef<HTMLDivElement>(null);
  const running = useRef<{ driver: ListDriver; onRowsChanged(): void }>(null);
  const latest = useLatestCallback(() => ({ keys, insets }));

  useLayoutEffect(() => {
    const scroller = scrollerRef.current as HTMLElement;
    const [room, content] = scroller.children as Iterable<HTMLElement>;
    if (!room || !content) return;
    const [header, , rows, , footer] = content.children as Iterable<HTMLElement>;
    if (!header || !rows || !footer) return;
    const mount = (next: readonly string[]) => flushSync(() => setWanted(next));
    const driver = createListDriver({ scroller, room, content, header, rows, footer }, mount, listener);
    const focus = attachRowFocus({
      scroller,
      rows,
      list: driver.handle,
      keys: () => latest().keys,
      insets: () => latest().insets,
      keep: (key, now) => (now ? flushSync(() => setKept(key)) : setKept(key)),
    });
    running.current = { driver, onRowsChanged: focus.onRowsChanged };
    return together(driver.dispose, focus.dispose);
  }, [listener, latest]);
  useImperativeHandle(ref, () => running.current?.driver.handle as TimelineListHandle, [listener]);
  useLayoutEffect(() => {
    running.current?.driver.commit(keys, hasOlder);
    running.current?.onRowsChanged();
  });

  const isEmpty = items.length === 0;
  const gate = <span tabIndex={isEmpty ? -1 : 0} className={styles.gate} />;
  return (
    <ViewportScrollView
      ref={scrollerRef}
      testID={testID}
      tabIndex={-1}
      className={classes(styles.scroller, hidden && styles.hidden)}
      style={{ scrollPaddingTop: insets.top, scrollPaddingBottom: insets.bottom }}
    >
      <div />
      <div className={styles.content}>
        <div>{header}</div>
        {gate}
        <div ref={layoutMotionRef} className={styles.rows}>
          {indicesOf(keys, wanted, kept).map((index) => (
            <div key={keys[index]} data-key={keys[index]} className={styles.row}>
              {draw(items[index] as Item, index)}
            </div>
          ))}
        </div>
        {gate}
        <div className={classes(isEmpty && styles.filling)}>
          {isEmpty && empty}
          {footer}
        </div>
      </div>
    </ViewportScrollView>
  );
}
