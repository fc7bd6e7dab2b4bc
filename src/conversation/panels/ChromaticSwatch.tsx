/*
 * Offers a custom colour as a cell painted like a hue wheel, which opens the picker when pressed.
 * The chosen colour belongs to the parent and comes back as `value`; only whether the picker is
 * open is kept here.
 */
import { useState } from "react";
import type { CustomColor } from "@/domain";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { ColorCell } from "./ColorCell";
import { ColorPicker } from "./ColorPicker";
import { hslToHex } from "./pickerColors";

const WEDGE_DEGREES = 30;
/**
 * Each wedge names its start and its end angle, so neighbours meet in a hard edge instead of
 * blending. Wedge 3 has hue 90 and runs from 90deg to 120deg.
 */
const WEDGES = Array.from({ length: 360 / WEDGE_DEGREES }, (_, wedge) => {
  const hue = wedge * WEDGE_DEGREES;
  return `${hslToHex(hue, 85, 55)} ${hue}deg ${hue + WEDGE_DEGREES}deg`;
});
const WHEEL = `conic-gradient(${WEDGES.join(", ")})`;

interface ChromaticSwatchProps {
  /** Shown in the wheel's centre while the swatch is selected. */
  value: CustomColor | null;
  selected: boolean;
  disabled?: boolean;
  onPick(color: CustomColor): void;
  testID: string;
}

/** A hue wheel in a row of colour cells, which opens a grid of colours. */
export function ChromaticSwatch({ value, selected, disabled = false, onPick, testID }: ChromaticSwatchProps) {
  const { strings } = useAppLanguage();
  const [open, setOpen] = useState(false);
  // The first background layer lies on top: the colour fills the centre and is gone by 48%, where
  // the wheel shows again.
  const paint =
    selected && value ? `radial-gradient(closest-side, ${value} 44%, transparent 48%), ${WHEEL}` : WHEEL;
  return (
    <>
      <ColorCell
        label={strings.colorCustom}
        paint={paint}
        selected={selected}
        disabled={disabled}
        onPress={() => setOpen(true)}
        testID={testID}
      />
      {open && <ColorPicker onPick={onPick} onClose={() => setOpen(false)} testID={testID} />}
    </>
  );
}
