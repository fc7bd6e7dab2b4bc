import { webTexts } from "../webTexts";

/** For a tab whose notes may be lost, and for the app that takes its place. */
export const erasableTabTexts = webTexts({
  /** Stands for "{place}" on a phone. */
  toHomeScreen: {
    en: "to the Home Screen",
    pt: "à Tela de Início",
    es: "a la pantalla de inicio",
    zh: "主屏幕",
    ja: "ホーム画面",
    ru: "на экран «Домой»",
  },
  /** The same on a Mac. */
  toDock: {
    en: "to the Dock",
    pt: "ao Dock",
    es: "al Dock",
    zh: "程序坞",
    ja: "Dock",
    ru: "в Dock",
  },
  mayErase: {
    en: "Notes in the browser may be erased if you don’t open them for a week.",
    pt: "As notas no navegador podem ser apagadas se você não as abrir por uma semana.",
    es: "Las notas del navegador pueden borrarse si no las abres durante una semana.",
    zh: "浏览器中的笔记若一周未打开，可能会被清除。",
    ja: "ブラウザ内のノートは、1週間開かないと消去されることがあります。",
    ru: "Заметки в браузере могут быть стёрты, если не открывать их неделю.",
  },
  writeInApp: {
    en: "Before you write, add the app {place} from the browser’s share menu, and write there.",
    pt: "Antes de escrever, adicione o app {place} pelo menu de compartilhamento do navegador e escreva lá.",
    es: "Antes de escribir, agrega la app {place} desde el menú de compartir del navegador y escribe ahí.",
    zh: "开始记录前，请先从浏览器的分享菜单将应用添加到{place}，然后在那里记录。",
    ja: "書き始める前に、ブラウザの共有メニューからアプリを{place}に追加し、そこで書いてください。",
    ru: "Прежде чем писать, добавьте приложение {place} через меню «Поделиться» в браузере и пишите там.",
  },
  /** An iPhone's browser has such a menu, but the one that shows a link inside another app may lack the entry. */
  notInMenu: {
    en: "If the menu can’t add the app, open this address in Safari.",
    pt: "Se o menu não permitir adicionar o app, abra este endereço no Safari.",
    es: "Si el menú no permite agregar la app, abre esta dirección en Safari.",
    zh: "如果菜单中没有添加选项，请在 Safari 中打开此网址。",
    ja: "メニューに追加の項目がない場合は、このアドレスをSafariで開いてください。",
    ru: "Если меню не позволяет добавить приложение, откройте этот адрес в Safari.",
  },
  appKeeps: {
    en: "The app that you add {place} keeps its notes. To take these there, begin with “Save now”.",
    pt: "O app que você adiciona {place} não perde as notas. Para levar estas para lá, comece por “Salvar agora”.",
    es: "La app que agregas {place} no pierde sus notas. Para llevar estas ahí, empieza con “Guardar ahora”.",
    zh: "将应用添加到{place}后，其中的笔记会一直保留。要把笔记带过去，请先点按“立即保存”。",
    ja: "{place}に追加したアプリなら消えません。ノートを移すには、まず「今すぐ保存」を押してください。",
    ru: "Приложение, добавленное {place}, не теряет заметки. Чтобы перенести туда эти, начните с «Сохранить сейчас».",
  },
  /** Follows the sentences that say what became of the zip file. */
  nowMoveOver: {
    en: "Then add the app {place} from the browser’s share menu. Open it there, and restore the file before you write.",
    pt: "Depois adicione o app {place} pelo menu de compartilhamento do navegador. Abra-o lá e restaure o arquivo antes de escrever.",
    es: "Luego agrega la app {place} desde el menú de compartir del navegador. Ábrela ahí y restaura el archivo antes de escribir.",
    zh: "然后从浏览器的分享菜单将应用添加到{place}，在那里打开应用，先恢复该文件再开始记录。",
    ja: "次に、ブラウザの共有メニューからアプリを{place}に追加してください。そこで開き、書き始める前にファイルを復元してください。",
    ru: "Затем добавьте приложение {place} через меню «Поделиться» в браузере. Откройте его там и восстановите файл, прежде чем писать.",
  },
  /** In a window inside another app, such as a chat. */
  writeElsewhere: {
    en: "What you write here stays inside the app that opened this page. Open {address} in your phone’s own browser, and write there.",
    pt: "O que você escreve aqui fica dentro do app que abriu esta página. Abra {address} no navegador do seu celular e escreva lá.",
    es: "Lo que escribes aquí se queda dentro de la app que abrió esta página. Abre {address} en el navegador de tu teléfono y escribe ahí.",
    zh: "在这里记录的内容只会留在打开此页面的应用中。请在手机自带的浏览器中打开 {address}，并在那里记录。",
    ja: "ここで書いた内容は、このページを開いたアプリの中にしか残りません。スマートフォンの標準ブラウザで {address} を開き、そこで書いてください。",
    ru: "Написанное здесь остаётся в приложении, открывшем эту страницу. Откройте {address} в обычном браузере телефона и пишите там.",
  },
  /** That app may ignore downloads and folder pickers, and the page isn't told. */
  takeAlong: {
    en: "To take these notes there, save a copy. If that doesn’t work, copy their text.",
    pt: "Para levar estas notas para lá, salve uma cópia. Se não funcionar, copie o texto delas.",
    es: "Para llevar estas notas ahí, guarda una copia. Si no funciona, copia su texto.",
    zh: "要把这些笔记带过去，请保存一份副本。如果无法保存，请复制笔记的文字。",
    ja: "ノートを移すには、コピーを保存してください。保存できない場合は、文章をコピーしてください。",
    ru: "Чтобы перенести туда эти заметки, сохраните копию. Если не получится, скопируйте их текст.",
  },
  /** Follows the sentences that say what became of the zip file. */
  restoreElsewhere: {
    en: "Then restore it in your phone’s own browser, before you write there. If that asks for a folder, unzip the file first.",
    pt: "Depois restaure-o no navegador do seu celular, antes de escrever lá. Se ele pedir uma pasta, descompacte o arquivo antes.",
    es: "Luego restáuralo en el navegador de tu teléfono, antes de escribir ahí. Si te pide una carpeta, descomprime antes el archivo.",
    zh: "然后在手机自带的浏览器中恢复该文件，再开始记录。如果要求选择文件夹，请先解压该文件。",
    ja: "次に、スマートフォンの標準ブラウザでそのファイルを復元してから、書き始めてください。フォルダの選択を求められたら、先にファイルを解凍してください。",
    ru: "Затем восстановите его в обычном браузере телефона, прежде чем писать там. Если браузер просит папку, сначала распакуйте файл.",
  },
  wroteInBrowser: {
    en: "Have you written in the browser before? To bring those notes here, open Orvelline there and choose “Save now” under Storage. Then restore the zip file here, before you write.",
    pt: "Já escreveu no navegador? Para trazer essas notas, abra o Orvelline lá e escolha “Salvar agora” em Armazenamento. Depois restaure o arquivo zip aqui, antes de escrever.",
    es: "¿Ya escribiste en el navegador? Para traer esas notas, abre Orvelline ahí y elige “Guardar ahora” en Almacenamiento. Luego restaura aquí el archivo zip, antes de escribir.",
    zh: "以前在浏览器中记录过吗？要把那些笔记带过来，请在浏览器中打开 Orvelline，在“存储”中点按“立即保存”。然后在这里恢复该 zip 文件，再开始记录。",
    ja: "以前、ブラウザで書いたことがありますか？そのノートを移すには、ブラウザでOrvellineを開き、「ストレージ」の「今すぐ保存」を押します。次に、書き始める前に、ここでzipファイルを復元してください。",
    ru: "Уже писали в браузере? Чтобы перенести эти заметки, откройте там Orvelline и нажмите «Сохранить сейчас» в разделе «Хранилище». Затем восстановите zip-файл здесь, прежде чем писать.",
  },
});
