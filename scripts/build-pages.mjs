import { mkdtempSync } from "node:fs";
import { readdir, readFile, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { promisify } from "node:util";
import { brotliCompress, constants, gzip } from "node:zlib";
import { run } from "./install.mjs";

/** Builds the dashboard, whatever its types say. It writes only there and beside it, so several builds can run at once. */
export function buildPages(outDir = mkdtempSync(join(tmpdir(), "pages-"))) {
  const vite = [
    "node_modules/vite/bin/vite.js",
    "build",
    "--bypass-lock",
    "--outDir",
    outDir,
    "--emptyOutDir",
    "--logLevel",
    "warn",
  ];
  run(process.execPath, vite, { env: { ...process.env, NODE_ENV: "production" } });
  return outDir;
}

/** Writes a `.br` and a `.gz` beside each text file of a build, for the server to send in its place. */
export async function compressPages(outDir) {
  const names = (await readdir(outDir, { recursive: true })).filter((name) => /\.(js|json|css|svg|ttf)$/.test(name));
  const quality = { params: { [constants.BROTLI_PARAM_QUALITY]: 11 } };
  // A few at a time: a machine may allow only 256 open files.
  while (names.length)
    await Promise.all(
      names.splice(0, 50).map(async (name) => {
        const path = join(outDir, name);
        const bytes = await readFile(path);
        await writeFile(`${path}.br`, await promisify(brotliCompress)(bytes, quality));
        await writeFile(`${path}.gz`, await promisify(gzip)(bytes, { level: 9 }));
      }),
    );
}
