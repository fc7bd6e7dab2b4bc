/*
 * Takes one file through the page's real file system: copied with a digest, moved over an existing
 * file, then removed with its folder.
 */
import { md5 } from "hash-wasm";
import { expect, test } from "vitest";
import { CACHE_URI, fileUri } from "./addresses";
import { fileSystem } from "./pageFiles";

// Only 9,000,000 exceeds the 8,388,608 bytes above which writing and digesting are separate worker
// calls.
test.each([0, 3_000_000, 9_000_000])(
  "%i bytes are copied, digested, moved over a file and removed",
  async (size) => {
    // A period of 251 shares no factor with power-of-two chunks, so swapped chunks change the
    // digest.
    const bytes = Uint8Array.from({ length: size }, (_, index) => index % 251);
    const folder = fileUri(CACHE_URI, crypto.randomUUID());
    const [from, to] = [fileUri(folder, "deep", "a b#1"), fileUri(folder, "target")];
    const digest = await md5(bytes);
    expect(await fileSystem.copyWithDigest(new Blob([bytes]), from)).toEqual({ size, md5: digest });
    await fileSystem.write(to, "before");
    await fileSystem.move(from, to);
    expect(await fileSystem.sizes([from, to])).toEqual([null, size]);
    expect(await md5(new Uint8Array(await ((await fileSystem.read(to)) as File).arrayBuffer()))).toBe(digest);
    await fileSystem.remove(folder);
    expect(await fileSystem.exists(folder)).toBe(false);
  },
);
