import { useEffect } from "react";
import { useStore } from "@/lib/useStore";
import { fontStates, loadFont } from "@/platform/fonts";
import type { FontAssets } from "./appFonts";

/** Loads the fonts that aren't loaded yet. An empty map is loaded at once. */
export function useFonts(assets: FontAssets): [loaded: boolean, error: boolean] {
  useEffect(() => {
    for (const [name, sources] of Object.entries(assets)) loadFont(name, sources);
  }, [assets]);
  const names = Object.keys(assets);
  const loaded = useStore(fontStates, (states) => names.every((name) => states.get(name) === "loaded"));
  const error = useStore(fontStates, (states) => names.some((name) => states.get(name) === "failed"));
  return [loaded, error];
}
