/*
 * Runs focus changes against a draft session whose send is still under way, to check that a
 * refused change is tried again once the send has ended, unless its wait was given up before.
 */
import { expect, test } from "vitest";
import { openDraftNotebook } from "@/testing/draftPage";
import { moveSessionFocus } from "./sessionFocus";

async function whileSending() {
  const notebook = await openDraftNotebook();
  const page = await notebook.openReadyPage();
  page.line.answerDelayMs = 100;
  page.session.setText("on its way");
  // Not awaited, so the test gets the page while the send still runs. The answer's delay of 100
  // ends well within the later wait of 1000.
  void page.session.send(page.sendMessage);
  return { ...notebook, ...page };
}

test("a focus asked for during a send opens when the send has ended, without the sent text", async () => {
  const { session, first, shown, wait } = await whileSending();
  moveSessionFocus(session, { kind: "reply", messageId: first });
  expect(shown().focusKind).toBeNull();
  await wait(1000);
  expect(shown()).toMatchObject({ focusKind: "reply", focusOriginMessageId: first, text: "" });

  session.exitFocus();
  expect(shown().focusKind).toBeNull();
});

test("a wait that was given up opens nothing", async () => {
  const { session, first, second, shown, wait } = await whileSending();
  const giveUp = moveSessionFocus(session, { kind: "reply", messageId: first });
  moveSessionFocus(session, { kind: "continue", messageId: second });
  giveUp();
  await wait(1000);
  expect(shown()).toMatchObject({ focusKind: "continue", continueFocusMessageId: second });
});
