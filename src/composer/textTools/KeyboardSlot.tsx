import { classes } from "@/design/css";
import { useBackHandler } from "@/design/useBackHandler";
import { KeyboardSpacer, type KeyboardSpacerProps } from "@/surfaces/keyboard/KeyboardSpacer";
import { shownBandHeight } from "./band";
import { FormatPanel } from "./FormatPanel";
import styles from "./KeyboardSlot.module.css";
import { TextToolsPill } from "./TextToolsPill";
import type { TextToolsStore } from "./textToolsStore";
import { useTextTools } from "./useTextTools";

interface KeyboardSlotProps extends Pick<KeyboardSpacerProps, "hold" | "tuck" | "smooth"> {
  /** Without one, the slot is the bare keyboard spacer. */
  store?: TextToolsStore;
}

/** The panel takes the keyboard's height, but a desktop never shows a keyboard. */
const LEAST_PANEL_HEIGHT = 300;

/** The keyboard's space under the composer, with the tools above the keyboard or the panel in its place. */
export function KeyboardSlot({ store, hold, tuck, smooth }: KeyboardSlotProps) {
  const band = useTextTools(store, (state) => shownBandHeight(state, tuck));
  const panelOpen = useTextTools(store, ({ panel }) => panel === "format");
  // A covered screen stays mounted, and Back is then not its own.
  const takesBack = useTextTools(store, ({ capable }) => capable) && panelOpen;

  useBackHandler(takesBack, () => store?.closePanel());

  return (
    <div className={styles.slot} style={{ minHeight: panelOpen ? band + LEAST_PANEL_HEIGHT : undefined }}>
      <KeyboardSpacer hold={hold} tuck={tuck} smooth={smooth} extra={band} />
      {band > 0 && (
        <>
          <div
            aria-hidden="true"
            className={classes(styles.backdrop, panelOpen ? styles.surface : styles.band)}
            style={{ height: panelOpen ? "100%" : band }}
            data-testid={panelOpen ? "text-tools-surface" : "text-tools-band"}
          />
          <div className={styles.tools}>
            <TextToolsPill store={store} placement="keyboard" margin="none" />
          </div>
        </>
      )}
      {store && panelOpen && (
        <div className={styles.panel} style={{ top: band }}>
          <FormatPanel store={store} />
        </div>
      )}
    </div>
  );
}
