import { renameSync } from "node:fs";
import { run } from "../install.mjs";

/** Builds the kit's gallery as the product is built, into a folder of its own. */
export function buildGallery(outDir) {
  const env = { ...process.env, NODE_ENV: "production" };
  run(
    "npx",
    [
      "vite",
      "build",
      "--bypass-lock",
      "--config",
      "scripts/bench/gallery.config.ts",
      "--outDir",
      outDir,
      "--logLevel",
      "error",
    ],
    { env },
  );
  // The local server knows one page.
  renameSync(`${outDir}/gallery.html`, `${outDir}/index.html`);
}
