import { type Banner, showBanner } from "@/design/banner/banners";
import { diagnostics } from "@/diagnostics/diagnostics";

const OFFER_MS = 6000;
const RESULT_MS = 2500;

interface UndoOffer {
  topic: string;
  text: string;
  /** Beside the offer, in place of the arrow of an undo. */
  icon?: Banner["icon"];
  /** The name and the hint of the button. */
  label: string;
  hint: string;
  /** What the banner says while the undo runs, after it, and when it has failed. */
  undoing: string;
  undone: string;
  failed: string;
  /** The diagnostic event of a failure. */
  failureCode: string;
  undo(): Promise<unknown>;
}

/** Confirms an operation, offers to undo it once, and reports in the same banner how that went. */
export function offerUndo({ topic, text, icon, label, hint, ...offer }: UndoOffer): void {
  let pressed = false;
  async function onPress(): Promise<void> {
    if (pressed) return;
    pressed = true;
    banner.update({ text, busyLabel: offer.undoing, lifetimeMs: RESULT_MS });
    try {
      await offer.undo();
      banner.update({ text: offer.undone, lifetimeMs: RESULT_MS });
    } catch (error) {
      diagnostics.report(offer.failureCode, error);
      banner.update({ text: offer.failed, lifetimeMs: RESULT_MS });
    }
  }
  const banner = showBanner({ topic, text, icon, lifetimeMs: OFFER_MS, undo: { label, hint, onPress } });
}
