import { listen } from "@/lib/listen";

/** The old copy command, filled through its event so that neither the focus nor the selection moves. */
function copyByCommand(text: string): boolean {
  let filled = false;
  const fill = (event: ClipboardEvent) => {
    event.clipboardData?.setData("text/plain", text);
    event.preventDefault();
    event.stopPropagation();
    filled = event.clipboardData !== null;
  };
  const stop = listen(globalThis.window, "copy", fill, { capture: true });
  try {
    return document.execCommand("copy") && filled;
  } catch {
    return false;
  } finally {
    stop();
  }
}

/** Replaces the clipboard's content and answers whether it worked. Call it inside the press. Never rejects. */
export async function copyText(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text);
    return true;
  } catch {
    return copyByCommand(text);
  }
}

/** The clipboard's plain text; "" when it is empty or can't be read. */
export async function readText(): Promise<string> {
  try {
    return await navigator.clipboard.readText();
  } catch {
    return "";
  }
}

/**
 * Whether the person has forbidden every reading, so that none is asked about again. Only Chromium keeps such an answer:
 * other browsers don't know the permission, and ask each time.
 */
export async function isReadingBlocked(): Promise<boolean> {
  try {
    const { state } = await navigator.permissions.query({ name: "clipboard-read" as PermissionName });
    return state === "denied";
  } catch {
    return false;
  }
}
