import type { OptionalModule } from "../modules";

/** The modules that are present, by name; none at first. */
export const modulesStandIn = new Map<string, OptionalModule>();

export const optionalModule = (name: string) => modulesStandIn.get(name) ?? null;
