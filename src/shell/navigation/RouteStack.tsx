/*
 * Draws what the stage reports and tells it when the animations have ended. The router's state
 * passes through the stage, which holds a new screen back until its module is loaded. Each change
 * of the top screen closes the screen banners, and a stack at rest is signalled to them.
 */
import { useLayoutEffect, useRef, useState, useSyncExternalStore } from "react";
import { closeScreenBanners, screenAtRest } from "@/design/banner/banners";
import { beginInteraction } from "@/platform/idle";
import { useNavigation } from "./navigation";
import styles from "./RouteStack.module.css";
import { type ScreenPlace, StackScreen } from "./StackScreen";
import { createStage } from "./stage";

/** Settles at once when nothing moves, as under reduced motion. */
function screensAtRest(stack: HTMLElement): Promise<unknown> {
  const animations = [...stack.children].flatMap((screen) => screen.getAnimations());
  // A cancelled animation rejects `finished`, and that must not keep the transition from settling.
  return Promise.allSettled(animations.map((animation) => animation.finished));
}

/** Draws the router's screens over each other. A module that can't be loaded fails like a screen's render. */
export function RouteStack() {
  const { router, modules } = useNavigation();
  const [stage] = useState(() => createStage(router, modules));
  const { screens, entries, transition, loading, failure } = useSyncExternalStore(
    stage.subscribe,
    stage.getSnapshot,
  );
  const stack = useRef<HTMLDivElement>(null);

  useLayoutEffect(() => {
    if (!transition || !stack.current) return;
    const endInteraction = beginInteraction();
    // If another transition has begun meanwhile, the stage ignores this call.
    void screensAtRest(stack.current).then(() => stage.settle(transition));
    return endInteraction;
  }, [stage, transition]);

  useLayoutEffect(() => {
    let topKey = router.state.getSnapshot().top.key;
    // Listens to the router, not the stage, so banners close before a slow module arrives. New
    // state with the same top key leaves them.
    return router.state.subscribe(() => {
      const { key } = router.state.getSnapshot().top;
      if (key !== topKey) closeScreenBanners();
      topKey = key;
    });
  }, [router]);

  const shownKey = entries.at(-1)?.key;
  useLayoutEffect(() => {
    // There is no key until the first screen is shown.
    if (shownKey && !transition) screenAtRest.emit();
  }, [shownKey, transition]);

  if (failure) throw failure.error;

  // Going back from c to b makes b the top and c departing, until the transition settles.
  const placeOf = (key: string): ScreenPlace => {
    if (key === shownKey) return "top";
    return key === transition?.fromKey ? "departing" : "covered";
  };

  return (
    <div
      ref={stack}
      className={styles.stack}
      data-direction={transition?.direction}
      data-animation={transition?.animation}
      aria-busy={loading}
    >
      {screens.map(({ entry, module }) => (
        <StackScreen key={entry.key} entry={entry} Content={module.default} place={placeOf(entry.key)} />
      ))}
    </div>
  );
}
