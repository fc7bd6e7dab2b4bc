import { useEffect } from "react";
import { laterComponent } from "@/design/LaterView";
import { runAfterInteractions } from "@/platform/idle";

export const laterViews = {
  newConversation: laterComponent(
    async () => (await import("./create/NewConversationSheet")).NewConversationSheet,
  ),
  search: laterComponent(async () => (await import("./search/screen/SearchScreen")).SearchScreen),
  trash: laterComponent(async () => (await import("./trash/TrashSheet")).TrashSheet),
  customize: laterComponent(
    async () => (await import("@/conversation/panels/CustomizeConversationSheet")).CustomizeConversationSheet,
  ),
};

/** Fetches what the start doesn't need once the list is drawn, so that no press waits for it. */
export function useLaterViews(listDrawn: boolean): void {
  useEffect(() => {
    if (!listDrawn) return;
    // Showing a view tries again, and reports a failure then.
    return runAfterInteractions(
      () => void Promise.allSettled(Object.values(laterViews).map((view) => view.load())),
    );
  }, [listDrawn]);
}
