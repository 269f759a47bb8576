import { gzipSync } from "node:zlib";

export const FIRST_PAGE_LIMIT = 200_000;
/** A hand-out desk, until it is drawn. */
export const DESK_LIMIT = 260_000;

const KINDS = { script: "scripts and texts", stylesheet: "styles", font: "fonts", image: "pictures" };

/** Everything that a new visitor's browser fetches from us until the sign-in form stands and the network is quiet. */
export async function loadFirstPage(browser, url, locale = "en-GB") {
  const page = await browser.newPage({ locale });
  const loading = [];
  const keep = (response) => response.ok() && response.url().startsWith(url) && loading.push(readFile(response));
  page.on("response", keep);
  await page.goto(url);
  await page.locator("form input").first().waitFor();
  await page.waitForLoadState("networkidle");
  page.off("response", keep);
  const files = await Promise.all(loading);
  await page.close();
  const byKind = {};
  for (const { kind, gzippedBytes } of files) byKind[kind] = (byKind[kind] ?? 0) + gzippedBytes;
  return { files, byKind, gzippedBytes: Object.values(byKind).reduce((sum, bytes) => sum + bytes, 0) };
}

async function readFile(response) {
  const body = response.status() === 204 ? Buffer.alloc(0) : await response.body();
  const kind = KINDS[response.request().resourceType()] ?? "page and data";
  return { kind, path: new URL(response.url()).pathname, text: body.toString(), gzippedBytes: gzipSync(body).length };
}
