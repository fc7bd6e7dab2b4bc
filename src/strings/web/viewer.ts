import { webTexts } from "../webTexts";

export const viewerTexts = webTexts({
  cannotDecode: {
    en: "This browser can’t show this attachment. Share it to open it in another app.",
    es: "Este navegador no puede mostrar este adjunto. Compártelo para abrirlo en otra app.",
    pt: "Este navegador não consegue mostrar este anexo. Compartilhe-o para abri-lo em outro app.",
    ru: "Этот браузер не может показать вложение. Поделитесь им, чтобы открыть в другом приложении.",
    ja: "このブラウザではこの添付ファイルを表示できません。共有して別のアプリで開いてください。",
    zh: "此浏览器无法显示该附件。请通过分享在其他应用中打开。",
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
