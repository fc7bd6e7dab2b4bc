// The entry point of every npm command. It runs before anything is installed, so it uses only Node's own modules. Node 12,
// which some systems still bring, must be able to read it, or it couldn't say that it is too old.
import { spawn } from "node:child_process";
import { createHash } from "node:crypto";
import { once } from "node:events";
import { existsSync, readFileSync, unlinkSync, writeFileSync } from "node:fs";
import { delimiter, resolve } from "node:path";
import { fileURLToPath } from "node:url";

process.chdir(fileURLToPath(new URL("..", import.meta.url)));
process.env.PATH = resolve("node_modules/.bin") + delimiter + process.env.PATH;

const [task, ...extra] = process.argv.slice(2);

const quoted = (text) => `"${text.replaceAll('"', '""')}"`;

function start(command, args) {
  if (process.platform !== "win32" || command === "node") return spawn(command, args, { stdio: "inherit" });
  // There the other commands are batch files. Only a shell runs those, and it quotes no arguments by itself. The name
  // stays bare: by a quoted one, npm's looks for its own files in the current folder.
  return spawn([command, ...args.map(quoted)].join(" "), { stdio: "inherit", shell: true });
}

async function run(command, ...args) {
  const child = start(command, args);
  // Stopped alone, this process would leave the server behind on its port.
  const stopChild = () => child.kill();
  process.on("SIGTERM", stopChild);
  // The terminal has sent Ctrl+C to both. Packages that are being installed take a while to be cleared away, and the next
  // start would meet that.
  let interrupted = false;
  const waitForChild = () => {
    if (!interrupted) console.log("\nStopping…");
    interrupted = true;
  };
  process.on("SIGINT", waitForChild);
  const [status] = await once(child, "exit").catch((error) => {
    console.error(`Couldn't run ${command}: ${error.message}`);
    return [1];
  });
  process.off("SIGTERM", stopChild);
  process.off("SIGINT", waitForChild);
  if (interrupted) process.kill(process.pid, "SIGINT");
  if (status !== 0) process.exit(status || 1);
}

const runScript = (file, ...args) => run("node", "--import", "tsx", file, ...args);

/** For any other version, npm leaves out the native part of the build tool without a word. */
function requireNode() {
  const [major, minor] = process.versions.node.split(".").map(Number);
  if (major > 22 || (major === 22 && minor >= 12) || (major === 20 && minor >= 19)) return;
  const { node } = process.versions;
  console.error(`Orvelline needs Node.js 22.12 or newer, or a version 20 from 20.19 on; this is ${node}.`);
  process.exit(1);
}

async function installWhenNeeded() {
  const stamp = "node_modules/.installed-from";
  const lock = readFileSync("package-lock.json", "utf8");
  // Some packages hold programs for one system, and two systems may share this folder.
  const libc = process.report.getReport().header.glibcVersionRuntime ? "glibc" : "musl";
  const system = { os: process.platform, cpu: process.arch, libc };
  const wanted = createHash("sha256").update(lock).update(JSON.stringify(system)).digest("hex");
  if (existsSync(stamp)) {
    if (readFileSync(stamp, "utf8") === wanted) return;
    unlinkSync(stamp);
  }
  console.log("Installing the packages…");
  const kinds = ["--include=dev", "--include=optional"];
  await run("npm", "ci", ...kinds, "--ignore-scripts", "--no-audit", "--no-fund", "--loglevel=error");
  // npm leaves out such a program without a word when it couldn't fetch it.
  const isForThisSystem = (entry) =>
    entry.cpu && Object.keys(system).every((key) => !entry[key] || entry[key].includes(system[key]));
  const { packages } = JSON.parse(lock);
  if (Object.keys(packages).some((path) => isForThisSystem(packages[path]) && !existsSync(path))) {
    console.error("Some packages didn't arrive. Run the same command again.");
    process.exit(1);
  }
  writeFileSync(stamp, wanted);
}

const tasks = {
  async start() {
    await runScript("tools/build.ts", "release");
    await runScript("server/main.ts", ...extra);
  },
  async test() {
    await runScript("tools/installChromium.ts");
    await run("biome", "check", "--error-on-warnings", ".");
    await runScript("tools/checkLayers.ts");
    await run("tsc");
    await run("tsc", "-p", "tsconfig.app.json");
    await run("knip", "--no-progress");
    await run("vitest", "run", ...extra);
  },
  firefox: () => runScript("e2e/firefox/main.ts"),
  dev: () => run("vite", ...extra),
  fix: () => run("biome", "check", "--write", "."),
  async bench() {
    await runScript("tools/installChromium.ts");
    await runScript("bench/main.ts", ...extra);
  },
  async stress() {
    await runScript("tools/installChromium.ts");
    await runScript("e2e/kills/main.ts", ...extra);
  },
  async pictures() {
    await runScript("tools/installChromium.ts");
    await runScript("tools/takePictures.ts");
  },
};

/** npm hands a stop to its shell, and some shells end without passing it on. */
function stopWithParent() {
  const parent = process.ppid;
  setInterval(() => process.ppid !== parent && process.kill(process.pid, "SIGTERM"), 500).unref();
}

async function main() {
  requireNode();
  if (process.env.npm_lifecycle_event) stopWithParent();
  await installWhenNeeded();
  await tasks[task]();
}

main();
