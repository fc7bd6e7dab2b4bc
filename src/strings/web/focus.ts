import { webTexts } from "../webTexts";

/** What a screen reader says before a message in a focus. */
export const focusTexts = webTexts({
  original: {
    en: "Original message",
    es: "Mensaje original",
    pt: "Mensagem original",
    ru: "Исходное сообщение",
    ja: "元のメッセージ",
    zh: "原消息",
  },
  reply: {
    en: "Reply {n} of {count}",
    es: "Respuesta {n} de {count}",
    pt: "Resposta {n} de {count}",
    ru: "Ответ {n} из {count}",
    ja: "返信 {n}/{count}",
    zh: "第 {n} 条回复，共 {count} 条",
  },
});
