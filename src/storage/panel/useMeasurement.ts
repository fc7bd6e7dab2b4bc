import type { DatabaseClient } from "@/repositories/client";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useLiveQuery } from "@/shell/useLiveQuery";

interface Measurement<Value> {
  peek(db: DatabaseClient): Value | undefined;
  load(db: DatabaseClient): Promise<Value>;
}

/** The last value at once, and a fresh one for every `refreshKey`. A failure leaves what is shown. */
export function useMeasurement<Value>(data: Measurement<Value>, refreshKey: string): Value | undefined {
  const db = useDatabase();
  return useLiveQuery({
    key: refreshKey,
    keepPrevious: true,
    peek: () => data.peek(db),
    read: () => data.load(db),
  }).value;
}
