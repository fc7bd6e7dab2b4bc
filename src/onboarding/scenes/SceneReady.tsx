/*
 * Draws a single centred stage with the mark, a title with body text and a composer mock without a
 * draft. It takes no props, and its texts follow the app's language.
 */
import { OrvellineMark } from "@/design/OrvellineMark";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { ComposerMock } from "../kit/chatMocks";
import { CenteredStage, Copy, Demo } from "../kit/stage";
import styles from "./scenes.module.css";

export function SceneReady() {
  const { strings } = useAppLanguage();
  return (
    <CenteredStage>
      <OrvellineMark size={64} className={styles.readyMark} />
      <Copy title={strings.introSceneFiveTitle} body={strings.introReadyBody} />
      <Demo className={styles.readyComposer}>
        <ComposerMock />
      </Demo>
    </CenteredStage>
  );
}
