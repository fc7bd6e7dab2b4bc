import { DeveloperScreen, Refusal } from "@/shell/DeveloperScreen";

/** Closed in every build: only its tests show the lab in `labs/composer/`. */
export default function ComposerNativeLabRoute() {
  return (
    <DeveloperScreen title="Composer Native Lab">
      <Refusal>Development diagnostics are unavailable.</Refusal>
    </DeveloperScreen>
  );
}
