/*
 * Shows the recorded geometry trace as a live page. The trace lives in a store outside React; each
 * change to it renders the page again and derives cycles and divergences anew from the full set of
 * records. The switch and the Clear button only call the store, and the page follows through its
 * subscription.
 */
import { useSyncExternalStore } from "react";
import { copyTextToClipboard } from "@/design/clipboard";
import { Switch } from "@/design/controls/Switch";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import {
  clearGeometryTrace,
  formatGeometryTraceRecord,
  geometryTraceRecords,
  isGeometryTraceEnabled,
  setGeometryTraceEnabled,
  subscribeGeometryTrace,
} from "@/diagnostics/geometryTrace";
import { findKeyboardDivergences, findSpacerDivergences } from "@/diagnostics/keyboardDivergences";
import { summarizeMenuCycles } from "@/diagnostics/menuCycles";
import styles from "./MenuGeometryLab.module.css";

/**
 * Limits only the raw list at the bottom: of 400 records the last 150 are drawn. The verdicts and
 * the copied trace use all of them.
 */
const DRAWN_RECORDS = 150;

/**
 * Only a missing value becomes a dash; a measured 0 is kept and shown as 0.
 */
const or = (value: number | null) => value ?? "—";

/**
 * One line per cycle. A third cycle that passes with a maxDeltaY of 0 starts with "#3 PASS ΔY=0",
 * and values that weren't measured show as dashes.
 */
function formatCycle(cycle: ReturnType<typeof summarizeMenuCycles>[number]): string {
  return [
    `#${cycle.cycle} ${cycle.pass ? "PASS" : "FAIL"} ΔY=${or(cycle.maxDeltaY)}`,
    `open=${or(cycle.openY)} close=${or(cycle.closeY)} settled=${or(cycle.settledY)}`,
    `viewport=${or(cycle.viewportBefore)}→${or(cycle.viewportAfter)}`,
    `resizes=${cycle.viewportResizes} keyboardChanges=${cycle.keyboardChanges}`,
  ].join(" ");
}

/**
 * Zero gets a sentence of its own, so an empty trace reads as nothing recorded and not as a passed
 * check.
 */
const countOf = (kind: string, count: number) =>
  count === 0 ? `No ${kind} divergence recorded` : `${count} ${kind} divergence(s)`;

function Lines({ lines }: { lines: string[] }) {
  // With no lines this is false, which React draws as nothing, so no empty box remains.
  return lines.length > 0 && <pre className={styles.lines}>{lines.join("\n")}</pre>;
}

/** Reads the geometry trace as verdicts: whether menus left their bubbles still, and where the keyboard diverged. */
export function MenuGeometryLab() {
  // React compares snapshots by identity, so geometryTraceRecords has to return the same array
  // until the trace changes; a new one at each call would make this render without end.
  const records = useSyncExternalStore(subscribeGeometryTrace, geometryTraceRecords);
  const recording = useSyncExternalStore(subscribeGeometryTrace, isGeometryTraceEnabled);
  const cycles = summarizeMenuCycles(records);
  const keyboard = findKeyboardDivergences(records);
  const spacer = findSpacerDivergences(records);
  // Three passing cycles out of four read "3/4 PASS". The word is always there, so the two numbers
  // have to be compared.
  const passing = cycles.filter((cycle) => cycle.pass).length;

  // The first block lists spacer divergences, then keyboard divergences, then the cycles. These
  // groups aren't merged by time; the t in each divergence places it in the trace.
  return (
    <div className={styles.list}>
      <div className={styles.row}>
        <Text>Record geometry trace</Text>
        <Switch label="Record geometry trace" on={recording} onChange={setGeometryTraceEnabled} />
      </div>
      <Text as="p" variant="headline" testID="menu-geometry-summary">
        {cycles.length === 0 ? "No menu cycles recorded" : `${passing}/${cycles.length} PASS`}
      </Text>
      <Text as="p" variant="footnote" color="textSecondary">
        Geometry evidence only. Record the screen to verify no presentation lift; repeat each critical
        scenario 10 times on a rebuilt native app.
      </Text>
      <Text as="p" variant="headline" testID="keyboard-divergence-summary">
        {countOf("keyboard", keyboard.length)}
      </Text>
      <Text as="p" variant="headline" testID="spacer-divergence-summary">
        {countOf("spacer", spacer.length)}
      </Text>
      <Lines
        lines={[
          ...spacer.map(({ kind, t, amount, reason }) => `${kind} t=${t} amount=${amount} reason=${reason}`),
          ...keyboard.map(
            ({ kind, t, height, visible, reason }) =>
              `${kind} t=${t} height=${height} visible=${visible} reason=${reason}`,
          ),
          ...cycles.map(formatCycle),
        ]}
      />
      <div className={styles.buttons}>
        <Pressable
          onPress={() => void copyTextToClipboard(records.map(formatGeometryTraceRecord).join("\n"))}
        >
          Copy trace
        </Pressable>
        <Pressable onPress={() => clearGeometryTrace()}>Clear</Pressable>
      </div>
      <Lines lines={records.slice(-DRAWN_RECORDS).map(formatGeometryTraceRecord)} />
    </div>
  );
}
