import { spawn } from "node:child_process";
import { createHash } from "node:crypto";
import { once } from "node:events";
import {
  copyFileSync,
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { compressBuild } from "./compress.ts";

export const PROJECT = fileURLToPath(new URL("..", import.meta.url));
export const CACHE = join(PROJECT, "node_modules/.cache/orvelline");

/**
 * "release" is what people get. "instrumented" is as fast, but also has the development commands,
 * `globalThis.orvelline` and the pages of the benchmarks and the kill test.
 */
export type BuildKind = "release" | "instrumented";

export const BUILD_FOLDERS: Record<BuildKind, string> = {
  release: join(PROJECT, "dist"),
  instrumented: join(CACHE, "instrumented"),
};

export const TOOL_PAGE_FOLDERS = ["bench/pages", "e2e/pages"];

const INPUTS = [
  ...TOOL_PAGE_FOLDERS,
  "e2e/kills",
  "src",
  "public",
  "server/contentPolicy.ts",
  "tools",
  "index.html",
  "NOTICE",
  "vite.config.ts",
  "package-lock.json",
];

function filesAt(path: string): string[] {
  if (!existsSync(path)) return [];
  if (!statSync(path).isDirectory()) return /\.test\./.test(path) ? [] : [path];
  return readdirSync(path).flatMap((name) => filesAt(join(path, name)));
}

function fingerprint(): string {
  const hash = createHash("sha256");
  for (const file of INPUTS.flatMap((input) => filesAt(join(PROJECT, input))))
    hash.update(file).update(readFileSync(file));
  return hash.digest("hex");
}

function publishFile(file: string, place: string): void {
  if (!existsSync(place)) copyFileSync(file, place);
  else if (!readFileSync(file).equals(readFileSync(place))) {
    // Written in place, it could be handed out half. Another build may be at the same file.
    const next = `${place}.${process.pid}`;
    copyFileSync(file, next);
    renameSync(next, place);
  }
}

/** A host that only serves files answers the addresses of the app's screens with this copy of the page. */
const PAGE_FOR_OTHER_ADDRESSES = "404.html";

/**
 * Puts a finished build in the place of the last one, which a server may be handing out: file by file, so that none
 * is missing for a moment, and in the order of the alphabet, in which the assets come before what names them.
 */
function publish(build: string, folder: string): void {
  const names = (readdirSync(build, { recursive: true }) as string[]).sort();
  mkdirSync(folder, { recursive: true });
  for (const name of names) {
    const file = join(build, name);
    const place = join(folder, name);
    if (statSync(file).isDirectory()) mkdirSync(place, { recursive: true });
    else publishFile(file, place);
  }
  publishFile(join(build, "index.html"), join(folder, PAGE_FOR_OTHER_ADDRESSES));
  const kept = new Set([...names, PAGE_FOR_OTHER_ADDRESSES]);
  for (const name of readdirSync(folder, { recursive: true }) as string[])
    if (!kept.has(name)) rmSync(join(folder, name), { recursive: true, force: true });
}

function isRunning(pid: number): boolean {
  try {
    return process.kill(pid, 0);
  } catch (error) {
    return (error as NodeJS.ErrnoException).code === "EPERM";
  }
}

/** Each build has a folder of its own, named after its process. One that was stopped leaves it behind. */
function makeBuildFolder(): string {
  const folder = join(CACHE, `build-${process.pid}`);
  mkdirSync(CACHE, { recursive: true });
  for (const name of readdirSync(CACHE)) {
    const [, pid] = /^build-(.+)/.exec(name) ?? [];
    if (pid && !isRunning(Number(pid))) rmSync(join(CACHE, name), { recursive: true, force: true });
  }
  mkdirSync(folder, { recursive: true });
  return folder;
}

async function bundle(mode: string, folder: string): Promise<void> {
  const vite = join(PROJECT, "node_modules/vite/bin/vite.js");
  // Its lock would guard a folder that two builds share. It also delays Ctrl+C until the build is done.
  const args = [vite, "build", "--bypass-lock", "--mode", mode, "--outDir", folder];
  const child = spawn(process.execPath, args, {
    cwd: PROJECT,
    stdio: "inherit",
    // The test runner sets NODE_ENV, which would give the build React's slow development code.
    env: { ...process.env, NODE_ENV: "production" },
  });
  // Ctrl+C reaches both; any other stop only this process.
  const stop = () => {
    child.kill();
    process.exit(1);
  };
  process.on("SIGTERM", stop);
  const [status] = await once(child, "exit");
  process.off("SIGTERM", stop);
  if (status !== 0) throw new Error("The build failed.");
}

/** Builds unless the last build came from the very same sources, and answers the build's folder. */
export async function ensureBuilt(kind: BuildKind): Promise<string> {
  const folder = BUILD_FOLDERS[kind];
  const stamp = join(CACHE, `${kind}.built-from`);
  const sources = fingerprint();
  const fresh =
    existsSync(join(folder, "index.html")) && existsSync(stamp) && readFileSync(stamp, "utf8") === sources;
  if (fresh) return folder;

  const what = kind === "release" ? "the app" : "the app for tests and benchmarks";
  console.log(`Building ${what}, which takes about a minute…`);
  const build = makeBuildFolder();
  try {
    await bundle(kind === "release" ? "production" : kind, build);
    await compressBuild(build);
    rmSync(stamp, { force: true });
    publish(build, folder);
    writeFileSync(stamp, sources);
  } finally {
    rmSync(build, { recursive: true, force: true });
  }
  return folder;
}
