// Chromium's cookie jar, for the answers that it doesn't store itself: rewritten ones, and those to the shell.
import { clockAhead } from "../../../scripts/test-day.ts";
import { theChromium } from "./chromium";

export async function cookieHeader(url: string): Promise<string> {
  // Chromium sends secure cookies to this machine over plain http as well.
  const cookies = await theChromium().cookies(url.replace(/^http:(?=\/\/(127\.0\.0\.1|localhost)[:/])/, "https:"));
  return cookies.map(({ name, value }) => `${name}=${value}`).join("; ");
}

export async function removeCookie(url: string, name: string): Promise<void> {
  for (const { domain, path } of (await theChromium().cookies(url)).filter((cookie) => cookie.name === name))
    await theChromium().addCookies([{ name, value: "", domain, path, secure: true, expires: 1 }]);
}

export async function storeCookies(url: string, setCookies: string[] = []): Promise<void> {
  for (const setCookie of setCookies) {
    const [[name = "", value = ""] = [], ...rest] = setCookie.split(/;\s*/).map((part) => part.split(/=(.*)/));
    const attributes = new Map(rest.map(([key = "", text = ""]) => [key.toLowerCase(), text]));
    const sameSite = attributes.get("samesite")?.toLowerCase();
    await theChromium().addCookies([
      {
        name,
        value,
        domain: attributes.get("domain")?.replace(/^\.?/, ".") ?? new URL(url).hostname,
        path: attributes.get("path") ?? "/",
        secure: attributes.has("secure"),
        httpOnly: attributes.has("httponly"),
        sameSite: sameSite === "none" ? "None" : sameSite === "strict" ? "Strict" : "Lax",
        expires: expiryOf(attributes),
      },
    ]);
  }
}

/** In seconds since 1970, by the machine's clock; -1 lasts as long as the application runs. */
function expiryOf(attributes: Map<string, string>): number {
  const maxAge = attributes.get("max-age");
  const at = maxAge ? Date.now() + Number(maxAge) * 1000 : Date.parse(attributes.get("expires") ?? "");
  return Number.isNaN(at) ? -1 : Math.max(1, Math.floor((at - clockAhead()) / 1000));
}
