// `npm test`: everything, on a fresh machine. `npm test -- src/kit` runs the tests of one folder or file.
import { spawnSync } from "node:child_process";
import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { installPackages, run } from "./install.mjs";

const only = process.argv.slice(2);
installPackages();
if (!only.length) {
  run("npm", ["run", "--silent", "typecheck"]);
  run("npm", ["run", "--silent", "lint"]);
  run("npm", ["run", "--silent", "format:check"]);
}

const folder = mkdtempSync(join(tmpdir(), "test-results-"));
process.once("exit", () => rmSync(folder, { recursive: true }));
const results = join(folder, "results.json");
const reporters = ["--reporter=default", "--reporter=json", `--outputFile=${results}`];
// Node would else let each worker's memory grow to several times of what it holds, for no gain in time.
const vitest = ["--heap-growing-percent=40", "node_modules/vitest/vitest.mjs", "run"];
// On a busy machine one of thousands may lose a race. It is tried again, and named below.
const patience = only.length ? [] : ["--retry=1"];
const { status } = spawnSync(process.execPath, [...vitest, ...reporters, ...patience, ...only], {
  stdio: "inherit",
  env: { TZ: "UTC", ...process.env },
});

const { numPassedTests, numFailedTests, numPendingTests, testResults } = JSON.parse(readFileSync(results, "utf8"));
for (const test of testResults.flatMap((file) => file.assertionResults))
  if (test.status === "passed" && test.failureMessages.length)
    console.log(`Passed only when tried again: ${test.fullName}\n  ${test.failureMessages[0].split("\n")[0]}`);
console.log(
  `${numPassedTests} passed, ${numFailedTests} failed${numPendingTests ? `, ${numPendingTests} skipped` : ""}`,
);
process.exit(status ?? 1);
