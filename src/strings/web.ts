/*
 * Holds the web's own texts with all their translations side by side, and turns them into one flat
 * table per language. A request names a language tag; the tag is resolved to one of the six
 * languages, and that language's table is built at the first request and handed out again
 * afterwards. The hook `useWebStrings` asks anew at each drawing of a component, so the repeated
 * request has to be cheap and its result stable. Unlike the tables that are loaded later, nothing
 * here waits: the texts and the lookup are synchronous.
 */
import { constantTable } from "./constantTable";
import { languageOfTag } from "./languageTag";
import type { LanguageId } from "./preferences";

/**
 * Texts that only the web needs. To add one, add an entry with all six languages. They are part of the first
 * script, because the pages of a failed start must speak without fetching anything.
 */
const WEB_TEXTS = {
  openElsewhereTitle: {
    en: "Orvelline is open elsewhere",
    pt: "O Orvelline está aberto em outro lugar",
    es: "Orvelline está abierto en otro lugar",
    zh: "Orvelline 已在别处打开",
    ja: "Orvellineは別の場所で開いています",
    ru: "Orvelline уже работает в другом окне",
  },
  openElsewhereBody: {
    en: "Your notebook is open in another tab or window. It works in one place at a time.",
    pt: "Seu caderno está aberto em outra aba ou janela. Ele só funciona em um lugar de cada vez.",
    es: "Tu cuaderno está abierto en otra pestaña o ventana. Solo funciona en un lugar a la vez.",
    zh: "你的笔记已在另一个标签页或窗口中打开，同一时间只能在一处使用。",
    ja: "ノートは別のタブまたはウインドウで開いています。同時に使えるのは1か所だけです。",
    ru: "Блокнот открыт в другой вкладке или окне. Одновременно он работает только в одном месте.",
  },
  copyFailed: {
    en: "Couldn’t copy. Allow this site to use the clipboard, then try again.",
    pt: "Não foi possível copiar. Permita que este site use a área de transferência e tente novamente.",
    es: "No se pudo copiar. Permite que este sitio use el portapapeles e inténtalo de nuevo.",
    zh: "无法复制。请允许此网站使用剪贴板，然后重试。",
    ja: "コピーできませんでした。このサイトにクリップボードの使用を許可してから、もう一度試してください。",
    ru: "Не удалось скопировать. Разрешите этому сайту доступ к буферу обмена и повторите попытку.",
  },
  useHere: {
    en: "Use here",
    pt: "Usar aqui",
    es: "Usar aquí",
    zh: "在此使用",
    ja: "ここで使う",
    ru: "Открыть здесь",
  },
  otherTabSilentBody: {
    en: "The other tab isn’t answering. Close it and your notebook will open here.",
    pt: "A outra aba não responde. Feche-a e seu caderno abrirá aqui automaticamente.",
    es: "La otra pestaña no responde. Ciérrala y tu cuaderno se abrirá aquí automáticamente.",
    zh: "另一个标签页没有响应。请将其关闭，笔记会自动在这里打开。",
    ja: "もう一方のタブが応答しません。そのタブを閉じると、ノートがここで自動的に開きます。",
    ru: "Другая вкладка не отвечает. Закройте её, и блокнот откроется здесь автоматически.",
  },
  introKeptTitle: {
    en: "Yours, and only yours.",
    pt: "Só suas, de mais ninguém.",
    es: "Tuyas y solo tuyas.",
    zh: "只属于你。",
    ja: "あなただけのもの。",
    ru: "Только для вас.",
  },
  introKeptBody: {
    en: "Your conversations are kept in this browser. A copy in a folder of your own is still to come.",
    pt: "Suas conversas ficam neste navegador. A cópia em uma pasta sua chegará mais adiante.",
    es: "Tus conversaciones se guardan en este navegador. La copia en una carpeta tuya llegará más adelante.",
    zh: "你的对话保存在此浏览器中。复制到你自己文件夹的功能尚未推出。",
    ja: "会話はこのブラウザに保存されます。フォルダへのコピーは今後対応予定です。",
    ru: "Разговоры хранятся в этом браузере. Копия в вашей папке появится позже.",
  },
  introFolderBadge: {
    en: "Later",
    pt: "No futuro",
    es: "Más adelante",
    zh: "尚未推出",
    ja: "今後対応",
    ru: "Позже",
  },
  insecureTitle: {
    en: "This address isn’t secure",
    pt: "Este endereço não é seguro",
    es: "Esta dirección no es segura",
    zh: "此地址不安全",
    ja: "このアドレスは安全ではありません",
    ru: "Этот адрес не защищён",
  },
  insecureBody: {
    en: "Browsers let Orvelline keep your notes only at a secure address. Open it over https, or on localhost.",
    pt: "Os navegadores só deixam o Orvelline guardar suas notas em um endereço seguro. Abra-o por https ou em localhost.",
    es: "Los navegadores solo permiten que Orvelline guarde tus notas en una dirección segura. Ábrelo con https o en localhost.",
    zh: "浏览器只允许 Orvelline 在安全的地址下保存笔记。请通过 https 或 localhost 打开。",
    ja: "Orvellineがメモを保存するには、安全なアドレスが必要です。httpsまたはlocalhostで開いてください。",
    ru: "Orvelline может хранить заметки только при защищённом соединении. Откройте приложение по https или на localhost.",
  },
  storeUnavailableTitle: {
    en: "Orvelline can’t keep notes here",
    pt: "O Orvelline não pode guardar notas aqui",
    es: "Orvelline no puede guardar notas aquí",
    zh: "Orvelline 无法在这里保存笔记",
    ja: "ここではメモを保存できません",
    ru: "Здесь нельзя хранить заметки",
  },
  storeUnavailableBody: {
    en: "This may be a private window, or site data may be blocked. Open Orvelline in a regular window, or allow this site to store data, then try again.",
    pt: "Esta janela pode ser anônima, ou os dados do site podem estar bloqueados. Abra o Orvelline em uma janela normal ou permita que este site armazene dados e tente novamente.",
    es: "Puede que esta ventana sea privada o que los datos del sitio estén bloqueados. Abre Orvelline en una ventana normal o permite que este sitio guarde datos e inténtalo de nuevo.",
    zh: "这可能是无痕窗口，或网站数据已被阻止。请在普通窗口中打开 Orvelline，或允许此网站存储数据，然后重试。",
    ja: "プライベートウインドウで開いているか、サイトデータがブロックされている可能性があります。通常のウインドウでOrvellineを開くか、このサイトにデータの保存を許可してから、もう一度試してください。",
    ru: "Возможно, это приватное окно или данные сайта заблокированы. Откройте Orvelline в обычном окне или разрешите сайту хранить данные и повторите попытку.",
  },
  unsupportedTitle: {
    en: "This browser is too old",
    pt: "Este navegador é muito antigo",
    es: "Este navegador es demasiado antiguo",
    zh: "浏览器版本过旧",
    ja: "このブラウザには対応していません",
    ru: "Этот браузер устарел",
  },
  unsupportedBody: {
    en: "Orvelline needs a newer browser to keep your notes safe. Update this one, or open Orvelline in another.",
    pt: "O Orvelline precisa de um navegador mais recente para guardar suas notas com segurança. Atualize este ou use outro.",
    es: "Orvelline necesita un navegador más reciente para guardar tus notas de forma segura. Actualiza este o usa otro.",
    zh: "Orvelline 需要较新的浏览器才能安全地保存笔记。请更新此浏览器，或换一个浏览器打开。",
    ja: "メモを安全に保存するには、新しいブラウザが必要です。ブラウザを更新するか、別のブラウザでOrvellineを開いてください。",
    ru: "Чтобы надёжно хранить заметки, Orvelline нужен более новый браузер. Обновите этот или воспользуйтесь другим.",
  },
  storeFullTitle: {
    en: "This device is full",
    pt: "Este aparelho está sem espaço",
    es: "Este dispositivo no tiene espacio",
    zh: "此设备的存储空间已满",
    ja: "この端末の空き容量がありません",
    ru: "На устройстве нет места",
  },
  storeFullBody: {
    en: "Orvelline needs a little room to start. Free up some space, but don’t clear this site’s data: your notes are kept there.",
    pt: "O Orvelline precisa de um pouco de espaço para iniciar. Libere espaço, mas não apague os dados deste site: suas notas ficam neles.",
    es: "Orvelline necesita algo de espacio para iniciarse. Libera espacio, pero no borres los datos de este sitio: ahí se guardan tus notas.",
    zh: "Orvelline 需要一点空间才能启动。请释放一些空间，但不要清除此网站的数据：你的笔记保存在其中。",
    ja: "起動するには少し空き容量が必要です。容量を空けてください。ノートが保存されているため、このサイトのデータは消去しないでください。",
    ru: "Для запуска нужно немного места. Освободите его, но не удаляйте данные этого сайта: в них хранятся ваши заметки.",
  },
  storeStoppedTitle: {
    en: "Orvelline stopped unexpectedly",
    pt: "O Orvelline parou inesperadamente",
    es: "Orvelline se detuvo inesperadamente",
    zh: "Orvelline 意外停止",
    ja: "Orvellineが予期せず停止しました",
    ru: "Работа Orvelline прервалась",
  },
  storeStoppedBody: {
    en: "Everything that was saved is safe on this device. Start again to keep writing.",
    pt: "Tudo o que foi salvo está seguro neste aparelho. Reinicie o app para continuar escrevendo.",
    es: "Todo lo guardado está a salvo en este dispositivo. Reinicia la app para seguir escribiendo.",
    zh: "已保存的内容都安全地留在此设备上。请重新启动应用以继续记录。",
    ja: "保存済みの内容はこの端末に残っています。続けるにはアプリを再起動してください。",
    ru: "Всё сохранённое осталось на этом устройстве. Перезапустите приложение, чтобы продолжить.",
  },
  startAgain: {
    en: "Start again",
    pt: "Reiniciar",
    es: "Reiniciar",
    zh: "重新启动",
    ja: "再起動",
    ru: "Перезапустить",
  },
  newVersionReady: {
    en: "A new version is ready",
    pt: "Nova versão disponível",
    es: "Nueva versión disponible",
    zh: "新版本已就绪",
    ja: "新しいバージョンを利用できます",
    ru: "Доступна новая версия",
  },
  updateNow: {
    en: "Update now",
    pt: "Atualizar agora",
    es: "Actualizar ahora",
    zh: "立即更新",
    ja: "今すぐ更新",
    ru: "Обновить",
  },
  draftNotSaved: {
    en: "Couldn’t save your draft. This device may be full. Your text stays here and we’ll keep trying.",
    pt: "Não foi possível salvar seu rascunho. O aparelho pode estar cheio. Seu texto continua aqui, e vamos tentar de novo.",
    es: "No se pudo guardar tu borrador. Puede que el dispositivo esté lleno. Tu texto sigue aquí y lo seguiremos intentando.",
    zh: "无法保存草稿，设备空间可能已满。文字仍保留在这里，我们会继续尝试保存。",
    ja: "下書きを保存できませんでした。端末の空き容量が足りない可能性があります。テキストはここに残したまま、保存を再試行します。",
    ru: "Не удалось сохранить черновик. Возможно, на устройстве нет места. Текст останется здесь, а мы продолжим попытки.",
  },
  ok: { en: "OK", pt: "OK", es: "Aceptar", zh: "好", ja: "OK", ru: "ОК" },
  moreActions: {
    en: "More actions",
    pt: "Mais ações",
    es: "Más acciones",
    zh: "更多操作",
    ja: "その他の操作",
    ru: "Другие действия",
  },
  tryAnotherWord: {
    en: "Check the spelling or try another word.",
    pt: "Confira a grafia ou tente outra palavra.",
    es: "Revisa la ortografía o prueba otra palabra.",
    zh: "请检查输入，或换个词试试。",
    ja: "入力を確かめるか、別の言葉を試してください。",
    ru: "Проверьте написание или введите другое слово.",
  },
  tryAnotherFilter: {
    en: "Turn off a filter to see more.",
    pt: "Desative um filtro para ver mais.",
    es: "Desactiva un filtro para ver más.",
    zh: "关闭筛选条件以查看更多内容。",
    ja: "フィルタを外すと、ほかの項目も表示されます。",
    ru: "Отключите фильтр, чтобы увидеть больше.",
  },
  trashUnfinished: {
    en: "Couldn’t finish. Some conversations are still in the Recycle Bin. Try again.",
    pt: "Não foi possível concluir. Algumas conversas ainda estão na Lixeira. Tente novamente.",
    es: "No se pudo terminar. Algunas conversaciones siguen en la Papelera. Inténtalo de nuevo.",
    zh: "未能全部完成。部分对话仍在回收站中，请重试。",
    ja: "完了できませんでした。一部の会話がゴミ箱に残っています。もう一度試してください。",
    ru: "Не удалось завершить. Часть бесед осталась в корзине. Повторите попытку.",
  },
} satisfies Record<string, Record<LanguageId, string>>;

/**
 * Taken from the entries themselves, so a new text is known to its users as soon as it is added,
 * and a misspelled name does not compile. This depends on the `satisfies` above: it checks that
 * every entry has all the languages but leaves the entry names as they are. A type annotation in
 * its place would widen the names to any string.
 */
export type WebStringKey = keyof typeof WEB_TEXTS;
/**
 * The shape for one language: where the entries above have a record of six texts under `useHere`,
 * this has just the one string. It is the same type for each language, so a component need not
 * know which one it got. It is read-only because all callers share the object.
 */
export type WebStringTable = Readonly<Record<WebStringKey, string>>;

/**
 * Filled language by language as they are asked for, so a visitor who stays with one language has
 * only that table built. `Partial` says that a language may not have its table yet. Entries are
 * not removed or renewed; the texts are constants, so a table cannot go out of date while the page
 * is open. It holds six tables at most.
 */
const tables: Partial<Record<LanguageId, WebStringTable>> = {};

/**
 * Makes a new object at every call. Go through `webStringsForLanguageTag` instead of calling this
 * directly, or the promise of one instance per language is lost. It needs no fallback for an
 * absent translation, since the check on the entries demands a text in every language.
 */
function tableIn(language: LanguageId): WebStringTable {
  // Picks one language out of each entry and keeps the order of the entries. For "pt" the entry
  // `useHere` with its six texts becomes the pair "useHere" and "Usar aqui".
  const entries = Object.entries(WEB_TEXTS).map(([key, texts]) => [key, texts[language]]);
  // The compiler loses the exact key names on the way through the pairs, so the type is stated
  // here again. It is true as long as the pairs come from all of `WEB_TEXTS`; filtering some out
  // above would make the type promise texts that are not there, without any complaint from the
  // compiler.
  return constantTable<WebStringTable>(Object.fromEntries(entries));
}

/** The web's texts for a language tag, always the same instance for the same language. */
export function webStringsForLanguageTag(tag?: string | null): WebStringTable {
  // The tag is resolved before the lookup, so tags that stand for the same language share one
  // table instead of each getting their own. An absent or null tag takes the same path, and the
  // language for it is chosen by `languageOfTag`.
  const language = languageOfTag(tag);
  // The right side runs only while the language has no table. The first request for "ja" builds
  // and stores it, the second finds it and skips `tableIn`. As nothing here is asynchronous, two
  // requests cannot both build the same table.
  tables[language] ??= tableIn(language);
  // Returning the stored object, not a copy, lets callers compare tables by identity: with the
  // same language, a React dependency list that contains the table sees no change between two
  // drawings.
  return tables[language];
}
