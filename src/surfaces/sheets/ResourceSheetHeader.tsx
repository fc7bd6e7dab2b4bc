/*
 * Draws a sheet's heading and, when asked, a confirm button beside it. The heading takes its id
 * from the surrounding sheet, whose dialog is labelled by that id.
 */
import { useContext } from "react";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { Text } from "@/design/Text";
import styles from "./ResourceSheet.module.css";
import { SheetTitleIdContext } from "./SnapSheet";

export interface SheetConfirm {
  label: string;
  /**
   * A press does only this. To close the sheet as well, it must call the `close` that the sheet's
   * content receives.
   */
  onPress: () => void;
  /** A check mark when absent. */
  icon?: "rename";
  /**
   * Also disables the button, whatever `disabled` says.
   */
  busy?: boolean;
  disabled?: boolean;
  testID?: string;
}

/** A sheet's title row. The title stays centred on the sheet, with or without the confirm button. */
export function ResourceSheetHeader({ title, confirm }: { title: string; confirm?: SheetConfirm }) {
  // Undefined outside a sheet, which leaves the heading without an id.
  const id = useContext(SheetTitleIdContext);
  return (
    <div className={styles.header}>
      {confirm && <div aria-hidden className={styles.spacer} />}
      <Text
        as="h2"
        id={id}
        variant="headline"
        color="textPrimary"
        align="center"
        lines={1}
        cap={2}
        className={styles.title}
      >
        {title}
      </Text>
      {confirm && (
        <NativeGlassButton
          symbol={confirm.icon ?? "save"}
          appearance="filled"
          label={confirm.label}
          busy={confirm.busy}
          disabled={confirm.disabled || confirm.busy}
          testID={confirm.testID}
          onPress={confirm.onPress}
        />
      )}
    </div>
  );
}
