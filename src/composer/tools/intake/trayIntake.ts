import { MAX_MESSAGE_ASSETS } from "@/domain";
import type { AssetSource } from "@/media/files/assetPaths";
import { showInTray } from "@/media/files/pictureChoice";
import { type Choice, type ImportAdapter, isStored } from "@/media/import/importOutcome";
import type { ChosenMedia, MediaSource } from "@/media/import/mediaImport";
import { chosenMedia } from "@/media/import/pickedMedia";
import { registerAbandoned, registerCandidate } from "@/media/import/registerImport";
import { type ArrivalOutcome, type ArrivalProblem, type ArrivingFile, arrivals } from "@/media/tray/arrivals";
import { attachmentTray } from "@/media/tray/attachmentTray";
import { announce } from "@/platform/announce";
import { isCodeUnavailable, missingCode } from "@/platform/lazyCode";
import type { AssetRepository } from "@/repositories/client";
import { countText } from "@/strings/counts";
import { currentAppLanguage } from "@/strings/language";
import { fillTemplate } from "@/strings/template";
import { importTexts } from "@/strings/web/import";
import { documentEntrance, type Entrance, mediaEntrance } from "./entrances";
import { showImportProblems } from "./importNotices";

/** The conversation in whose tray the files arrive, whatever is on the screen by then. */
export interface TrayTarget {
  assets: Pick<AssetRepository, "registerAsset" | "getAsset">;
  conversationId: string;
}

type Chosen = Pick<ArrivingFile, "name" | "onArrival">;

const roomInTray = (conversationId: string): number =>
  MAX_MESSAGE_ASSETS - attachmentTray.get(conversationId).length - arrivals.get(conversationId).length;

/** Learns what has come in by other ways, so that no file is kept twice. Answers what keeps the import out. */
async function prepare({ adapter }: Entrance<ImportAdapter<never>>): Promise<ArrivalProblem | null> {
  try {
    await (await adapter()).recover();
    return null;
  } catch (error) {
    return isCodeUnavailable(error) ? "provider_unavailable" : "recovery_failed";
  }
}

async function store<File extends Chosen>(
  { assets }: TrayTarget,
  { source, adapter }: Entrance<ImportAdapter<File>>,
  file: File,
  isWanted: () => boolean,
  allEnded: Promise<unknown>,
): Promise<ArrivalOutcome> {
  const outcome = await (await adapter()).importFile(file, isWanted);
  if (outcome.status === "error") return outcome.diskFull ? "disk_full" : outcome.code;
  const stored = outcome.status === "stale" ? outcome.abandoned : outcome.candidate;
  if (!stored) return null;
  if (!isWanted()) {
    await registerAbandoned(assets, source, stored);
    return null;
  }
  const asset = await registerCandidate(assets, source, stored);
  // The other photos are more urgent than its thumbnail.
  if (isStored(outcome) && outcome.trayPicture) void showInTray(asset, outcome.trayPicture, allEnded);
  return asset;
}

/** Has a screen reader say once that files are being copied, and once that they are there, however many they are. */
function announceArrivals(source: AssetSource, conversationId: string): () => void {
  if (arrivals.get(conversationId).length === 0)
    announce(currentAppLanguage().strings[source === "media" ? "mediaCopying" : "filesCopying"]);
  return () => {
    const count = attachmentTray.get(conversationId).length;
    if (count === 0 || arrivals.get(conversationId).length > 0) return;
    const { strings, tag } = currentAppLanguage();
    const attachments = countText(strings, "attachments", count);
    announce(fillTemplate(importTexts(tag).nowAttached, { attachments }));
  };
}

/** Brings in as many files as find room, and says why others don't arrive. Answers whether all have. */
async function take<File extends Chosen>(
  target: TrayTarget,
  entrance: Entrance<ImportAdapter<File>>,
  files: readonly File[],
): Promise<boolean> {
  const { conversationId } = target;
  const { source } = entrance;
  const taken = files.slice(0, Math.max(0, roomInTray(conversationId)));
  const announceEnd = announceArrivals(source, conversationId);
  const prepared = prepare(entrance);
  const ended: Promise<ArrivalOutcome[]> = arrivals.bring(
    conversationId,
    taken.map((file) => ({
      name: file.name,
      source,
      onArrival: file.onArrival,
      store: async (isWanted) => (await prepared) ?? store(target, entrance, file, isWanted, ended),
    })),
  );
  const outcomes = await ended;
  announceEnd();
  const problems = files.flatMap(({ name }, index) => {
    const outcome = index < taken.length ? outcomes[index] : "no_room";
    return typeof outcome === "string" ? [{ name, problem: outcome }] : [];
  });
  showImportProblems(source, problems);
  return problems.length === 0;
}

async function takeChoice<File extends Chosen>(
  target: TrayTarget,
  entrance: Entrance<ImportAdapter<File>>,
  choice: Choice<File>,
): Promise<void> {
  if (typeof choice === "string") showImportProblems(entrance.source, [{ problem: choice }]);
  else if (choice.length > 0) await take(target, entrance, choice);
}

/** Photos and videos that were pasted, taken, scanned or chosen in a panel. */
export const takeMedia = (target: TrayTarget, files: readonly ChosenMedia[]): Promise<boolean> =>
  take(target, mediaEntrance, files);

const pastedName = ({ type }: Blob) => `pasted.${type === "image/jpeg" ? "jpg" : type.replace("image/", "")}`;

export const takePasted = (target: TrayTarget, pictures: readonly Blob[]): Promise<boolean> =>
  takeMedia(
    target,
    pictures.map((picture) => chosenMedia(picture, pastedName(picture))),
  );

/** Has the person choose in a window of the system's. */
async function choose<File extends Chosen, Adapter extends ImportAdapter<File>>(
  target: TrayTarget,
  entrance: Entrance<Adapter>,
  select: (adapter: Adapter) => Promise<Choice<File>>,
): Promise<void> {
  // Before a photo is taken that nothing would keep.
  if (roomInTray(target.conversationId) <= 0)
    return showImportProblems(entrance.source, [{ problem: "no_room" }]);
  const adapter = entrance.adapter();
  try {
    // `await` would let the tap pass even without a promise.
    const choice = await (adapter instanceof Promise ? adapter.then(select) : select(adapter));
    void takeChoice(target, entrance, choice);
  } catch (error) {
    missingCode.emit(error);
  }
}

/** Opens the system's picker or camera: call it inside the tap. Settles when that has closed. */
export function chooseMedia(target: TrayTarget, source: MediaSource): Promise<void> {
  const several = roomInTray(target.conversationId) > 1;
  return choose(target, mediaEntrance, (media) => media.select(source, several));
}

/** The same for documents. */
export const chooseDocuments = (target: TrayTarget): Promise<void> =>
  choose(target, documentEntrance, (files) => files.select());
