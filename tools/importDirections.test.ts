/*
 * Runs the real linter on a project of one file in a temporary folder, with a copy of biome.json,
 * and expects it to fail with the given advice.
 */
import { spawnSync } from "node:child_process";
import { copyFileSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { PROJECT } from "./builds.ts";

it.each([
  ["domain/rule.ts", "@/home/list", "down into src/domain/"],
  ["domain/rule.ts", "../home/list", "as @/folder"],
  ["home/list.ts", "@/repositories/open", "@/repositories/client"],
])("the linter refuses in %s an import of %s", (file, source, advice) => {
  const project = mkdtempSync(join(tmpdir(), "orvelline-lint-"));
  // Registered before anything is written, so the folder goes even when a later step throws.
  onTestFinished(() => rmSync(project, { recursive: true }));
  copyFileSync(join(PROJECT, "biome.json"), join(project, "biome.json"));
  mkdirSync(dirname(join(project, "src", file)), { recursive: true });
  writeFileSync(join(project, "src", file), `export { a } from "${source}";\n`);

  const biome = join(PROJECT, "node_modules/@biomejs/biome/bin/biome");
  // The temporary folder is no git repository, so that support is off; colour codes could split
  // the words looked for in stderr.
  const args = [biome, "lint", "--vcs-enabled=false", "--colors=off", "src"];
  const { status, stderr } = spawnSync(process.execPath, args, { cwd: project, encoding: "utf8" });
  expect(status).toBe(1);
  expect(stderr).toContain(advice);
});
