// `npm start`: the dashboard with the local API, on a machine that has only Node.js and this repository.
import { existsSync, readdirSync, renameSync, rmSync, statSync } from "node:fs";
import { join } from "node:path";
import { buildPages, compressPages } from "./build-pages.mjs";
import { installPackages } from "./install.mjs";

const sources = [
  "src",
  "locales",
  "whats-new",
  "local-api",
  "resources",
  "scripts",
  "app/page-policy.ts",
  "index.html",
  "vite.config.ts",
  "package-lock.json",
];

function lastChange(path) {
  const stats = statSync(path);
  const inside = stats.isDirectory() ? readdirSync(path).map((name) => lastChange(join(path, name))) : [];
  return Math.max(stats.mtimeMs, ...inside);
}

function isBuilt() {
  if (!existsSync("dist/index.html") || !existsSync("dist-server/main.mjs")) return false;
  const built = Math.min(statSync("dist/index.html").mtimeMs, statSync("dist-server/main.mjs").mtimeMs);
  return sources.every((source) => lastChange(source) <= built);
}

/** In a folder of its own until it is whole: another start may be building, or serving what is there. */
async function buildDashboard() {
  const [own, old] = [`dist-${process.pid}`, `dist-${process.pid}-old`];
  await compressPages(buildPages(own));
  if (existsSync("dist")) renameSync("dist", old);
  renameSync(own, "dist");
  renameSync(`${own}-headers.json`, "dist-headers.json");
  rmSync(old, { recursive: true, force: true });
}

installPackages();
if (!isBuilt()) {
  console.log("Building the dashboard…");
  await buildDashboard();
  const { buildServer } = await import("./build-server.mjs");
  await buildServer();
}
process.env.PAGES ??= "dist";
await import("../dist-server/main.mjs");
