// The content security policy of the dashboard's page, in the desktop application and on the web. It goes by the settings
// that the page is served with: what isn't configured can't be reached.
import { createHash } from "node:crypto";
import { LINK_PAGES, PUBLIC_FORMS, UNLISTED_PAGES } from "../src/kernel/link-pages.ts";
import { PLAYER_HOSTS } from "../src/kit/html/players.ts";

type Config = Record<string, string>;

interface Service {
  /** The setting that switches the service on. Without one it is on. */
  key?: string;
  /** The setting that can put another service's script in its place. */
  script?: string;
  scripts: string[];
  /** What its script, its frames and the pages themselves talk to. */
  reaches: string[];
}

const SERVICES: Service[] = [
  {
    key: "GOOGLE_MAPS_KEY",
    script: "GOOGLE_MAPS_SCRIPT",
    scripts: ["https://maps.googleapis.com/maps/", "https://maps.googleapis.com/maps-api-v3/"],
    reaches: ["maps.googleapis", "places.googleapis", "fonts.googleapis", "maps.gstatic", "fonts.gstatic"].map(
      (host) => `https://${host}.com`,
    ),
  },
  {
    key: "GOOGLE_CLIENT_ID",
    script: "GOOGLE_SIGN_IN_SCRIPT",
    scripts: ["https://accounts.google.com/gsi/"],
    reaches: ["https://accounts.google.com"],
  },
  {
    key: "APPLE_CLIENT_ID",
    script: "APPLE_SIGN_IN_SCRIPT",
    scripts: ["https://appleid.cdn-apple.com/appleauth/"],
    reaches: ["https://appleid.apple.com"],
  },
  {
    key: "TURNSTILE_SITE_KEY",
    script: "BOT_CHECK_SCRIPT",
    scripts: ["https://challenges.cloudflare.com/turnstile/"],
    reaches: ["https://challenges.cloudflare.com"],
  },
  {
    key: "KSR_PUBLIC_ZENDESK_KEY",
    script: "HELP_DESK_SCRIPT",
    scripts: ["https://static.zdassets.com/"],
    reaches: [
      "https://*.zdassets.com",
      "https://*.zendesk.com",
      "wss://*.zendesk.com",
      "https://*.smooch.io",
      "wss://*.smooch.io",
    ],
  },
  {
    key: "GTM_CONTAINER_ID",
    script: "TAG_MANAGER_SCRIPT",
    scripts: ["https://www.googletagmanager.com/"],
    reaches: [
      "https://www.googletagmanager.com",
      "https://*.google-analytics.com",
      "https://analytics.google.com",
      "https://*.analytics.google.com",
    ],
  },
  ...["META_APP_ID", "META_PIXEL_ID"].map((key) => ({
    key,
    script: key === "META_APP_ID" ? "META_SDK_SCRIPT" : "META_PIXEL_SCRIPT",
    scripts: ["https://connect.facebook.net/"],
    reaches: ["https://*.facebook.com"],
  })),
  { key: "OPENAI_ADS_PIXEL_ID", scripts: [], reaches: ["https://bzr.openai.com"] },
  { key: "MEETING_BOOKING_ACCOUNT", scripts: [], reaches: ["https://*.chilipiper.com"] },
  {
    script: "STRIPE_CONNECT_SCRIPT",
    scripts: ["https://connect-js.stripe.com/", "https://js.stripe.com/"],
    reaches: ["https://*.stripe.com"],
  },
  {
    script: "BANK_SDK_SCRIPT",
    scripts: [
      "https://static.airwallex.com/",
      "https://static-demo.airwallex.com/",
      "https://static.sandbox.airwallex.com/",
    ],
    reaches: ["https://*.airwallex.com"],
  },
];

const originOf = (address = ""): string => (URL.canParse(address) ? new URL(address).origin : "");
const isReplaced = (address: string | undefined, scripts: string[]): boolean =>
  !!address && !scripts.some((known) => address.startsWith(known));

const originsOf = (hosts = ""): string[] =>
  hosts.split(",").flatMap((host) => (host.trim() ? `https://${host.trim()}` : []));

/** With these settings: the scripts that may run, the origins that may be reached, and those that may only be framed. */
export function servicesOf(config: Config): Record<"scripts" | "reaches" | "players", string[]> {
  const used = SERVICES.filter(
    ({ key, script, scripts }) => (!key || config[key]) && !(script && isReplaced(config[script], scripts)),
  );
  const named = Object.entries(config);
  return {
    scripts: [
      ...used.flatMap(({ scripts }) => scripts),
      // A script may run where a setting names it; its host's other scripts may not.
      ...named.flatMap(([name, address]) =>
        name.endsWith("_SCRIPT") && originOf(address) ? address.replace(/[?#].*/, "") : [],
      ),
    ],
    reaches: [
      ...used.flatMap(({ reaches }) => reaches),
      ...named.map(([, address]) => originOf(address)),
      ...originsOf(config.SERVER_HOSTS),
    ].filter((origin) => origin && origin !== "null"),
    players: originsOf(`${PLAYER_HOSTS.join()},${config.PLAYER_HOSTS ?? ""}`),
  };
}

/** The inline scripts or styles of a page, as sources that allow exactly these. */
export function inlineSources(html: string, element: "script" | "style"): string {
  const blocks = html.matchAll(new RegExp(`<${element}(?![^>]*\\ssrc=)[^>]*>([\\s\\S]*?)</${element}>`, "gi"));
  return [...blocks].map(([, text = ""]) => `'sha256-${createHash("sha256").update(text).digest("base64")}'`).join(" ");
}

const CONFIG = /(id="app-config">)([^<]*)/;

/** The settings that a page is served with. */
export const configOf = (html: string): Config => JSON.parse(CONFIG.exec(html)?.[2] || "{}");

/** The page with these settings over those of its build. */
export const withConfig = (html: string, config: Config): string =>
  html.replace(CONFIG, (_, start: string) => {
    const settings = JSON.stringify({ ...configOf(html), ...config });
    return start + settings.replaceAll("<", "\\u003c");
  });

/**
 * The pages run, frame, call and send forms to the configured services alone. Pictures come from any site: the records of
 * artists, shops and networks name them. Styles may be inline: the interface sets positions and sizes that way.
 */
export function dashboardPolicy(html: string, { runsServices = true } = {}): string {
  const config = configOf(html);
  const api = originOf(config.API_BASE);
  const { scripts, reaches, players } = servicesOf(config);
  // Uploads and finished exports, unless the settings know the storage better.
  const storage = config.SERVER_HOSTS ? [] : ["https://*.amazonaws.com"];
  const reached = [...new Set([...reaches, ...storage])].join(" ");
  return [
    "default-src 'self'",
    `script-src 'self' ${runsServices ? [...new Set(scripts)].join(" ") : ""} ${inlineSources(html, "script")}`,
    "style-src 'self' https: 'unsafe-inline'",
    "font-src 'self' https: data:",
    `img-src 'self' https: data: blob: ${api}`,
    `media-src 'self' https: data: blob: ${api}`,
    `connect-src 'self' data: blob: ${reached}`,
    `frame-src 'self' data: blob: ${reached} ${players.join(" ")}`,
    `form-action 'self' ${reached}`,
    "worker-src 'self' blob:",
    "object-src 'none'",
    "base-uri 'self'",
    "frame-ancestors 'self'",
  ].join("; ");
}

// The camera isn't among them: the bank and the payment providers take pictures of documents in frames of their own.
const PERMISSIONS = ["microphone", "geolocation"].map((name) => `${name}=(self)`);
const NO_PERMISSIONS = ["display-capture", "usb", "serial", "hid", "midi", "browsing-topics"].map(
  (name) => `${name}=()`,
);

interface PageKind {
  /** Its address may be the key to what it shows. */
  isByLink: boolean;
  /** Whether search engines may list it. */
  isListed: boolean;
}

/** What the web sends with the page. */
const pageHeaders = (html: string, { isByLink, isListed }: PageKind): Record<string, string> => ({
  "Cache-Control": "no-cache",
  "Content-Security-Policy": dashboardPolicy(html, { runsServices: !isByLink }),
  "Permissions-Policy": [...PERMISSIONS, ...NO_PERMISSIONS].join(", "),
  "Referrer-Policy": isByLink ? "no-referrer" : "strict-origin-when-cross-origin",
  "Strict-Transport-Security": "max-age=31536000",
  "X-Content-Type-Options": "nosniff",
  ...(!isListed && { "X-Robots-Tag": "noindex" }),
});

/** The first pattern that fits an address holds, in any case of its letters. */
const KINDS: [pattern: string, kind: PageKind][] = [
  [`^/(${PUBLIC_FORMS.join("|")})/`, { isByLink: true, isListed: true }],
  [`^/(${LINK_PAGES.join("|")})/`, { isByLink: true, isListed: false }],
  [`^/(${UNLISTED_PAGES.join("|")})([/?]|$)`, { isByLink: false, isListed: false }],
  ["^/", { isByLink: false, isListed: true }],
];

export const headersAt = (path: string, html: string): Record<string, string> =>
  pageHeaders(html, KINDS.find(([pattern]) => new RegExp(pattern, "i").test(path))![1]);

/** The same for any web server. */
export const headersByAddress = (html: string): Record<string, Record<string, string>> =>
  Object.fromEntries(KINDS.map(([pattern, kind]) => [pattern, pageHeaders(html, kind)]));
