export interface AppConfig {
  /** Where the platform's API answers; empty for the address that served the page. */
  API_BASE: string;
  /** The web site where people buy tickets. */
  API_CONSUMER: string;
  /** The same of the first white-label partner. */
  VL_CONSUMER: string;
  /** Where uploaded pictures and files are served from. */
  CDN_URL: string;
  ASSET_URL: string;
  X_SOURCE_ORIGIN: string;
  SENTRY_DSN: string;
  KSR_PUBLIC_ZENDESK_KEY: string;
  GTM_CONTAINER_ID: string;
  GOOGLE_MAPS_KEY: string;
  GOOGLE_CLIENT_ID: string;
  APPLE_CLIENT_ID: string;
  TURNSTILE_SITE_KEY: string;
  IFRAME_API_KEY: string;
  SEAT_MAP_CREATOR_HOST: string;
  MEETING_BOOKING_SCRIPT: string;
  /** The rollout flags that are held back, separated by commas. */
  ROLLOUT_FLAGS_OFF: string;
}

const defaults: AppConfig = {
  API_BASE: "",
  API_CONSUMER: "https://www.kestrune.example",
  VL_CONSUMER: "https://www.velmora.example",
  CDN_URL: "",
  ASSET_URL: "",
  X_SOURCE_ORIGIN: "",
  SENTRY_DSN: "",
  KSR_PUBLIC_ZENDESK_KEY: "",
  GTM_CONTAINER_ID: "",
  GOOGLE_MAPS_KEY: "",
  GOOGLE_CLIENT_ID: "",
  APPLE_CLIENT_ID: "",
  TURNSTILE_SITE_KEY: "",
  IFRAME_API_KEY: "",
  SEAT_MAP_CREATOR_HOST: "",
  MEETING_BOOKING_SCRIPT: "",
  ROLLOUT_FLAGS_OFF: "",
};

// Whoever serves the boot page may write settings into it; the build's own come from its environment.
function readServedConfig(): Partial<AppConfig> {
  const text = typeof document === "undefined" ? null : document.getElementById("app-config")?.textContent;
  return text ? (JSON.parse(text) as Partial<AppConfig>) : {};
}

const builtIn = Object.fromEntries(
  Object.keys(defaults).flatMap((key) => {
    const value: unknown = import.meta.env[`VITE_${key}`];
    return typeof value === "string" ? [[key, value]] : [];
  }),
);

export const appConfig: AppConfig = { ...defaults, ...builtIn, ...readServedConfig() };

export const isProd = import.meta.env.PROD;

/** Whether this page runs in the desktop application, under its own scheme. */
export const isAppScheme = (): boolean =>
  typeof location !== "undefined" && (location.protocol === "ze-rariravo:" || location.host === "-.ze-rariravo");
