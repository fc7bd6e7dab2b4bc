import { diagnostics } from "@/diagnostics/diagnostics";
import { MAX_MESSAGE_ASSETS } from "@/domain";
import type { ComposerDraftStore } from "@/drafts/store";
import type { ComposerSession } from "@/drafts/types";
import { createStore } from "@/lib/store";
import { seemsOutOfRoom } from "@/platform/storage/fullDisk";
import type { Asset } from "@/repositories/client";
import { attachmentTray } from "../tray/attachmentTray";
import { restoreStoredTray, type TraySource } from "../tray/persistedTray";
import { type ClassifiedShare, mergeDraftText, type SharedFile } from "./classifyShared";

export interface DeliveryState {
  busy: boolean;
  error: "shareIntoEditing" | "shareIntoFailed" | "noRoom" | null;
}

export interface Delivered {
  conversationId: string;
  /** Items that were refused, failed or found no room. */
  notAdded: number;
  /** The disk had no room for some of them. */
  diskFull: boolean;
  textCut: boolean;
}

export interface DeliveryDependencies {
  drafts: Pick<ComposerDraftStore, "session">;
  notebook: TraySource;
  importFile(file: SharedFile): Promise<Asset | null>;
  createConversation(): Promise<{ id: string }>;
  /** No conversation would take any of it: all that there is are files that the notebook refuses. */
  onRefused(): void;
  onDelivered(delivered: Delivered): void;
}

const failureOf = (diskFull: boolean) => (diskFull ? "noRoom" : "shareIntoFailed");

/**
 * Puts one share into the draft and the tray of the conversation that the person chooses; nothing is sent.
 * All that can fail comes before the first change, so an attempt can be repeated.
 */
export function createShareDelivery(share: ClassifiedShare, dependencies: DeliveryDependencies) {
  const { drafts, notebook, importFile, createConversation, onRefused, onDelivered } = dependencies;
  const state = createStore<DeliveryState>({ busy: false, error: null });
  /** Every further attempt reuses it. */
  let made: { id: string } | undefined;
  let edited: ComposerSession | undefined;

  /** One at a time, and only as many as there is room for. */
  async function importSharedFiles(conversationId: string) {
    const held = new Set(attachmentTray.get(conversationId).map(({ id }) => id));
    const assets: Asset[] = [];
    let failed = 0;
    let refused = 0;
    let diskFull = false;
    for (const file of share.files) {
      if (held.size >= MAX_MESSAGE_ASSETS) break;
      const asset = await importFile(file).catch((error) => {
        diagnostics.report("share_import_failed", error);
        diskFull ||= seemsOutOfRoom(error);
      });
      if (asset) {
        assets.push(asset);
        held.add(asset.id);
      } else failed += 1;
      if (asset === null) refused += 1;
    }
    return { assets, failed, refused, diskFull };
  }

  async function deliver(conversationId: string): Promise<DeliveryState["error"]> {
    const session = drafts.session(conversationId);
    await session.ready();
    // A flush tries again. Text that is set before the stored draft was read would replace it.
    if (session.getSnapshot().hydration !== "hydrated") await session.flush();
    const { hydration, mode } = session.getSnapshot();
    if (hydration !== "hydrated") return "shareIntoFailed";
    if (mode === "edit") {
      edited = session;
      return "shareIntoEditing";
    }

    // What waits there already has its place first.
    if (!(await restoreStoredTray(conversationId, notebook, () => true))) return "shareIntoFailed";
    const { assets, failed, refused, diskFull } = await importSharedFiles(conversationId);
    if (failed > 0 && assets.length === 0 && !share.text) {
      if (refused === failed) onRefused();
      return failureOf(diskFull);
    }

    const { text, cut } = mergeDraftText(session.getSnapshot().text, share.text);
    session.setText(text, new Set());
    attachmentTray.add(conversationId, assets);
    await session.flush();
    onDelivered({
      conversationId,
      notAdded: share.dropped + share.files.length - assets.length,
      diskFull,
      textCut: cut,
    });
    return null;
  }

  async function start(target: () => Promise<string> | string): Promise<void> {
    if (state.getSnapshot().busy) return;
    state.set({ busy: true, error: null });
    try {
      const error = await deliver(await target());
      // Once delivered it stays busy, so that nothing arrives twice.
      if (error) state.set({ busy: false, error });
    } catch (error) {
      diagnostics.report("share_delivery_failed", error);
      state.set({ busy: false, error: failureOf(seemsOutOfRoom(error)) });
    }
  }

  return {
    state,
    /** The session whose edit has kept the share out at the last attempt. */
    sessionInTheWay: () => (state.getSnapshot().error === "shareIntoEditing" ? edited : undefined),
    to: (conversationId: string) => start(() => conversationId),
    toNew: () =>
      start(async () => {
        made ??= await createConversation();
        return made.id;
      }),
  };
}
