/*
 * Explains how to give back access to the camera or to recent photos when the page cannot do so
 * itself. Both texts send the user to the browser's site settings or to the icon beside the
 * address.
 */
import { webTexts } from "../webTexts";

/**
 * `photos` first says where the pictures come from, since a browser user has picked a folder for
 * them. It quotes the names Integrations and Photos in each language, so if those labels are
 * renamed in the app, these sentences must follow or they lead nowhere.
 */
export const permissionTexts = webTexts({
  camera: {
    en: "Only your browser can change this. Allow the camera in its site settings, or with the icon beside the address.",
    pt: "Só o navegador pode mudar isto. Permita a câmera nas configurações do site ou pelo ícone ao lado do endereço.",
    es: "Solo el navegador puede cambiar esto. Permite la cámara en la configuración del sitio o con el ícono junto a la dirección.",
    zh: "此权限只能在浏览器中更改。请在浏览器的网站设置中允许使用相机，或通过网址旁的图标允许。",
    ja: "この許可はブラウザでのみ変更できます。ブラウザのサイト設定か、アドレスの横のアイコンから、カメラを許可してください。",
    ru: "Это разрешение можно изменить только в браузере. Разрешите доступ к камере в настройках сайта или через значок рядом с адресом.",
  },
  photos: {
    en: "Recent photos come from a folder that you choose under Integrations, Photos. To allow it again, open the browser’s site settings, or tap the icon beside the address.",
    pt: "As fotos recentes vêm de uma pasta que você escolhe em Integrações, Fotos. Para permitir o acesso de novo, abra as configurações do site no navegador ou toque no ícone ao lado do endereço.",
    es: "Las fotos recientes vienen de una carpeta que eliges en Integraciones, Fotos. Para volver a permitir el acceso, abre la configuración del sitio en el navegador o toca el ícono junto a la dirección.",
    zh: "最近的照片来自你在“集成”的“照片”中选择的文件夹。如需重新允许访问，请打开浏览器的网站设置，或轻点网址旁的图标。",
    ja: "最近の写真は、「連携」の「写真」で選んだフォルダから表示されます。もう一度許可するには、ブラウザのサイト設定を開くか、アドレスの横のアイコンをタップしてください。",
    ru: "Недавние фото берутся из папки, которую вы выбираете в разделе «Интеграции», «Фото». Чтобы снова разрешить доступ, откройте настройки сайта в браузере или нажмите на значок рядом с адресом.",
  },
});
