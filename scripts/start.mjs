// `npm start`: the dashboard with the local API, on a machine that has only Node.js and this repository.
import { existsSync, readdirSync, statSync } from "node:fs";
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

installPackages();
if (!isBuilt()) {
  console.log("Building the dashboard…");
  await compressPages(buildPages("dist"));
  const { buildServer } = await import("./build-server.mjs");
  await buildServer();
}
process.env.PAGES ??= "dist";
await import("../dist-server/main.mjs");
