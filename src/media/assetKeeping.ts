import type { AssetKeeping } from "@/shell/maintenance";
import { storedTrayAssetIds } from "./tray/trayRecords";

/** Nothing imports attachments yet, so no asset has a file. */
const deleteAssetBytesStandIn = () => {};

export const assetKeeping: AssetKeeping = {
  deleteAssetBytes: deleteAssetBytesStandIn,
  stagedAssetIds: storedTrayAssetIds,
};
