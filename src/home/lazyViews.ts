/*
 * Names the home's views that are loaded by dynamic import, and fetches them ahead of their first
 * use. A static import of one of these modules from the start's code would undo the split. The
 * hook waits for the drawn list, releases the idle work and then loads the views together with the
 * drawer's content.
 */
import { useEffect } from "react";
import { lazyComponent } from "@/design/LazyView";
import { runAfterInteractions } from "@/platform/idle";
import { drawerContent } from "@/profile/drawer/drawerContent";
import { releaseIdleWork } from "./list/firstRows";

/**
 * Each loader picks a named export out of its module. An entry added here is fetched ahead as
 * well, because useLazyViews goes through all the values.
 */
export const lazyViews = {
  newConversation: lazyComponent(
    async () => (await import("./create/NewConversationSheet")).NewConversationSheet,
  ),
  searchHits: lazyComponent(async () => (await import("./search/entry/EntryHits")).EntryHits),
  search: lazyComponent(async () => (await import("./search/screen/SearchScreen")).SearchScreen),
  preview: lazyComponent(async () => (await import("./preview/ConversationPreview")).ConversationPreview),
  tags: lazyComponent(async () => (await import("./tags/TagSheet")).TagSheet),
  calendar: lazyComponent(async () => (await import("./calendar/HomeCalendar")).HomeCalendar),
  navigator: lazyComponent(
    async () => (await import("./navigator/ConversationSpatialNavigator")).ConversationSpatialNavigator,
  ),
  selectionBar: lazyComponent(
    async () => (await import("./operations/ConversationSelectionBar")).ConversationSelectionBar,
  ),
  trash: lazyComponent(async () => (await import("./trash/TrashSheet")).TrashSheet),
  export: lazyComponent(async () => (await import("@/conversation/panels/export/ExportSheet")).ExportSheet),
  customize: lazyComponent(
    async () => (await import("@/conversation/panels/CustomizeConversationSheet")).CustomizeConversationSheet,
  ),
};

/** Fetches what the start doesn't need once the list is drawn, so that no press waits for it. */
export function useLazyViews(listDrawn: boolean): void {
  useEffect(() => {
    if (!listDrawn) return;
    // Runs at once, while the fetches wait for runAfterInteractions. One load that fails doesn't
    // stop the others, as allSettled doesn't reject.
    releaseIdleWork();
    // Showing a view tries again, and reports a failure then.
    return runAfterInteractions(
      () => void Promise.allSettled([...Object.values(lazyViews), drawerContent].map((view) => view.load())),
    );
  }, [listDrawn]);
}
