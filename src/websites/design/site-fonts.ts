import { useEffect } from "react";
import type { SiteThemeTokens } from "../page/theme-tokens";

/** The fonts that websites can use. Inter is the dashboard's own. */
const LOADERS: Record<string, () => Promise<unknown>> = {
  Manrope: () => import("@fontsource-variable/manrope/index.css"),
  "DM Sans": () => import("@fontsource-variable/dm-sans/index.css"),
  Montserrat: () => import("@fontsource-variable/montserrat/index.css"),
  "Work Sans": () => import("@fontsource-variable/work-sans/index.css"),
  "Space Grotesk": () => import("@fontsource-variable/space-grotesk/index.css"),
  "Bricolage Grotesque": () => import("@fontsource-variable/bricolage-grotesque/index.css"),
  Archivo: () => import("@fontsource-variable/archivo/index.css"),
  Oswald: () => import("@fontsource-variable/oswald/index.css"),
  "Playfair Display": () => import("@fontsource-variable/playfair-display/index.css"),
  Lora: () => import("@fontsource-variable/lora/index.css"),
  Fraunces: () => import("@fontsource-variable/fraunces/index.css"),
  Caveat: () => import("@fontsource-variable/caveat/index.css"),
};

/** Loads the fonts of a look that the dashboard is about to show. */
export function useSiteFonts({ typography: { heading, body } }: SiteThemeTokens): void {
  useEffect(() => {
    // Without its font, a page stands in the next one of the list.
    for (const font of new Set([heading, body])) LOADERS[font]?.().catch(() => {});
  }, [heading, body]);
}
