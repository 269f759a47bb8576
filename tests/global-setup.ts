// Runs once, and only when a run includes a browser test. PAGES_DIR names a build to take instead of a new one.
import { rmSync } from "node:fs";
import { buildPages } from "../scripts/build-pages.mjs";
import { installChromium } from "../scripts/install.mjs";

export default function setUp(): (() => void) | undefined {
  installChromium();
  if (process.env.PAGES_DIR) return undefined;
  const pages = (process.env.PAGES_DIR = buildPages());
  return () => {
    rmSync(pages, { recursive: true });
    rmSync(`${pages}-headers.json`);
  };
}
