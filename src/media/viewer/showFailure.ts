import { showBanner } from "@/design/banner/banners";
import { showAlert } from "@/platform/alert";
import { mediaStageEnabled } from "../editing/stageSwitch";

const TOAST_MS = 4000;

/** An alert; in the viewer that goes with the media stage, a toast. */
export function showFailure(title: string, message?: string): void {
  if (mediaStageEnabled()) {
    showBanner({ topic: "viewer", text: message ? `${title}. ${message}` : title, lifetimeMs: TOAST_MS });
  } else showAlert(title, message);
}
