import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll } from "vitest";
import { buildGallery } from "../scripts/bench/gallery.mjs";
import { useDashboard } from "./dashboard.ts";

/** The kit's gallery, which is no part of the product's build, built and served for all tests of one file. */
export function useGallery() {
  const pages = mkdtempSync(join(tmpdir(), "gallery-"));
  beforeAll(() => buildGallery(pages), 180_000);
  afterAll(() => rmSync(pages, { recursive: true }));
  const gallery = useDashboard({ pages });
  return async (name: string, viewport = { width: 1280, height: 800 }) => {
    const context = await gallery.browser.newContext({ viewport, locale: "en-GB" });
    return gallery.open(`/gallery.html?only=${name}`, { context });
  };
}
