/*
 * Offers the conversations a message can move to, leaving out the one it is in. It shows a spinner
 * while they load, a retry if loading failed and a remark if no other exists; a choice goes to
 * onSelect, and the move itself happens elsewhere.
 */
import { Remark, SearchedDestinations, Spinner, useDestinations } from "@/media/share/DestinationChoice";
import type { ConversationRowVM } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";

interface DestinationListProps {
  currentConversationId: string;
  /** The destination of a move that is running. */
  busyId: string | null;
  onSelect(destination: ConversationRowVM): void;
}

/** The other conversations that are open for writing, under a field that filters them. */
export function DestinationList({ currentConversationId, busyId, onSelect }: DestinationListProps) {
  const { strings } = useAppLanguage();
  const { value, failed, reload } = useDestinations();
  // Failure matters only while there are no rows; once loaded, they stay on screen.
  if (!value)
    return failed ? (
      <Remark text={strings.loadFailed} onRetry={reload} />
    ) : (
      <Spinner label={strings.loadingConversations} />
    );

  const others = value.filter(({ id }) => id !== currentConversationId);
  if (others.length === 0) return <Remark text={strings.noOtherConversations} />;
  return (
    <SearchedDestinations
      rows={others}
      hint={strings.moveDestinationHint}
      busyId={busyId}
      disabled={busyId !== null}
      onSelect={onSelect}
      testID="move-destination-list"
    />
  );
}
