/*
 * Builds the English texts whose wording depends on a count, from the plain English texts handed
 * in. Each entry pairs a form for exactly one with a form for other counts. Where the plain table
 * already holds a suitable text, the entry takes it from `texts`, so that wording is kept in one
 * place. Placeholders such as {n}, {title} and {messages} stay in the results, to be filled in
 * later. The closing `satisfies` checks each entry against the English plural forms and still
 * keeps the entry names for the inferred type.
 */
import type { CountedText } from "../counts";
import type { Texts } from "../table";

/**
 * The argument has to bring the subject, the verb and the possessive, because all of them change
 * with the count, and it must stop right before "readable files". With 3 conversations the
 * sentence runs "so the 3 conversations (…) are rebuilt from their readable files", with one it
 * runs "so 1 conversation (…) is rebuilt from its readable files". Only `conversations` is put in
 * here; the {n} and {messages} inside it pass through as written.
 */
const rebuilt = (conversations: string) =>
  `The saved app data in this folder is missing, so ${conversations} readable files: text only. Marks, replies, merges and drafts cannot be recovered. Nothing on this device is overwritten.`;

/** Its keys are those of every language's counted texts. */
export const enCounts = (texts: Texts) =>
  ({
    messages: { one: "{n} message", other: texts.trashMessages },
    replies: { one: "{n} reply", other: "{n} replies" },
    edits: { one: "{n} edited", other: "{n} edited" },
    photos: { one: "{n} photo", other: "{n} photos" },
    videos: { one: "{n} video", other: "{n} videos" },
    gifs: { one: "{n} GIF", other: "{n} GIFs" },
    files: { one: "{n} file", other: texts.shareIntoFiles },
    documents: { one: "{n} doc", other: "{n} docs" },
    photosAndVideos: { one: "{n} photo or video", other: texts.shareIntoPhotos },
    attachments: { one: "{n} attachment", other: "{n} attachments" },
    storedItems: { one: texts.storageHeaviestOne, other: texts.storageHeaviestItems },
    results: { one: texts.revealSearchOneResult, other: texts.revealSearchCount },
    daysWithMessages: { one: "{n} day with messages this month", other: "{n} days with messages this month" },

    messagesSelected: { one: texts.trashSelectedCount, other: texts.trashSelectedCount },
    conversationsSelected: { one: texts.trashSelectedCount, other: texts.trashSelectedCount },
    charactersSelected: { one: "{n} character selected", other: texts.excerptSelectedCount },

    deleteMessages: { one: "Delete {n} message?", other: "Delete {n} messages?" },
    messagesDeleted: { one: texts.messageDeleted, other: "{n} messages deleted" },
    deleteConversations: { one: "Delete {n} conversation?", other: "Delete {n} conversations?" },
    eraseConversations: { one: texts.trashDeleteNowQuestion, other: texts.trashDeleteSelectedQuestion },
    erasedInDays: { one: texts.trashDayLeft, other: texts.trashDaysLeft },
    duplicateConversations: {
      one: texts.duplicateConversationQuestion,
      other: texts.duplicateConversationsQuestion,
    },

    messagesMoved: { one: "Moved to “{title}”", other: "{n} messages moved to “{title}”" },
    moveTogether: {
      one: "{n} linked message (a reply, continuation or combination) moves along with it, so nothing is separated.",
      other: texts.moveTogetherNote,
    },

    messagesCombined: { one: "Combined {n} message", other: "Combined {n} messages" },
    combinedFrom: { one: "Combined from {n} message", other: "Combined from {n} messages" },
    combineAtLeast: { one: "Choose at least {n} message.", other: "Choose at least {n} messages." },
    combineAtMost: {
      one: "You can combine up to {n} message at once.",
      other: "You can combine up to {n} messages at once.",
    },

    heaviestSummary: { one: "{size} in {n} conversation", other: texts.storageHeaviestSummary },
    restored: {
      one: "{n} conversation and {messages} will be restored. Nothing on this device is overwritten.",
      other: "{n} conversations and {messages} will be restored. Nothing on this device is overwritten.",
    },
    rebuilt: {
      one: rebuilt("{n} conversation ({messages}) is rebuilt from its"),
      other: rebuilt("the {n} conversations ({messages}) are rebuilt from their"),
    },
  }) satisfies Record<string, CountedText<"en">>;
