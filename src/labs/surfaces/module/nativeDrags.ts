import { isTextField } from "@/platform/input/focus";
import { safeAreaInsets } from "@/platform/window";
import {
  attachDrag,
  type GestureHost,
  isOnCard,
  placeOf,
  REVEAL_DRAG,
  SIDE_DRAG,
} from "@/surfaces/host/fallbackGestures";
import { DRAWER_TRAVEL, drawerDirection, revealSign } from "@/surfaces/host/layerLook";

const REGION = 44;
/** The outermost strip is the browser's way back, so the edge's region reaches past it. */
const EDGE_REACH = 32 + REGION;
/** The share of the height over which a grip closes its layer. */
const GRIP_TRAVEL = 0.4;

const isClosed = ({ motion }: GestureHost) => motion.progress.get() === 0;

const isNearTop = (y: number) => y <= safeAreaInsets.getSnapshot().top + REGION;

/** The lab's drawer opens from the left edge, the profile's from anywhere; both close from anywhere. */
function attachDrawerDrag(host: GestureHost): () => void {
  const direction = drawerDirection(host.shape().surface);
  return attachDrag(host, {
    ...SIDE_DRAG,
    accepts: (down) =>
      !isTextField(down.target as HTMLElement) &&
      (direction < 0 || !isClosed(host) || placeOf(down, host.element).x <= EDGE_REACH),
    judge: ({ dx }, verdict) =>
      verdict === "start" && isClosed(host) && direction * dx < 0 ? "fail" : verdict,
    onMove: ({ dx }) => host.motion.moveDrag((direction * dx) / (DRAWER_TRAVEL * host.size().width)),
    onEnd: ({ velocityX }) => host.motion.endDrag(velocityX, direction),
  });
}

/** Opens from the band along the edge that it uncovers, and closes from the card. */
function attachBandDrag(host: GestureHost): () => void {
  const sign = () => revealSign(host.shape().revealDirection);
  return attachDrag(host, {
    ...REVEAL_DRAG,
    accepts(down) {
      if (!isClosed(host)) return isOnCard(host, down);
      const { y } = placeOf(down, host.element);
      return sign() > 0
        ? isNearTop(y)
        : y >= host.size().height - safeAreaInsets.getSnapshot().bottom - REGION;
    },
    onMove: ({ dy }) =>
      host.motion.moveDrag((sign() * dy) / (host.size().height * host.shape().revealFraction)),
    onEnd: ({ velocityY }) => host.motion.endDrag(velocityY, sign()),
  });
}

/** Closes a layer that lies above the screen, from its top. */
function attachGripDrag(host: GestureHost): () => void {
  return attachDrag(host, {
    ...REVEAL_DRAG,
    direction: 1,
    accepts: (down) => !isClosed(host) && isNearTop(placeOf(down, host.element).y),
    onMove: ({ dy }) => host.motion.moveDrag(-dy / (host.size().height * GRIP_TRAVEL)),
    onEnd: ({ velocityY }) => host.motion.endDrag(velocityY, -1),
  });
}

export function attachNativeDrag(host: GestureHost): () => void {
  const { surface } = host.shape();
  if (surface === "lab-sidebar" || surface === "profile-sidebar") return attachDrawerDrag(host);
  return surface === "context-reveal" ? attachBandDrag(host) : attachGripDrag(host);
}
