/*
 * Tells the user that a calendar event was put in a file, and that setting its date and time is
 * left to them.
 */
import { webTexts } from "../webTexts";

export const calendarTexts = webTexts({
  inFile: {
    en: "The event is in a file. Open it, then set the date and time.",
    pt: "O evento está em um arquivo. Abra-o e depois ajuste a data e a hora.",
    es: "El evento está en un archivo. Ábrelo y luego ajusta la fecha y la hora.",
    zh: "日程已存为文件。请打开该文件，然后设置日期和时间。",
    ja: "予定はファイルに入っています。開いてから、日付と時刻を設定してください。",
    ru: "Событие записано в файл. Откройте его, затем укажите дату и время.",
  },
});
