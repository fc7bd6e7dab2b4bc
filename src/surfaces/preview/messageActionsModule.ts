import { type OptionalModule, optionalModule } from "@/platform/modules";

// The native message menu and its preview window are switched off, whatever module is present.

export const NATIVE_CONTEXT_MENU_PROTOCOL = 1;

type Module = OptionalModule | null | undefined;

function offers(module: Module, ...names: string[]): boolean {
  const offered = module?.contextMenuCapabilities;
  return Array.isArray(offered) && names.every((name) => offered.includes(name));
}

const speaksProtocol = (module: Module) => module?.contextMenuProtocol === NATIVE_CONTEXT_MENU_PROTOCOL;

export function supportsNativeContextMenu(module: Module): boolean {
  return speaksProtocol(module) && offers(module, "preview-commit", "tap", "explicit-slots");
}

export const supportsEarlyChoose = (module: Module) => offers(module, "early-choose");

export function supportsPreviewWindow(
  module: Module,
): module is { cancelPreviewWindow(token: string): Promise<void> } {
  return (
    speaksProtocol(module) &&
    typeof module?.cancelPreviewWindow === "function" &&
    offers(module, "preview-window-commit", "preview-destination-slot")
  );
}

export const nativePreviewWindowAvailable = (): boolean => false;

/** Ends the preview window that belongs to the token, if there is one. Never rejects. */
export async function cancelPreviewWindow(token: string): Promise<void> {
  try {
    const module = optionalModule("OrvellineMessageActions");
    if (supportsPreviewWindow(module)) await module.cancelPreviewWindow(token);
  } catch {
    // The screen that it would have led to is gone or already shown.
  }
}
