/**
 * What the library fetches while it reads a file. It asks for each by a folder and its own name, so the build
 * keeps those names (tools/keptOnUse.ts). The fonts are only those whose licence lets us ship them.
 */

const folderOf = (files: Record<string, string>) =>
  new URL(".", new URL(Object.values(files)[0] as string, import.meta.url)).href;

/** The icons of notes and of attached files. */
export const PDF_ICON_FOLDER = folderOf(
  import.meta.glob("/node_modules/pdfjs-dist/legacy/web/images/annotation-*.svg", {
    query: "?url&no-inline",
    import: "default",
    eager: true,
    exhaustive: true,
  }),
);

export const PDF_DATA_FOLDERS = {
  cMapUrl: folderOf(
    import.meta.glob("/node_modules/pdfjs-dist/cmaps/*.bcmap", {
      query: "?url",
      import: "default",
      eager: true,
      exhaustive: true,
    }),
  ),
  standardFontDataUrl: folderOf(
    import.meta.glob("/node_modules/pdfjs-dist/standard_fonts/Foxit*.pfb", {
      query: "?url",
      import: "default",
      eager: true,
      exhaustive: true,
    }),
  ),
  // Without these decoders a scan draws blank, and nothing says so.
  wasmUrl: folderOf(
    import.meta.glob("/node_modules/pdfjs-dist/wasm/{jbig2,openjpeg,qcms_bg}.wasm", {
      query: "?url",
      import: "default",
      eager: true,
      exhaustive: true,
    }),
  ),
  iccUrl: folderOf(
    import.meta.glob("/node_modules/pdfjs-dist/iccs/*.icc", {
      query: "?url",
      import: "default",
      eager: true,
      exhaustive: true,
    }),
  ),
};
