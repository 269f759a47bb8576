/** The settings of one route (or, under "*", of all) on a white-label domain. */
export interface WhiteLabelEntry {
  domain?: string;
  appearance?: {
    fontFamily?: string;
    assets?: { headerLogo?: string };
    icons?: { favicon?: string };
    [setting: string]: unknown;
  };
  behavior?: Record<string, unknown>;
  messages?: Record<string, string>;
  /** False takes a section off its page. */
  displaySection?: boolean;
  children?: Record<string, WhiteLabelEntry>;
  CONSTANTS?: { DOMAINS?: string[] };
}

/** The configuration of the page's domain, by route path pattern, with "*" for all routes and "global" for the app. */
export type WhiteLabelConfig = Record<string, WhiteLabelEntry | undefined>;

let loaded: WhiteLabelConfig = {};

/** The loaded configuration; empty until it is there, and on the product's own domains. */
export const getWhiteLabelConfig = (): WhiteLabelConfig => loaded;

export function setWhiteLabelConfig(config: WhiteLabelConfig): void {
  loaded = config;
}

/** The settings of a route, by its path pattern, over those of all routes. */
export function getRouteConfig(pattern = "*"): WhiteLabelEntry {
  const all = loaded["*"];
  // A partner names the page, not its optional tab or record.
  const own = loaded[pattern.replace(/(\/\*|(\/[^/]+\?)+)$/, "")] ?? loaded[pattern];
  return {
    ...all,
    ...own,
    appearance: { ...all?.appearance, ...own?.appearance },
    behavior: { ...all?.behavior, ...own?.behavior },
    messages: { ...all?.messages, ...own?.messages },
  };
}

/** Gives the page the domain's typeface and icon. */
export function applyWhiteLabelLook(): void {
  document.documentElement.style.setProperty("--baseFont", loaded.global?.appearance?.fontFamily ?? "");
  const favicon = loaded["*"]?.appearance?.icons?.favicon ?? "/resources/images/favicon.ico";
  document.getElementById("favicon")?.setAttribute("href", favicon);
}

const PRODUCT_LOGO = "/resources/images/kestrune.svg";

export const getHeaderLogo = (): string => loaded["*"]?.appearance?.assets?.headerLogo ?? PRODUCT_LOGO;
