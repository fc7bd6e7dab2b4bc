/*
 * Offers a selection in a banner after two deletions in quick succession.
 */
import { showBanner } from "@/design/banner/banners";
import { currentAppLanguage } from "@/strings/language";

const WINDOW_MS = 10_000;
const PROMPT_MS = 6000;

/** Returns the function to call at each confirmed deletion; the second within ten seconds offers a selection. */
export function createSelectMorePrompt(onSelect: () => void, now: () => number = Date.now): () => void {
  let lastAt: number | null = null;
  return () => {
    const follows = lastAt !== null && now() - lastAt <= WINDOW_MS;
    // A pair is used up by its offer: of deletions at 0, 4 and 8 seconds, the second shows the
    // banner and the third starts a new pair.
    lastAt = follows ? null : now();
    if (!follows) return;
    const { strings } = currentAppLanguage();
    // May name `banner` before its declaration, as it runs only at a press.
    const onPress = () => {
      banner.close();
      onSelect();
    };
    const undo = {
      title: strings.deleteSelectMore,
      label: strings.deleteSelectMore,
      hint: strings.deleteSelectMoreHint,
      onPress,
    };
    const banner = showBanner({
      topic: "select-more",
      text: strings.deleteSelectMorePrompt,
      lifetimeMs: PROMPT_MS,
      undo,
    });
  };
}
