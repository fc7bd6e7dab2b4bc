/*
 * Centers the app's name in the top safe-area inset, and draws nothing where that inset is zero.
 */
import { Text } from "@/design/Text";
import { useStore } from "@/lib/useStore";
import { safeAreaInsets } from "@/platform/window";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./AppIdentity.module.css";

const GREATEST_HEIGHT = 18;

/** The app's name in the status-bar area, where there is one. */
export function AppIdentity() {
  const { top: inset } = useStore(safeAreaInsets);
  const { strings } = useAppLanguage();
  if (inset <= 0) return null;
  // Never taller than the inset: 47 gives height 18 and top 14.5, while 10 gives height 10 and top
  // 0.
  const height = Math.min(GREATEST_HEIGHT, inset);
  return (
    <div aria-hidden className={styles.box} style={{ top: (inset - height) / 2, height }}>
      <Text variant="footnoteStrong" color="textSecondary" lines={1} style={{ "--font-scale": 1 }}>
        {strings.appName}
      </Text>
    </div>
  );
}
