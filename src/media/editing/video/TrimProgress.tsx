/*
 * Draws the row for a cut that is under way: a bar, a line of text and a button. `fraction` comes
 * from the parent, and pressing the button calls `cancelVideoTrim` directly, so the row itself
 * keeps no state.
 */
import { css } from "@/design/css";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { useAppLanguage } from "@/strings/useAppLanguage";
import editorStyles from "../editor.module.css";
import styles from "./trim.module.css";
import { cancelVideoTrim } from "./videoEdit";

/** How far the running cut is, with the button that stops it. */
export function TrimProgress({ fraction, testID }: { fraction: number; testID: string }) {
  const { strings } = useAppLanguage();
  // Expects a share from 0 to 1. One rounded number feeds both the bar's width and
  // `aria-valuenow`: 0.256 becomes 26.
  const percent = Math.round(fraction * 100);
  return (
    <div className={styles.progress} data-testid={`${testID}-progress`}>
      <div
        role="progressbar"
        aria-label={strings.videoTrimWorking}
        aria-valuenow={percent}
        className={styles.track}
        style={css({ "--done": `${percent}%` })}
      />
      <Text variant="footnote" color="textSecondary">
        {strings.videoTrimWorking}
      </Text>
      <Pressable
        label={strings.videoTrimCancel}
        hitSlop={8}
        className={editorStyles.textButton}
        testID={`${testID}-cancel`}
        onPress={cancelVideoTrim}
      >
        <Text variant="callout">{strings.cancel}</Text>
      </Pressable>
    </div>
  );
}
