import type { ReactNode } from "react";
import type { ConversationParams } from "@/conversation/shared/conversationHref";
import { stressLabEnabled, timelineBenchmarkEnabled } from "@/diagnostics/flags";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useRouteParams } from "@/shell/navigation/navigation";
import { BenchmarkConversation } from "./benchmark/BenchmarkConversation";
import { TIMELINE_BENCHMARK_CONVERSATION_ID } from "./benchmark/fixture";
import { StressDriver } from "./stress/StressDriver";

/** What the benchmark and the stress lab put around a conversation's screen. */
export function ConversationInstruments({ children }: { children: ReactNode }) {
  const db = useDatabase();
  const { id = "", stress } = useRouteParams<ConversationParams>();
  const count = Number(stress ?? 0);
  const measured = timelineBenchmarkEnabled && id === TIMELINE_BENCHMARK_CONVERSATION_ID;
  return (
    <>
      {measured ? <BenchmarkConversation>{children}</BenchmarkConversation> : children}
      {stressLabEnabled && count > 0 && <StressDriver database={db} conversationId={id} count={count} />}
    </>
  );
}
