import {
  type AriaAttributes,
  type ReactNode,
  type SyntheticEvent,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { createPortal } from "react-dom";
import { listen, together } from "@/lib/listen";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { awaitReading } from "@/platform/input/repeatedTaps";
import { isCompositionKey } from "@/platform/input/textEditing";
import { addBackHandler } from "@/platform/routing/back";
import { ThemeScope } from "../theme/ThemeScope";
import { trapTab } from "./focus";
import { keepTextFocus } from "./keepTextFocus";
import styles from "./Layer.module.css";
import { createLayer } from "./layerStack";

export interface LayerProps extends AriaAttributes {
  /** Makes all beneath inert and always takes the focus. Otherwise a touch leaves it in a text field, with its keyboard. */
  modal?: boolean;
  /** The layer is on its way out: still drawn, but touches, keys and Back go to what lies beneath. */
  leaving?: boolean;
  /** Consumes Back and Escape. Without it they go to whatever lies beneath. */
  onBack?: () => void;
  /** Gets every key first while this is the top layer, wherever the focus is. */
  onKey?: (event: KeyboardEvent) => void;
  /** An "alertdialog" asks something, and can't be answered by the second press of what opened it. */
  role?: "dialog" | "alertdialog";
  testID?: string;
  children: ReactNode;
}

/** React bubbles events out of a portal, to controls that the layer covers. */
const stayInside = (event: SyntheticEvent) => event.stopPropagation();

/** As the first child it runs before the effects of the content, which may measure or take the focus. */
function BeforeContent({ effect }: { effect: () => () => void }) {
  useLayoutEffect(effect, [effect]);
  return null;
}

/** Draws its children over the whole frame, above every layer mounted before it, and holds the Tab key inside. */
export function Layer({
  modal = false,
  leaving = false,
  onBack,
  onKey,
  role = "dialog",
  testID,
  children,
  ...aria
}: LayerProps) {
  const [layer] = useState(() => createLayer(styles.layer ?? ""));
  const root = useRef<HTMLDivElement>(null);

  const handleBack = useLatestCallback(() => {
    if (leaving) return false;
    onBack?.();
    return onBack !== undefined;
  });
  const handleKey = useLatestCallback((event: KeyboardEvent) => {
    if (!layer.isOnTop() || isCompositionKey(event)) return;
    onKey?.(event);
    if (event.key === "Tab" && !event.defaultPrevented) trapTab(layer.element, event);
  });
  const open = useLatestCallback(() => {
    if (role === "alertdialog") awaitReading();
    return together(
      layer.open(modal),
      addBackHandler(handleBack, "layer"),
      listen(layer.element.ownerDocument, "keydown", handleKey, { capture: true }),
    );
  });
  useLayoutEffect(() => {
    if (leaving) return layer.leave();
    if (root.current) layer.takeFocus(root.current, modal);
  }, [layer, modal, leaving]);

  return createPortal(
    <ThemeScope>
      <BeforeContent effect={open} />
      {/* biome-ignore lint/a11y: it is a dialog of either role, and its handlers only hold events back */}
      <div
        ref={root}
        className="fill"
        role={role}
        aria-modal
        tabIndex={-1}
        data-testid={testID}
        {...aria}
        onMouseDown={modal ? undefined : keepTextFocus}
        onPointerDown={stayInside}
        onClick={stayInside}
        onContextMenu={stayInside}
      >
        {children}
      </div>
    </ThemeScope>,
    layer.element,
  );
}
