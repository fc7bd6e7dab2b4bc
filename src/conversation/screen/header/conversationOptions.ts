import { nativeMenuIcons } from "@/design/icons/menuIcons";
import type { MenuAction } from "@/design/menus/menuAction";
import { showAlert } from "@/platform/alert";
import { announce } from "@/platform/announce";
import type { Router } from "@/platform/routing/router";
import type { StringTable } from "@/strings/table";
import { conversationHref, leaveConversation } from "../../shared/conversationHref";
import type { ConversationScreenProps } from "../screenProps";
import type { ConversationRecord } from "../useConversationRecord";

export interface OptionInputs
  extends Pick<
    ConversationScreenProps,
    "conversationId" | "conversationRepository" | "duplicateConversation" | "moveToTrash"
  > {
  record: ConversationRecord;
  amend(facts: Partial<ConversationRecord>): void;
  customize(): void;
  /** Given while a background is drawn. */
  removeBackground?(): void;
  router: Router;
  strings: StringTable;
}

export interface ConversationOption extends MenuAction {
  run(): void;
}

type Offer = (inputs: OptionInputs) => ConversationOption | undefined;

const rename: Offer = ({ conversationRepository, customize, strings }) =>
  conversationRepository.renameConversation && {
    id: "rename",
    title: strings.rename,
    image: nativeMenuIcons.rename,
    run: customize,
  };

const duplicate: Offer = ({ conversationId, duplicateConversation, router, strings }) => {
  if (!duplicateConversation) return;
  const confirmed = () =>
    duplicateConversation({ conversationId }).then(
      ({ conversation }) => {
        announce(strings.duplicatedAnnouncement);
        router.replace(conversationHref(conversation.id));
      },
      () => showAlert(strings.duplicateFailed),
    );
  return {
    id: "duplicate",
    title: strings.duplicate,
    image: nativeMenuIcons.duplicate,
    run: () =>
      showAlert(strings.duplicateConversationQuestion, undefined, [
        { text: strings.cancel, style: "cancel" },
        { text: strings.duplicate, onPress: confirmed },
      ]),
  };
};

function change(
  command: (conversationId: string) => Promise<unknown>,
  facts: Partial<ConversationRecord>,
  { conversationId, amend, strings }: OptionInputs,
) {
  return () =>
    command(conversationId).then(
      () => amend(facts),
      () => showAlert(strings.conversationChangeFailed),
    );
}

const pin: Offer = (inputs) => {
  const { pinConversation, unpinConversation } = inputs.conversationRepository;
  if (!pinConversation || !unpinConversation) return;
  const { pinned } = inputs.record;
  return {
    id: "pin",
    title: pinned ? inputs.strings.unpin : inputs.strings.pin,
    image: nativeMenuIcons.pin,
    run: change(pinned ? unpinConversation : pinConversation, { pinned: !pinned }, inputs),
  };
};

const background: Offer = ({ removeBackground, strings }) =>
  removeBackground && {
    id: "background",
    title: strings.removeBackground,
    image: nativeMenuIcons.delete,
    run: removeBackground,
  };

const archive: Offer = (inputs) => {
  const { archiveConversation, unarchiveConversation } = inputs.conversationRepository;
  if (!archiveConversation || !unarchiveConversation) return;
  const { archived } = inputs.record;
  return {
    id: "archive",
    title: archived ? inputs.strings.unarchive : inputs.strings.archive,
    image: nativeMenuIcons.archive,
    run: change(archived ? unarchiveConversation : archiveConversation, { archived: !archived }, inputs),
  };
};

const trash: Offer = ({ conversationId, moveToTrash, router, strings }) => {
  if (!moveToTrash) return;
  const confirmed = () =>
    moveToTrash(conversationId).then(
      () => {
        announce(strings.movedToTrash);
        leaveConversation(router);
      },
      () => showAlert(strings.trashTitle, strings.trashFailed),
    );
  return {
    id: "trash",
    title: strings.moveToTrash,
    image: nativeMenuIcons.delete,
    attributes: { destructive: true },
    run: () =>
      showAlert(strings.moveToTrashQuestion, strings.trashNote, [
        { text: strings.cancel, style: "cancel" },
        { text: strings.moveToTrash, style: "destructive", onPress: confirmed },
      ]),
  };
};

const SECTIONS = {
  "group-edit": [rename, duplicate, pin, background],
  "group-remove": [archive, trash],
};

/** The sections of the options menu: what the given commands allow, and no empty section. */
export function conversationOptions(inputs: OptionInputs) {
  return Object.entries(SECTIONS)
    .map(([id, offers]) => ({
      id,
      title: "",
      displayInline: true,
      subactions: offers.flatMap((offer) => offer(inputs) ?? []),
    }))
    .filter((section) => section.subactions.length > 0);
}
