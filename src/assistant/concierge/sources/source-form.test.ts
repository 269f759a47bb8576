/*
 * Feeds addresses through sourceToForm and validateExternalSource together, so that defaults count
 * as well: the scope falls to "brand", and only the address can be at fault.
 */
import { expect, test } from "vitest";
import type { SourceKind } from "./external-sources";
import { sourceToForm, validateExternalSource } from "./source-form";

const DOCS = "https://docs.google.com";

test.each<[string, SourceKind, string?]>([
  [" ", "events", "urlRequired"],
  ["venue.example:8080/whats-on", "events"],
  ["ftp://venue.example", "events", "urlScheme"],
  ["javascript:alert(1)", "events", "urlScheme"],
  ["intranet", "events", "urlNotPublic"],
  ["https://", "events", "urlInvalid"],
  [`${DOCS}/document/d/1/edit`, "knowledge"],
  [`${DOCS}/u/1/document/d/1`, "website", "documentNotAWebsite"],
  [`${DOCS}/document/d/1`, "events", "documentNotAnEventList"],
  [`${DOCS}/spreadsheets/d/1/edit`, "knowledge", "googleFileUnsupported"],
  [`${DOCS}/spreadsheets/u/0/d/e/1/pubhtml`, "knowledge"],
  ["WWW.drive.google.com/file/d/1", "knowledge", "googleFileUnsupported"],
])("the address %j of a source of %s", (url, sourceKind, problem) => {
  const found = validateExternalSource(sourceToForm({ url, sourceKind }), (key) => key.split(".").at(-1)!);
  expect(found.url).toBe(problem);
});
