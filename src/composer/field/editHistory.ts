import type { TextRange } from "@/domain";
import type { Content } from "@/drafts/content";
import type { FieldChange, HistoryDirection } from "./composerField";
import { isSameRange } from "./textChange";

export interface EditState extends Content {
  readonly selection: TextRange;
}

interface Step {
  before: EditState;
  after: EditState;
  cause: FieldChange["cause"];
}

const MAX_STEPS = 200;

/** Typing goes on in one step up to the end of a word's following space, deleting until the caret moves. */
function continues(last: Step, { before, after, cause }: Step): boolean {
  if (cause === "arriving") return last.cause === "leaving";
  if (cause === "other" || cause === "leaving" || cause !== last.cause) return false;
  if (!isSameRange(last.after.selection, before.selection)) return false;
  const isSpaceBefore = ({ text, selection }: EditState) => /\s/.test(text.charAt(selection.start - 1));
  return cause === "deleting" || !isSpaceBefore(before) || isSpaceBefore(after);
}

/** Undo and redo of text, marks and selection together, which the browser's own history can't give. */
export function createEditHistory() {
  let done: Step[] = [];
  let undone: Step[] = [];
  /** The step that the next change may join. */
  let open: Step | null = null;
  return {
    record(step: Step) {
      undone = [];
      if (open && continues(open, step)) {
        open.after = step.after;
        open.cause = step.cause;
      } else {
        open = { ...step };
        done = [...done.slice(1 - MAX_STEPS), open];
      }
    },
    /** The state one step back or forward; nothing at either end. */
    move(direction: HistoryDirection): EditState | undefined {
      const [from, to] = direction === "undo" ? [done, undone] : [undone, done];
      const step = from.pop();
      if (!step) return undefined;
      to.push(step);
      open = null;
      return direction === "undo" ? step.before : step.after;
    },
    clear() {
      done = [];
      undone = [];
      open = null;
    },
  };
}
