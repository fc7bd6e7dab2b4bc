/*
 * A progress line for a copy that is still being made.
 */
import { webTexts } from "../webTexts";

export const duplicationTexts = webTexts({
  duplicating: {
    en: "Duplicating…",
    pt: "Duplicando…",
    es: "Duplicando…",
    zh: "正在创建副本…",
    ja: "複製しています…",
    ru: "Дублирование…",
  },
});
