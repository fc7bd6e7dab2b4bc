import { copyStorageNow, Storage } from "@/platform/storage/keyValue";
import { ASSET_SOURCES, type AssetSource } from "../files/assetPaths";

// Which kinds of files are being copied. The marks beside the files don't say so for sure: a browser that dies as a
// whole loses those of its last second.

const KEY = "composer-copying";

function read(): string {
  try {
    return Storage.getItemSync(KEY) ?? "";
  } catch {
    return "";
  }
}

const leftOver = read();
let stored = leftOver;
let copying = "";

function store(): void {
  if (copying === stored) return;
  stored = copying;
  try {
    if (copying) Storage.setItemSync(KEY, copying);
    else Storage.removeItemSync(KEY);
    copyStorageNow();
  } catch {
    // The copying goes on.
  }
}

export function noteCopying(sources: readonly AssetSource[]): void {
  copying = ASSET_SOURCES.filter((source) => sources.includes(source)).join();
  store();
}

/** The kinds of files that the last page was copying when it ended. The next page won't hear of them. */
export function takeCutOff(): AssetSource[] {
  store();
  return ASSET_SOURCES.filter((source) => leftOver.split(",").includes(source));
}
