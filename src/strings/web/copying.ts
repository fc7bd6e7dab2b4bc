/*
 * Words for when the browser keeps the page from the clipboard, with one message for copying and
 * one for pasting.
 */
import { webTexts } from "../webTexts";

/**
 * In each language the two differ only in their first sentence. The advice after it is word for
 * word the same, so a change to one belongs in the other too.
 */
export const copyingTexts = webTexts({
  refused: {
    en: "Couldn’t copy. Allow this site to use the clipboard, then try again.",
    pt: "Não foi possível copiar. Permita que este site use a área de transferência e tente novamente.",
    es: "No se pudo copiar. Permite que este sitio use el portapapeles e inténtalo de nuevo.",
    zh: "无法复制。请允许此网站使用剪贴板，然后重试。",
    ja: "コピーできませんでした。このサイトにクリップボードの使用を許可してから、もう一度試してください。",
    ru: "Не удалось скопировать. Разрешите этому сайту доступ к буферу обмена и повторите попытку.",
  },
  pasteRefused: {
    en: "Couldn’t paste. Allow this site to use the clipboard, then try again.",
    pt: "Não foi possível colar. Permita que este site use a área de transferência e tente novamente.",
    es: "No se pudo pegar. Permite que este sitio use el portapapeles e inténtalo de nuevo.",
    zh: "无法粘贴。请允许此网站使用剪贴板，然后重试。",
    ja: "ペーストできませんでした。このサイトにクリップボードの使用を許可してから、もう一度試してください。",
    ru: "Не удалось вставить. Разрешите этому сайту доступ к буферу обмена и повторите попытку.",
  },
});
