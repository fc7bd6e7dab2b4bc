import { strToU8, zipSync } from "fflate";

export const wordRun = (text: string, properties = "") =>
  `<w:r><w:rPr>${properties}</w:rPr><w:t>${text}</w:t></w:r>`;

/** `content` is runs, or the plain text of one. */
export const wordParagraph = (content: string, properties = "") =>
  `<w:p><w:pPr>${properties}</w:pPr>${content.startsWith("<") ? content : wordRun(content)}</w:p>`;

export const wordStyle = (id: string) => `<w:pStyle w:val="${id}"/>`;

export const wordList = (level: number, id = 1) =>
  `<w:numPr><w:ilvl w:val="${level}"/><w:numId w:val="${id}"/></w:numPr>`;

/** Each cell is given as its paragraphs. */
export const wordTable = (...rows: string[][]) =>
  `<w:tbl>${rows.map((cells) => `<w:tr>${cells.map((cell) => `<w:tc>${cell}</w:tc>`).join("")}</w:tr>`).join("")}</w:tbl>`;

export function zipOf(entries: Record<string, string>): Uint8Array<ArrayBuffer> {
  const files = Object.entries(entries).map(([name, text]) => [name, strToU8(text)]);
  return new Uint8Array(zipSync(Object.fromEntries(files)));
}

export function wordFile(body: string, styles?: string): Uint8Array<ArrayBuffer> {
  return zipOf({
    "word/document.xml": `<?xml version="1.0"?><w:document><w:body>${body}</w:body></w:document>`,
    ...(styles === undefined ? {} : { "word/styles.xml": styles }),
  });
}

/** A copy of the zip whose directory claims this unpacked size for its last entry. */
export function withListedSize(zip: Uint8Array, size: number): Uint8Array<ArrayBuffer> {
  const copy = new Uint8Array(zip);
  const view = new DataView(copy.buffer);
  let entry = copy.length - 4;
  while (view.getUint32(entry, true) !== 0x02014b50) entry -= 1;
  view.setUint32(entry + 24, size, true);
  return copy;
}

/** A PDF of these numbered objects, the first of which is the catalogue. Each character stands for one byte. */
export function pdfOfObjects(objects: readonly string[], trailer = ""): Uint8Array<ArrayBuffer> {
  let file = "%PDF-1.4\n";
  let table = `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n`;
  for (const [index, object] of objects.entries()) {
    table += `${String(file.length).padStart(10, "0")} 00000 n \n`;
    file += `${index + 1} 0 obj\n${object}\nendobj\n`;
  }
  file += `${table}trailer\n<< /Size ${objects.length + 1} /Root 1 0 R ${trailer} >>\nstartxref\n${file.length}\n%%EOF\n`;
  return Uint8Array.from(file, (character) => character.charCodeAt(0));
}

export const pdfStream = (content: string, entries = "") =>
  `<< /Length ${content.length} ${entries} >>\nstream\n${content}\nendstream`;

/** A PDF whose pages hold these lines of ASCII text. */
export function pdfFile(pages: readonly (readonly string[])[], trailer?: string): Uint8Array<ArrayBuffer> {
  const kids = pages.map((_, index) => `${4 + 2 * index} 0 R`).join(" ");
  return pdfOfObjects(
    [
      "<< /Type /Catalog /Pages 2 0 R >>",
      `<< /Type /Pages /Count ${pages.length} /Kids [${kids}] /MediaBox [0 0 420 595] /Resources << /Font << /F 3 0 R >> >> >>`,
      "<< /Type /Font /Subtype /Type1 /BaseFont /Times-Roman >>",
      ...pages.flatMap((lines, index) => [
        `<< /Type /Page /Parent 2 0 R /Contents ${5 + 2 * index} 0 R >>`,
        pdfStream(`BT /F 14 Tf 18 TL 40 550 Td ${lines.map((line) => `(${line}) '`).join(" ")} ET`),
      ]),
    ],
    trailer,
  );
}

/** No password opens it, the empty one included. */
export function protectedPdfFile(): Uint8Array<ArrayBuffer> {
  const key = `<${"ab".repeat(32)}>`;
  const lock = `/Encrypt << /Filter /Standard /V 1 /R 2 /P -4 /O ${key} /U ${key} >> /ID [<01> <01>]`;
  return pdfFile([["Secret"]], lock);
}
