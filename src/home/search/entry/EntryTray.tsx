/*
 * Lists the options of the opened tray. A row with a handler is a working button, and one without
 * is disabled and carries the word for "soon" in both its label and its text.
 */
import { Icon, type IconName } from "@/design/icons/Icon";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import type { StringKey } from "@/strings/table";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./panels.module.css";

interface TrayRowProps {
  icon: IconName;
  label: StringKey;
  /** A row without it is announced as coming soon. */
  onPress?: () => void;
}

/**
 * The spoken label joins both words, as in "Checklist, Soon", because a label replaces the visible
 * texts for a screen reader.
 */
function TrayRow({ icon, label, onPress }: TrayRowProps) {
  const { strings } = useAppLanguage();
  return (
    <Pressable
      className={styles.trayRow}
      feedback="fill"
      label={onPress ? strings[label] : `${strings[label]}, ${strings.homeSoon}`}
      disabled={!onPress}
      onPress={onPress}
    >
      <Icon name={icon} size={20} />
      <Text className={styles.trayLabel}>{strings[label]}</Text>
      {!onPress && <Text variant="footnote">{strings.homeSoon}</Text>}
    </Pressable>
  );
}

/**
 * Leaving out a handler removes its row altogether; it does not turn it into a disabled one.
 */
interface EntryTrayProps {
  onWideSearch?: () => void;
  onTimeline?: () => void;
}

export function EntryTray({ onWideSearch, onTimeline }: EntryTrayProps) {
  return (
    <div className={styles.tray}>
      {onWideSearch && <TrayRow icon="search" label="homeWideSearch" onPress={onWideSearch} />}
      {onTimeline && <TrayRow icon="more" label="homeTimeline" onPress={onTimeline} />}
      <TrayRow icon="plus" label="homeQuickNote" />
      <TrayRow icon="check" label="homeChecklist" />
      <TrayRow icon="pin" label="homeReminder" />
      <TrayRow icon="plus" label="homeVoiceNote" />
    </div>
  );
}
