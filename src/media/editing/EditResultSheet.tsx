import { leaveEdits } from "@/design/alerts/leaveEdits";
import { classes } from "@/design/css";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { ResourceSheet } from "@/surfaces/sheets/ResourceSheet";
import { ResourceSheetHeader } from "@/surfaces/sheets/ResourceSheetHeader";
import styles from "./EditResultSheet.module.css";

const SNAP_POINTS = ["40%"] as const;

interface EditResultSheetProps {
  kind: "image" | "video";
  /** Turning it false slides the sheet away. */
  open: boolean;
  /** Locks the sheet while the message is updated. */
  busy: boolean;
  onUpdate: () => void;
  onSendNew: () => void;
  /** The copy is given up. */
  onDiscard: () => void;
  /** The sheet has gone, after a choice or without one. */
  onDismiss: () => void;
}

/** Asks what becomes of the edited copy of a sent photo or video. */
export function EditResultSheet({
  kind,
  open,
  busy,
  onUpdate,
  onSendNew,
  onDiscard,
  onDismiss,
}: EditResultSheetProps) {
  const { strings } = useAppLanguage();
  const texts = kind === "video" ? "videoEditResult" : "editResult";

  function choice(name: "Update" | "SendNew", testID: string, onPress: () => void) {
    const [label, hint] = [strings[`${texts}${name}`], strings[`${texts}${name}Hint`]];
    const className = name === "Update" ? classes(styles.emphasised, "on-accent") : styles.choice;
    return (
      <Pressable {...{ className, testID, onPress }} disabled={busy}>
        <Text variant="headline" color="textPrimary">
          {label}
        </Text>
        <Text variant="footnote" color="textSecondary">
          {hint}
        </Text>
      </Pressable>
    );
  }

  return (
    <ResourceSheet
      open={open}
      snapPoints={SNAP_POINTS}
      showHandle={false}
      dismissible={!busy}
      onLeave={() => leaveEdits(true, onDiscard, strings.discardEditsBody)}
      onDismiss={onDismiss}
    >
      {() => (
        <div className={styles.sheet} data-testid="edit-result-sheet">
          <ResourceSheetHeader title={strings[`${texts}Title`]} />
          <div className={styles.choices}>
            {choice("Update", "edit-result-update", onUpdate)}
            {choice("SendNew", "edit-result-send-new", onSendNew)}
          </div>
        </div>
      )}
    </ResourceSheet>
  );
}
