import { createContext } from "react";
import type { LazyComponent } from "@/design/LazyView";
import type { TextMark, TextRange } from "@/domain";

export interface DocumentExcerptsProps {
  /** The text to select in, with its highlights. Each new record opens the selection anew. */
  source: { id: string; text: string; marks: readonly TextMark[]; goesOn: boolean };
  /** Highlights a range of `source`, or takes its highlight off. */
  onMark(range: TextRange): Promise<{ marked: boolean }>;
  onDerive(excerpt: string, title: string | null): Promise<{ conversation: { id: string } }>;
  /** Closes the viewer, and then runs what follows. */
  onLeave(then: () => void): void;
}

/** Selecting is built on the composer's field, which stands above this folder; so it is handed in. */
export const DocumentExcerptsContext = createContext<LazyComponent<DocumentExcerptsProps> | null>(null);
