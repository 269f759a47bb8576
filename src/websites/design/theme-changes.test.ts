/*
 * Checks that the diff of two looks holds only the changed fields, that unreadable looks become
 * the default one, and which picture addresses count as public.
 */
import { expect, test } from "vitest";
import { DEFAULT_TOKENS, normalizeThemeTokens } from "../page/theme-tokens";
import { diffThemeTokens, isPublicPicture } from "./theme-changes";

test("a look's change names only what differs", () => {
  // A deep copy, because the edits below would otherwise change the DEFAULT_TOKENS that the other
  // tests compare with.
  const edited = structuredClone(DEFAULT_TOKENS);
  expect(diffThemeTokens(edited, DEFAULT_TOKENS)).toEqual({});
  edited.palette.primary = "#123456";
  // Zero is falsy, so this fails if the diff ever drops changed values by their truthiness.
  edited.radii.card = 0;
  expect(diffThemeTokens(edited, DEFAULT_TOKENS)).toEqual({ palette: { primary: "#123456" }, radii: { card: 0 } });
});

test.each([["midnight"], [{ palette: ["#000000"], radii: { button: "8px", card: 900 } }], [null]])(
  "a look that can't be read is the usual one: %j",
  (value) => expect(normalizeThemeTokens(value)).toEqual(DEFAULT_TOKENS),
);

test.each([
  ["https://hall.example/logo.png", true],
  ["/uploads/logo.png", true],
  ["", false],
  ["//hall.example/logo.png", false],
  ["http://localhost:3000/logo.png", false],
  ["http://192.168.1.4/logo.png", false],
  ["http://[::1]/logo.png", false],
  ["https://printer.local/logo.png", false],
  ["data:image/png;base64,AA", false],
])("whether %j can be fetched from elsewhere: %s", (address, isPublic) => {
  expect(isPublicPicture(address)).toBe(isPublic);
});
