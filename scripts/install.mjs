// Installs what a fresh machine lacks: the packages of the lock file and, for the tests, a Chromium.
import { execFileSync, spawnSync } from "node:child_process";
import { copyFileSync, existsSync, readFileSync } from "node:fs";

export function run(command, args, options = {}) {
  // On Windows these two are batch files, which only a shell starts.
  const shell = process.platform === "win32" && ["npm", "npx"].includes(command);
  const { status } = spawnSync(command, args, { stdio: "inherit", shell, ...options });
  if (status !== 0) throw new Error(`${command} ${args.join(" ")} failed`);
}

const read = (path) => (existsSync(path) ? readFileSync(path, "utf8") : "");

export function installPackages() {
  // npm keeps what it installed in a lock file of its own; its age tells whether ours has changed since.
  const installed = read("node_modules/.installed-lock");
  const wanted = read("package-lock.json");
  if (installed === wanted) return;
  run("npm", ["ci", "--no-audit", "--no-fund", "--loglevel=error"]);
  copyFileSync("package-lock.json", "node_modules/.installed-lock");
}

export function findChromium() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  const found = spawnSync("sh", [
    "-c",
    "command -v chromium || command -v chromium-browser || command -v google-chrome",
  ]);
  return found.stdout.toString().trim().split("\n")[0];
}

export function installChromium() {
  const known = findChromium();
  if (known) return known;
  if (process.getuid?.() !== 0 || !existsSync("/usr/bin/apt-get"))
    throw new Error("The browser tests need Chromium: install it, or name one with CHROMIUM=/path/to/chromium.");
  const apt = ["-o", "DPkg::Lock::Timeout=300"];
  const env = { ...process.env, DEBIAN_FRONTEND: "noninteractive" };
  run("apt-get", [...apt, "update", "-q"], { env, stdio: "ignore" });
  run("apt-get", [...apt, "install", "-y", "-q", "chromium"], { env, stdio: "ignore" });
  return execFileSync("sh", ["-c", "command -v chromium"], { encoding: "utf8" }).trim();
}
