/*
 * Runs the drawer's shell in a real browser, against a test database and blank routes, and drives
 * it by swipes, clicks and keys. openShell builds the whole tree and returns the handles that the
 * tests need: the database, the router and a way to lock the gesture. The tests cover when the
 * drawer may open, how Escape steps out of it, what an opening costs in queries and whether words
 * stay whole in large type.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { uuidIdGenerator } from "@/database";
import { openComposerDraftStore } from "@/drafts/openDraftStore";
import { createRouter } from "@/platform/routing/router";
import { NotebookContext } from "@/shell/DatabaseProvider";
import { createNavigation, NavigationContext } from "@/shell/navigation/navigation";
import { useProfileSidebarGestureLock } from "@/shell/profileSidebar";
import { setAppLanguage } from "@/strings/language";
import { openTestDatabase } from "@/testing/database";
import { touch } from "@/testing/finger";
import { frames } from "@/testing/frames";
import { renderWithHosts } from "@/testing/render";
import { ProfileSidebarButton } from "./ProfileSidebarButton";
import { ProfileSidebarShell } from "./ProfileSidebarShell";

// Replaces the stored preferences with a fake, so that the tests don't depend on what the browser
// has kept.
vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));

/**
 * A route module whose screen renders nothing; the tests need the path, not the page.
 */
const blank = async () => ({ default: () => null });
const byId = (id: string) => page.getByTestId(id);
/**
 * The pane is in the document while closed too, so its presence proves nothing; being inert is
 * what tells closed from open.
 */
const isOpen = () => !(byId("profile-drawer-pane").element() as HTMLElement).inert;
const swipe = () => touch(byId("spot").element()).move(-250, 0).lift();

/**
 * Stands in for a screen that can hold the gesture lock. The margin starts the spot 300 pixels in,
 * so a swipe of 250 to the left has room to end on the page.
 */
function Screen({ locked }: { locked: boolean }) {
  useProfileSidebarGestureLock(locked);
  return (
    <div data-testid="spot" style={{ marginLeft: 300 }}>
      <ProfileSidebarButton />
    </div>
  );
}

async function openShell() {
  const { db, clock } = await openTestDatabase({ ids: uuidIdGenerator });
  // Messages are then stamped with the present, and so fall within the last 12 months that the
  // home page counts.
  clock.set(Date.now());
  const navigation = createNavigation(
    { index: blank, search: blank, "conversation/[id]": blank },
    createRouter,
  );
  const notebook = { db, composerDrafts: await openComposerDraftStore(db, { onError() {} }) };
  const app = (locked: boolean) => (
    <NotebookContext value={notebook}>
      <NavigationContext value={navigation}>
        <ProfileSidebarShell>
          <Screen locked={locked} />
        </ProfileSidebarShell>
      </NavigationContext>
    </NotebookContext>
  );
  const { rerender } = await renderWithHosts(app(false));
  await frames(2);
  // Renders the same tree with the same navigation and notebook, so the shell keeps its state and
  // only the lock changes.
  return { db, router: navigation.router, lock: (locked: boolean) => rerender(app(locked)) };
}

test("a swipe opens it only on the home and without a lock; leaving the home closes it", async () => {
  const { router, lock } = await openShell();
  await lock(true);
  swipe();
  expect(isOpen()).toBe(false);
  await lock(false);
  swipe();
  expect(isOpen()).toBe(true);
  router.push("/search");
  await expect.poll(isOpen).toBe(false);
  // Tries both the swipe and the button away from the home. The check comes after going back, when
  // a wish to open that had been kept would show itself.
  swipe();
  await byId("open-profile-sidebar").click();
  router.back();
  await frames(2);
  expect(isOpen()).toBe(false);
});

test("Escape leaves the section, which drops what wasn't applied, and then the drawer; so does Close at once", async () => {
  await openShell();
  await byId("open-profile-sidebar").click();
  // The second round is the proof: the apply button has to be disabled again on entering, which it
  // wouldn't be if Lora had survived the first Escape.
  for (const _visit of [1, 2]) {
    await byId("profile-section-settings").click();
    await expect.element(byId("settings-apply")).toBeDisabled();
    await byId("font-option-lora").click();
    await expect.element(byId("settings-apply")).toBeEnabled();
    await userEvent.keyboard("{Escape}");
    await expect.element(byId("profile-section-settings")).toHaveFocus();
  }
  await userEvent.keyboard("{Escape}");
  await expect.element(byId("open-profile-sidebar")).toHaveFocus();
  await byId("open-profile-sidebar").click();
  await byId("profile-section-settings").click();
  // Called on the element itself, because the button is visually hidden and offers no place for a
  // pointer. It closes from within a section, without a stop at the first page.
  (page.getByRole("button", { name: "Close" }).element() as HTMLElement).click();
  await expect.element(byId("open-profile-sidebar")).toHaveFocus();
});

test("what is written while it is closed costs no query, and shows at the next opening", async () => {
  const { db, router } = await openShell();
  const { id } = await db.conversations.createConversation({ title: "Trip" });
  // Finds the chart by its accessible name, and so waits until the new count has been drawn.
  const total = (count: number) =>
    expect.element(page.getByRole("img", { name: `Last 12 months: ${count}` })).toBeVisible();
  await db.sendMessage({ conversationId: id, text: "First" });
  await byId("open-profile-sidebar").click();
  await total(1);
  await byId("profile-section-storage").click();
  await expect.element(page.getByText("No conversation has attachments yet.")).toBeVisible();
  // A measurement that is still under way would answer the next opening too.
  await expect.element(byId("storage-usage")).toBeVisible();
  await byId("profile-foreground-dismiss").click({ position: { x: 350, y: 300 } });

  // Set after the first opening, so the reads of that one don't count. The spy still calls the
  // real method.
  const reads = vi.spyOn(db.activity, "getFirstActivityAt");
  // 10 * 1024 ** 2 is 10,485,760 bytes, which the storage page is expected to show as 10.0 MB.
  const photo = await db.assets.registerAsset({
    kind: "image",
    mimeType: "image/png",
    displayName: "photo",
    sizeBytes: 10 * 1024 ** 2,
    storageKey: `m-${uuidIdGenerator.create()}`,
  });
  await db.sendMessage({ conversationId: id, text: "Second", assetIds: [photo.id] });
  await db.sendMessage({ conversationId: id, text: "Third" });
  await byId("open-profile-sidebar").click();
  await total(3);
  // Two messages were written while the drawer was closed, yet a single read is allowed. Waiting
  // for the total of 3 first makes sure that the refresh has happened before the calls are
  // counted.
  expect(reads).toHaveBeenCalledOnce();

  for (const control of ["profile-section-storage", "storage-usage-more", "storage-heaviest-more"])
    await byId(control).click();
  await expect.element(byId("storage-usage-photos")).toHaveAccessibleName("Photos and GIFs, 1, 10.0\u00a0MB");
  await page.getByRole("button", { name: "Trip, 1 item, 10.0 MB" }).click();
  // Checks both halves of opening a conversation from storage: the route has its id, and the
  // drawer is closed.
  expect([router.state.getSnapshot().top.params.id, isOpen()]).toEqual([id, false]);
});

/** The words that go on in a next line. */
function tornWords(id: string): string[] {
  // Goes through the text nodes one by one, so a word divided between two elements is measured in
  // pieces.
  const texts = document.createTreeWalker(byId(id).element(), NodeFilter.SHOW_TEXT);
  const range = document.createRange();
  const torn: string[] = [];
  for (let text = texts.nextNode(); text; text = texts.nextNode())
    for (const { 0: word, index } of (text.nodeValue ?? "").matchAll(/\S+/g)) {
      // The range spans exactly one word: in "Meus dados" the second goes from 5 to 10. A word on
      // one line yields one rectangle, and a broken word yields one for each line it touches.
      range.setStart(text, index);
      range.setEnd(text, index + word.length);
      if (range.getClientRects().length > 1) torn.push(word);
    }
  return torn;
}

test("in large type on a narrow phone the words of its rows stay whole", async () => {
  // Registered before the language changes, so that it is put back even when a check below fails.
  onTestFinished(() => setAppLanguage("system"));
  setAppLanguage("pt");
  await page.viewport(360, 844);
  await openShell();
  document.documentElement.style.setProperty("--font-scale", "1.5");
  await byId("open-profile-sidebar").click();
  // Waits for the Portuguese text, as the content is loaded lazily and measuring too early could
  // find no words and pass for nothing.
  await expect.element(page.getByText("Armazenamento")).toBeVisible();
  expect(tornWords("profile-destinations")).toEqual([]);
  await byId("profile-section-integrations").click();
  await expect.element(page.getByText("Compartilhar")).toBeVisible();
  expect(tornWords("integrations-group")).toEqual([]);
});
