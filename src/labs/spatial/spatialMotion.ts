/*
 * Coordinates the card row's animated values with the discrete state that React renders. A
 * transition or a drag takes a token from `requests`, and its later callbacks change the state
 * only while that token is current. `desired` records the target as soon as it is chosen, while a
 * drag's result reaches `state` when its animation finishes. Card offsets are split between
 * `position`, in pages, and `drag`, in pixels, and `restOn` folds them back into a whole page.
 */
import { createAnimatedValue, pageClock } from "@/design/animation/animatedValue";
import { clamp } from "@/lib/clamp";
import { createGeneration, type IsCurrent } from "@/lib/generation";
import { together } from "@/lib/listen";
import { createStore } from "@/lib/store";
import { appState } from "@/platform/appState";
import type { Pan, PanOptions } from "@/platform/input/gestures";
import { keyboard } from "@/platform/keyboard/keyboard";
import { frameSize, reduceMotion } from "@/platform/window";
import { EXAMPLES, overviewStep, spatialOverviewTarget, spatialPageTarget } from "./spatialModel";

const SPRING = { damping: 26, stiffness: 260, mass: 1, overshootClamping: true };

export type SpatialMotion = ReturnType<typeof createSpatialMotion>;

/** Moves the lab's cards. A drag changes the state only as it settles, and not after a newer request. */
export function createSpatialMotion(clock = pageClock) {
  // The first of `recents` is the selected card, in step with the initial `position` and
  // `desired.page`; all of them must change together.
  const state = createStore({ overview: false, selected: 1, recents: [1, 0, 2], settles: 0 });
  /** 0 on a conversation's screen, 1 in the overview. */
  const progress = createAnimatedValue(0, clock);
  /** The card at the centre, and the pixels by which all are dragged off it. */
  const position = createAnimatedValue(1, clock);
  const drag = createAnimatedValue(0, clock);
  const requests = createGeneration();
  /** Where a cancelled drag returns to. */
  const desired = { overview: false, page: 1 };

  // Reduced motion shortens the duration to 0 instead of skipping the animation, so both cases
  // take the same completion path.
  const lasting = (ms: number) => ({ duration: reduceMotion.getSnapshot() ? 0 : ms });
  const step = () => overviewStep(frameSize.getSnapshot().width);

  // Entering the overview leaves `recents` alone. Showing a conversation moves it to the front
  // without a duplicate: selecting 2 turns [1, 0, 2] into [2, 1, 0].
  function show(overview: boolean, selected: number, settled: boolean) {
    const { recents, settles } = state.getSnapshot();
    state.set({
      overview,
      selected,
      recents: overview ? recents : [selected, ...recents.filter((index) => index !== selected)],
      settles: settles + Number(settled),
    });
  }

  // `desired` changes at once, so a drag cancelled during this animation heads for the new mode.
  // An interrupted or superseded animation does not write the state.
  function moveToMode(overview: boolean, page: number, ms: number, isCurrent: IsCurrent) {
    desired.overview = overview;
    progress.timing(
      Number(overview),
      lasting(ms),
      (finished) => finished && isCurrent() && show(overview, page, true),
    );
  }

  function restOn(page: number) {
    position.set(page);
    drag.set(0);
  }

  // Requests are cancelled before the values are set, so a completion from an earlier motion fails
  // its check and cannot overwrite the state restored here.
  function snapToState() {
    const { overview, selected } = state.getSnapshot();
    requests.cancel();
    progress.set(Number(overview));
    restOn(selected);
    Object.assign(desired, { overview, page: selected });
  }

  /** The handlers of a drag, which act only while nothing newer has begun. */
  function whileCurrent(
    start: () => void,
    steps: Record<"onMove" | "onEnd" | "onCancel", (pan: Pan) => void>,
  ) {
    // Until `onStart` takes a token, the other handlers do nothing.
    let isCurrent: IsCurrent = () => false;
    return {
      onStart() {
        // Taking a token also outdates a transition under way, whose completion then leaves the
        // state to this drag.
        isCurrent = requests.next();
        start();
      },
      onMove: (pan: Pan) => isCurrent() && steps.onMove(pan),
      onEnd: (pan: Pan) => isCurrent() && steps.onEnd(pan),
      onCancel: (pan: Pan) => isCurrent() && steps.onCancel(pan),
    };
  }

  function gripPan(stageHeight: () => number): PanOptions {
    let from = 0;
    // Stopping first and then reading lets a grab in mid-animation continue from where the cards
    // are.
    const start = () => {
      progress.stop();
      from = progress.get();
    };
    return {
      ...{ axis: "y", startDistance: 10, failDistance: 16 },
      ...whileCurrent(start, {
        // A stage 600px high needs 240px for the full way, so 120px down from 0 gives 0.5. The
        // floor of 120 avoids dividing by 0 when the height is 0.
        onMove: ({ dy }) => progress.set(clamp(from + dy / Math.max(120, 0.4 * stageHeight()), 0, 1)),
        onEnd({ velocityY }) {
          const overview = spatialOverviewTarget(progress.get(), velocityY);
          // Not the position: the cards may still be sliding, and will end on this page.
          moveToMode(overview, desired.page, 260, requests.current());
        },
        onCancel: () => progress.timing(Number(desired.overview), lasting(220)),
      }),
    };
  }

  function stagePan(): PanOptions {
    // Gives the drag that would centre a page. From position 1 with step 320, page 2 needs -320
    // and page 0 needs 320, which is why the last page supplies the lower bound of the clamp.
    const dragTo = (page: number) => (position.get() - page) * step();
    // A new drag first folds any leftover offset into the position. Position 1 with drag -80 and
    // step 320 becomes 1.25 with drag 0, and the cards do not jump.
    return {
      ...{ axis: "x", startDistance: 12, failDistance: 16 },
      ...whileCurrent(() => restOn(position.get() - drag.get() / step()), {
        onMove: ({ dx }) => drag.set(clamp(dx, dragTo(EXAMPLES.length - 1), dragTo(0))),
        onEnd({ velocityX }) {
          const page = spatialPageTarget(position.get(), drag.get(), velocityX, step(), EXAMPLES.length);
          const isCurrent = requests.current();
          desired.page = page;
          // The animation ends at position 1 and drag -320, for example; `restOn` rewrites that as
          // position 2 and drag 0, the same place on the screen.
          drag.timing(dragTo(page), lasting(240), (finished) => {
            if (!finished) return;
            restOn(page);
            if (isCurrent()) show(true, page, true);
          });
        },
        onCancel: () =>
          drag.spring(dragTo(desired.page), SPRING, (finished) => finished && restOn(desired.page)),
      }),
    };
  }

  return {
    state,
    progress,
    position,
    drag,
    gripPan,
    stagePan,
    // The state changes before the animation, so input moves to the new mode immediately. That
    // first `show` is not counted; `moveToMode` shows the same values again at the end and adds
    // one to `settles`.
    transitionTo(overview: boolean, page = state.getSnapshot().selected) {
      keyboard.dismiss();
      const isCurrent = requests.next();
      desired.page = page;
      show(overview, page, false);
      drag.set(0);
      position.timing(page, lasting(220));
      moveToMode(overview, page, 280, isCurrent);
    },
    /** Follows the app's state until the returned function is called, which also ends every motion. */
    connect: () =>
      together(
        appState.subscribe(() => appState.getSnapshot() !== "active" && snapToState()),
        snapToState,
      ),
  };
}
