import { ComposerToolsTrigger } from "@/composer/tools/ComposerToolsTrigger";
import { useAppLanguage } from "@/strings/useAppLanguage";
import type { ScreenProps } from "../useConversationScreen";
import { useCaptureRules } from "./useCaptureRules";

/** The composer's "+". Where the tools have nothing else to offer, it opens the large editor at once. */
export function ScreenToolsTrigger({ screen }: ScreenProps) {
  const { strings } = useAppLanguage();
  const { toolsEligible } = useCaptureRules(screen);
  return (
    <ComposerToolsTrigger
      controller={screen.tools}
      label={toolsEligible ? strings.tools : strings.expandEditor}
      onPress={toolsEligible ? screen.tools.toggle : () => screen.commands.setExpanded(true)}
    />
  );
}
