import { useStore } from "@/lib/useStore";
import { assetUri, onPayloadPresence, type StoredAsset } from "./assetFiles";

/** `assetUri`, followed: it turns null when a look-up finds the payload missing. */
export function useAssetUri(asset: StoredAsset | null): string | null {
  return useStore({ subscribe: onPayloadPresence, getSnapshot: () => asset && assetUri(asset) });
}
