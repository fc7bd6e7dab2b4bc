import { webTexts } from "../webTexts";

export const calendarTexts = webTexts({
  downloaded: {
    en: "Event downloaded. Open the file to add it to your calendar.",
    es: "Evento descargado. Abre el archivo para agregarlo a tu calendario.",
    pt: "Evento baixado. Abra o arquivo para adicioná-lo ao seu calendário.",
    ru: "Событие скачано. Откройте файл, чтобы добавить его в календарь.",
    ja: "予定をダウンロードしました。ファイルを開くとカレンダーに追加できます。",
    zh: "日程已下载。打开该文件即可添加到日历。",
  },
});
