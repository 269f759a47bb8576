// Node 20 runs no TypeScript, so the local API's server is bundled first.
import { rolldown } from "rolldown";

/** Packages stay outside the bundle, so `dir` must lie where Node finds them. */
export async function bundleForNode(input, dir) {
  const external = (id) => /^(@[\w-]+\/|[a-z][\w-]*(\/|$))/.test(id) && !Object.values(input).includes(id);
  const bundle = await rolldown({ input, platform: "node", external, logLevel: "warn" });
  await bundle.write({ dir, format: "esm", entryFileNames: "[name].mjs", chunkFileNames: "[name].mjs" });
}

export const buildServer = () =>
  bundleForNode({ main: "local-api/main.ts", server: "local-api/server.ts" }, "dist-server");

if (import.meta.main ?? process.argv[1]?.endsWith("build-server.mjs")) await buildServer();
