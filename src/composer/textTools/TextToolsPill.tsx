/*
 * Decides whether the text tools show in a given place, and in which form. TextToolsPill compares
 * its placement with the one in the store, then renders the selection toolbar for a contextual
 * state or the compact pill otherwise. An instance whose placement doesn't match renders nothing,
 * so a mount can stay in place while the tools stand elsewhere.
 */
import { classes } from "@/design/css";
import { Icon } from "@/design/icons/Icon";
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { keyboard } from "@/platform/keyboard/keyboard";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { TEXT_TOOLS_GAP, TEXT_TOOLS_PILL_HEIGHT } from "./band";
import { SelectionTools } from "./SelectionTools";
import styles from "./TextToolsPill.module.css";
import { isTextToolsVisible, type TextToolsPlacement, type TextToolsStore } from "./textToolsStore";
import { DIVIDER_BUTTONS } from "./toolButtons";
import { textToolsArea } from "./toolsFocus";
import { useTextTools } from "./useTextTools";

interface TextToolsPillProps {
  store?: TextToolsStore;
  placement: TextToolsPlacement;
  /**
   * The side on which a gap is kept. "bottom" also tells SelectionTools that it stands right above
   * the field, which may lift it to make room for the browser's menu.
   */
  margin: "bottom" | "top" | "none";
}

/**
 * "none" adds nothing because KeyboardSlot's band already counts the gap: 36 for the pill plus 6
 * makes 42 before any tuck.
 */
const MARGINS = { bottom: { marginBottom: TEXT_TOOLS_GAP }, top: { marginTop: TEXT_TOOLS_GAP }, none: {} };

function Pill({ store }: { store: TextToolsStore }) {
  const { strings } = useAppLanguage();
  // Both outer buttons depend on this. The first opens or closes the panel; the last closes an
  // open panel, and dismisses the keyboard when there is none.
  const panelOpen = useTextTools(store, ({ panel }) => panel !== null);
  return (
    <div
      {...textToolsArea}
      className={styles.pill}
      style={{ height: TEXT_TOOLS_PILL_HEIGHT }}
      data-testid="text-tools-pill"
    >
      <Pressable
        label={strings.formatting}
        aria-pressed={panelOpen}
        hitSlop={4}
        testID="text-tools-format"
        className={classes(styles.cell, styles.format)}
        onPress={() => (panelOpen ? store.closePanel() : store.openPanel("format"))}
      >
        <Text variant="calloutStrong" cap={1.3}>
          Aa
        </Text>
      </Pressable>
      <div className={styles.dividers}>
        {DIVIDER_BUTTONS.map(({ kind, name }) => (
          <Pressable
            key={kind}
            label={strings[name]}
            hitSlop={4}
            testID={`text-tools-divider-${kind}`}
            className={classes(styles.cell, styles.divider)}
            onPress={() => store.insertDivider(kind)}
          >
            <NativeControlIcon name={name} size={20} />
          </Pressable>
        ))}
      </div>
      <Pressable
        label={panelOpen ? strings.closeFormatting : strings.hideKeyboard}
        hitSlop={8}
        testID={panelOpen ? "text-tools-close" : "text-tools-hide-keyboard"}
        className={styles.cell}
        onPress={() => (panelOpen ? store.closePanel() : keyboard.dismiss())}
      >
        {panelOpen ? (
          <Icon name="close" size={18} />
        ) : (
          <NativeControlIcon name="chevronDown" size={22} color="var(--color-textSecondary)" />
        )}
      </Pressable>
    </div>
  );
}

/** The text tools, when they are visible and belong in this place: the selection toolbar, or else the pill. */
export function TextToolsPill({ store, placement, margin }: TextToolsPillProps) {
  // The store may be absent, but hooks must run in the same order on every render, so both reads
  // come before the early return.
  const shown = useTextTools(store, (state) => isTextToolsVisible(state) && state.placement === placement);
  const contextual = useTextTools(store, (state) => state.contextual);
  if (!store || !shown) return null;
  return (
    <div className={styles.place} style={MARGINS[margin]}>
      {contextual ? (
        <SelectionTools store={store} aboveField={margin === "bottom"} />
      ) : (
        <Pill store={store} />
      )}
    </div>
  );
}
