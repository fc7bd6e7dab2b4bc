import { webTexts } from "../webTexts";

/** Stands before the reason. */
export const importTexts = webTexts({
  noneAttached: {
    en: "Nothing was attached, because of “{name}”.",
    es: "No se adjuntó nada debido a «{name}».",
    pt: "Nada foi anexado por causa de “{name}”.",
    ru: "Ничего не прикреплено из-за файла «{name}».",
    ja: "「{name}」のため、何も添付されませんでした。",
    zh: "由于“{name}”，未附加任何内容。",
  },
});
