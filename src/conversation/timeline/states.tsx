/*
 * Draws what stands in for the rows while they load, after loading failed or when there are none,
 * and the band for paging at one end of the list. The states that replace the rows share one
 * centred frame, whose layout effect calls `onReady`. The loading state passes none, so just the
 * error and empty states tell the caller that they are in place.
 */
import { type ReactNode, useLayoutEffect } from "react";
import { ActivityIndicator } from "@/design/controls/ActivityIndicator";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { durations } from "@/design/timing";
import { useLatestCallback } from "@/lib/useLatestCallback";
import type { ConversationEvent } from "@/repositories/client";
import { useUnlessDamaged } from "@/shell/recovery/damagedNotebook";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { SystemEventLine } from "./events/SystemEvents";
import styles from "./states.module.css";

/** Fills the space and centres its children; `onReady` is called when it has been laid out. */
function CenteredState({ children, onReady }: { children: ReactNode; onReady?: () => void }) {
  // The effect depends on `ready` instead of `onReady`, so that a new function from the parent
  // doesn't by itself report readiness again.
  const ready = useLatestCallback(() => onReady?.());
  // `void` keeps a value returned by the callback from being taken for the effect's cleanup.
  useLayoutEffect(() => void ready(), [ready]);
  return (
    <div className={styles.centered} data-testid="timeline-centered-state">
      {children}
    </div>
  );
}

function Explanation({ title, body }: { title: string; body: string }) {
  return (
    <div className={styles.explanation}>
      <Text as="p" variant="headline" selectable>
        {title}
      </Text>
      <Text as="p" variant="callout" color="textSecondary" selectable>
        {body}
      </Text>
    </div>
  );
}

/**
 * Calls `onPress` without arguments, so nothing that the press passes along reaches the retry
 * callback.
 */
function RetryButton({ text, onPress }: { text: string; onPress(): void }) {
  return (
    <Pressable onPress={() => onPress()} className={styles.retry}>
      <Text variant="calloutStrong">{text}</Text>
    </Pressable>
  );
}

export function LoadingState() {
  return (
    <CenteredState>
      <ActivityIndicator
        backed
        size={36}
        label={useAppLanguage().strings.loadingMessages}
        color="var(--color-textSecondary)"
        delayMs={durations.standard}
      />
    </CenteredState>
  );
}

export function ErrorState({ onRetry, onReady }: { onRetry(): void; onReady?: () => void }) {
  const { strings } = useAppLanguage();
  // `useUnlessDamaged` is called as a hook within the markup below, so it must stay outside
  // conditions.
  return (
    <CenteredState onReady={onReady}>
      <Explanation
        title={strings.loadConversationFailed}
        body={useUnlessDamaged(strings.messagesSafeRetry)}
      />
      <RetryButton text={strings.retry} onPress={onRetry} />
    </CenteredState>
  );
}

export function EmptyState({
  events,
  onReady,
}: {
  /**
   * Drawn above the explanation in the order given; a conversation without messages can still have
   * some.
   */
  events: readonly ConversationEvent[];
  onReady?: () => void;
}) {
  const { strings } = useAppLanguage();
  return (
    <CenteredState onReady={onReady}>
      {events.map((event) => (
        <SystemEventLine key={event.id} event={event} />
      ))}
      <Explanation title={strings.noMessagesTitle} body={strings.noMessagesBody} />
    </CenteredState>
  );
}

interface PaginationStateProps {
  loading: boolean;
  error: boolean;
  /**
   * Names the spinner only; the retry button has its own text.
   */
  label: string;
  onRetry(): void;
}

/** The band at one end of the list while a page loads or after it failed. */
export function PaginationState({ loading, error, label, onRetry }: PaginationStateProps) {
  const { strings } = useAppLanguage();
  // When both flags are set the spinner wins, so a retry under way hides the button of the earlier
  // failure.
  if (!loading && !error) return null;
  return (
    <div className={styles.band}>
      {loading ? (
        <ActivityIndicator backed label={label} />
      ) : (
        <RetryButton text={strings.tryLoadingAgain} onPress={onRetry} />
      )}
    </div>
  );
}
