import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { useAppLanguage } from "@/strings/useAppLanguage";

/** The "+" of the composer. There is no tools menu yet, so it offers the one tool there is: the large editor. */
export function ComposerToolsTriggerStandIn({ onExpand }: { onExpand(): void }) {
  const { strings } = useAppLanguage();
  return (
    <NativeGlassButton
      symbol="plus"
      size="composer"
      appearance="filled"
      label={strings.expandEditor}
      onPress={onExpand}
      testID="composer-tools-trigger"
    />
  );
}
