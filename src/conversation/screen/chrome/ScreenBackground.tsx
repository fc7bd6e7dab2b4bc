/*
 * Shows the background sheet for as long as `backgroundPick` holds a photo. Clearing the pick
 * closes it, which is also what happens when the sheet's code is missing.
 */
import { LazyView, lazyComponent } from "@/design/LazyView";
import type { ScreenProps } from "../useConversationScreen";

/**
 * Defined at module level so that its identity is the same for each render.
 */
const backgroundSheet = lazyComponent(() => import("./BackgroundSheet").then((code) => code.BackgroundSheet));

/** The background sheet, while a photo waits in it. */
export function ScreenBackground({ screen: { backdrop } }: ScreenProps) {
  const { backgroundPick } = backdrop;
  return (
    backgroundPick && (
      <LazyView
        of={backgroundSheet}
        onMissing={() => backdrop.setBackgroundPick(null)}
        asset={backgroundPick}
        initialVeil={backdrop.backgroundVeil}
        onApply={backdrop.applyBackgroundPick}
        onClose={() => backdrop.setBackgroundPick(null)}
      />
    )
  );
}
