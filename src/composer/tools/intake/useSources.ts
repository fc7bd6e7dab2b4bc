import { useState } from "react";
import { useIntegrationEnabled } from "@/message/integrations";
import { type NativeSystemCapability, supportsNativeSystemCapability } from "@/platform/build";

/** The browser can do it, and the person hasn't switched it off. */
function useSource(capability: NativeSystemCapability, integration: "photos" | "camera" | "files"): boolean {
  const [capable] = useState(
    () => supportsNativeSystemCapability(capability) && supportsNativeSystemCapability("app-files"),
  );
  return useIntegrationEnabled(integration) && capable;
}

/** Where attachments can come from. */
export function useSources() {
  return {
    photos: useSource("photos", "photos"),
    camera: useSource("camera-photo", "camera"),
    files: useSource("documents", "files"),
  };
}
