/** A website's look. */
export interface SiteThemeTokens {
  palette: Record<(typeof PALETTE_KEYS)[number], string>;
  typography: { heading: string; body: string };
  /** In pixels. */
  radii: { button: number; card: number };
  buttons: { style: (typeof BUTTON_STYLES)[number] };
}

/** In the order in which colours are shown and compared. */
export const PALETTE_KEYS = ["background", "surface", "text", "primary", "accent"] as const;
export const BUTTON_STYLES = ["solid", "outline", "soft"] as const;
export const MOST_RADIUS = 40;

/** The fonts that a site can use, with the package of each. */
export const SITE_FONTS: Record<string, string> = {
  Inter: "inter",
  Manrope: "manrope",
  "DM Sans": "dm-sans",
  Montserrat: "montserrat",
  "Work Sans": "work-sans",
  "Space Grotesk": "space-grotesk",
  "Bricolage Grotesque": "bricolage-grotesque",
  Archivo: "archivo",
  Oswald: "oswald",
  "Playfair Display": "playfair-display",
  Lora: "lora",
  Fraunces: "fraunces",
  Caveat: "caveat",
};

export const DEFAULT_TOKENS: SiteThemeTokens = {
  palette: { background: "#ffffff", surface: "#f4f4f5", text: "#18181b", primary: "#4338ca", accent: "#db2777" },
  typography: { heading: "Inter", body: "Inter" },
  radii: { button: 8, card: 12 },
  buttons: { style: "solid" },
};

const readMap = (value: unknown): Record<string, unknown> =>
  typeof value === "object" && value !== null && !Array.isArray(value) ? (value as Record<string, unknown>) : {};

/** Colours end up in style sheets, so only plain ones pass: "#" and hexadecimal digits. */
export const isColour = (value: unknown): value is string =>
  typeof value === "string" && /^#([\da-f]{3}|[\da-f]{4}|[\da-f]{6}|[\da-f]{8})$/i.test(value);

const isFont = (value: unknown): value is string => typeof value === "string" && Object.hasOwn(SITE_FONTS, value);
const isRadius = (value: unknown): value is number => typeof value === "number" && value >= 0 && value <= MOST_RADIUS;

/** Every token, with the default in place of one that is missing or can't be used. */
export function normalizeThemeTokens(value: unknown): SiteThemeTokens {
  const { palette, typography, radii, buttons } = readMap(value);
  const pick = <Group extends object>(defaults: Group, given: unknown, isUsable: (value: unknown) => boolean) => {
    const values = readMap(given);
    const picked = Object.entries(defaults).map(([key, usual]) => [key, isUsable(values[key]) ? values[key] : usual]);
    return Object.fromEntries(picked) as Group;
  };
  return {
    palette: pick(DEFAULT_TOKENS.palette, palette, isColour),
    typography: pick(DEFAULT_TOKENS.typography, typography, isFont),
    radii: pick(DEFAULT_TOKENS.radii, radii, isRadius),
    buttons: pick(DEFAULT_TOKENS.buttons, buttons, (style) => BUTTON_STYLES.some((each) => each === style)),
  };
}
