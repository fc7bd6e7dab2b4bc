/*
 * Compares what `countText` says in six languages with expected texts spelled out per language.
 * Each language brings its real table, its expected texts in the notation of `Said`, and a map
 * from sample counts to the form each one takes. One test per language goes through every key with
 * every sample count, expands the notation into a plain sentence and compares. The form comes from
 * that map and not from `Intl.PluralRules`, so the expectation doesn't lean on the rule that
 * `countText` uses.
 */
import { expect, test } from "vitest";
import { type CountKey, countText } from "./counts";
import type { LanguageId } from "./preferences";
import type { StringTable } from "./table";
import { en } from "./tables/en";
import { es } from "./tables/es";
import { ja } from "./tables/ja";
import { pt } from "./tables/pt";
import { ru } from "./tables/ru";
import { zh } from "./tables/zh";

/**
 * "#" is the count, and of "[reply|replies]" the form that goes with it. What stands before "=" is said for exactly
 * one. Of a long text only the part around the count is given, between two "…".
 */
type Said = Record<CountKey, string>;

/**
 * The first form goes with 1, the second with 0 and 2: `messages` gives "0 messages", "1 message"
 * and "2 messages". In `rebuilt` the choice spans noun, verb and pronoun, because "is" and "its"
 * have to change together with "conversation".
 */
const ENGLISH: Said = {
  messages: "# [message|messages]",
  replies: "# [reply|replies]",
  edits: "# edited",
  photos: "# [photo|photos]",
  videos: "# [video|videos]",
  gifs: "# [GIF|GIFs]",
  files: "# [file|files]",
  documents: "# [doc|docs]",
  photosAndVideos: "# [photo or video|photos and videos]",
  attachments: "# [attachment|attachments]",
  storedItems: "# [item|items]",
  results: "# [result|results]",
  suggestions: "# [suggestion|suggestions]",
  daysWithMessages: "# [day|days] with messages this month",
  messagesSelected: "# selected",
  conversationsSelected: "# selected",
  charactersSelected: "# [character|characters] selected",
  deleteMessages: "Delete # [message|messages]?",
  messagesDeleted: "Message deleted=# messages deleted",
  deleteConversations: "Delete # [conversation|conversations]?",
  eraseConversations: "…Erase [this conversation|# conversations] for good? This…",
  erasedInDays: "Erased tomorrow=Erased in # days",
  conversationsErased: "Conversation erased=# conversations erased",
  conversationsRestored: "Conversation restored=# conversations restored",
  duplicateConversations: "Duplicate conversation?=Duplicate # conversations?",
  conversationsDuplicated: "Conversation duplicated=# conversations duplicated",
  messagesMoved: "Moved to “X”=# messages moved to “X”",
  moveTogether: "…# linked [message|messages] (…",
  messagesCombined: "Combined # [message|messages]",
  combinedFrom: "Combined from # [message|messages]",
  combineAtLeast: "Choose at least # [message|messages].",
  combineAtMost: "You can combine up to # [message|messages] at once.",
  heaviestSummary: "9 MB in # [conversation|conversations]",
  restored: "…# [conversation|conversations] and 7 messages will be restored.…",
  rebuilt:
    "…so [1 conversation (7 messages) is rebuilt from its|the # conversations (7 messages) are rebuilt from their] readable…",
};

/**
 * Participles agree here where English has one word, so `edits` needs a choice. The two texts for
 * a selection differ in gender, "seleccionados" for messages and "seleccionadas" for
 * conversations, so one can't be reused for the other. `rebuilt` has two choices around a fixed
 * part, and the same count decides both: with 1, "1 conversación (7 mensajes) se reconstruye".
 */
const SPANISH: Said = {
  messages: "# [mensaje|mensajes]",
  replies: "# [respuesta|respuestas]",
  edits: "# [editado|editados]",
  photos: "# [foto|fotos]",
  videos: "# [video|videos]",
  gifs: "# [GIF|GIFs]",
  files: "# [archivo|archivos]",
  documents: "# [documento|documentos]",
  photosAndVideos: "# [foto o video|fotos y videos]",
  attachments: "# [adjunto|adjuntos]",
  storedItems: "# [elemento|elementos]",
  results: "# [resultado|resultados]",
  suggestions: "# [sugerencia|sugerencias]",
  daysWithMessages: "# [día|días] con mensajes este mes",
  messagesSelected: "# [seleccionado|seleccionados]",
  conversationsSelected: "# [seleccionada|seleccionadas]",
  charactersSelected: "# [carácter seleccionado|caracteres seleccionados]",
  deleteMessages: "¿Eliminar # [mensaje|mensajes]?",
  messagesDeleted: "Mensaje eliminado=# mensajes eliminados",
  deleteConversations: "¿Eliminar # [conversación|conversaciones]?",
  eraseConversations: "…¿Borrar [esta conversación|# conversaciones] para siempre? No…",
  erasedInDays: "Se borrará mañana=Se borrará en # días",
  conversationsErased: "Conversación borrada=# conversaciones borradas",
  conversationsRestored: "Conversación restaurada=# conversaciones restauradas",
  duplicateConversations: "¿Duplicar conversación?=¿Duplicar # conversaciones?",
  conversationsDuplicated: "Conversación duplicada=# conversaciones duplicadas",
  messagesMoved: "Movido a “X”=# mensajes movidos a “X”",
  moveTogether: "…# [mensaje vinculado|mensajes vinculados] (…",
  messagesCombined: "Combinaste # [mensaje|mensajes]",
  combinedFrom: "Combinación de # [mensaje|mensajes]",
  combineAtLeast: "Elige al menos # [mensaje|mensajes].",
  combineAtMost: "Puedes combinar hasta # [mensaje|mensajes] a la vez.",
  heaviestSummary: "9 MB en # [conversación|conversaciones]",
  restored: "…# [conversación|conversaciones] y 7 mensajes se restaurarán.…",
  rebuilt:
    "…así que [1 conversación|las # conversaciones] (7 mensajes) [se reconstruye|se reconstruyen] a partir…",
};

/**
 * Zero takes the singular here, which is why the part after "=" still needs a choice where Spanish
 * has a fixed plural. For `messagesDeleted`, 0 gives "0 mensagem excluída", 1 gives "Mensagem
 * excluída" and 2 gives "2 mensagens excluídas".
 */
const PORTUGUESE: Said = {
  messages: "# [mensagem|mensagens]",
  replies: "# [resposta|respostas]",
  edits: "# [editada|editadas]",
  photos: "# [foto|fotos]",
  videos: "# [vídeo|vídeos]",
  gifs: "# [GIF|GIFs]",
  files: "# [arquivo|arquivos]",
  documents: "# [documento|documentos]",
  photosAndVideos: "# [foto ou vídeo|fotos e vídeos]",
  attachments: "# [anexo|anexos]",
  storedItems: "# [item|itens]",
  results: "# [resultado|resultados]",
  suggestions: "# [sugestão|sugestões]",
  daysWithMessages: "# [dia|dias] com mensagens neste mês",
  messagesSelected: "# [selecionada|selecionadas]",
  conversationsSelected: "# [selecionada|selecionadas]",
  charactersSelected: "# [caractere selecionado|caracteres selecionados]",
  deleteMessages: "Excluir # [mensagem|mensagens]?",
  messagesDeleted: "Mensagem excluída=# [mensagem excluída|mensagens excluídas]",
  deleteConversations: "Excluir # [conversa|conversas]?",
  eraseConversations:
    "Apagar esta conversa para sempre? Não é possível desfazer.=Apagar # [conversa|conversas] para sempre? Não é possível desfazer.",
  erasedInDays: "Será apagada amanhã=Será apagada em # [dia|dias]",
  conversationsErased: "Conversa apagada=# [conversa apagada|conversas apagadas]",
  conversationsRestored: "Conversa restaurada=# [conversa restaurada|conversas restauradas]",
  duplicateConversations: "Duplicar conversa?=Duplicar # [conversa|conversas]?",
  conversationsDuplicated: "Conversa duplicada=# [conversa duplicada|conversas duplicadas]",
  messagesMoved: "Movida para “X”=# [mensagem movida|mensagens movidas] para “X”",
  moveTogether: "…# [mensagem ligada|mensagens ligadas] (…",
  messagesCombined: "Você combinou # [mensagem|mensagens]",
  combinedFrom: "Combinação de # [mensagem|mensagens]",
  combineAtLeast: "Escolha pelo menos # [mensagem|mensagens].",
  combineAtMost: "Você pode combinar até # [mensagem|mensagens] de uma vez.",
  heaviestSummary: "9 MB em # [conversa|conversas]",
  restored: "…# [conversa|conversas] e 7 mensagens serão restauradas.…",
  rebuilt: "…então [# conversa|as # conversas] (7 mensagens) [é reconstruída|são reconstruídas] a partir…",
};

/**
 * The three places are "one", "few" and "many", in that order. The part before "=" serves the
 * count 1 alone, not the whole form "one": `messagesDeleted` gives "Сообщение удалено" for 1 but
 * "21 сообщение удалено" for 21. After "до" the noun is the same for few and many, so
 * `combineAtMost` repeats it. In `restored` the verb changes too: "Будет восстановлено 5 бесед".
 */
const RUSSIAN: Said = {
  messages: "# [сообщение|сообщения|сообщений]",
  replies: "# [ответ|ответа|ответов]",
  edits: "# [правка|правки|правок]",
  photos: "# фото",
  videos: "# видео",
  gifs: "# GIF",
  files: "# [файл|файла|файлов]",
  documents: "# [документ|документа|документов]",
  photosAndVideos: "1 фото или видео=# фото и видео",
  attachments: "# [вложение|вложения|вложений]",
  storedItems: "# [объект|объекта|объектов]",
  results: "# [результат|результата|результатов]",
  suggestions: "# [подсказка|подсказки|подсказок]",
  daysWithMessages: "# [день|дня|дней] с сообщениями в этом месяце",
  messagesSelected: "Выбрано: #",
  conversationsSelected: "Выбрано: #",
  charactersSelected: "Выделено символов: #",
  deleteMessages: "Удалить # [сообщение|сообщения|сообщений]?",
  messagesDeleted: "Сообщение удалено=# [сообщение удалено|сообщения удалены|сообщений удалено]",
  deleteConversations: "Удалить # [беседу|беседы|бесед]?",
  eraseConversations:
    "Удалить эту беседу навсегда? Это действие нельзя отменить.=Удалить # [беседу|беседы|бесед] навсегда? Это действие нельзя отменить.",
  erasedInDays: "Удалится завтра=Удалится через # дн.",
  conversationsErased: "Беседа удалена навсегда=# [беседа удалена|беседы удалены|бесед удалено] навсегда",
  conversationsRestored:
    "Беседа восстановлена=# [беседа восстановлена|беседы восстановлены|бесед восстановлено]",
  duplicateConversations: "Дублировать беседу?=Дублировать # [беседу|беседы|бесед]?",
  conversationsDuplicated: "Копия беседы создана=Создано копий бесед: #",
  messagesMoved: "Перемещено в «X»=# [сообщение перемещено|сообщения перемещены|сообщений перемещено] в «X»",
  moveTogether: "…# [связанное сообщение|связанных сообщения|связанных сообщений] (…",
  messagesCombined: "Объединено # [сообщение|сообщения|сообщений]",
  combinedFrom: "Объединяет # [сообщение|сообщения|сообщений]",
  combineAtLeast: "Выберите хотя бы # [сообщение|сообщения|сообщений].",
  combineAtMost: "Можно объединить до # [сообщения|сообщений|сообщений] за раз.",
  heaviestSummary: "9 MB, бесед: #",
  restored:
    "…[Будут восстановлены|Будут восстановлены|Будет восстановлено] # [беседа|беседы|бесед] и 7 сообщений.…",
  rebuilt: "…поэтому # [беседа|беседы|бесед] (7 сообщений) [будет собрана|будут собраны|будут собраны] из…",
};

/**
 * The noun has no plural, so there are no brackets; what varies is the counter after the number,
 * such as 件, 枚 or 本. The "=" still matters where one thing is worded differently: `erasedInDays`
 * gives "明日消去" for 1 and "2日後に消去" for 2.
 */
const JAPANESE: Said = {
  messages: "#件のメッセージ",
  replies: "#件の返信",
  edits: "#件の編集",
  photos: "#枚の写真",
  videos: "#本の動画",
  gifs: "#件のGIF",
  files: "#件のファイル",
  documents: "#件の書類",
  photosAndVideos: "1件の写真または動画=#件の写真と動画",
  attachments: "#件の添付ファイル",
  storedItems: "#件",
  results: "#件の結果",
  suggestions: "#件の候補",
  daysWithMessages: "メッセージのある日数：#日",
  messagesSelected: "#件を選択中",
  conversationsSelected: "#件を選択中",
  charactersSelected: "#文字を選択中",
  deleteMessages: "#件のメッセージを削除しますか？",
  messagesDeleted: "メッセージを削除しました=#件のメッセージを削除しました",
  deleteConversations: "#件の会話を削除しますか？",
  eraseConversations:
    "この会話を完全に消去しますか？この操作は元に戻せません。=#件の会話を完全に消去しますか？この操作は元に戻せません。",
  erasedInDays: "明日消去=#日後に消去",
  conversationsErased: "会話を消去しました=#件の会話を消去しました",
  conversationsRestored: "会話を復元しました=#件の会話を復元しました",
  duplicateConversations: "会話を複製しますか？=#件の会話を複製しますか？",
  conversationsDuplicated: "会話を複製しました=#件の会話を複製しました",
  messagesMoved: "「X」に移動しました=#件のメッセージを「X」に移動しました",
  moveTogether: "…つながっている#件のメッセージ（…",
  messagesCombined: "#件のメッセージを結合しました",
  combinedFrom: "結合元：#件のメッセージ",
  combineAtLeast: "メッセージを#件以上選んでください。",
  combineAtMost: "一度に結合できるメッセージは#件までです。",
  heaviestSummary: "#件の会話で 9 MB",
  restored: "…#件の会話と7件のメッセージを復元します。…",
  rebuilt: "…#件の会話（7件のメッセージ）を閲覧用のファイルから…",
};

/**
 * The measure word depends on the thing counted: 条 for messages, 张 for photos, 个 for files.
 * `photosAndVideos` changes it between its two halves, "1 张照片或视频" for one and "2 个照片和视频" for two.
 * The spaces around a number are part of the comparison.
 */
const CHINESE: Said = {
  messages: "# 条消息",
  replies: "# 条回复",
  edits: "# 条已编辑",
  photos: "# 张照片",
  videos: "# 个视频",
  gifs: "# 个 GIF",
  files: "# 个文件",
  documents: "# 个文档",
  photosAndVideos: "1 张照片或视频=# 个照片和视频",
  attachments: "# 个附件",
  storedItems: "# 项",
  results: "# 条结果",
  suggestions: "# 条建议",
  daysWithMessages: "# 天有消息",
  messagesSelected: "已选择 # 项",
  conversationsSelected: "已选择 # 项",
  charactersSelected: "已选择 # 个字符",
  deleteMessages: "删除 # 条消息？",
  messagesDeleted: "消息已删除=# 条消息已删除",
  deleteConversations: "删除 # 个对话？",
  eraseConversations: "彻底清除此对话？此操作无法撤销。=彻底清除 # 个对话？此操作无法撤销。",
  erasedInDays: "明天清除=# 天后清除",
  conversationsErased: "对话已彻底清除=# 个对话已彻底清除",
  conversationsRestored: "对话已恢复=# 个对话已恢复",
  duplicateConversations: "创建对话副本？=为 # 个对话创建副本？",
  conversationsDuplicated: "已创建对话副本=已为 # 个对话创建副本",
  messagesMoved: "已移动到“X”=# 条消息已移动到“X”",
  moveTogether: "…# 条关联消息（…",
  messagesCombined: "已合并 # 条消息",
  combinedFrom: "合并自 # 条消息",
  combineAtLeast: "请至少选择 # 条消息。",
  combineAtMost: "一次最多可合并 # 条消息。",
  heaviestSummary: "# 个对话共 9 MB",
  restored: "…将恢复 # 个对话和 7 条消息。…",
  rebuilt: "…重建 # 个对话（7 条消息）：仅含文本。…",
};

/** With each count, the place of its form. */
const TWO_FORMS = { 0: 1, 1: 0, 2: 1 };
/**
 * The texts that use this have no brackets, so the places are never looked up. The keys still say
 * which counts are tried, and 1 has to be among them for both sides of a "=" to be checked.
 */
const NO_FORMS = { 0: 0, 1: 0, 2: 0 };

/**
 * The type demands a row for every `LanguageId`. Russian needs more samples because the last
 * digits decide: 1 and 21 take the first form, 2 and 22 the second, but 11 takes the third, like 0
 * and 5, although it ends in 1.
 */
const LANGUAGES: Record<LanguageId, [StringTable, Said, Record<number, number>]> = {
  en: [en, ENGLISH, TWO_FORMS],
  es: [es, SPANISH, TWO_FORMS],
  pt: [pt, PORTUGUESE, { 0: 0, 1: 0, 2: 1 }],
  ru: [ru, RUSSIAN, { 0: 2, 1: 0, 2: 1, 5: 2, 11: 2, 21: 0, 22: 1 }],
  ja: [ja, JAPANESE, NO_FORMS],
  zh: [zh, CHINESE, NO_FORMS],
};

// The id fills "%s" and the tuple arrives whole as the second argument. A language is a single
// test: the first text that differs ends it, and the later ones aren't compared.
test.each(Object.entries(LANGUAGES))("every counted text agrees with its count in %s", (_, language) => {
  const [table, said, forms] = language;
  for (const [key, text] of Object.entries(said) as [CountKey, string][])
    for (const [count, form] of Object.entries(forms)) {
      // Without a "=", `forAny` falls back to the whole text, so one wording serves all counts.
      // The sign is therefore reserved and can't be part of a sentence.
      const [forOne = "", forAny = forOne] = text.split("=");
      // The keys of `forms` arrive as strings, hence the comparison with "1". Brackets are
      // resolved before "#" is filled, because `replace` with a string changes only the first
      // match and "#" can stand in more than one choice. Portuguese `rebuilt` with 2: "[#
      // conversa|as # conversas]" becomes "as # conversas", then "as 2 conversas". A missing form
      // leaves a gap in the expected text.
      const expected = (count === "1" ? forOne : forAny)
        .replace(/\[(.+?)\]/g, (_, choice: string) => choice.split("|")[form] ?? "")
        .replace("#", count);
      // The 7 differs from all sample counts, so a text that mixes up its two counts is noticed.
      // It goes through `countText` because the second count has a form of its own, "7 сообщений"
      // in Russian.
      const values = { title: "X", size: "9 MB", messages: countText(table, "messages", 7) };
      // Back to a number: `countText` tests for `=== 1`, which a string would never meet.
      const actual = countText(table, key, Number(count), values);
      // Only the part between the two marks has to occur in the text. `slice` drops the last
      // character whatever it is, so a partial text needs the mark at both ends.
      if (expected.startsWith("…")) expect(actual).toContain(expected.slice(1, -1));
      else expect(actual).toBe(expected);
    }
});
