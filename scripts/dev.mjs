// `npm run dev`: the pages with hot reload on 5173, the local API behind them.
import { spawn } from "node:child_process";
import { installPackages } from "./install.mjs";

installPackages();
const { buildServer } = await import("./build-server.mjs");
await buildServer();
const api = spawn("node", ["dist-server/main.mjs"], { stdio: "inherit" });
const pages = spawn("npx", ["vite"], {
  stdio: "inherit",
  env: {
    VITE_SEAT_MAP_CREATOR_HOST: "/_outside/seat-map-creator",
    VITE_OEMBED_URL: "/_outside/oembed",
    ...process.env,
  },
});
for (const each of [api, pages]) each.once("exit", () => process.exit());
process.once("exit", () => [api, pages].forEach((each) => each.kill()));
