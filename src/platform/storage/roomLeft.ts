import { dataWorker } from "../worker/dataWorker";
import { isDataKept } from "./indexedStore";

/** Whether the disk takes more. If not, it has just got back the megabyte that `room.ts` keeps in reserve. */
export async function hasRoom(): Promise<boolean> {
  try {
    await dataWorker().call(["room", "prove"], [], { QuotaExceededError: DOMException });
    return true;
  } catch {
    return false;
  }
}

let hasRefusedFile = false;

/** To call when a file has found no room: something smaller may still fit. */
export function noteRefusedFile(): void {
  hasRefusedFile = true;
}

/** Whether people have reason to make room. */
export const isDiskFull = async (): Promise<boolean> => hasRefusedFile || !(await hasRoom());

/** For the page that owns the notebook. */
export const mayUseIndexedStores = async (): Promise<boolean> => (await isDataKept()) || (await hasRoom());
