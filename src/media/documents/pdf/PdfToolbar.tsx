/*
 * Draws the controls of a PDF: the switch between pages and text and, with the pages, the page
 * number and the find bar. The caller holds the mode, the page and the search. Presses and typing
 * go back to it through `onMode` and the functions of `find`, and the new values return as props.
 */
import type { KeyboardEvent } from "react";
import { MorphGlassPill } from "@/design/controls/MorphGlassPill";
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { useSaidAtRest } from "@/design/useSaidAtRest";
import { isCompositionKey } from "@/platform/input/textEditing";
import { fillTemplate } from "@/strings/template";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./PdfPage.module.css";
import type { PdfFind } from "./usePdfFind";

export type PdfMode = "page" | "text";

function FindBar({ find }: { find: PdfFind }) {
  const { strings } = useAppLanguage();
  const { text, result, step } = find;
  // Spaces alone count as empty and turn both step buttons off.
  const empty = text.trim() === "";
  // `index` counts from 0: index 1 of 5 matches gives current 2 and total 5. Having no result yet
  // and having a count of 0 both end in the text for no matches, so `count` alone doesn't tell
  // them apart.
  const count = result?.count
    ? fillTemplate(strings.pdfFindCount, { current: result.index + 1, total: result.count })
    : strings.pdfNoMatches;
  // Passing `result && count` holds the text back until a search has answered; else "no matches"
  // would stand before there was a search. The visible count does the same.
  useSaidAtRest(result && count, count);
  // Enter goes to the next match, Shift+Enter to the previous one. An Enter that belongs to an
  // input method's composition must not move the search.
  const stepByKey = (event: KeyboardEvent) => {
    if (event.key === "Enter" && !isCompositionKey(event.nativeEvent))
      step(event.shiftKey ? "previous" : "next");
  };
  // The field shows `find.text`, so typing appears only once `setText` has changed that.
  // Correction, capitals and completion are off, so the browser doesn't alter the words to look
  // for.
  return (
    <MorphGlassPill className={styles.find}>
      <input
        type="search"
        enterKeyHint="search"
        autoCorrect="off"
        autoCapitalize="off"
        autoComplete="off"
        spellCheck={false}
        value={text}
        placeholder={strings.pdfFindPlaceholder}
        aria-label={strings.pdfFind}
        className={styles.field}
        data-testid="pdf-find"
        onChange={(event) => find.setText(event.target.value)}
        onKeyDown={stepByKey}
      />
      <Text variant="footnote" className={styles.status} testID="pdf-find-count">
        {result && count}
      </Text>
      <Pressable
        label={strings.pdfFindPrevious}
        disabled={empty}
        className={styles.step}
        testID="pdf-find-prev"
        onPress={() => step("previous")}
      >
        <NativeControlIcon name="chevronUp" />
      </Pressable>
      <Pressable
        label={strings.pdfFindNext}
        disabled={empty}
        className={styles.step}
        testID="pdf-find-next"
        onPress={() => step("next")}
      >
        <NativeControlIcon name="chevronDown" />
      </Pressable>
    </MorphGlassPill>
  );
}

interface PdfToolbarProps {
  mode: PdfMode;
  /**
   * Null until the view has reported a page; `index` counts from 0, so the indicator adds 1.
   */
  page: { index: number; count: number } | null;
  find: PdfFind;
  /**
   * Also called when the mode already chosen is pressed again.
   */
  onMode: (mode: PdfMode) => void;
}

/** The switch between pages and text; with the pages also their number and the find bar. */
export function PdfToolbar({ mode, page, find, onMode }: PdfToolbarProps) {
  const { strings } = useAppLanguage();
  const labels = { page: strings.pdfPageMode, text: strings.pdfTextMode };
  // The find bar is unmounted in text mode, but the search lives with the caller, so its text is
  // there again when the pages return.
  return (
    <>
      <div className={styles.topRow}>
        <MorphGlassPill className={styles.modes} testID="pdf-mode-toggle">
          {(["page", "text"] as const).map((each) => (
            <Pressable
              key={each}
              aria-pressed={each === mode}
              className={styles.mode}
              testID={`pdf-mode-${each}`}
              onPress={() => onMode(each)}
            >
              <Text variant="calloutStrong">{labels[each]}</Text>
            </Pressable>
          ))}
        </MorphGlassPill>
        {mode === "page" && page && (
          <Text role="status" variant="footnote" className={styles.status} testID="pdf-page-indicator">
            {fillTemplate(strings.pdfPageIndicator, { current: page.index + 1, total: page.count })}
          </Text>
        )}
      </div>
      {mode === "page" && <FindBar find={find} />}
    </>
  );
}
