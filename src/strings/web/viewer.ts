/*
 * Supplies two separate groups of texts, one about viewing, copying and deleting attachments or
 * documents, the other about taking back a caption change. Each group is a function: given a
 * language tag, it picks that language out of every entry, keeps the resulting record and returns
 * the same one next time. The two groups keep separate records, so asking for one builds nothing
 * of the other. In the caption group the texts follow an undo through its course: the offer with
 * its label and hint, the progress, then either success or failure.
 */
import { webTexts } from "../webTexts";

/**
 * Words in braces are returned as they stand, so the caller must replace them before showing the
 * text. With “2 photos” for `held`, the English reads “The whole message will be removed: 2
 * photos. This can’t be undone.” Japanese puts the same placeholder in brackets inside the
 * sentence, so each text has to stay one whole template and can't be joined from pieces. In
 * `copiedBeginning` every language but English quotes the export command by its label, and must
 * change when that label does. The order of languages within an entry doesn't matter, because they
 * are looked up by key.
 */
export const viewerTexts = webTexts({
  attachmentsAndText: {
    en: "{attachments} and the text",
    es: "{attachments} y el texto",
    pt: "{attachments} e o texto",
    ru: "{attachments} и текст",
    ja: "{attachments}とテキスト",
    zh: "{attachments}和文字",
  },
  deletesWholeMessage: {
    en: "The whole message will be removed: {held}. This can’t be undone.",
    es: "Se eliminará todo el mensaje: {held}. No se puede deshacer.",
    pt: "A mensagem inteira será removida: {held}. Não é possível desfazer.",
    ru: "Сообщение будет удалено целиком: {held}. Это действие нельзя отменить.",
    ja: "メッセージ全体（{held}）が削除されます。この操作は元に戻せません。",
    zh: "整条消息将被删除：{held}。此操作无法撤销。",
  },
  deletesOriginal: {
    en: "The original message will be removed: {held}. The text of the combined message stays. This can’t be undone.",
    es: "Se eliminará el mensaje original: {held}. El texto del mensaje combinado se conserva. No se puede deshacer.",
    pt: "A mensagem original será removida: {held}. O texto da mensagem combinada será mantido. Não é possível desfazer.",
    ru: "Исходное сообщение будет удалено: {held}. Текст объединённого сообщения останется. Это действие нельзя отменить.",
    ja: "元のメッセージ（{held}）が削除されます。結合したメッセージのテキストは残ります。この操作は元に戻せません。",
    zh: "原消息将被删除：{held}。合并后消息的文字会保留。此操作无法撤销。",
  },
  cannotDecode: {
    en: "This browser can’t show this attachment. Share it to open it in another app.",
    es: "Este navegador no puede mostrar este adjunto. Compártelo para abrirlo en otra app.",
    pt: "Este navegador não consegue mostrar este anexo. Compartilhe-o para abri-lo em outro app.",
    ru: "Этот браузер не может показать вложение. Поделитесь им, чтобы открыть в другом приложении.",
    ja: "このブラウザではこの添付ファイルを表示できません。共有して別のアプリで開いてください。",
    zh: "此浏览器无法显示该附件。请通过分享在其他应用中打开。",
  },
  copiedBeginning: {
    en: "Only the beginning of the document was copied. To get all of it, export its text.",
    es: "Solo se copió el comienzo del documento. Para tenerlo entero, usa “Exportar a Markdown”.",
    pt: "Só o início do documento foi copiado. Para ter tudo, use “Exportar Markdown”.",
    ru: "Скопировано только начало документа. Чтобы получить его целиком, нажмите «Экспорт в Markdown».",
    ja: "書類の先頭部分だけをコピーしました。全文が必要な場合は、「Markdownで書き出す」を使ってください。",
    zh: "只复制了文档的开头部分。如需全文，请使用“导出为 Markdown”。",
  },
  /** Follows the count of the selected characters. */
  goesOn: {
    en: "The document goes on after them.",
    es: "El documento continúa después.",
    pt: "O documento continua depois.",
    ru: "Документ на этом не заканчивается.",
    ja: "書類にはまだ続きがあります。",
    zh: "文档后面还有内容。",
  },
});

/** The banner after a caption was changed and nothing of its photo or video. */
export const captionChangeTexts = webTexts({
  text: {
    en: "Caption updated",
    es: "Descripción actualizada",
    pt: "Legenda atualizada",
    ru: "Подпись обновлена",
    ja: "キャプションを更新しました",
    zh: "说明已更新",
  },
  label: {
    en: "Undo caption update",
    es: "Deshacer actualización de la descripción",
    pt: "Desfazer atualização da legenda",
    ru: "Отменить обновление подписи",
    ja: "キャプションの更新を取り消す",
    zh: "撤销说明更新",
  },
  hint: {
    en: "Puts the caption back as it was",
    es: "Devuelve la descripción a como estaba",
    pt: "Devolve a legenda a como estava",
    ru: "Возвращает прежнюю подпись",
    ja: "キャプションを元に戻します",
    zh: "将说明恢复原样",
  },
  undoing: {
    en: "Restoring the caption",
    es: "Restaurando la descripción",
    pt: "Restaurando a legenda",
    ru: "Восстановление подписи",
    ja: "キャプションを元に戻しています",
    zh: "正在恢复说明",
  },
  undone: {
    en: "Caption restored",
    es: "Descripción restaurada",
    pt: "Legenda restaurada",
    ru: "Подпись восстановлена",
    ja: "キャプションを元に戻しました",
    zh: "已恢复说明",
  },
  failed: {
    en: "Couldn’t restore the caption",
    es: "No se pudo restaurar la descripción",
    pt: "Não foi possível restaurar a legenda",
    ru: "Не удалось восстановить подпись",
    ja: "キャプションを元に戻せませんでした",
    zh: "无法恢复说明",
  },
});
