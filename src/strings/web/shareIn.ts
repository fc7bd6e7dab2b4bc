/*
 * Supplies the notice for shared text whose end was dropped, in the language of a given tag; each
 * language's record is built once and then reused.
 */
import { webTexts } from "../webTexts";

export const shareInTexts = webTexts({
  textCut: {
    en: "The shared text didn’t fit into one message, so its end was left out.",
    pt: "O texto compartilhado não coube em uma mensagem, por isso o final ficou de fora.",
    es: "El texto compartido no cabía en un mensaje, así que se omitió el final.",
    zh: "分享的文本超出了一条消息的长度，结尾部分未添加。",
    ja: "共有されたテキストが1件のメッセージに収まらないため、末尾を省きました。",
    ru: "Текст не поместился в одно сообщение, поэтому его конец не добавлен.",
  },
});
