/*
 * Drives the info pager in a real browser against a test database, with the media viewer and the
 * owner's callbacks replaced by spies. Each test begins with openTrip, fills the conversation
 * through send or db, and only then renders, unless a late arrival is the point. Several tests
 * swap a single database method, to count calls or to supply many rows cheaply.
 */
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { AssetKind } from "@/domain";
import { MediaViewerContext } from "@/media/viewer/contexts";
import type { DatabaseClient } from "@/repositories/client";
import { touch } from "@/testing/finger";
import { frames } from "@/testing/frames";
import { openRemoteDatabase } from "@/testing/remoteDatabase";
import { renderWithHosts } from "@/testing/render";
import { WithDatabase } from "@/testing/WithDatabase";
import { useConversationMarks } from "../../marks/useConversationMarks";
import { ConversationInfoPager, type ConversationInfoPagerProps } from "./ConversationInfoPager";

const part = (testID: string | RegExp) => page.getByTestId(testID);
const expectPage = (number: number) =>
  expect.element(part("reveal-page-dots")).toHaveAccessibleName(`Page ${number} / 4`);

/**
 * A component of its own, because the marks hook must run inside the database provider that
 * openTrip puts around it.
 */
function Pager(props: Omit<ConversationInfoPagerProps, "marks" | "onToggleMark">) {
  const marks = useConversationMarks(props.conversationId);
  return <ConversationInfoPager {...props} marks={marks} onToggleMark={marks.toggle} />;
}

async function openTrip() {
  const { db } = await openRemoteDatabase();
  const { id: conversationId } = await db.conversations.createConversation({ title: "Trip" });
  const viewer = { open: vi.fn(), registerHost() {}, handOverPip() {} };
  const owner = { onHeightChange: vi.fn(), onOpenMessage: vi.fn(), onRenamingChange: vi.fn() };
  // Takes the database as an argument so that a test can pass an altered copy. A showGallery of 0
  // opens on the first page; a 1 asks for the gallery.
  const pager = (database: DatabaseClient, showGallery = 0) => (
    <WithDatabase db={database}>
      <MediaViewerContext value={viewer}>
        <Pager
          {...{ conversationId, showGallery, ...owner }}
          presented
          avatar={{ value: null, onCustomize() {} }}
          background={{ active: false, uri: null, veil: 0, onChoosePhoto() {}, onRemove() {} }}
        />
      </MediaViewerContext>
    </WithDatabase>
  );
  // Registers one new asset for each kind before sending; random storage keys keep files of the
  // same kind apart.
  async function send(text: string, ...kinds: AssetKind[]) {
    const assetIds: string[] = [];
    for (const kind of kinds) {
      const input = {
        kind,
        displayName: kind,
        mimeType: "a/b",
        sizeBytes: 1,
        storageKey: crypto.randomUUID(),
      };
      assetIds.push((await db.assets.registerAsset(input)).id);
    }
    return db.sendMessage({ conversationId, text, assetIds });
  }
  return { db, conversationId, viewer, ...owner, pager, send };
}

test("the title is renamed in place: Enter keeps the text, Escape drops it, and blanks leave no title", async () => {
  const { db, conversationId, pager, onRenamingChange } = await openTrip();
  await renderWithHosts(pager(db));
  const title = part("conversation-info-title");
  // The rounds build on each other: Escape in the second must bring back the Lisbon stored by the
  // first, and blanks in the third store null, shown as Untitled.
  for (const [keys, shown, stored] of [
    ["Lisbon {Enter}", "Lisbon", "Lisbon"],
    ["Porto{Escape}", "Lisbon", "Lisbon"],
    ["  {Enter}", "Untitled", null],
  ] as const) {
    await title.click();
    await userEvent.keyboard(keys);
    await expect.element(title).toHaveTextContent(shown);
    await expect.element(title).toHaveFocus();
    expect((await db.conversations.getConversation(conversationId))?.title).toBe(stored);
  }
  // Each round reports one start and one end, whichever way the renaming finishes.
  expect(onRenamingChange.mock.calls.flat()).toEqual([true, false, true, false, true, false]);
});

test("tiles and arrow keys turn the pages, of which only the one shown can be reached", async () => {
  const { db, pager, send, onOpenMessage } = await openTrip();
  const message = await send("Passport");
  await db.marks.setMessageMark(message.id, "pin", true);
  await renderWithHosts(pager(db));
  await expect.element(part("conversation-info-subtitle")).toHaveTextContent(/^1 message · /);

  await part("info-pinned").click();
  await expectPage(3);
  // The search button stays in the document, but an inert ancestor keeps it out of reach while
  // page 3 is shown.
  expect(part("info-search").element().closest("[inert]")).not.toBeNull();
  await part(`panel-item-${message.id}`).click();
  expect(onOpenMessage.mock.calls).toEqual([[message.id]]);
  await part(`panel-unmark-${message.id}`).click();
  await expect.element(page.getByText("No pinned messages yet.")).toBeInViewport();

  // Two steps left lead from page 3 to page 1, where Tab must land on the avatar and not on
  // something in a hidden page.
  await userEvent.keyboard("{ArrowLeft}{ArrowLeft}{Tab}");
  await expectPage(1);
  await expect.element(part("info-avatar")).toHaveFocus();
});

test("a hit leads to its message, and a request for the gallery ends the search", async () => {
  const { db, pager, send, onOpenMessage, viewer } = await openTrip();
  // The sentence has no spaces, so the two-character query has to match in the middle of it.
  const wanted = await send("明日は東京へ行きます");
  await send("Packing", "image", "video", "gif");
  const { rerender } = await renderWithHosts(pager(db));
  // The GIF is counted as a photo, which makes two of them beside the one video.
  await expect.element(part("info-gallery")).toHaveTextContent("2 photos · 1 video");

  await part("info-search").click();
  await userEvent.keyboard("東京");
  await expect.element(page.getByText("1 result")).toBeVisible();
  await userEvent.keyboard("{ArrowDown}{Enter}");
  expect(onOpenMessage.mock.calls).toEqual([[wanted.id]]);

  // Raising showGallery from 0 to 1 on the mounted pager is the request; it must leave the search
  // for page 4.
  await rerender(pager(db, 1));
  await expectPage(4);
  await part("gallery-tab-videos").click();
  await page.getByRole("button", { name: "Video", exact: true }).click();
  expect(viewer.open.mock.calls[0]?.[0]).toMatchObject([{ kind: "video" }]);
});

test("a hit stays under the finger that presses it while another message is found", async () => {
  const { db, pager, send } = await openTrip();
  await send("Tea 1");
  // The spy calls the real search, so hits are genuine and finished searches can be counted.
  const searchConversation = vi.fn(db.search.searchConversation);
  await renderWithHosts(pager({ ...db, search: { ...db.search, searchConversation } }));
  await part("info-search").click();
  // A slow machine may search once for each letter.
  await userEvent.keyboard("t");
  const hits = part("reveal-search-hit");
  await expect.element(hits).toBeVisible();

  const finger = touch(hits.element());
  await send("Tea 2");
  // Waits until the search that follows the new message has settled. Without this, a single hit
  // below could just mean that the result was still on its way.
  await expect.poll(() => searchConversation.mock.settledResults.length).toBe(2);
  await frames(3);
  expect(hits.elements()).toHaveLength(1);
  // Only the lifted finger lets the second hit in.
  finger.lift();
  await expect.poll(() => hits.elements().length).toBe(2);
});

test("a press opens the file that it began on, although another came above it meanwhile", async () => {
  const { db, conversationId, pager, send, viewer } = await openTrip();
  await send("", "file");
  // Noted before the second file exists, so it surely names the one being pressed.
  const [pressed] = await db.assets.listConversationAssets(conversationId);
  await renderWithHosts(pager(db, 1));
  await part("gallery-tab-docs").click();
  const files = part(/^gallery-item-/);
  async function sendAnother() {
    await expect.element(files).toHaveAttribute("data-pressed");
    await send("", "file");
  }
  // The click holds for three seconds, and the other file is sent once the tile shows that it is
  // pressed, so the list changes in mid-press.
  await Promise.all([files.click({ delay: 3000 }), sendAnother()]);
  await expect.poll(() => files.elements().length).toBe(2);
  expect(viewer.open.mock.lastCall?.[1]).toBe(pressed?.asset.id);
});

test("the arrow keys go on from the hit that has the focus, also once it was scrolled out of sight", async () => {
  const { db, pager, send } = await openTrip();
  // Hits are listed newest first, so the top ones are Tea 49, 48 and 47. Two presses of the arrow
  // reach 48, and the one after scrolling must give 47.
  for (let i = 0; i < 50; i++) await send(`Tea ${i}`);
  await renderWithHosts(pager(db));
  await part("info-search").click();
  await userEvent.keyboard("tea");
  await expect.element(page.getByText("50 results")).toBeVisible();
  await userEvent.keyboard("{ArrowDown}{ArrowDown}");
  const list = page.getByText("50 results").element().parentElement;
  // Moves the focused hit far out of view without touching the keyboard focus.
  list?.scrollTo(0, list.scrollHeight);
  await expect.element(page.getByText("Tea 0", { exact: true })).toBeInViewport();
  await userEvent.keyboard("{ArrowDown}");
  await expect.element(part("reveal-search-hit").filter({ hasText: /^Tea 47/ })).toHaveFocus();
});

test("a file in two messages opens as that of the pressed tile, which leaves with its message and passes the focus on", async () => {
  const { db, conversationId, pager, send, viewer } = await openTrip();
  const first = await send("", "image");
  const [item] = await db.assets.listConversationAssets(conversationId);
  const file = item?.asset.id ?? "";
  // Sends the same asset again, so two tiles share a file id and only the message id tells them
  // apart.
  const again = await db.sendMessage({ conversationId, text: "", assetIds: [file] });
  await renderWithHosts(pager(db, 1));
  const tiles = part(/^gallery-item-/);
  // The newer message comes first in the gallery, hence this order. The loop ends with the focus
  // on the tile of the first message.
  for (const [place, message] of [again, first].entries()) {
    await tiles.nth(place).click();
    expect(viewer.open.mock.lastCall).toMatchObject([[{ id: file, messageId: message.id }], file]);
  }
  // Deletes the message whose tile has the focus; the tile that remains must take it over.
  await db.deleteMessage({ messageId: first.id });
  await expect.element(tiles).toHaveFocus();
  expect(tiles.all()).toHaveLength(1);
});

test("a gallery of 2,000 pictures mounts only those near the view, and leaves the focus where it was", async () => {
  const { db, conversationId, pager, send } = await openTrip();
  await send("", "image");
  const [item] = await db.assets.listConversationAssets(conversationId);
  if (!item) throw new Error("no attachment");
  // Copies one real row under the ids 0 to 1999, which also name the tiles, instead of sending
  // 2,000 messages.
  const many = Array.from({ length: 2000 }, (_, id) => ({
    ...item,
    asset: { ...item.asset, id: String(id) },
  }));
  await renderWithHosts(
    pager({ ...db, assets: { ...db.assets, listConversationAssets: async () => many } }, 1),
  );
  const first = part("gallery-item-0");
  await expect.element(first).toBeInViewport();
  expect(page.getByTestId(/^gallery-item-/).elements().length).toBeLessThan(40);
  (first.element() as HTMLElement).focus();
  await userEvent.keyboard("{End}");
  await expect.element(part("gallery-item-1999")).toBeInViewport();
  // The first tile is now far above the view but must stay mounted, as an element that is removed
  // loses the focus.
  await expect.element(first).toHaveFocus();
});
