/*
 * Shows the marked messages of one kind, favourites or pins, as a card of rows that can be opened
 * or unmarked. A table keyed by the kind supplies wording, tint and test id, so both pages share
 * one body. The list is owned by the parent: removing a mark only calls up, and the row goes when
 * new items come down.
 */
import { useRef } from "react";
import { css } from "@/design/css";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { dateTimeFormat } from "@/message/dateTimeFormat";
import { MarkGlyph } from "@/message/MarkGlyph";
import type { MarkedMessage, MessageMarkKind } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { bannerText } from "../../marks/entryTexts";
import styles from "./listPages.module.css";
import { CardList, EmptyNote, InfoCard, PageHeader, tinted } from "./pieces";

/**
 * Here title, empty, hint and remove are keys into the strings, not text to show, and page is the
 * test id. A new kind of mark needs an entry with all six fields, because the list reads each of
 * them without a fallback.
 */
const KINDS = {
  favorite: {
    page: "favorites-page",
    tint: "tintFavorite",
    title: "favoriteMessages",
    empty: "noFavorites",
    hint: "favoriteChipHint",
    remove: "unfavorite",
  },
  pin: {
    page: "pinned-page",
    tint: "tintPin",
    title: "pinnedMessages",
    empty: "noPins",
    hint: "pinnedChipHint",
    remove: "unpin",
  },
} as const;

interface MarksListProps {
  kind: MessageMarkKind;
  items: MarkedMessage[];
  onOpen(messageId: string): void;
  onRemove(messageId: string): void;
  onBack(): void;
}

/** The page of a conversation's favourite or pinned messages. */
export function MarksList({ kind, items, onOpen, onRemove, onBack }: MarksListProps) {
  const { strings, tag } = useAppLanguage();
  const words = KINDS[kind];
  const dates = dateTimeFormat(tag, { day: "numeric", month: "short", year: "numeric" });
  // The page's root has a tabIndex of -1: code can focus it, but the Tab key doesn't stop there.
  const page = useRef<HTMLDivElement>(null);

  // The order matters: the focus must move while the pressed button still exists. Were the row
  // removed first, the focus would fall back to the document and a keyboard user would lose their
  // place in the panel.
  function remove(messageId: string): void {
    // The row goes, and would take the keyboard's focus with it.
    page.current?.focus({ preventScroll: true });
    onRemove(messageId);
  }

  // After the last mark is removed the page stays, with a count of 0 and a note in place of the
  // card. In a row, the media is handed on only when the text is missing or blank: a photo with
  // the caption "Lunch" is described by its text alone, one with a caption of spaces by its media.
  return (
    <div
      ref={page}
      tabIndex={-1}
      className={styles.page}
      style={css(tinted(words.tint))}
      data-testid={words.page}
    >
      <PageHeader
        backTestID={`${kind}-back`}
        onBack={onBack}
        title={strings[words.title]}
        count={items.length}
        icon={<MarkGlyph kind={kind} size={14} />}
      />
      {items.length === 0 ? (
        <EmptyNote>{strings[words.empty]}</EmptyNote>
      ) : (
        <InfoCard testID={`${kind}-card`}>
          <CardList rows={items}>
            {({ messageId, text, media, createdAt }) => (
              <div key={messageId} className={styles.markRow}>
                <div className={styles.mark}>
                  <Pressable
                    className={styles.markText}
                    hint={strings[words.hint]}
                    onPress={() => onOpen(messageId)}
                    testID={`panel-item-${messageId}`}
                  >
                    <Text variant="callout" lines={3} cap={2}>
                      {bannerText({ text, media: text?.trim() ? undefined : media }, strings)}
                    </Text>
                    <Text variant="caption" color="textSecondary" cap={1.6}>
                      {dates.format(createdAt)}
                    </Text>
                  </Pressable>
                  <Pressable
                    className={styles.unmark}
                    label={strings[words.remove]}
                    hitSlop={6}
                    onPress={() => remove(messageId)}
                    testID={`panel-unmark-${messageId}`}
                  >
                    <MarkGlyph kind={kind} size={16} />
                  </Pressable>
                </div>
              </div>
            )}
          </CardList>
        </InfoCard>
      )}
    </div>
  );
}
