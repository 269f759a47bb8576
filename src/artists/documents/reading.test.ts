/*
 * Pins how facts, field values and rich text from documents become words on the screen, along with
 * the name given to a kept copy and the order of flags. Each test passes literal input and
 * compares the whole result, so a change of separator, rounding or order shows up here.
 */
import { expect, test } from "vitest";
import { getFormat } from "@/kernel/format/useFormat";
import { freeDocumentName } from "./document-names";
import { formatCurrencyFieldValue, formatExtractedValue } from "../fields/field-formats";
import { bySeverity, formatExtractedFact } from "./extracted-facts";
import { parseRichTextBlocks } from "./rich-text";

// `report.pdf` and `report (1).pdf` are both taken, so the copy gets 2. The number goes before the
// extension, but `.env` counts as a name without one and takes it at the end.
test("a kept copy takes the first free name", () => {
  const place = { module: undefined, subject: { type: "event" } as const };
  const taken = ["report.pdf", "report (1).pdf", ".env", "notes"].map((name) => ({ ...place, name }));
  const free = (name: string) => freeDocumentName(taken, { ...place, name });
  expect(["report.pdf", ".env", "notes", "new.pdf"].map(free)).toEqual([
    "report (2).pdf",
    ".env (1)",
    "notes (1)",
    "new.pdf",
  ]);
});

// A capacity of 0 is left out of the venue's text. A type without a format of its own reads as its
// label, or as JSON if it has none.
test.each([
  ["amount", { amount: 1500 }, "1,500"],
  ["amount", { currency: "GBP", amount: 1500, context: "deposit" }, "GBP 1,500 — deposit"],
  ["date", { date: "2027-06-12", time: "18:00" }, "2027-06-12 18:00"],
  ["venue", { name: "Quay", city: "Bristol", capacity: 0 }, "Quay · Bristol"],
  ["contract_term", { category: "payment", term: "30 days" }, "[PAYMENT] 30 days"],
  ["deliverable", { description: "Stage plot", due_date: "2027-05-01" }, "Stage plot · due 2027-05-01"],
  ["mood", { tone: "warm" }, '{"tone":"warm"}'],
  ["mood", { label: "Warm" }, "Warm"],
])("a fact of the type %s with %o reads %s", (entityType, entityValue, text) => {
  expect(formatExtractedFact({ entityType, entityValue }, getFormat("en-GB").number)).toBe(text);
});

test("the gravest flags come first, and one without a severity is medium", () => {
  // A missing severity ranks between high and low, while an unknown word such as "odd" goes last
  // instead of counting as medium.
  const flags = ["low", undefined, "high", "odd"].map((severity) => ({ entityValue: { severity } }));
  expect(bySeverity(flags).map(({ entityValue }) => entityValue.severity)).toEqual(["high", undefined, "low", "odd"]);
});

test("a document's text is read into blocks", () => {
  // Wedges and Water stand on adjoining lines, yet the change from number to bullet starts a
  // second list. The two plain lines join with a space, and the blank end adds nothing.
  expect(parseRichTextBlocks("# Rider\r\n1. Wedges\r\n- Water\n- Towels\nfor all\nof them\n\n---\n \n")).toEqual([
    { kind: "heading", level: 1, text: "Rider" },
    { kind: "list", ordered: true, items: ["Wedges"] },
    { kind: "list", ordered: false, items: ["Water", "Towels"] },
    { kind: "paragraph", text: "for all of them" },
    { kind: "rule" },
  ]);
});

// 1499.6 is rounded to whole pounds. `XYZ1` is no well-formed currency code, so it stands before
// the number as it is; a blank currency or a bare string gives no text.
test.each([
  [{ amount: 1499.6, currency: "GBP" }, "£1,500"],
  [{ amount: 250, currency: "XYZ1" }, "XYZ1 250"],
  [{ amount: 50000, currency: "JPY" }, "JP¥50,000"],
  [{ amount: 250, currency: " " }, ""],
  ["250", ""],
])("the field value %o is the amount %j", (value, text) => expect(formatCurrencyFieldValue(value)).toBe(text));

// Pence are kept here, unlike in the amounts above, and a null entry is dropped.
test.each([
  [{ amount: 86.4, currency: "GBP", context: "tape" }, "£86.40 — tape"],
  [{ item: "towels", quantity: 4 }, "4 × towels"],
  [{ stage_days: [1, 2], tone: null }, "Stage days: 1, 2"],
])("what a document says as %o reads %s", (value, text) => expect(formatExtractedValue(value)).toBe(text));
