/*
 * Gives the texts that depend on a count in the five languages besides English, each as a function
 * of that language's plain texts. The forms go by the plural categories of the language: `one` and
 * `other` in Portuguese and Spanish, `one`, `few` and `many` in Russian, `other` alone in Japanese
 * and Chinese. A key 1 beside them holds wording for the count 1 itself, where the category's form
 * covers further counts or reads differently. Texts that the plain table already has are reused
 * from `texts`, and placeholders are kept for later filling.
 */
import type { CountedTexts } from "../counts";

/** For a Russian text that suits every count. */
const always = (text: string) => ({ one: text, few: text, many: text });

/** What the long text `rebuilt` says around the conversations and their verb. */
const REBUILT = {
  // The argument brings subject and verb, since both agree with the count: "{n} conversa (…) é
  // reconstruída" or "as {n} conversas (…) são reconstruídas". The plural brings its article "as"
  // too, because the sentence has none before the gap. The argument ends with the participle, as
  // "a partir dos arquivos legíveis" follows directly. For 4 conversations it reads "então as 4
  // conversas (…) são reconstruídas a partir dos arquivos legíveis".
  pt: (conversations: string) =>
    `Os dados salvos do app não estão nesta pasta, então ${conversations} a partir dos arquivos legíveis: somente texto. Marcações, respostas, mesclagens e rascunhos não podem ser recuperados. Nada neste aparelho é substituído.`,
  // Here, too, the verb comes with the argument: "se reconstruye" for one conversation, "se
  // reconstruyen" for several, the latter with the article "las" in front. The possessive can stay
  // in the fixed part, unlike in English, because "sus archivos" agrees with the files and not
  // with the number of owners. For 4 conversations it reads "así que las 4 conversaciones (…) se
  // reconstruyen a partir de sus archivos legibles".
  es: (conversations: string) =>
    `Faltan los datos guardados de la app en esta carpeta, así que ${conversations} a partir de sus archivos legibles: solo texto. Las marcas, respuestas, combinaciones y borradores no se pueden recuperar. No se sobrescribe nada en este dispositivo.`,
  // Three forms pass through here, and each brings noun and verb in agreement: "беседа … будет
  // собрана", "беседы … будут собраны", "бесед … будут собраны". What follows, "из читаемых
  // файлов", is the same for every count. For 21 conversations the singular is right, and the
  // sentence reads "поэтому 21 беседа (…) будет собрана из читаемых файлов".
  ru: (conversations: string) =>
    `В этой папке нет сохранённых данных приложения, поэтому ${conversations} из читаемых файлов: только текст. Отметки, ответы, объединения и черновики восстановить нельзя. На этом устройстве ничего не перезаписывается.`,
};

/**
 * Portuguese plural rules put 0 into `one` together with 1, so a form under `one` has to show its
 * number and read well with both. Wording that fits a single thing only therefore stands under 1:
 * a moved message gives "Movida para “{title}”", while the `one` form beside it, "{n} mensagem
 * movida para “{title}”", names the count. Forms like "{n} mensagem" need no entry under 1,
 * because they already carry the number. Messages and conversations are both feminine, so
 * "selecionada" and the shared plural text serve the two selections alike.
 */
export const ptCounts: CountedTexts<"pt"> = (texts) => ({
  messages: { one: "{n} mensagem", other: texts.trashMessages },
  replies: { one: "{n} resposta", other: "{n} respostas" },
  edits: { one: "{n} editada", other: "{n} editadas" },
  photos: { one: "{n} foto", other: "{n} fotos" },
  videos: { one: "{n} vídeo", other: "{n} vídeos" },
  gifs: { one: "{n} GIF", other: "{n} GIFs" },
  files: { one: "{n} arquivo", other: texts.shareIntoFiles },
  documents: { one: "{n} documento", other: "{n} documentos" },
  photosAndVideos: { one: "{n} foto ou vídeo", other: texts.shareIntoPhotos },
  attachments: { one: "{n} anexo", other: "{n} anexos" },
  storedItems: { one: "{n} item", other: texts.storageHeaviestItems },
  results: { one: "{n} resultado", other: texts.revealSearchCount },
  suggestions: { one: "{n} sugestão", other: "{n} sugestões" },
  daysWithMessages: { one: "{n} dia com mensagens neste mês", other: "{n} dias com mensagens neste mês" },

  messagesSelected: { one: "{n} selecionada", other: texts.trashSelectedCount },
  conversationsSelected: { one: "{n} selecionada", other: texts.trashSelectedCount },
  charactersSelected: { one: "{n} caractere selecionado", other: texts.excerptSelectedCount },

  deleteMessages: { one: "Excluir {n} mensagem?", other: "Excluir {n} mensagens?" },
  messagesDeleted: {
    1: texts.messageDeleted,
    one: "{n} mensagem excluída",
    other: "{n} mensagens excluídas",
  },
  deleteConversations: { one: "Excluir {n} conversa?", other: "Excluir {n} conversas?" },
  eraseConversations: {
    1: texts.trashDeleteNowQuestion,
    one: "Apagar {n} conversa para sempre? Não é possível desfazer.",
    other: texts.trashDeleteSelectedQuestion,
  },
  erasedInDays: { 1: texts.trashDayLeft, one: "Será apagada em {n} dia", other: texts.trashDaysLeft },
  conversationsErased: {
    1: texts.trashErased,
    one: "{n} conversa apagada",
    other: "{n} conversas apagadas",
  },
  conversationsRestored: {
    1: texts.trashRestored,
    one: "{n} conversa restaurada",
    other: "{n} conversas restauradas",
  },
  duplicateConversations: {
    1: texts.duplicateConversationQuestion,
    one: "Duplicar {n} conversa?",
    other: texts.duplicateConversationsQuestion,
  },
  conversationsDuplicated: {
    1: texts.duplicatedAnnouncement,
    one: "{n} conversa duplicada",
    other: "{n} conversas duplicadas",
  },

  messagesMoved: {
    1: "Movida para “{title}”",
    one: "{n} mensagem movida para “{title}”",
    other: "{n} mensagens movidas para “{title}”",
  },
  moveTogether: {
    one: "{n} mensagem ligada (resposta, continuação ou combinação) vai junto, para que nada se separe.",
    other: texts.moveTogetherNote,
  },

  messagesCombined: { one: "Você combinou {n} mensagem", other: "Você combinou {n} mensagens" },
  combinedFrom: { one: "Combinação de {n} mensagem", other: "Combinação de {n} mensagens" },
  combineAtLeast: { one: "Escolha pelo menos {n} mensagem.", other: "Escolha pelo menos {n} mensagens." },
  combineAtMost: {
    one: "Você pode combinar até {n} mensagem de uma vez.",
    other: "Você pode combinar até {n} mensagens de uma vez.",
  },

  heaviestSummary: { one: "{size} em {n} conversa", other: texts.storageHeaviestSummary },
  restored: {
    one: "{n} conversa e {messages} serão restauradas. Nada neste aparelho é substituído.",
    other: "{n} conversas e {messages} serão restauradas. Nada neste aparelho é substituído.",
  },
  rebuilt: {
    one: REBUILT.pt("{n} conversa ({messages}) é reconstruída"),
    other: REBUILT.pt("as {n} conversas ({messages}) são reconstruídas"),
  },
});

/**
 * In Spanish `one` is the count 1 and nothing else; 0 takes `other`. So texts about a single
 * thing, even without a number like "Movido a “{title}”", can stand directly under `one`, and no
 * entry needs a key 1. Gender keeps the two selections apart: "mensaje" is masculine and has its
 * own "seleccionados", while "conversación" is feminine and takes the shared plural text. When
 * adding an entry that reuses a shared text, check that its gender suits the noun meant.
 */
export const esCounts: CountedTexts<"es"> = (texts) => ({
  messages: { one: "{n} mensaje", other: texts.trashMessages },
  replies: { one: "{n} respuesta", other: "{n} respuestas" },
  edits: { one: "{n} editado", other: "{n} editados" },
  photos: { one: "{n} foto", other: "{n} fotos" },
  videos: { one: "{n} video", other: "{n} videos" },
  gifs: { one: "{n} GIF", other: "{n} GIFs" },
  files: { one: "{n} archivo", other: texts.shareIntoFiles },
  documents: { one: "{n} documento", other: "{n} documentos" },
  photosAndVideos: { one: "{n} foto o video", other: texts.shareIntoPhotos },
  attachments: { one: "{n} adjunto", other: "{n} adjuntos" },
  storedItems: { one: texts.storageHeaviestOne, other: texts.storageHeaviestItems },
  results: { one: texts.revealSearchOneResult, other: texts.revealSearchCount },
  suggestions: { one: "{n} sugerencia", other: "{n} sugerencias" },
  daysWithMessages: { one: "{n} día con mensajes este mes", other: "{n} días con mensajes este mes" },

  messagesSelected: { one: "{n} seleccionado", other: "{n} seleccionados" },
  conversationsSelected: { one: "{n} seleccionada", other: texts.trashSelectedCount },
  charactersSelected: { one: "{n} carácter seleccionado", other: texts.excerptSelectedCount },

  deleteMessages: { one: "¿Eliminar {n} mensaje?", other: "¿Eliminar {n} mensajes?" },
  messagesDeleted: { one: texts.messageDeleted, other: "{n} mensajes eliminados" },
  deleteConversations: { one: "¿Eliminar {n} conversación?", other: "¿Eliminar {n} conversaciones?" },
  eraseConversations: { one: texts.trashDeleteNowQuestion, other: texts.trashDeleteSelectedQuestion },
  erasedInDays: { one: texts.trashDayLeft, other: texts.trashDaysLeft },
  conversationsErased: { one: texts.trashErased, other: "{n} conversaciones borradas" },
  conversationsRestored: { one: texts.trashRestored, other: "{n} conversaciones restauradas" },
  duplicateConversations: {
    one: texts.duplicateConversationQuestion,
    other: texts.duplicateConversationsQuestion,
  },
  conversationsDuplicated: { one: texts.duplicatedAnnouncement, other: "{n} conversaciones duplicadas" },

  messagesMoved: { one: "Movido a “{title}”", other: "{n} mensajes movidos a “{title}”" },
  moveTogether: {
    one: "{n} mensaje vinculado (respuesta, continuación o combinación) se mueve con él, para que nada se separe.",
    other: texts.moveTogetherNote,
  },

  messagesCombined: { one: "Combinaste {n} mensaje", other: "Combinaste {n} mensajes" },
  combinedFrom: { one: "Combinación de {n} mensaje", other: "Combinación de {n} mensajes" },
  combineAtLeast: { one: "Elige al menos {n} mensaje.", other: "Elige al menos {n} mensajes." },
  combineAtMost: {
    one: "Puedes combinar hasta {n} mensaje a la vez.",
    other: "Puedes combinar hasta {n} mensajes a la vez.",
  },

  heaviestSummary: { one: "{size} en {n} conversación", other: texts.storageHeaviestSummary },
  restored: {
    one: "{n} conversación y {messages} se restaurarán. No se sobrescribe nada en este dispositivo.",
    other: "{n} conversaciones y {messages} se restaurarán. No se sobrescribe nada en este dispositivo.",
  },
  rebuilt: {
    one: REBUILT.es("{n} conversación ({messages}) se reconstruye"),
    other: REBUILT.es("las {n} conversaciones ({messages}) se reconstruyen"),
  },
});

/**
 * Russian `one` also covers 21, 31 and 101, though not 11; `few` covers 2 to 4 and 22 to 24,
 * though not 12 to 14; whole numbers besides these, 0 included, take `many`. A form under `one`
 * must therefore show its number, and wording for a single thing goes under 1. For deleted
 * messages, 21 gives "21 сообщение удалено", 3 gives "3 сообщения удалены" and 11 gives "11
 * сообщений удалено". After "до" the noun is in the genitive, so `combineAtMost` has "сообщения"
 * under `one` and "сообщений" under both others. Nouns like "фото" and "видео" do not change,
 * hence `always`.
 */
export const ruCounts: CountedTexts<"ru"> = (texts) => ({
  messages: { one: "{n} сообщение", few: "{n} сообщения", many: texts.trashMessages },
  replies: { one: "{n} ответ", few: "{n} ответа", many: "{n} ответов" },
  edits: { one: "{n} правка", few: "{n} правки", many: "{n} правок" },
  photos: always("{n} фото"),
  videos: always("{n} видео"),
  gifs: always("{n} GIF"),
  files: { one: "{n} файл", few: "{n} файла", many: texts.shareIntoFiles },
  documents: { one: "{n} документ", few: "{n} документа", many: "{n} документов" },
  photosAndVideos: { 1: "1 фото или видео", ...always(texts.shareIntoPhotos) },
  attachments: { one: "{n} вложение", few: "{n} вложения", many: "{n} вложений" },
  storedItems: { one: "{n} объект", few: "{n} объекта", many: texts.storageHeaviestItems },
  results: { one: "{n} результат", few: "{n} результата", many: texts.revealSearchCount },
  suggestions: { one: "{n} подсказка", few: "{n} подсказки", many: "{n} подсказок" },
  daysWithMessages: {
    one: "{n} день с сообщениями в этом месяце",
    few: "{n} дня с сообщениями в этом месяце",
    many: "{n} дней с сообщениями в этом месяце",
  },

  messagesSelected: always(texts.trashSelectedCount),
  conversationsSelected: always(texts.trashSelectedCount),
  charactersSelected: always(texts.excerptSelectedCount),

  deleteMessages: {
    one: "Удалить {n} сообщение?",
    few: "Удалить {n} сообщения?",
    many: "Удалить {n} сообщений?",
  },
  messagesDeleted: {
    1: texts.messageDeleted,
    one: "{n} сообщение удалено",
    few: "{n} сообщения удалены",
    many: "{n} сообщений удалено",
  },
  deleteConversations: { one: "Удалить {n} беседу?", few: "Удалить {n} беседы?", many: "Удалить {n} бесед?" },
  eraseConversations: {
    1: texts.trashDeleteNowQuestion,
    one: "Удалить {n} беседу навсегда? Это действие нельзя отменить.",
    few: "Удалить {n} беседы навсегда? Это действие нельзя отменить.",
    many: texts.trashDeleteSelectedQuestion,
  },
  erasedInDays: { 1: texts.trashDayLeft, ...always(texts.trashDaysLeft) },
  conversationsErased: {
    1: texts.trashErased,
    one: "{n} беседа удалена навсегда",
    few: "{n} беседы удалены навсегда",
    many: "{n} бесед удалено навсегда",
  },
  conversationsRestored: {
    1: texts.trashRestored,
    one: "{n} беседа восстановлена",
    few: "{n} беседы восстановлены",
    many: "{n} бесед восстановлено",
  },
  duplicateConversations: {
    1: texts.duplicateConversationQuestion,
    one: "Дублировать {n} беседу?",
    few: "Дублировать {n} беседы?",
    many: texts.duplicateConversationsQuestion,
  },
  conversationsDuplicated: { 1: texts.duplicatedAnnouncement, ...always("Создано копий бесед: {n}") },

  messagesMoved: {
    1: "Перемещено в «{title}»",
    one: "{n} сообщение перемещено в «{title}»",
    few: "{n} сообщения перемещены в «{title}»",
    many: "{n} сообщений перемещено в «{title}»",
  },
  moveTogether: {
    one: "{n} связанное сообщение (ответ, продолжение или объединение) переместится вместе с ним, чтобы ничего не разделилось.",
    few: "{n} связанных сообщения (ответы, продолжения или объединения) переместятся вместе с ним, чтобы ничего не разделилось.",
    many: texts.moveTogetherNote,
  },

  messagesCombined: {
    one: "Объединено {n} сообщение",
    few: "Объединено {n} сообщения",
    many: "Объединено {n} сообщений",
  },
  combinedFrom: {
    one: "Объединяет {n} сообщение",
    few: "Объединяет {n} сообщения",
    many: "Объединяет {n} сообщений",
  },
  combineAtLeast: {
    one: "Выберите хотя бы {n} сообщение.",
    few: "Выберите хотя бы {n} сообщения.",
    many: "Выберите хотя бы {n} сообщений.",
  },
  combineAtMost: {
    one: "Можно объединить до {n} сообщения за раз.",
    few: "Можно объединить до {n} сообщений за раз.",
    many: "Можно объединить до {n} сообщений за раз.",
  },

  heaviestSummary: always(texts.storageHeaviestSummary),
  restored: {
    one: "Будут восстановлены {n} беседа и {messages}. На этом устройстве ничего не перезаписывается.",
    few: "Будут восстановлены {n} беседы и {messages}. На этом устройстве ничего не перезаписывается.",
    many: "Будет восстановлено {n} бесед и {messages}. На этом устройстве ничего не перезаписывается.",
  },
  rebuilt: {
    one: REBUILT.ru("{n} беседа ({messages}) будет собрана"),
    few: REBUILT.ru("{n} беседы ({messages}) будут собраны"),
    many: REBUILT.ru("{n} бесед ({messages}) будут собраны"),
  },
});

/**
 * Japanese has the single category `other`, so each of these forms must also read well with 1, as
 * "1件の返信" does. A key 1 is added where one thing is worded differently: a moved message says only
 * where it went, without a count. The counter after {n} belongs to the noun, 枚 for photos, 本 for
 * videos and 件 for many other things, so a form cannot be copied to another noun unchanged. With
 * one form only, `rebuilt` is written out whole instead of being put together from parts.
 */
export const jaCounts: CountedTexts<"ja"> = (texts) => ({
  messages: { other: texts.trashMessages },
  replies: { other: "{n}件の返信" },
  edits: { other: "{n}件の編集" },
  photos: { other: "{n}枚の写真" },
  videos: { other: "{n}本の動画" },
  gifs: { other: "{n}件のGIF" },
  files: { other: texts.shareIntoFiles },
  documents: { other: "{n}件の書類" },
  photosAndVideos: { 1: "1件の写真または動画", other: texts.shareIntoPhotos },
  attachments: { other: "{n}件の添付ファイル" },
  storedItems: { other: texts.storageHeaviestItems },
  results: { other: texts.revealSearchCount },
  suggestions: { other: "{n}件の候補" },
  daysWithMessages: { other: "メッセージのある日数：{n}日" },

  messagesSelected: { other: texts.trashSelectedCount },
  conversationsSelected: { other: texts.trashSelectedCount },
  charactersSelected: { other: texts.excerptSelectedCount },

  deleteMessages: { other: "{n}件のメッセージを削除しますか？" },
  messagesDeleted: { 1: texts.messageDeleted, other: "{n}件のメッセージを削除しました" },
  deleteConversations: { other: "{n}件の会話を削除しますか？" },
  eraseConversations: { 1: texts.trashDeleteNowQuestion, other: texts.trashDeleteSelectedQuestion },
  erasedInDays: { 1: texts.trashDayLeft, other: texts.trashDaysLeft },
  conversationsErased: { 1: texts.trashErased, other: "{n}件の会話を消去しました" },
  conversationsRestored: { 1: texts.trashRestored, other: "{n}件の会話を復元しました" },
  duplicateConversations: {
    1: texts.duplicateConversationQuestion,
    other: texts.duplicateConversationsQuestion,
  },
  conversationsDuplicated: { 1: texts.duplicatedAnnouncement, other: "{n}件の会話を複製しました" },

  messagesMoved: {
    1: "「{title}」に移動しました",
    other: "{n}件のメッセージを「{title}」に移動しました",
  },
  moveTogether: { other: texts.moveTogetherNote },

  messagesCombined: { other: "{n}件のメッセージを結合しました" },
  combinedFrom: { other: "結合元：{n}件のメッセージ" },
  combineAtLeast: { other: "メッセージを{n}件以上選んでください。" },
  combineAtMost: { other: "一度に結合できるメッセージは{n}件までです。" },

  heaviestSummary: { other: texts.storageHeaviestSummary },
  restored: { other: "{n}件の会話と{messages}を復元します。この端末のデータは上書きされません。" },
  rebuilt: {
    other:
      "このフォルダにはアプリの保存データがないため、{n}件の会話（{messages}）を閲覧用のファイルからテキストのみで再構成します。マーク、返信、結合、下書きは復元できません。この端末のデータは上書きされません。",
  },
});

/**
 * As in Japanese, `other` serves every count and 1 is listed only for wording of its own. The
 * measure word goes with the noun: 条 for messages and replies, 张 for photos, 个 for videos, files
 * and conversations, so "{n} 条回复" gives "1 条回复" and "5 条回复" without any change. These forms set
 * {n} off from the characters beside it with a space, which a new entry should keep. In
 * `photosAndVideos` the text for 1 has its number written in, and so needs no value for {n}.
 */
export const zhCounts: CountedTexts<"zh"> = (texts) => ({
  messages: { other: texts.trashMessages },
  replies: { other: "{n} 条回复" },
  edits: { other: "{n} 条已编辑" },
  photos: { other: "{n} 张照片" },
  videos: { other: "{n} 个视频" },
  gifs: { other: "{n} 个 GIF" },
  files: { other: texts.shareIntoFiles },
  documents: { other: "{n} 个文档" },
  photosAndVideos: { 1: "1 张照片或视频", other: texts.shareIntoPhotos },
  attachments: { other: "{n} 个附件" },
  storedItems: { other: texts.storageHeaviestItems },
  results: { other: texts.revealSearchCount },
  suggestions: { other: "{n} 条建议" },
  daysWithMessages: { other: "{n} 天有消息" },

  messagesSelected: { other: texts.trashSelectedCount },
  conversationsSelected: { other: texts.trashSelectedCount },
  charactersSelected: { other: texts.excerptSelectedCount },

  deleteMessages: { other: "删除 {n} 条消息？" },
  messagesDeleted: { 1: texts.messageDeleted, other: "{n} 条消息已删除" },
  deleteConversations: { other: "删除 {n} 个对话？" },
  eraseConversations: { 1: texts.trashDeleteNowQuestion, other: texts.trashDeleteSelectedQuestion },
  erasedInDays: { 1: texts.trashDayLeft, other: texts.trashDaysLeft },
  conversationsErased: { 1: texts.trashErased, other: "{n} 个对话已彻底清除" },
  conversationsRestored: { 1: texts.trashRestored, other: "{n} 个对话已恢复" },
  duplicateConversations: {
    1: texts.duplicateConversationQuestion,
    other: texts.duplicateConversationsQuestion,
  },
  conversationsDuplicated: { 1: texts.duplicatedAnnouncement, other: "已为 {n} 个对话创建副本" },

  messagesMoved: { 1: "已移动到“{title}”", other: "{n} 条消息已移动到“{title}”" },
  moveTogether: { other: texts.moveTogetherNote },

  messagesCombined: { other: "已合并 {n} 条消息" },
  combinedFrom: { other: "合并自 {n} 条消息" },
  combineAtLeast: { other: "请至少选择 {n} 条消息。" },
  combineAtMost: { other: "一次最多可合并 {n} 条消息。" },

  heaviestSummary: { other: texts.storageHeaviestSummary },
  restored: { other: "将恢复 {n} 个对话和 {messages}。此设备上的内容不会被覆盖。" },
  rebuilt: {
    other:
      "此文件夹中缺少已保存的应用数据，因此将根据可读文件重建 {n} 个对话（{messages}）：仅含文本。标记、回复、合并和草稿无法恢复。此设备上的内容不会被覆盖。",
  },
});
