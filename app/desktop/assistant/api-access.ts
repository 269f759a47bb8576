// A page names the API that its run talks to, but the user's session goes to the platform's own hosts alone.
import { app, type WebContents } from "electron";
import { APP_SCHEME, isAppAddress, parseAddress } from "../addresses";
import { SESSION_NAME } from "../network-policy";
import { settings } from "../settings";
import { inPage } from "./in-page";
import { isFilledText } from "../../../src/assistant/protocol/outside-value";
import { parseServiceAddress } from "../../../src/assistant/protocol/service-address";

const LONGEST_SESSION = 4096;

/** The API's address without its last slashes; nothing when it isn't the platform's. */
export function trustedApiBase(given: string): string | undefined {
  // The development server passes its pages' requests on to the API.
  if (given === "" && settings.devServer && !app.isPackaged) return new URL(settings.devServer).origin;
  const address = parseServiceAddress(given, { allowsLoopback: !app.isPackaged });
  return address && settings.apiHosts.includes(address.host) ? address.href.replace(/\/+$/, "") : undefined;
}

/** The user's session as a request header. Fails, saying no more than "authentication", at the slightest doubt. */
export async function readSessionHeader(page: WebContents, apiBase: string): Promise<Record<string, string>> {
  const refusal = new Error("authentication");
  const url = page.isDestroyed() ? "" : page.getURL();
  const address = parseAddress(url);
  if (!address || !isAppAddress(url) || address.username || address.password || !trustedApiBase(apiBase)) throw refusal;
  const hasCookieJar = address.protocol !== `${APP_SCHEME}:`;
  const value = await inPage(page, readSession, SESSION_NAME, hasCookieJar).catch(() => "");
  if (page.isDestroyed() || page.getURL() !== url) throw refusal;
  if (!isFilledText(value) || value.length > LONGEST_SESSION || /[\r\n]/.test(value)) throw refusal;
  return { [SESSION_NAME]: value };
}

/** Runs in the page. */
function readSession(name: string, hasCookieJar: boolean): unknown {
  if (hasCookieJar) {
    const pair = document.cookie.split("; ").find((each) => each.startsWith(`${name}=`));
    return decodeURIComponent(pair?.slice(name.length + 1) ?? "");
  }
  const text = localStorage.getItem(`__cookie_shim__:${name}`) || Reflect.get(window, "desktop")?.secureStore.get(name);
  if (!text) return "";
  const { value, expiresAt } = JSON.parse(text);
  return expiresAt && expiresAt < Date.now() ? "" : value;
}
