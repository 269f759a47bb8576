/*
 * Builds the gallery into a temporary folder for the test file that asks for it, and opens single
 * examples from it. The build and the clean-up are hooks, so useGallery belongs at the top level
 * of a test file.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll } from "vitest";
import { buildGallery } from "../scripts/bench/gallery.mjs";
import { useDashboard } from "./dashboard.ts";

function buildForThisFile(): string {
  const pages = mkdtempSync(join(tmpdir(), "gallery-"));
  // The folder's path can be handed on at once, but the folder stays empty until this hook has
  // run.
  beforeAll(() => buildGallery(pages), 180_000);
  afterAll(() => rmSync(pages, { recursive: true }));
  return pages;
}

/** The kit's gallery, which is no part of the product's build. */
export function useGallery() {
  const gallery = useDashboard({ pages: buildForThisFile() });
  async function openExample(name: string, { width = 1280, height = 800, hasTouch = false } = {}) {
    // A fresh context for each call keeps cookies and storage from passing between examples.
    const context = await gallery.browser.newContext({ viewport: { width, height }, hasTouch, locale: "en-GB" });
    return gallery.open(`/gallery.html?only=${name}`, { context });
  }
  return { openExample, problems: gallery.problems };
}
