/*
 * Checks what the shell's session changes in the traffic between pages and servers, what its pages
 * refuse to run, and what its scheme serves. One local server plays the API, the maps, a video
 * player, trackers and a foreign host, and notes the headers it receives under each path. The
 * tests send requests from inside a page and compare two views: what the page was given, and what
 * the server saw. The last test needs no such server and asks the scheme itself.
 */
import type { IncomingHttpHeaders, ServerResponse } from "node:http";
import { expect, test } from "vitest";
import { PLAIN_PAGES, serve, startShell, until } from "./test-shell";

/**
 * These are only names to the test: playedOrigins leads them to the local server.
 */
const WEB_ORIGIN = "https://dashboard.example";
const API = "https://api.example";
const PLAYER = "https://player.vimeo.com";

/** A shell whose API, maps and trackers are one server that knows the web dashboard only and notes what it is asked. */
async function startWithServer() {
  // The key is path and query, and a later request replaces an earlier one. The preflight of a
  // JSON post is thus overwritten by the post itself. The map keeps the order of first arrival,
  // which the test of the trackers compares.
  const asked = new Map<string | undefined, IncomingHttpHeaders>();
  const streams: ServerResponse[] = [];
  const server = await serve(({ url, headers }, response) => {
    asked.set(url, headers);
    // Names the web dashboard whoever asks, so a page of the application can read an answer only
    // where the shell rewrites this header.
    response.setHeader("Access-Control-Allow-Origin", WEB_ORIGIN);
    response.setHeader("Access-Control-Allow-Headers", "content-type");
    // One cookie for each case of the rewriting: the first has its SameSite replaced and becomes
    // "sid=1; Path=/; SameSite=None; Secure", the second has none and becomes "theme=dark;
    // HttpOnly; SameSite=None; Secure".
    if (url === "/sign-in")
      response.setHeader("Set-Cookie", ["sid=1; Path=/; SameSite=Strict", "theme=dark; HttpOnly"]);
    // Tries two ways to act on the API from a frame: a fetch, then a form that takes the frame
    // itself there. The form is sent however the fetch ends.
    if (url === "/player") {
      response.setHeader("Content-Type", "text/html");
      return response.end(`<script>
        fetch("${API}/cancel", { method: "POST", mode: "no-cors", credentials: "include" }).finally(() => {
          document.body.innerHTML = '<form method="post" action="${API}/delete">';
          document.forms[0].submit();
        });
      </script>`);
    }
    if (url === "/sign-out") response.setHeader("Set-Cookie", "sid=; Path=/; Max-Age=0");
    // Every other path is answered and closed here. The stream stays open and is kept, so that a
    // test can write to it later.
    if (url !== "/stream") return response.end("ok");
    response.writeHead(200, { "Content-Type": "text/event-stream" }).write("data: first\n\n");
    streams.push(response);
  });
  const played = [
    API,
    PLAYER,
    "https://maps.googleapis.com",
    "https://www.googletagmanager.com",
    "https://www.facebook.com",
    "https://other.example",
  ];
  const shell = await startShell({
    pages: PLAIN_PAGES,
    settings: {
      apiHosts: [new URL(API).host],
      webOrigin: WEB_ORIGIN,
      pageConfig: {
        API_BASE: API,
        GOOGLE_MAPS_KEY: "key",
        SERVER_HOSTS: "other.example, www.facebook.com, www.googletagmanager.com",
      },
    },
    playedOrigins: Object.fromEntries(played.map((origin) => [origin, server])),
  });
  const { page } = await shell.tab();
  // A refused request becomes the text "failed", as a rejection would end the evaluation with an
  // error. Credentials go along unless a test passes its own init.
  const request = (url: string, init: RequestInit = { credentials: "include" }) =>
    page.evaluate(
      (call) =>
        fetch(call.url, call.init).then(
          (answer) => answer.text(),
          () => "failed",
        ),
      { url, init },
    );
  return { page, request, asked, streams };
}

test("the API sees the web dashboard's origin, and its cookies come back to it", async () => {
  const { request, asked } = await startWithServer();
  expect(await request(`${API}/sign-in`)).toBe("ok");
  const post = { method: "POST", headers: { "Content-Type": "application/json" }, body: "{}" };
  expect(await request(`${API}/orders`, { ...post, credentials: "include" })).toBe("ok");
  // The page sent its own origin and the shell replaced it. Both cookies return although the API
  // is another site to the page, which SameSite=Strict would have prevented.
  expect(asked.get("/orders")).toMatchObject({ origin: WEB_ORIGIN, cookie: "sid=1; theme=dark" });
  expect(asked.get("/orders")?.["user-agent"]).toMatch(/^Mozilla.* KSRDesktop\/\d+\.\d+\.\d+$/);

  // The deletion is a Set-Cookie as well and passes through the same rewriting. It names sid
  // alone, so the theme has to survive.
  await request(`${API}/sign-out`);
  await request(`${API}/later`);
  expect(asked.get("/later")?.cookie).toBe("theme=dark");
});

test("a frame inside the dashboard reaches the API as a stranger, never as the signed-in user", async () => {
  const { page, request, asked } = await startWithServer();
  await request(`${API}/sign-in`);
  await page.evaluate(
    (src) => document.body.append(Object.assign(document.createElement("iframe"), { src })),
    `${PLAYER}/player`,
  );
  // The form goes out only after the fetch has ended, so once "/delete" is here nothing more is to
  // come from the frame.
  await until(() => expect([...asked.keys()]).toContain("/delete"));
  expect([asked.get("/cancel")?.cookie, asked.get("/delete")?.cookie]).toEqual([undefined, undefined]);
  // The tab's own page still sends the cookie. It was there all along, and the frame's requests
  // went without it because the shell dropped it.
  await request(`${API}/orders`);
  expect(asked.get("/orders")?.cookie).toContain("sid=1");
});

test("a stream of the API keeps streaming", async () => {
  const { page, streams } = await startWithServer();
  // The handle points to the array inside the page, which keeps growing as messages arrive.
  const source = await page.evaluateHandle((url) => {
    const heard: string[] = [];
    new EventSource(url, { withCredentials: true }).onmessage = ({ data }) => heard.push(data);
    return heard;
  }, `${API}/stream`);
  // The second message is written only after the first was heard, so a shell that held the answer
  // back until its end would get stuck here.
  await page.waitForFunction((heard) => heard.length === 1, source);
  streams[0]?.write("data: second\n\n");
  await page.waitForFunction((heard) => heard.length === 2, source);
  expect(await source.jsonValue()).toEqual(["first", "second"]);
});

test("the maps see the web dashboard, trackers nothing, and other hosts the pages as they are", async () => {
  const { request, asked } = await startWithServer();
  expect(await request("https://maps.googleapis.com/places", {})).toBe("ok");
  expect(asked.get("/places")).toMatchObject({ origin: WEB_ORIGIN, referer: `${WEB_ORIGIN}/` });

  // This host is outside the filter for headers. The request arrives with the pages' own origin,
  // but the answer allows only the web dashboard, so the page may not read it.
  expect(await request("https://other.example/data", {})).toBe("failed");
  expect(asked.get("/data")?.origin).toBe("ze-rariravo://-");

  // Without CORS the page can't read these answers, so only the server's list tells which requests
  // got through.
  await request("https://www.googletagmanager.com/gtm.js", { mode: "no-cors" });
  await request("https://www.facebook.com/tr?id=1", { mode: "no-cors" });
  await request("https://www.facebook.com/travel", { mode: "no-cors" });
  // "/travel" arrives while "/tr?id=1" on the same host does not: the whole address decides, and a
  // mere beginning like "/tr" is not enough to be blocked.
  expect([...asked.keys()]).toEqual(["/places", "/data", "/travel"]);
});

test("a page runs no script that was slipped into it or comes from an unknown host", async () => {
  const { page, asked } = await startWithServer();
  const refused = await page.evaluate(async () => {
    const outcomes = [];
    for (const script of [{ text: "document.title = 'taken'" }, { src: "https://other.example/script.js" }]) {
      // Listens before the script is added and waits for its report before the next one, so each
      // outcome belongs to its own script.
      const violation = new Promise((seen) => addEventListener("securitypolicyviolation", (e) => seen(e.blockedURI)));
      document.head.append(Object.assign(document.createElement("script"), script));
      outcomes.push(await violation);
    }
    return outcomes;
  });
  expect(refused).toEqual(["inline", "https://other.example/script.js"]);
  // The foreign script was refused before any request for it left the page.
  expect(asked.size).toBe(0);
});

test("the scheme serves files, the boot page for routes, and nothing outside its folder", async () => {
  const { page } = await (await startShell({ pages: PLAIN_PAGES })).tab();
  // Status and first word of each answer. A path without a file gets the boot page if it looks
  // like a route, even "/brand/12.5" with its dot, while a missing "/report.pdf" is a 404. The
  // encoded slash keeps "..%2F" from being resolved by the page, so it reaches the scheme as
  // written. "dist-desktop-beside" begins like the folder "dist-desktop", which a bare comparison
  // of beginnings would let through. "%E0%A4%A" breaks off within an escape and can't be decoded.
  const expected = {
    "/assets/logo.svg": "200 <svg",
    "/events/123/details": "200 <!doctype",
    "/brand/12.5": "200 <!doctype",
    "/INDEX.html": "200 <!doctype",
    "/assets": "200 <!doctype",
    "/assets/missing-logo.svg": "404 Not",
    "/resources/x": "404 Not",
    "/report.pdf": "404 Not",
    "/..%2Fpackage.json": "403 Forbidden",
    "/..%2Fdist-desktop-beside%2Fx": "403 Forbidden",
    "/%E0%A4%A": "400 Bad",
  };
  const answers = await page.evaluate(
    (paths) =>
      Promise.all(
        paths.map(async (path) => {
          // The path is relative to the page, so the request goes to the application's scheme.
          const answer = await fetch(path);
          return [path, `${answer.status} ${(await answer.text()).split(" ")[0]}`];
        }),
      ),
    Object.keys(expected),
  );
  expect(Object.fromEntries(answers)).toEqual(expected);
});
