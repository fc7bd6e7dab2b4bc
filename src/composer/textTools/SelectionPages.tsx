/*
 * Supplies the pages of the selection toolbar: the main tools, the styles and the divider lines.
 * Tools call the store directly, but moving between pages goes through onOpen and onBack, because
 * the owner keeps track of the page that shows. Buttons are built with Tool, which gives them a
 * common look and a test id.
 */
import { NativeGlassButton, type NativeGlassButtonProps } from "@/design/controls/NativeGlassButton";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./SelectionTools.module.css";
import { hasSelection, isStyleApplied, type TextToolsStore } from "./textToolsStore";
import { DIVIDER_BUTTONS, STYLE_BUTTONS } from "./toolButtons";
import { translationAvailable } from "./translation";
import { useTextTools } from "./useTextTools";

interface MainPageProps {
  store: TextToolsStore;
  /**
   * Leaves out "main", since the way back to it is the onBack of the other two pages.
   */
  onOpen(page: "format" | "lines"): void;
}

interface SubpageProps {
  store: TextToolsStore;
  onBack(): void;
}

/**
 * The spread comes last, so a caller's appearance replaces "plain", as StyleTool does with
 * "filled". The id is taken out first and only forms the test id: "cut" becomes selection-cut.
 */
function Tool({ id, ...button }: NativeGlassButtonProps & { id: string }) {
  return <NativeGlassButton appearance="plain" testID={`selection-${id}`} {...button} />;
}

/**
 * Store methods such as cut and paste are handed over unbound as onPress, so they must work
 * without a this.
 */
export function MainPage({ store, onOpen }: MainPageProps) {
  const { strings } = useAppLanguage();
  const selected = useTextTools(store, hasSelection);
  // Keeps the format page within reach at a bare caret. Cut and copy have no such exception.
  const typingCapable = useTextTools(store, (state) => state.typingCapable);
  return (
    <>
      <div className={styles.row} data-testid="selection-main-scroll">
        <Tool
          id="format"
          symbol="textFormat"
          label={strings.formatMenu}
          disabled={!selected && !typingCapable}
          onPress={() => onOpen("format")}
        />
        <Tool id="lines" symbol="dividerSolid" label={strings.formatLines} onPress={() => onOpen("lines")} />
        <Tool id="cut" symbol="cut" label={strings.clipboardCut} disabled={!selected} onPress={store.cut} />
        <Tool id="copy" symbol="copyText" label={strings.copy} disabled={!selected} onPress={store.copy} />
        <Tool id="paste" symbol="paste" label={strings.clipboardPaste} onPress={store.paste} />
        <Tool id="all" symbol="selectAll" label={strings.clipboardSelectAll} onPress={store.selectAll} />
        {translationAvailable() && (
          <Tool id="translate" symbol="translate" label={strings.translate} onPress={store.translate} />
        )}
      </div>
      <Tool id="dismiss" symbol="close" label={strings.closeFormatting} onPress={store.dismissSelection} />
    </>
  );
}

function StyleTool({ store, button }: { store: TextToolsStore; button: (typeof STYLE_BUTTONS)[number] }) {
  const { strings } = useAppLanguage();
  // Unlike the panel's FormatButton, this doesn't also require a selection, because the page can
  // be opened without one when typingCapable is set.
  const applied = useTextTools(store, (state) => isStyleApplied(state, button.type));
  return (
    <Tool
      id={`style-${button.type}`}
      symbol={button.symbol}
      label={strings[button.label]}
      appearance={applied ? "filled" : "plain"}
      value={applied ? strings.formatApplied : strings.formatNotApplied}
      onPress={() => store.toggle(button.type)}
    />
  );
}

export function FormatPage({ store, onBack }: SubpageProps) {
  const { strings } = useAppLanguage();
  return (
    <>
      <Tool id="back" symbol="chevronBack" label={strings.back} onPress={onBack} />
      <div className={styles.row} data-testid="selection-format-scroll">
        {STYLE_BUTTONS.map((button) => (
          <StyleTool key={button.type} store={store} button={button} />
        ))}
      </div>
    </>
  );
}

/**
 * An entry's name serves as both symbol and string key here, so a new divider needs an icon and a
 * text under the same name.
 */
export function LinesPage({ store, onBack }: SubpageProps) {
  const { strings } = useAppLanguage();
  return (
    <>
      <Tool id="lines-back" symbol="chevronBack" label={strings.back} onPress={onBack} />
      {DIVIDER_BUTTONS.map(({ kind, name }) => (
        <Tool
          key={kind}
          id={`divider-${kind}`}
          symbol={name}
          label={strings[name]}
          onPress={() => store.insertDivider(kind)}
        />
      ))}
    </>
  );
}
