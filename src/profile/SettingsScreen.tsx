/*
 * Puts the appearance panel under a header whose back button returns through the router. The panel
 * is mounted without props, so it isn't embedded and, having no `onActionChange`, draws its own
 * Apply button; nothing here has to hold or apply a choice.
 */
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { Text } from "@/design/Text";
import { useRouter } from "@/shell/navigation/navigation";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { AppearanceSettings } from "./appearance/AppearanceSettings";
import styles from "./SettingsScreen.module.css";

/** The appearance settings as a screen of their own. */
export function SettingsScreen() {
  const { strings } = useAppLanguage();
  const router = useRouter();
  return (
    <>
      <header className={styles.header}>
        <NativeGlassButton
          symbol="back"
          label={strings.back}
          onPress={() => router.back()}
          testID="settings-back"
        />
        <Text as="h1" variant="title" lines={1} cap={2}>
          {strings.settings}
        </Text>
      </header>
      <main className={styles.content}>
        <AppearanceSettings />
      </main>
    </>
  );
}
