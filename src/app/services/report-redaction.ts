// Error reports leave the platform, so the addresses in them lose whatever signs somebody in or opens a private page.
import { LINK_PAGES } from "@/kernel/link-pages";

const MARK = "REDACTED";
const TOKEN_PARAMETERS = ["token", "invitationToken", "code", "state", "key", "pk", "previewKey", "signature", "email"];
const FRAGMENT_TOKENS = [
  "token",
  "access_token",
  "id_token",
  "code",
  "state",
  "email",
  "enrollment",
  "claim",
  "lpx_signup",
  "payout",
  "request",
];
const HAND_OFF_PATHS = ["/welcome/sign-in", "/welcome/create-account", "/welcome/payout-mode", "/start"];
const HAND_OFF_FRAGMENT = /handoff/i;
const NESTED_ADDRESSES = ["next", "redirect", "redirect_uri", "callback"];
const DEPTH_LIMIT = 3;

function mark(parameters: URLSearchParams, names: string[]): boolean {
  const found = names.filter((name) => parameters.has(name));
  for (const name of found) parameters.set(name, MARK);
  return found.length > 0;
}

export function redactReportUrl(address: string, depth = 0): string {
  const url = URL.parse(address, document.baseURI);
  if (!url) return address;
  const before = url.href;
  mark(url.searchParams, TOKEN_PARAMETERS);

  if (url.hash) {
    const fragment = new URLSearchParams(url.hash.slice(1));
    if (mark(fragment, FRAGMENT_TOKENS)) url.hash = fragment.toString();
    if (HAND_OFF_PATHS.includes(url.pathname.replace(/\/+$/, "")) || HAND_OFF_FRAGMENT.test(url.hash)) url.hash = MARK;
  }

  for (const name of depth < DEPTH_LIMIT ? NESTED_ADDRESSES : []) {
    const nested = url.searchParams.get(name);
    const redacted = nested && redactReportUrl(nested, depth + 1);
    if (redacted && redacted !== nested) url.searchParams.set(name, redacted);
  }

  if (url.href === before) return address;
  return address.startsWith(url.origin) ? url.href : url.pathname + url.search + url.hash;
}

/** The steps that hold the key of a page that a link opens, in its own address and in those of its requests. */
const LINK_KEYS = new RegExp(`(?<=/(${LINK_PAGES.join("|")})s?/)[^/?#\\s"]+`, "gi");

const ADDRESS = /(?<![^\s"'(])(?:[a-z-]+:\/)?\/[^\s"'()<>]+/g;
const EMAIL = /[^\s"'()<>:;,=/]+(?:@|%40)[\w-]+(?:\.[\w-]+)+/g;
const CODE_FILE = /\.m?js(:\d+)*$/;
const RECORD_STEP = /(?<=\/)(?=[^/]*[\d%@]|[^/]{30})[^/]+/g;

/** Which page or request it was, not of which record, nor what was searched for: `/event/:id/orders`. */
function patternOf(address: string): string {
  const [plain = ""] = redactReportUrl(address).split(/[?#]/);
  const [origin = ""] = /^[a-z-]+:\/\/[^/]*/.exec(plain) ?? [];
  const path = plain.slice(origin.length);
  return origin + (CODE_FILE.test(path) ? path : path.replaceAll(RECORD_STEP, ":id"));
}

/** How reports name an element: `button[aria-label="Select Ann Lee"]`. */
const ELEMENT_TEXT = /(?<=\[(?:aria-label|title|alt)=").*?(?="\]|$)/gs;

/** A report with every address, email and element's text in it redacted, wherever it stands. */
export function redactReport<Report>(report: Report): Report {
  const redacted = (name: string, value: unknown) => {
    // The reporter's own working data is never sent, and refers to itself.
    if (name === "sdkProcessingMetadata") return undefined;
    if (typeof value !== "string") return value;
    if (/query|fragment/.test(name)) return MARK;
    return value
      .replaceAll(ELEMENT_TEXT, MARK)
      .replaceAll(LINK_KEYS, MARK)
      .replaceAll(ADDRESS, patternOf)
      .replaceAll(EMAIL, MARK);
  };
  return { ...report, ...JSON.parse(JSON.stringify(report, redacted)) };
}
