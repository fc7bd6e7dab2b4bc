import { showBanner } from "@/design/banner/banners";
import { DAY_MS } from "@/domain";
import { updateReady } from "@/platform/appUpdate";
import { currentAppLanguage } from "@/strings/language";
import { webStringsForLanguageTag } from "@/strings/web";
import { startAnew } from "./boot/unsentText";

/** Says once that a new version waits. Left alone, it is taken on at the next start. Returns a function that ends it. */
export function offerUpdate(): () => void {
  function offer() {
    if (!updateReady.getSnapshot()) return;
    const texts = webStringsForLanguageTag(currentAppLanguage().tag);
    const { newVersionReady: text, updateNow: title } = texts;
    showBanner({
      topic: "update",
      text,
      // Longer than any other, and so below them all.
      lifetimeMs: 7 * DAY_MS,
      outlivesScreen: true,
      undo: { title, label: title, hint: text, onPress: () => void startAnew() },
    });
  }
  offer();
  return updateReady.subscribe(offer);
}
