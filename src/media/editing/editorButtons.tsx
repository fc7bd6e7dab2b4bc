/*
 * Supplies the cancel and done buttons and the row of pen colours for the editing screens. The
 * buttons fill in their own symbol and label and pass the remaining props through. The swatches
 * keep no state: the chosen colour comes in from the parent, and a press hands the new one back
 * through `onChoose`.
 */
import { NativeGlassButton, type NativeGlassButtonProps } from "@/design/controls/NativeGlassButton";
import { css } from "@/design/css";
import { Pressable } from "@/design/Pressable";
import { DRAWING_COLORS } from "@/design/theme/penColors";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./editor.module.css";

type ButtonProps = Omit<NativeGlassButtonProps, "label" | "symbol">;

export function CancelButton(props: ButtonProps) {
  return <NativeGlassButton symbol="close" label={useAppLanguage().strings.editorCancel} {...props} />;
}

export function DoneButton(props: ButtonProps) {
  const label = useAppLanguage().strings.editorDone;
  // The spread comes last, so a caller's own `disabled` replaces the one taken from `busy`.
  return (
    <NativeGlassButton symbol="save" appearance="filled" label={label} disabled={props.busy} {...props} />
  );
}

interface SwatchesProps {
  chosen: string;
  /** Each swatch adds its place to it. */
  testID: string;
  onChoose: (color: string) => void;
}

export function Swatches({ chosen, testID, onChoose }: SwatchesProps) {
  const { strings } = useAppLanguage();
  return (
    <div className={styles.swatches}>
      {DRAWING_COLORS.map((color, index) => (
        <Pressable
          key={color}
          label={`${strings.editorPen} ${index + 1}`}
          aria-pressed={color === chosen}
          className={styles.choice}
          testID={`${testID}-${index}`}
          onPress={() => onChoose(color)}
        >
          <span className={styles.swatch} style={css({ "--pen": color })} />
        </Pressable>
      ))}
    </div>
  );
}
