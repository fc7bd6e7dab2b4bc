import { type ReactNode, useState } from "react";
import { createComposerDraftStore } from "@/drafts/store";
import type { DatabaseClient } from "@/repositories/client";
import { NotebookContext } from "@/shell/DatabaseProvider";

/** Stands in for the database provider, over a database that a test has opened. */
export function WithDatabase({ db, children }: { db: DatabaseClient; children: ReactNode }) {
  const [notebook] = useState(() => ({ db, composerDrafts: createComposerDraftStore(db) }));
  return <NotebookContext value={notebook}>{children}</NotebookContext>;
}
