/*
 * Offers a waiting update until the user takes it or closes the offer. The shared update store and
 * a local refusal together decide whether it is drawn, and an effect announces it to assistive
 * technology once it has a visible height.
 */
import { useEffect, useRef, useState } from "react";
import { MaterialSymbol } from "@/design/icons/MaterialSymbol";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { useStore } from "@/lib/useStore";
import { announce } from "@/platform/announce";
import { updateReady } from "@/platform/appUpdate";
import { observeSize } from "@/platform/measure";
import { useAppLanguage, useWebStrings } from "@/strings/useAppLanguage";
import { startAnew } from "./boot/unsentText";
import { passFocusToScreen } from "./navigation/StackScreen";
import styles from "./UpdateOffer.module.css";

/** Says that a new version waits. Left alone, that version is taken on at the next start. */
export function UpdateOffer() {
  // Lives in this component alone, so a fresh mount makes the offer again.
  const [declined, setDeclined] = useState(false);
  const offered = useStore(updateReady) && !declined;
  const { newVersionReady, updateNow: updateLabel } = useWebStrings();
  const { strings } = useAppLanguage();
  const offer = useRef<HTMLElement>(null);
  // Once it is seen: a search that is open hides it.
  useEffect(() => {
    if (!offered || !offer.current) return;
    // A hidden offer measures 0 and keeps the observer running; the first real height ends it, so
    // later resizes don't repeat the announcement. The callback uses stop, so it must not run
    // before observeSize has returned.
    const stop = observeSize(offer.current, ({ height }) => {
      if (height === 0) return;
      stop();
      announce(newVersionReady);
    });
    return stop;
  }, [offered, newVersionReady]);
  function decline() {
    // Comes before the state change, which removes the close button that may hold the focus.
    passFocusToScreen();
    setDeclined(true);
  }
  if (!offered) return null;
  return (
    <aside ref={offer} className={styles.offer} aria-label={newVersionReady}>
      <Text variant="footnote" className={styles.text}>
        {newVersionReady}
      </Text>
      <Pressable className={styles.button} testID="update-now" onPress={() => void startAnew()}>
        <Text variant="footnoteStrong" color="accentText">
          {updateLabel}
        </Text>
      </Pressable>
      <Pressable className={styles.button} label={strings.close} onPress={decline}>
        <MaterialSymbol name="close" size={18} />
      </Pressable>
    </aside>
  );
}
