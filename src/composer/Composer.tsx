/*
 * Draws the composer from the snapshot of the conversation's session and sends the user's actions
 * back to that session through a few hooks. Typing, sending and cancelling change the session or
 * the field, and the next snapshot decides what is shown: a plain message, a reply or continuation
 * with its bar, or an edit. While an edit runs, attachments, arriving files and held text are
 * hidden but not removed, since they belong to the next message. The error from `useSubmit`
 * reaches both the link's bar and the error line, so a refused link shows in both places.
 */
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { classes, css } from "@/design/css";
import { keepTextFocus } from "@/design/layers/keepTextFocus";
import { MAX_MESSAGE_LENGTH, mentionQuery } from "@/domain";
import type { ComposerSnapshot } from "@/drafts/types";
import { useComposerSession } from "@/drafts/useComposerSession";
import { useOnChange } from "@/lib/useOnChange";
import { type Arrival, arrivals, useArrivals } from "@/media/tray/arrivals";
import { type AttachmentTrayItem, attachmentTray } from "@/media/tray/attachmentTray";
import type { HeadingMatch } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { AttachmentEditor } from "./AttachmentEditor";
import styles from "./Composer.module.css";
import type { ComposerProps } from "./composerProps";
import { EditBar, LinkBar } from "./context/ModeBar";
import { MessageLengthCounter } from "./MessageLengthCounter";
import { useChosenMentions } from "./mentions/useChosenMentions";
import { ExpandControl } from "./pill/ExpandControl";
import { FieldArea } from "./pill/FieldArea";
import { Pill } from "./pill/Pill";
import { Sections } from "./pill/Sections";
import { ErrorLine } from "./sending/ErrorLine";
import { SendButton } from "./sending/SendButton";
import { useSubmit } from "./sending/useSubmit";
import { TextToolsPill } from "./textTools/TextToolsPill";
import { useComposerForm } from "./useComposerForm";
import { useComposerLink } from "./useComposerLink";
import { useFieldControl } from "./useFieldControl";
import { useModeChanges } from "./useModeChanges";

/**
 * Shared constants, so that an empty list is the same array at every draw and doesn't look like a
 * changed prop.
 */
const NO_ATTACHMENTS: readonly AttachmentTrayItem[] = [];
const NONE_ARRIVING: readonly Arrival[] = [];

/** Nothing is written before the stored draft could be read, so a failing read counts too. */
function isDraftNotSaved({ text, persistence, hydration }: ComposerSnapshot): boolean {
  // An empty text has nothing to lose, so a failure isn't mentioned for it.
  return text !== "" && (persistence === "failed" || hydration === "failed");
}

/** The message input at the foot of a conversation. Its text lives in the conversation's session. */
export function Composer(props: ComposerProps) {
  const { active = true, expanded = false, contextual = false, textTools, onExpandedChange } = props;
  const { strings } = useAppLanguage();
  const { session, snapshot } = useComposerSession(props.drafts, props.conversationId, active);
  const { text, mode, sending } = snapshot;
  const editing = mode === "edit";
  const editBubble = editing && props.editBubble === true;
  // Set for a reply or continuation outside a focus. Inside one `focusKind` isn't null, so this is
  // null and neither the bar nor the error line's link appears.
  const linkKind = snapshot.focusKind === null && (mode === "reply" || mode === "continue") ? mode : null;
  const attachments = editing ? NO_ATTACHMENTS : (props.attachments ?? NO_ATTACHMENTS);
  const arriving = useArrivals(props.conversationId);
  // A text is held back until its files are there. During an edit this is false, so the edit can
  // still be saved.
  const waiting = !editing && snapshot.heldText !== null;
  // Spaces and breaks at the ends don't count: "   " gives 0 and can't be sent alone. The limit
  // for sending is checked against this length, while the counter gets that of the whole text.
  const sendableLength = text.trim().length;
  // Files still on their way count as content, so a send can be asked for before they arrive.
  const hasContent =
    sendableLength > 0 || attachments.length > 0 || (!editing && arriving.length > 0) || waiting;

  // The order of these hooks follows their needs: the form takes the field, and `useSubmit` takes
  // the field, the link and the mentions.
  const [inputRef, field] = useFieldControl(active);
  const form = useComposerForm({ session, field, active, expanded, onExpandedChange });
  const link = useComposerLink(editBubble ? null : text);
  const mentions = useChosenMentions(snapshot.editingMessageId, text);
  const { error, submit, cancel, noteEdit } = useSubmit(props, { session, field, link, mentions });
  useModeChanges(snapshot, field);
  useOnChange(props.focusRequest, field.focus);

  function chooseMention({ messageId, label }: HeadingMatch) {
    // Must come before the text is read, or a word still being composed by the input method could
    // be missing from it.
    field.commitComposition();
    // Read from the session again, because the `text` of this draw may be older than the
    // composition just committed.
    const { text } = session.getSnapshot();
    const at = text.lastIndexOf("@");
    // The "@" may be gone by now, and then there is nothing to replace.
    if (at === -1) return;
    const textBefore = text.slice(0, at);
    field.takeKeyboardFocus();
    field.replaceText(`${textBefore}@${label} `);
    mentions.add({ targetMessageId: messageId, label, textBefore });
  }

  function sendWithoutLink() {
    // Cancelling first drops the link and keeps the text, so the submit sends a plain message. The
    // other way round it would be refused again for the same missing target.
    cancel();
    submit();
  }

  // Stays undefined when the host can't take an edited copy. Otherwise the request goes to the
  // tray, where `AttachmentEditor` at the end of this component picks it up and opens the editor.
  const onEdit =
    props.onEditAttachment &&
    ((item: AttachmentTrayItem) => attachmentTray.requestEdit(props.conversationId, item));
  // Made once for two places, the pill's leading edge and the field area. Outside an edit bubble
  // it is `false`, so the leading edge falls back to `tools`.
  const cancelEditButton = editBubble && (
    <NativeGlassButton
      symbol="close"
      size="composer"
      appearance="inverted"
      label={strings.cancelEditing}
      hint={strings.keepOriginalHint}
      disabled={sending}
      onPress={cancel}
      testID="edit-bubble-cancel"
    />
  );
  // Without `form.expand` nothing is shown here, not even the host's own `toolsTrigger`.
  const tools =
    form.expand && (props.toolsTrigger ?? <ExpandControl contextual={contextual} onExpand={form.expand} />);

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: a press that misses a control must not drop the keyboard
    <div
      className={classes(styles.composer, expanded && styles.expanded, editBubble && styles.editBubble)}
      style={css({ "--bottom-inset": `${props.bottomInset}px` })}
      onMouseDown={keepTextFocus}
      data-testid="composer"
    >
      {!expanded && <TextToolsPill store={textTools} placement="dock" margin="bottom" />}
      {editing && !props.editContextInFocus && <EditBar onCancel={cancel} disabled={sending} />}
      {linkKind && (
        <LinkBar
          mode={linkKind}
          conversationId={props.conversationId}
          targetId={snapshot.replyToMessageId ?? snapshot.continueFromMessageId}
          refused={error === `${linkKind}-unavailable`}
          loadMessage={props.loadMessage}
          events={props.events}
          onCancel={cancel}
          disabled={sending}
        />
      )}
      <Pill
        form={form}
        active={active}
        sending={sending}
        editBubble={editBubble}
        contextual={contextual}
        textTools={textTools}
        leading={cancelEditButton || tools}
        sections={
          <Sections
            expanded={expanded}
            sending={sending}
            link={link}
            mentionQuery={mentionQuery(text)}
            onChooseMention={chooseMention}
            attachments={attachments}
            arriving={editing ? NONE_ARRIVING : arriving}
            heldText={editing ? null : snapshot.heldText}
            trayActions={{
              onRemove: props.onRemoveAttachment,
              onLetGo: (arrivalId) => arrivals.letGo(props.conversationId, arrivalId),
              onBackground: props.onBackground,
              // An edited copy would miss the message that waits.
              onEdit: waiting ? undefined : onEdit,
            }}
          />
        }
      >
        <FieldArea
          ref={inputRef}
          session={session}
          textTools={textTools}
          active={active}
          editBubble={editBubble}
          mentionLabels={mentions.labels}
          onEdited={noteEdit}
          onSubmit={submit}
          onPasteImages={editing ? undefined : props.onPasteImages}
          text={text}
          mode={mode}
          form={form}
          hasContent={hasContent}
          cancelEditButton={cancelEditButton}
          sendButton={
            <SendButton
              editing={editing}
              sending={sending}
              waiting={waiting}
              canSend={hasContent && !sending && !waiting && sendableLength <= MAX_MESSAGE_LENGTH}
              appearance={editBubble ? "inverted" : "filled"}
              onPress={submit}
            />
          }
        />
      </Pill>
      {expanded && <TextToolsPill store={textTools} placement="dock" margin="top" />}
      <MessageLengthCounter length={text.length} className={styles.counter} />
      <ErrorLine
        error={error}
        link={linkKind}
        onSendWithoutLink={sendWithoutLink}
        draftNotSaved={isDraftNotSaved(snapshot)}
      />
      <AttachmentEditor host={props} submit={submit} />
    </div>
  );
}
