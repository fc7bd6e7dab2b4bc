/*
 * Builds the sample messages for the message section, as props ready to be spread into
 * `MessageCell`. Shared texts and messages come first, then the two lists that combine them with
 * cell options. Replies quote the same constants that other cells display, so the samples read as
 * one conversation. The order of `TIMELINE_CELLS` matters, because the message section picks its
 * favourites and pins by position.
 */
import type { MessageCellProps } from "@/conversation/cell/cellProps";
import type { TextMarkType } from "@/domain";
import type { MessageViewModel } from "@/message/messageViewModel";
import { sampleAsset, sampleMessage, sampleQuote } from "@/testing/sampleMessages";

/**
 * Finds the range of each stretch by searching the text, so samples name words instead of counting
 * offsets. A stretch must occur in the text, since `indexOf` gives -1 otherwise, and only its
 * first occurrence is marked. The record allows one stretch per mark type.
 */
function marked(text: string, stretches: Partial<Record<TextMarkType, string>>): MessageViewModel {
  const marks = Object.entries(stretches).map(([type, stretch]) => {
    const start = text.indexOf(stretch);
    // `end` is exclusive. In the formatted sample "Saturday" covers 0 to 8, and "Bread first",
    // after the line break, 9 to 20.
    return { start, end: start + stretch.length, type: type as TextMarkType };
  });
  return sampleMessage(text, { marks });
}

/**
 * Ends in a space so that `repeat` joins the copies cleanly; the edited timeline sample trims it.
 */
const WALK =
  "Walked home along the river instead of taking the tram. The light was low and everything smelled of " +
  "cut grass, and for the first time in weeks I didn't think about the deadline at all. ";
const QUESTION = "Should the second chapter open with the letter, or with the empty house?";
const ANSWER = "The house. The letter only hurts once we know who isn't there to read it.";
const CODE = "rsync -a notes/ backup/\nls backup | wc -l";
const SAYING = "Attention is the beginning of devotion.";
/**
 * Goes either into `sampleMessage` as options or over a finished message, to turn it into a
 * guide's.
 */
const GUIDE = { isOwn: false, isGuide: true };
/**
 * Shared by the combined message and by the original that was merged into it, so both carry the
 * same merge id. `as const` keeps the mode a literal type.
 */
const MERGE = { mergeId: "merge", mode: "collapse", sourceCount: 3 } as const;

/**
 * Three paragraphs, matching the `sourceCount` of 3. Both lists use this one object, and the
 * merged original points to its id.
 */
const combined = sampleMessage(
  "Book the night train before Friday.\n\nAsk Inês whether the flat has a desk.\n\nTimetable: example.org/trains",
  { merge: MERGE },
);
const formatted = marked(
  "Saturday\nBread first, then the market. Call Mum before noon, return the drill, and really rest.",
  {
    heading: "Saturday",
    bold: "Bread first",
    highlight: "before noon",
    strike: "return the drill",
    italic: "really",
  },
);
/**
 * The code and the saying are inserted from the same constants that are searched for, so their
 * ranges still fit when the wording changes. Here "nightly.sh" covers 21 to 31, and the code block
 * starts at 37, right after the first line break.
 */
const technical = marked(`The backup runs from nightly.sh now:\n${CODE}\nAs she wrote:\n${SAYING}`, {
  monospace: "nightly.sh",
  codeblock: CODE,
  quote: SAYING,
});
/**
 * One link without a scheme and one long full address. No marks are passed, so finding the links
 * is left to the cell.
 */
const links = sampleMessage(
  "The recipe is on example.org/soup, the long read at https://www.example.com/essays/2025/on-keeping-a-notebook.html",
);

/** Cells as a conversation's timeline draws them. */
export const TIMELINE_CELLS: MessageCellProps[] = [
  { message: sampleMessage("Write anything here. It stays on this device.", GUIDE) },
  { message: sampleMessage("Ok"), showTail: false },
  { message: sampleMessage(WALK.trim(), { editedAt: 1 }) },
  { message: formatted, showTail: false },
  { message: technical, showTail: false },
  { message: links },
  { message: sampleMessage("🌿") },
  { message: sampleMessage(QUESTION, { directReplyCount: 2 }), latestReplyExcerpt: ANSWER },
  { message: sampleMessage(ANSWER, { relation: sampleQuote("reply", QUESTION) }) },
  { message: sampleMessage("Still true.", { relation: sampleQuote("reply", null) }) },
  { message: sampleMessage("Then cut the prologue.", { continuation: sampleQuote("continuation", ANSWER) }) },
  { message: sampleMessage("Pack\npassport, charger\n...\nBuy there\nsun cream\n___\nLeave the laptop.") },
  { message: combined, derivedPanel: true },
  { message: sampleMessage(WALK.repeat(12), { id: "long" }), showTail: false, emphasis: "spill" },
  { message: sampleMessage("Tomorrow: start with the hard page."), emphasis: "live" },
];

/** Cells in the modes of the focus views, the trash and the originals of a combined message. */
export const OTHER_CELLS: MessageCellProps[] = [
  { message: sampleMessage(WALK, { assets: [sampleAsset()] }), focusPreview: true },
  { message: combined, focusPreview: true, derivedPanel: true },
  { message: sampleMessage(QUESTION), lead: "reply" },
  { message: sampleMessage(ANSWER), lead: "continue", centered: true },
  { message: sampleMessage("Then cut the prologue.", { directReplyCount: 3 }), centered: true },
  { message: combined },
  { message: sampleMessage("Ask Inês.", { mergedInto: { ...MERGE, destinationMessageId: combined.id } }) },
  { message: { ...technical, ...GUIDE, relation: sampleQuote("reply", QUESTION) } },
  { message: { ...links, ...GUIDE }, canvasWidth: 560, emphasis: "live" },
  { message: sampleMessage("", { assets: [sampleAsset({ caption: "Tram 28, at dusk" })] }) },
];
