import { cpSync, writeFileSync } from "node:fs";
import { availableParallelism, totalmem } from "node:os";
import react from "@vitejs/plugin-react";
import tailwindcss from "@tailwindcss/vite";
import type { Plugin } from "vite";
import { defineConfig } from "vitest/config";
import { headersByAddress, withConfig } from "./app/page-policy.ts";
import { bootPage, headStarts } from "./scripts/build/boot-page.ts";
import { CODE_GROUPS } from "./scripts/build/code-groups.ts";
import { laterFiles } from "./scripts/build/later-files.ts";
import { plainClasses } from "./scripts/build/plain-classes.ts";
import { plainIcons } from "./scripts/build/plain-icons.ts";
import { plainLibraries } from "./scripts/build/plain-libraries.ts";
import { plainRoutes } from "./scripts/build/plain-routes.ts";
import { splitCatalogues } from "./scripts/build/split-catalogues.ts";
import { trimFont } from "./scripts/build/trim-font.ts";
import { testCache } from "./scripts/test-cache.ts";
import { startToday } from "./scripts/test-day.ts";
import { SweepFirst } from "./scripts/test-order.ts";

const api = process.env.API_URL ?? "http://127.0.0.1:8787";
const version = process.env.APP_VERSION ?? new Date().toISOString();

// Static files keep their address under /resources/, and the pages poll the version file beside them.
function staticFiles(): Plugin {
  let outDir = "dist";
  return {
    name: "static-files",
    apply: "build",
    configResolved: ({ build }) => void (outDir = build.outDir),
    closeBundle() {
      cpSync("resources", `${outDir}/resources`, { recursive: true });
      cpSync("resources/manifest.json", `${outDir}/manifest.json`);
      writeFileSync(`${outDir}/version.json`, JSON.stringify({ version }));
    },
  };
}

/** The boot page's own scripts find the settings there. Beside the built pages lies what a web server sends with them. */
export function pageSettings(): Plugin {
  const settings: Record<string, string> = {};
  return {
    name: "page-settings",
    configResolved({ env }) {
      for (const [name, value] of Object.entries(env))
        if (name.startsWith("VITE_") && typeof value === "string") settings[name.slice(5)] = value;
    },
    transformIndexHtml: (html) => withConfig(html, settings),
    writeBundle({ dir }, { "index.html": page }) {
      if (page?.type !== "asset") return;
      writeFileSync(`${dir}-headers.json`, JSON.stringify(headersByAddress(String(page.source)), null, 2));
    },
  };
}

// Of a release note imported with "?outline" only what tells whom it is news to remains.
const releaseOutlines = (): Plugin => ({
  name: "release-outlines",
  enforce: "pre",
  transform: {
    filter: { id: /\.json\?outline$/ },
    handler: (note) =>
      `export default ${JSON.stringify(JSON.parse(note), ["availableDate", "audience", "kestruneOnly"])}`,
  },
});

/** Each worker of the page tests takes over a gigabyte. A container may have less memory than its machine. */
function mostTestWorkers(): number {
  const memory = Math.min(totalmem(), process.constrainedMemory() || Infinity);
  return Math.max(1, Math.min(availableParallelism() - 1, Math.floor(memory / 2 ** 31)));
}

export default defineConfig({
  plugins: [
    splitCatalogues(),
    releaseOutlines(),
    plainClasses(),
    plainIcons(),
    plainLibraries(),
    plainRoutes(),
    react(),
    // Most tests have no styles, and would wait for them.
    process.env.NODE_ENV !== "test" && tailwindcss(),
    trimFont(),
    bootPage(),
    headStarts(),
    laterFiles(),
    pageSettings(),
    staticFiles(),
    testCache(),
  ],
  resolve: { tsconfigPaths: true },
  define: { __APP_VERSION__: JSON.stringify(version) },
  server: { host: "127.0.0.1", proxy: { "/api": api, "/resources": api, "/_outside": api } },
  build: {
    target: "es2022",
    chunkSizeWarningLimit: 900,
    rolldownOptions: {
      // The form library takes it along for a function that nothing here calls.
      treeshake: { moduleSideEffects: [{ test: /hoist-non-react-statics|react-is/, sideEffects: false }] },
      output: {
        // The list of what each page needs comes with every page, so only what many share has a name in it.
        chunkFileNames: ({ name }) =>
          CODE_GROUPS.some((group) => group.name === name) ? "assets/[name]-[hash].js" : "assets/[hash:7].js",
        codeSplitting: { groups: CODE_GROUPS },
      },
    },
  },
  test: {
    pool: "threads",
    isolate: false,
    maxWorkers: mostTestWorkers(),
    execArgv: startToday(),
    sequence: { sequencer: SweepFirst },
    // A folder's tests start in two thirds of the time.
    experimental: { fsModuleCache: !process.env.CI },
    projects: [
      {
        extends: true,
        test: {
          name: "plain",
          environment: "node",
          include: ["src/**/*.test.ts", "scripts/**/*.test.ts", "local-api/**/*.test.ts", "app/**/*.test.ts"],
          exclude: ["app/desktop/**/*.browser.test.ts"],
          // Seeding a festival takes a second, and several on a busy machine.
          testTimeout: 30_000,
          setupFiles: ["src/test/clean.ts", "src/test/missing-texts.ts"],
        },
      },
      {
        extends: true,
        test: {
          name: "dom",
          environment: "happy-dom",
          include: ["src/**/*.test.tsx"],
          testTimeout: 120_000,
          setupFiles: ["src/test/clean.ts", "src/test/missing-texts.ts", "src/test/setup-dom.ts"],
        },
      },
      {
        extends: true,
        test: {
          name: "browser",
          pool: "forks",
          isolate: true,
          include: ["tests/**/*.test.ts", "app/desktop/**/*.browser.test.ts"],
          globalSetup: ["tests/global-setup.ts"],
          // Each file drives a whole browser, which needs more than a core, and a gigabyte.
          maxWorkers: "50%",
          sequence: { groupOrder: 1 },
          testTimeout: 120_000,
          hookTimeout: 120_000,
          expect: { poll: { timeout: 20_000 } },
        },
      },
    ],
  },
});
