/*
 * Draws the heading and the trace lines through a portal into an element of its own in the
 * browser's top layer. The element is made at the first render and kept in state, so the portal's
 * target stays the same while lines come in.
 */
import { useLayoutEffect, useState } from "react";
import { createPortal } from "react-dom";
import { Text } from "@/design/Text";
import { createTopLayerElement, showInTopLayer } from "@/platform/topLayer";
import styles from "./TouchTraceOverlay.module.css";

// The text is for developers and stays English.
const HEADING = "touch trace · long-press the build stamp to stop";

const LINE_STYLE = { fontFamily: "var(--font-monospace)" };

function createElement(): HTMLElement {
  return Object.assign(createTopLayerElement(), { className: styles.layer });
}

/**
 * `lines` has to be a new array for every change, because the layout effect compares it by
 * identity.
 */
export function TouchTraceOverlay({ lines }: { lines: readonly string[] }) {
  const [element] = useState(createElement);
  // Shown anew with every line, which brings it above whatever has opened since.
  useLayoutEffect(() => showInTopLayer(element), [element, lines]);
  return createPortal(
    <div className={styles.panel} data-testid="touch-trace-overlay">
      {[HEADING, ...lines].map((line) => (
        <Text
          key={line}
          as="p"
          variant="caption"
          color={line.includes("CANCEL") ? "danger" : "background"}
          style={LINE_STYLE}
        >
          {line}
        </Text>
      ))}
    </div>,
    element,
  );
}
