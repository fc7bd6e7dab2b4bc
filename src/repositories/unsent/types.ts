/*
 * What callers hand to the three upserts. Optional fields get their defaults there: mode becomes
 * "compose", kind becomes "reply", and the others become null.
 */
import type { DraftMode, FocusDraft, FocusDraftKind } from "../records/types";

interface UnsentText {
  conversationId: string;
  text: string;
  marksJson?: string | null;
}

export interface DraftInput extends UnsentText {
  mode?: DraftMode;
  targetMessageId?: string | null;
}

export interface EditSessionInput extends UnsentText {
  messageId: string;
}

export interface FocusDraftInput extends UnsentText {
  originMessageId: string;
  kind?: FocusDraftKind;
}

export type FocusDraftEntry = Pick<FocusDraft, "kind" | "originMessageId" | "updatedAt">;
