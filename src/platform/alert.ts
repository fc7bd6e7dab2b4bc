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
  /** Nobody can answer it: it goes when the work that it names has ended. */
  holds: boolean;
}

const queue: Alert[] = [];
const shown = createStore<Alert | null>(null);
let lastId = 0;

/** The question to draw now. */
export const currentAlert: Store<Alert | null> = shown;

function enqueue(asked: Omit<Alert, "id">): Alert {
  const alert = { id: ++lastId, ...asked };
  queue.push(alert);
  shown.set(queue[0] ?? null);
  return alert;
}

function remove(alert: Alert): void {
  const place = queue.indexOf(alert);
  if (place >= 0) queue.splice(place, 1);
  shown.set(queue[0] ?? null);
}

/** Asks a modal question; it waits its turn behind those that are still unanswered. */
export function showAlert(title: string, message?: string, buttons: readonly AlertButton[] = []): void {
  enqueue({ title, message, buttons, holds: false });
}

/** Says what is being done, and lets nobody touch or type anything until the returned function is called. */
export function holdScreen(title: string): () => void {
  const alert = enqueue({ title, message: undefined, buttons: [], holds: true });
  return () => remove(alert);
}

/** Closes the alert, then runs the button in the same task. An alert is answered only once. */
export function answerAlert(alert: Alert, button?: AlertButton): void {
  if (queue[0] !== alert || alert.holds) return;
  remove(alert);
  button?.onPress?.();
}

/** What Back does to an alert: its cancel button when it has one, else it only closes. */
export function cancelAlert(alert: Alert): void {
  answerAlert(
    alert,
    alert.buttons.find((button) => button.style === "cancel"),
  );
}
