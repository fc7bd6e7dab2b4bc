import { webTexts } from "../webTexts";

export const deletionTexts = webTexts({
  conversation: {
    en: 'Delete "{title}"?',
    es: "¿Eliminar “{title}”?",
    pt: "Excluir “{title}”?",
    ru: "Удалить «{title}»?",
    ja: "「{title}」を削除しますか？",
    zh: "删除“{title}”？",
  },
  /** What a question about several messages, the `text`, adds when some are combined messages. */
  originalsReturn: {
    en: "{text} The original messages of combined ones reappear.",
    es: "{text} Reaparecen los mensajes originales de los combinados.",
    pt: "{text} As mensagens originais das combinadas reaparecem.",
    ru: "{text} Вместо объединённых сообщений вернутся исходные.",
    ja: "{text}結合したメッセージの代わりに、結合前のメッセージが戻ります。",
    zh: "{text}合并前的原消息会恢复显示。",
  },
  /** The same where there is little room. */
  originalsReturnShort: {
    en: "{text} Originals reappear.",
    es: "{text} Reaparecen los originales.",
    pt: "{text} As originais reaparecem.",
    ru: "{text} Исходные появятся снова.",
    ja: "{text}結合前のメッセージは戻ります。",
    zh: "{text}合并前的消息会恢复。",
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
