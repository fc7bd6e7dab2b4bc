import type { Plugin } from "vite";

/** What no release can open. To load it late isn't enough: the offline set takes every chunk. */
const LEFT_OUT = [
  "/src/labs/",
  "/src/testing/",
  "/src/repositories/development/",
  "/src/media/editing/stage/",
  "/src/media/viewer/seamless/",
];

/** Fails the build when a bundle holds a module that is only for developers. */
export function leftOutOfRelease(): Plugin {
  return {
    name: "left-out-of-release",
    apply: "build",
    generateBundle(_options, bundle) {
      const strays = Object.values(bundle)
        .flatMap((file) => (file.type === "chunk" ? file.moduleIds : []))
        .filter((id) => LEFT_OUT.some((folder) => id.includes(folder)));
      if (strays.length === 0) return;
      this.error(
        `The release holds code for developers. Load it by import() behind __DEVELOPMENT_BUILD__:\n${strays.join("\n")}`,
      );
    },
  };
}
