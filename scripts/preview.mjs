// The dashboard as the tree has it now, with a fresh local API and a browser, for a script that clicks and looks:
//
//   await preview(async ({ open, shot, world }) => {
//     const page = await open("/event/101/tickets", { as: "admin", width: 380 });
//     await page.getByRole("button", { name: "Create Ticket Type" }).first().click();
//     await shot(page, "new-ticket-type");
//   });
import { mkdirSync, mkdtempSync, rmSync } from "node:fs";
import { join, resolve } from "node:path";
import { fileURLToPath, pathToFileURL } from "node:url";
import { buildPages } from "./build-pages.mjs";
import { installChromium, installPackages } from "./install.mjs";

export async function preview(look, { out = "shots" } = {}) {
  process.chdir(fileURLToPath(new URL("..", import.meta.url)));
  installPackages();
  installChromium();
  // Among the packages, where Node finds those that the bundle leaves out.
  mkdirSync("node_modules/.cache", { recursive: true });
  const folder = resolve(mkdtempSync("node_modules/.cache/preview-"));
  process.once("exit", () => rmSync(folder, { recursive: true }));

  const { bundleForNode } = await import("./build-server.mjs");
  await bundleForNode({ preview: "tests/preview.ts" }, folder);
  const { startPreview } = await import(pathToFileURL(join(folder, "preview.mjs")).href);
  const { close, ...tools } = await startPreview(buildPages(join(folder, "pages")), resolve(out));
  try {
    await look(tools);
  } finally {
    await close();
  }
}
