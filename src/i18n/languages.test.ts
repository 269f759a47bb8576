/*
 * Checks which supported language a tag leads to, and which of the stored and the browser's
 * languages wins.
 */
import { expect, test } from "vitest";
import { findInterfaceLanguage, mapToSupportedLng } from "./languages";

test.each([
  ["EN-us", "en-US"],
  ["en", "en-GB"],
  ["en-AU", "en-GB"],
  ["es-ES", "es-MX"],
  ["nn-NO", "nb-NO"],
  ["de-AT", "de"],
  ["pt-BR", "pt-BR"],
  ["", "en-GB"],
])("the tag «%s» means %s", (tag, code) => expect(mapToSupportedLng(tag)).toBe(code));

// "xx" and "pt-BR" come back from the mapping unchanged and unsupported, so the default is left.
test.each([
  ["ja", ["fr"], "ja"],
  [null, ["pt-BR", "sv"], "sv-SE"],
  ["xx", ["pt-BR"], "en-GB"],
])("stored %s with a browser set to %s gives %s", (stored, preferred, code) =>
  expect(findInterfaceLanguage(stored, preferred)).toBe(code),
);
