import { showAlert } from "@/platform/alert";
import { appLanguage } from "@/strings/language";
import { permissionTexts } from "@/strings/web/permissions";

/** What "Open Settings" does: a page can't open the browser's settings, so it says where the permission is. */
export function showPermissionNote(subject: "camera" | "photos"): void {
  const { strings, tag } = appLanguage.getSnapshot();
  showAlert(strings[subject], permissionTexts(tag)[subject]);
}
