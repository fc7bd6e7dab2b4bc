/*
 * Shows where a combined message came from: a live query reads its provenance and the message
 * itself, the originals go into a carousel at the bottom, and a copy of the message is lifted
 * above them. Pressing an original sends a highlight to the parent, which comes back as a prop and
 * reaches the carousel and, through a context, the copy. The `lifted` store tells the conversation
 * which message has its copy up here, and has to be cleared before the sheet leaves. Once the
 * combination is gone, the sheet closes by itself.
 */
import { useEffect, useId, useLayoutEffect, useRef } from "react";
import { ActivityIndicator } from "@/design/controls/ActivityIndicator";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { Layer } from "@/design/layers/Layer";
import { Scrim } from "@/design/layers/Scrim";
import { useViewport } from "@/design/layers/viewport";
import { Text } from "@/design/Text";
import type { WritableStore } from "@/lib/store";
import { toMessageViewModel } from "@/message/messageViewModel";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useLiveQuery } from "@/shell/useLiveQuery";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { type MergeHighlight, MergeHighlightContext } from "../../cell/contexts";
import { MessageCell } from "../../cell/MessageCell";
import { useDockMotion } from "../../panels/useDockMotion";
import { ProvenanceCarousel } from "./ProvenanceCarousel";
import styles from "./ProvenanceSheet.module.css";
import { provenanceCards, sourceTexts } from "./provenanceCards";

/**
 * The part of the viewport's height that the sheet takes, frame included. At 800 px a card gets
 * 320 - 110 = 210 px; at 500 px it would be 90, and the minimum of 96 applies.
 */
const SHEET_SHARE = 0.4;
/** What the sheet needs besides a card, and what stays free above the lifted message. */
const SHEET_FRAME = 110;
const TOP_ROOM = 64;

interface ProvenanceSheetProps {
  conversationId: string;
  destinationMessageId: string;
  emphasizedSourceId: string | undefined;
  /**
   * Held by the parent; null lights up nothing.
   */
  highlight: MergeHighlight | null;
  onHighlight(highlight: MergeHighlight | null): void;
  /** Gets the message's id while its copy is lifted. */
  lifted: WritableStore<string | null>;
  onClose(): void;
}

/** Null once the combination is gone. If only the combined message can't be read, `combined` alone is null. */
function useProvenance(conversationId: string, destinationMessageId: string) {
  const db = useDatabase();
  // Three states come out of this: undefined while the first read runs, null when there is nothing
  // to show, and the data otherwise. The spinner and the closing below depend on telling the first
  // two apart.
  const { value, failed } = useLiveQuery({
    key: destinationMessageId,
    // Only the message's read is caught, so its failure costs just the lifted copy. If the
    // provenance can't be read, the whole query fails.
    async read() {
      const [provenance, combined] = await Promise.all([
        db.merges.getMergeProvenance(destinationMessageId),
        db.messages.getMessage(destinationMessageId).catch(() => null),
      ]);
      return provenance?.active
        ? { provenance, combined: combined && toMessageViewModel(combined, db.localUserId) }
        : null;
    },
    // Listens to the whole conversation and not to the combined message alone, because the
    // originals are messages of their own, and an edit or a removal of one changes its card.
    rereadOn: (event) => event.conversationId === conversationId && /^(message|merge)\./.test(event.type),
  });
  // A failed read counts as a combination that is gone, so the sheet closes and doesn't load
  // forever.
  return failed ? null : value;
}

/** Lifts a combined message above a low sheet with its originals; pressing one lights it up in the message. */
export function ProvenanceSheet({
  conversationId,
  destinationMessageId,
  emphasizedSourceId,
  highlight,
  onHighlight,
  lifted,
  onClose,
}: ProvenanceSheetProps) {
  const { strings } = useAppLanguage();
  const { height, insets } = useViewport();
  const { scrimRef, panelRef, close: leave } = useDockMotion(onClose);
  const loaded = useProvenance(conversationId, destinationMessageId);
  // Calls `onClose` directly, without `leave`: nothing is rendered in this case, so there is no
  // panel to move out.
  useEffect(() => {
    if (loaded === null) onClose();
  }, [loaded, onClose]);

  // A boolean, so that a re-read with a new message object doesn't run the effect below again and
  // put the message down for a moment.
  const hasCopy = Boolean(loaded?.combined);
  // Before the paint, so that the copy appears and the store is set in the same frame. The cleanup
  // also covers a sheet that is unmounted without `close`.
  useLayoutEffect(() => {
    if (!hasCopy) return;
    lifted.set(destinationMessageId);
    return () => lifted.set(null);
  }, [hasCopy, lifted, destinationMessageId]);
  // The back action, the scrim and the close button share this. `hasCopy` doesn't change by it, so
  // the effect above doesn't lift the message again while the sheet leaves.
  function close() {
    // The two change places while the copy goes.
    lifted.set(null);
    leave();
  }

  const copy = useRef<HTMLDivElement>(null);
  // Runs after the copy has rendered the new highlight, when its first `mark` can be found.
  // "nearest" leaves the copy still if that is already in view.
  useLayoutEffect(() => {
    if (highlight) copy.current?.querySelector("mark")?.scrollIntoView({ block: "nearest" });
  }, [highlight]);
  const titleId = useId();
  // Has to stay below all the hooks, as their number mustn't change between renders.
  if (loaded === null) return null;

  // Pressing the lit original again puts the light out; pressing another moves it there. The texts
  // are taken from the provenance at the press, together with the index that picks one of them.
  function toggle(index: number) {
    if (!loaded || highlight?.index === index) return onHighlight(null);
    onHighlight({ messageId: destinationMessageId, sources: sourceTexts(loaded.provenance), index });
  }

  return (
    <Layer modal onBack={close} aria-labelledby={titleId}>
      <Scrim ref={scrimRef} dims label={strings.close} onPress={close} testID="provenance-scrim" />
      <div ref={panelRef} className={styles.stack} style={{ top: insets.top + TOP_ROOM }}>
        <section
          className={styles.sheet}
          style={{ paddingBottom: insets.bottom }}
          data-testid="provenance-sheet"
        >
          <div className={styles.header}>
            <Text as="h2" id={titleId} variant="headline" lines={1} cap={1.6}>
              {strings.combinedMessagesTitle}
            </Text>
            <NativeGlassButton
              symbol="close"
              label={strings.close}
              onPress={close}
              testID="provenance-close"
            />
          </div>
          {loaded ? (
            <>
              <ProvenanceCarousel
                cards={provenanceCards(loaded.provenance, loaded.combined?.text)}
                cardHeight={Math.max(96, Math.round(height * SHEET_SHARE) - SHEET_FRAME)}
                emphasizedId={emphasizedSourceId}
                selectedIndex={highlight?.index}
                onPress={toggle}
              />
              <Text
                as="p"
                variant="caption"
                color="textSecondary"
                cap={1.5}
                className={styles.note}
                testID="provenance-note"
              >
                {loaded.provenance.mode === "collapse" ? strings.originalsHidden : strings.originalsUnchanged}
              </Text>
            </>
          ) : (
            <div className={styles.loading}>
              <ActivityIndicator label={strings.loadingOriginals} size={24} />
            </div>
          )}
        </section>
        {loaded?.combined && (
          <div ref={copy} className={styles.lifted} data-testid="provenance-lifted">
            <MergeHighlightContext value={highlight}>
              <MessageCell message={loaded.combined} derivedPanel attachedReplyCount={0} />
            </MergeHighlightContext>
          </div>
        )}
      </div>
    </Layer>
  );
}
