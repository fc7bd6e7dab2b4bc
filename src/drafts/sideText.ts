import { normalizeMarks, resolveTypedSyntax, trimWithMarks } from "@/domain";
import type { MessageRepository } from "@/repositories/client";
import { appendContent, contentOf, type EditState, focusContent, focusKey, isSameContent } from "./content";
import type { JournalRecord } from "./journalRecord";
import type { SessionState } from "./sessionState";
import type { RecoveredDrafts } from "./storage";
import type { Combination, SideText, TypedCaption, WaitingText } from "./types";

/** Null where nothing was written that the photo doesn't say already. */
export function typedCaption(
  messageId: string,
  { id: assetId, caption }: { id: string; caption?: string | null },
  text: string,
): TypedCaption | null {
  const [typed, storedText] = [text.trim(), caption?.trim() ?? ""];
  const isNew = typed !== "" && typed !== storedText;
  return isNew ? { kind: "caption", messageId, assetId, storedText, text, marks: [] } : null;
}

type Messages = Pick<MessageRepository, "getMessage">;

async function recoverEdit(messages: Messages, sideText: SideText & { kind: "edit" }) {
  const { messageId, storedText, savedText, savedTexts = [], text, marks } = sideText;
  const message = await messages.getMessage(messageId);
  const stored = message?.text ?? "";
  // This edit was saved, or a later one that it would overwrite.
  if (message && ![storedText, savedText, ...savedTexts].includes(stored)) return {};
  const resolved = resolveTypedSyntax(text, marks, storedText);
  const wasSaved = isSameContent(trimWithMarks(resolved.text, resolved.marks), {
    text: stored,
    marks: normalizeMarks(message?.marks ?? [], stored),
  });
  // An edit whose message is gone goes to the composer when it is written.
  return wasSaved ? {} : { edit: { messageId, text, marks } };
}

async function recoverCombination(messages: Messages, state: SessionState, combination: Combination) {
  const sources = await Promise.all(combination.sourceIds.map((id) => messages.getMessage(id)));
  const into = sources[0]?.mergedInto;
  const combined = into && (await messages.getMessage(into.destinationMessageId));
  const areAllIn = sources.every((source) => source?.mergedInto?.mergeId === into?.mergeId);
  // Combined by hand with more or fewer messages, they went without these words.
  if (areAllIn && combined?.merge?.sourceCount === sources.length) return {};
  const isThere = (source: (typeof sources)[number]) =>
    source?.deletedAt === null && !source.mergedInto && source.conversationId === state.conversationId;
  if (sources.every(isThere)) return { waiting: combination };
  state.compose = { ...state.compose, ...appendContent(state.compose, combination) };
  return {};
}

async function recoverCaption(messages: Messages, state: SessionState, caption: TypedCaption) {
  const message = await messages.getMessage(caption.messageId);
  const assets = message?.assets ?? [];
  // The conversation compares it with the stored one when it opens the field.
  if (message?.deletedAt === null && assets.some(({ id }) => id === caption.assetId))
    return { waiting: caption };
  // The photo is gone, or an edited copy has its place, which may have been saved with these words.
  if (!assets.some((asset) => asset.caption === caption.text.trim()))
    state.compose = { ...state.compose, ...appendContent(state.compose, caption) };
  return {};
}

/** Finds the place of a text that an earlier page was writing, unless that page had already saved it. */
async function recoverSideText(messages: Messages, state: SessionState, sideText: SideText) {
  if (sideText.kind === "edit") return recoverEdit(messages, sideText);
  if (sideText.kind === "combination") return recoverCombination(messages, state, sideText);
  if (sideText.kind === "caption") return recoverCaption(messages, state, sideText);
  if (await messages.getMessage(sideText.sentId)) return {};
  const key = focusKey(sideText);
  const pending = state.pendingFocusWrites.get(key);
  state.pendingFocusWrites.set(
    key,
    pending
      ? { ...pending, ...appendContent(pending, sideText) }
      : { ...focusContent(sideText, contentOf(sideText)), unread: true },
  );
  return {};
}

export async function recoverSideTexts(
  messages: Messages,
  state: SessionState,
  { sideText, waitingTexts: before = [] }: JournalRecord,
): Promise<Pick<RecoveredDrafts, "edit" | "waitingTexts">> {
  let edit: EditState | undefined;
  const waitingTexts: WaitingText[] = [];
  for (const text of sideText ? [sideText, ...before] : before) {
    const found: { edit?: EditState; waiting?: WaitingText } = await recoverSideText(messages, state, text);
    edit ??= found.edit;
    if (found.waiting) waitingTexts.push(found.waiting);
  }
  return { edit, waitingTexts };
}
