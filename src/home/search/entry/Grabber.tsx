/*
 * Turns a press or a vertical swipe on the handle into opening the tray or closing the bar. It
 * holds no state: the owner passes in what is open and changes it in the callbacks.
 */
import { type RefObject, useEffect } from "react";
import { Pressable } from "@/design/Pressable";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { attachPan, type Pan } from "@/platform/input/gestures";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./HomeEntry.module.css";

/**
 * Passing either limit is enough, and reaching it is not: 18 up does nothing, 19 opens.
 */
const OPENS = { distance: 18, speed: 450 };
const CLOSES = { distance: 24, speed: 550 };

interface GrabberProps {
  ref: RefObject<HTMLElement | null>;
  trayOpen: boolean;
  expanded: boolean;
  onOpenTray: () => void;
  onClose: () => void;
}

/** The bar's handle: pressed or swiped, it opens the tray or closes the bar. */
export function Grabber({ ref, trayOpen, expanded, onOpenTray, onClose }: GrabberProps) {
  const { strings } = useAppLanguage();
  // Upward movement is negative. Both tests read the same expanded, so one release cannot close
  // and open.
  const release = useLatestCallback(({ dy, velocityY }: Pan) => {
    if (expanded && (dy > CLOSES.distance || velocityY > CLOSES.speed)) onClose();
    if (!expanded && (-dy > OPENS.distance || -velocityY > OPENS.speed)) onOpenTray();
  });
  useEffect(() => {
    if (!ref.current) return;
    return attachPan(ref.current, {
      axis: "y",
      startDistance: 12,
      failDistance: 40,
      touchAction: "none",
      onEnd: release,
    });
  }, [ref, release]);

  // A press goes by the tray and a swipe by expanded: with text typed and no tray, a press opens
  // the tray while a swipe down closes the bar.
  return (
    <Pressable
      ref={ref}
      className={styles.grabber}
      label={strings.homeOptions}
      aria-expanded={trayOpen}
      hitSlop={6}
      onPress={trayOpen ? onClose : onOpenTray}
    />
  );
}
