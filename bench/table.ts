/*
 * Turns measured figures into a plain-text table with aligned columns and a closing count of
 * missed bounds. A figure is judged once for its row and once more for the count, so both rest on
 * the same rule.
 */
import type { Figure } from "./harness.ts";

/**
 * Whole numbers stay whole, and the rest lose decimals as they grow: 4.567 gives 4.57, 45.67 gives
 * 45.7 and 123.4 gives 123.
 */
const number = (value: number) =>
  Number.isInteger(value) || value >= 100 ? value.toFixed(0) : value.toFixed(value < 10 ? 2 : 1);

/**
 * Without a baseline the value is compared with NaN, which is never true, so a ratio or extra
 * bound counts as missed; no bound at all counts as met.
 */
function judge({ value, baseline = Number.NaN, bound, unit = "ms" }: Figure): { text: string; met: boolean } {
  if (!bound) return { text: "", met: true };
  if ("ratio" in bound) return { text: `≤ ${bound.ratio} ×`, met: value / baseline <= bound.ratio };
  if ("extra" in bound)
    return { text: `≤ +${number(bound.extra)} ${unit}`, met: value - baseline <= bound.extra };
  return { text: `≤ ${number(bound.atMost)} ${unit}`, met: value <= bound.atMost };
}

function cells(figure: Figure): string[] {
  const { scenario, value, baseline, unit = "ms" } = figure;
  const { text, met } = judge(figure);
  // A baseline of 0 is still printed, but its ratio stays empty instead of showing Infinity.
  const compared = [
    baseline === undefined ? "" : `${number(baseline)} ${unit}`,
    baseline ? (value / baseline).toFixed(2) : "",
  ];
  return [scenario, `${number(value)} ${unit}`, ...compared, text, met ? "" : "MISSED"];
}

export function formatTable(figures: Figure[]): string {
  const head = ["scenario", "median", "baseline", "ratio", "bound", ""];
  const rows = [head, ...figures.map(cells)];
  const widths = head.map((_, column) => Math.max(...rows.map((row) => row[column]?.length ?? 0)));
  const pad = (cell: string, column: number) =>
    cell[column === 0 ? "padEnd" : "padStart"](widths[column] ?? 0);
  const missed = figures.filter((figure) => !judge(figure).met).length;
  return [...rows.map((row) => row.map(pad).join("  ").trimEnd()), "", `Bounds missed: ${missed}.`].join(
    "\n",
  );
}
