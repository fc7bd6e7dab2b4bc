import { webTexts } from "../webTexts";

export const permissionTexts = webTexts({
  camera: {
    en: "Your browser keeps this permission. Tap the icon beside the address, or open the browser’s site settings, and allow the camera for Orvelline. Then come back here.",
    pt: "Esta permissão fica no navegador. Toque no ícone ao lado do endereço, ou abra as configurações do site no navegador, e permita a câmera para o Orvelline. Depois volte aqui.",
    es: "Este permiso lo guarda el navegador. Toca el icono junto a la dirección, o abre la configuración del sitio en el navegador, y permite la cámara para Orvelline. Luego vuelve aquí.",
    zh: "此权限由浏览器管理。请轻点网址旁的图标，或打开浏览器的网站设置，允许 Orvelline 使用相机，然后返回这里。",
    ja: "この許可はブラウザが管理しています。アドレスの横のアイコンをタップするか、ブラウザのサイト設定を開いて、Orvellineにカメラを許可してから戻ってください。",
    ru: "Это разрешение хранит браузер. Нажмите на значок рядом с адресом или откройте настройки сайта в браузере и разрешите Orvelline доступ к камере. Затем вернитесь сюда.",
  },
  photos: {
    en: "Recent photos come from a folder that you choose under Integrations, Photos. Your browser keeps the permission to read it: tap the icon beside the address, or open the browser’s site settings.",
    pt: "As fotos recentes vêm de uma pasta que você escolhe em Integrações, Fotos. A permissão de leitura fica no navegador: toque no ícone ao lado do endereço ou abra as configurações do site.",
    es: "Las fotos recientes vienen de una carpeta que eliges en Integraciones, Fotos. El permiso de lectura lo guarda el navegador: toca el icono junto a la dirección o abre la configuración del sitio.",
    zh: "最近的照片来自你在“集成”的“照片”中选择的文件夹。读取权限由浏览器管理：请轻点网址旁的图标，或打开浏览器的网站设置。",
    ja: "最近の写真は、「連携」の「写真」で選んだフォルダから表示されます。読み取りの許可はブラウザが管理しています。アドレスの横のアイコンをタップするか、ブラウザのサイト設定を開いてください。",
    ru: "Недавние фото берутся из папки, которую вы выбираете в разделе «Интеграции», «Фото». Разрешение на чтение хранит браузер: нажмите на значок рядом с адресом или откройте настройки сайта.",
  },
});
