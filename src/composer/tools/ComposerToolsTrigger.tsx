/*
 * Draws the button that opens the tools and ties its look to the shared controller. The
 * controller's progress drives the fade and its target decides the spoken value, while pressing is
 * left entirely to the caller.
 */
import { animatedStyle } from "@/design/animation/useAnimatedValue";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { useStore } from "@/lib/useStore";
import { useAppLanguage } from "@/strings/useAppLanguage";
import type { ComposerToolsController } from "./useMorphingComposerTools";

interface ComposerToolsTriggerProps {
  controller: ComposerToolsController;
  label: string;
  onPress(): void;
}

/** The "+" of the composer. It fades as the tools grow out of it. */
export function ComposerToolsTrigger({ controller, label, onPress }: ComposerToolsTriggerProps) {
  const { triggerRef, progress, state } = controller;
  const { strings } = useAppLanguage();
  // Follows the target and not the progress, so the value switches at once while the fade is still
  // under way. At a progress of 0.25 the opacity is 0.75.
  const open = useStore(state, ({ target }) => target === "tools");
  return (
    <div ref={triggerRef} data-keeps-taps>
      <div ref={animatedStyle([progress], () => ({ opacity: 1 - progress.get() }))}>
        <NativeGlassButton
          symbol="plus"
          size="composer"
          appearance="filled"
          label={label}
          value={open ? strings.close : strings.open}
          onPress={onPress}
          testID="composer-tools-trigger"
        />
      </div>
    </div>
  );
}
