/*
 * Messages about files on their way into a message: one that could not be attached, those that
 * were, and a message held back until its files are saved.
 */
import { webTexts } from "../webTexts";

/**
 * `{attachments}` takes the number and its noun together, so "3 attachments" gives "The message
 * has 3 attachments." `{name}` is followed by a full stop, which leaves the reason to be a
 * sentence of its own.
 */
export const importTexts = webTexts({
  /** Stands before the reason. */
  notAttached: {
    en: "Not attached: {name}.",
    es: "No se adjuntó: {name}.",
    pt: "Não anexado: {name}.",
    ru: "Не прикреплено: {name}.",
    ja: "添付できませんでした：{name}。",
    zh: "未附加：{name}。",
  },
  /** Said by a screen reader, with "3 attachments". */
  nowAttached: {
    en: "Saved and attached. The message has {attachments}.",
    es: "Guardado y adjunto. El mensaje tiene {attachments}.",
    pt: "Salvo e anexado. A mensagem tem {attachments}.",
    ru: "Сохранено и прикреплено. В сообщении {attachments}.",
    ja: "保存して添付しました。このメッセージ：{attachments}。",
    zh: "已保存并附加。此消息有{attachments}。",
  },
  /** Under a message that waits for its files. */
  sentOnceSaved: {
    en: "Will be sent as soon as everything is saved",
    es: "Se enviará en cuanto todo esté guardado",
    pt: "Será enviada assim que tudo estiver salvo",
    ru: "Отправится, как только всё сохранится",
    ja: "すべて保存されしだい送信します",
    zh: "全部保存后立即发送",
  },
});
