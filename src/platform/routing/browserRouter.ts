import { together } from "@/lib/listen";
import { currentAlert } from "../alert";
import { hasBackHandlers, offerBack, onUnconsumedBack } from "./back";
import { currentSlot, slotsOf, type Travel, trackHistory } from "./historyTrack";
import { addressOf, HOME, type RouteConfig, resolveRoute } from "./routePaths";
import { createRouter, type RouteEntry, type Router } from "./router";

/** The stack that a reload left in the history, matched anew because the app's routes may have changed since. */
function entriesBeforeReload(config: RouteConfig): RouteEntry[] | undefined {
  return currentSlot()?.entries.map((entry) => ({
    ...resolveRoute(config, addressOf(entry)),
    key: entry.key,
  }));
}

/**
 * The app's router, started from the address and joined to the history, the back button and Escape. The stack in
 * memory is the truth; the history holds an entry for each screen, and a guard on top while a back handler stands.
 */
export function openBrowserRouter(config: RouteConfig): { router: Router; stop(): void } {
  const router = createRouter(config, entriesBeforeReload(config) ?? location.pathname + location.search);
  const entries = () => router.state.getSnapshot().entries;

  function wentBack({ slot, steps, alreadyShown }: Travel): void {
    const isAsked = () => currentAlert.getSnapshot() !== null;
    if (steps < -1 && !isAsked()) {
      // Whoever jumps over several entries has chosen a screen, so no handler may prevent that. Only a question keeps
      // what it asks about, also from beneath other layers; on a busy page two presses of Back are such a jump too.
      if (offerBack(isAsked)) return;
      if (slot.entries.length < entries().length) {
        router.restore(entries().slice(0, slot.entries.length), alreadyShown);
      }
    } else if (!offerBack()) {
      if (router.canGoBack()) router.restore(entries().slice(0, -1), alreadyShown);
      else track.leave();
    }
  }

  /** Opens screens again that were closed on top of this stack. With any other stack, the history goes back instead. */
  function wentForward({ slot, alreadyShown }: Travel): void {
    const reopened = slot.entries.slice(entries().length);
    const continuesStack = entries().every((entry, index) => slot.entries[index]?.key === entry.key);
    if (continuesStack && reopened.length > 0 && reopened.every(({ name }) => config.names.includes(name))) {
      router.restore([...entries(), ...reopened], alreadyShown);
    }
  }

  const track = trackHistory({
    wanted: () => slotsOf(entries(), hasBackHandlers.getSnapshot()),
    addressOf: (slot) => addressOf(slot.entries.at(-1) ?? HOME, config.oneTimeParams),
    onTravel: (travel) => (travel.steps < 0 ? wentBack(travel) : wentForward(travel)),
  });

  const stop = together(
    router.state.subscribe(track.follow),
    hasBackHandlers.subscribe(track.follow),
    onUnconsumedBack(router.back),
    track.stop,
  );
  return { router, stop };
}
