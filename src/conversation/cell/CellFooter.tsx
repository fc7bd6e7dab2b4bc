/*
 * Draws the small line of marks and time that closes a message. When the media are all that the
 * bubble holds, the line becomes a chip placed over them; otherwise it takes its look from the
 * message's side and from whether its text is jumbo.
 */
import { classes } from "@/design/css";
import type { MessageMarkState } from "@/message/actions";
import { MEDIA_CHIP_INSET } from "@/message/attachmentFacts";
import { MarkGlyph } from "@/message/MarkGlyph";
import { formatMessageTime } from "@/message/wording";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./CellFooter.module.css";
import { type CellPieceProps, MEDIA_INSET } from "./cellLayout";

/**
 * Both insets are needed: the first reaches the edge of the media, the second moves the chip
 * inward from there.
 */
const CHIP_PLACE = { right: MEDIA_INSET + MEDIA_CHIP_INSET, bottom: MEDIA_INSET + MEDIA_CHIP_INSET };

/** A message's marks, whether it was edited, and its time. The cell's label speaks them. */
export function CellFooter({
  cell: { message },
  layout,
  marks,
}: CellPieceProps & { marks?: MessageMarkState }) {
  // The tag sets the form of the time, the strings the word before it: an edited message reads
  // "Edited, 09:05".
  const { strings, tag } = useAppLanguage();
  const chip = layout.media === "only";
  return (
    <div
      aria-hidden="true"
      className={classes(
        styles.footer,
        layout.own && !layout.jumbo && styles.own,
        layout.jumbo && styles.bare,
        chip && styles.chip,
      )}
      style={chip ? CHIP_PLACE : undefined}
    >
      {marks?.favorite && <MarkGlyph kind="favorite" />}
      {marks?.pin && <MarkGlyph kind="pin" />}
      <span>
        {(message.editedAt === null ? "" : `${strings.edited}, `) + formatMessageTime(message.createdAt, tag)}
      </span>
    </div>
  );
}
