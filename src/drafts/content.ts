import {
  normalizeMarks,
  normalizeMessageText,
  parseMarks,
  serializeMarks,
  shiftMarks,
  type TextMark,
} from "@/domain";

/** A text with its normalised marks. Replaced as a whole, never changed, so a write can keep what it wrote. */
export interface Content {
  readonly text: string;
  readonly marks: readonly TextMark[];
}

/** The message that a draft replies to or continues. */
export interface ComposeLink {
  readonly kind: "reply" | "continue";
  readonly messageId: string;
}

export interface ComposeDraft extends Content {
  readonly link: ComposeLink | null;
}

/** A message that was taken out of its field, and is sent once all that goes with it has been stored. */
export interface HeldMessage extends Content {
  readonly link: ComposeLink | null;
}

export interface EditState extends Content {
  readonly messageId: string;
}

export interface FocusContent extends Content, ComposeLink {
  /** Typed before the focus's stored draft was read, which is still to be put in front of it. */
  readonly unread?: true;
}

export const NO_CONTENT: Content = { text: "", marks: [] };
export const NO_COMPOSE: ComposeDraft = { ...NO_CONTENT, link: null };

export const isBlank = (text: string): boolean => normalizeMessageText(text) === null;

/** The text as it is stored, with its outer white space; a blank text is never stored. */
export const toDurableDraftText = (text: string): string | null => (isBlank(text) ? null : text);

export const contentOf = ({ text, marks }: Content): Content => ({ text, marks });

export const focusContent = ({ kind, messageId }: ComposeLink, content: Content): FocusContent => ({
  kind,
  messageId,
  ...contentOf(content),
});

export const focusKey = ({ kind, messageId }: ComposeLink): string => `${kind}:${messageId}`;

export function storedContent(row: { text: string | null; marksJson: string | null }): Content {
  const text = row.text ?? "";
  return { text, marks: parseMarks(row.marksJson, text) };
}

export function messageContent(message: { text: string | null; marks?: readonly TextMark[] }): Content {
  const text = message.text ?? "";
  return { text, marks: normalizeMarks(message.marks ?? [], text) };
}

export function isSameLink(a: ComposeLink | null, b: ComposeLink | null): boolean {
  return a?.kind === b?.kind && a?.messageId === b?.messageId;
}

export function isSameContent(a: Content, b: Content): boolean {
  return a.text === b.text && serializeMarks(a.marks) === serializeMarks(b.marks);
}

const withoutAccents = (text: string) => text.normalize("NFD").replace(/[\u0300-\u036F]/g, "");

/** Ignores accents: a keyboard may still correct one after Send was pressed. */
export function isSameComposerText(a: string, b: string): boolean {
  return a === b || withoutAccents(a) === withoutAccents(b);
}

/** The addition on a line of its own after the base, or alone when the base is empty. */
export function appendContent(base: Content, addition: Content): Content {
  const lead = base.text ? `${base.text}\n` : "";
  const text = lead + addition.text;
  return { text, marks: normalizeMarks([...base.marks, ...shiftMarks(addition.marks, lead.length)], text) };
}

/** The second on a line of its own after the first, or whichever says something. */
export function joinContent(first: Content, second: Content): Content {
  if (first.text === "" || second.text === "") return contentOf(first.text ? first : second);
  return appendContent(first, second);
}
