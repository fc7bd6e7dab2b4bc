/*
 * Chooses how a row is drawn, as a continuation card or as a message that can be swiped to reply
 * to, and lays a checkbox over it while a `selection` is given. During selection the content is
 * inert, so input goes to `SelectionOverlay`, which is its sibling. `isSelectable` decides both
 * the dimming of the content and whether the checkbox can be pressed, so the two agree.
 */
import { memo, useContext } from "react";
import { classes } from "@/design/css";
import { Pressable } from "@/design/Pressable";
import { countRender } from "@/diagnostics/performanceProbes";
import { useStore } from "@/lib/useStore";
import { BubbleEmphasisContext } from "@/message/bubble/BubbleShape";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { MessageActionsContext } from "../../cell/contexts";
import { MessageCell } from "../../cell/MessageCell";
import { SelectionMark } from "../../cell/SelectionMark";
import type { TimelineSelection } from "../../operations/selection/timelineSelection";
import type { TimelineRow } from "../data/timelineRow";
import { ContinueCard } from "./ContinueCard";
import type { RowProps } from "./rowProps";
import { selectionLabel } from "./rowWords";
import { SwipeToReply } from "./SwipeToReply";
import styles from "./TimelineRowView.module.css";

/**
 * `selection` and `emphasis` are taken out of the props here: the cell learns of the first just as
 * `pauseGif`, and the second is handed down through context.
 */
function MessageRow({ row, selection, emphasis = "rest", ...cell }: RowProps) {
  const host = useContext(MessageActionsContext);
  // A merge destination can't be swiped to reply to, even when the host can modify, and its cell
  // is told to draw a derived panel.
  const combined = row.kind === "merge-destination";
  // The newest reply in the cluster may have another message as its parent, so its excerpt is
  // passed on only if that parent is this row; otherwise the cell gets null.
  const latestReply = row.replyCluster?.latestReply;
  return (
    <SwipeToReply onReply={host?.abilities.canModify && !combined ? () => host.run(row, "reply") : undefined}>
      <BubbleEmphasisContext value={emphasis}>
        <MessageCell
          {...cell}
          message={row}
          derivedPanel={combined}
          attachedReplyCount={row.directReplyCount}
          latestReplyExcerpt={latestReply?.parentMessageId === row.id ? latestReply.excerpt : null}
          pauseGif={selection !== undefined}
        />
      </BubbleEmphasisContext>
    </SwipeToReply>
  );
}

function isSelectable(row: TimelineRow, { mode }: TimelineSelection): boolean {
  // A deleted row can't be chosen in any mode. In modes other than `select` and `delete`,
  // `mergeSelectable` decides.
  return !row.isDeleted && (mode === "select" || mode === "delete" || row.mergeSelectable);
}

function SelectionOverlay({ row, selection }: { row: TimelineRow; selection: TimelineSelection }) {
  const { strings } = useAppLanguage();
  countRender("selection_row");
  const selected = useStore(selection.selected, (all) => all.has(row.id));
  const selectable = isSelectable(row, selection);
  return (
    <Pressable
      role="checkbox"
      aria-checked={selected}
      label={selectionLabel(row, strings)}
      hint={selectable ? strings.toggleMessageSelectionHint : strings.messageUnavailable}
      disabled={!selectable}
      // The arrows must be able to pass over a row that can't be chosen.
      tabIndex={0}
      onPress={() => selection.onToggle(row)}
      feedback="none"
      className={styles.overlay}
      testID="selection-row"
    >
      <SelectionMark selectable={selectable} selected={selected} />
    </Pressable>
  );
}

/** One row of a timeline: a message or a continuation card, under a checkbox while messages are being chosen. */
export const TimelineRowView = memo(function TimelineRowView(props: RowProps) {
  const { row, selection } = props;
  return (
    <div className={styles.row}>
      <div
        inert={selection !== undefined}
        className={classes(selection && !isSelectable(row, selection) && styles.dimmed)}
      >
        {row.kind === "continue-card" ? <ContinueCard {...props} /> : <MessageRow {...props} />}
      </div>
      {selection && <SelectionOverlay row={row} selection={selection} />}
    </div>
  );
});
