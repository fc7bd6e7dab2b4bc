/*
 * Runs the provider against real test databases and follows it through opening, failure, retry,
 * update and a broken screen. The opening function is a mock, so a test can choose which database
 * or error comes out. The notebook is shared module state, which is why it is reset before each
 * test; a test may open it directly and then render a provider that receives the same one.
 */
import type { ReactNode } from "react";
import { beforeEach, expect, it, vi } from "vitest";
import { page } from "vitest/browser";
import type { WritableStore } from "@/lib/store";
import { activateWaitingUpdate, askToKeepData, updateReady } from "@/platform/appUpdate";
import { reloadPage } from "@/platform/worker/owner";
import { DatabaseOpenError, openSqliteOrvellineDatabase } from "@/repositories/client";
import { openRemoteDatabase } from "@/testing/remoteDatabase";
import { renderThemed } from "@/testing/render";
import { DatabaseProvider, useDatabase } from "./DatabaseProvider";
import { openNotebook, resetNotebook } from "./openNotebook";
import { OpenRecovery } from "./recovery/OpenRecovery";
import { RecoveryBoundary } from "./recovery/RecoveryBoundary";

// With spy, the real functions keep working while their calls are recorded.
vi.mock("@/repositories/remote", { spy: true });
vi.mock("@/platform/worker/owner", { spy: true });
// Replaced outright, unlike the modules above. The store is a real one, so that a test can
// announce an update by setting it.
vi.mock("@/platform/appUpdate", async () => ({
  updateReady: (await import("@/lib/store")).createStore(false),
  fetchUpdate: vi.fn(),
  activateWaitingUpdate: vi.fn(),
  askToKeepData: vi.fn(),
}));
const open = vi.mocked(openSqliteOrvellineDatabase);

beforeEach(() => {
  // Without this, a notebook opened by an earlier test would be handed to the next one, and the
  // opening mock would not be called.
  resetNotebook();
  open.mockReset().mockImplementation(async () => (await openRemoteDatabase()).db);
});

/**
 * The id "staged" is a marker: the first test looks for it among the arguments of the orphan
 * collection.
 */
const assetKeeping = { deleteAssetBytes() {}, clearLeftovers() {}, assetIdsInUse: async () => ["staged"] };
const provided = (children: ReactNode) => (
  <DatabaseProvider
    loadAssetKeeping={async () => assetKeeping}
    renderError={(error, retry) => <OpenRecovery error={error} retry={retry} />}
  >
    {children}
  </DatabaseProvider>
);
const Version = () => <p>schema {useDatabase().schemaVersion}</p>;
const retry = page.getByRole("button", { name: "Try again" });

it("shares one open between providers, and collects orphans even after a failed purge", async () => {
  const { db } = await openRemoteDatabase();
  // The purge is made to fail so that the test shows the collection doesn't depend on it.
  vi.spyOn(db, "purgeExpiredConversations").mockRejectedValue(new Error("disk full"));
  const collect = vi.spyOn(db.assets, "collectOrphans");
  open.mockResolvedValue(db);
  await renderThemed(
    <>
      {provided(<Version />)}
      {provided(<Version />)}
    </>,
  );
  await expect.element(page.getByText(/^schema \d+$/).nth(1)).toBeVisible();
  expect(open).toHaveBeenCalledOnce();
  // Maintenance begins only after the provider's delay of 3000 ms and an idle moment, so the call
  // is polled for. Until then lastCall is undefined.
  await expect.poll(() => collect.mock.lastCall?.[1]).toEqual(["staged"]);
});

it("offers another try after a failed open, and recovers", async () => {
  // Only the first opening fails. The retry falls through to the working implementation from
  // beforeEach.
  open.mockRejectedValueOnce(new Error("no file"));
  await renderThemed(provided(<Version />));
  await expect.element(page.getByText("Orvelline couldn’t open your conversations.")).toBeVisible();
  await retry.click();
  await expect.element(page.getByText(/^schema \d+$/)).toBeVisible();
});

it("offers no retry for a file from a newer version, and moves to that version once it is there", async () => {
  // A real reload would end the page that runs the test.
  vi.mocked(reloadPage).mockImplementation(() => {});
  open.mockRejectedValue(new DatabaseOpenError("newer_schema", null));
  await renderThemed(provided(<Version />));
  await expect.element(page.getByText("Update Orvelline to open your notes.")).toBeVisible();
  expect(retry.query()).toBeNull();
  await expect.poll(() => activateWaitingUpdate).toHaveBeenCalled();
  // The bare mock answers undefined, so asking for the update has not yet led to a reload. Below
  // it answers true, and the store's change brings the second attempt.
  expect(reloadPage).not.toHaveBeenCalled();

  vi.mocked(activateWaitingUpdate).mockResolvedValue(true);
  (updateReady as WritableStore<boolean>).set(true);
  await expect.poll(() => reloadPage).toHaveBeenCalled();
});

it("asks the browser to keep the data once there is a message to keep, and at later starts", async () => {
  const { db } = await openNotebook();
  const { id: conversationId } = await db.conversations.createConversation({});
  // Opening the notebook and creating an empty conversation aren't enough; the first message is.
  expect(askToKeepData).not.toHaveBeenCalled();
  for (const text of ["one", "two"]) await db.sendMessage({ conversationId, text });
  expect(askToKeepData).toHaveBeenCalledOnce();

  // Dropping the notebook and reopening the same database imitates a later start. The message is
  // already there, so the count goes from 1 to 2 without another being sent.
  resetNotebook();
  open.mockResolvedValue(db);
  await openNotebook();
  await expect.poll(() => askToKeepData).toHaveBeenCalledTimes(2);
});

/**
 * Kept outside React, so the test can mend the screen without causing a render itself; the retry
 * must do that.
 */
const screen = { broken: true };
function Screen() {
  if (screen.broken) throw new TypeError("no rows");
  return <p>mended</p>;
}

it("saves the drafts when a screen fails, and builds the screen afresh on request", async () => {
  // Spied on before rendering, which works because the provider is given this same notebook.
  const flushAll = vi.spyOn((await openNotebook()).composerDrafts, "flushAll");
  // React logs errors that a boundary catches, and this one is expected.
  vi.spyOn(console, "error").mockImplementation(() => {});
  await renderThemed(
    provided(
      <RecoveryBoundary>
        <Screen />
      </RecoveryBoundary>,
    ),
  );
  await expect.element(page.getByTestId("recovery-detail")).toHaveTextContent("TypeError: no rows");
  expect(flushAll).toHaveBeenCalled();
  screen.broken = false;
  await retry.click();
  await expect.element(page.getByText("mended")).toBeVisible();
});
