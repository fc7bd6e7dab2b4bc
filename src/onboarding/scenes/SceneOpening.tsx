/*
 * Draws a centred stage with a burst of rays around the mark, a title with body text and, below
 * them, up to two hints. The warning follows the erasableTab store. The restore hint needs the
 * "addedApp" window kind and then a notebook that useBlankNotebook reports as blank. The notice
 * and the restore callback pass through from the parent; the scene keeps no state of its own.
 */
import { OrvellineMark } from "@/design/OrvellineMark";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { useStore } from "@/lib/useStore";
import { erasableTab, windowKind } from "@/platform/erasableTab";
import type { Notice } from "@/storage/folderCopy/messages";
import { NoticeLine } from "@/storage/folderCopy/NoticeLine";
import { tabTexts } from "@/storage/folderCopy/tabTexts";
import { useAppLanguage, useWebTexts } from "@/strings/useAppLanguage";
import { erasableTabTexts } from "@/strings/web/erasableTab";
import { CenteredStage, Copy, Demo } from "../kit/stage";
import { useBlankNotebook } from "../useBlankNotebook";
import styles from "./scenes.module.css";

/**
 * Sixteen steps of 22.5 degrees close the circle: ray 1 stands at 22.5, ray 15 at 337.5. Even rays
 * are strong, so strong and faint lines alternate, also where ray 15 meets ray 0. An odd number of
 * rays would put two strong ones side by side.
 */
const RAYS = Array.from({ length: 16 }, (_, ray) => ({ degrees: ray * 22.5, strong: ray % 2 === 0 }));

interface SceneProps {
  /**
   * Null while there is nothing to report; NoticeLine receives it as it is.
   */
  notice: Notice | null;
  restore(): void;
}

/** The app begins blank beside the notes of the tab that it was added from. */
function FromBrowser({ notice, restore }: SceneProps) {
  const { strings } = useAppLanguage();
  const { wroteInBrowser } = useWebTexts(erasableTabTexts);
  // The answer can change after the first draw: the hook starts from the onboarding flag and then
  // takes what the database says.
  if (!useBlankNotebook()) return null;
  return (
    <div className={styles.hint}>
      <Text as="p" variant="callout">
        {wroteInBrowser}
      </Text>
      <NoticeLine notice={notice} />
      <Pressable className={styles.hintButton} testID="intro-restore-first" onPress={restore}>
        {strings.storageRestore}
      </Pressable>
    </div>
  );
}

export function SceneOpening(props: SceneProps) {
  const { strings, tag } = useAppLanguage();
  const tab = useStore(erasableTab);
  // FromBrowser is mounted only in an added app, so in other windows this scene starts no query
  // for a blank notebook.
  return (
    <CenteredStage>
      <Demo className={styles.burst}>
        <div className={styles.burstSquare}>
          <svg viewBox="-150 -150 300 300" aria-hidden>
            {RAYS.map(({ degrees, strong }) => (
              <line
                key={degrees}
                x1={62}
                x2={142}
                transform={`rotate(${degrees})`}
                strokeWidth={strong ? 2 : 1}
                opacity={strong ? 0.7 : 0.35}
              />
            ))}
          </svg>
          <OrvellineMark size={93} className={styles.burstMark} />
        </div>
      </Demo>
      <Copy title={strings.introSceneOneTitle} body={strings.introSceneOneBody} />
      {tab && (
        <Text as="p" variant="callout" selectable className={styles.hint} testID="intro-tab-warning">
          {tabTexts(tab, tag).beforeFirstNote}
        </Text>
      )}
      {windowKind() === "addedApp" && <FromBrowser {...props} />}
    </CenteredStage>
  );
}
