/*
 * Runs the drawing screen in a browser and checks the strokes that reach `onApply`. One test draws
 * with the keyboard alone, the other with a pen while a palm touches the same canvas.
 */
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { touch } from "@/testing/finger";
import { renderWithHosts } from "@/testing/render";
import { NO_EDITS } from "../imageEdits";
import type { Stroke } from "../strokes";
import { DrawMode } from "./DrawMode";

const picture = { url: "data:,", source: { width: 400, height: 300 }, edits: NO_EDITS, initial: [] };

test("draws by keyboard: Space puts the pen down and lifts it, Escape drops the stroke, leaving the pen keeps it", async () => {
  const onApply = vi.fn<(strokes: readonly Stroke[]) => void>();
  const onCancel = vi.fn();
  await renderWithHosts(<DrawMode {...picture} onApply={onApply} onCancel={onCancel} />);
  const pen = page.getByRole("slider", { name: "Pen" });
  await expect.element(pen).toBeInTheDocument();
  const { width, height } = page.getByTestId("media-editor-canvas").element().getBoundingClientRect();

  (pen.element() as HTMLElement).focus();
  // The pen goes left, is put down, draws upwards and loses that stroke to Escape. The last two
  // arrows bring it back to the middle.
  await userEvent.keyboard("{ArrowLeft} {ArrowUp}{Escape}{ArrowDown}{ArrowRight}");
  // The first stroke goes 40 pixels right and 4 down before Space lifts it. The pen then moves
  // down to 8 and is put down again, and tabbing away keeps that single point.
  await userEvent.keyboard(" {Shift>}{ArrowRight}{/Shift}{ArrowDown} {ArrowDown} ");
  await userEvent.tab();
  // The Escape above was used up by the stroke and must not leave the editor as well.
  expect(onCancel).not.toHaveBeenCalled();
  await page.getByTestId("media-editor-draw-apply").click();

  const drawn = onApply.mock.calls[0]?.[0].map(({ points }) =>
    points.map(([x, y]) => [Math.round((x - 0.5) * width), Math.round((y - 0.5) * height)]),
  );
  // The starting point and the ten steps of one Shift arrow, 4 pixels apart.
  const across = Array.from({ length: 11 }, (_, step) => [4 * step, 0]);
  expect(drawn).toEqual([[...across, [40, 4]], [[40, 8]]]);
});

test("the palm beside the pen neither ends the stroke nor leaves one", async () => {
  const onApply = vi.fn<(strokes: readonly Stroke[]) => void>();
  await renderWithHosts(<DrawMode {...picture} onApply={onApply} onCancel={vi.fn()} />);
  const canvas = page.getByTestId("media-editor-canvas");
  await expect.element(canvas).toBeInTheDocument();
  const pen = touch(canvas.element(), "pen").move(10, 10);
  const palm = touch(canvas.element()).move(5, 5);
  pen.move(20, 20);
  palm.lift();
  pen.move(30, 30).lift();
  await page.getByTestId("media-editor-draw-apply").click();
  // One point from touching down and one from each of the pen's three moves.
  expect(onApply.mock.calls[0]?.[0].map(({ points }) => points.length)).toEqual([4]);
});
