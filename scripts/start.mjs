// `npm start`: the dashboard with the local API, on a machine that has only Node.js and this repository.
import { existsSync, statSync } from "node:fs";
import { execFileSync } from "node:child_process";
import { installPackages, run } from "./install.mjs";

const sources = [
  "src",
  "locales",
  "whats-new",
  "local-api",
  "resources",
  "index.html",
  "vite.config.ts",
  "package-lock.json",
];

function isBuilt() {
  if (!existsSync("dist/index.html") || !existsSync("dist-server/main.mjs")) return false;
  const built = Math.min(statSync("dist/index.html").mtimeMs, statSync("dist-server/main.mjs").mtimeMs);
  const newest = execFileSync("find", [...sources, "-newermt", new Date(built).toISOString(), "-type", "f"], {
    encoding: "utf8",
  });
  return newest === "";
}

installPackages();
if (!isBuilt()) {
  console.log("Building the dashboard…");
  run("npx", ["vite", "build", "--logLevel", "warn"]);
  const { buildServer } = await import("./build-server.mjs");
  await buildServer();
}
process.env.PAGES ??= "dist";
await import("../dist-server/main.mjs");
