import { useEffect } from "react";
import { appState } from "@/platform/appState";
import { startWhenIdle } from "@/platform/lazyCode";
import { systemTimers, type Timers } from "@/platform/timers";
import type { ConversationRowVM, DatabaseClient } from "@/repositories/client";

const PERIOD_MS = 240_000;
const ID_SEPARATOR = "\0";

/** Runs one pass now, one every four minutes and one whenever the page shows again. Returns a function that ends them. */
export function keepWarm(startPass: () => () => void, timers: Timers = systemTimers): () => void {
  let stopPass = startPass();
  const restart = () => {
    stopPass();
    stopPass = startPass();
  };
  const repeat = () => {
    restart();
    cancelPeriod = timers.after(PERIOD_MS, repeat);
  };
  let cancelPeriod = timers.after(PERIOD_MS, repeat);
  const stopListening = appState.subscribe(() => appState.getSnapshot() === "active" && restart());
  return () => {
    stopListening();
    cancelPeriod();
    stopPass();
  };
}

function startWarming(db: DatabaseClient, ids: readonly string[]): () => void {
  return startWhenIdle(
    () => import("./warmConversations"),
    ({ warmConversations }) => keepWarm(() => warmConversations(db, db.timeline, ids)),
    // A screen loads what it lacks by itself.
    () => {},
  );
}

/** Keeps the top conversations ready to open. It starts over when their order changes, not when a text does. */
export function useWarming(db: DatabaseClient, rows: readonly ConversationRowVM[]): void {
  const order = rows.map(({ id }) => id).join(ID_SEPARATOR);
  useEffect(() => {
    if (order) return startWarming(db, order.split(ID_SEPARATOR));
  }, [db, order]);
}
