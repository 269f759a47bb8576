import { isAppScheme } from "../config";

export const SESSION_COOKIE = "D-DL-WSXFVNOGV";

/** How a page under the desktop application's scheme, which has no cookie jar, keeps a cookie. */
interface CookieShimEntry {
  value: string;
  /** Milliseconds since the epoch; missing or 0 means that it never expires. */
  expiresAt?: number;
}

const shimKey = (name: string): string => `__cookie_shim__:${name}`;

export function getCookie(name: string): string | undefined {
  return isAppScheme() ? getShimCookie(name) : getJarCookie(name);
}

export function setCookie(name: string, value: string, { maxAgeSeconds = 0 } = {}): void {
  if (isAppScheme()) {
    const entry: CookieShimEntry = { value, expiresAt: maxAgeSeconds ? Date.now() + maxAgeSeconds * 1000 : 0 };
    localStorage.setItem(shimKey(name), JSON.stringify(entry));
    return;
  }
  const age = maxAgeSeconds ? `; max-age=${maxAgeSeconds}` : "";
  const secure = location.protocol === "https:" ? "; secure" : "";
  document.cookie = `${name}=${encodeURIComponent(value)}; path=/; samesite=lax${age}${secure}`;
}

export function removeCookie(name: string): void {
  if (isAppScheme()) localStorage.removeItem(shimKey(name));
  else document.cookie = `${name}=; path=/; max-age=0`;
}

function getShimCookie(name: string): string | undefined {
  const text = localStorage.getItem(shimKey(name));
  if (!text) return undefined;
  try {
    const { value, expiresAt } = JSON.parse(text) as CookieShimEntry;
    return expiresAt && expiresAt < Date.now() ? undefined : value;
  } catch {
    return undefined;
  }
}

function getJarCookie(name: string): string | undefined {
  if (typeof document === "undefined") return undefined;
  const pair = document.cookie.split("; ").find((each) => each.startsWith(`${name}=`));
  if (!pair) return undefined;
  const value = pair.slice(name.length + 1);
  try {
    return decodeURIComponent(value);
  } catch {
    return value;
  }
}
