/*
 * Builds the options menu of a conversation from a table of offers. Each offer looks at the
 * current screen and returns an option, or null where it doesn't apply; the sections are then put
 * together from what is left. Running an option changes the screen state directly, or sends a
 * command to the database and afterwards amends the record, opens the copy or leaves the screen.
 * Duplicating and trashing ask first and share one lock for each conversation.
 */
import { confirm } from "@/design/alerts/confirm";
import { nativeMenuIcons } from "@/design/icons/menuIcons";
import type { MenuAction } from "@/design/menus/menuAction";
import { holdScreen } from "@/platform/alert";
import { announce } from "@/platform/announce";
import type { Router } from "@/platform/routing/router";
import { type DatabaseClient, trashConversations } from "@/repositories/client";
import { alertFailure } from "@/shell/alertFailure";
import { currentAppLanguage } from "@/strings/language";
import type { StringTable } from "@/strings/table";
import { duplicationTexts } from "@/strings/web/duplication";
import { conversationHref, leaveConversation } from "../../shared/conversationHref";
import { loadChatChrome } from "../chrome/chatChrome";
import type { ConversationRecord } from "../useConversationRecord";
import type { ScreenState } from "../useConversationScreen";

interface OptionInputs {
  screen: ScreenState;
  db: DatabaseClient;
  router: Router;
  strings: StringTable;
}

/**
 * The menu reports only the id of the chosen action, and the header looks up `run` by it across
 * all sections, so ids must be unique in the whole menu.
 */
interface ConversationOption extends MenuAction {
  run(): void;
}

/** Null while the option doesn't apply. */
type Offer = (inputs: OptionInputs) => ConversationOption | null;

const select: Offer = ({ screen, strings }) =>
  screen.canModify
    ? {
        id: "select",
        title: strings.selectAction,
        image: nativeMenuIcons.select,
        run: () => screen.selection.beginEmpty("select"),
      }
    : null;

/**
 * Only raises a flag; the sheet that it brings up does the renaming and amends the title.
 */
const rename: Offer = ({ screen, strings }) => ({
  id: "rename",
  title: strings.rename,
  image: nativeMenuIcons.rename,
  run: () => screen.setRenaming(true),
});

/** The conversations that are being duplicated or deleted, which takes its time with a long one. */
const busy = new Set<string>();

/** Does nothing where the press before it is still being carried out, even if the screen was left meanwhile. */
async function unlessBusy(conversationId: string, work: () => Promise<unknown>): Promise<void> {
  // The check and the add run without an await between them, so two quick presses can't both get
  // through. As the set is shared, a conversation can't be trashed while it is being duplicated,
  // nor the reverse.
  if (busy.has(conversationId)) return;
  busy.add(conversationId);
  // The work has to handle its own failures: a rejection would skip the next line and keep the id
  // locked.
  await work();
  busy.delete(conversationId);
}

const duplicate: Offer = ({ screen: { conversationId }, db, router, strings }) => {
  async function copy() {
    // What is typed meanwhile would be torn between the two.
    const { end } = holdScreen(duplicationTexts(currentAppLanguage().tag).duplicating);
    try {
      // A failed duplication skips to the alert and leaves the user on the original. A failure to
      // load the chrome is swallowed, and the copy opens all the same.
      const { conversation } = await db.duplicateConversation({ conversationId });
      // Until this is known, the copy has no field, and the first letters would go nowhere.
      await loadChatChrome(db, conversation.id).catch(() => null);
      announce(strings.duplicatedAnnouncement);
      router.replace(conversationHref(conversation.id));
    } catch (error) {
      await alertFailure(error, strings.duplicateFailed);
    }
    // Reached after success and after a reported failure, since the catch doesn't rethrow.
    end();
  }
  return {
    id: "duplicate",
    title: strings.duplicate,
    image: nativeMenuIcons.duplicate,
    run: () =>
      confirm({ title: strings.duplicateConversationQuestion, action: strings.duplicate }, () =>
        unlessBusy(conversationId, copy),
      ),
  };
};

/**
 * Makes the `run` of an option that flips a fact. The record is amended only once the command has
 * succeeded, so after a failure the menu still offers the same change.
 */
function change(
  command: (conversationId: string) => Promise<unknown>,
  facts: Partial<ConversationRecord>,
  { screen, strings }: OptionInputs,
) {
  return () =>
    command(screen.conversationId).then(
      () => screen.amend(facts),
      (error) => alertFailure(error, strings.conversationChangeFailed),
    );
}

const pin: Offer = (inputs) => {
  // Called later without their object, so these commands must not rely on `this`.
  const { pinConversation, unpinConversation } = inputs.db.conversations;
  // Title, command and new fact all follow from this one value: when true, the option reads as
  // unpin, calls the unpin command and then amends `pinned` to false.
  const { pinned } = inputs.screen.record;
  return {
    id: "pin",
    title: pinned ? inputs.strings.unpin : inputs.strings.pin,
    image: nativeMenuIcons.pin,
    run: change(pinned ? unpinConversation : pinConversation, { pinned: !pinned }, inputs),
  };
};

const background: Offer = ({ screen: { backdrop }, strings }) =>
  backdrop.backgroundUri
    ? {
        id: "background",
        title: strings.removeBackground,
        image: nativeMenuIcons.delete,
        run: backdrop.removeBackground,
      }
    : null;

const archive: Offer = (inputs) => {
  const { archiveConversation, unarchiveConversation } = inputs.db.conversations;
  const { archived } = inputs.screen.record;
  return {
    id: "archive",
    title: archived ? inputs.strings.unarchive : inputs.strings.archive,
    image: nativeMenuIcons.archive,
    run: change(archived ? unarchiveConversation : archiveConversation, { archived: !archived }, inputs),
  };
};

const trash: Offer = ({ screen: { conversationId }, db, router, strings }) => {
  // The screen is left only after the conversation is in the trash; a failure shows an alert and
  // stays.
  const remove = () =>
    trashConversations(db, { conversationIds: [conversationId] }).then(
      () => {
        announce(strings.movedToTrash);
        leaveConversation(router);
      },
      (error) => alertFailure(error, strings.trashTitle, strings.trashFailed),
    );
  const { moveToTrashQuestion: title, trashNote: message, moveToTrash: action } = strings;
  return {
    id: "trash",
    title: action,
    image: nativeMenuIcons.delete,
    attributes: { destructive: true },
    run: () =>
      confirm({ title, message, action, destructive: true }, () => unlessBusy(conversationId, remove)),
  };
};

/**
 * The order here is the order in the menu, for the sections and for the options within them.
 */
const SECTIONS = {
  "group-select": [select],
  "group-edit": [rename, duplicate, pin, background],
  "group-remove": [archive, trash],
};

/** The sections of the options menu, none of them empty. */
export function conversationOptions(inputs: OptionInputs) {
  // An offer that returns null adds nothing to its section. Without `canModify`, for example,
  // "group-select" ends up empty and is dropped, which leaves two sections.
  return Object.entries(SECTIONS)
    .map(([id, offers]) => ({
      id,
      title: "",
      displayInline: true,
      subactions: offers.flatMap((offer) => offer(inputs) ?? []),
    }))
    .filter((section) => section.subactions.length > 0);
}
