import { readServedConfig, WEB_DOMAINS } from "./served-config";

interface AppConfig {
  /** Where the platform's API answers; empty for the address that served the page. */
  API_BASE: string;
  /** The web site where people buy tickets. */
  API_CONSUMER: string;
  /** What the formats of webhooks hold, for developers. */
  WEBHOOK_DOCS: string;
  /** Where the websites lie that organisers build: an address is a name of their choice, a dot and this. */
  SITE_DOMAIN: string;
  /** The same of the two white-label partners. */
  VL_CONSUMER: string;
  QUIL_CONSUMER: string;
  /** The dashboard on the web, for links that the desktop app gives out. */
  WEB_DASHBOARD: string;
  /** The names that the product's own hosts go by, such as "kestrune" of www.kestrune.example; separated by commas. */
  OWN_DOMAINS: string;
  /** One more host that counts as the product's own. */
  OWN_HOST: string;
  /** What the name of the QA host begins with, which doesn't count as the product's own. */
  QA_HOST_LABEL: string;
  /** The product's main and its short web domain, whose sites share what a visitor has chosen. */
  WEB_DOMAIN: string;
  SHORT_WEB_DOMAIN: string;
  /** Where the main web site answers for consent to advertising. Its default is in the boot page, for the content policy. */
  PUBLIC_API_BASE: string;
  /** Where uploaded pictures and files are served from. */
  CDN_URL: string;
  /** Another host that serves the files below `/resources/`, such as the logo. */
  ASSET_URL: string;
  X_SOURCE_ORIGIN: string;
  SENTRY_DSN: string;
  KSR_PUBLIC_ZENDESK_KEY: string;
  GTM_CONTAINER_ID: string;
  GOOGLE_MAPS_KEY: string;
  GOOGLE_MAPS_SCRIPT: string;
  /** Draws maps where no key is set. It searches no places. */
  PLAIN_MAPS_SCRIPT: string;
  /** Gives pictures of maps where no key is set. */
  PLAIN_STILL_MAPS: string;
  GOOGLE_CLIENT_ID: string;
  GOOGLE_SIGN_IN_SCRIPT: string;
  /** Adds a calendar by its address. */
  GOOGLE_CALENDAR: string;
  APPLE_CLIENT_ID: string;
  APPLE_SIGN_IN_SCRIPT: string;
  TURNSTILE_SITE_KEY: string;
  BOT_CHECK_SCRIPT: string;
  /** The oEmbed service that turns a pasted address into a player, and its key. */
  OEMBED_URL: string;
  IFRAME_API_KEY: string;
  /**
   * Hosts that the platform's answers send the pages to, separated by commas: its storage, a lender's application, a
   * widget's preview. The content policy lets them through; without any, it lets the storage service's.
   */
  SERVER_HOSTS: string;
  /** Hosts whose players texts may embed besides the well-known ones, such as the service's own; separated by commas. */
  PLAYER_HOSTS: string;
  SEAT_MAP_CREATOR_HOST: string;
  /** Draws the seat chart provider's charts and its designer. */
  SEAT_CHART_SCRIPT: string;
  MEETING_BOOKING_SCRIPT: string;
  /** The account at the booking service, and the field of its form that must be sent empty. */
  MEETING_BOOKING_ACCOUNT: string;
  MEETING_BOOKING_FIELD: string;
  HELP_DESK_SCRIPT: string;
  TAG_MANAGER_SCRIPT: string;
  /** The phone app's number in its store, by which browsers offer it. */
  APP_STORE_ID: string;
  /** The phone app's pages in the two stores. */
  APP_STORE_URL: string;
  GOOGLE_PLAY_URL: string;
  /** The same of the door staff's app. */
  DOOR_APP_STORE_URL: string;
  DOOR_APP_GOOGLE_PLAY_URL: string;
  FACEBOOK_URL: string;
  X_URL: string;
  /** What a new account agrees to. */
  TERMS_URL: string;
  PRIVACY_URL: string;
  /** The address of a partner domain's white-label configuration, a JSON document. */
  WHITE_LABEL_URL: string;
  /** "true" closes the dashboard for maintenance; the second says until when, in words. */
  MAINTENANCE: string;
  MAINTENANCE_UNTIL: string;
  /** Draws the bank's embedded components in place of the bank's own library. */
  BANK_SDK_SCRIPT: string;
  /** Below it lie the bank's pages that show a card's number. */
  BANK_CARD_FRAME: string;
  /** Draws the form in which a team pays for its hotels and flights, and the one that gives it the page's colours. */
  TRAVEL_PAYMENT_SCRIPT: string;
  TRAVEL_PAYMENT_THEME_SCRIPT: string;
  /** Draws Stripe's embedded components. */
  STRIPE_CONNECT_SCRIPT: string;
  /** Where a brand manages an account at the payment provider itself. */
  STRIPE_DASHBOARD_URL: string;
  XENDIT_DASHBOARD_URL: string;
  META_APP_ID: string;
  META_SDK_SCRIPT: string;
  /** The two pixels that measure the product's own advertising; one without its id isn't loaded. */
  META_PIXEL_ID: string;
  META_PIXEL_SCRIPT: string;
  OPENAI_ADS_PIXEL_ID: string;
  OPENAI_ADS_SCRIPT: string;
  SUPPORT_EMAIL: string;
  CLIENT_SUPPORT_EMAIL: string;
  /** The rollout flags that are held back, separated by commas. */
  ROLLOUT_FLAGS_OFF: string;
  /** "true" fills the workspaces of events with examples, and sends nothing that is changed there. */
  WORKSPACE_DEMO: string;
}

const defaults: AppConfig = {
  API_BASE: "",
  API_CONSUMER: "https://www.kestrune.example",
  WEBHOOK_DOCS: "https://www.kestrune.example/developers/webhooks",
  SITE_DOMAIN: "sites.kestrune.example",
  VL_CONSUMER: "https://www.velmora.example",
  QUIL_CONSUMER: "",
  WEB_DASHBOARD: "https://dashboard.kestrune.example",
  OWN_DOMAINS: "kestrune",
  OWN_HOST: "",
  QA_HOST_LABEL: "qa",
  ...WEB_DOMAINS,
  PUBLIC_API_BASE: "",
  CDN_URL: "",
  ASSET_URL: "",
  X_SOURCE_ORIGIN: "",
  SENTRY_DSN: "",
  KSR_PUBLIC_ZENDESK_KEY: "",
  GTM_CONTAINER_ID: "",
  GOOGLE_MAPS_KEY: "",
  GOOGLE_MAPS_SCRIPT: "https://maps.googleapis.com/maps/api/js",
  PLAIN_MAPS_SCRIPT: "",
  PLAIN_STILL_MAPS: "",
  GOOGLE_CLIENT_ID: "",
  GOOGLE_SIGN_IN_SCRIPT: "https://accounts.google.com/gsi/client",
  GOOGLE_CALENDAR: "https://calendar.google.com",
  APPLE_CLIENT_ID: "",
  APPLE_SIGN_IN_SCRIPT: "https://appleid.cdn-apple.com/appleauth/static/jsapi/appleid/1/en_US/appleid.auth.js",
  TURNSTILE_SITE_KEY: "",
  BOT_CHECK_SCRIPT: "https://challenges.cloudflare.com/turnstile/v0/api.js",
  OEMBED_URL: "",
  IFRAME_API_KEY: "",
  SERVER_HOSTS: "",
  PLAYER_HOSTS: "",
  SEAT_MAP_CREATOR_HOST: "",
  SEAT_CHART_SCRIPT: "",
  MEETING_BOOKING_SCRIPT: "",
  MEETING_BOOKING_ACCOUNT: "",
  MEETING_BOOKING_FIELD: "",
  HELP_DESK_SCRIPT: "https://static.zdassets.com/ekr/snippet.js",
  TAG_MANAGER_SCRIPT: "https://www.googletagmanager.com/gtm.js",
  APP_STORE_ID: "1000000000",
  APP_STORE_URL: "https://apps.apple.com/app/id1000000000",
  GOOGLE_PLAY_URL: "https://play.google.com/store/apps/details?id=example.kestrune.varivuvi",
  DOOR_APP_STORE_URL: "https://apps.apple.com/app/id1000000001",
  DOOR_APP_GOOGLE_PLAY_URL: "https://play.google.com/store/apps/details?id=example.kestrune.scanrook",
  FACEBOOK_URL: "https://www.facebook.com/kestrune",
  X_URL: "https://x.com/kestrune",
  TERMS_URL: "https://www.kestrune.example/terms",
  PRIVACY_URL: "https://www.kestrune.example/privacy",
  WHITE_LABEL_URL: "",
  MAINTENANCE: "",
  MAINTENANCE_UNTIL: "",
  BANK_SDK_SCRIPT: "",
  BANK_CARD_FRAME: "https://www.airwallex.com/issuing/pci/v2",
  TRAVEL_PAYMENT_SCRIPT: "",
  TRAVEL_PAYMENT_THEME_SCRIPT: "",
  STRIPE_CONNECT_SCRIPT: "https://connect-js.stripe.com/v1.0/connect.js",
  STRIPE_DASHBOARD_URL: "https://dashboard.stripe.com",
  XENDIT_DASHBOARD_URL: "https://dashboard.xendit.co",
  META_APP_ID: "",
  META_SDK_SCRIPT: "https://connect.facebook.net/en_US/sdk.js",
  META_PIXEL_ID: "",
  META_PIXEL_SCRIPT: "https://connect.facebook.net/en_US/fbevents.js",
  OPENAI_ADS_PIXEL_ID: "",
  OPENAI_ADS_SCRIPT: "",
  SUPPORT_EMAIL: "support@kestrune.example",
  CLIENT_SUPPORT_EMAIL: "clients@kestrune.example",
  ROLLOUT_FLAGS_OFF: "brandOnboarding",
  WORKSPACE_DEMO: "",
};

const builtIn = Object.fromEntries(
  Object.keys(defaults).flatMap((key) => {
    const value: unknown = import.meta.env[`VITE_${key}`];
    return typeof value === "string" ? [[key, value]] : [];
  }),
);

export const appConfig: AppConfig = { ...defaults, ...builtIn, ...readServedConfig<AppConfig>() };

export const isProd = import.meta.env.PROD;

/** Whether this page runs in the desktop application, under its own scheme. */
export const isAppScheme = (): boolean =>
  typeof location !== "undefined" && (location.protocol === "ze-rariravo:" || location.host === "-.ze-rariravo");
