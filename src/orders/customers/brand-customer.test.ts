/*
 * Checks how typed searches become request parameters, how loosely shaped customer data is mapped,
 * and how currencies are chosen and collected.
 */
import { expect, test } from "vitest";
import { customerCurrencies, mapBrandCustomer, otherCurrencyBuckets, pickDisplayCurrency } from "./brand-customer";
import { brandCustomerSearchParams } from "../brand-customers.service";

// Input too short to search by sends no parameters. "12" sends nothing and "flat 123" still counts
// as a name or email, while "ab12345", with five digits, is taken for a phone number despite its
// letters.
test.each([
  ["  ", {}],
  ["j", {}],
  ["@", {}],
  ["12", {}],
  [" jo ", { searchName: "jo", searchEmail: "jo" }],
  ["j@", { searchEmail: "j@" }],
  ["+44 77 1234", { searchPhone: "+44 77 1234" }],
  ["ab12345", { searchPhone: "ab12345" }],
  ["flat 123", { searchName: "flat 123", searchEmail: "flat 123" }],
])("a search for %j sends %j", (typed, params) => {
  expect(brandCustomerSearchParams(typed)).toEqual(params);
});

test("a customer's odd and missing values get their fallbacks", () => {
  // The first two entries are the same currency once trimmed and upper-cased, so the later 7
  // replaces the 5; the third has no currency and is dropped.
  const totalRevenue = [{ currency: "usd", revenue: 5 }, { currency: " USD ", revenue: "7" }, { revenue: 3 }];
  expect(mapBrandCustomer({ customerId: 4, lastName: "Rossi", totalRevenue, isSubscriberOnly: true })).toMatchObject({
    id: "4",
    name: "Rossi",
    phone: "-",
    visits: 0,
    isSubscriberOnly: false,
  });
  expect(mapBrandCustomer({ totalRevenue }).revenueByCurrency).toEqual({ USD: 7 });
  expect(mapBrandCustomer(null).name).toBe("-");
});

// A preferred currency wins if it is listed, or if nothing is; otherwise USD is tried, then the
// first code.
test.each([
  [[], undefined, "USD"],
  [[], " eur ", "EUR"],
  [["EUR", "GBP"], "gbp", "GBP"],
  [["EUR", "GBP"], "usd", "EUR"],
  [["EUR", "USD"], "GBP", "USD"],
])("of %j with %j preferred, %s is shown", (codes, preferred, shown) => {
  expect(pickDisplayCurrency(codes, preferred)).toBe(shown);
});

test("other currencies leave out the one shown and empty ones; a customer's include their orders'", () => {
  expect(otherCurrencyBuckets({ GBP: 4, JPY: 900, EUR: 2, USD: 0 }, "gbp").map(({ currency }) => currency)).toEqual([
    "EUR",
    "JPY",
  ]);
  // The customer has only referred revenue, which must still supply a code. The orders give theirs
  // in two shapes, and the empty one adds nothing.
  const customer = mapBrandCustomer({ referredRevenue: [{ currency: "gbp", revenue: 1 }] });
  const orders = [{ currency: { currency: "eur" } }, { orderCurrency: "JPY" }, {}];
  expect(customerCurrencies(customer, orders)).toEqual(["EUR", "GBP", "JPY"]);
});
