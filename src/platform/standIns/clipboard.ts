/**
 * While `denied` is set, a copy returns false and leaves `text` alone, and a read gives "".
 */
export const clipboardStandIn = { text: "", denied: false };

export async function copyText(text: string): Promise<boolean> {
  if (!clipboardStandIn.denied) clipboardStandIn.text = text;
  return !clipboardStandIn.denied;
}

export async function readText(): Promise<string> {
  return clipboardStandIn.denied ? "" : clipboardStandIn.text;
}
