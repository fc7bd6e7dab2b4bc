import { useEffect, useState } from "react";
import { createTimerSlot } from "@/drafts/writeSchedule";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { appState } from "@/platform/appState";
import { systemTimers } from "@/platform/timers";
import {
  clearNewConversationDraft,
  type NewConversationDraft,
  readNewConversationDraft,
  writeNewConversationDraft,
} from "./newConversationDraft";

const AUTOSAVE_MS = 350;
const BLANK: NewConversationDraft = { title: "", note: "" };

/** The sheet's two texts. They are stored shortly after each change, when the page is hidden, and at the end. */
export function useDraftTexts() {
  const [found, setFound] = useState(readNewConversationDraft);
  const [texts, setTexts] = useState(found ?? BLANK);
  const [refused, setRefused] = useState(false);
  const save = useLatestCallback(() => {
    const stored = writeNewConversationDraft(texts.title, texts.note);
    setRefused(!stored);
    return stored;
  });
  const [autosave] = useState(() => createTimerSlot(systemTimers, save));
  useEffect(() => {
    // A first write ends the state after a clear, in which the cleared texts aren't stored again.
    save();
    const stop = appState.subscribe(save);
    return () => {
      stop();
      autosave.cancel();
      save();
    };
  }, [save, autosave]);

  return {
    ...texts,
    restored: found !== null,
    refused,
    save,
    change(change: Partial<NewConversationDraft>) {
      setTexts((last) => ({ ...last, ...change }));
      autosave.start(AUTOSAVE_MS);
    },
    discard() {
      clearNewConversationDraft();
      // The same here, so that the discarded texts can be typed again.
      writeNewConversationDraft(BLANK.title, BLANK.note);
      setTexts(BLANK);
      setFound(null);
    },
  };
}
