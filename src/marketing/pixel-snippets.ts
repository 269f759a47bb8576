// What a pasted pixel is, and whether it may be kept. It is only ever read as text. The local API runs the same checks,
// so this file imports nothing.

interface Platform {
  name: string;
  /** Recognises the network's snippet. */
  sign?: RegExp;
  /** Its first group is the pixel's id. */
  id?: RegExp;
  /** Exact names. Without a list, addresses aren't examined. */
  hosts?: string[];
  /** The calls for a page view, the start of checkout and a purchase. */
  methods?: [string, string, string];
}

// prettier-ignore
export const PIXEL_PLATFORMS: Record<string, Platform | undefined> = {
  facebook: { name: "Meta", sign: /\bfbq\(/, id: /fbq\(\s*["']init["']\s*,\s*["'](\d+)/ },
  tiktok: {
    name: "TikTok", sign: /\bttq\./, id: /ttq\.load\(\s*["']([\w-]+)/,
    hosts: ["analytics.tiktok.com", "business-api.tiktok.com"],
    methods: ["ViewContent", "InitiateCheckout", "CompletePayment"],
  },
  spotify: {
    name: "Spotify", sign: /\bspdt\(/, id: /\bkey["']?\s*:\s*["']([\w-]+)/,
    hosts: ["pixel.byspotify.com", "pixels.spotify.com", "pixel.spotify.com", "ads.spotify.com"],
    methods: ["view", "checkout", "purchase"],
  },
  reddit: {
    name: "Reddit", sign: /\brdt\(/, id: /rdt\(\s*["']init["']\s*,\s*["']([\w-]+)/,
    hosts: ["www.redditstatic.com", "www.reddit.com"],
    methods: ["PageVisit", "AddToCart", "Purchase"],
  },
  twitter: {
    name: "X (Twitter)", sign: /\btwq\(/, id: /twq\(\s*["'](?:config|init)["']\s*,\s*["']([\w-]+)/,
    hosts: ["static.ads-twitter.com", "analytics.twitter.com"],
    methods: ["PageView", "InitiateCheckout", "Purchase"],
  },
  google_ads: {
    name: "Google Ads", sign: /["'=]AW-\d/i, id: /["'=](AW-\d+)/i,
    hosts: ["googleadservices.com", "www.googleadservices.com", "google.com", "www.google.com", "www.googletagmanager.com"],
    methods: ["page_view", "begin_checkout", "conversion"],
  },
  google_analytics: {
    name: "Google Analytics", sign: /\bgtag\(/, id: /["'=](GT?-[A-Z\d]+|UA-\d+-\d+)/i,
    hosts: ["google-analytics.com", "googletagmanager.com", "www.googletagmanager.com"],
    methods: ["page_view", "begin_checkout", "purchase"],
  },
  pinterest: {
    name: "Pinterest", sign: /\bpintrk\(/, id: /pintrk\(\s*["']load["']\s*,\s*["']([\w-]+)/,
    hosts: ["s.pinimg.com", "pinimg.com", "ct.pinterest.com", "pinterest.com"],
    methods: ["pagevisit", "addtocart", "checkout"],
  },
  linkedin: {
    name: "LinkedIn", sign: /_linkedin_partner_id|\blintrk\(/, id: /_linkedin_partner_id\s*=\s*["']([\w-]+)/,
    hosts: ["snap.licdn.com", "px.ads.linkedin.com", "linkedin.com"],
    methods: ["page_view", "start_checkout", "purchase"],
  },
  snapchat: {
    name: "Snapchat", sign: /\bsnaptr\(/, id: /snaptr\(\s*["']init["']\s*,\s*["']([\w-]+)/,
    hosts: ["tr.snapchat.com", "sc-static.net"],
    methods: ["PAGE_VIEW", "START_CHECKOUT", "PURCHASE"],
  },
  bing: {
    name: "Microsoft Ads", sign: /\buetq\b/, id: /\bti["']?\s*:\s*["']?(\d+)/,
    hosts: ["bat.bing.com", "clarity.ms"],
    methods: ["pageLoad", "begin_checkout", "purchase"],
  },
  amazon: {
    name: "Amazon Ads", sign: /\bamzn\(/, id: /amzn\(\s*["']addTag["']\s*,\s*["']([\w-]+)/,
    hosts: ["amazon-adsystem.com", "media-amazon.com", "c.amazon-adsystem.com", "s.amazon-adsystem.com"],
    methods: ["PageView", "Checkout", "Off-AmazonPurchases"],
  },
  chatgpt: {
    name: "ChatGPT Ads", sign: /\boaiq\(/, id: /\bpixelId["']?\s*:\s*["']([\w-]+)/,
    hosts: ["bzrcdn.openai.com", "bzr.openai.com"],
    methods: ["page_viewed", "checkout_started", "order_created"],
  },
  custom: { name: "Custom", hosts: [] },
  unknown: { name: "Unknown" },
};

/**
 * A key without an entry stands for itself, so a message has something to print: "tiktok" gives
 * "TikTok", "foo" gives "foo".
 */
export const platformNameOf = (platform: string): string => PIXEL_PLATFORMS[platform]?.name ?? platform;

/** Microsoft's own snippet waits for its script like this. */
const BING_ALLOWED_PATTERN = /\.on(?:load|readystatechange)\s*=/;

// prettier-ignore
const PIXEL_DISALLOWED_PATTERNS: Record<string, RegExp[]> = {
  "code execution": [/\beval\b/, /\bFunction\s*\(/, /\bset(?:Timeout|Interval)\s*\(\s*["'`]/, /\.constructor\b/],
  "dynamic code loading": [/\bimport\s*\(/, /\b(?:require|importScripts)\s*\(/, /\bWorker\s*\(|\bserviceWorker\b/, /\bWebAssembly\b/],
  "storage access": [/\b(?:local|session)Storage\b/, /\bindexedDB\b/, /\.cookie(?:Store)?\b/],
  "network communication": [/\bfetch\s*\(/, /\bXMLHttpRequest\b/, /\b(?:WebSocket|EventSource)\b/, /\b(?:sendBeacon|postMessage)\b/],
  "DOM manipulation": [
    /\bdocument\.write/, /\b(?:innerHTML|outerHTML|insertAdjacentHTML)\b/, /\bwindow\.open\b/,
    /\blocation(?:\.href)?\s*=(?!=)|\blocation\.(?:assign|replace)\b/, /<(?:iframe|form|object|embed|meta|base|link)\b/i,
  ],
  "event handling": [
    /\baddEventListener\b/, BING_ALLOWED_PATTERN, /[\s"'/]on[a-z]{3,}\s*=/i,
    /\.on(?:error|click|submit|input|change|message|focus|blur|(?:key|mouse|pointer|touch)[a-z]+)\s*=/,
  ],
  "suspicious content": [/\b(?:java|vb)script:/i, /\bdata:\w*[/,;]/i, /\b(?:atob|unescape|fromCharCode)\b/, /\\[xu][\da-f{]{2}|&#/i],
};

/**
 * Counted after trimming, and inclusive: 50,000 characters pass, 50,001 don't.
 */
const MAX_LENGTH = 50_000;

/** With a scheme, or without one: "//host/x.js" loads from that host too. */
const ADDRESSES = /(?:https?:\/\/|(?<=["'`=(])[/\\]{2}|\/\/(?=[\w-]+\.\w))[^\s"')<>]*/gi;

function hostOf(address: string): string {
  const whole = /^http/i.test(address) ? address : `https:${address}`;
  return URL.canParse(whole) ? new URL(whole).hostname : address;
}

/**
 * `importProblemOf` tells the two kinds of `details` apart by the opening word "Disallowed", so
 * that wording can't change here alone.
 */
type Verdict = { ok: true } | { ok: false; reason: string; details?: string };

const refuse = (reason: string, details?: string): Verdict => ({ ok: false, reason, details });

/**
 * The first failure decides the answer, in this order: presence, length, disallowed patterns, the
 * network's sign, hosts, script tags. `platform` is a key of `PIXEL_PLATFORMS`. Without an entry
 * there is neither a sign nor a host list to compare with, and those two steps pass.
 */
export function validatePixelSnippet(snippet: unknown, platform = ""): Verdict {
  if (typeof snippet !== "string" || !snippet) return refuse("Code snippet is required.");
  const code = snippet.trim();
  if (!code) return refuse("Code snippet cannot be empty.");
  if (code.length > MAX_LENGTH) return refuse("Code snippet exceeds maximum size limit.");

  for (const [label, patterns] of Object.entries(PIXEL_DISALLOWED_PATTERNS)) {
    // The exception for Bing goes by object identity, so the list must hold this very constant and
    // not a copy of its expression. It lifts that one pattern: `n.onload=` passes for Bing, while
    // an `onload=` attribute after a space still meets the next pattern. None of these expressions
    // may get the `g` flag, since `test` would then remember its position from one snippet to the
    // next.
    const found = patterns.find((one) => one.test(code) && !(platform === "bing" && one === BING_ALLOWED_PATTERN));
    if (found) return refuse(`Snippet contains disallowed ${label} patterns.`, `Pattern detected: ${found.source}`);
  }

  const { sign, hosts } = PIXEL_PLATFORMS[platform] ?? {};
  const name = platformNameOf(platform);
  // Catches a snippet filed under the wrong network: "<script>go()</script>" has no `ttq.` and is
  // refused as TikTok.
  if (sign && !sign.test(code)) return refuse(`Code does not match expected ${name} pixel patterns.`);

  // An empty list and a missing one differ. With `[]`, as for "custom", every host found is
  // foreign; with `undefined`, as for "facebook", none is. Names are compared whole, so
  // "x.analytics.tiktok.com" isn't covered by "analytics.tiktok.com". The set names a repeated
  // host once, and stays empty when `match` returns null.
  const foreign = new Set(
    code
      .match(ADDRESSES)
      ?.map(hostOf)
      .filter((host) => hosts && !hosts.includes(host)),
  );
  if (foreign.size)
    return refuse(`External domains not allowed for ${name}.`, `Disallowed: ${[...foreign].join(", ")}`);

  // `tag` needs the `g` flag: without it `match` returns the first hit and its groups, not all the
  // hits.
  const count = (tag: RegExp) => code.match(tag)?.length ?? 0;
  // Bare code with no tags passes with 0 and 0. An extra "<script>" before a complete snippet
  // makes 2 against 1, and is refused.
  return count(/<\s*script/gi) === count(/<\/\s*script\s*>/gi)
    ? { ok: true }
    : refuse("Malformed script tags detected.");
}

/**
 * From the most telling shape to the loosest: a value labelled as an id, a quoted run of 8 or
 * more, a run of 6 or more. In `track({ id: "shop-7" })` the first finds "shop-7", which is too
 * short for the second.
 */
const CUSTOM_IDS = [/id\s*[:=]\s*["']([^"']+)["']/i, /["']([\w-]{8,})["']/, /([\w-]{6,})/];

/**
 * The order of `PIXEL_PLATFORMS` matters, because the first sign that matches wins. A Google Ads
 * snippet calls `gtag(` too, so "google_ads" must stay ahead of "google_analytics". A recognised
 * network may still come without a `pixelId`, when its sign is there but its id isn't; "custom"
 * has one in every case.
 */
export function detectPixelPlatform(snippet: string): { platform: string; pixelId?: string; baseCode: string } {
  if (!snippet) return { platform: "unknown", baseCode: snippet };
  const baseCode = snippet.trim();
  // "custom" and "unknown" have no sign, so the loop passes them by; "custom" is the fallback
  // below.
  for (const [platform, { sign, id } = {}] of Object.entries(PIXEL_PLATFORMS))
    if (sign?.test(baseCode)) return { platform, pixelId: id?.exec(baseCode)?.[1], baseCode };
  // "go()" fits no shape and gets "custom-pixel". Blank text would get it too, so a caller has to
  // turn that away first.
  const pixelId = CUSTOM_IDS.map((shape) => shape.exec(baseCode)?.[1]).find(Boolean) ?? "custom-pixel";
  return { platform: "custom", pixelId, baseCode };
}
