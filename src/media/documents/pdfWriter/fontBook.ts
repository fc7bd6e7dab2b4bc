import { create, type Font, type Glyph } from "fontkit";
import { isBold, type PdfTextRun } from "./pdfTextRun";

// Never .woff2: it gives blank pages whose text still extracts.
const FILES = import.meta.glob<string>(
  [
    "/node_modules/@fontsource/inter/files/*-{latin,latin-ext,cyrillic,cyrillic-ext,greek,vietnamese}-{400,700}-normal.woff",
    "/node_modules/@fontsource/jetbrains-mono/files/*-{latin,latin-ext,cyrillic,greek}-400-normal.woff",
    "/node_modules/@fontsource/noto-sans-{jp,sc}/files/*-{japanese,chinese-simplified}-400-normal.woff",
    "/node_modules/@fontsource/noto-sans-{hebrew,thai,devanagari}/files/*-{hebrew,thai,devanagari}-400-normal.woff",
    "/node_modules/@fontsource/ibm-plex-sans-arabic/files/*-arabic-400-normal.woff",
  ],
  { eager: true, exhaustive: true, import: "default", query: "?url&no-inline" },
);

export interface Face {
  font: Font;
  bold: boolean;
  cjk: boolean;
}

interface Source {
  url: string;
  bold: boolean;
  /** The file is fetched only for a character that this matches. */
  only?: RegExp;
}

function source(family: string, subset: string, weight: number, only?: RegExp): Source {
  const url = FILES[`/node_modules/@fontsource/${family}/files/${family}-${subset}-${weight}-normal.woff`];
  return { url: url as string, bold: weight > 400, only };
}

const CJK = /[\p{sc=Han}\u3000-\u30FF\u31F0-\u33FF\uFF00-\uFFEF]/u;
const PICTURED = /\p{Emoji_Presentation}|[\uFE0F\u20E3]|\p{Emoji_Modifier}/u;
const INVISIBLE = /\p{Default_Ignorable_Code_Point}/gu;
export const RIGHT_TO_LEFT = /(?=\P{N})[\p{sc=Arabic}\p{sc=Hebrew}]/u;

const inter = (weight: number) =>
  ["latin", "cyrillic", "latin-ext", "greek", "vietnamese", "cyrillic-ext"].map((subset) =>
    source("inter", subset, weight),
  );
const REGULAR = inter(400);
const BOLD = inter(700);
const MONO = ["latin", "cyrillic", "latin-ext", "greek"].map((subset) =>
  source("jetbrains-mono", subset, 400),
);
const JAPANESE = source("noto-sans-jp", "japanese", 400, CJK);
const CHINESE = source("noto-sans-sc", "chinese-simplified", 400, CJK);
const OTHERS = [
  // It has a glyph for each letter. Others put letters together from parts, which readers of the PDF would copy.
  source("ibm-plex-sans-arabic", "arabic", 400, /\p{scx=Arabic}/u),
  source("noto-sans-hebrew", "hebrew", 400, /\p{scx=Hebrew}/u),
  source("noto-sans-thai", "thai", 400, /\p{scx=Thai}/u),
  source("noto-sans-devanagari", "devanagari", 400, /\p{scx=Devanagari}/u),
];

/** Readers of a PDF turn backward text round letter by letter, also the letters that one glyph stands for. */
const withLettersAsDrawn = (glyph: Glyph): Glyph =>
  glyph.codePoints.length > 1
    ? Object.create(glyph, { codePoints: { value: glyph.codePoints.toReversed() } })
    : glyph;

function openFace({ bold, only }: Source, bytes: Uint8Array): Face {
  const font = create(bytes) as Font;
  const cjk = only === CJK;
  // With ligatures "!=" would copy as "==". The writer's own option for this bypasses its cache.
  const features = { ...(!only && { calt: false, liga: false }), ...(cjk && { kern: false }) };
  const layout = font.layout.bind(font);
  font.layout = (text: string) => {
    // Left to itself the font would turn Arabic digits round as well.
    const rightToLeft = RIGHT_TO_LEFT.test(text);
    const run = layout(text, { ...features }, null, null, rightToLeft ? "rtl" : "ltr");
    if (rightToLeft) run.glyphs = run.glyphs.map(withLettersAsDrawn);
    return run;
  };
  return { font, bold, cjk };
}

/** A grapheme as it is written, and the face that holds it; without one it becomes a picture. */
export interface Choice {
  text: string;
  face: Face | null;
}

export type FontBook = ReturnType<typeof createFontBook>;

/** Finds a font for each grapheme, and fetches a file only when a grapheme asks for it. */
export function createFontBook(fetchFont: (url: string) => Promise<Uint8Array>) {
  const faces = new Map<Source, Face | null>();
  const choices = new Map<string, Choice>();

  async function faceOf(source: Source): Promise<Face | null> {
    if (!faces.has(source)) {
      // Offline a font may be out of reach; its characters are then drawn as pictures.
      const bytes = await fetchFont(source.url).catch(() => null);
      faces.set(source, bytes && openFace(source, bytes));
    }
    return faces.get(source) ?? null;
  }

  async function search(grapheme: string, run: PdfTextRun, japanese: boolean): Promise<Choice> {
    const visible = grapheme.replace(INVISIBLE, "");
    if (visible !== "" && PICTURED.test(grapheme)) return { text: grapheme, face: null };
    const cjk = japanese ? [JAPANESE, CHINESE] : [CHINESE, JAPANESE];
    for (const source of [...(run.mono ? MONO : []), ...(isBold(run) ? BOLD : REGULAR), ...cjk, ...OTHERS]) {
      if (source.only && !source.only.test(grapheme)) continue;
      const face = await faceOf(source);
      const holdsAll = [...visible].every((point) =>
        face?.font.hasGlyphForCodePoint(point.codePointAt(0) as number),
      );
      // Joiners decide the shapes of Arabic and Devanagari letters, also where the font has no glyph for them.
      if (holdsAll) return { text: source.only ? grapheme : visible, face };
    }
    return /^\p{Zs}$/u.test(grapheme) && grapheme !== " "
      ? search(" ", run, japanese)
      : { text: grapheme, face: null };
  }

  /** One choice for each grapheme. Han characters take Japanese shapes when `japanese` is set. */
  return async function choose(graphemes: string[], run: PdfTextRun, japanese: boolean): Promise<Choice[]> {
    const style = String(+run.mono + 2 * +isBold(run) + 4 * +japanese);
    const chosen: Choice[] = [];
    for (const grapheme of graphemes) {
      let choice = choices.get(style + grapheme);
      if (!choice) {
        choice = await search(grapheme, run, japanese);
        choices.set(style + grapheme, choice);
      }
      chosen.push(choice);
    }
    return chosen;
  };
}
