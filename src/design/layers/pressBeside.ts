import { listen, together } from "@/lib/listen";
import { frameElement } from "@/platform/window";
import { topElement } from "./layerStack";

/** For the control that closes what is open when somebody presses beside it. It then also answers beside the frame. */
export const CLOSES_FROM_BESIDE = { "data-closes-from-beside": true };

/** The one that lies on top. What asks a question that must be answered has none, and hides those beneath it. */
function closingControl(): HTMLElement | undefined {
  const controls = topElement()?.querySelectorAll<HTMLElement>("[data-closes-from-beside]") ?? [];
  // Covered screens are hidden. Asking for `inert` wouldn't do: so is a card that was moved aside, with its control.
  return [...controls].findLast((control) => control.checkVisibility?.({ visibilityProperty: true }) ?? true);
}

/**
 * In a wide window, lets a click beside the app's column do what one beside the card does that is open. Returns a
 * function that ends it.
 */
export function closeFromBesideFrame(): () => void {
  const page = frameElement()?.ownerDocument;
  if (!page) return () => {};
  const isBeside = ({ target }: Event) => target === page.body || target === page.documentElement;
  let pressedBeside = false;
  return together(
    listen<MouseEvent>(page, "mousedown", (event) => {
      const isSecondOfTwo = event.detail > 1;
      pressedBeside = isBeside(event) && !isSecondOfTwo;
      const hasLayer = topElement() !== frameElement();
      // Else the focus would be lost before the card that closes can give it back, or right after that.
      if (isBeside(event) && (isSecondOfTwo || hasLayer || closingControl())) event.preventDefault();
    }),
    // A drag between the column and its sides is reported here too, whichever way it goes.
    listen<MouseEvent>(page, "mouseup", (event) => {
      pressedBeside &&= isBeside(event);
    }),
    // A right click is no "click". The browser's own menu opens all the same. The menu key presses nothing.
    listen<MouseEvent>(page, ["click", "contextmenu"], (event) => {
      if (!pressedBeside || !isBeside(event)) return;
      pressedBeside = false;
      closingControl()?.click();
    }),
  );
}
