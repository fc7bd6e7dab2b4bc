import { webTexts } from "../webTexts";

/** The corners of a crop, for those who move them with keys. */
export const cornerTexts = webTexts({
  tl: {
    en: "Top left corner",
    es: "Esquina superior izquierda",
    pt: "Canto superior esquerdo",
    ru: "Левый верхний угол",
    ja: "左上の角",
    zh: "左上角",
  },
  tr: {
    en: "Top right corner",
    es: "Esquina superior derecha",
    pt: "Canto superior direito",
    ru: "Правый верхний угол",
    ja: "右上の角",
    zh: "右上角",
  },
  bl: {
    en: "Bottom left corner",
    es: "Esquina inferior izquierda",
    pt: "Canto inferior esquerdo",
    ru: "Левый нижний угол",
    ja: "左下の角",
    zh: "左下角",
  },
  br: {
    en: "Bottom right corner",
    es: "Esquina inferior derecha",
    pt: "Canto inferior direito",
    ru: "Правый нижний угол",
    ja: "右下の角",
    zh: "右下角",
  },
});
