import { readFileSync } from "node:fs";
import { rolldown } from "rolldown";
import type { Plugin } from "vite";
import { SUPPORTED_LANGUAGES } from "../../src/i18n/languages.ts";
import { wings, WINGS_CANVAS } from "../../src/kit/icons/wings.ts";

const CONSENT_SCRIPT = "resources/js/acquisition-consent.js";
/** The modules whose files a template of the boot page names, and the catalogues that come with them. */
const HEAD_STARTS = [
  { id: "frame-files", roots: /src.app.(AppRoot|SignedInLayer)\.tsx$/, catalogues: ["common", "nav", "whatsNew"] },
  { id: "linked-files", roots: /src.app.TokenDoor\.tsx$/, catalogues: ["common"] },
];

/** Without its comments and needless blanks. */
const plainStyle = (css: string) => css.replaceAll(/(\/\*.*?\*\/|\s)+/g, " ").replaceAll(/ ?([{};]) ?/g, "$1");

/** Writes the boot page's scripts, style and mark into it, so that the loader paints with the first bytes. */
export function bootPage(): Plugin {
  const bundled = async (name: string): Promise<string> => {
    const bundle = await rolldown({
      input: `src/app/boot/${name}.ts`,
      // They find the settings in the page.
      transform: { define: { "import.meta.env": "{}" } },
    });
    const { output } = await bundle.generate({ format: "iife", minify: true });
    return output[0].code.trim();
  };
  const script = async (name: string) => `<script>${(await bundled(name)).replaceAll("</", "<\\/")}</script>`;
  const mark = wings.map(({ lead, trail }) => `<g><path d="${lead}"/><path d="${trail}"/></g>`).join("");
  const parts: Record<string, () => Promise<string> | string> = {
    style: () => `<style>${plainStyle(readFileSync("src/app/boot/boot.css", "utf8"))}</style>`,
    head: () => script("head"),
    mark: () =>
      `<svg viewBox="0 0 ${WINGS_CANVAS.width} 820" fill="none" stroke="currentColor" stroke-width="64" stroke-linecap="round" aria-hidden="true">${mark}</svg>`,
    /** The page can't ask for the user's language. */
    noscript: () =>
      SUPPORTED_LANGUAGES.map(({ code }) => {
        const texts = JSON.parse(readFileSync(`locales/${code}/common.json`, "utf8")) as { needsJavaScript?: string };
        return texts.needsJavaScript ? `<p lang="${code}">${texts.needsJavaScript}</p>` : "";
      }).join(""),
    body: () => script("body"),
  };
  return {
    name: "boot-page",
    configureServer({ middlewares }) {
      middlewares.use(`/${CONSENT_SCRIPT}`, (_request, response, fail) => {
        bundled("acquisition-consent").then(
          (code) => response.setHeader("Content-Type", "text/javascript").end(code),
          fail,
        );
      });
    },
    async generateBundle() {
      this.emitFile({ type: "asset", fileName: CONSENT_SCRIPT, source: await bundled("acquisition-consent") });
    },
    async transformIndexHtml(html) {
      let page = html;
      for (const [name, make] of Object.entries(parts)) {
        const part = await make();
        page = page.replace(`<!-- boot:${name} -->`, () => part);
      }
      return page;
    },
  };
}

/**
 * Names in the boot page the files that a signed-in or a linked page needs, for src/app/boot/head-start.ts to ask for:
 * the code, the texts in English, and the typeface's usual letters.
 */
export function headStarts(): Plugin {
  let textsFolder = "";
  return {
    name: "head-starts",
    apply: "build",
    configResolved: ({ define }) => void (textsFolder = JSON.parse(define?.__TEXTS_FOLDER__ ?? '""')),
    transformIndexHtml: {
      order: "post",
      handler(html, { bundle = {} }) {
        const chunks = Object.values(bundle).filter((file) => file.type === "chunk");
        function filesOf(roots: RegExp): string[] {
          const needed = new Set(chunks.filter(({ moduleIds }) => moduleIds.some((id) => roots.test(id))));
          for (const { imports } of needed)
            for (const chunk of chunks) if (imports.includes(chunk.fileName)) needed.add(chunk);
          return [...needed]
            .flatMap(({ fileName, viteMetadata }) => [fileName, ...(viteMetadata?.importedCss ?? [])])
            .filter((file) => !html.includes(file));
        }
        return HEAD_STARTS.reduce((page, { id, roots, catalogues }) => {
          const texts = catalogues.map((name) => `${textsFolder}/en-GB/${name}.json`);
          const letters = Object.keys(bundle).filter((file) => id === "frame-files" && /inter-latin-wght/.test(file));
          const links = [...texts, ...filesOf(roots), ...letters].map(linkTo).join("");
          return page.replace(`<template id="${id}">`, (start) => start + links);
        }, html);
      },
    },
  };
}

function linkTo(file: string): string {
  if (file.endsWith(".js")) return `<link rel="modulepreload" crossorigin href="/${file}">`;
  const kind = { css: "style", json: "fetch", woff2: "font" }[file.split(".").at(-1)!];
  return `<link rel="preload" as="${kind}" crossorigin href="/${file}">`;
}
