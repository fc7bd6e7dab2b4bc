/*
 * Holds a draft of font, text size and language beside the applied values, and writes the draft to
 * the three preferences when apply is called.
 */
import { useState } from "react";
import { useFontPreference, useTextSizePreference } from "@/design/theme/useTheme";
import { useLatestCallback } from "@/lib/useLatestCallback";
import type { AppFont, LanguagePreference, TextSize } from "@/strings/preferences";
import { useAppLanguage } from "@/strings/useAppLanguage";

/** The choices that would move the whole screen, and so take effect only together, on Apply. */
export interface Appearance {
  font: AppFont;
  textSize: TextSize;
  language: LanguagePreference;
}

export function usePendingAppearance() {
  const { font, setFont } = useFontPreference();
  const { textSize, setTextSize } = useTextSizePreference();
  const { preference: language, setPreference: setLanguage } = useAppLanguage();
  const applied: Appearance = { font, textSize, language };
  // The applied values seed the draft on the first render and no later one. A preference changed
  // elsewhere afterwards leaves the draft alone, but can make it count as dirty.
  const [pending, setPending] = useState(applied);

  const apply = useLatestCallback(() => {
    setFont(pending.font);
    setTextSize(pending.textSize);
    setLanguage(pending.language);
  });

  return {
    applied,
    pending,
    dirty: pending.font !== font || pending.textSize !== textSize || pending.language !== language,
    // Merges into the latest draft, not the rendered one, so two choices made before the next
    // render are both kept.
    choose: (choice: Partial<Appearance>) => setPending((before) => ({ ...before, ...choice })),
    apply,
  };
}
