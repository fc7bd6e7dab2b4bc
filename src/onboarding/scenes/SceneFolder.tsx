/*
 * Shows the introduction's picture about where the data is kept, with a mock file list and notes
 * on privacy. Whether the browser can pick a directory decides the promise: a folder, or else a
 * zip file. The notes go to `Stage` separately from the card, because `Stage` hides its children
 * from screen readers but not its notes.
 */
import { Text } from "@/design/Text";
import { canPickDirectory } from "@/platform/storage/directoryHandles";
import type { Notice } from "@/storage/folderCopy/messages";
import { NoticeLine } from "@/storage/folderCopy/NoticeLine";
import { joinSentences } from "@/strings/template";
import { useAppLanguage, useWebTexts } from "@/strings/useAppLanguage";
import { folderCopyTexts } from "@/strings/web/folderCopy";
import { Card, Chips, DemoLabel, FolderRow, Row } from "../kit/cardMocks";
import { Stage } from "../kit/stage";
import { useBlankNotebook } from "../useBlankNotebook";
import styles from "./scenes.module.css";

/** Where the browser has no folder picker it promises no folder: nobody may believe that a second copy exists. */
export function SceneFolder({ notice }: { notice: Notice | null }) {
  const { strings } = useAppLanguage();
  const texts = useWebTexts(folderCopyTexts);
  // This one answer drives the body text, the note about a failing folder and the name in the mock
  // list. They must change together, or the picture would contradict the words.
  const hasFolders = canPickDirectory();
  // Called in both cases, since hooks may not depend on a condition, though its answer only
  // matters where folders can be picked: there it adds a sentence to the body.
  const blank = useBlankNotebook();
  // The privacy and cloud notes and the notice line are there with or without a folder picker;
  // only the caption about a failing folder depends on it.
  const notes = (
    <div className={styles.notes}>
      <Text as="p" variant="footnote">
        <b>{strings.introPrivacyBold}</b> {strings.introPrivacyRest}
      </Text>
      <Text as="p" variant="footnote" color="textSecondary">
        {strings.introCloudSoonPaid}
      </Text>
      {hasFolders && (
        <Text as="p" variant="caption" color="textSecondary">
          {strings.introFolderFailNote}
        </Text>
      )}
      <NoticeLine notice={notice} />
    </div>
  );
  return (
    <Stage
      title={strings.introSceneFourTitle}
      body={
        hasFolders
          ? joinSentences(strings.introFolderBody, blank && texts.introEarlierFolder)
          : texts.zipIntroBody
      }
      notes={notes}
    >
      <Card gap={4}>
        <Row>
          <Text variant="footnoteStrong">{strings.introFilesApp}</Text>
          <DemoLabel text={strings.introFilesWhere} />
        </Row>
        <FolderRow name="Downloads" />
        <FolderRow
          name={hasFolders ? "Orvelline" : "Orvelline.zip"}
          highlighted
          badge={strings.introNewBadge}
        />
        <div className={styles.subfolders}>
          <Chips
            labels={[
              strings.introFolderConversations,
              strings.introFolderPhotos,
              strings.introFolderDocuments,
            ]}
          />
        </div>
        <FolderRow name="Pages" />
      </Card>
    </Stage>
  );
}
