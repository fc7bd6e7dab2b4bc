/*
 * Shows the build's stamp and, while the diagnostics are unlocked, two links below it. On the
 * public channel a long press on the stamp is registered with the diagnostics' access, and the
 * footer subscribes to that access, so the links come and go without any state kept here. On other
 * channels the same press toggles the touch trace instead.
 */
import { useRef, useSyncExternalStore } from "react";
import { Pressable } from "@/design/Pressable";
import {
  diagnosticsUnlocked,
  registerDiagnosticsPress,
  subscribeDiagnosticsAccess,
} from "@/diagnostics/access";
import { isPublicChannel } from "@/diagnostics/flags";
import { toggleTouchTrace } from "@/diagnostics/touchTrace";
import { transitionLogUri } from "@/diagnostics/transitionLog";
import { shareSystemFile } from "@/media/share/systemShare";
import { showAlert } from "@/platform/alert";
import { announce } from "@/platform/announce";
import { systemTimers } from "@/platform/timers";
import { useRouter } from "@/shell/navigation/navigation";
import { buildStamp } from "./buildStamp";
import styles from "./ProfileHome.module.css";

// The texts here are for developers and stay English.

const HELD_KEY_MS = 500;

function onStampLongPress(): void {
  if (!isPublicChannel()) {
    toggleTouchTrace();
    return;
  }
  const outcome = registerDiagnosticsPress();
  // A press without an outcome is not announced. Any outcome other than "unlocked" is read out as
  // locked.
  if (outcome)
    announce(outcome === "unlocked" ? "Diagnostics unlocked on this device" : "Diagnostics locked");
}

function shareTimings(): void {
  const uri = transitionLogUri();
  if (uri) void shareSystemFile(uri, { mimeType: "text/plain" });
  else
    showAlert("No timings yet", "Use the app for a moment (open chats, sheets, the preview) and try again.");
}

/** The build's stamp, whose long presses unlock the diagnostics, and the links that they bring. */
export function BuildFooter() {
  const router = useRouter();
  const unlocked = useSyncExternalStore(subscribeDiagnosticsAccess, diagnosticsUnlocked);
  // Kept in a ref so that the cancel function survives a redraw without causing one. It starts as
  // a function that does nothing, because a finger's release calls it too and has set no timer.
  const cancelHeldKey = useRef(() => {});
  return (
    <div className={styles.footer}>
      <Pressable
        feedback="none"
        testID="build-stamp"
        onLongPress={onStampLongPress}
        onPressIn={({ type }) => {
          // A held key gets its own timer, which letting go cancels: a key released after 300 ms
          // does nothing, one held for 500 ms counts as a long press.
          if (type === "keydown") cancelHeldKey.current = systemTimers.after(HELD_KEY_MS, onStampLongPress);
        }}
        onPressOut={() => cancelHeldKey.current()}
      >
        {buildStamp()}
      </Pressable>
      {unlocked && (
        <>
          <Pressable
            label="Diagnostics: keyboard and geometry trace"
            className={styles.link}
            testID="profile-diagnostics-link"
            onPress={() => router.push("/__diagnostics/menu-geometry")}
          >
            Diagnostics · keyboard and geometry
          </Pressable>
          <Pressable
            label="Diagnostics: share transition timings"
            className={styles.link}
            testID="profile-share-timings"
            onPress={shareTimings}
          >
            Diagnostics · share transition timings
          </Pressable>
        </>
      )}
    </div>
  );
}
