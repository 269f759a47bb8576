// `npm run bench`: what the first page weighs, and how quickly the dashboard and its longest table answer.
import { buildPages, compressPages } from "./build-pages.mjs";
import { installChromium, installPackages } from "./install.mjs";

installPackages();
const executablePath = installChromium();
const { chromium } = await import("playwright-core");
const { buildServer } = await import("./build-server.mjs");
const { FIRST_PAGE_LIMIT, loadFirstPage } = await import("./bench/first-page.mjs");
const { buildGallery } = await import("./bench/gallery.mjs");
const { FRAME_LIMIT, measureLongTable } = await import("./bench/long-table.mjs");
const { measureNavigation } = await import("./bench/navigation.mjs");

console.log("Building the dashboard and the gallery…");
await compressPages(buildPages("dist-bench"));
buildGallery("dist-bench-gallery");
await buildServer();
const { start } = await import("../dist-server/server.mjs");

const dashboard = await start({ pages: "dist-bench" });
const gallery = await start({ pages: "dist-bench-gallery" });
const browser = await chromium.launch({ executablePath, args: ["--disable-background-networking"] });

function print(name, value, unit, limit) {
  const isOver = value > limit;
  const verdict = limit ? `  (limit ${limit} ${unit}${isOver ? ": exceeded" : ""})` : "";
  console.log(`${name.padEnd(48)}${value.toFixed(unit === "kB" ? 1 : 0).padStart(7)} ${unit}${verdict}`);
  if (isOver) process.exitCode = 1;
}

try {
  console.log("Each time is the median of five runs.");
  const { gzippedBytes, byKind } = await loadFirstPage(browser, dashboard.url);
  print("First page, gzipped", gzippedBytes / 1000, "kB", FIRST_PAGE_LIMIT / 1000);
  for (const [kind, bytes] of Object.entries(byKind)) print(`  of which ${kind}`, bytes / 1000, "kB");

  const table = await measureLongTable(browser, gallery.url);
  print("10,000 rows: first paint", table.firstPaint, "ms");
  print("10,000 rows: sort", table.sort, "ms");
  print("10,000 rows: search", table.search, "ms");
  print("10,000 rows: longest frame while scrolling", table.longestFrame, "ms", FRAME_LIMIT);

  const { home, nextPage } = await measureNavigation(browser, dashboard.url);
  print("From opening to a usable home", home, "ms");
  print("From a click in the menu to the next page", nextPage, "ms");
} finally {
  await Promise.all([browser.close(), dashboard.stop(), gallery.stop()]);
}
