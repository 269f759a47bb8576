/*
 * Runs the cookie functions through their desktop branch, with a Map as the secure store and fake
 * timers as the clock.
 */
import { expect, test, vi } from "vitest";
import { getCookie, removeCookie, SESSION_COOKIE, setCookie } from "./cookies";

test("the desktop application keeps the session in its secure store, and other cookies until they expire", () => {
  const secrets = new Map<string, string | null>();
  let announce = () => {};
  vi.useFakeTimers();
  vi.stubGlobal("location", new URL("ze-rariravo://-/"));
  vi.stubGlobal("desktop", {
    secureStore: {
      available: () => true,
      get: (key: string) => secrets.get(key) ?? null,
      // `Map.set` returns the map, so this yields true and `setCookie` leaves no copy of the
      // session in `localStorage`.
      set: (key: string, value: string | null) => !!secrets.set(key, value),
      onChange: (listener: () => void) => (announce = listener),
    },
  });

  setCookie(SESSION_COOKIE, "s1");
  setCookie("affiliate_id", "7", { maxAgeSeconds: 60 });
  expect([getCookie(SESSION_COOKIE), getCookie("affiliate_id")]).toEqual(["s1", "7"]);
  expect(Object.keys(localStorage)).toEqual(["__cookie_shim__:affiliate_id"]);

  // `getCookie` would go on answering "s1" from its kept copy until the announcement clears it.
  secrets.set(SESSION_COOKIE, JSON.stringify({ value: "from another tab" }));
  announce();
  expect(getCookie(SESSION_COOKIE)).toBe("from another tab");

  removeCookie(SESSION_COOKIE);
  // 61 s outlasts the affiliate's 60 s; the session had no age and goes by removal.
  vi.advanceTimersByTime(61_000);
  expect([getCookie(SESSION_COOKIE), getCookie("affiliate_id")]).toEqual([undefined, undefined]);
});
