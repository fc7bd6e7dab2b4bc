/*
 * Draws what a file's page shows in place of the file: a centred notice with an optional figure
 * and button, or a loading indicator. The notice builds its button from the same component that is
 * exported for use elsewhere, and all of them share one style module.
 */
import type { ReactNode } from "react";
import { ActivityIndicator } from "@/design/controls/ActivityIndicator";
import { type ControlIconName, NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { size } from "@/design/theme/tokens";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./FilePage.module.css";

interface FileButtonProps {
  icon: ControlIconName;
  label: string;
  hint?: string;
  testID?: string;
  onPress: () => void;
}

/**
 * The press is wrapped so that onPress receives no arguments. The label goes to Pressable with the
 * other props and is also drawn as text.
 */
export function FileButton({ icon, onPress, ...button }: FileButtonProps) {
  return (
    <Pressable {...button} className={styles.button} onPress={() => onPress()}>
      <NativeControlIcon name={icon} size={size.icon.md} />
      <Text variant="callout" cap={1.6}>
        {button.label}
      </Text>
    </Pressable>
  );
}

interface FileNoticeProps {
  text: string;
  /** Stands above the text. */
  figure?: ReactNode;
  /** Brings the button that opens the file in another app. */
  openIn?: { testID: string; onPress: () => void };
  testID: string;
}

/** Says in the middle of a file's page why there is nothing to read. */
export function FileNotice({ text, figure, openIn, testID }: FileNoticeProps) {
  const { strings } = useAppLanguage();
  return (
    <div className={styles.centre} data-testid={testID}>
      {figure}
      <Text as="p" role="status" variant="callout" align="center" cap={1.8}>
        {text}
      </Text>
      {openIn && <FileButton {...openIn} icon="openIn" label={strings.fileOpenIn} />}
    </div>
  );
}

export function FileLoading({ label, testID }: { label?: string; testID?: string }) {
  return (
    <div className={styles.centre}>
      <ActivityIndicator label={label} size={size.icon.lg} testID={testID} />
    </div>
  );
}
