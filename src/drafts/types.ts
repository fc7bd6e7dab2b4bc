import type { TextMark, TextMarkType } from "@/domain";
import type { EditMessageInput, SendMessageInput } from "@/repositories/client";
import type { ComposeLink, Content } from "./content";

export type FocusKind = ComposeLink["kind"];
export type ComposerMode = "compose" | FocusKind | "edit";
export type Hydration = "pending" | "hydrated" | "failed";

/** What the composer shows: an edit over an open focus, a focus over the compose draft. */
export interface ComposerSnapshot {
  conversationId: string;
  text: string;
  marks: readonly TextMark[];
  /** "reply" and "continue" stand for a link as well as for an open focus; `focusKind` tells them apart. */
  mode: ComposerMode;
  editingMessageId: string | null;
  /** During an edit its message's text, in which nothing counts as typed syntax; otherwise empty. */
  storedText: string;
  /** The text of the message that waits to be sent; null when none does. */
  heldText: string | null;
  replyToMessageId: string | null;
  continueFromMessageId: string | null;
  focusOriginMessageId: string | null;
  focusKind: FocusKind | null;
  continueFocusMessageId: string | null;
  focusHydration: Hydration | null;
  hydration: Hydration;
  persistence: "saved" | "pending" | "failed";
  /** A send or the saving of an edit is under way. */
  sending: boolean;
  /** The compose text came from a stored draft. */
  restored: boolean;
  /** The last edit ended because its message is gone. */
  editTargetGone: boolean;
}

export interface Combination extends Content {
  readonly kind: "combination";
  readonly sourceIds: readonly string[];
}

/** A photo's or video's own, in place of the one that is stored. */
export interface TypedCaption extends Content {
  readonly kind: "caption";
  readonly messageId: string;
  readonly assetId: string;
  readonly storedText: string;
}

/**
 * What is being written in a field of its own, beside the composer. Only the journal holds it: should the page end, the
 * next one has it as an edit, as the draft of a reply, or in such a field again.
 */
export type SideText =
  | (Content & {
      readonly kind: "edit";
      readonly messageId: string;
      readonly storedText: string;
      /** Earlier states of the edit that were saved, are being saved or were refused. The message may hold any of them. */
      readonly savedTexts?: readonly string[];
      /** The last of them, in a journal that an earlier build has written. */
      readonly savedText?: string;
    })
  /** `sentId` is the id that the reply will be sent under. */
  | (Content & { readonly kind: "reply"; readonly messageId: string; readonly sentId: string })
  | TypedCaption
  | Combination;

/** What an earlier page was writing, and what goes on in such a field again. */
export type WaitingText = TypedCaption | Combination;

export type SendOptions = Pick<SendMessageInput, "assetIds" | "assetCaptions">;

/** The unsent text of one conversation. Commands may be called from inside a listener. */
export interface ComposerSession {
  readonly conversationId: string;
  /** The same record until a field changes. */
  getSnapshot(): ComposerSnapshot;
  subscribe(listener: () => void): () => void;
  /** Settles once the stored drafts have been read, or the first try has failed. */
  ready(): Promise<void>;
  /** Writes at once. A failed write doesn't reject: it shows in `persistence` and is retried. */
  flush(): Promise<void>;

  /** Inserted characters take `activeTypes`, or without them the marks that reach the caret. */
  setText(text: string, activeTypes?: ReadonlySet<TextMarkType> | null): void;
  setMarks(marks: readonly TextMark[]): void;
  /** Both in one change, for a caller that has carried the marks across the edit itself. */
  setContent(content: { text: string; marks: readonly TextMark[] }): void;

  /** Throws `ComposerModeError` during an edit or focus, and `SendInProgressError`. */
  beginReply(messageId: string): void;
  beginContinue(messageId: string): void;
  cancelReply(): void;
  cancelContinue(): void;

  /**
   * Takes the message out of the field until `sendHeld` or `returnHeld`, because a file that goes with it is still
   * being copied. Whatever is typed now belongs to the next one. Throws `SendInProgressError` and
   * `ComposerModeError`.
   */
  hold(): void;
  /** Sends the held message. When that fails, it is in the field again. Never throws. */
  sendHeld: ComposerSession["send"];
  /** Puts the held message back in front of what was typed since. */
  returnHeld(): void;

  /** Sends the compose draft or the open focus, and clears it unless it changed meanwhile. Never throws. */
  send<Sent extends { id: string }>(
    sendMessage: (input: SendMessageInput) => Promise<Sent>,
    options?: SendOptions,
  ): Promise<Sent>;

  /** Throws `SendInProgressError`. */
  beginEdit(message: { id: string; text: string | null; marks?: readonly TextMark[] }): void;
  /** The words or their formatting differ from the message's. */
  isEditChanged(): boolean;
  cancelEdit(): void;
  /** Ends the edit of a message that is gone. A changed text goes to the draft beneath. */
  abandonEdit(messageId: string): void;
  /** Ends the edit when `editMessage` succeeds. Never throws. */
  saveEdit<Saved>(editMessage: (input: Required<EditMessageInput>) => Promise<Saved>): Promise<Saved>;

  /** Opens a message's reply draft and carries the compose text into it. Throws `SendInProgressError`. */
  enterFocus(originMessageId: string): void;
  enterContinueFocus(messageId: string): void;
  /** The open continue focus goes on from another message, with what was typed. It waits for a send, which leads on by itself. */
  continueFrom(messageId: string): void;
  /** Closes the focus; carried text that wasn't sent returns to the compose draft. */
  exitFocus(): void;
  /**
   * Runs a command that moves messages to another conversation, and their focus drafts with them. Text that was carried
   * into one has returned by then. Rejects as the command does.
   */
  moveAway<Moved>(move: () => Promise<Moved>): Promise<Moved>;
  /** Appends to the open focus on a new line. False without a focus, while sending, or for a blank text. */
  restoreIntoFocus(content: { text: string; marks?: readonly TextMark[] }): boolean;

  /** To call at each change of a text in a field of its own, and with null once that was saved or given up. */
  keepSideText(sideText: SideText | null): void;
  sideText(): SideText | null;
  /** Keeps a text whose field is still to open, like one of an earlier page. Returns a function that drops it again. */
  keepWaiting(text: WaitingText): () => void;
  /** The newest of that kind whose field is to open again. It is kept until `keepSideText` has taken it up. */
  waitingText<Kind extends WaitingText["kind"]>(
    kind: Kind,
    isWanted?: (text: Extract<WaitingText, { kind: Kind }>) => boolean,
  ): Extract<WaitingText, { kind: Kind }> | undefined;
}
