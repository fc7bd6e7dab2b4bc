/*
 * Draws the card that saves the notebook and the card that restores it. Whether the browser can
 * pick a directory decides the wording of both: with a picker they speak of a folder that stays
 * connected, without one of a zip. What they show comes from the controller handed in by the
 * parent, and presses go back to its operations, so both cards follow the same activity. The
 * restore card asks the database by itself whether there is room for a restore, and is absent
 * until the answer is yes.
 */
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { Text } from "@/design/Text";
import { windowKind } from "@/platform/erasableTab";
import { canPickDirectory } from "@/platform/storage/directoryHandles";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useLiveQuery } from "@/shell/useLiveQuery";
import { joinSentences } from "@/strings/template";
import { useAppLanguage, useWebTexts } from "@/strings/useAppLanguage";
import { erasableTabTexts } from "@/strings/web/erasableTab";
import { folderCopyTexts } from "@/strings/web/folderCopy";
import { useInfoHint } from "@/surfaces/hints/useInfoHint";
import { folderStatus, wayOutOf, wayToRestore, zipStatus } from "../folderCopy/messages";
import { NoticeLine } from "../folderCopy/NoticeLine";
import { mayRestore } from "../folderCopy/restore";
import { tabTexts } from "../folderCopy/tabTexts";
import type { StorageController } from "../folderCopy/useStorageController";
import { CardTile, CardTitle, StorageCard } from "./cardParts";
import styles from "./cards.module.css";

/**
 * With a picker there are one to three buttons. Without a folder only the choosing one shows; a
 * connected folder adds disconnecting, and also saving as long as there is no way out to offer.
 */
function FolderButtons({ controller }: { controller: StorageController }) {
  const language = useAppLanguage();
  const { strings } = language;
  // `busy` is true during any activity, `activity` tells which one. Disconnecting is blocked only
  // while a folder is being chosen, so it can still be pressed during a save.
  const { view, activity, busy } = controller;
  const titled = (title: string) => ({ title, label: title, compact: true });
  // Used in two places: as the one filled button where no directory can be picked, and as a plain
  // button beside the choosing one.
  const saveNow = {
    ...titled(strings.storageSaveNow),
    testID: "storage-save-now",
    onPress: controller.saveNow,
  };
  // Choosing and disconnecting make no sense without a picker, so this button is the main one and
  // shows the activity itself.
  if (!canPickDirectory()) return <NativeGlassButton {...saveNow} appearance="filled" busy={busy} />;

  // A text here means that the folder needs attention before a save can help. It becomes the title
  // of the choosing button, and the save button goes; null leaves the usual "change" title and
  // both other buttons.
  const wayOut = wayOutOf(view, language);
  // Only used while no folder is connected. After a disconnect `folderExists` is still true, so
  // the button offers to pick the existing folder instead of creating one, and its testID stays
  // "storage-choose".
  const first = view.folderExists ? strings.storagePickExisting : strings.storageCreate;
  return (
    <>
      <NativeGlassButton
        {...titled(view.hasFolder ? (wayOut ?? strings.storageChange) : first)}
        testID={view.hasFolder || view.folderExists ? "storage-choose" : "storage-create"}
        appearance="filled"
        busy={busy}
        onPress={controller.choose}
      />
      {view.hasFolder && wayOut === null && <NativeGlassButton {...saveNow} disabled={busy} />}
      {view.hasFolder && (
        <NativeGlassButton
          {...titled(strings.storageDisconnect)}
          testID="storage-disconnect"
          disabled={activity === "choosing"}
          onPress={controller.disconnect}
        />
      )}
    </>
  );
}

export function FolderCard({ controller }: { controller: StorageController }) {
  const language = useAppLanguage();
  const texts = useWebTexts(folderCopyTexts);
  const { strings } = language;
  // A running save outranks the last status: the line says that it is saving, and the red of an
  // earlier failure is dropped until the save ends.
  const { view, saving, message } = controller;
  // Goes by whether a folder was ever chosen, not by whether one is connected, so the text doesn't
  // fall back to the one about creating after a disconnect.
  const folderBody = view.folderExists ? strings.storageLocalBody : strings.storageCreateBody;
  // The status of a zip is plain text and never marked as failed, so this line turns red only for
  // a folder.
  const { title, body, status } = canPickDirectory()
    ? { title: strings.storageLocalTitle, body: folderBody, status: folderStatus(view, language) }
    : {
        title: texts.zipTitle,
        body: texts.zipBody,
        status: { text: zipStatus(view, language), failed: false },
      };
  // The restore card is gone once something is written, so only this hint says how to get a copy back.
  const hint = useInfoHint(joinSentences(body, wayToRestore(language, view.hasFolder)), "storage-local");
  // The detail of an error needs a connected folder as well, so one left from an earlier folder
  // stays hidden. The warning about the tab doesn't depend on a folder.
  return (
    <StorageCard testID="storage-local">
      <div className={styles.row}>
        <CardTile icon="folder" color="tintMedia" ground="tintMediaSoft" />
        <div className={styles.grows}>
          <CardTitle>{title}</CardTitle>
          <Text
            as="p"
            variant="footnote"
            cap={1.6}
            color={status.failed && !saving ? "danger" : "textSecondary"}
            aria-live="polite"
            testID={view.hasFolder ? "storage-status" : undefined}
          >
            {saving ? strings.storageSaving : status.text}
          </Text>
        </div>
        {hint.button}
      </div>
      {hint.note}
      {view.erasableTab && (
        <Text as="p" variant="footnote" selectable testID="storage-tab-warning">
          {tabTexts(view.erasableTab, language.tag).inStorage}
        </Text>
      )}
      <NoticeLine notice={message} />
      {view.hasFolder && view.lastErrorDetail && (
        <Text
          as="p"
          variant="caption"
          color="textSecondary"
          cap={1.4}
          selectable
          testID="storage-error-detail"
        >
          {view.lastErrorDetail}
        </Text>
      )}
      <div className={styles.buttons}>
        <FolderButtons controller={controller} />
      </div>
    </StorageCard>
  );
}

/**
 * The visit is part of the key: visit 2 reads under `may-restore-2`, so it isn't answered by what
 * visit 1 found.
 */
function useMayRestore(visit: number): boolean {
  const db = useDatabase();
  const { value } = useLiveQuery({
    key: `may-restore-${visit}`,
    keepPrevious: true,
    read: () => mayRestore(db),
  });
  // There is no value before the first answer, and the comparison turns that into false, so the
  // card doesn't flash up and vanish again.
  return value === true;
}

export function RestoreCard({ controller, visit }: { controller: StorageController; visit: number }) {
  const { strings } = useAppLanguage();
  const texts = useWebTexts(folderCopyTexts);
  const { wroteInBrowser } = useWebTexts(erasableTabTexts);
  // Serves as the heading and also as the label of the button, whose own short title wouldn't tell
  // what is restored.
  const title = canPickDirectory() ? strings.storageRestoreTitle : texts.zipRestoreTitle;
  // The hooks above and the one in this condition run on every render. A new hook must go above
  // this return, or the number of hooks would change when the card appears.
  if (!useMayRestore(visit)) return null;
  return (
    <StorageCard testID="storage-restore-card">
      <div className={styles.row}>
        <CardTile icon="restore" color="tintInfo" ground="tintInfoSoft" />
        <CardTitle>{title}</CardTitle>
      </div>
      {windowKind() === "addedApp" && (
        <Text as="p" variant="footnote" color="textSecondary">
          {wroteInBrowser}
        </Text>
      )}
      <div className={styles.buttons}>
        <NativeGlassButton
          title={strings.storageRestore}
          label={title}
          compact
          busy={controller.busy}
          testID="storage-restore"
          onPress={controller.restore}
        />
      </div>
    </StorageCard>
  );
}
