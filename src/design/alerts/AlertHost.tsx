/*
 * Shows the alert that the `currentAlert` store holds as a modal dialog, and nothing while there
 * is none. A button goes through `answer`, which settles the alert in the store before it runs the
 * button's own callback, whereas Back goes to `cancelAlert`. The component has no queue of its
 * own: what shows next follows from the store.
 */
import { useId, useLayoutEffect, useRef } from "react";
import { flushSync } from "react-dom";
import { useStore } from "@/lib/useStore";
import { type Alert, type AlertButton, answerAlert, cancelAlert, currentAlert } from "@/platform/alert";
import { useWebStrings } from "@/strings/useAppLanguage";
import { classes } from "../css";
import { Layer } from "../layers/Layer";
import { EnterView } from "../motion/EnterView";
import { Pressable } from "../Pressable";
import { Text } from "../Text";
import { useReduceMotion } from "../useReduceMotion";
import styles from "./AlertHost.module.css";

function answer(alert: Alert, button: AlertButton): void {
  // The screen is inert until the alert has left, and the button may want to focus something in it.
  flushSync(() => answerAlert(alert));
  // This still runs inside the press, since `flushSync` returns only after React has updated the
  // page. Whatever a browser allows only during a press therefore works in the callback.
  button.onPress?.();
}

function AlertCard({ alert }: { alert: Alert }) {
  const id = useId();
  const { ok } = useWebStrings();
  // An alert without buttons gets a single OK, or a pointer would have nothing to close it with.
  // One that holds the screen keeps its empty list, and then no row of buttons is drawn.
  const buttons: readonly AlertButton[] =
    alert.buttons.length > 0 || alert.holds ? alert.buttons : [{ text: ok }];
  const words = useRef<HTMLDivElement>(null);
  // Not every browser lets the keys reach what scrolls.
  useLayoutEffect(() => {
    // Measured once, before the first paint. Words that fit get no `tabIndex`, so they add no
    // needless stop for Tab.
    const element = words.current;
    if (element && element.scrollHeight > element.clientHeight) element.tabIndex = 0;
  }, []);
  return (
    <Layer
      modal
      role="alertdialog"
      testID="alert"
      aria-labelledby={`${id}title`}
      aria-describedby={alert.message ? `${id}message` : undefined}
      onBack={() => cancelAlert(alert)}
    >
      <div className={classes(styles.stage, alert.holds && styles.late)}>
        <EnterView variant="glass" reduceMotion={useReduceMotion()} className={styles.card}>
          <div ref={words} className={styles.words}>
            <Text as="h2" id={`${id}title`} variant="headline">
              {alert.title}
            </Text>
            {alert.message && (
              <Text as="p" id={`${id}message`} variant="callout" color="textSecondary" selectable>
                {alert.message}
              </Text>
            )}
          </div>
          {buttons.length > 0 && (
            <div className={classes(styles.buttons, buttons.length > 2 && styles.stacked)}>
              {buttons.map((button) => (
                <Pressable
                  key={button.text}
                  feedback="fill"
                  className={classes(styles.button, button.style && styles[button.style])}
                  onPress={() => answer(alert, button)}
                >
                  {button.text}
                </Pressable>
              ))}
            </div>
          )}
        </EnterView>
      </div>
    </Layer>
  );
}

/** Draws the questions of `showAlert`, one at a time. Mounted once, anywhere under the theme. */
export function AlertHost() {
  const alert = useStore(currentAlert);
  // The key gives each alert a fresh card. Without it the next alert would take over the mounted
  // one, and the overflow would not be measured again.
  return alert && <AlertCard key={alert.id} alert={alert} />;
}
