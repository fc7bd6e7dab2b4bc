import type { AppLanguage } from "./language";
import { languageOfTag } from "./languageTag";
import type { LanguageId } from "./preferences";
import { agreeWithCounts } from "./russianCounts";
import { fillTemplate } from "./template";

/** What a counted text says for exactly one. A language that is left out has a text that suits every count. */
const FOR_ONE = {
  trashMessages: { en: "1 message", pt: "1 mensagem", es: "1 mensaje", ru: "1 сообщение" },
  trashSelectedCount: { pt: "1 selecionada", es: "1 seleccionada" },
  excerptSelectedCount: {
    en: "1 character selected",
    pt: "1 caractere selecionado",
    es: "1 carácter seleccionado",
  },
  moveTogetherNote: {
    en: "1 linked message (a reply, continuation or combination) moves along with it, so nothing is separated.",
    pt: "1 mensagem ligada (resposta, continuação ou combinação) vai junto, para que nada se separe.",
    es: "1 mensaje vinculado (respuesta, continuación o combinación) se mueve con él, para que nada se separe.",
    ru: "1 связанное сообщение (ответ, продолжение или объединение) переместится вместе с ним, чтобы ничего не разделилось.",
  },
  shareIntoPhotos: {
    en: "1 photo or video",
    pt: "1 foto ou vídeo",
    es: "1 foto o video",
    ru: "1 фото или видео",
  },
  shareIntoFiles: { en: "1 file", pt: "1 arquivo", es: "1 archivo", ru: "1 файл" },
};

/** A text of the table with its count filled in, in the singular for one. */
export function countedText(
  key: keyof typeof FOR_ONE,
  count: number,
  { strings, tag }: Pick<AppLanguage, "strings" | "tag">,
): string {
  const forOne: Partial<Record<LanguageId, string>> = FOR_ONE[key];
  const one = count === 1 && forOne[languageOfTag(tag)];
  return one || agreeWithCounts(fillTemplate(strings[key], { n: count, count }));
}
