import { useState } from "react";
import { LazyView, lazyComponent } from "@/design/LazyView";
import { readGuide } from "@/shell/firstLaunch/preferences";

const overlay = lazyComponent(async () => (await import("./OnboardingGuide")).OnboardingGuide);

function isRunningGuide(conversationId: string): boolean {
  const guide = readGuide();
  return guide?.conversationId === conversationId && guide.step !== "done";
}

/** Loads the guide if it runs in this conversation as that opens. Give it the conversation's id as its `key`. */
export function GuideHost(props: { conversationId: string; onRename(): void }) {
  const [runs] = useState(() => isRunningGuide(props.conversationId));
  return runs ? <LazyView of={overlay} onMissing={() => {}} {...props} /> : null;
}
