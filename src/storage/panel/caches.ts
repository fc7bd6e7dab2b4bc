/*
 * Measures and clears a list of caches behind one small interface. Both functions walk the sources
 * one after another and catch errors per source, so a broken one can't hide the rest. clearCaches
 * measures before and after, and hands the second measurement back so that the caller needn't read
 * again.
 */
import { diagnostics } from "@/diagnostics/diagnostics";
import { clearImageCaches, imageCacheBytes } from "@/media/files/imageCaches";
import { clearLinkPreviewCache, measureLinkPreviewCache } from "@/media/links/linkPreviewCache";
import { clearTemporaryFolders, temporaryFolderBytes } from "./temporaryFiles";

/** Something that the app makes again by itself when it needs it. */
export interface CacheSource {
  /**
   * Serves as the key in `bySource` and as the name in `failed`, so it must be unique in a list: a
   * second source with the same id would overwrite the first one's size.
   */
  id: string;
  labelKey: "cacheImages" | "cacheLinkPreviews" | "cacheTemporaryFiles";
  /** Only what `clear` frees. */
  measure(): number | Promise<number>;
  clear(): void | Promise<void>;
}

export const imageCache: CacheSource = {
  id: "images",
  labelKey: "cacheImages",
  measure: imageCacheBytes,
  clear: clearImageCaches,
};

export const linkPreviewCache: CacheSource = {
  id: "link-previews",
  labelKey: "cacheLinkPreviews",
  measure: measureLinkPreviewCache,
  clear: clearLinkPreviewCache,
};

/**
 * Covers the listed temporary folders, while the usage card counts the entire cache directory. Its
 * temporary slice can therefore stay above 0 after a clear.
 */
export const temporaryFilesCache: CacheSource = {
  id: "temporary-files",
  labelKey: "cacheTemporaryFiles",
  measure: temporaryFolderBytes,
  clear: clearTemporaryFolders,
};

export const CACHE_SOURCES: readonly CacheSource[] = [imageCache, linkPreviewCache, temporaryFilesCache];

export interface CacheMeasure {
  total: number;
  bySource: Record<string, number>;
}

/** Never rejects: a source that fails counts as empty. */
export async function measureCaches(sources = CACHE_SOURCES): Promise<CacheMeasure> {
  const measure: CacheMeasure = { total: 0, bySource: {} };
  for (const [position, source] of sources.entries()) {
    // Set before the try, so a source that throws still gets an entry of 0.
    let size = 0;
    try {
      const answer = await source.measure();
      // NaN, infinite and negative answers stay at 0; a single NaN would otherwise spoil the
      // total.
      if (Number.isFinite(answer) && answer > 0) size = answer;
    } catch (error) {
      diagnostics.report("cache_measure_failed", error, { source: position });
    }
    measure.bySource[source.id] = size;
    measure.total += size;
  }
  return measure;
}

/** Never rejects: a source that fails is named in `failed` and stops no other. */
export async function clearCaches(sources = CACHE_SOURCES) {
  const before = await measureCaches(sources);
  const failed: string[] = [];
  for (const [position, source] of sources.entries()) {
    try {
      await source.clear();
    } catch (error) {
      failed.push(source.id);
      diagnostics.report("cache_clear_failed", error, { source: position });
    }
  }
  const after = await measureCaches(sources);
  // Something may write to a cache in between: 10 bytes before and 12 after give 0 freed, not -2.
  return { freed: Math.max(0, before.total - after.total), failed, after };
}
