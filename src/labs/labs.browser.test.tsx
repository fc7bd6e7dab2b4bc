/*
 * Drives four labs in a real browser through clicks, typing and touch drags. `show` mounts a lab
 * with the navigation context around it, and the tests then read the status text that the labs
 * print about themselves. `expect.element` retries until the text fits, so these checks also serve
 * as waits: a new gesture starts only after the previous one has been seen to settle.
 */
import type { ReactNode } from "react";
import { expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { createRouter } from "@/platform/routing/router";
import { draftJournal } from "@/platform/storage/draftJournal";
import { createNavigation, NavigationContext } from "@/shell/navigation/navigation";
import { touch } from "@/testing/finger";
import { renderThemed } from "@/testing/render";
import { ComposerNativeLab } from "./composer/ComposerNativeLab";
import { SpatialNavigatorLab } from "./spatial/SpatialNavigatorLab";
import { NativeSurfacesLab } from "./surfaces/NativeSurfacesLab";
import { ThoughtFocusComposerLab } from "./thoughtFocus/ThoughtFocusComposerLab";

const button = (name: string | RegExp) => page.getByRole("button", { name, exact: true });
const part = (testID: string) => page.getByTestId(testID);

function show(lab: ReactNode) {
  // A navigation with a single route that renders nothing, just enough for labs that ask for the
  // context.
  const navigation = createNavigation({ index: async () => ({ default: () => null }) }, createRouter);
  return renderThemed(<NavigationContext value={navigation}>{lab}</NavigationContext>);
}

test("the composer lab measures what is typed, and its last variant grows from 44 to 110", async () => {
  await show(<ComposerNativeLab />);
  const block = part("composer-lab-diagnostics");
  await button("V2").click();
  // Three characters including the line break, hence a length of 3 with one newline.
  await userEvent.type(page.getByRole("textbox"), "A{Enter}B");
  await expect.element(block).toHaveTextContent("[ComposerLab V2] textLength=3 newlineCount=1");

  await button("V11").click();
  // The length of 0 shows that the text typed into V2 doesn't carry over to this variant.
  await expect.element(block).toHaveTextContent(/textLength=0 .* layoutHeight=44 .* explicitHeight=44/);
  // Eight breaks make nine lines, far more than fit, so the height stops at 110. The two lines
  // filled in next bring it back down to 66, which is 22 above the empty 44.
  await page.getByRole("textbox").fill("line\n".repeat(8));
  await expect.element(block).toHaveTextContent(/layoutHeight=110 .* explicitHeight=110/);
  await page.getByRole("textbox").fill("one\ntwo");
  await expect.element(block).toHaveTextContent("explicitHeight=66");
});

test("the thought-focus lab lifts a message over the composer, and keeps the text out of the journal", async () => {
  const lab = await show(<ThoughtFocusComposerLab />);
  await part("thought-focus-message-lab-1").click();
  await part("thought-focus-reply").click();
  // Sent to whatever has the focus, so this passes only if pressing reply has put the focus into
  // the composer. The state then shows three characters and the caret at 3.
  await userEvent.keyboard("Yes");
  await expect.element(part("thought-focus-state")).toHaveTextContent("focused · reply · 3 · cursor · 3:3");
  const box = (testID: string) => part(testID).element().getBoundingClientRect();
  // The message ends 32 px above the composer; a precision of 0 digits allows less than half a
  // pixel of difference.
  expect(box("thought-focus-composer").top - box("thought-focus-context").bottom).toBeCloseTo(32, 0);

  await userEvent.keyboard("{Escape}");
  await expect.element(part("thought-focus-result")).toHaveTextContent("Cancelled · text preserved");
  await expect.element(part("thought-focus-state")).toHaveTextContent("dock · compose · 3");
  // Unmounted before the journal is read, so that a draft saved on leaving would be noticed as
  // well.
  await lab.unmount();
  expect(draftJournal.conversationIds()).not.toContain("thought-focus-composer-lab");
});

test("the spatial lab pages by drags, and a card keeps its text", async () => {
  await show(<SpatialNavigatorLab />);
  // Counts finished movements, so a drag that settles twice or not at all fails the test.
  const settled = (count: number) =>
    expect.element(part("spatial-lab-status")).toHaveTextContent(`· ${count} settles`);
  await part("spatial-draft-1").fill("Kept");
  // The drag down on the grip is the first settle, the sideways drag to Notes the second, and the
  // press on Ideas the third. The text typed at the start must survive all of them.
  touch(part("spatial-overview-grip").element()).move(0, 400).lift();
  await settled(1);
  touch(part("spatial-card-stage").element()).move(-300, 0).lift();
  await settled(2);
  await expect.element(button("Return to conversation Notes")).toHaveAttribute("aria-current", "true");
  await button("Return to conversation Ideas").click();
  await settled(3);
  await expect.element(page.getByRole("textbox", { name: "Synthetic draft Ideas" })).toHaveValue("Kept");
});

test("the surfaces lab opens its drawer from the edge, unless commits are refused", async () => {
  await show(<NativeSurfacesLab />);
  const drag = () => touch(part("native-lab-host").element()).move(300, 0).lift();
  const restsClosed = (times: number) =>
    expect.element(page.getByText(new RegExp(`Settles recebidos: .* closed ${times}`))).toBeInTheDocument();
  // Waits for the drawer's first report of resting closed, before any drag.
  await restsClosed(1);
  // The button's name shows the current value, so pressing "false" switches refusal on, and
  // pressing "true" later switches it off.
  await button("Recusar commit: false").click();
  drag();
  // The refused drag still counts as one commit, while `rejeitados` stays at 0. The drawer then
  // rests closed a second time, and the next drag waits for that.
  await expect.element(page.getByText(/commits: 1 .* rejeitados: 0/)).toBeInTheDocument();
  await expect.element(page.getByText("Native surfaces · native · closed")).toBeInTheDocument();
  await restsClosed(2);
  await button("Recusar commit: true").click();
  drag();
  await expect.element(page.getByText("Native surfaces · native · open")).toBeInTheDocument();
});
