// `npm test`: everything, on a fresh machine. `npm test -- src/kit` runs the tests of one folder.
import { spawnSync } from "node:child_process";
import { readFileSync, rmSync } from "node:fs";
import { buildGallery } from "./bench/gallery.mjs";
import { installChromium, installPackages, run } from "./install.mjs";

const only = process.argv.slice(2);
installPackages();
const env = { ...process.env, CHROMIUM: installChromium(), GALLERY_DIR: "dist-gallery" };
if (!only.length) {
  run("npx", ["tsc", "--noEmit", "--checkers", "8"]);
  run("npx", ["oxlint"]);
  run("npx", ["oxfmt", "--check"]);
}
run("npx", ["vite", "build", "--logLevel", "warn"]);
buildGallery(env.GALLERY_DIR);
const results = "dist-test-results.json";
rmSync(results, { force: true });
const { status } = spawnSync(
  "npx",
  ["vitest", "run", "--reporter=default", "--reporter=json", `--outputFile=${results}`, ...only],
  {
    stdio: "inherit",
    env,
  },
);
const { numPassedTests, numFailedTests, numPendingTests } = JSON.parse(readFileSync(results, "utf8"));
rmSync(results);
console.log(
  `${numPassedTests} passed, ${numFailedTests} failed${numPendingTests ? `, ${numPendingTests} skipped` : ""}`,
);
process.exit(status ?? 1);
