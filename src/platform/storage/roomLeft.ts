import { dataWorker } from "../worker/dataWorker";

/** Whether the disk takes more. If not, it has just got back the megabyte that `room.ts` keeps in reserve. */
export async function hasRoom(): Promise<boolean> {
  try {
    await dataWorker().call(["room", "prove"], [], { QuotaExceededError: DOMException });
    return true;
  } catch {
    return false;
  }
}
