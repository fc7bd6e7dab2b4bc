import { type DividerStyle, isRangeMarked, type TextMark, type TextMarkType, type TextRange } from "@/domain";
import { createStore, type Store } from "@/lib/store";

export type TextToolsPlacement = "dock" | "keyboard";
export type TextToolsPanel = "format";

export interface TextToolsState {
  /** The composer is active and may show tools. */
  capable: boolean;
  focused: boolean;
  /** The field shows formatting, so the tools are the selection toolbar and not the pill. */
  contextual: boolean;
  /** The toolbar was asked for although no text is selected. */
  menuRequested: boolean;
  /** The toolbar shows its format page. */
  formatsExpanded: boolean;
  toolbarHeight: number;
  composerHeight: number;
  panel: TextToolsPanel | null;
  placement: TextToolsPlacement;
  marks: readonly TextMark[];
  selection: TextRange;
  /** Styles can be chosen for characters not yet typed. */
  typingCapable: boolean;
  /** What the next typed characters get, in alphabetical order. */
  typingStyles: readonly TextMarkType[];
}

/** Called around an open panel, so that the keyboard's space stays reserved for it. */
export interface TextToolsPanelHooks {
  open(): void;
  close(): void;
}

interface TextCommands {
  toggle(type: TextMarkType): void;
  copy(): void;
  cut(): void;
  paste(): void;
  selectAll(): void;
  translate(): void;
  dismissSelection(): void;
  insertDivider(kind: DividerStyle): void;
}

/** Who carries out the commands of the tools. */
export interface TextToolsEditor extends TextCommands {
  /** Keeps the focus and the caret, without the soft keyboard. */
  dismissKeyboard(): void;
  restoreFocus(): void;
}

/** Where a composer and its tools meet. Without a registered editor a command does nothing. */
export interface TextToolsStore extends Store<TextToolsState>, TextCommands {
  /** Calls the subscribers only when something changed. */
  publish(patch: Partial<TextToolsState>): void;
  /** Replaces the editor. Returns a function that unregisters it, unless another has taken its place. */
  register(editor: TextToolsEditor): () => void;
  isVisible(): boolean;
  openPanel(panel: TextToolsPanel): void;
  closePanel(): void;
}

export const INITIAL_TEXT_TOOLS: TextToolsState = {
  capable: false,
  focused: false,
  contextual: false,
  menuRequested: false,
  formatsExpanded: false,
  toolbarHeight: 60,
  composerHeight: 60,
  panel: null,
  placement: "dock",
  marks: [],
  selection: { start: 0, end: 0 },
  typingCapable: false,
  typingStyles: [],
};

export const hasSelection = ({ selection }: Pick<TextToolsState, "selection">): boolean =>
  selection.end > selection.start;

/** Whether the style covers all of the selection, or at a caret will be given to what is typed next. */
export function isStyleApplied(state: TextToolsState, type: TextMarkType): boolean {
  if (hasSelection(state)) return isRangeMarked(state.marks, state.selection, type);
  return state.typingStyles.includes(type);
}

export function isTextToolsVisible(state: TextToolsState): boolean {
  if (!state.capable) return false;
  if (state.contextual) return state.focused && (state.menuRequested || hasSelection(state));
  return state.focused || state.panel !== null;
}

function isSameAt(key: keyof TextToolsState, a: TextToolsState, b: TextToolsState): boolean {
  if (key === "selection") return a[key].start === b[key].start && a[key].end === b[key].end;
  return key === "typingStyles" ? a[key].join() === b[key].join() : a[key] === b[key];
}

export function createTextToolsStore(hooks?: TextToolsPanelHooks): TextToolsStore {
  const { getSnapshot, subscribe, set } = createStore(INITIAL_TEXT_TOOLS);
  let editor: TextToolsEditor | null = null;
  const isVisible = () => isTextToolsVisible(getSnapshot());

  function publish(patch: Partial<TextToolsState>) {
    const before = getSnapshot();
    const after = { ...before, ...patch };
    const keys = Object.keys(patch) as (keyof TextToolsState)[];
    if (!keys.every((key) => isSameAt(key, before, after))) set(after);
  }

  return {
    getSnapshot,
    subscribe,
    publish,
    isVisible,
    register(registered) {
      editor = registered;
      return () => {
        if (editor === registered) editor = null;
      };
    },
    toggle: (type) => editor?.toggle(type),
    copy: () => editor?.copy(),
    cut: () => editor?.cut(),
    paste: () => editor?.paste(),
    selectAll: () => editor?.selectAll(),
    translate: () => editor?.translate(),
    dismissSelection: () => editor?.dismissSelection(),
    insertDivider: (kind) => editor?.insertDivider(kind),
    openPanel(panel) {
      if (!isVisible() || getSnapshot().panel === panel) return;
      hooks?.open();
      publish({ panel });
      editor?.dismissKeyboard();
    },
    closePanel() {
      if (getSnapshot().panel === null) return;
      publish({ panel: null });
      editor?.restoreFocus();
      hooks?.close();
    },
  };
}
