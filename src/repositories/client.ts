// The door through which the page reaches the data. Nothing exported here may bring SQL with it.
export { collectOrphanAssets, ORPHAN_GRACE_MS, type OrphanCollection } from "./assets/collection";
export type * from "./assets/records";
export type { AssetRepository } from "./assets/repository";
export type * from "./decoration/records";
export type { PlanFeatures } from "./decoration/repository";
