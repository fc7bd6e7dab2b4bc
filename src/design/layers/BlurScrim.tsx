import styles from "./Layer.module.css";
import { Scrim } from "./Scrim";

interface BlurScrimProps {
  label: string;
  onPress: () => void;
  testID?: string;
}

/** All but hides the screen behind a layer under the background colour, and takes the presses. It never blurs. */
export function BlurScrim(props: BlurScrimProps) {
  return (
    <>
      <div className={styles.veil} />
      <Scrim {...props} />
    </>
  );
}
