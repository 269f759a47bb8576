// A document's colours and fonts, worked out against the brand's guidelines. The local API reads this file too.
import { isHardToRead, luminanceOf } from "../kit/values/contrast.ts";
import { BRAND_KIT_MARKER, type DesignBlock, type DesignStyleSettings } from "./design-document.ts";

const SANS = "Arial, Helvetica, sans-serif";
const SERIF = "Georgia, 'Times New Roman', serif";

/** What every email app has. */
export const BUILT_IN_FONTS = [
  SANS,
  "Helvetica, Arial, sans-serif",
  "Verdana, Geneva, sans-serif",
  "Tahoma, Verdana, sans-serif",
  "'Trebuchet MS', Arial, sans-serif",
  SERIF,
  "'Times New Roman', Times, serif",
  "'Courier New', Courier, monospace",
];

const KNOWN_FONTS = [
  ...BUILT_IN_FONTS,
  ...["Inter", "Lato", "Montserrat", "Open Sans", "Oswald", "Poppins", "Raleway", "Roboto"].map(
    (name) => `'${name}', ${SANS}`,
  ),
  ...["Lora", "Merriweather", "Playfair Display"].map((name) => `'${name}', ${SERIF}`),
];

export const fontNameOf = (stack: string) => stack.split(",")[0]!.replaceAll(/['"]/g, "").trim();
/**
 * Looks a guideline's font name up by the first family of each stack, ignoring case and outer
 * spaces: " lato " finds the stack that starts with 'Lato'. An unknown or empty name gives null.
 */
const stackOf = (name = "") =>
  KNOWN_FONTS.find((stack) => fontNameOf(stack).toLowerCase() === name.trim().toLowerCase()) ?? null;

/**
 * Three or six digits after the hash: "#fff" and "#1f2328" pass, while "#ffff", "red" and anything
 * that isn't a string fail.
 */
export const isHexColour = (value: unknown): value is string =>
  typeof value === "string" && /^#([\da-f]{3}){1,2}$/i.test(value);

/**
 * Also the last resort for every setting, and the shape that ResolvedEmailStyle is built on.
 */
export const DEFAULT_STYLE = {
  backgroundColor: "#f4f4f5",
  contentBackgroundColor: "#ffffff",
  contentWidth: 600,
  fontFamily: SANS,
  textColor: "#1f2328",
  linkColor: "#2457d6",
};
export const CONTENT_WIDTHS = { min: 480, max: 800 };

/** The brand kit's colour for each colour setting. */
export const KIT_ROLES = {
  backgroundColor: "background",
  contentBackgroundColor: "contentBackground",
  textColor: "text",
  linkColor: "primary",
} as const;
export type ColourSetting = keyof typeof KIT_ROLES;

/**
 * The colour keys come from KIT_ROLES, so a role added there must also be filled in by
 * buildBrandKit before this compiles.
 */
export type BrandKitValues = { name: string } & Record<
  (typeof KIT_ROLES)[ColourSetting] | "bodyFont" | "headingFont" | "logoUrl",
  string | null
>;

export interface BrandKit {
  values: BrandKitValues;
  palette: { name: string; hex: string }[];
  fonts: { name: string; stack: string }[];
}

interface Guidelines {
  colors: { hex: string; name: string; role: string }[];
  typography: { name: string; use: string }[];
  logos: { kind: string; url: string }[];
}

/**
 * Turns guidelines into one value per role, with null where they offer nothing usable. Null is
 * what lets resolveEmailStyle fall back to its defaults, so a missing value shouldn't become an
 * empty string here.
 */
export function buildBrandKit(guidelines: Guidelines | null | undefined, brandName: string): BrandKit {
  const { colors = [], typography = [], logos = [] } = guidelines ?? {};
  // Unusable colours go before places are counted, so a background with a bad hex doesn't use up
  // the first place.
  const colours = colors.filter(({ hex }) => isHexColour(hex));
  // The place picks among colours of the same role, in the order of the guidelines. The second
  // background becomes the content background; with only one, that value is null.
  const colour = (role: string, place = 0) => colours.filter((each) => each.role === role)[place]?.hex ?? null;
  const fonts = typography.flatMap(({ name }) => (stackOf(name) ? [{ name, stack: stackOf(name)! }] : []));
  const font = (use: string) => stackOf(typography.find((each) => each.use === use)?.name);
  // Without a usable body font, the first listed font with a known stack is taken. The heading
  // font then falls back to this one.
  const bodyFont = font("body") ?? fonts[0]?.stack ?? null;
  const logo = (logos.find(({ kind }) => kind === "primary") ?? logos[0])?.url ?? "";
  return {
    values: {
      primary: colour("primary") ?? colour("accent"),
      text: colour("text"),
      background: colour("background"),
      contentBackground: colour("background", 1),
      bodyFont,
      headingFont: font("heading") ?? bodyFont,
      logoUrl: /^https?:\/\//i.test(logo) ? logo : null,
      name: brandName,
    },
    palette: colours.map(({ name, hex }) => ({ name: name || hex, hex })),
    fonts,
  };
}

export type ResolvedEmailStyle = typeof DEFAULT_STYLE & { headingFontFamily: string; brand: BrandKitValues };

/**
 * The marker gives the brand's colour, or the fallback if the brand has none. A valid hex stands
 * as it is, and anything else, such as an unset value, gives the fallback.
 */
const resolveColour = (value: unknown, brandColour: string | null, fallback: string) =>
  value === BRAND_KIT_MARKER ? (brandColour ?? fallback) : isHexColour(value) ? value : fallback;

/** Where the guidelines' text couldn't be read on the message's area, it stands on their background, or on what suits it. */
function areaUnder(text: string, area: string, { background }: BrandKitValues): string {
  // The first ground that the text can be read on wins: the usual area, then the brand's
  // background, then plain ink. White text that suits neither of the first two gets "#111111".
  if (!isHardToRead([area, text])) return area;
  return background && !isHardToRead([background, text]) ? background : inkOn(text);
}

/**
 * Without a brand, the kit is built from nothing, so its colours and fonts are null and settings
 * that follow the kit get the defaults.
 */
export function resolveEmailStyle(
  settings: DesignStyleSettings | null | undefined,
  brand = buildBrandKit(null, "").values,
): ResolvedEmailStyle {
  const colour = (name: ColourSetting) => resolveColour(settings?.[name], brand[KIT_ROLES[name]], DEFAULT_STYLE[name]);
  const follows = (name: ColourSetting) => settings?.[name] === BRAND_KIT_MARKER;
  const [text, usualArea, link] = [colour("textColor"), colour("contentBackgroundColor"), colour("linkColor")];
  // The area is only replaced when both it and the text follow the kit. If either was picked for
  // this document, the pair is kept as chosen.
  const area =
    follows("textColor") && follows("contentBackgroundColor") ? areaUnder(text, usualArea, brand) : usualArea;
  // A main colour for light paper may be lost on the dark ground.
  const isLinkLost = area !== usualArea && follows("linkColor") && isHardToRead([area, link]);
  // Going through a string lets a missing width become NaN, which gives 600 below. Other widths
  // are held within the limits: 300 becomes 480 and 900 becomes 800.
  const width = Number.parseFloat(`${settings?.contentWidth}`);
  const font = settings?.fontFamily ?? "";
  const followsKit = font === BRAND_KIT_MARKER;
  // A font of one's own may hold only word characters, spaces, commas, quotes and hyphens, up to
  // 200 of them. An empty name or one with a semicolon gives SANS. Headings get a font of their
  // own only when the kit is followed.
  const fontFamily = followsKit ? (brand.bodyFont ?? SANS) : /^[\w ,'"-]{1,200}$/.test(font) ? `${font}` : SANS;
  return {
    backgroundColor: colour("backgroundColor"),
    contentBackgroundColor: area,
    textColor: text,
    linkColor: isLinkLost ? text : link,
    contentWidth: Number.isNaN(width)
      ? DEFAULT_STYLE.contentWidth
      : Math.min(Math.max(width, CONTENT_WIDTHS.min), CONTENT_WIDTHS.max),
    fontFamily,
    headingFontFamily: (followsKit && brand.headingFont) || fontFamily,
    brand,
  };
}

/** A block's own colour. The brand kit's is the one of the role that the block would otherwise follow. */
export const blockColour = (
  value: unknown,
  style: ResolvedEmailStyle,
  follows: ColourSetting,
  unset = style[follows],
) => resolveColour(value, style.brand[KIT_ROLES[follows]], unset);

/** White or near black, whichever reads better on the colour. */
export const inkOn = (hex: string): string => (luminanceOf(hex) > 0.19 ? "#111111" : "#ffffff");

export const HEADING_SIZES = { h1: 30, h2: 24, h3: 18 };
/** Between the message column's edge and its blocks. */
export const SIDE_SPACE = 24;

/** The space above and below a block, in pixels. */
export function spacingOf({ type, data }: DesignBlock): [number, number] {
  // Used where a padding isn't a number. A stored 0 is kept and a negative one becomes 0, so a
  // heading with 24 above and nothing set below gives [24, 10].
  const usual = type === "spacer" || type === "content" ? 0 : 10;
  const pixels = (value: unknown) => (typeof value === "number" ? Math.max(0, value) : usual);
  return [pixels(data.paddingTop), pixels(data.paddingBottom)];
}
