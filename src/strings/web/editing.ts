/*
 * Wording for three editing tasks: cropping a picture, drawing with a pen and trimming a video.
 * The crop and pen texts put into words what is otherwise only seen, such as which corner is meant
 * or that the pen is down. The pen's hint names the arrow keys and Space in all six languages, so
 * a change of keys has to be made in each of them.
 */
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
    pt: "Use as setas para mover a caneta e a barra de espaço para abaixá-la e levantá-la.",
    ru: "Стрелки двигают перо, пробел опускает и поднимает.",
    ja: "矢印キーでペンを動かし、スペースキーで上げ下げします。",
    zh: "方向键移动画笔，空格键落笔或提笔。",
  },
});

/**
 * Prepares the user for a video that begins slightly earlier than the start they chose. It speaks
 * of the start alone and gives no length for the extra part.
 */
export const trimTexts = webTexts({
  startStays: {
    en: "A little from before your start will still be seen in the video.",
    es: "En el video aún se verá un poco de lo anterior al inicio elegido.",
    pt: "Um pouco do que vem antes do início escolhido ainda aparecerá no vídeo.",
    ru: "В видео ещё будет видно немного того, что было до выбранного начала.",
    ja: "選んだ開始位置の少し前の部分も、動画に映ります。",
    zh: "视频中仍会看到所选起点之前的少许画面。",
  },
});
