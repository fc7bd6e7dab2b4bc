/*
 * Covers a conversation's screen with the picture it was opened from and fades that cover out once
 * the screen reports ready. The picture is the pending entry of the spatial navigation, taken only
 * if it belongs to this opening. When the fade has finished, the token goes back through finish.
 * Without a matching entry nothing is drawn.
 */
import { useEffect } from "react";
import { animatedStyle, useAnimatedValue } from "@/design/animation/useAnimatedValue";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { motion } from "@/design/theme/tokens";
import { useReduceMotion } from "@/design/useReduceMotion";
import { useStore } from "@/lib/useStore";
import { frameSize } from "@/platform/window";
import { useSpatialNavigation } from "@/shell/SpatialNavigation";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./preview.module.css";
import { SpatialConversationPreview } from "./SpatialConversationPreview";

interface SpatialConversationArrivalProps {
  token: string;
  conversationId: string;
  /** The screen beneath can be shown. */
  ready: boolean;
  onBack: () => void;
}

/** The picture from which a conversation was opened. It covers the conversation's screen until that is ready. */
export function SpatialConversationArrival({
  token,
  conversationId,
  ready,
  onBack,
}: SpatialConversationArrivalProps) {
  const { strings } = useAppLanguage();
  const spatial = useSpatialNavigation();
  const width = useStore(frameSize, (size) => size.width);
  const duration = useReduceMotion() ? 0 : motion.fast;
  const opacity = useAnimatedValue(1);
  const pending = spatial?.pending;
  // Both the token and the conversation must match, so an entry pending for another opening never
  // covers this screen.
  const entry = pending?.token === token && pending.conversation.id === conversationId ? pending : null;
  const finish = spatial?.finish;

  useEffect(() => {
    if (!ready || !entry) return;
    // The token is handed to finish only after a fade reported as finished. The cleanup stops a
    // running fade on unmount or when a dependency changes.
    opacity.timing(0, { duration }, (finished) => finished && finish?.(token));
    return opacity.stop;
  }, [ready, entry, finish, duration, token, opacity]);

  if (!entry) return null;
  // The token is split off because the preview takes the rest of the entry as its props.
  const { token: _, ...picture } = entry;
  return (
    <div
      ref={animatedStyle([opacity], () => ({ opacity: opacity.get() }))}
      className={styles.arrival}
      role="dialog"
      aria-modal
      aria-label={strings.loadingMessages}
      aria-busy={!ready}
      data-testid="spatial-arrival-preview"
    >
      <SpatialConversationPreview {...picture} width={width} />
      <div className={styles.back}>
        <NativeGlassButton symbol="back" label={strings.back} onPress={onBack} />
      </div>
    </div>
  );
}
