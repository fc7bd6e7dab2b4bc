/*
 * Starts a stress run when mounted and replaces the placeholder with the line that the run
 * reports.
 */
import { useEffect, useState } from "react";
import { Text } from "@/design/Text";
import type { DatabaseClient } from "@/repositories/client";
import styles from "./StressDriver.module.css";
import { startStress } from "./stressRun";

interface StressDriverProps {
  database: DatabaseClient;
  conversationId: string;
  count: number;
}

/** Floods the conversation beneath it, and shows the run's report. */
export function StressDriver({ database, conversationId, count }: StressDriverProps) {
  const [line, setLine] = useState("STRESS RUNNING");
  // The function returned by `startStress` is the effect's cleanup, so a run whose inputs changed
  // cannot write its line over the next one's.
  useEffect(
    () => startStress((text) => database.sendMessage({ conversationId, text }), count, setLine),
    [database, conversationId, count],
  );
  return (
    <Text as="p" role="status" variant="caption" className={styles.report} testID="stress-report">
      {line}
    </Text>
  );
}
