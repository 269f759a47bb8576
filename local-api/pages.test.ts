/*
 * Starts a real server over a temporary folder of small pages and checks over HTTP how it
 * compresses, caches and protects them. Other tests compute the policy straight from the project's
 * own index.html, or run a build in the temporary folder. The tests share that folder and run in
 * order, so what one writes there the later ones find.
 */
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { build } from "vite";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { dashboardPolicy, withConfig } from "../app/page-policy.ts";
import { compressPages } from "../scripts/build-pages.mjs";
import { pageSettings } from "../vite.config.ts";
import { start, type LocalServer } from "./server.ts";

const SCRIPT = "console.log('the dashboard');\n".repeat(100);
const pages = mkdtempSync(join(tmpdir(), "pages-"));
let server: LocalServer;
const get = (path: string, headers = {}) => fetch(server.url + path, { headers });

beforeAll(async () => {
  for (const folder of ["assets", "resources"]) {
    mkdirSync(join(pages, folder));
    writeFileSync(join(pages, folder, "code.js"), SCRIPT);
  }
  writeFileSync(join(pages, "index.html"), `<script id="app-config">{}</script><script>boot()</script>`);
  // Runs after the files are written, since it can only compress what is already in the folder.
  await compressPages(pages);
  server = await start({ pages, config: { HELP_DESK_SCRIPT: "https://desk.example/widget.js" } });
});
afterAll(async () => {
  await server.stop();
  rmSync(pages, { recursive: true });
});

test.each(["br", "gzip", "identity"])("a file comes as %s to who asks for that", async (encoding) => {
  const answer = await get("/assets/code.js", { "Accept-Encoding": encoding });
  // An uncompressed answer has no such header, so its absence counts as "identity".
  expect(answer.headers.get("Content-Encoding") ?? "identity").toBe(encoding);
  expect(answer.headers.get("Content-Type")).toContain("javascript");
  expect(answer.headers.get("Cache-Control")).toContain("immutable");
  // By now fetch has decoded the body, so the same text is expected for all three encodings.
  expect(await answer.text()).toBe(SCRIPT);
});

test.each(["/resources/code.js", "/events"])("%s isn't sent again while it is unchanged", async (path) => {
  const first = await get(path);
  // Sending the ETag back makes the request conditional, and 304 means that no body is sent again.
  expect((await get(path, { "If-None-Match": first.headers.get("ETag") })).status).toBe(304);
});

test.each(["/assets/gone.js", "/resources/gone.png"])("the missing %s is no page, and isn't kept", async (path) => {
  const answer = await get(path);
  // A null here means that the header is absent, so the failed answer carries no lifetime.
  expect([answer.status, answer.headers.get("Cache-Control")]).toEqual([404, null]);
});

test("the demonstration asks the local API, whatever platform the pages were built for", async () => {
  // Replaces the shared page for the tests below too, because the server reads index.html anew on
  // each request.
  writeFileSync(join(pages, "index.html"), `<script id="app-config">{"API_BASE":"https://api.example.com"}</script>`);
  const demo = await start({ pages, isDemo: true });
  const page = await (await fetch(demo.url)).text();
  await demo.stop();
  expect(page).toContain('"API_BASE":""');
});

test("the page runs its own and the configured scripts only, and no other site may frame it", async () => {
  const { headers } = await get("/event/101/tickets");
  const policy = headers.get("Content-Security-Policy")!.split("; ");
  const scripts = policy.find((rule) => rule.startsWith("script-src"));
  expect(scripts).toMatch(/https:\/\/desk\.example\/widget\.js .*'sha256-/);
  // "https: " with its space catches a bare scheme, which would let in scripts from any https
  // host. A full address such as the help desk's doesn't match it.
  expect(scripts).not.toMatch(/unsafe|https: |googletagmanager/);
  // The lookahead makes the same distinction: "https:" fails unless "//" follows, so single hosts
  // may be listed but not the whole scheme.
  for (const kind of ["connect-src", "frame-src", "form-action"])
    expect(policy.find((rule) => rule.startsWith(kind))).not.toMatch(/https:(?!\/\/)|googletagmanager/);
  expect(policy).toContain("frame-ancestors 'self'");
  expect(headers.get("Strict-Transport-Security")).toContain("max-age");
  expect(headers.get("X-Content-Type-Options")).toBe("nosniff");
  expect(headers.get("Referrer-Policy")).toBe("strict-origin-when-cross-origin");
});

test.each([
  ["/Contract/a1b2", "noindex"],
  ["/trade-application/a1b2", null],
  ["/promo-code-sales?token=a1b2", "noindex"],
  ["/join/vendor?token=a1b2", "noindex"],
  ["/signin", null],
])("%s tells search engines %j", async (path, rule) => {
  // For a path without a rule the header is missing, which get() reports as null.
  expect((await get(path)).headers.get("X-Robots-Tag")).toBe(rule);
});

test("a service that is switched on may be reached on all its hosts", () => {
  const keys = { KSR_PUBLIC_ZENDESK_KEY: "desk", OPENAI_ADS_PIXEL_ID: "pixel" };
  // Captures the sources of connect-src up to the next semicolon, so a host listed under another
  // directive can't satisfy the test.
  const reached = /connect-src ([^;]*)/.exec(dashboardPolicy(withConfig(readFileSync("index.html", "utf8"), keys)))![1];
  expect(reached!.split(" ")).toEqual(expect.arrayContaining(["wss://*.smooch.io", "https://bzr.openai.com"]));
});

test("with every service switched on, the policy still fits into one value of nginx's settings", () => {
  const services = ["GOOGLE_MAPS_KEY", "GOOGLE_CLIENT_ID", "APPLE_CLIENT_ID", "TURNSTILE_SITE_KEY", "GTM_CONTAINER_ID"];
  services.push(
    "KSR_PUBLIC_ZENDESK_KEY",
    "META_APP_ID",
    "META_PIXEL_ID",
    "OPENAI_ADS_PIXEL_ID",
    "MEETING_BOOKING_ACCOUNT",
  );
  const config = Object.fromEntries(services.map((key) => [key, "on"]));
  // Leaves 500 characters spare: the policy must stay below 3596.
  expect(dashboardPolicy(withConfig(readFileSync("index.html", "utf8"), config)).length).toBeLessThan(4096 - 500);
});

test("the pages may ask the main web site for consent, wherever they are served", () => {
  // The space or semicolon at the end keeps a longer host name that merely begins like this one
  // from matching.
  const asked = /connect-src [^;]*https:\/\/www\.kestrune\.example[ ;]/;
  expect(dashboardPolicy(readFileSync("index.html", "utf8"))).toMatch(asked);
});

test("a build writes down the headers of its pages, which may call the API that it is for", async () => {
  // The address has a path, "/v1", but the policy below is expected to list the origin alone.
  vi.stubEnv("VITE_API_BASE", "https://api.example.com/v1");
  // Without a config file, pageSettings is the only plugin passed to this build.
  await build({ root: pages, configFile: false, logLevel: "error", plugins: [pageSettings()] });
  const policy = expect.stringMatching(/connect-src [^;]*https:\/\/api\.example\.com[ ;]/);
  const written = JSON.parse(readFileSync(join(pages, "dist-headers.json"), "utf8")) as object;
  // Arrays must match in length and order, so another group of pages needs its entry at the right
  // place here. Headers that an entry leaves out aren't checked.
  expect(Object.values(written)).toMatchObject([
    { "Content-Security-Policy": policy, "Referrer-Policy": "no-referrer" },
    { "Content-Security-Policy": policy, "Referrer-Policy": "no-referrer", "X-Robots-Tag": "noindex" },
    { "Content-Security-Policy": policy, "X-Robots-Tag": "noindex" },
    { "Content-Security-Policy": policy, "Referrer-Policy": "strict-origin-when-cross-origin" },
  ]);
});
