/*
 * Drives the alert queue through its public functions. The queue lives in the module, so the test
 * answers everything it has asked.
 */
import { expect, test, vi } from "vitest";
import { answerAlert, cancelAlert, currentAlert, showAlert } from "./alert";

function shown() {
  const alert = currentAlert.getSnapshot();
  if (!alert) throw new Error("no alert is shown");
  return alert;
}

test("one alert follows another, and each is answered once", () => {
  const onCancel = vi.fn();
  const askAgain = vi.fn(() =>
    showAlert("Sure?", undefined, [{ text: "No", style: "cancel", onPress: onCancel }]),
  );
  showAlert("Delete?", undefined, [{ text: "Delete", onPress: askAgain }]);
  const first = shown();
  answerAlert(first, first.buttons[0]);
  // The first alert has left the queue, so its id no longer matches the head and the button
  // doesn't run again.
  answerAlert(first, first.buttons[0]);
  expect(askAgain).toHaveBeenCalledOnce();
  cancelAlert(shown());
  expect(onCancel).toHaveBeenCalledOnce();
  expect(currentAlert.getSnapshot()).toBeNull();
});
