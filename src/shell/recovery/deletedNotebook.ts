import { useEffect } from "react";
import { currentBanners, showBanner } from "@/design/banner/banners";
import { DAY_MS } from "@/domain";
import { together } from "@/lib/listen";
import { holdScreen, showAlert } from "@/platform/alert";
import { onDataDeleted } from "@/platform/storage/deletedData";
import { systemTimers } from "@/platform/timers";
import { dataWorker } from "@/platform/worker/dataWorker";
import { endLazyWorkers } from "@/platform/worker/lazyWorker";
import { loadHome } from "@/platform/worker/owner";
import type { DatabaseClient } from "@/repositories/client";
import { currentAppLanguage } from "@/strings/language";
import { webStringsForLanguageTag } from "@/strings/web";
import { useDatabase } from "../DatabaseProvider";

/** The browser frees the files of ended workers a little later. A page that asks for new ones before may wait for ever. */
const RELEASE_MS = 500;

const TOPIC = "deleted-notebook";
const isOffered = () => currentBanners.getSnapshot().some(({ banner }) => banner.topic === TOPIC);

function announceDeletion(db: DatabaseClient): () => void {
  let remind = () => {};
  const stopWatch = onDataDeleted(() => {
    const texts = webStringsForLanguageTag(currentAppLanguage().tag);
    const { notebookDeletedTitle: title, startAgain } = texts;
    function begin() {
      holdScreen(title);
      endLazyWorkers();
      dataWorker().stop();
      systemTimers.after(RELEASE_MS, loadHome);
    }
    // Until then what is on the screen can still be shared.
    function offer() {
      remind = offer;
      if (isOffered()) return;
      showBanner({
        topic: TOPIC,
        text: title,
        lifetimeMs: DAY_MS,
        outlivesScreen: true,
        undo: { title: startAgain, label: startAgain, hint: title, onPress: begin },
      });
    }
    showAlert(title, texts.notebookDeletedBody, [
      { text: texts.ok, style: "cancel", onPress: offer },
      { text: startAgain, onPress: begin },
    ]);
  });
  // Whoever has swiped the banner away and writes on would lose that too.
  return together(
    stopWatch,
    db.events.subscribe(({ type }) => type === "message.created" && remind()),
  );
}

/** Draws nothing. Says when the browser has deleted the open notebook, and offers to begin a new one. */
export function DeletionWatch() {
  const db = useDatabase();
  useEffect(() => announceDeletion(db), [db]);
  return null;
}
