// Installs what a fresh machine lacks: the packages of the lock file and, for the tests, a Chromium.
import { spawnSync } from "node:child_process";
import { copyFileSync, existsSync, readFileSync } from "node:fs";
import { delimiter, join } from "node:path";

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

function findProgram(...names) {
  const folders = (process.env.PATH ?? "").split(delimiter);
  return names.flatMap((name) => folders.map((folder) => join(folder, name))).find(existsSync) ?? "";
}

/** The whole browser, which the desktop's stand-in and the PDF viewer need. */
export const findChromium = () => process.env.CHROMIUM ?? findProgram("chromium", "chromium-browser", "google-chrome");

/** Chromium without its own interface opens a page for half the work. Where there is none, the whole browser does. */
export const findHeadlessShell = () =>
  process.env.CHROMIUM ?? (findProgram("chromium-headless-shell", "chrome-headless-shell") || findChromium());

export function installChromium() {
  const lacksOne = !process.env.CHROMIUM && !(findChromium() && findProgram("chromium-headless-shell"));
  if (lacksOne && process.getuid?.() === 0 && existsSync("/usr/bin/apt-get")) {
    const apt = ["-o", "DPkg::Lock::Timeout=300"];
    const options = { env: { ...process.env, DEBIAN_FRONTEND: "noninteractive" }, stdio: "ignore" };
    run("apt-get", [...apt, "update", "-q"], options);
    run("apt-get", [...apt, "install", "-y", "-q", "chromium", "chromium-headless-shell"], options);
  }
  if (!findChromium()) throw new Error("This needs Chromium: install it, or name one with CHROMIUM=/path/to/chromium.");
  return findChromium();
}
