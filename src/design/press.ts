// `Pressable` draws these three looks without a redraw through its `feedback` property. The functions
// are for controls that compute their look from the pressed flag.

export const PRESSED_OPACITY = 0.78;
export const PRESS_SCALE = 0.97;

/** One pressed opacity serves all controls. */
export function pressedOpacity(pressed: boolean): number {
  return pressed ? PRESSED_OPACITY : 1;
}

export function pressedMorph(pressed: boolean) {
  return { opacity: pressedOpacity(pressed), transform: [{ scale: pressed ? PRESS_SCALE : 1 }] };
}

export function pressedFill(pressed: boolean, restingColor: string, pressedColor: string): string {
  return pressed ? pressedColor : restingColor;
}
