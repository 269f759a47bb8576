/*
 * Checks which addresses may take a passkey, using its own host lists so that the built-in
 * settings play no part. The table runs as a packaged application, and the last test turns
 * packaging off to let this machine in.
 */
import { expect, test } from "vitest";
import { isAllowedPasskeyUrl } from "./passkey-address";

const hosts = {
  passkeyDomains: ["kestrune.example"],
  passkeyParentDomains: ["partners.example"],
  dashboardHosts: ["dashboard.hosting.example", "staging.hosting.example"],
};

test.each([
  ["https://kestrune.example/pass?x=1#y", true],
  ["https://TICKETS.Kestrune.example/pass", true],
  ["https://mine.partners.example/pass", true],
  ["https://staging-12.hosting.example/pass", true],
  ["https://partners.example/pass", false],
  ["https://evil-kestrune.example/pass", false],
  ["https://kestrune.example.evil.example/pass", false],
  ["https://kestrune.example@evil.example/pass", false],
  ["https://other-12.hosting.example/pass", false],
  ["http://kestrune.example/pass", false],
  ["https://kestrune.example/pass/", false],
  ["http://localhost:5173/pass", false],
  ["javascript:alert(1)", false],
  ["no address", false],
])("%s may take a passkey: %s", (url, isAllowed) => {
  expect(isAllowedPasskeyUrl(url, "/pass", true, hosts)).toBe(isAllowed);
});

test("this machine may, in an application that isn't packaged", () => {
  expect(isAllowedPasskeyUrl("http://localhost:5173/pass", "/pass", false, hosts)).toBe(true);
  expect(isAllowedPasskeyUrl("ftp://localhost/pass", "/pass", false, hosts)).toBe(false);
});
