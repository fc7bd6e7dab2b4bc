import { TAG_COLORS, TEXT_MARK_TYPES } from "@/domain";
import type { Asset, MessageWithRelation } from "@/repositories/client";
import { type CommandOutcome, type CommandRecord, type Notebook, record, runCommand } from "./commandRecords";
import { createDice, type Dice } from "./dice";

const FEWEST_CONVERSATIONS = 3;
const RECENT_MESSAGES = 12;
const RECENT_ASSETS = 8;
const WORDS =
  'river stone Café plan! 東京 ☕ 👍🏽 #work @home a-b "quoted" it\'s https://example.org/a \n'.split(" ");

/** The part of the notebook that one command is drawn for. */
interface Scene {
  db: Notebook;
  dice: Dice;
  conversationId: string;
  /** All that aren't in the trash. */
  conversationIds: string[];
  /** The newest visible messages of the conversation. */
  messages: MessageWithRelation[];
  /** Assets that earlier commands of this generator have registered. */
  assetIds: string[];
}

/** Answers nothing when the scene has nothing for it. */
type Draw<Given = Scene> = (scene: Given) => CommandRecord | undefined | Promise<CommandRecord | undefined>;

const idsOf = (rows: readonly { id: string }[]) => rows.map(({ id }) => id);

const words = (dice: Dice) => Array.from({ length: 1 + dice.below(8) }, () => dice.pick(WORDS)).join(" ");

function markedText(dice: Dice) {
  const text = words(dice);
  const mark = { start: dice.below(text.length), end: text.length, type: dice.pick(TEXT_MARK_TYPES) };
  return { text, marks: dice.chance(0.3) ? [mark] : [] };
}

function onMessage(draw: Draw<Scene & { message: MessageWithRelation; messageId: string }>): Draw {
  return (scene) => {
    if (scene.messages.length === 0) return;
    const message = scene.dice.pick(scene.messages);
    return draw({ ...scene, message, messageId: message.id });
  };
}

function onTrash(draw: (conversationIds: string[]) => CommandRecord): Draw {
  return async ({ db, dice }) => {
    const trashed = idsOf(await db.trash.listTrashedConversations());
    return trashed.length > 0 ? draw(dice.some(trashed, 1 + dice.below(2))) : undefined;
  };
}

function excerptOf({ dice, message }: { dice: Dice; message: MessageWithRelation }) {
  // By code points: no selection ends inside a surrogate pair.
  const characters = [...(message.text ?? "")];
  const first = dice.below(characters.length);
  const start = characters.slice(0, first).join("").length;
  const excerpt = characters.slice(first, first + 1 + dice.below(12)).join("");
  return { messageId: message.id, start, end: start + excerpt.length, excerpt };
}

function send({ dice, conversationId, assetIds }: Scene, link = {}) {
  const attached = dice.chance(0.15) ? dice.some(assetIds, 1 + dice.below(2)) : [];
  return record.sendMessage({ conversationId, ...markedText(dice), assetIds: attached, ...link });
}

const createConversation = (dice: Dice) =>
  record.conversations.createConversation({ title: dice.chance(0.8) ? words(dice) : null });

const WRITING: [weight: number, Draw][] = [
  [18, (scene) => send(scene)],
  [14, onMessage((scene) => send(scene, { replyToMessageId: scene.messageId }))],
  [12, onMessage((scene) => send(scene, { continueFromMessageId: scene.messageId }))],
  [4, onMessage(({ dice, messageId }) => record.editMessage({ messageId, ...markedText(dice) }))],
  [3, onMessage(({ messageId }) => record.deleteMessage({ messageId }))],
  [
    1,
    ({ dice, conversationId, messages }) =>
      record.deleteMessages({ conversationId, messageIds: dice.some(idsOf(messages), 3) }),
  ],
  [4, ({ dice, conversationId }) => record.drafts.upsertDraft({ conversationId, text: words(dice) })],
  [1, ({ conversationId }) => record.drafts.deleteDraft(conversationId)],
  [
    2,
    onMessage(({ dice, conversationId, messageId }) =>
      record.focusDrafts.upsertFocusDraft({ conversationId, originMessageId: messageId, text: words(dice) }),
    ),
  ],
  [
    1,
    onMessage(({ dice, conversationId, messageId }) =>
      record.editSessions.upsertEditSession({ conversationId, messageId, text: words(dice) }),
    ),
  ],
  [1, ({ conversationId }) => record.editSessions.deleteEditSession(conversationId)],
];

const LINKING: [weight: number, Draw][] = [
  [
    4,
    ({ dice, conversationId, messages }) =>
      record.mergeMessages({
        conversationId,
        sourceMessageIds: dice.some(idsOf(messages), 2 + dice.below(2)),
        mode: dice.pick(["collapse", "keep"]),
        ...markedText(dice),
      }),
  ],
  [
    3,
    ({ messages }) => {
      const merge = messages.find((message) => message.merge)?.merge;
      return merge ? record.undoMerge({ mergeId: merge.mergeId }) : undefined;
    },
  ],
  [
    6,
    onMessage(({ conversationId, message }) => {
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
    onMessage(({ dice, conversationIds, messageId }) =>
      record.moveMessage({ messageId, destinationConversationId: dice.pick(conversationIds) }),
    ),
  ],
  [1, onMessage((scene) => record.markExcerpt(excerptOf(scene)))],
  [0.5, onMessage((scene) => record.deriveExcerpt(excerptOf(scene)))],
  [
    2,
    onMessage((scene) =>
      record.moveExcerpt({
        ...excerptOf(scene),
        destinationConversationId: scene.dice.pick(scene.conversationIds),
      }),
    ),
  ],
  [
    3,
    onMessage(({ dice, messageId }) =>
      record.marks.setMessageMark(messageId, dice.pick(["favorite", "pin"]), dice.chance(0.7)),
    ),
  ],
  [
    1,
    onMessage(({ dice, message, messages }) => {
      const label = message.text?.split(" ").at(-1) ?? "";
      const end = message.text?.length ?? 0;
      const mention = { start: end - label.length, end, label, targetMessageId: dice.pick(messages).id };
      return record.plan.saveMentions(message.id, [mention]);
    }),
  ],
];

const KEEPING: [weight: number, Draw][] = [
  [0.7, ({ dice }) => createConversation(dice)],
  [1, ({ dice, conversationId }) => record.conversations.renameConversation(conversationId, words(dice))],
  [0.5, ({ conversationId }) => record.conversations.pinConversation(conversationId)],
  [0.5, ({ conversationId }) => record.conversations.archiveConversation(conversationId)],
  [3, ({ conversationId }) => record.conversations.unarchiveConversation(conversationId)],
  [0.7, ({ conversationId }) => record.duplicateConversation({ conversationId })],
  [1.5, ({ conversationId }) => record.deleteConversations({ conversationIds: [conversationId] })],
  [0.5, ({ conversationId }) => record.conversations.softDeleteConversation(conversationId)],
  [0.7, onTrash((conversationIds) => record.restoreConversations({ conversationIds }))],
  [0.7, onTrash((conversationIds) => record.purgeConversations({ conversationIds }))],
  [0.5, ({ dice }) => record.plan.createTag(`tag ${dice.below(100)}`, dice.pick(TAG_COLORS))],
  [
    1,
    async ({ db, dice, conversationId }) => {
      const tags = await db.plan.listTags();
      return tags.length > 0 ? record.plan.toggleTag(conversationId, dice.pick(tags).id) : undefined;
    },
  ],
  [
    0.5,
    ({ dice, conversationId, assetIds }) =>
      record.plan.setBackground(conversationId, dice.pick([...assetIds, null])),
  ],
  [
    1.5,
    ({ dice }) =>
      record.assets.registerAsset({
        kind: dice.pick(["image", "video", "file"]),
        mimeType: "application/octet-stream",
        displayName: "attachment",
        sizeBytes: dice.below(100_000),
        storageKey: `m-${dice.below(2 ** 32)}`,
      }),
  ],
];

const DRAWS = [...WRITING, ...LINKING, ...KEEPING].flatMap(([weight, draw]) =>
  Array<Draw>(Math.round(weight * 10)).fill(draw),
);

/**
 * An endless, seeded stream of commands of every kind. Each is drawn for the notebook as its public reads
 * show it at that moment, so the stream goes on over a notebook that was killed and opened again. Most
 * commands succeed; some are refused, as a user's would be.
 */
export function createRandomCommands(seed: number) {
  const dice = createDice(seed);
  let assetIds: string[] = [];
  return {
    async next(db: Notebook): Promise<CommandRecord> {
      const conversations = await db.conversations.listConversations({ includeArchived: true });
      if (conversations.length < FEWEST_CONVERSATIONS) return createConversation(dice);
      const conversationIds = idsOf(conversations);
      const conversationId = dice.pick(conversationIds);
      const messages = await db.messages.getLatestMessages(conversationId, RECENT_MESSAGES);
      const scene = { db, dice, conversationId, conversationIds, messages, assetIds };
      return (await dice.pick(DRAWS)(scene)) ?? send(scene);
    },

    /** Runs a command of this stream. It remembers new assets, since no read lists the unattached ones. */
    async run(db: Notebook, command: CommandRecord): Promise<CommandOutcome> {
      const outcome = await runCommand(db, command);
      if (outcome.done && command.name === "assets.registerAsset") {
        assetIds = [...assetIds.slice(1 - RECENT_ASSETS), (outcome.result as Asset).id];
      }
      return outcome;
    },
  };
}
