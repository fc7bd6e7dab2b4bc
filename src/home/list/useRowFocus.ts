import {
  type FocusEvent,
  type KeyboardEvent,
  type RefObject,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { flushSync } from "react-dom";
import { focusedElement } from "@/platform/input/focus";

const PAGE_ROWS = 8;

const STEPS: Record<string, number> = {
  ArrowDown: 1,
  ArrowUp: -1,
  PageDown: PAGE_ROWS,
  PageUp: -PAGE_ROWS,
  End: Infinity,
  Home: -Infinity,
};

function focusRow(list: HTMLElement | null, index: number): HTMLElement | undefined {
  const row = list?.querySelector<HTMLElement>(`[data-index="${index}"] [data-conversation-id]`);
  if (!row) return undefined;
  // The list hides a row until it has measured it, and what is hidden takes no focus.
  row.style.visibility = "visible";
  row.focus({ preventScroll: true });
  row.style.visibility = "";
  return row;
}

/**
 * Makes the list one stop for Tab, with the arrow keys moving inside. The current row must stay mounted.
 * When it goes away with the focus on it, the row that takes its place gets the focus.
 */
export function useRowFocus(list: RefObject<HTMLElement | null>, ids: readonly string[], selecting: boolean) {
  const [last, setLast] = useState<{ id?: string; index: number }>({ index: 0 });
  const hasFocus = useRef(false);
  const within = (index: number) => Math.max(0, Math.min(index, ids.length - 1));
  const found = last.id === undefined ? -1 : ids.indexOf(last.id);
  const currentIndex = found >= 0 ? found : within(last.index);

  // The selection's bar may hold the focus when it goes.
  useLayoutEffect(() => {
    if (!selecting) return;
    return () => {
      hasFocus.current = true;
    };
  }, [selecting]);

  useLayoutEffect(() => {
    if (hasFocus.current && !focusedElement()) focusRow(list.current, currentIndex);
  });

  const handlers = {
    onFocus({ target }: FocusEvent<HTMLElement>) {
      const item = target.closest<HTMLElement>("[data-index]");
      if (!item) return;
      hasFocus.current = true;
      const index = Number(item.dataset.index);
      setLast({ id: ids[index], index });
    },
    onBlur({ relatedTarget }: FocusEvent<HTMLElement>) {
      // A menu or an alert only borrows the focus, and gives it back during a commit, when React gets no events.
      hasFocus.current = Boolean(relatedTarget?.closest("[popover]"));
    },
    onKeyDown(event: KeyboardEvent<HTMLElement>) {
      const step = STEPS[event.key];
      if (step === undefined || event.altKey || event.metaKey) return;
      event.preventDefault();
      const index = within(currentIndex + step);
      flushSync(() => setLast({ id: ids[index], index }));
      focusRow(list.current, index)?.scrollIntoView({ block: "nearest" });
    },
  };
  return { currentIndex, handlers };
}
