// `npm run desktop`: builds the desktop application into dist-app and runs it, on the desktop runtime where that is
// installed (`npx install-electron`) and otherwise on the stand-in, whose windows a browser shows.
//
//   --build-only      builds for the runtime and stops
//   --stand-in        takes the stand-in even where the runtime is installed
//   --settings FILE   JSON with `settings` and `signInSettings` of a real platform, in the local API's place
//   --dev-server URL  shows the pages of a running `npm run dev`
import { spawn } from "node:child_process";
import { once } from "node:events";
import { cpSync, existsSync, readFileSync } from "node:fs";
import { homedir } from "node:os";
import { join, resolve } from "node:path";
import { pathToFileURL } from "node:url";
import { parseArgs } from "node:util";
import { installChromium, installPackages, run } from "./install.mjs";

const APP = resolve("dist-app");
const PAGES = join("dist-app", "dist-desktop");

const { values: options } = parseArgs({
  options: {
    "build-only": { type: "boolean" },
    "stand-in": { type: "boolean" },
    settings: { type: "string" },
    "dev-server": { type: "string" },
  },
});

/** Looked up by hand, because loading the package would start a download. */
function findRuntime() {
  const note = "node_modules/electron/path.txt";
  const program = existsSync(note) && resolve("node_modules/electron/dist", readFileSync(note, "utf8").trim());
  return program && existsSync(program) ? program : undefined;
}

/** Without the add-on the application signs in through the browser, so a machine without a compiler goes on. */
function buildMacAddon() {
  const folder = join(APP, "native");
  if (existsSync(join(folder, "mac-auth.node"))) return;
  cpSync("app/desktop/native", folder, { recursive: true });
  try {
    run("node-gyp", ["rebuild", "--silent"], { cwd: folder });
    cpSync(join(folder, "build/Release/mac-auth.node"), join(folder, "mac-auth.node"));
  } catch {
    console.warn("The add-on for signing in on macOS could not be built; it needs Xcode's command line tools.");
  }
}

async function platformSettings() {
  if (options.settings) return JSON.parse(readFileSync(options.settings, "utf8"));
  if (options["build-only"]) return {};
  const { buildServer } = await import("./build-server.mjs");
  await buildServer();
  const { start, demoSettings, outsideSettings } = await import("../dist-server/server.mjs");
  const url = devServer || (await startLocalApi(start)).url;
  return localSettings(url, { ...outsideSettings, ...demoSettings(new URL(url).origin) });
}

async function startLocalApi(start) {
  const server = await start({ pages: PAGES, isDemo: true });
  const [{ email, password }] = server.world.users.all();
  console.log(`\n  Sign in as ${email} with the password ${password}`);
  return server;
}

async function runOnStandIn() {
  const { runShell, runtime, serveScreen } = await import(pathToFileURL(join(APP, "main.mjs")).href);
  await runShell({ chromium: installChromium(), userData: join(homedir(), ".kestrune-varivuvi-stand-in") });
  console.log(`\n  The application runs on the stand-in. Its windows show at\n  ${await serveScreen()}\n`);
  for (const signal of ["SIGINT", "SIGTERM"]) process.once(signal, () => runtime.app.quit());
  await once(runtime.app, "quit");
  return 0;
}

async function runOnRuntime(program) {
  const [status] = await once(spawn(program, [APP], { stdio: "inherit" }), "exit");
  return status ?? 1;
}

installPackages();
const { buildShell, localSettings } = await import("../app/desktop/build.mjs");
const devServer = options["dev-server"] ?? "";
const program = options["stand-in"] ? undefined : findRuntime();
const onStandIn = !program && !options["build-only"];

console.log("Building the desktop application…");
if (!devServer) run("npx", ["vite", "build", "--outDir", PAGES, "--emptyOutDir", "--logLevel", "warn"]);
const { settings, signInSettings } = await platformSettings();
await buildShell(APP, { onStandIn, settings: { ...settings, devServer }, signInSettings });
if (process.platform === "darwin" && !onStandIn) buildMacAddon();

if (!options["build-only"]) process.exit(await (program ? runOnRuntime(program) : runOnStandIn()));
