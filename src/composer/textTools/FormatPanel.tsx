/*
 * Shows the styles, dividers and clipboard commands for a TextToolsStore. Presses go to the store
 * as commands, and the selection and applied styles come back through useTextTools, so the panel
 * keeps no state of its own. Styles, cut and copy need a selection, while dividers and paste also
 * work at a bare caret.
 */
import { classes } from "@/design/css";
import { feelSelection } from "@/design/haptics";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { useTheme } from "@/design/theme/useTheme";
import { DottedRule } from "@/message/DottedRule";
import { themedMarkStyle } from "@/message/markStyle";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./FormatPanel.module.css";
import { hasSelection, isStyleApplied, type TextToolsStore } from "./textToolsStore";
import { DIVIDER_BUTTONS, STYLE_BUTTONS } from "./toolButtons";
import { textToolsArea } from "./toolsFocus";
import { useTextTools } from "./useTextTools";

/**
 * Each action is also the name of the store method that the row calls as store[action](), so the
 * literal types from as const are needed, and renaming a method means renaming its action.
 */
const CLIPBOARD_BUTTONS = [
  { action: "cut", label: "clipboardCut" },
  { action: "copy", label: "copy" },
  { action: "paste", label: "clipboardPaste" },
] as const;

function FormatButton({ store, button }: { store: TextToolsStore; button: (typeof STYLE_BUTTONS)[number] }) {
  const { type, glyph, label } = button;
  const { strings } = useAppLanguage();
  const theme = useTheme();
  const selected = useTextTools(store, hasSelection);
  // The hook stands before the && so that it runs on every render. With the operands swapped it
  // would be skipped while nothing is selected, which breaks React's order of hooks. A bare caret
  // thus never shows a style as pressed.
  const applied = useTextTools(store, (state) => isStyleApplied(state, type)) && selected;
  // The glyph previews its own mark: bold passes ["bold"]. Monospace passes an empty list, so its
  // glyph gets no mark.
  const previewed = type === "monospace" ? [] : [type];
  return (
    <Pressable
      label={strings[label]}
      aria-pressed={applied}
      disabled={!selected}
      testID={`format-${type}`}
      className={classes(styles.button, styles.format)}
      onPress={() => {
        feelSelection();
        store.toggle(type);
      }}
    >
      <Text variant="headline" className={styles.glyph} style={themedMarkStyle(previewed, theme)}>
        {glyph}
      </Text>
      <span className={styles.caption}>{strings[label]}</span>
    </Pressable>
  );
}

/** Marks, dividers and the clipboard for the plain field, in the place of the keyboard. */
export function FormatPanel({ store }: { store: TextToolsStore }) {
  const { strings } = useAppLanguage();
  // Serves the hint and the cut and copy buttons. Each FormatButton subscribes for itself.
  const selected = useTextTools(store, hasSelection);
  return (
    <div {...textToolsArea} className={styles.panel} data-testid="text-tools-panel">
      {!selected && (
        <Text variant="footnote" color="textSecondary">
          {strings.formatSelectHint}
        </Text>
      )}
      <div className={styles.formats}>
        {STYLE_BUTTONS.map((button) => (
          <FormatButton key={button.type} store={store} button={button} />
        ))}
      </div>
      <div className={styles.row} data-testid="text-tools-dividers">
        {DIVIDER_BUTTONS.map(({ kind, name }) => (
          <Pressable
            key={kind}
            testID={`format-divider-${kind}`}
            className={classes(styles.button, styles.divider)}
            onPress={() => {
              feelSelection();
              store.insertDivider(kind);
            }}
          >
            <div className={styles.preview}>
              {kind === "dotted" ? <DottedRule /> : <div className={styles.solidRule} />}
            </div>
            <span className={styles.caption}>{strings[name]}</span>
          </Pressable>
        ))}
      </div>
      <div className={styles.row} data-testid="text-tools-clipboard">
        {CLIPBOARD_BUTTONS.map(({ action, label }) => (
          <Pressable
            key={action}
            disabled={action !== "paste" && !selected}
            testID={`clipboard-${action}`}
            className={styles.button}
            onPress={() => store[action]()}
          >
            <Text variant="callout" lines={1}>
              {strings[label]}
            </Text>
          </Pressable>
        ))}
      </div>
    </div>
  );
}
