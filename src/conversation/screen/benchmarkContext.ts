import { createContext } from "react";

/** Present around the conversation that the timeline's benchmark measures, which has no composer and no info. */
export const BenchmarkContext = createContext<{ onListLoad(durationMs: number): void } | null>(null);
