import { webTexts } from "../webTexts";

/** What a question about several messages, the `text`, adds when some are combined messages. */
export const deletionTexts = webTexts({
  originalsReturn: {
    en: "{text} The originals of combined messages return.",
    es: "{text} Los originales de los mensajes combinados vuelven.",
    pt: "{text} As originais das mensagens combinadas voltam.",
    ru: "{text} Вместо объединённых сообщений вернутся исходные.",
    ja: "{text}結合したメッセージは元のメッセージに戻ります。",
    zh: "{text}合并的消息会恢复为原消息。",
  },
  /** The same where there is little room. */
  originalsReturnShort: {
    en: "{text} Originals return.",
    es: "{text} Vuelven los originales.",
    pt: "{text} As originais voltam.",
    ru: "{text} Исходные вернутся.",
    ja: "{text}元のメッセージは戻ります。",
    zh: "{text}原消息会恢复。",
  },
  /** Follows the sentence that says what has failed, of messages or of conversations. */
  partlyDeleted: {
    en: "Only some were deleted. Try again with the rest.",
    es: "Solo se eliminó una parte. Inténtalo de nuevo con el resto.",
    pt: "Só uma parte foi excluída. Tente novamente com o restante.",
    ru: "Удалена только часть. Повторите попытку с остальными.",
    ja: "一部だけ削除されました。残りをもう一度試してください。",
    zh: "只删除了一部分。请对其余部分重试。",
  },
});
