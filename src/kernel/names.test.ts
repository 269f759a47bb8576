/*
 * Holds tables of inputs and expected results for the client's name, the document title and the
 * check of the host.
 */
import { expect, test } from "vitest";
import { resolveClientName } from "./client-name";
import { formatDocumentTitle } from "./document-title";
import { isKestruneHost } from "./hosts";

test.each([
  [{ messages: { copyright: " Acme Ltd ", documentTitle: "Other" } }, "Acme Ltd"],
  [{ "*": { messages: { documentTitle: "Acme Events - Acme Ticketing – Powered by Kestrune" } } }, "Acme"],
  [{ messages: { documentTitle: "{page} | Acme Dashboard" } }, "Acme"],
  [{ messages: { copyright: " " } }, "Kestrune"],
])("the client of %j is %s", (config, name) => expect(resolveClientName(config)).toBe(name));

// Missing values drop out, and without any value the separator goes too: "{0} - Acme" becomes
// "Acme".
test.each([
  ["", ["Gala", undefined, "Tickets"], "Gala | Tickets | Kestrune"],
  ["{0} - Acme", ["Gala"], "Gala - Acme"],
  ["{0} - Acme", ["Tickets", "Gala"], "Tickets | Gala - Acme"],
  ["{0} - Acme", [], "Acme"],
])("the title of %j with %j", (template, values, title) => expect(formatDocumentTitle(template, values)).toBe(title));

// Letter case doesn't matter, but not every subdomain counts as the product's own.
test.each([
  ["WWW.Kestrune.example", true],
  ["app.kestrune.example", true],
  ["qa.kestrune.example", false],
  ["kestrune.evil.example", false],
  ["localhost", false],
])("is %s the product's own host? %s", (host, isOwn) => expect(isKestruneHost(host)).toBe(isOwn));
