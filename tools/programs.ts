import { spawnSync } from "node:child_process";
import { accessSync, constants } from "node:fs";
import { delimiter, join } from "node:path";

function isExecutable(path: string): boolean {
  try {
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}

/** The program that a setting names; without one, the first of these names on PATH or at a usual place. */
export function findProgram(setting: string | undefined, names: string[], usualPlaces: string[]) {
  if (setting) return isExecutable(setting) ? setting : undefined;
  const folders = (process.env.PATH ?? "").split(delimiter);
  const onPath = names.flatMap((name) => folders.map((folder) => join(folder, name)));
  return [...onPath, ...usualPlaces].find(isExecutable);
}

/** Where Windows may have put a program, which it leaves off PATH. */
export function windowsPlaces(path: string): string[] {
  const folders = ["PROGRAMFILES", "PROGRAMFILES(X86)", "LOCALAPPDATA"];
  return folders.flatMap((name) => process.env[name] ?? []).map((folder) => join(folder, path));
}

function aptGet(...args: string[]): boolean {
  const command = ["env", "DEBIAN_FRONTEND=noninteractive", "apt-get", "-qq", "-y", ...args];
  const [program, ...rest] = process.getuid?.() === 0 ? command : ["sudo", "-n", ...command];
  return spawnSync(program as string, rest, { stdio: "ignore" }).status === 0;
}

/** Tries Debian's way. Works as root, and for a user whose `sudo` asks for no password. */
export function installPackages(title: string, packages: string[]): void {
  if (process.platform !== "linux") return;
  console.log(`Installing ${title}…`);
  if (aptGet("update")) aptGet("install", ...packages);
}
