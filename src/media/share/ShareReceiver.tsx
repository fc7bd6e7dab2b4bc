/*
 * Takes one share from its arrival to its delivery or refusal. The share is classified first: if
 * nothing in it can be used, an alert says so and the share is settled, otherwise a sheet asks for
 * a conversation. The choice goes to a delivery object, which holds the busy and error state and
 * calls back when it is done. `onSettled` and `onClose` are separate signals: the first means that
 * the share is finished with, the second only that its sheet is gone.
 */
import { useEffect, useState } from "react";
import type { ComposerSession } from "@/drafts/types";
import { together } from "@/lib/listen";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useStore } from "@/lib/useStore";
import { showAlert } from "@/platform/alert";
import type { Router } from "@/platform/routing/router";
import type { PostedShare } from "@/platform/storage/postedShare";
import { systemTimers } from "@/platform/timers";
import type { Asset, AssetRepository } from "@/repositories/client";
import { useComposerDraftStore, useDatabase } from "@/shell/DatabaseProvider";
import { useRouter } from "@/shell/navigation/navigation";
import { fillTemplate, joinSentences } from "@/strings/template";
import { useAppLanguage, useWebStrings, useWebTexts } from "@/strings/useAppLanguage";
import { fullDiskTexts } from "@/strings/web/fullDisk";
import { shareInTexts } from "@/strings/web/shareIn";
import { type ClassifiedShare, classifyShared, type SharedFile, summarizeShare } from "./classifyShared";
import { ShareTargetSheet } from "./ShareTargetSheet";
import { createShareDelivery, type Delivered } from "./shareDelivery";

/** Until the conversation has slid in. */
const ALERT_DELAY_MS = 600;

/**
 * The importing code is loaded only when a share really has a file to bring in.
 */
async function importFile(file: SharedFile, assets: AssetRepository): Promise<Asset | null> {
  const { importSharedFile } = await import("./importSharedFile");
  return importSharedFile(file, assets);
}

function NothingUsable({ onSettled, onClose }: Omit<ShareReceiverProps<never>, "share">) {
  const { strings } = useAppLanguage();
  const refuse = useLatestCallback(() => {
    showAlert(strings.shareIntoTitle, strings.shareIntoNothing);
    onSettled();
    onClose();
  });
  // By a timer, which an effect that is run twice cancels once.
  useEffect(() => systemTimers.after(0, refuse), [refuse]);
  return null;
}

/** Settles once the edit has ended and its conversation is left: before that, the person may be typing there. */
const whenDone = (session: ComposerSession, { state }: Router) =>
  new Promise<void>((resolve) => {
    const look = () => {
      // Both conditions are read afresh at every change of the session or the route, as either may
      // be the last to be met. After that both subscriptions end.
      const isOpen = state.getSnapshot().top.params.id === session.conversationId;
      if (isOpen || session.getSnapshot().mode === "edit") return;
      stop();
      resolve();
    };
    const stop = together(session.subscribe(look), state.subscribe(look));
  });

interface ShareReceiverProps<Share> {
  share: Share;
  /** It was delivered or declined, or the notebook can't take it. */
  onSettled(): void;
  /** A share that isn't settled is asked about again at the next start, or before that once `again` settles. */
  onClose(again?: Promise<void>): void;
}

/**
 * Lets the person choose a target and carries the delivery through, up to opening the conversation
 * and telling what was left out.
 */
function TargetChoice({ share, onSettled, onClose }: ShareReceiverProps<ClassifiedShare>) {
  const db = useDatabase();
  const drafts = useComposerDraftStore();
  const router = useRouter();
  const { strings } = useAppLanguage();
  const { storeFullTitle } = useWebStrings();
  const { makeRoom } = useWebTexts(fullDiskTexts);
  const texts = useWebTexts(shareInTexts);

  const onDelivered = useLatestCallback(({ conversationId: id, notAdded, diskFull, textCut }: Delivered) => {
    onSettled();
    onClose();
    const { top } = router.state.getSnapshot();
    // A conversation that is already on top isn't pushed a second time, or going back would lead
    // to the same one.
    const isOpen = top.name === "conversation/[id]" && top.params.id === id;
    if (!isOpen) router.push({ pathname: "/conversation/[id]", params: { id } });
    // Each part is false when it doesn't apply. With two items not added and the text cut, the
    // message has two sentences; with nothing to tell there is no alert.
    const message = joinSentences(
      notAdded > 0 && fillTemplate(strings.shareIntoPartial, { n: notAdded }),
      diskFull && makeRoom,
      textCut && texts.textCut,
    );
    const title = diskFull ? storeFullTitle : strings.shareIntoTitle;
    if (message) systemTimers.after(ALERT_DELAY_MS, () => showAlert(title, message));
  });
  // Created once per mount, so renders don't start a second delivery. A different `share` passed
  // later would not reach it; the host therefore keys the receiver by the share's id.
  const [delivery] = useState(() =>
    createShareDelivery(share, {
      drafts,
      notebook: db,
      importFile: (file) => importFile(file, db.assets),
      createConversation: () => db.conversations.createConversation({}),
      onRefused: onSettled,
      onDelivered,
    }),
  );
  // `error` is a key into the strings, apart from "noRoom", which gets the general failure text
  // together with the advice on making room.
  const { busy, error } = useStore(delivery.state);
  return (
    <ShareTargetSheet
      summary={summarizeShare(share)}
      busy={busy}
      error={error === "noRoom" ? joinSentences(strings.shareIntoFailed, makeRoom) : error && strings[error]}
      onSelect={({ id }) => delivery.to(id)}
      onNew={delivery.toNew}
      onCancel={() => {
        // Cancelling without an error declines the share for good. After a failed delivery it
        // stays unsettled, so the content isn't lost.
        if (!error) onSettled();
        // If an open edit blocked the delivery, closing passes on a promise for its end, and the
        // share is offered again then. Without such a session the argument is empty.
        const session = delivery.sessionInTheWay();
        onClose(session && whenDone(session, router));
      }}
    />
  );
}

/** One share, from its arrival to its end. Any web page can post one, so none gets in without the person's choice. */
export function ShareReceiver({ share, ...ends }: ShareReceiverProps<PostedShare>) {
  const classified = classifyShared(share);
  // A share of nothing but audio files, with no title, text or address, ends up with neither text
  // nor files and is refused here.
  const usable = classified.text !== "" || classified.files.length > 0;
  return usable ? <TargetChoice share={classified} {...ends} /> : <NothingUsable {...ends} />;
}
