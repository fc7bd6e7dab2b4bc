/*
 * Appends before `openFiles` has run: the write waits for the worker, then its answer, 15,
 * replaces the 10 from the index.
 */
import { expect, test } from "vitest";
import type { Caller } from "../worker/rpc";
import { files, openFiles } from "./files";

test("a write that comes before the files are open waits for them", async () => {
  const written = files.documents.append("early.log", "line\n");
  const call = async (path: readonly string[]) =>
    path.at(-1) === "sizes" ? new Map([["early.log", 10]]) : 15;
  await openFiles({ call } as Caller);
  await written;
  expect(files.documents.size("early.log")).toBe(15);
});
