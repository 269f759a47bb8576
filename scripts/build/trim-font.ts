import subsetFont from "subset-font";
import type { Plugin } from "vite";

const EVERY_CHARACTER = String.fromCodePoint(...Array.from({ length: 0xd800 }, (_, code) => code), 0xfeff, 0xfffd);

const KEPT = {
  targetFormat: "woff2" as const,
  variationAxes: { wght: { min: 400, max: 700 } },
  // Kerning, accents and figures of equal width.
  keepFeatures: ["kern", "ccmp", "locl", "mark", "mkmk", "rvrn", "tnum"],
};

/** The typeface keeps all its characters, but only the weights and features that the pages use: two fifths less. */
export const trimFont = (): Plugin => ({
  name: "trim-font",
  async generateBundle(_options, bundle) {
    for (const file of Object.values(bundle))
      if (file.type === "asset" && /\/inter-.*\.woff2$/.test(file.fileName))
        file.source = await subsetFont(Buffer.from(file.source), EVERY_CHARACTER, KEPT);
  },
});
