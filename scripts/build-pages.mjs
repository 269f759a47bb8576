import { mkdtempSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { run } from "./install.mjs";

/** Builds the dashboard, whatever its types say. It writes to no other folder, so several builds can run at once. */
export function buildPages(outDir = mkdtempSync(join(tmpdir(), "pages-"))) {
  const vite = ["node_modules/vite/bin/vite.js", "build", "--outDir", outDir, "--emptyOutDir", "--logLevel", "warn"];
  run(process.execPath, vite, { env: { ...process.env, NODE_ENV: "production" } });
  return outDir;
}
