import { openWebAddress } from "@/platform/links";

/** Opens a web address beside the app. Call it inside the press; it never fails. */
export async function openLink(address: string): Promise<void> {
  openWebAddress(address);
}
