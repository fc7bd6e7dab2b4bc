import { useEffect } from "react";
import { conversationHref } from "@/conversation/shared/conversationHref";
import { diagnostics } from "@/diagnostics/diagnostics";
import { createGeneration } from "@/lib/generation";
import { guideConversation } from "@/onboarding/guide/guideConversation";
import { useDatabase } from "@/shell/DatabaseProvider";
import { writeGuide } from "@/shell/firstLaunch/preferences";
import { useRouter } from "@/shell/navigation/navigation";

function giveUp(error: unknown): "/" {
  diagnostics.report("onboarding_guide_failed", error);
  // The record of a guide whose conversation is gone would make the home come straight back here.
  writeGuide(null);
  return "/";
}

/** Opens the guided conversation in its own place, or the home when none can be made. */
export default function OnboardingRoute() {
  const { conversations } = useDatabase();
  const router = useRouter();
  useEffect(() => {
    const runs = createGeneration();
    const isCurrent = runs.next();
    void guideConversation(conversations)
      .then(conversationHref, giveUp)
      .then((href) => isCurrent() && router.replace(href));
    return runs.cancel;
  }, [conversations, router]);
  return null;
}
