/*
 * Checks small text helpers, e-mail address rules and the suggested currency, each through a table
 * of inputs and exact results.
 */
import { expect, test } from "vitest";
import { addressWords, isValidEmail } from "@/kit/values/email-address";
import { slugify } from "@/kit/values/slug";
import { getLocalCurrency } from "./local-currency";
import { capitalizeWords, fillPlaceholders, htmlToText, titleCaseFromSlug } from "./text";

// A letter after an apostrophe inside a word stays small, as in "Women's". A missing placeholder
// value leaves a gap, but 0 is written. Script text is dropped, while headings, paragraphs and
// line breaks each end a line.
test.each([
  [capitalizeWords("hello world-wide"), "Hello World-Wide"],
  [capitalizeWords("l'été à école, women's night"), "L'été À École, Women's Night"],
  [titleCaseFromSlug("event-ops-TEAM"), "Event Ops Team"],
  [titleCaseFromSlug(null), ""],
  [fillPlaceholders("Hello {name}, {count} new", ["Ann", 0]), "Hello Ann, 0 new"],
  [fillPlaceholders("Hello {name}, {count} new", ["Ann"]), "Hello Ann,  new"],
  [fillPlaceholders(undefined, ["Ann"]), ""],
  [slugify("Café  Ærø & Søn – 5ª!"), "cafe-aero-son-5a"],
  [slugify("Белые Ночи", ""), "belyenochi"],
  [htmlToText("<h2>Doors</h2><p>open <b>at 7</b><br>sharp</p><script>alert(1)</script>"), "Doors\nopen at 7\nsharp"],
])("%j", (written, expected) => expect(written).toBe(expected));

// The whole text has to be the address: a word before it, a comma after it or a mailto prefix
// makes it invalid.
test.each([
  ["ann@mail.example.org", true],
  ["ann@localhost", false],
  ["ann @mail.org", false],
  ["ann@b@mail.org", false],
  ["x ann@mail.org", false],
  ["ann@mail.org,", false],
  ["ann@mail.org>", false],
  ["mailto:ann@mail.org", false],
])("is %s an e-mail address? %s", (text, valid) => expect(isValidEmail(text)).toBe(valid));

// The link's query goes, but the word after the comma stays as an entry of its own. An encoded
// address is kept whole and undecoded.
test.each([
  ["mailto:a@b.example?subject=Hi, vip", ["a@b.example", "vip"]],
  ["mailto:a%2Bvip@b.example", ["mailto:a%2Bvip@b.example"]],
])("of the copied email link %s, a list keeps %j", (text, words) => expect(addressWords(text)).toEqual(words));

// A region in the tag decides, so fr-CA gives CAD; bare "fr" is expanded to its likeliest country,
// France, and gives EUR. Sweden is in neither table, so US dollars stand in.
test.each([
  ["en-gb", "GBP"],
  ["de-AT", "EUR"],
  ["fr", "EUR"],
  ["fr-CA", "CAD"],
  ["id", "IDR"],
  ["sv-SE", "USD"],
  ["", "USD"],
])("the currency suggested for %s is %s", (tag, currency) => expect(getLocalCurrency(tag).currency).toBe(currency));
