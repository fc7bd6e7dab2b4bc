/*
 * Turns a notice into a recovery page: its kind selects keys from a table, and those keys select
 * texts in the current language.
 */
import { useWebStrings } from "@/strings/useAppLanguage";
import type { WebStringTable } from "@/strings/web";
import { RecoverySurface } from "../recovery/RecoverySurface";
import type { Notice } from "./frame";

type Key = keyof WebStringTable;

/**
 * Keys stand here instead of texts, so the words follow the language at drawing time. An entry
 * without a button yields no label.
 */
const WORDS: Record<Notice["kind"], { title: Key; body: Key; button?: Key }> = {
  insecure: { title: "insecureTitle", body: "insecureBody" },
  unsupported: { title: "unsupportedTitle", body: "unsupportedBody" },
  openElsewhere: { title: "openElsewhereTitle", body: "openElsewhereBody", button: "useHere" },
  otherTabSilent: { title: "openElsewhereTitle", body: "otherTabSilentBody" },
  storeUnavailable: { title: "storeUnavailableTitle", body: "storeUnavailableBody", button: "startAgain" },
  storeFull: { title: "storeFullTitle", body: "storeFullBody", button: "startAgain" },
  storeStopped: { title: "storeStoppedTitle", body: "storeStoppedBody", button: "startAgain" },
};

export function NoticePage({ notice }: { notice: Notice }) {
  const texts = useWebStrings();
  const { title, body, button } = WORDS[notice.kind];
  // The label comes from the table but the action from the notice itself: "openElsewhere" shows
  // the text under "useHere" and runs that notice's act.
  return (
    <RecoverySurface
      title={texts[title]}
      body={texts[body]}
      retryLabel={button && texts[button]}
      onRetry={"act" in notice ? notice.act : undefined}
    />
  );
}
