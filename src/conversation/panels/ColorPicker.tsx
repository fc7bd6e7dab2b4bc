/*
 * Shows a fixed grid of colours in a modal layer and reports the one that is pressed. A press
 * calls `onPick` and then `onClose`, while the scrim and the layer's back action call `onClose`
 * alone, so leaving picks nothing. Arrow keys move the focus through the card's tab stops, taken
 * as one flat list in row order.
 */
import { useRef } from "react";
import { tabStops } from "@/design/layers/focus";
import { Layer } from "@/design/layers/Layer";
import { Scrim } from "@/design/layers/Scrim";
import { EnterView } from "@/design/motion/EnterView";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { useReduceMotion } from "@/design/useReduceMotion";
import type { CustomColor } from "@/domain";
import { focusedElement } from "@/platform/input/focus";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./colors.module.css";
import { PICKER_HUES, pickerGrid } from "./pickerColors";

/**
 * Built once as the module loads, since the grid depends on no props.
 */
const GRID = pickerGrid();
/**
 * Up and down jump a whole row in the flat list. That holds as long as a row has one cell for each
 * of `PICKER_HUES` and the card has no other tab stops.
 */
const ARROW_STEPS: Record<string, number | undefined> = {
  ArrowLeft: -1,
  ArrowRight: 1,
  ArrowUp: -PICKER_HUES.length,
  ArrowDown: PICKER_HUES.length,
};

interface ColorPickerProps {
  onPick(color: CustomColor): void;
  onClose(): void;
  testID: string;
}

/** The grid of custom colours, on a card in the middle of the screen. A pick closes it. */
export function ColorPicker({ onPick, onClose, testID }: ColorPickerProps) {
  const { strings } = useAppLanguage();
  const reduceMotion = useReduceMotion();
  const card = useRef<HTMLDivElement>(null);

  function moveFocus(event: KeyboardEvent) {
    const step = ARROW_STEPS[event.key];
    if (!step || !card.current) return;
    event.preventDefault();
    const cells = tabStops(card.current);
    const from = cells.indexOf(focusedElement() as HTMLElement);
    // When no cell has the focus, `from` is -1 and the first cell gets it. A step past the end
    // stops at the last cell. A step before the start gives a negative index, which finds no cell,
    // so the focus stays: with rows of 10, Up from index 3 gives -7.
    cells[from < 0 ? 0 : Math.min(from + step, cells.length - 1)]?.focus();
  }

  return (
    <Layer modal onBack={onClose} onKey={moveFocus} aria-label={strings.colorPickerTitle}>
      <EnterView variant="fade" reduceMotion={reduceMotion} className={styles.stage}>
        <Scrim dims label={strings.close} onPress={onClose} testID={`${testID}-scrim`} />
        <div ref={card} className={styles.card}>
          <Text as="h2" variant="headline" className={styles.heading}>
            {strings.colorPickerTitle}
          </Text>
          {GRID.map((row) => (
            <div key={row[0]} className={styles.gridRow}>
              {row.map((color) => (
                <Pressable
                  key={color}
                  label={color}
                  hitSlop={2}
                  className={styles.disc}
                  style={{ backgroundColor: color }}
                  onPress={() => {
                    onPick(color);
                    onClose();
                  }}
                  testID={`${testID}-${color.slice(1)}`}
                />
              ))}
            </div>
          ))}
        </div>
      </EnterView>
    </Layer>
  );
}
