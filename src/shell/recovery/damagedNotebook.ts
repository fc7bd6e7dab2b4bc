import { createStore } from "@/lib/store";
import { useStore } from "@/lib/useStore";
import { showAlert } from "@/platform/alert";
import { failedCalls } from "@/platform/failures";
import { currentAppLanguage } from "@/strings/language";
import { useWebStrings } from "@/strings/useAppLanguage";
import { webStringsForLanguageTag } from "@/strings/web";

/** Whether SQLite has found its file destroyed in part, which no second attempt mends. */
export const isDamage = (error: unknown): boolean =>
  error instanceof Error && (/^SQLITE_(CORRUPT|NOTADB)/.test(error.message) || isDamage(error.cause));

const damaged = createStore(false);

/** Says once after each start that the notebook's file is damaged, and the way out. Returns a function that ends it. */
export const announceDamage = (): (() => void) =>
  failedCalls.subscribe(({ path, error }) => {
    // The copy of the preferences has a file of its own, which no notebook needs.
    if (path[0] !== "database" || damaged.getSnapshot() || !isDamage(error)) return;
    damaged.set(true);
    const { notebookDamagedTitle, notebookDamagedBody } = webStringsForLanguageTag(currentAppLanguage().tag);
    showAlert(notebookDamagedTitle, notebookDamagedBody);
  });

/** For the words that all is safe: in their place the way out, once the file is known to be damaged. */
export function useUnlessDamaged(words: string): string {
  const { notebookDamagedBody } = useWebStrings();
  return useStore(damaged) ? notebookDamagedBody : words;
}
