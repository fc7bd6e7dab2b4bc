import { webTexts } from "../webTexts";

export const pictureTexts = webTexts({
  /** For a picture that was chosen as a cover or a background. */
  cannotShow: {
    en: "This picture can’t be shown here. Choose another one.",
    es: "Esta imagen no se puede mostrar aquí. Elige otra.",
    pt: "Esta imagem não pode ser mostrada aqui. Escolha outra.",
    ru: "Это изображение нельзя показать здесь. Выберите другое.",
    ja: "この画像はここでは表示できません。別の画像を選んでください。",
    zh: "此图片无法在这里显示。请选择其他图片。",
  },
});
