import type { OptionalModule } from "../modules";

/** The modules that are present, by name; none at first. */
export const fakeModules = new Map<string, OptionalModule>();

export const optionalModule = (name: string) => fakeModules.get(name) ?? null;
