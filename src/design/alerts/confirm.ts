import { showAlert } from "@/platform/alert";
import { currentAppLanguage } from "@/strings/language";

interface Question {
  title: string;
  message?: string;
  /** The words on the button that goes ahead. */
  action: string;
  destructive?: boolean;
}

/** Asks in an alert with "Cancel". `onConfirm` runs inside the press, which a promise couldn't. */
export function confirm({ title, message, action, destructive }: Question, onConfirm: () => void): void {
  showAlert(title, message, [
    { text: currentAppLanguage().strings.cancel, style: "cancel" },
    { text: action, style: destructive ? "destructive" : undefined, onPress: onConfirm },
  ]);
}
