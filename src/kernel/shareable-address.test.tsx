/*
 * Checks that the different spellings of a link page's address come out as one form on this
 * origin, while a foreign host is left alone.
 */
import { expect, test } from "vitest";
import { linkAddressOf } from "./shareable-address";

// A token parameter is decoded on reading and encoded again, so `a%2Fb` stays one step instead of
// becoming two.
test.each([
  ["/driver-day/a%2Fb", "/driver-day/a%2Fb"],
  ["/transport/day/abc", "/driver-day/abc"],
  ["transport/day/abc/", "/driver-day/abc"],
  ["/transport/day?token=a%2Fb", "/driver-day/a%2Fb"],
  [`${location.origin}/transport/day/abc`, "/driver-day/abc"],
])("the page of %s opens at %s", (given, path) => {
  expect(linkAddressOf("driver-day", given)).toBe(location.origin + path);
});

test("a page on another host keeps its address", () => {
  const given = "https://crew.example/day?token=abc";
  expect(linkAddressOf("driver-day", given)).toBe(given);
});
