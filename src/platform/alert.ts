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
  /** It goes when the work that it names has ended. Nobody can answer it, unless it has a button that ends the work. */
  holds: boolean;
}

export interface HeldScreen {
  /** Says how far the work has come. */
  say(title: string): void;
  end(): void;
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

/** Puts another in the alert's place, if it still stands in line. */
function replace({ id }: Alert, ...by: Alert[]): void {
  const place = queue.findIndex((alert) => alert.id === id);
  if (place >= 0) queue.splice(place, 1, ...by);
  shown.set(queue[0] ?? null);
}

/** Asks a modal question; it waits its turn behind those that are still unanswered. */
export function showAlert(title: string, message?: string, buttons: readonly AlertButton[] = []): void {
  enqueue({ title, message, buttons, holds: false });
}

/** Says what is being done, and lets nobody touch or type anything until that has ended, or `wayOut` was taken. */
export function holdScreen(title: string, wayOut?: AlertButton): HeldScreen {
  const alert = enqueue({ title, message: undefined, buttons: wayOut ? [wayOut] : [], holds: true });
  return {
    say: (newTitle) => replace(alert, { ...alert, title: newTitle }),
    end: () => replace(alert),
  };
}

/** Closes the alert, then runs the button in the same task. An alert is answered only once. */
export function answerAlert(alert: Alert, button?: AlertButton): void {
  if (queue[0]?.id !== alert.id) return;
  replace(alert);
  button?.onPress?.();
}

/** What Back does to an alert: its cancel button when it has one, else it only closes, unless it holds the screen. */
export function cancelAlert(alert: Alert): void {
  const cancel = alert.buttons.find((button) => button.style === "cancel");
  if (cancel || !alert.holds) answerAlert(alert, cancel);
}
