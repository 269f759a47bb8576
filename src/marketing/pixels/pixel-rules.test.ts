/*
 * Pins down which snippets are recognised and accepted, why others are refused, and what an import
 * of Meta pixels sends. The helpers build snippets in the shape that networks hand out, so a
 * stricter pattern that would turn away real ones fails here. The refusals start from an accepted
 * TikTok snippet where they can, and the last tests cover the functions of `meta-pixels`.
 */
import { expect, test } from "vitest";
import { detectPixelPlatform, validatePixelSnippet } from "../pixel-snippets";
import { choicesOf, importedPixels, importFbPixelCode } from "./meta-pixels";

/**
 * The space after the slashes of the inner comment matters: "// Loads" isn't read as an address,
 * while "//bat.bing.com" is.
 */
const loading = (address: string, calls: string) => `<!-- Pixel --><script type="text/javascript">
  // Loads the tag once
  !function(w,d){var s=d.createElement("script");s.async=!0;s.src="${address}";
  var f=d.getElementsByTagName("script")[0];f.parentNode.insertBefore(s,f)}(window,document);
  ${calls}</script>`;
/**
 * Google Ads and Analytics share this loader, so the id alone tells them apart: "AW-123456" fits
 * the sign of "google_ads", "G-AB12CD" doesn't and falls through to `gtag(`.
 */
const gtag = (id: string) => `<script async src="https://www.googletagmanager.com/gtag/js?id=${id}"></script>
  <script>window.dataLayer = window.dataLayer || []; function gtag(){dataLayer.push(arguments);} gtag('config', '${id}');</script>`;
/**
 * Adds a second address, often on another host of the same network. "<noscript" isn't counted as a
 * script tag, so the tags still balance.
 */
const noscript = (address: string) =>
  `<noscript><img height="1" style="display:none;" alt="" src="${address}" /></noscript>`;
/**
 * Accepted as it stands, so whatever `more` adds is the sole cause of a refusal.
 */
const tiktok = (more = "") => `<script>ttq.load('C4ABC');${more}</script>`;

// prettier-ignore
test.each([
  ["tiktok", "C4ABC", loading("https://analytics.tiktok.com/i18n/pixel/events.js", `ttq.methods=["page","on","once","enableCookie"];ttq.load('C4ABC');`)],
  ["spotify", "ab12", loading("https://pixel.byspotify.com/ping.min.js", "w.spdt('conf', { key: 'ab12' }); w.spdt('view');")],
  ["reddit", "a2_x1", loading("https://www.redditstatic.com/ads/pixel.js", "rdt('init','a2_x1');rdt('track', 'PageVisit');")],
  ["twitter", "o1abc", loading("//static.ads-twitter.com/uwt.js", "twq('config','o1abc');")],
  ["google_ads", "AW-123456", gtag("AW-123456")],
  ["google_analytics", "G-AB12CD", gtag("G-AB12CD")],
  ["pinterest", "2612", loading("https://s.pinimg.com/ct/core.js", "pintrk('load', '2612', {em: '<user_email_address>'});") + noscript("https://ct.pinterest.com/v3/?event=init&tid=2612&noscript=1")],
  ["linkedin", "771", loading("https://snap.licdn.com/li.lms-analytics/insight.min.js", `_linkedin_partner_id = "771";`) + noscript("https://px.ads.linkedin.com/collect/?pid=771&fmt=gif")],
  ["snapchat", "1a-2b", loading("https://sc-static.net/scevent.min.js", "snaptr('init', '1a-2b', {});")],
  ["bing", "5012", loading("//bat.bing.com/bat.js", `var o={ti:"5012"};o.q=w["uetq"];n.onload=n.onreadystatechange=function(){n.onload=null};`)],
  ["amazon", "9f-1", loading("https://c.amazon-adsystem.com/aat/amzn.js", `amzn("setRegion", "EU"); amzn("addTag", "9f-1");`)],
  ["chatgpt", "px_1", loading("https://bzrcdn.openai.com/sdk/oaiq.min.js", `oaiq("init", { pixelId: "px_1" });`)],
  ["custom", "shop-7", `<script>track({ id: "shop-7" })</script>`],
  ["custom", "custom-pixel", "go()"],
])("a %s snippet passes, as pixel %s", (platform, pixelId, snippet) => {
  // Both steps of `importProblemOf` in turn: the detected platform is the one the snippet is then
  // validated for.
  expect(detectPixelPlatform(snippet)).toMatchObject({ platform, pixelId });
  expect(validatePixelSnippet(snippet, platform)).toEqual({ ok: true });
});

test.each([
  [" ", "cannot be empty"],
  [tiktok("eval(x)"), "code execution"],
  [tiktok("import(x)"), "dynamic code loading"],
  [tiktok("document.cookie"), "storage access"],
  [tiktok("fetch(x)"), "network communication"],
  [tiktok("location.href = x"), "DOM manipulation"],
  [tiktok("s.onload = go"), "event handling"],
  [`${tiktok()}<img src=x onerror=go()>`, "event handling"],
  [tiktok("atob(x)"), "suspicious content"],
  ["<script>go()</script>", "expected TikTok"],
  [tiktok("s.src='HTTPS://evil.example/x.js'"), "External domains not allowed for TikTok."],
  [tiktok("s.src='https://analytics.tiktok.com@evil.example/x.js'"), "External domains"],
  [tiktok("s.src='https://x.analytics.tiktok.com/x.js'"), "External domains"],
  [tiktok("s.src='//evil.example/x.js'"), "External domains"],
  [`${tiktok()}<script src=/\\evil.example/x.js></script>`, "External domains"],
  [`<script>${tiktok()}`, "Malformed"],
])("%j is refused", (snippet, reason) => {
  // The platform is fixed, so `s.onload = go` is refused here though the Bing row above passes
  // with the like. The address with "@" has "evil.example" as its host, not the TikTok name in
  // front.
  expect(validatePixelSnippet(snippet, "tiktok")).toMatchObject({ reason: expect.stringContaining(reason) });
});

test("a snippet may have 50,000 characters", () => {
  // The spaces around the text are trimmed before counting, so the first has exactly 50,000.
  // Without a platform, neither sign nor hosts are compared.
  expect([50_000, 50_001].map((size) => validatePixelSnippet(` ${"x".repeat(size)} `).ok)).toEqual([true, false]);
});

test("an import keeps the pixels that it didn't see, and sends no empty token", () => {
  const held = ["1", "2"].map((pixelId) => ({ id: `r${pixelId}`, pixelId, hasAccessToken: true }));
  // One case for each outcome. "p1" keeps the tick from `choicesOf`, as a pixel whose account
  // never loaded would; "p2" is held and unticked; "p3" is new; "p4" is neither held nor ticked.
  // The spread comes first so that "p2" can override it.
  const choices = {
    ...choicesOf(held),
    p2: { checked: false },
    p3: { checked: true, accessToken: " t " },
    p4: { checked: false },
  };
  // "p4" yields nothing, and the token " t " is trimmed to "t". `toEqual` ignores undefined
  // properties, so the missing `id` and `accessToken` needn't be listed.
  expect(importedPixels(held, choices)).toEqual([
    { id: "r1", pixelId: "1", platform: "facebook" },
    { id: "r2", pixelId: "2", platform: "facebook", _delete: true },
    { pixelId: "3", platform: "facebook", accessToken: "t" },
  ]);
});

test("a pixel's code goes after what a field holds", () => {
  // A field that held nothing starts with the code itself, with no blank line before it.
  expect(importFbPixelCode({ pagePixels: "old" }, "CODE")).toMatchObject({
    pagePixels: "old\nCODE\n<script>\nfbq('track', 'ViewContent');\n</script>",
    conversionPixels:
      "CODE\n<script>\nfbq('track','Purchase',{\nvalue:'{VALUE}',\ncurrency: '{CURRENCY}'\n});\n</script>",
  });
});
