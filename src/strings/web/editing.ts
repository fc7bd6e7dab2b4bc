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

/** For those who draw with keys. */
export const penTexts = webTexts({
  pen: { en: "Pen", es: "Lápiz", pt: "Caneta", ru: "Перо", ja: "ペン", zh: "画笔" },
  /** Follows the pen's place while it is down. */
  drawing: {
    en: "drawing",
    es: "dibujando",
    pt: "desenhando",
    ru: "рисует",
    ja: "描画中",
    zh: "正在绘制",
  },
  hint: {
    en: "Arrow keys move the pen, Space lowers and lifts it.",
    es: "Las flechas mueven el lápiz; Espacio lo baja y lo sube.",
    pt: "As setas movem a caneta; Espaço a baixa e a levanta.",
    ru: "Стрелки двигают перо, пробел опускает и поднимает.",
    ja: "矢印キーでペンを動かし、スペースキーで上げ下げします。",
    zh: "方向键移动画笔，空格键落笔或提笔。",
  },
});

export const trimTexts = webTexts({
  startStays: {
    en: "A part before the start stays in the video.",
    es: "Una parte anterior al inicio queda en el video.",
    pt: "Uma parte antes do início fica no vídeo.",
    ru: "Часть до начала останется в видео.",
    ja: "開始位置より前の一部が動画に残ります。",
    zh: "起点之前的一部分会留在视频里。",
  },
});
