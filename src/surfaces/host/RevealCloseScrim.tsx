import { CLOSES_FROM_BESIDE } from "@/design/layers/pressBeside";
import { Pressable } from "@/design/Pressable";

const COVER = { position: "absolute", inset: 0, width: "100%", zIndex: 50 } as const;

/** An invisible button over all of a card that a surface has moved aside. */
export function RevealCloseScrim({ label, onPress }: { label: string; onPress(): void }) {
  return (
    <Pressable
      {...CLOSES_FROM_BESIDE}
      label={label}
      feedback="none"
      style={COVER}
      onPress={onPress}
      testID="reveal-close-scrim"
    />
  );
}
