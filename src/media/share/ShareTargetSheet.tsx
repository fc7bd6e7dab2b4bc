/*
 * Draws the sheet that asks where a share should go: a summary of its content, an error if there
 * is one, a row for a new conversation and the searchable list of existing ones. It holds no
 * delivery state of its own; the choice goes out through `onSelect` or `onNew`, and `busy` and
 * `error` come back in as props. While `busy` is set, both ways of choosing are disabled and the
 * sheet can't be dismissed.
 */
import { ActivityIndicator } from "@/design/controls/ActivityIndicator";
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import type { ConversationRowVM } from "@/repositories/client";
import { countText } from "@/strings/counts";
import { fillTemplate } from "@/strings/template";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { ResourceSheet } from "@/surfaces/sheets/ResourceSheet";
import { LIST_SHEET_DETENTS } from "@/surfaces/sheets/snapPoints";
import type { ShareSummary } from "./classifyShared";
import { DestinationPane, Remark, SearchedDestinations, Spinner, useDestinations } from "./DestinationChoice";
import styles from "./ShareTargetSheet.module.css";

interface ShareTargetSheetProps {
  summary: ShareSummary;
  busy: boolean;
  /**
   * Text ready for display. Null, like an empty string, leaves the line out.
   */
  error: string | null;
  onSelect(conversation: ConversationRowVM): void;
  onNew(): void;
  /** Called once the sheet has been dismissed. */
  onCancel(): void;
}

/** The row that was chosen may lie far down the list. */
const showError = (line: HTMLElement | null) => line?.parentElement?.scrollTo({ top: 0 });

/** Nobody asked for this sheet, and any page can post a share: a key that is still held must not accept it. */
const takeFocus = (summary: HTMLElement | null) => summary?.focus({ preventScroll: true });

function Summary({ text, photoCount, fileCount, unusable }: ShareSummary) {
  const { strings } = useAppLanguage();
  // Appears only if something was left out, so the person knows before choosing that not
  // everything will arrive.
  const leftOut = unusable > 0 ? [fillTemplate(strings.shareIntoPartial, { n: unusable })] : [];
  // A count of zero gives false and is filtered out: two photos and no files make one entry, and a
  // share of text alone makes none, which drops the whole line.
  const counts = [
    photoCount > 0 && countText(strings, "photosAndVideos", photoCount),
    fileCount > 0 && countText(strings, "files", fileCount),
  ].filter((line) => line !== false);
  // `tabIndex` -1 lets a script focus the fieldset without making it a tab stop. `takeFocus` is
  // defined outside the component, so React calls it on mounting and not at each render; an inline
  // function would pull the focus out of the search field again and again.
  return (
    <fieldset
      ref={takeFocus}
      tabIndex={-1}
      aria-label={[text, ...counts].filter(Boolean).join(", ")}
      className={styles.summary}
      data-testid="share-summary"
    >
      {text && (
        <Text as="p" dir="auto" variant="callout" lines={3} cap={1.8} className={styles.sharedText}>
          {text}
        </Text>
      )}
      {counts.length > 0 && (
        <Text as="p" variant="calloutStrong" cap={1.8}>
          {counts.join(" · ")}
        </Text>
      )}
      {[...leftOut, strings.shareIntoHint].map((line) => (
        <Text key={line} as="p" variant="footnote" color="textSecondary" cap={1.8}>
          {line}
        </Text>
      ))}
    </fieldset>
  );
}

/**
 * The spinner shows for any delivery under way, also when an existing conversation was chosen,
 * since the list below is given no busy row.
 */
function NewConversationRow({ busy, onNew }: Pick<ShareTargetSheetProps, "busy" | "onNew">) {
  const { strings } = useAppLanguage();
  return (
    <Pressable
      feedback="fill"
      label={strings.newConversation}
      disabled={busy}
      aria-busy={busy}
      className={styles.newRow}
      onPress={onNew}
      testID="share-new-conversation"
    >
      <span className={styles.newBadge}>
        <NativeControlIcon name="rename" size={20} />
      </span>
      <Text cap={2} className={styles.newTitle}>
        {strings.newConversation}
      </Text>
      {busy && <ActivityIndicator label={strings.shareIntoPreparing} />}
    </Pressable>
  );
}

function Recent({ busy, onSelect }: Pick<ShareTargetSheetProps, "busy" | "onSelect">) {
  const { strings } = useAppLanguage();
  const { value: rows, failed, reload } = useDestinations();
  // Without rows the list is either still loading or has failed. Rows that are already there stay
  // on view even if `failed` is set, because it is only looked at when there are none.
  if (!rows)
    return failed ? (
      <Remark text={strings.loadFailed} onRetry={reload} />
    ) : (
      <Spinner label={strings.loadingConversations} />
    );
  // With no conversations yet, heading and search are left out too, and the row for a new
  // conversation is the only choice. The list itself would wrongly speak of a search without
  // matches.
  if (rows.length === 0) return null;
  return (
    <>
      <Text as="h3" variant="footnoteStrong" color="textSecondary" cap={1.8} className={styles.line}>
        {strings.shareIntoRecent}
      </Text>
      <SearchedDestinations
        rows={rows}
        hint={strings.shareIntoHint}
        disabled={busy}
        onSelect={onSelect}
        testID="share-target-list"
      />
    </>
  );
}

/** Shows what was shared and asks where it is to go. It can't be closed while that is under way. */
export function ShareTargetSheet({ summary, busy, error, onSelect, onNew, onCancel }: ShareTargetSheetProps) {
  const { strings } = useAppLanguage();
  // The error line scrolls the body to the top when it mounts. A message that replaces another in
  // the same element doesn't scroll again, as `showError` keeps its identity between renders.
  return (
    <ResourceSheet dismissible={!busy} snapPoints={LIST_SHEET_DETENTS} onDismiss={onCancel}>
      {() => (
        <DestinationPane title={strings.shareIntoTitle} className={styles.body} testID="share-target-sheet">
          <Summary {...summary} />
          {error && (
            <Text
              ref={showError}
              as="p"
              role="alert"
              variant="callout"
              color="danger"
              cap={2}
              className={styles.line}
            >
              {error}
            </Text>
          )}
          <NewConversationRow busy={busy} onNew={onNew} />
          <Recent busy={busy} onSelect={onSelect} />
        </DestinationPane>
      )}
    </ResourceSheet>
  );
}
