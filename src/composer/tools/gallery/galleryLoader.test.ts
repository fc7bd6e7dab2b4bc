/*
 * Tests the gallery loader against a real photo library reader and a real selection, with a
 * simulated device underneath and timers that move only when a test waits. `setUp` wires them as
 * one chain: the device's items become visible to the library when it lists them, the loader reads
 * them in pages, and each new listing prunes the selection. The tests then change the device, emit
 * changes or switch the app state, and compare the loader's snapshot with what the device holds.
 */
import { expect, it, vi } from "vitest";
import { createSignal } from "@/lib/listen";
import { createStore } from "@/lib/store";
import { createPhotoLibrary, type PhotoLibraryItem } from "@/media/library/libraryReader";
import type { AppState } from "@/platform/appState";
import { permissionAnswer } from "@/platform/capture/permission";
import { createHeldTimers } from "@/testing/heldTimers";
import { createGalleryLoader } from "./galleryLoader";
import { gallerySelection } from "./gallerySelection";

/**
 * Ids become strings, so `itemOf(2)` equals the item that `setUp` made from index 2.
 */
const itemOf = (id: unknown): PhotoLibraryItem => ({ id: String(id), filename: "a.jpg", mediaType: "image" });

function setUp(count: number, permission: PermissionState = "granted") {
  const device = { items: Array.from({ length: count }, (_, id) => itemOf(id)), requests: 0 };
  const changes = createSignal();
  let listed: PhotoLibraryItem[] = [];
  // Pages are cut from `listed`, not from `device.items`, so a change on the device stays unseen
  // until the next listing.
  const list = vi.fn(async () => {
    listed = device.items;
  });
  const page = vi.fn(async (offset: number, length: number) => listed.slice(offset, offset + length));
  const library = createPhotoLibrary({
    available: () => true,
    async permission(request) {
      // Counts only the calls that may prompt: `true` adds 1 and `false` adds 0.
      device.requests += Number(request);
      return permissionAnswer(permission);
    },
    subscribe: changes.subscribe,
    list,
    page,
    has: (item) => listed.some(({ id }) => id === item.id),
    file: vi.fn(),
    resolve: vi.fn(),
  });
  const { timers, wait } = createHeldTimers();
  const appState = createStore<AppState>("active");
  // Selections live in a map shared by the whole module, so the test's name as key keeps the cases
  // apart.
  const selection = gallerySelection(expect.getState().currentTestName ?? "");
  const loader = createGalleryLoader({
    library,
    appState,
    timers,
    onListed: () => selection.keepOnly(library.has),
  });
  return {
    device,
    changes,
    list,
    page,
    library,
    wait,
    appState,
    selection,
    loader,
    state: loader.state.getSnapshot,
  };
}

it("reads one page at a time until there is none left", async () => {
  const { loader, page, wait, state } = setUp(30);
  loader.activate();
  await wait();
  expect(state()).toMatchObject({ status: "ready", items: { length: 24 }, more: true });
  page.mockClear();
  // The second call finds `loadingMore` set and returns, and the later third one finds `more`
  // false. So one read brings the remaining 6 of 30 items.
  await Promise.all([loader.next(), loader.next()]);
  await loader.next();
  expect(state()).toMatchObject({ items: { length: 30 }, more: false, loadingMore: false });
  expect(page).toHaveBeenCalledOnce();
});

// The library holds 2100 items, but paging stops at 2000: offset 1992 yields the last 8. Offsets
// at the end, below zero or between two items yield an empty page.
it.each([
  [1992, 8],
  [2000, 0],
  [-1, 0],
  [2.5, 0],
])("offers at offset %d a last page of %i", async (offset, length) => {
  const { library } = setUp(2100);
  await library.list();
  expect(await library.page(offset)).toMatchObject({ assets: { length }, more: false });
});

it.each([
  ["prompt", "denied", 2],
  ["denied", "blocked", 0],
] as const)(
  "with the permission %s is %s, and asks only at first and on a retry",
  async (permission, status, asked) => {
    const { loader, device, wait, state } = setUp(3, permission);
    // The first activation is left at once but still uses up the one automatic request. The second
    // doesn't ask, so with "prompt" the total of 2 is this request and the retry's.
    loader.activate()();
    loader.activate();
    await wait();
    expect(state().status).toBe(status);
    await loader.retry();
    expect(device.requests).toBe(asked);
  },
);

it.each(["a burst of changes", "a return to the app"])(
  "after %s reads once, keeps what was scrolled in and drops what was deleted",
  async (cause) => {
    const { loader, device, changes, appState, selection, list, wait, state } = setUp(30);
    loader.activate();
    await wait();
    await loader.next();
    // With a limit of 2, items 28 and 2 are taken and 5 is refused. Item 28 is then deleted from
    // the device, which leaves only 2 selected.
    for (const id of [28, 2, 5]) selection.toggle(itemOf(id), 2);
    device.items = [itemOf("new"), ...device.items.filter(({ id }) => id !== "28")];
    // The two changes come 300 ms apart, less than the 350 ms settling time, so the second
    // restarts the timer and one refresh follows. In the other case "background" does nothing and
    // "active" refreshes.
    for (const step of ["background", "active"] as const) {
      if (cause.includes("burst")) changes.emit();
      else appState.set(step);
      await wait(300);
    }
    await wait(1000);
    expect(list).toHaveBeenCalledTimes(2);
    expect(state().items).toEqual(device.items);
    expect(selection.getSnapshot()).toEqual([itemOf(2)]);
  },
);

it("shows what was there last while the library is listed anew, and holds presses where that moves it", async () => {
  const { loader, device, library, list, wait, state } = setUp(60);
  await library.list();
  let listAnew = () => {};
  const listNow = list.getMockImplementation();
  // Holds the next listing open until `listAnew` is called, so the state in between can be
  // observed. The usual listing then runs and picks up the new item.
  list.mockImplementationOnce(async () => {
    await new Promise<void>((resolve) => {
      listAnew = resolve;
    });
    await listNow?.();
  });
  device.items = [itemOf("new"), ...device.items];
  loader.activate();
  await wait();
  // Scrolling on works during the listing, and the old list grows from 24 to 48 items. The fresh
  // reading must then cover 48 as well.
  await loader.next();
  expect(state()).toMatchObject({ status: "ready", listing: true, items: { length: 48 } });
  listAnew();
  await wait();
  // The new item at the front shifts the others by one place, which sets `moved` until 350 ms have
  // passed.
  expect(state()).toMatchObject({ listing: false, moved: true });
  expect(state().items).toEqual(device.items.slice(0, 48));
  await wait(350);
  expect(state().moved).toBe(false);
});

it("fails with a page that can't be read, and takes no answer once it is left", async () => {
  const { loader, page, wait, state } = setUp(30);
  const leave = loader.activate();
  await wait();
  page.mockRejectedValueOnce(new Error("gone"));
  await loader.next();
  expect(state().status).toBe("failed");
  // Not awaited, because leaving has to come before the answer. The retry has already reset the
  // state to "loading", and the canceled reading may no longer change it.
  void loader.retry();
  leave();
  await wait();
  expect(state().status).toBe("loading");
});
