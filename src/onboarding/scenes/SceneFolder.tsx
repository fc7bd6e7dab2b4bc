import { Text } from "@/design/Text";
import { useAppLanguage, useWebStrings } from "@/strings/useAppLanguage";
import { Card, Chips, DemoLabel, FolderRow, Row } from "../kit/cardMocks";
import { Stage } from "../kit/stage";
import styles from "./scenes.module.css";

/** There is no folder copy yet, and the scene says so: nobody may believe that a second copy exists. */
export function SceneFolder() {
  const { strings } = useAppLanguage();
  const web = useWebStrings();
  const notes = (
    <div className={styles.notes}>
      <Text as="p" variant="footnote">
        <b>{strings.introPrivacyBold}</b> {strings.introPrivacyRest}
      </Text>
      <Text as="p" variant="footnote" color="textSecondary">
        {strings.introCloudSoonPaid}
      </Text>
    </div>
  );
  return (
    <Stage title={web.introKeptTitle} body={web.introKeptBody} notes={notes}>
      <Card gap={4}>
        <Row>
          <Text variant="footnoteStrong">{strings.introFilesApp}</Text>
          <DemoLabel text={strings.introFilesWhere} />
        </Row>
        <FolderRow name="Downloads" />
        <FolderRow name="Orvelline" highlighted badge={web.introFolderBadge} />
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
