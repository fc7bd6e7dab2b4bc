import { message } from "../support/writing.ts";
import type { Walker } from "./walker.ts";

/** Words of the showcase's newest message. */
export const LAST = "still holds";

export async function openShowcase({ page, press }: Walker): Promise<void> {
  await press("button", /^Pinned, Lisbon in April/);
  await message(page, LAST).waitFor();
}

/** It has one message and a draft. */
export async function openShortConversation({ page, press }: Walker): Promise<void> {
  await press("button", /^Birthday speech/);
  await message(page, "canoe story").waitFor();
}
