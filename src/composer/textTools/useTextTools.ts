import { createStore, type Store } from "@/lib/store";
import { useStore } from "@/lib/useStore";
import { INITIAL_TEXT_TOOLS, type TextToolsState } from "./textToolsStore";

const NO_TOOLS = createStore(INITIAL_TEXT_TOOLS);

/**
 * One value of the tools' state, followed live; without a store, of the initial state.
 * The whole state changes at every key, so select no more than what is drawn.
 */
export function useTextTools<Selected>(
  store: Store<TextToolsState> | undefined,
  select: (state: TextToolsState) => Selected,
): Selected {
  return useStore(store ?? NO_TOOLS, select);
}
