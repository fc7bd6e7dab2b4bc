/*
 * Shows the sheet in which a destination for one or more messages is picked. The picker passed in
 * holds the whole state: its status decides whether a spinner, a refusal, an error or the list of
 * conversations appears, and its closing flag shuts the sheet. Nothing is moved here; a choice
 * goes out through onSelect, and the owner answers with a new status. Closing runs through the
 * sheet itself, which then reports to onClose.
 */
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { Text } from "@/design/Text";
import {
  DestinationPane,
  Remark,
  SearchedDestinations,
  Spinner,
  useDestinations,
} from "@/media/share/DestinationChoice";
import type { ConversationRowVM } from "@/repositories/client";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useLiveQuery } from "@/shell/useLiveQuery";
import { countText } from "@/strings/counts";
import { useAppLanguage, useWebStrings } from "@/strings/useAppLanguage";
import { ResourceSheet } from "@/surfaces/sheets/ResourceSheet";
import { LIST_SHEET_DETENTS } from "@/surfaces/sheets/snapPoints";
import styles from "./MoveDestinationSheet.module.css";
import type { MovePicker } from "./moveFlow";

interface MoveDestinationSheetProps {
  currentConversationId: string;
  picker: MovePicker;
  onSelect(destination: ConversationRowVM): void;
  /** Called once the sheet has closed, for whatever reason. */
  onClose(): void;
}

/** What is about to move: the text of one message, or the number of several. */
function MessagePreview({ messageIds }: Pick<MovePicker, "messageIds">) {
  const db = useDatabase();
  const { strings } = useAppLanguage();
  // Set only for a single message. With several, the preview is their count and the text that was
  // read is ignored.
  const only = messageIds.length === 1 ? messageIds[0] : undefined;
  const { value } = useLiveQuery({
    key: only ?? null,
    // A message that is gone or has no text gives an empty string, and the preview is then left
    // out.
    read: async () => (await db.messages.getMessage(only ?? ""))?.text ?? "",
  });
  const preview = only ? value : countText(strings, "messages", messageIds.length);
  // Also covers the time before the first read has finished, when there is no value yet.
  if (!preview) return null;
  return (
    <div className={styles.preview}>
      <Text dir="auto" variant="callout" lines={2} cap={2}>
        {preview}
      </Text>
    </div>
  );
}

/**
 * Takes the place of the list when the messages can't be moved; its button closes the sheet.
 */
function MoveNotice({ body, onDismiss }: { body: string; onDismiss(): void }) {
  const { strings } = useAppLanguage();
  const { ok } = useWebStrings();
  return (
    <div className={styles.notice} role="alert">
      <Text as="h3" variant="headline" cap={2}>
        {strings.moveIneligibleTitle}
      </Text>
      <Text as="p" variant="callout" color="textSecondary" cap={2}>
        {body}
      </Text>
      <NativeGlassButton
        title={ok}
        label={ok}
        appearance="filled"
        className={styles.ok}
        onPress={onDismiss}
      />
    </div>
  );
}

interface DestinationListProps {
  currentConversationId: string;
  /** The destination of a move that is running. */
  busyId: string | null;
  onSelect(destination: ConversationRowVM): void;
}

/** The other conversations that are open for writing, under a field that filters them. */
function DestinationList({ currentConversationId, busyId, onSelect }: DestinationListProps) {
  const { strings } = useAppLanguage();
  const { value, failed, reload } = useDestinations();
  // A failure shows only while there are no rows, so a list already loaded isn't replaced by the
  // retry.
  if (!value)
    return failed ? (
      <Remark text={strings.loadFailed} onRetry={reload} />
    ) : (
      <Spinner label={strings.loadingConversations} />
    );

  const others = value.filter(({ id }) => id !== currentConversationId);
  // Judged after the current conversation is removed: if that is the only one, the user gets this
  // remark instead of an empty list.
  if (others.length === 0) return <Remark text={strings.noOtherConversations} />;
  // While a move runs, busyId names its destination and the whole list is disabled, so a second
  // one can't be chosen.
  return (
    <SearchedDestinations
      rows={others}
      hint={strings.moveDestinationHint}
      busyId={busyId}
      disabled={busyId !== null}
      onSelect={onSelect}
      testID="move-destination-list"
    />
  );
}

function Body({ picker: { messageIds, status }, ...sheet }: MoveDestinationSheetProps) {
  const { strings } = useAppLanguage();
  // The list stays for choosing, moving and error alike. After a failed move the message stands
  // above it, and another destination can be picked right away.
  const lists = status.kind !== "checking" && status.kind !== "ineligible";
  return (
    <>
      <MessagePreview messageIds={messageIds} />
      {status.kind === "checking" && <Spinner label={strings.checkingMessage} />}
      {status.kind === "ineligible" && <MoveNotice body={status.message} onDismiss={sheet.onClose} />}
      {status.kind === "error" && (
        <Text as="p" role="alert" variant="callout" color="danger" cap={2} className={styles.line}>
          {status.message}
        </Text>
      )}
      {status.kind === "choosing" && status.together > 0 && (
        <Text
          as="p"
          variant="footnote"
          color="textSecondary"
          cap={2}
          className={styles.line}
          testID="move-together-note"
        >
          {countText(strings, "moveTogether", status.together)}
        </Text>
      )}
      {lists && (
        <DestinationList
          currentConversationId={sheet.currentConversationId}
          busyId={status.kind === "moving" ? status.destinationId : null}
          onSelect={sheet.onSelect}
        />
      )}
    </>
  );
}

/** Asks where messages are to go, and shows how their move stands. It can't be closed while that runs. */
export function MoveDestinationSheet(props: MoveDestinationSheetProps) {
  // The body gets the sheet's own close in place of this onClose, and has to get it after the
  // spread props, which would otherwise win. The button of the notice thus closes the sheet first,
  // and the owner hears of it through onDismiss, as with any other way of closing.
  const { picker, onClose } = props;
  const { strings } = useAppLanguage();
  return (
    <ResourceSheet
      open={!picker.closing}
      dismissible={picker.status.kind !== "moving"}
      snapPoints={LIST_SHEET_DETENTS}
      onDismiss={onClose}
    >
      {({ close }) => (
        <DestinationPane title={strings.moveTo} className={styles.body} testID="move-destination-sheet">
          <Body {...props} onClose={close} />
        </DestinationPane>
      )}
    </ResourceSheet>
  );
}
