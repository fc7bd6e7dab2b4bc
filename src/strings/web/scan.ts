import { webTexts } from "../webTexts";

/** A browser has no scanner that finds and straightens a page; pictures are chosen instead. */
export const scanTexts = webTexts({
  choosePages: {
    en: "Choose pictures of pages",
    pt: "Escolher imagens de páginas",
    es: "Elegir imágenes de páginas",
    zh: "选择页面图片",
    ja: "ページの画像を選択",
    ru: "Выбрать снимки страниц",
  },
  choosePagesHint: {
    en: "Opens the system picker. The pictures you choose join this scan as they are.",
    pt: "Abre o seletor do sistema. As imagens escolhidas entram nesta digitalização como estão.",
    es: "Abre el selector del sistema. Las imágenes que elijas se agregan a este escaneo tal como están.",
    zh: "打开系统选取器。所选图片将按原样加入本次扫描。",
    ja: "システムの選択画面を開きます。選んだ画像はそのままこのスキャンに追加されます。",
    ru: "Открывает системный выбор файлов. Выбранные снимки добавятся к этому скану без изменений.",
  },
  pagesLost: {
    en: "The scanned pages will be lost.",
    pt: "As páginas digitalizadas serão perdidas.",
    es: "Las páginas escaneadas se perderán.",
    zh: "扫描的页面将会丢失。",
    ja: "スキャンしたページは失われます。",
    ru: "Отсканированные страницы будут потеряны.",
  },
});
