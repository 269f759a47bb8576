import { isAppScheme } from "../config";
import { getDesktop, getSecureStore } from "../desktop";
import { SESSION_COOKIE } from "./session-cookie";

export { SESSION_COOKIE };

/** How a page under the desktop application's scheme, which has no cookie jar, keeps a cookie. */
interface CookieShimEntry {
  value: string;
  /** Milliseconds since the epoch; missing or 0 means that it never expires. */
  expiresAt?: number;
}

const shimKey = (name: string): string => `__cookie_shim__:${name}`;

export const getCookie = (name: string): string | undefined => getCookies([name])[0];

/** Each look into the browser's jar waits for another process, and every request needs several cookies. */
export function getCookies(names: string[]): (string | undefined)[] {
  if (isAppScheme()) return names.map(getShimCookie);
  const jar = typeof document === "undefined" ? [] : document.cookie.split("; ");
  return names.map((name) => readPair(jar.find((pair) => pair.startsWith(`${name}=`))));
}

export function setCookie(name: string, value: string, { maxAgeSeconds = 0 } = {}): void {
  if (isAppScheme()) {
    const entry: CookieShimEntry = { value, expiresAt: maxAgeSeconds ? Date.now() + maxAgeSeconds * 1000 : 0 };
    const text = JSON.stringify(entry);
    if (name === SESSION_COOKIE && writeSecureSession(text)) localStorage.removeItem(shimKey(name));
    else localStorage.setItem(shimKey(name), text);
    return;
  }
  const age = maxAgeSeconds ? `; max-age=${maxAgeSeconds}` : "";
  const secure = location.protocol === "https:" ? "; secure" : "";
  document.cookie = `${name}=${encodeURIComponent(value)}; path=/; samesite=lax${age}${secure}`;
}

export function removeCookie(name: string): void {
  if (!isAppScheme()) return removeJarCookie(name);
  localStorage.removeItem(shimKey(name));
  if (name !== SESSION_COOKIE) return;
  secureSession = undefined;
  // Also without protected storage: on this word the shell drops the API's own copy of the cookie.
  getDesktop()?.secureStore.set(SESSION_COOKIE, null);
}

/** The API may have set the cookie for any domain above the page's, and only the same domain removes it. */
function removeJarCookie(name: string): void {
  if (typeof document === "undefined") return;
  const labels = location.hostname.split(".");
  const domains = labels.slice(0, -1).map((_, from) => `; domain=${labels.slice(from).join(".")}`);
  for (const domain of ["", ...domains])
    document.cookie = `${name}=; path=/; expires=${new Date(0).toUTCString()}${domain}`;
}

// Each question to the secure store stops the page until the shell answers, so its answer is kept until it changes.
let secureSession: string | null | undefined;
let isFollowing = false;

function readSecureSession(): string | null {
  if (secureSession !== undefined) return secureSession;
  const store = getSecureStore();
  if (!isFollowing) store?.onChange(() => (secureSession = undefined));
  isFollowing = true;
  return (secureSession = store?.get(SESSION_COOKIE) ?? null);
}

function writeSecureSession(text: string): boolean {
  secureSession = undefined;
  return getSecureStore()?.set(SESSION_COOKIE, text) ?? false;
}

function getShimCookie(name: string): string | undefined {
  const text = localStorage.getItem(shimKey(name)) ?? (name === SESSION_COOKIE ? readSecureSession() : null);
  if (!text) return undefined;
  try {
    const { value, expiresAt } = JSON.parse(text) as CookieShimEntry;
    return expiresAt && expiresAt < Date.now() ? undefined : value;
  } catch {
    return undefined;
  }
}

function readPair(pair: string | undefined): string | undefined {
  if (!pair) return undefined;
  const value = pair.slice(pair.indexOf("=") + 1);
  try {
    return decodeURIComponent(value);
  } catch {
    return value;
  }
}
