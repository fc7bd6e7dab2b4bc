/*
 * Keeps which text is open for selection, how many copies succeeded there and which derivation
 * awaits its title. `run` takes its source from that state: a copy raises the count, a mark waits
 * for the repository and then redraws the open text, and a derivation replaces the selection until
 * `confirmDerive` finishes it or it is cancelled. Inputs are read at each use, so the flow can
 * outlive the values it was created with.
 */
import { applyMark, ExcerptStaleError, ExcerptUnavailableError, removeMark } from "@/domain";
import { createStore } from "@/lib/store";
import { showAlert } from "@/platform/alert";
import { announce } from "@/platform/announce";
import type { DeriveExcerptInput, MessageExcerpt } from "@/repositories/client";
import { currentAppLanguage } from "@/strings/language";
import { copyAndConfirm, showCopied } from "../copy";
import type { ExcerptAction, ExcerptPick, SelectionSource } from "./excerptPick";

export interface ExcerptInputs {
  deriveExcerpt: (input: DeriveExcerptInput) => Promise<{ conversation: { id: string } }>;
  markExcerpt: (input: MessageExcerpt) => Promise<{ marked: boolean }>;
  onOpenConversation: (conversationId: string) => void;
}

export interface ExcerptState {
  selecting: SelectionSource | null;
  /** Counts the copies made in the open bubble, which confirms each. */
  copied: number;
  deriving: { source: SelectionSource; pick: ExcerptPick; busy: boolean } | null;
}

/**
 * Tells a stale pick and a message under edit apart from all other errors, which share one general
 * text.
 */
function showFailure(error: unknown): void {
  const { strings } = currentAppLanguage();
  const beingEdited = error instanceof ExcerptUnavailableError && error.reason === "editing";
  const otherwise = beingEdited ? strings.moveEditInProgress : strings.excerptFailed;
  showAlert(error instanceof ExcerptStaleError ? strings.excerptStale : otherwise, strings.nothingChanged);
}

/** The way from a text opened for selection to what is done with a part of it. A failure leaves all in place. */
export function createExcerptFlow(readInputs: () => ExcerptInputs) {
  const state = createStore<ExcerptState>({ selecting: null, copied: 0, deriving: null });
  const read = state.getSnapshot;
  // Merges into the state of this moment, so a late answer doesn't bring back older values of the
  // other fields.
  const update = (change: Partial<ExcerptState>) => state.set({ ...read(), ...change });

  function showMark(sourceId: string, pick: ExcerptPick, marked: boolean): void {
    const open = read().selecting;
    // Another text may have been opened, or this one closed, while the repository worked. The
    // announcement is made either way.
    if (open?.id === sourceId) {
      // Starts from the marks now shown, not those at the time of the press, so two marks made in
      // quick succession both stay.
      const marks = (marked ? applyMark : removeMark)(open.marks ?? [], pick, "highlight", open.text);
      update({ selecting: { ...open, marks } });
    }
    const { strings } = currentAppLanguage();
    announce(marked ? strings.excerptMarked : strings.excerptUnmark);
  }

  function run(action: ExcerptAction, pick: ExcerptPick): void {
    const source = read().selecting;
    if (!source) return;
    const { markExcerpt } = readInputs();
    if (action === "copy") {
      // The count is read when the copy succeeds: two overlapping copies give 2, where a value
      // read at the press would give 1 twice.
      void copyAndConfirm(pick.excerpt, () => update({ copied: read().copied + 1 }));
    } else if (action === "mark") {
      // The repository decides whether this sets or removes the mark. The failure handler is the
      // second argument, so an error in `showMark` isn't reported as a failed mark with nothing
      // changed.
      markExcerpt({ messageId: source.id, ...pick }).then(
        ({ marked }) => showMark(source.id, pick, marked),
        showFailure,
      );
    } else if (action === "derive") {
      // The bubble that confirmed a copy goes, so a banner takes that over.
      if (read().copied > 0) showCopied();
      // One update, so that no state in between has both or neither open.
      update({ selecting: null, copied: 0, deriving: { source, pick, busy: false } });
    }
  }

  function confirmDerive(title: string): void {
    const { deriving } = read();
    const { deriveExcerpt } = readInputs();
    if (!deriving || deriving.busy) return;
    // Set before the call, so that a second confirmation stops at the check above.
    update({ deriving: { ...deriving, busy: true } });
    deriveExcerpt({ messageId: deriving.source.id, ...deriving.pick, title: title.trim() || null }).then(
      ({ conversation }) => {
        update({ deriving: null });
        announce(currentAppLanguage().strings.excerptDerived);
        // Read again, because the inputs may have been replaced while the derivation ran.
        readInputs().onOpenConversation(conversation.id);
      },
      (error) => {
        // Puts back the value from before the call, which isn't busy, so the title can be
        // confirmed again. A derivation cancelled meanwhile stays closed.
        if (read().deriving) update({ deriving });
        showFailure(error);
      },
    );
  }

  const commands = {
    openSelection: (source: SelectionSource) => update({ selecting: source }),
    closeSelection: () => update({ selecting: null, copied: 0 }),
    cancelDerive: () => update({ deriving: null }),
    run,
    confirmDerive,
  };
  return { state, commands };
}
