import { webTexts } from "../webTexts";

/**
 * An export shows one of the two running lines, for a conversation or for a document. `ready`
 * names neither, so the same line can end both.
 */
export const exportTexts = webTexts({
  running: {
    en: "Exporting the conversation…",
    es: "Exportando la conversación…",
    pt: "Exportando a conversa…",
    ru: "Экспорт беседы…",
    ja: "会話を書き出しています…",
    zh: "正在导出对话…",
  },
  runningDocument: {
    en: "Exporting the document…",
    es: "Exportando el documento…",
    pt: "Exportando o documento…",
    ru: "Экспорт документа…",
    ja: "書類を書き出しています…",
    zh: "正在导出文档…",
  },
  ready: {
    en: "The export is ready",
    es: "La exportación está lista",
    pt: "A exportação está pronta",
    ru: "Экспорт готов",
    ja: "書き出しが完了しました",
    zh: "导出已完成",
  },
});
