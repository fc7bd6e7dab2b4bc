import type { ShareOutcome } from "../share";

/** Serves the calendar too, whose event leaves as a shared file. */
export const fakeShare = {
  tapUsedUp: false,
  outcome: "shared" as ShareOutcome,
  handed: [] as (string | File)[],
};

async function hand(content: string | File): Promise<ShareOutcome> {
  fakeShare.handed.push(content);
  return fakeShare.outcome;
}

export const shareText = hand;
export const shareFile = hand;
export const saveFile = hand;
export const sharingNeedsFreshTap = () => fakeShare.tapUsedUp;
