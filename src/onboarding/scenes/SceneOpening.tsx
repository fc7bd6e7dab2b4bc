import { OrvellineMark } from "@/design/OrvellineMark";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { CenteredStage, Copy, Demo } from "../kit/stage";
import styles from "./scenes.module.css";

const RAYS = Array.from({ length: 16 }, (_, ray) => ({ degrees: ray * 22.5, strong: ray % 2 === 0 }));

export function SceneOpening() {
  const { strings } = useAppLanguage();
  return (
    <CenteredStage>
      <Demo className={styles.burst}>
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
      </Demo>
      <Copy title={strings.introSceneOneTitle} body={strings.introSceneOneBody} />
    </CenteredStage>
  );
}
