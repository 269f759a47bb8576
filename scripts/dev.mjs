// `npm run dev`: the pages with hot reload on 5173, the local API behind them.
import { spawn } from "node:child_process";
import { installPackages } from "./install.mjs";

// Static imports would load before this has run, so what may need the installed packages is
// imported dynamically below.
installPackages();
const { buildServer } = await import("./build-server.mjs");
await buildServer();
const { demoSettings, outsideSettings } = await import("../dist-server/server.mjs");
const PAGES_URL = "http://127.0.0.1:5173";
const settings = Object.entries({ ...outsideSettings, ...demoSettings(PAGES_URL) });
const api = spawn("node", ["dist-server/main.mjs"], { stdio: "inherit", env: { ...process.env, PAGES_URL } });
/**
 * The shell's own variables are spread last, so a VITE_ value set there wins over the demo
 * setting.
 */
const pages = spawn("npx", ["vite"], {
  stdio: "inherit",
  env: { ...Object.fromEntries(settings.map(([name, value]) => [`VITE_${name}`, value])), ...process.env },
});
// Either child's end exits this process, and the handler below then kills the other.
for (const each of [api, pages]) each.once("exit", () => process.exit());
process.once("exit", () => [api, pages].forEach((each) => each.kill()));
