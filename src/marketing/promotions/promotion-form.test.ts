/*
 * Tests how promotions are read, turned into form values, validated and sent back. `stored` parses
 * a raw record just as loosely typed as the cases need, so parsing and form conversion are tested
 * together. `resaved` then runs the full round trip without an edit, which shows what saving an
 * untouched form would send.
 */
import type { TFunction } from "i18next";
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { buildPromotionPayload, codeProblem, getCodesExcludingPromotion } from "./promotion-form";
import { promotionToFormValues, validatePromotionForm, type PromotionFormValues } from "./promotion-form";
import { Promotion } from "../promotion-service";

const currencies = ["GBP", "JPY"];
const tenPercent = { ticketTypeID: 42, discountType: "percentage", discountValue: "10" };
/**
 * Fields passed in replace the defaults, so a case names only what differs from one code with 10
 * percent off.
 */
const stored = (fields: object = {}) => parse(Promotion, { id: 1, codes: ["A"], items: [tenPercent], ...fields });
const resaved = (fields: object) =>
  buildPromotionPayload(promotionToFormValues(stored(fields), currencies), currencies);
const yen = (discountValue: number | null) => [{ currency: "JPY", discountValue }];

// The first currency, GBP, travels in `discountValue` and the others in `currencies`, so 2.50 GBP
// and 500 JPY are split between the two. A percentage is repeated for JPY. A row without a type
// becomes "none", and its value of 3 is sent as null.
test.each([
  [tenPercent, { ticketTypeID: 42, discountType: "percentage", discountValue: 10, currencies: yen(10) }],
  [
    { id: 7, ticketTypeID: "vip", discountValue: 3, quantityLimit: "4" },
    {
      id: "7",
      ticketTypeID: "vip",
      discountType: "none",
      discountValue: null,
      currencies: yen(null),
      quantityLimit: 4,
    },
  ],
  [
    { ticketTypeID: 1, discountType: "flat", currencies: [{ currency: "GBP", discountValue: "2.50" }, ...yen(500)] },
    { ticketTypeID: 1, discountType: "flat", discountValue: 2.5, currencies: yen(500) },
  ],
])("a stored row is sent back with a value for every currency: %j", (row, sent) => {
  expect(resaved({ items: [row] }).items).toEqual([sent]);
});

// Tokens may come as a list in the order of the codes or as an object keyed by code. One bare
// token for two codes gives no usable link, not even for A.
test.each([
  [[{ code: "B", token: "b1" }, null], "b1"],
  [[null, "b1"], "b1"],
  [{ B: "b1" }, "b1"],
  [["b1"], undefined],
  ["b1", undefined],
  [null, undefined],
])("the links' tokens %j have %s for the second of two codes", (promoCodeTokens, token) => {
  const { codes, promoCodeTokens: links } = stored({ codes: ["A", "B"], promoCodeTokens });
  expect(codes).toEqual(["A", "B"]);
  expect(links.filter((link) => link.code && link.token)).toEqual(token ? [{ code: "B", token }] : []);
});

test("a schedule is sent where there is one, and as null only to clear a stored one", () => {
  const [none, set] = [{}, { startDate: "2027-02-01 10:00:00" }].map((fields) =>
    promotionToFormValues(stored(fields), currencies),
  );
  // The outer list is what is stored, the inner one what is submitted. Clearing is therefore the
  // first row's second entry, the only one expected to be null.
  const sent = [set!, none!].map((now) =>
    [set!, none!].map((values) => buildPromotionPayload(values, currencies, now)),
  );
  expect(sent.map((row) => row.map(({ startDate }) => startDate))).toEqual([
    ["2027-02-01 10:00:00", null],
    ["2027-02-01 10:00:00", undefined],
  ]);
});

test("a shared limit is every row's, and one of 0 is none", () => {
  // The row has no limit of its own and still comes back with the shared 5.
  expect(resaved({ sharedQuantityLimit: 5 })).toMatchObject({ sharedQuantityLimit: 5, items: [{ quantityLimit: 5 }] });
  expect(resaved({ sharedQuantityLimit: 0 }).sharedQuantityLimit).toBeNull();
});

test.each([
  ["ÉTÉ_10-b", undefined],
  ["10%/OFF", "codeInvalidChars"],
  ["X".repeat(26), "codeTooLong"],
  ["Mine", "codeDuplicateCurrent"],
  ["THEIRS", "codeDuplicateEvent"],
])("the code %s: %s", (code, problem) => {
  // Both sets hold lower-case keys, so "Mine" and "THEIRS" also show that case is ignored.
  expect(codeProblem(code, new Set(["mine"]), new Set(["theirs"]))).toBe(problem);
});

test("a promotion's own code isn't taken, even if another has it too", () => {
  // `other` has the first promotion's code in lower case, which must not count as taken. Its
  // second code loses its spaces and capital to become "b".
  const [own, other] = [stored(), stored({ codes: ["a", " B "] })];
  expect([...getCodesExcludingPromotion([own, other], own)]).toEqual(["b"]);
});

const [noon, evening] = ["2030-05-01T12:00:00", "2030-05-01T18:00:00"];
const rowsOf = (...items: object[]) => ({ items: promotionToFormValues(stored({ items }), currencies).items });

// Half a schedule is reported at the date that is missing, and equal times at the end. The last
// case names an amount without giving one for JPY.
test.each<[Partial<PromotionFormValues>, string[]]>([
  [{ startDate: noon, endDate: evening }, []],
  [{ startDate: noon }, ["endDate"]],
  [{ endDate: noon }, ["startDate"]],
  [{ startDate: noon, endDate: noon }, ["endDate"]],
  [{ codes: ["Theirs"] }, ["codes"]],
  [rowsOf(tenPercent, tenPercent), ["items"]],
  [rowsOf({ ...tenPercent, discountValue: 150 }), ["items"]],
  [rowsOf({ ...tenPercent, discountType: "amount" }), ["items"]],
])("%j is refused at %j", (changes, fields) => {
  const values = { ...promotionToFormValues(stored(), currencies), ...changes };
  // Returns the key as the message, so each error is a non-empty string and the filter below can
  // pick out the refused fields.
  const t = ((key: string) => key) as TFunction<"events", "promotions">;
  const errors = validatePromotionForm(values, { currencies, existingCodes: new Set(["theirs"]) }, t);
  expect(Object.entries(errors).flatMap(([name, error]) => (error ? [name] : []))).toEqual(fields);
});
