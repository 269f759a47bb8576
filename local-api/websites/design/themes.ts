/*
 * Holds the table of saved themes, filled at the start with two looks of brand "10" that lay their
 * own values over DEFAULT_TOKENS.
 */
import { DEFAULT_TOKENS, type SiteThemeTokens } from "../../../src/websites/page/theme-tokens.ts";
import { table } from "../../table.ts";

interface ThemeRow {
  id: string;
  brandId: string;
  name: string;
  tokens: SiteThemeTokens;
}

/**
 * Replaces the whole palette, so it has to name all five colours; the rest of that theme stays at
 * the defaults.
 */
const midnight = { background: "#12131f", surface: "#1f2135", text: "#f4f2ff", primary: "#f7b733", accent: "#fc4a6b" };

/** The looks that a brand has saved by name. */
export const themes = table<ThemeRow>(() => [
  {
    id: "1",
    brandId: "10",
    name: "Lantern light",
    tokens: {
      ...DEFAULT_TOKENS,
      palette: { background: "#fffaf2", surface: "#f6ead7", text: "#22160e", primary: "#a63d1f", accent: "#e0a12b" },
      typography: { heading: "Fraunces", body: "Work Sans" },
    },
  },
  { id: "2", brandId: "10", name: "Midnight", tokens: { ...DEFAULT_TOKENS, palette: midnight } },
]);
