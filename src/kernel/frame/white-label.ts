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
