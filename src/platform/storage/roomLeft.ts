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

/** For the page that owns the notebook. */
export const mayUseIndexedStores = async (): Promise<boolean> => (await isDataKept()) || (await hasRoom());
