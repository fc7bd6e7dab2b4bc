import { spawnSync } from "node:child_process";
import { findChromium } from "./chromium.ts";

/** Works as root, and for a user whose `sudo` asks for no password. */
function aptGet(...args: string[]): boolean {
  const command = ["env", "DEBIAN_FRONTEND=noninteractive", "apt-get", "-qq", "-y", ...args];
  const [program, ...rest] = process.getuid?.() === 0 ? command : ["sudo", "-n", ...command];
  return spawnSync(program as string, rest, { stdio: "ignore" }).status === 0;
}

if (!findChromium() && !process.env.CHROMIUM_PATH && process.platform === "linux") {
  console.log("Installing Chromium…");
  if (aptGet("update")) aptGet("install", "chromium", "fonts-noto-color-emoji");
}

if (!findChromium()) {
  console.error("Install Chromium and put it on PATH, or set CHROMIUM_PATH to the browser's program file.");
  process.exit(1);
}
