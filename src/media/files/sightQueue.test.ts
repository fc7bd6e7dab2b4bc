/*
 * Checks the order in which a single server takes jobs that were all queued before it starts.
 */
import { expect, test } from "vitest";
import { createSightQueue } from "./sightQueue";

test("what is in sight comes first, and of that what asked last", async () => {
  const queue = createSightQueue(1);
  const served: string[] = [];
  const asks = ["above", "first", "second", "below"].map((name) =>
    queue.run(
      () => name === "first" || name === "second",
      async () => served.push(name),
    ),
  );
  await Promise.all(asks);
  // Once none in sight is left, the last in line goes first.
  expect(served).toEqual(["second", "first", "below", "above"]);
});
