/*
 * Stacks the link preview, mention suggestions, attachment tray and held message, each in a
 * GrowSection that opens and closes by its own condition. The mention query is turned into rows
 * here, and a chosen row goes back through onChooseMention. GrowSection keeps the last content it
 * showed while open, so a preview or held text can turn null at once and still be seen while it
 * shrinks.
 */
import { ThemeScope } from "@/design/theme/ThemeScope";
import { useSaidAtRest } from "@/design/useSaidAtRest";
import { ComposerLinkPreview } from "@/media/links/ComposerLinkPreview";
import type { Arrival } from "@/media/tray/arrivals";
import type { AttachmentTrayItem } from "@/media/tray/attachmentTray";
import { ComposerAttachmentTray, type TrayActions } from "@/media/tray/ComposerAttachmentTray";
import type { HeadingMatch } from "@/repositories/client";
import { countText } from "@/strings/counts";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { MentionList } from "../mentions/MentionList";
import { useMentionSuggestions } from "../mentions/useMentionSuggestions";
import { GrowSection } from "../motion/GrowSection";
import { HeldMessage } from "../sending/HeldMessage";
import type { ComposerLink } from "../useComposerLink";

interface SectionsProps {
  /**
   * Closes the link preview, the tray and the held message. The mention list ignores it, so
   * mentions can also be chosen in the expanded editor.
   */
  expanded: boolean;
  sending: boolean;
  link: ComposerLink;
  /** The partial name after an at sign at the text's end. */
  mentionQuery: string | null;
  onChooseMention(row: HeadingMatch): void;
  attachments: readonly AttachmentTrayItem[];
  /**
   * Counted together with the attachments: with none attached and one arriving, 0 + 1 already
   * opens the tray.
   */
  arriving: readonly Arrival[];
  /** The text of the message that waits for them. */
  heldText: string | null;
  trayActions: TrayActions;
}

/** What opens inside the pill, above the field. */
export function Sections({
  expanded,
  sending,
  link,
  mentionQuery,
  onChooseMention,
  attachments,
  arriving,
  heldText,
  trayActions,
}: SectionsProps) {
  const { strings } = useAppLanguage();
  // A null query gives an empty list, which closes the section. While a new query loads, earlier
  // rows that still fit are returned, so the section doesn't shut and reopen with each key.
  const suggestions = useMentionSuggestions(mentionQuery);
  // An empty list passes null rather than a count of 0.
  useSaidAtRest(suggestions.length || null, countText(strings, "suggestions", suggestions.length));
  // The empty fallback for heldText is evaluated only while that section is closed, when
  // GrowSection doesn't take over new children, so it never replaces the text that is shrinking
  // away.
  return (
    <>
      <GrowSection open={!expanded && link.url !== null}>
        {/* The preview has a background of its own, on which the colours of a tinted pill can't be read. */}
        <ThemeScope>
          {link.url && <ComposerLinkPreview url={link.url} pending={link.pending} onDismiss={link.dismiss} />}
        </ThemeScope>
      </GrowSection>
      <GrowSection open={suggestions.length > 0} testID="mention-list">
        <MentionList query={mentionQuery} rows={suggestions} onChoose={onChooseMention} />
      </GrowSection>
      <GrowSection open={!expanded && attachments.length + arriving.length > 0} bleeds>
        <ComposerAttachmentTray
          assets={attachments}
          arriving={arriving}
          disabled={sending}
          {...trayActions}
        />
      </GrowSection>
      <GrowSection open={!expanded && heldText !== null}>
        <HeldMessage text={heldText ?? ""} />
      </GrowSection>
    </>
  );
}
