import { Virtualizer } from "virtua";
import { expect, onTestFinished, test } from "vitest";
import { renderThemed } from "@/testing/render";
import { markRestingLists } from "./restingLists";

test("a virtual list takes presses as soon as it rests", async () => {
  onTestFinished(markRestingLists());
  const { container } = await renderThemed(
    <section style={{ height: 200, overflow: "auto" }}>
      {/* Holds all rows at once: a busy page may get the whole way as one step, and draws new rows only after it. */}
      <Virtualizer data={Array.from({ length: 50 }, (_, row) => row)} itemSize={40} bufferSize={2000}>
        {(row) => <button key={row} type="button" style={{ width: "100%", height: 40 }} />}
      </Virtualizer>
    </section>,
  );
  const list = container.querySelector("section") as HTMLElement;
  const hit = () => document.elementFromPoint(50, list.getBoundingClientRect().top + 100)?.localName;
  await expect.poll(hit).toBe("button");
  const rested = new Promise((resolve) => list.addEventListener("scrollend", resolve, { once: true }));
  list.scrollTo({ top: 400, behavior: "smooth" });
  await rested;
  expect(hit()).toBe("button");
});
