/*
 * Checks the form's rules without drawing it: how lines are judged, how values become the body
 * that is sent, and how a stored invoice becomes values again. Fixtures go through `parse`, so
 * they are written in the API's own form, with snake case names and some numbers as text.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { BulkInvoice, BulkInvoiceAvailableItems, isProcessingPayment } from "./bulk-invoice";
import { bodyOf, checkInvoice, NEW_LINE, newValues, valuesOf, withItem, type InvoiceLine } from "./invoice-form";

const catalogue = parse(BulkInvoiceAvailableItems, {
  ticket_types: [{ id: 7, name: "Stalls", price: "19.99" }],
  tax_info: { tax_name: "VAT", tax_rate: "20.00", tax_class_id: 3 },
});
/**
 * Each line is a ticket for item 7 unless the case says otherwise, so a case names only what it
 * tests.
 */
const valuesWith = (lines: Partial<InvoiceLine>[], currency = "GBP") => ({
  ...newValues(currency, catalogue),
  items: lines.map((line) => ({ ...NEW_LINE, type: "ticket", id: "7", ...line })),
});

// "1e3" is refused although `Number` would read it as 1000, while ".5" and "5." pass. A quantity
// of "NaN" gets the same message as one below 1, but an empty one is "required".
test.each<[Partial<InvoiceLine>, object]>([
  [{ custom_price: "-5" }, { custom_price: "pricePositive" }],
  [{ custom_price: "NaN" }, { custom_price: "priceInvalid" }],
  [{ custom_price: "1e3" }, { custom_price: "priceInvalid" }],
  [{ custom_price: ".5" }, { custom_price: undefined }],
  [{ custom_price: "5." }, { custom_price: undefined }],
  [{ quantity: "" }, { quantity: "required" }],
  [{ quantity: "NaN" }, { quantity: "quantityMin" }],
  [{ quantity: "-2" }, { quantity: "quantityMin" }],
  [
    { type: "", id: "" },
    { type: "required", id: "required" },
  ],
])("the line %o is judged %o", (line, problems) => {
  // The translator returns its key, so the problems are compared as keys and not as texts.
  expect(checkInvoice(valuesWith([line]), (key) => key).items).toMatchObject([problems]);
});

test("a line is billed at its custom price, else at the catalogue's, and the tax is rounded once", () => {
  // 37.50 + 59.97 + 0 is 97.47, and 20% of that is 19.494, rounded to 19.49. A custom price of "0"
  // bills nothing and counts as an override, so its reason is "" and not null as on the second
  // line.
  const values = valuesWith([{ custom_price: "12.50", quantity: "3" }, { quantity: "3" }, { custom_price: "0" }]);
  expect(bodyOf({ ...values, due_date: "2027-03-01" }, catalogue)).toMatchObject({
    items: [
      { id: 7, name: "Stalls", unit_price: 12.5, custom_price: 12.5, total_price: 37.5, price_override_reason: "" },
      {
        unit_price: 19.99,
        custom_price: 19.99,
        original_price: 19.99,
        total_price: 59.97,
        price_override_reason: null,
      },
      { unit_price: 0, price_override_reason: "" },
    ],
    due_date: "2027-03-01 23:59:59",
    subtotal_amount: 97.47,
    tax_amount: 19.49,
    total_amount: 116.96,
    tax_class_id: 3,
  });
  // Yen have no smaller unit, so 20% of 333, which is 66.6, is rounded to 67 whole yen.
  expect(bodyOf(valuesWith([{ custom_price: "333" }], "JPY"), catalogue).tax_amount).toBe(67);
});

// `item_type` with `item_id` wins over `ticket_type_id`, and the text "null" counts as no
// reference. The line's own id is used only if it has a type. A custom price of 0 still goes
// before the unit price of 8.
test.each([
  [{ id: 1, item_type: "addon", item_id: 4, ticket_type_id: 9, custom_price: "2.5" }, ["addon", "4", "2.50"]],
  [{ id: 1, ticket_type_id: 9, custom_price: null, unit_price: 8 }, ["ticket", "9", "8.00"]],
  [{ id: 1, ticket_type_id: "null", addon_id: 4, price: 3 }, ["addon", "4", "3.00"]],
  [{ id: 9, type: "ticket_type", custom_price: 0, unit_price: 8 }, ["ticket", "9", "0.00"]],
  [{ id: 1, type: "fee", item_id: 5 }, ["fee", "5", "0.00"]],
  [{ id: 1 }, ["", "", "0.00"]],
])("the stored line %o is edited as %o", (item, [type, id, custom_price]) => {
  const { items, tax_name } = valuesOf(parse(BulkInvoice, { id: 1, items: [item] }), "GBP");
  expect([tax_name, items]).toMatchObject(["Tax", [{ type, id, custom_price, quantity: "1" }]]);
});

const saved = { tax_name: "VAT", tax_rate: "20.00" };

// The first rate of the tax class goes before the tax saved on the invoice. With neither, the name
// falls back to "Tax" and the rate to 0.
test.each<[object, [string, number]]>([
  [saved, ["VAT", 20]],
  [{ ...saved, tax_class: { rates: [{ tax_name: "GST", rate: 5 }] } }, ["GST", 5]],
  [{}, ["Tax", 0]],
])("the stored tax %j is kept as %j", (sent, [tax_name, tax_rate]) => {
  expect(valuesOf(parse(BulkInvoice, { id: 1, ...sent }), "GBP")).toMatchObject({ tax_name, tax_rate });
});

// A custom price of 24.00 equals the original price, so it isn't an override and gives way to the
// new item's 19.99. One of 20.00 differs from 24 and is kept.
test.each([
  [{ custom_price: "24.00", original_price: 24 }, 19.99],
  [{ custom_price: "20.00", original_price: 24 }, 20],
])("a saved line %o that is given another item costs %d", (saved, price) => {
  const line = { ...NEW_LINE, type: "ticket", id: "9", ...saved };
  const values = valuesWith([withItem(line, catalogue, "ticket", "7")]);
  expect(bodyOf(values, catalogue).items).toMatchObject([{ name: "Stalls", unit_price: price, original_price: 19.99 }]);
});

test("a failed payment counts as processing for an invoice's first five minutes", () => {
  const invoice = parse(BulkInvoice, { id: 1, status: "failed", created_at: "2027-03-01 12:00:00" });
  // The creation time is read as UTC, so the moments are built with `Date.UTC`, where month 2 is
  // March. Four minutes lie within the limit of 300,000 ms, six beyond it.
  const at = (minutes: number) => isProcessingPayment(invoice, Date.UTC(2027, 2, 1, 12, minutes));
  expect([at(4), at(6)]).toEqual([true, false]);
});
