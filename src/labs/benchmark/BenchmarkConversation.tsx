/*
 * Puts a timed timeline repository and a load callback around the benchmark's screen through two
 * contexts, so the screen itself needs no change to be measured.
 */
import { type ReactNode, useState } from "react";
import { BenchmarkContext } from "@/conversation/screen/benchmarkContext";
import { monotonicNow } from "@/platform/idle";
import { NotebookContext, useComposerDraftStore, useDatabase } from "@/shell/DatabaseProvider";
import { recordTimelineListLoad } from "./metrics";
import { createBenchmarkTimelineRepository } from "./timedRepository";

/** Around the screen of the benchmark's conversation: each mounting is one observation. */
export function BenchmarkConversation({ children }: { children: ReactNode }) {
  const db = useDatabase();
  const composerDrafts = useComposerDraftStore();
  // React calls the function once per mounting, so later renders keep the same start and a new
  // mounting gets its own.
  const [startedAt] = useState(monotonicNow);
  // Made once, so the children keep the same database object between renders. Only timeline is
  // replaced, and a different db arriving later isn't taken up until the next mounting.
  const [timed] = useState(() => ({ ...db, timeline: createBenchmarkTimelineRepository(db.timeline) }));
  return (
    <NotebookContext value={{ db: timed, composerDrafts }}>
      <BenchmarkContext value={{ onListLoad: (ms) => recordTimelineListLoad(ms, startedAt) }}>
        {children}
      </BenchmarkContext>
    </NotebookContext>
  );
}
