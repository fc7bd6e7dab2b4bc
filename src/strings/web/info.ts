/*
 * A short label for a document, in six languages.
 */
import { webTexts } from "../webTexts";

export const infoTexts = webTexts({
  galleryDoc: { en: "Doc", es: "Documento", pt: "Documento", ru: "Документ", ja: "ドキュメント", zh: "文档" },
});
