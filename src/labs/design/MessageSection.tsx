/*
 * Draws sample messages twice: as a timeline with actions and marks, and as read-only cells. The
 * timeline cells get their host and their marks through contexts, and choosing an action stores
 * the message's id so that its cell is highlighted until it reports the end. The second group
 * stands outside both providers.
 */
import { useState } from "react";
import {
  MessageActionsContext,
  type MessageActionsHost,
  type MessageMarks,
  MessageMarksContext,
} from "@/conversation/cell/contexts";
import { MessageCell } from "@/conversation/cell/MessageCell";
import { Text } from "@/design/Text";
import { createStore } from "@/lib/store";
import styles from "./Gallery.module.css";
import { Section } from "./Section";
import { OTHER_CELLS, TIMELINE_CELLS } from "./sampleCells";

const nothing = () => {};
/**
 * Turns positions in `TIMELINE_CELLS` into message ids. Inserting a cell before a marked position
 * moves the mark to another message.
 */
const idsAt = (...places: number[]) =>
  new Set(places.map((place) => TIMELINE_CELLS[place]?.message.id ?? ""));
/**
 * Position 2 is both a favourite and pinned, position 6 only a favourite.
 */
const MARKS = createStore<MessageMarks>({ favorites: idsAt(2, 6), pins: idsAt(2) });
/**
 * The position serves as React key because the same combined message occurs twice in this list, so
 * message ids would collide. The list never changes its order, which keeps positions stable.
 */
const READ_ONLY = OTHER_CELLS.map((cell, place) => ({ cell, place }));

export function MessageSection() {
  const [highlightedId, setHighlightedId] = useState<string | null>(null);
  const host: MessageActionsHost = {
    abilities: { canModify: true, canMove: true, canMerge: true },
    // Doesn't look at which action was chosen: whatever it is, the message is only highlighted,
    // never changed.
    run: (message) => setHighlightedId(message.id),
    openSheet: nothing,
    openOrigin: nothing,
    openReplies: nothing,
    openThought: nothing,
    openProvenance: nothing,
  };
  return (
    <Section title="Messages">
      <Text variant="footnote" color="textSecondary">
        In a timeline. Any choice in a message's menu highlights it.
      </Text>
      <div className={styles.edgeToEdge}>
        <MessageActionsContext value={host}>
          <MessageMarksContext value={MARKS}>
            {TIMELINE_CELLS.map((cell) => (
              <MessageCell
                key={cell.message.id}
                {...cell}
                onHighlightEnd={() => setHighlightedId(null)}
                highlighted={cell.message.id === highlightedId}
              />
            ))}
          </MessageMarksContext>
        </MessageActionsContext>
      </div>
      <Text variant="footnote" color="textSecondary">
        Read-only: previews, leads, centred steps, provenance, another author
      </Text>
      <div className={styles.edgeToEdge}>
        {READ_ONLY.map(({ cell, place }) => (
          <MessageCell key={place} {...cell} />
        ))}
      </div>
    </Section>
  );
}
