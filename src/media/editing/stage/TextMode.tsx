/*
 * Edits a local copy of the item's texts over the edited picture. Nothing reaches the owner until
 * Done hands the list over, and canceling drops it. Canvas, keyboard handles, text field, chips
 * and swatches all send a whole replaced text to `change`, which stores it by id and selects it.
 * Positions are fractions of the picture, so they hold at whatever size it is shown.
 */
import { type ReactNode, useLayoutEffect, useRef, useState } from "react";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { Pressable, type PressableProps } from "@/design/Pressable";
import { DRAWING_COLORS } from "@/design/theme/penColors";
import type { Size } from "@/platform/window";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { EditedImage, type ShownPicture } from "../EditedFrame";
import { EditorLayer, PictureArea } from "../EditorLayer";
import editorStyles from "../editor.module.css";
import { CancelButton, DoneButton, Swatches } from "../editorButtons";
import { onArrowKey, useDrag } from "../useDrag";
import styles from "./stage.module.css";
import type { StageItem } from "./stageItems";
import { TextsLayer } from "./TextsLayer";
import { labelOf, moveText, newText, scaleText, TEXT_FONTS, type TextOverlay, textAt } from "./textOverlay";

const MARGIN = { width: 32, height: 32 };
/**
 * Larger multiplies by 1.15 and smaller by 1 / 1.15, about 0.87, so the two factors cancel out.
 */
const SIZE_STEP = 1.15;
/**
 * A fraction of the picture's width or height: 0.01 moves the text by one percent.
 */
const KEY_STEP = 0.01;
const MAX_TEXT_LENGTH = 120;
/**
 * Shared by every opening of the mode, so it must not be changed in place. Each control copies the
 * text before altering it.
 */
const FIRST_TEXT = newText("t1", { color: DRAWING_COLORS[0], style: "plain", background: true });
const STYLES = [
  ["plain", "editorTextPlain"],
  ["serif", "editorTextSerif"],
  ["bold", "editorTextBold"],
] as const;

/**
 * The count alone could repeat: with two texts, removing one and adding another gives "t2" again.
 * The time in base 36 tells them apart, and the hyphen keeps an added id from ever being "t1".
 */
const addedId = (count: number) => `t${count + 1}-${Date.now().toString(36)}`;

/**
 * Without `selected`, as on the two size chips, `aria-pressed` is left out and the chip isn't
 * announced as a toggle. `rest` comes last, so a caller's props win over the defaults.
 */
function Chip({ name, selected, ...rest }: PressableProps & { name: string; selected?: boolean }) {
  return (
    <Pressable
      aria-pressed={selected}
      hitSlop={{ top: 6, bottom: 6 }}
      className={styles.chip}
      testID={`stage-text-${name}`}
      {...rest}
    />
  );
}

interface TextCanvasProps {
  texts: readonly TextOverlay[];
  selected: TextOverlay;
  size: Size;
  /** Also selects it. */
  onChange: (text: TextOverlay) => void;
}

/** For the keyboard: the focus selects the text, and the arrows move it. */
function TextHandle({
  text,
  size,
  onChange,
}: { text: TextOverlay } & Pick<TextCanvasProps, "size" | "onChange">) {
  const { strings } = useAppLanguage();
  // Whole percentages for the screen reader: 0.256 is read as 26%. A slider has one value, so
  // `aria-valuenow` carries x and the value text carries both.
  const [x, y] = [Math.round(text.x * 100), Math.round(text.y * 100)];
  // Lays the handle out in pixels from the text's label, so it follows the text as it moves or
  // grows. With a font size of 20 it is 30 high.
  const { centerX, top, font } = labelOf(text, size);
  return (
    <div
      role="slider"
      tabIndex={0}
      aria-label={text.text.trim() || strings.editorText}
      aria-valuenow={x}
      aria-valuetext={`${x}%, ${y}%`}
      className={styles.textHandle}
      style={{ left: centerX, top, height: 1.5 * font.size }}
      data-testid="stage-text-handle"
      onFocus={() => onChange(text)}
      onKeyDown={onArrowKey((by) => onChange(moveText(text, by.x * KEY_STEP, by.y * KEY_STEP)))}
    />
  );
}

function TextCanvas({ texts, selected, size, onChange }: TextCanvasProps): ReactNode {
  // Both are divisors below. At least 1 keeps an area not yet measured from giving infinite
  // positions.
  const [width, height] = [Math.max(1, size.width), Math.max(1, size.height)];
  const attach = useDrag(({ x, y }) => {
    // Pixels become fractions: 100 on a picture 400 wide is 0.25. A press beside every text takes
    // the selected one, so a small text can be dragged from anywhere.
    const held = textAt(texts, { x: x / width, y: y / height }) ?? selected;
    // Selects the text on the press itself, even if no movement follows.
    onChange(held);
    // `held` stays as it was at the press, so `by` has to be the whole distance from there. On a
    // width of 200, moves of 20 and then 50 put the text 0.1 and then 0.25 from its start.
    return { onMove: (by) => onChange(moveText(held, by.x / width, by.y / height)) };
  });
  return (
    <div ref={attach} className={editorStyles.canvas} data-testid="stage-text-canvas">
      <TextsLayer texts={texts} size={size} />
      {texts.map((text) => (
        <TextHandle key={text.id} text={text} size={size} onChange={onChange} />
      ))}
    </div>
  );
}

function TextField({ value, onChange }: { value: string; onChange: (text: string) => void }) {
  const { strings } = useAppLanguage();
  const field = useRef<HTMLInputElement>(null);
  // Runs once, when the mode opens. The field stays mounted while the selection changes, so
  // picking another text doesn't pull the focus back here.
  useLayoutEffect(() => field.current?.focus(), []);
  return (
    <input
      ref={field}
      value={value}
      maxLength={MAX_TEXT_LENGTH}
      placeholder={strings.editorTextPlaceholder}
      aria-label={strings.editorText}
      className={editorStyles.caption}
      data-testid="stage-text-input"
      onChange={(event) => onChange(event.target.value)}
    />
  );
}

interface TextModeProps extends ShownPicture {
  item: StageItem;
  onCancel: () => void;
  onApply: (texts: readonly TextOverlay[]) => void;
}

/** Writes texts on the picture. Every control acts on the selected one, and there always is one. */
export function TextMode({ url, source, item, onCancel, onApply }: TextModeProps) {
  const { strings } = useAppLanguage();
  // Read when the mode opens. With no texts yet it starts from the first one, so the list is never
  // empty.
  const [texts, setTexts] = useState(item.texts.length > 0 ? item.texts : [FIRST_TEXT]);
  // Null stands for the last text in the list.
  const [selectedId, setSelectedId] = useState<string | null>(null);
  // An id that is no longer in the list also falls back to the last text.
  const selected = texts.find(({ id }) => id === selectedId) ?? texts.at(-1) ?? FIRST_TEXT;

  function change(next: TextOverlay) {
    // Replaces by id and keeps the order, so the text selected by default doesn't shift.
    setTexts((before) => before.map((text) => (text.id === next.id ? next : text)));
    setSelectedId(next.id);
  }

  // Used for adding and removing. A new text goes to the end, so clearing the id selects it, and
  // it takes its look from the one selected before. Removing the only text puts the first one
  // back. Adding is disabled while the selected text is blank, which keeps blanks from piling up.
  function selectLastOf(next: readonly TextOverlay[]) {
    setTexts(next.length > 0 ? next : [FIRST_TEXT]);
    setSelectedId(null);
  }

  // Blank texts are dropped only here, as one may be blank while it is being written. " Hi " and "
  // " come out as just "Hi". An empty list is handed over too, which is how the last text gets
  // removed from the item.
  const apply = () =>
    onApply(
      texts.map((overlay) => ({ ...overlay, text: overlay.text.trim() })).filter(({ text }) => text !== ""),
    );

  return (
    <EditorLayer label={strings.editorText} testID="stage-text-mode" onBack={onCancel}>
      <div className={editorStyles.bar}>
        <CancelButton testID="stage-text-cancel" onPress={onCancel} />
        <div className={editorStyles.row}>
          <NativeGlassButton
            symbol="plus"
            label={strings.editorText}
            disabled={selected.text.trim() === ""}
            testID="stage-text-add"
            onPress={() => selectLastOf([...texts, newText(addedId(texts.length), selected)])}
          />
          <NativeGlassButton
            symbol="delete"
            label={strings.delete}
            testID="stage-text-remove"
            onPress={() => selectLastOf(texts.filter((text) => text !== selected))}
          />
          <DoneButton testID="stage-text-apply" onPress={apply} />
        </div>
      </div>
      <PictureArea margin={MARGIN} testID="stage-text-area">
        {(box) => (
          <EditedImage url={url} source={source} edits={item.edits} strokes={item.strokes} box={box}>
            {(size) => <TextCanvas texts={texts} selected={selected} size={size} onChange={change} />}
          </EditedImage>
        )}
      </PictureArea>
      <div className={editorStyles.bar}>
        <TextField value={selected.text} onChange={(text) => change({ ...selected, text })} />
      </div>
      <div className={styles.wrapping}>
        {STYLES.map(([style, label]) => (
          <Chip
            key={style}
            name={`style-${style}`}
            label={strings[label]}
            selected={selected.style === style}
            onPress={() => change({ ...selected, style })}
          >
            <span
              aria-hidden
              style={{ fontFamily: TEXT_FONTS[style].family, fontWeight: TEXT_FONTS[style].weight }}
            >
              Aa
            </span>
          </Chip>
        ))}
        <Chip
          name="background"
          selected={selected.background}
          onPress={() => change({ ...selected, background: !selected.background })}
        >
          {strings.editorTextBackground}
        </Chip>
        <Chip name="smaller" onPress={() => change(scaleText(selected, 1 / SIZE_STEP))}>
          A−
        </Chip>
        <Chip name="larger" onPress={() => change(scaleText(selected, SIZE_STEP))}>
          A+
        </Chip>
      </div>
      <Swatches
        chosen={selected.color}
        testID="stage-text-color"
        onChoose={(color) => change({ ...selected, color })}
      />
    </EditorLayer>
  );
}
