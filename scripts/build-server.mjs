// Node 20 runs no TypeScript, so the local API's server is bundled first.
import { rolldown } from "rolldown";

export async function buildServer() {
  const bundle = await rolldown({
    input: { main: "local-api/main.ts", server: "local-api/server.ts" },
    platform: "node",
    external: [/^hono/, /^@hono/],
    logLevel: "warn",
  });
  await bundle.write({ dir: "dist-server", format: "esm", entryFileNames: "[name].mjs", chunkFileNames: "[name].mjs" });
}

if (import.meta.main ?? process.argv[1]?.endsWith("build-server.mjs")) await buildServer();
