/*
 * Draws random but repeatable commands for a notebook and runs them. `next` reads the notebook,
 * picks a conversation, gathers a scene and lets one weighted draw turn it into a command record,
 * without running it. `run` executes the record and remembers registered assets and the last move,
 * which flow into later scenes. All choices come from one seeded generator, so adding, dropping or
 * reordering a random call changes everything drawn after it.
 */
import { TAG_COLORS, TEXT_MARK_TYPES } from "@/domain";
import type { Asset, MessageWithRelation, MovedMessages, MoveOrigin } from "@/repositories/client";
import { type CommandOutcome, type CommandRecord, type Notebook, record, runCommand } from "./commandRecords";
import { createRandom, type Random } from "./random";

const FEWEST_CONVERSATIONS = 3;
const RECENT_MESSAGES = 12;
const RECENT_ASSETS = 8;
/**
 * Splitting at spaces leaves the line break as an item of its own, and no item is empty, so a
 * drawn text has at least one character.
 */
const WORDS =
  'river stone Café plan! 東京 ☕ 👍🏽 #work @home a-b "quoted" it\'s https://example.org/a \n'.split(" ");

/** The part of the notebook that one command is drawn for. */
interface Scene {
  db: Notebook;
  random: Random;
  conversationId: string;
  /** All that aren't in the trash. */
  conversationIds: string[];
  /** The newest visible messages of the conversation. */
  messages: MessageWithRelation[];
  /** Assets that earlier commands of this generator have registered. */
  assetIds: string[];
  /** That of the last move which earlier commands of this generator have made. */
  lastMove?: MoveOrigin;
}

/** Answers nothing when the scene has nothing for it. */
type Draw<Given = Scene> = (scene: Given) => CommandRecord | undefined | Promise<CommandRecord | undefined>;

const idsOf = (rows: readonly { id: string }[]) => rows.map(({ id }) => id);

const words = (random: Random) =>
  Array.from({ length: 1 + random.below(8) }, () => random.pick(WORDS)).join(" ");

function markedText(random: Random) {
  const text = words(random);
  // The start is below the text's length and the end is the length itself, so the mark covers at
  // least one character. It is drawn even when the next line drops it.
  const mark = { start: random.below(text.length), end: text.length, type: random.pick(TEXT_MARK_TYPES) };
  return { text, marks: random.chance(0.3) ? [mark] : [] };
}

/**
 * Adds a random recent message to the scene. Without messages it gives nothing, and `next` sends a
 * plain message instead.
 */
function onMessage(draw: Draw<Scene & { message: MessageWithRelation; messageId: string }>): Draw {
  return (scene) => {
    if (scene.messages.length === 0) return;
    const message = scene.random.pick(scene.messages);
    return draw({ ...scene, message, messageId: message.id });
  };
}

/**
 * Picks one or two conversations from the trash, or just one if it holds no more.
 */
function onTrash(draw: (conversationIds: string[]) => CommandRecord): Draw {
  return async ({ db, random }) => {
    const trashed = idsOf(await db.trash.listTrashedConversations());
    return trashed.length > 0 ? draw(random.some(trashed, 1 + random.below(2))) : undefined;
  };
}

function excerptOf({ random, message }: { random: Random; message: MessageWithRelation }) {
  // By code points: no selection ends inside a surrogate pair.
  const characters = [...(message.text ?? "")];
  // Counted in code points, while `start` is in string units. In "☕ 👍a", a `first` of 3 gives
  // start 4, because the thumb takes two units; the excerpt "a" then ends at 5. An empty text
  // gives an empty excerpt from 0 to 0.
  const first = random.below(characters.length);
  const start = characters.slice(0, first).join("").length;
  const excerpt = characters.slice(first, first + 1 + random.below(12)).join("");
  return { messageId: message.id, start, end: start + excerpt.length, excerpt };
}

function send({ random, conversationId, assetIds }: Scene, link = {}) {
  // Until an asset has been registered through `run`, the list is empty and the message goes out
  // without attachments.
  const attached = random.chance(0.15) ? random.some(assetIds, 1 + random.below(2)) : [];
  return record.sendMessage({ conversationId, ...markedText(random), assetIds: attached, ...link });
}

const createConversation = (random: Random) =>
  record.conversations.createConversation({ title: random.chance(0.8) ? words(random) : null });

/**
 * Weights are relative to those in all three tables, and they count in steps of a tenth. A draw
 * that gives nothing becomes a plain send, so sends come up more often than their weight says.
 */
const WRITING: [weight: number, Draw][] = [
  [18, (scene) => send(scene)],
  [14, onMessage((scene) => send(scene, { replyToMessageId: scene.messageId }))],
  [12, onMessage((scene) => send(scene, { continueFromMessageId: scene.messageId }))],
  [4, onMessage(({ random, messageId }) => record.editMessage({ messageId, ...markedText(random) }))],
  [3, onMessage(({ messageId }) => record.deleteMessage({ messageId }))],
  [
    1,
    ({ random, conversationId, messages }) =>
      record.deleteMessages({ conversationId, messageIds: random.some(idsOf(messages), 3) }),
  ],
  [4, ({ random, conversationId }) => record.drafts.upsertDraft({ conversationId, text: words(random) })],
  [1, ({ conversationId }) => record.drafts.deleteDraft(conversationId)],
  [
    2,
    onMessage(({ random, conversationId, messageId }) =>
      record.focusDrafts.upsertFocusDraft({
        conversationId,
        originMessageId: messageId,
        text: words(random),
      }),
    ),
  ],
  [
    1,
    onMessage(({ random, conversationId, messageId }) =>
      record.editSessions.upsertEditSession({ conversationId, messageId, text: words(random) }),
    ),
  ],
  [1, ({ conversationId }) => record.editSessions.deleteEditSession(conversationId)],
];

/**
 * `some` gives fewer ids when the conversation has fewer messages, so a merge or a move can be
 * drawn with one message or none.
 */
const LINKING: [weight: number, Draw][] = [
  [
    4,
    ({ random, conversationId, messages }) =>
      record.mergeMessages({
        conversationId,
        sourceMessageIds: random.some(idsOf(messages), 2 + random.below(2)),
        mode: random.pick(["collapse", "keep"]),
        ...markedText(random),
      }),
  ],
  [
    3,
    ({ messages }) => {
      // Takes the first recent message that carries a merge, so only merges within reach of the
      // scene are undone.
      const merge = messages.find((message) => message.merge)?.merge;
      return merge ? record.undoMerge({ mergeId: merge.mergeId }) : undefined;
    },
  ],
  [
    6,
    onMessage(({ conversationId, message }) => {
      // A message with both links has its relation undone first. The target is passed along as the
      // one that the link is expected to have.
      const link = message.relation ?? message.continuation;
      if (!link) return;
      return record.undoMessageRelation({
        conversationId,
        sourceMessageId: message.id,
        relationType: link.type,
        expectedTargetMessageId: link.targetMessageId,
      });
    }),
  ],
  [
    5,
    ({ random, conversationIds, messages }) =>
      record.moveMessages({
        messageIds: random.some(idsOf(messages), 1 + random.below(4)),
        destinationConversationId: random.pick(conversationIds),
      }),
  ],
  [3, ({ lastMove }) => lastMove && record.undoMove(lastMove)],
  [1, onMessage((scene) => record.markExcerpt(excerptOf(scene)))],
  [0.5, onMessage((scene) => record.deriveExcerpt(excerptOf(scene)))],
  [
    2,
    onMessage((scene) =>
      record.moveExcerpt({
        ...excerptOf(scene),
        destinationConversationId: scene.random.pick(scene.conversationIds),
      }),
    ),
  ],
  [
    3,
    onMessage(({ random, messageId }) =>
      record.marks.setMessageMark(messageId, random.pick(["favorite", "pin"]), random.chance(0.7)),
    ),
  ],
  [
    1,
    onMessage(({ random, message, messages }) => {
      // Mentions the last word: for "river plan!" the label is "plan!", from 6 to 11. The target
      // is any recent message, possibly this one itself.
      const label = message.text?.split(" ").at(-1) ?? "";
      const end = message.text?.length ?? 0;
      const mention = { start: end - label.length, end, label, targetMessageId: random.pick(messages).id };
      return record.plan.saveMentions(message.id, [mention]);
    }),
  ],
];

/**
 * These draws change conversations, tags and assets rather than messages. More weight lies on
 * deleting than on creating, which is why `next` keeps a minimum number of conversations.
 */
const KEEPING: [weight: number, Draw][] = [
  [0.7, ({ random }) => createConversation(random)],
  [1, ({ random, conversationId }) => record.conversations.renameConversation(conversationId, words(random))],
  [0.5, ({ conversationId }) => record.conversations.pinConversation(conversationId)],
  [0.5, ({ conversationId }) => record.conversations.archiveConversation(conversationId)],
  [3, ({ conversationId }) => record.conversations.unarchiveConversation(conversationId)],
  [0.7, ({ conversationId }) => record.duplicateConversation({ conversationId })],
  [1.5, ({ conversationId }) => record.deleteConversations({ conversationIds: [conversationId] })],
  [0.5, ({ conversationId }) => record.conversations.softDeleteConversation(conversationId)],
  [0.7, onTrash((conversationIds) => record.restoreConversations({ conversationIds }))],
  [0.7, onTrash((conversationIds) => record.purgeConversations({ conversationIds }))],
  [0.5, ({ random }) => record.plan.createTag(`tag ${random.below(100)}`, random.pick(TAG_COLORS))],
  [
    1,
    async ({ db, random, conversationId }) => {
      // Read at drawing time, so a tag made by an earlier command can be toggled; with no tags
      // yet, a message is sent.
      const tags = await db.plan.listTags();
      return tags.length > 0 ? record.plan.toggleTag(conversationId, random.pick(tags).id) : undefined;
    },
  ],
  [
    0.5,
    ({ random, conversationId, assetIds }) =>
      record.plan.setBackground(conversationId, random.pick([...assetIds, null])),
  ],
  [
    1.5,
    ({ random }) =>
      record.assets.registerAsset({
        kind: random.pick(["image", "video", "file"]),
        mimeType: "application/octet-stream",
        displayName: "attachment",
        sizeBytes: random.below(100_000),
        storageKey: `m-${random.below(2 ** 32)}`,
      }),
  ],
];

/**
 * Repeats each draw ten times its weight, so that an even pick follows the weights: 18 becomes 180
 * entries and 0.5 becomes 5. A weight under 0.05 would round to none.
 */
const DRAWS = [...WRITING, ...LINKING, ...KEEPING].flatMap(([weight, draw]) =>
  Array<Draw>(Math.round(weight * 10)).fill(draw),
);

/**
 * An endless, seeded stream of commands of every kind. Each is drawn for the notebook as its public reads
 * show it at that moment, so the stream goes on over a notebook that was killed and opened again. Most
 * commands succeed; some are refused, as a user's would be.
 */
export function createRandomCommands(seed: number) {
  const random = createRandom(seed);
  let assetIds: string[] = [];
  let lastMove: MoveOrigin | undefined;
  return {
    async next(db: Notebook): Promise<CommandRecord> {
      const conversations = await db.conversations.listConversations({ includeArchived: true });
      // Comes before any pick from the list, which therefore is never empty. It also leaves moves
      // more than one possible destination.
      if (conversations.length < FEWEST_CONVERSATIONS) return createConversation(random);
      const conversationIds = idsOf(conversations);
      const conversationId = random.pick(conversationIds);
      const messages = await db.messages.getLatestMessages(conversationId, RECENT_MESSAGES);
      const scene = { db, random, conversationId, conversationIds, messages, assetIds, lastMove };
      // The fallback guarantees a command on every call, whatever the scene lacks.
      return (await random.pick(DRAWS)(scene)) ?? send(scene);
    },

    /** Runs a command of this stream. It remembers what no read lists: unattached assets, and the last move. */
    async run(db: Notebook, command: CommandRecord): Promise<CommandOutcome> {
      const outcome = await runCommand(db, command);
      if (outcome.done && command.name === "assets.registerAsset") {
        // Keeps the last seven ids and adds the new one, so at most eight are remembered: `slice(1
        // - 8)` is `slice(-7)`.
        assetIds = [...assetIds.slice(1 - RECENT_ASSETS), (outcome.result as Asset).id];
      }
      // A refused move leaves the earlier origin in place. Undoing a move doesn't clear it either,
      // so the same undo can be drawn again.
      if (outcome.done && command.name === "moveMessages")
        lastMove = (outcome.result as MovedMessages).origin;
      return outcome;
    },
  };
}
