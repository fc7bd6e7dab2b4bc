// The door of every npm command. It runs before anything is installed, so it uses only Node's own modules.
import { spawnSync } from "node:child_process";
import { createHash } from "node:crypto";
import { existsSync, readFileSync, writeFileSync } from "node:fs";
import { delimiter, resolve } from "node:path";
import { fileURLToPath } from "node:url";

// The relative paths below count from the project's root, wherever the command was called.
process.chdir(fileURLToPath(new URL("..", import.meta.url)));
// Lets `run` find the installed programs, such as `biome` and `vite`, by their bare names.
process.env.PATH = resolve("node_modules/.bin") + delimiter + process.env.PATH;

const [task, ...extra] = process.argv.slice(2);

function run(command, ...args) {
  const { status, error } = spawnSync(command, args, {
    stdio: "inherit",
    shell: process.platform === "win32",
  });
  if (error) console.error(`Couldn't run ${command}: ${error.message}`);
  // A failed step ends the whole command with its own exit code, so a task's later steps rely on
  // the earlier ones. The status is null if the program couldn't start or a signal ended it; that
  // counts as 1.
  if (status !== 0) process.exit(status ?? 1);
}

const runScript = (file, ...args) => run("node", "--import", "tsx", file, ...args);

function requireNode() {
  const [major, minor] = process.versions.node.split(".").map(Number);
  // So 20.19 and 22.0 pass, while 20.18 and 18.20 don't.
  if (major > 20 || (major === 20 && minor >= 19)) return;
  console.error(`Orvelline needs Node.js 20.19 or newer; this is ${process.versions.node}.`);
  process.exit(1);
}

function installWhenNeeded() {
  // Lies inside the folder it vouches for, so deleting `node_modules` also brings a new
  // installation.
  const stamp = "node_modules/.installed-from";
  const wanted = createHash("sha256").update(readFileSync("package-lock.json")).digest("hex");
  if (existsSync(stamp) && readFileSync(stamp, "utf8") === wanted) return;
  console.log("Installing the packages…");
  run("npm", "ci", "--include=dev", "--ignore-scripts", "--no-audit", "--no-fund", "--loglevel=error");
  // Reached only after `npm ci` has succeeded, so an interrupted installation is repeated next
  // time.
  writeFileSync(stamp, wanted);
}

const tasks = {
  start() {
    runScript("tools/build.ts", "release");
    runScript("server/main.ts", ...extra);
  },
  test() {
    runScript("tools/installChromium.ts");
    run("biome", "check", "--error-on-warnings", ".");
    run("tsc");
    run("vitest", "run", ...extra);
  },
  dev: () => run("vite", ...extra),
  fix: () => run("biome", "check", "--write", "."),
  bench() {
    runScript("tools/installChromium.ts");
    runScript("bench/main.ts", ...extra);
  },
  stress() {
    runScript("tools/installChromium.ts");
    runScript("e2e/kills/main.ts", ...extra);
  },
  pictures() {
    runScript("tools/installChromium.ts");
    runScript("tools/takePictures.ts");
  },
};

requireNode();
installWhenNeeded();
// Comes last because the tasks start programs from `node_modules`.
tasks[task]();
