/*
 * Draws one menu session in a layer: a shade, a clear scrim that closes the menu, and the card of
 * rows. The card's measured height goes into `placeMenu`, with the anchor, the viewport, the
 * keyboard and the font scale, and the resulting place comes back as the card's style. Which lists
 * are unfolded is kept here and is forgotten with the menu. A chosen row reports to the session
 * and then dismisses; Back, Escape and the scrim only dismiss.
 */
import { useLayoutEffect, useRef, useState } from "react";
import { useStore } from "@/lib/useStore";
import { fontScale } from "@/platform/window";
import { useWebStrings } from "@/strings/useAppLanguage";
import { animateElement } from "../animation/animateElement";
import { Layer } from "../layers/Layer";
import { Scrim } from "../layers/Scrim";
import { useViewport } from "../layers/viewport";
import { useSheetKeyboardHeight } from "../panes/useKeyboardHeight";
import { durations, easeOut } from "../timing";
import { useLaidOutHeight } from "../useLaidOutHeight";
import { useReduceMotion } from "../useReduceMotion";
import { MenuRows } from "./MenuRows";
import styles from "./MenuSurface.module.css";
import { moveBetweenRows } from "./menuKeys";
import { placeMenu, spotlightHole } from "./menuPlacement";
import type { ContextMenuSession } from "./menuSession";

/** The same in every language. */
const DISMISS_LABEL = "Close menu";

const ENTRY = { duration: durations.standard, easing: easeOut };
/**
 * Without an end frame the fade runs to the opacity that the element's own styles give it.
 */
const SHADE_ENTRY = [{ opacity: 0, offset: 0 }];
/**
 * The middle frame names no transform, so the card is opaque at 0.9 of the progress while its
 * scale runs on evenly to the end.
 */
const CARD_ENTRY = [
  { opacity: 0, transform: "scale(0.8)" },
  { opacity: 1, offset: 0.9 },
  { opacity: 1, transform: "none" },
];

interface MenuSurfaceProps {
  session: ContextMenuSession;
  dismiss: () => void;
}

/** The card of rows beside its anchor, over a scrim or a spotlight. */
export function MenuSurface({ session, dismiss }: MenuSurfaceProps) {
  const { anchor, spotlight } = session;
  const card = useRef<HTMLDivElement>(null);
  const shade = useRef<HTMLDivElement>(null);
  const [openIds, setOpenIds] = useState<ReadonlySet<string>>(new Set());
  // The open ids go along because unfolding a list changes the card's height, on which its place
  // depends.
  const height = useLaidOutHeight(card, openIds);
  const keyboardHeight = useSheetKeyboardHeight();
  // A keyboard that goes away mustn't move the rows from under the finger.
  const [keyboardAtOpening] = useState(keyboardHeight);
  // Opened over a keyboard of 300, the menu keeps 300 covered after the keyboard has gone. Opened
  // without one, it goes from 0 to 300 and back as a keyboard comes and goes.
  const covered = Math.max(keyboardAtOpening, keyboardHeight);
  const place = placeMenu(anchor, height, useViewport(), covered, useStore(fontScale));
  const { moreActions } = useWebStrings();

  const moves = !useReduceMotion();
  // A layout effect runs before the browser paints, so the card isn't seen at full size ahead of
  // its entry.
  useLayoutEffect(() => {
    if (moves && card.current) return animateElement(card.current, CARD_ENTRY, ENTRY);
  }, [moves]);
  useLayoutEffect(() => {
    if (moves && shade.current) return animateElement(shade.current, SHADE_ENTRY, ENTRY);
  }, [moves]);

  // Dismissing ends the session, so the other order would report the close before the choice. If
  // `select` opens another menu, that one stays: the slot ignores the dismissal of a session that
  // is no longer current.
  const choose = (id: string) => {
    session.select(id);
    dismiss();
  };
  const toggle = (id: string) => {
    const next = new Set(openIds);
    // `delete` returns false for an id that wasn't there, which is then added. The copy is needed
    // because React skips an update to the same object.
    if (!next.delete(id)) next.add(id);
    setOpenIds(next);
  };

  // Not modal, so that a touch can leave the focus in a text field with its keyboard up. `onKey`
  // still gets the keys then, because the layer listens on the document.
  return (
    <Layer
      testID="context-menu"
      aria-label={moreActions}
      onBack={dismiss}
      onKey={(event) => card.current && moveBetweenRows(card.current, event)}
    >
      <div
        ref={shade}
        className={spotlight ? styles.spotlight : styles.shade}
        style={spotlight && spotlightHole(anchor, spotlight)}
        data-testid={spotlight && "context-menu-spotlight"}
      />
      <Scrim label={DISMISS_LABEL} onPress={dismiss} testID="context-menu-scrim" />
      <div
        ref={card}
        role="menu"
        className={styles.card}
        style={{
          left: place.left,
          top: place.top,
          width: place.width,
          transformOrigin: `${place.origin.x}px ${place.origin.y}px`,
        }}
        onContextMenu={(event) => event.preventDefault()}
      >
        <div className={styles.list} style={{ maxHeight: place.maxListHeight }}>
          <MenuRows
            actions={session.actions}
            depth={0}
            openIds={openIds}
            onChoose={choose}
            onToggle={toggle}
          />
        </div>
      </div>
    </Layer>
  );
}
