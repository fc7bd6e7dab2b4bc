/*
 * Draws a text area with just the features its variant switches on and reports its measures on the
 * page and in the console. Typed text goes to local state or to an in-memory session; a change of
 * text or width triggers a new measurement, whose height may in turn set the field's own height.
 * The report is built anew on every render from these states.
 */
import { useEffect, useLayoutEffect, useRef, useState } from "react";
import { classes } from "@/design/css";
import { useKeyboardHeight } from "@/design/panes/useKeyboardHeight";
import { Text } from "@/design/Text";
import { useStore } from "@/lib/useStore";
import { observeSize } from "@/platform/measure";
import { fontScale, type Size } from "@/platform/window";
import { KeyboardSpacer } from "@/surfaces/keyboard/KeyboardSpacer";
import { createMemoryDrafts, useOwnSession } from "../memoryDrafts";
import styles from "./ComposerNativeLab.module.css";
import {
  type ComposerLabVariant,
  countNewlines,
  formatComposerLabDiagnostics,
  MAX_HEIGHT,
  MIN_HEIGHT,
} from "./variants";

const NO_SIZE: Size = { width: 0, height: 0 };

const createLabDrafts = () => createMemoryDrafts("Composer Lab does not use edit sessions");

/** A field never reports less content than its box holds, so the box is collapsed for the moment. */
function contentSize(field: HTMLTextAreaElement): Size {
  const { style, scrollTop } = field;
  // Both properties have to be collapsed, because a minimum height would win over a height of 0.
  const before = { height: style.height, minHeight: style.minHeight };
  Object.assign(style, { height: "0", minHeight: "0" });
  const size = { width: field.scrollWidth, height: field.scrollHeight };
  // The inline styles are put back in the same turn, before the browser can paint the collapsed
  // box. The scroll position follows, since changing the height may have moved it.
  Object.assign(style, before);
  field.scrollTop = scrollTop;
  return size;
}

/** The field of one variant in its surroundings, and the block of its measures. */
export function LabInput({ variant }: { variant: ComposerLabVariant }) {
  const { id, minHeight, maxHeight, scrollEnabled, usesSession } = variant;
  // Called for every variant, as hooks may not be conditional; variants without a session just
  // ignore it.
  const { snapshot, session } = useOwnSession(createLabDrafts, "composer-native-lab");
  const [ownText, setOwnText] = useState("");
  const text = usesSession ? snapshot.text : ownText;

  const input = useRef<HTMLTextAreaElement>(null);
  const [content, setContent] = useState(NO_SIZE);
  const [layout, setLayout] = useState(NO_SIZE);
  // Runs once per mount, which is enough because the field stays the same element until the
  // variant, and with it the key, changes.
  useLayoutEffect(() => (input.current ? observeSize(input.current, setLayout) : undefined), []);
  // Width matters because it decides where lines wrap. Height is left out: the measurement can
  // change the height itself, and each one stores a new object, so depending on it would invite
  // needless rounds.
  useLayoutEffect(() => {
    if (input.current) setContent(contentSize(input.current));
  }, [text, layout.width]);
  // Clamped to 44 and 110: content of 20 gives 44, 80 stays 80, and 200 gives 110. Undefined
  // leaves the height to the browser and the style sheet.
  const explicitHeight = variant.heightLoop
    ? Math.min(MAX_HEIGHT, Math.max(MIN_HEIGHT, content.height))
    : undefined;

  const block = formatComposerLabDiagnostics({
    variant: id,
    textLength: text.length,
    newlineCount: countNewlines(text),
    contentWidth: content.width,
    contentHeight: content.height,
    layoutWidth: layout.width,
    layoutHeight: layout.height,
    fontScale: useStore(fontScale),
    scrollEnabled,
    minHeight,
    maxHeight,
    explicitHeight,
    keyboardVisible: useKeyboardHeight() > 0,
  });
  // The block is a string and compares by value, so a render that changes no measure logs nothing.
  useEffect(() => console.info(block), [block]);

  // The bare variant gets no value and is left to the browser, yet its changes are still stored,
  // so that the length and the newline count stay right.
  const field = (
    <textarea
      ref={input}
      rows={1}
      aria-label={`${id} diagnostic input`}
      placeholder="Type A, Return, B"
      enterKeyHint={variant.namesReturnKey ? "enter" : undefined}
      value={variant.controlled ? text : undefined}
      onChange={({ target }) => (usesSession ? session.setText(target.value) : setOwnText(target.value))}
      className={classes(styles.field, variant.typography ? styles.composer : styles.plain)}
      style={{
        minHeight,
        maxHeight,
        height: explicitHeight,
        overflowY: scrollEnabled === false ? "hidden" : undefined,
      }}
    />
  );
  const row = variant.wrapper ? <div className={styles.wrapper}>{field}</div> : field;

  return (
    <>
      {usesSession && (
        <Text as="p" variant="callout" color="textSecondary">
          Isolated in-memory test ComposerSession (never real drafts)
        </Text>
      )}
      {variant.dock ? (
        <div className={styles.dock}>
          <Text color="textSecondary" className={styles.viewport}>
            Empty conversation viewport
          </Text>
          <div className={styles.bar}>{row}</div>
          {variant.keyboardSpacer && <KeyboardSpacer tuck={0} />}
        </div>
      ) : (
        row
      )}
      <pre className={styles.block} data-testid="composer-lab-diagnostics">
        {block}
      </pre>
    </>
  );
}
