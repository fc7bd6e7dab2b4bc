import { MAX_MESSAGE_ASSETS } from "@/domain";
import type { AssetSource } from "@/media/files/assetPaths";
import type { ImportAdapter } from "@/media/import/importOutcome";
import { registerAbandoned } from "@/media/import/registerImport";
import { takeCutOff } from "@/media/tray/copyingNote";
import { isCodeUnavailable, whenLoaded } from "@/platform/lazyCode";
import type { AssetRepository } from "@/repositories/client";
import { showImportProblems } from "./importNotices";

/** Where files of one kind come into the notebook. */
export interface Entrance<Adapter> {
  source: AssetSource;
  /** Stands outside the first script. No promise once it is there: a picker opens only inside the tap. */
  adapter(): Adapter | Promise<Adapter>;
}

function createEntrance<Adapter>(source: AssetSource, load: () => Promise<Adapter>): Entrance<Adapter> {
  let loaded: Adapter | undefined;
  return {
    source,
    adapter: () =>
      loaded ??
      whenLoaded(load()).then((adapter) => {
        loaded = adapter;
        return adapter;
      }),
  };
}

export const mediaEntrance = createEntrance(
  "media",
  async () => (await import("@/media/import/systemMedia")).systemMedia,
);
export const documentEntrance = createEntrance(
  "documents",
  async () => (await import("@/media/import/systemDocuments")).systemDocuments,
);

type Registry = Pick<AssetRepository, "registerAsset">;

async function findProblem(
  { source, adapter }: Entrance<ImportAdapter<never>>,
  wasCutOff: boolean,
  assets: Registry,
) {
  const ending = (interrupted: boolean) => (interrupted ? "interrupted" : null);
  try {
    const { candidates, interrupted } = await (await adapter()).recover();
    if (!wasCutOff) return ending(interrupted);
    // The last ones may have been stored and got no row, and nothing else would ever remove them.
    const latest = candidates.sort((a, b) => b.importedAt - a.importedAt).slice(0, MAX_MESSAGE_ASSETS);
    for (const candidate of latest) await registerAbandoned(assets, source, candidate);
    return ending(true);
  } catch (error) {
    // Code that didn't arrive has found nothing amiss, and the next import loads it anew.
    return isCodeUnavailable(error) ? ending(wasCutOff) : "recovery_failed";
  }
}

let recovered = false;

/** Clears up after imports that the last page didn't finish, and says so. Only the first call does anything. */
export function recoverImports(assets: Registry): void {
  if (recovered) return;
  recovered = true;
  const cutOff = takeCutOff();
  for (const entrance of [mediaEntrance, documentEntrance]) {
    void findProblem(entrance, cutOff.includes(entrance.source), assets).then(
      (problem) => problem && showImportProblems(entrance.source, [{ problem }]),
    );
  }
}
