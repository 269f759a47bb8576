/*
 * The product's own Vite settings, with `gallery.html` as the input.
 */
import { mergeConfig } from "vite";
import product from "../../vite.config.ts";

export default mergeConfig(product, { build: { rolldownOptions: { input: "gallery.html" } } });
