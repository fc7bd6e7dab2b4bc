import { createStore, type Store } from "@/lib/store";

export interface AlertButton {
  text: string;
  style?: "default" | "cancel" | "destructive";
  onPress?: () => void;
}

export interface Alert {
  /** Differs between alerts, also between equal ones. */
  id: number;
  title: string;
  message: string | undefined;
  /** Empty for a plain notice, which is drawn with one button that acknowledges it. */
  buttons: readonly AlertButton[];
}

const queue: Alert[] = [];
const shown = createStore<Alert | null>(null);
let lastId = 0;

/** The question to draw now. */
export const currentAlert: Store<Alert | null> = shown;

/** Asks a modal question; it waits its turn behind those that are still unanswered. */
export function showAlert(title: string, message?: string, buttons: readonly AlertButton[] = []): void {
  queue.push({ id: ++lastId, title, message, buttons });
  shown.set(queue[0] ?? null);
}

/** Closes the alert, then runs the button in the same task. An alert is answered only once. */
export function answerAlert(alert: Alert, button?: AlertButton): void {
  if (queue[0] !== alert) return;
  queue.shift();
  shown.set(queue[0] ?? null);
  button?.onPress?.();
}

/** What Back does to an alert: its cancel button when it has one, else it only closes. */
export function cancelAlert(alert: Alert): void {
  answerAlert(
    alert,
    alert.buttons.find((button) => button.style === "cancel"),
  );
}
