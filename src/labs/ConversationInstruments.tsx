/*
 * Wraps a conversation's screen in the measuring tools that the flags and the route ask for. The
 * benchmark goes around the children, the stress driver is placed after them, and with neither the
 * children are rendered as they are.
 */
import { type ReactNode, useEffect, useState } from "react";
import type { ConversationParams } from "@/conversation/shared/conversationHref";
import { stressLabEnabled, timelineBenchmarkEnabled } from "@/diagnostics/flags";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useIsFocused, useRouteParams, useRouter } from "@/shell/navigation/navigation";
import { BenchmarkConversation } from "./benchmark/BenchmarkConversation";
import { TIMELINE_BENCHMARK_CONVERSATION_ID } from "./benchmark/fixture";
import { StressDriver } from "./stress/StressDriver";

/** What the benchmark and the stress lab put around a conversation's screen. */
export function ConversationInstruments({ children }: { children: ReactNode }) {
  const db = useDatabase();
  const { id = "", stress } = useRouteParams<ConversationParams>();
  // Kept from the first render, because the parameter is removed right afterwards: stress=20 stays
  // 20 here. A missing parameter gives 0 and text that isn't a number gives NaN; neither is above
  // 0, so no driver is mounted.
  const [count] = useState(Number(stress ?? 0));
  const router = useRouter();
  const focused = useIsFocused();
  // The history keeps even hidden parameters, and every reload would send the messages again.
  useEffect(() => {
    if (focused && stress !== undefined) router.setParams({ stress: undefined });
  }, [focused, stress, router]);
  // Both the flag and the fixture's id are needed, so other conversations are never measured.
  const measured = timelineBenchmarkEnabled && id === TIMELINE_BENCHMARK_CONVERSATION_ID;
  return (
    <>
      {measured ? <BenchmarkConversation>{children}</BenchmarkConversation> : children}
      {stressLabEnabled && count > 0 && <StressDriver database={db} conversationId={id} count={count} />}
    </>
  );
}
