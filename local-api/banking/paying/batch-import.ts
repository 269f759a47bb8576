/*
 * Turns the text of a CSV file into payments for the user to look over, without storing anything.
 * The header decides which cell is which, then each row is judged by itself and gets its errors,
 * its possible recipients and, if nothing is wrong, a ready item. Only a missing header column or
 * too many rows refuse the file as a whole.
 */
import Papa from "papaparse";
import { isCurrency } from "../../sales/figures.ts";
import type { World } from "../../world.ts";
import { MAX_PAYMENTS, PURPOSES, TEXT_LIMITS } from "../batches.ts";
import { bankHintOf, beneficiaries, beneficiaryName } from "../beneficiaries.ts";
import { balancesOf } from "../ledger.ts";
import { parseAmount, toMoney } from "../money.ts";
import { bankRefusal } from "../wire.ts";

/**
 * The first three must be in the header; the order in the file is free.
 */
const COLUMNS = [
  "recipient",
  "amount",
  "currency",
  "reference",
  "purpose",
  "description",
  "pay_from_currency",
] as const;
type Cells = Record<(typeof COLUMNS)[number], string>;

/**
 * Makes names comparable: "  Ada   LOVELACE " becomes "ada lovelace".
 */
const plain = (text: string) => text.trim().replaceAll(/\s+/g, " ").toLowerCase();

/**
 * Collects all problems of a row at once, so that a file can be corrected in one go.
 */
function judge(world: World, brandId: string, input: Cells) {
  const who = plain(input.recipient);
  // A blank recipient matches nobody; otherwise it would equal every missing nickname.
  const matches = beneficiaries(world)
    .all((row) => row.brandId === brandId && !row.isCapital && !!who)
    .filter((row) => [beneficiaryName(row), row.nickname ?? "", bankHintOf(row)].some((name) => plain(name) === who))
    .map((row) => ({ beneficiary_id: row.id, name: beneficiaryName(row), bank_hint: bankHintOf(row) }));
  const [currency, payFrom] = [input.currency.toUpperCase(), input.pay_from_currency.toUpperCase()];
  // An unknown currency is read as USD, just so that a bad amount is reported along with it.
  const amount = parseAmount(input.amount, isCurrency(currency) ? currency : "USD");
  const purpose = plain(input.purpose) || "other";
  // Paying from the same currency is no conversion, so the field is then left out of the item.
  const converts = !!payFrom && payFrom !== currency;
  const problems = {
    RECIPIENT_REQUIRED: !who,
    RECIPIENT_NOT_FOUND: !!who && !matches.length,
    RECIPIENT_AMBIGUOUS: matches.length > 1,
    CURRENCY_INVALID: !isCurrency(currency),
    AMOUNT_INVALID: !amount,
    PAY_FROM_CURRENCY_INVALID: converts && !balancesOf(world, brandId).some((held) => held.currency === payFrom),
    PURPOSE_INVALID: !PURPOSES.includes(purpose),
    REFERENCE_TOO_LONG: input.reference.length > TEXT_LIMITS.reference,
    DESCRIPTION_TOO_LONG: input.description.length > TEXT_LIMITS.description,
  };
  const errors = Object.entries(problems).flatMap(([code, holds]) => (holds ? [code] : []));
  if (errors.length) return { input, errors, matches };
  const item = {
    beneficiary_id: matches[0]!.beneficiary_id,
    ...toMoney({ amount: amount!, currency }),
    pay_from_currency: converts ? payFrom : undefined,
    reference: input.reference,
    purpose,
    description: input.description,
  };
  return { input, errors, matches, item };
}

/** Each row of a CSV file, matched to the brand's recipients by name or by the end of the account's number. */
export function readPaymentsFile(world: World, brandId: string, text: string) {
  const lines = Papa.parse<string[]>(text.trimEnd()).data.map((cells, at) => ({ cells, line: at + 1 }));
  const [header, ...rows] = lines.filter(({ cells }) => cells.some((cell) => cell.trim()));
  if (!header) return [];
  const names = header.cells.map((name) => plain(name).replaceAll(" ", "_"));
  if (!COLUMNS.slice(0, 3).every((name) => names.includes(name)))
    throw bankRefusal(422, "HEADER_MISSING", "The column names are missing");
  if (rows.length > MAX_PAYMENTS)
    throw bankRefusal(422, "TOO_MANY_ROWS", `A file holds up to ${MAX_PAYMENTS} payments`);
  return rows.map(({ cells, line }) => {
    // A column missing from the header has index -1, which gives no cell and so "".
    const input = Object.fromEntries(COLUMNS.map((name) => [name, cells[names.indexOf(name)]?.trim() ?? ""]));
    return { line, ...judge(world, brandId, input as Cells) };
  });
}
