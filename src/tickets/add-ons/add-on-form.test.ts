/*
 * Checks the add-on form without rendering it: which messages given values lead to, and what
 * becomes of amounts between a stored add-on, the form and the payload. Each case starts from a
 * valid paid add-on in USD and changes only what it is about. Expected errors are compared whole,
 * so an unexpected extra message fails a case too.
 */
import { expect, test } from "vitest";
import { normalizeAddonsResponse } from "../add-on";
import { validateAddOnValues } from "./add-on-validation";
import { toAddOnFormValues, toAddOnPayload, type AddOnFormValues } from "./add-on-values";

/**
 * Cuts a key down to what follows its last dot or colon:
 * "events:addons.validation.variantRequired" becomes "variantRequired".
 */
const t = (key: string) => key.replace(/.*[.:]/, "");
const valuesWith = (changes: Partial<AddOnFormValues>) =>
  toAddOnFormValues({ name: "Parking", price: "5", stock: "10", ...changes }, { currencyCode: "USD" });
const euros = (faceValue: string) => [{ currency: "EUR", faceValue }];

test.each<[Partial<AddOnFormValues>, Record<string, string>]>([
  [{ stock: "0" }, {}],
  [{ name: '12" record', stockUnlimited: true }, { name: "nameInvalidSymbols" }],
  [
    { price: "", stock: "" },
    { price: "required", stock: "required" },
  ],
  [{ maxQuantity: "12" }, { maxQuantity: "lessThanOrEqualStock" }],
  [{ maxQuantity: "12", stockUnlimited: true }, {}],
  [{ ticketTypeNeeded: true }, { prerequisiteTicketTypeIds: "selectAtLeastOneTicketType" }],
  [{ currencies: euros("0") }, { "currencies.0.faceValue": "priceRequiredPerCurrency" }],
  [{ price: "0", currencies: euros("") }, {}],
  [{ hasVariant: true, stock: "" }, { variants: "variantRequired" }],
])("%j gives %j", (changes, errors) => {
  expect(validateAddOnValues(valuesWith(changes), t)).toEqual(errors);
});

test.each([
  ["GBP", "12.5"],
  ["JPY", "1250"],
  ["KWD", "1.25"],
])("a stored add-on of 1250 minor units of %s opens as %s and saves unchanged", (currency, price) => {
  // `price` differs from `faceValue` on purpose: 1250 has to come back, so a form that opened with
  // 1313 would fail. The missing stock opens as unlimited and is saved as null.
  const attributes = { name: "Locker", currency, faceValue: 1250, price: 1313, prerequisiteTicketTypeIds: [4] };
  const [values] = normalizeAddonsResponse({ attributes: { add_ons: [{ id: 1, attributes }] } }).map((addOn) =>
    toAddOnFormValues(addOn),
  );
  expect(values).toMatchObject({ price, stockUnlimited: true, ticketTypeNeeded: true });
  expect(toAddOnPayload(values!)).toMatchObject({ price: 1250, stock: null, prerequisiteTicketTypeIds: ["4"] });
});

test("the event currency's entry is the price, and only the others are listed", () => {
  // The base price is "5", yet 1000 is expected: the USD entry of "10" wins over the price field,
  // and the EUR entry alone stays in the list.
  const values = valuesWith({ currencies: [{ currency: "USD", faceValue: "10" }, ...euros("9")] });
  expect(toAddOnPayload(values, { sortOrder: 4 })).toMatchObject({
    price: 1000,
    currencies: [{ currency: "EUR", faceValue: 900 }],
    sortOrder: 4,
  });
});
