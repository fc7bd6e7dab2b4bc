import { readdir, readFile, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { promisify } from "node:util";
import { brotliCompress, constants, gzip } from "node:zlib";

const COMPRESSIBLE = /\.(html|m?js|css|json|webmanifest|wasm|svg|txt|bcmap|pfb|icc)$/;
/** The highest quality makes the files a tenth smaller and the build many seconds longer. */
const BROTLI = { params: { [constants.BROTLI_PARAM_QUALITY]: 9 } };

/** Node compresses on four threads. A file that waits for one already holds megabytes. */
const AT_ONCE = 4;

/** Less isn't worth a file: some web hosts take only a thousand. */
const WORTHWHILE_BYTES = 500;

/** Writes a ".br" and a ".gz" beside each file of a build that gains from it; the server hands those out. */
export async function compressBuild(folder: string): Promise<void> {
  const names = (await readdir(folder, { recursive: true })).filter((name) => COMPRESSIBLE.test(name));
  const waiting = names.values();
  const compressRest = async () => {
    for (const name of waiting) {
      const file = join(folder, name);
      const bytes = await readFile(file);
      const forms = { br: await promisify(brotliCompress)(bytes, BROTLI), gz: await promisify(gzip)(bytes) };
      for (const [ending, packed] of Object.entries(forms)) {
        if (bytes.length - packed.length >= WORTHWHILE_BYTES) await writeFile(`${file}.${ending}`, packed);
      }
    }
  };
  await Promise.all(Array.from({ length: AT_ONCE }, compressRest));
}
