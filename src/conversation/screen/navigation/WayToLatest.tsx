import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { passFocusToScreen } from "@/shell/navigation/StackScreen";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { SentWhileReadingPill } from "../../timeline/SentWhileReadingPill";
import type { Following } from "./useFollowing";
import styles from "./WayToLatest.module.css";

/** Leads back to the end of a timeline that was scrolled away from it. Stands at the foot of its parent. */
export function WayToLatest({ following, sentWhileReading, goToSent, goToLatest }: Following) {
  const { strings } = useAppLanguage();
  const leaving = (go: () => unknown) => () => {
    passFocusToScreen();
    go();
  };
  if (sentWhileReading)
    return <SentWhileReadingPill message={sentWhileReading} onPress={leaving(goToSent)} />;
  if (following) return null;
  return (
    <NativeGlassButton
      symbol="latest"
      label={strings.goToLatest}
      className={styles.latest}
      testID="go-to-latest"
      onPress={leaving(goToLatest)}
    />
  );
}
