import { apiClient } from "@/kernel/api/api-client";
import { failureCode } from "@/kernel/api/failures";
import { id, list, number, optional, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { downloadCsv } from "@/kernel/downloads/csv";
import { readMajorAmount } from "@/kernel/format/typed-amount";
import { csvCells, figureLanguageOf } from "@/kernel/imports/csv-cells";
import { decodeText } from "@/kernel/imports/recipient-file";
import { cutText } from "@/kit/values/cut-text";
import { readMoney, toTypedAmount } from "../../money/amounts";
import { bankingPath } from "../../requests/banking-reads";
import { readPurpose, REFERENCE_LIMIT } from "../payment-rules";
import { moneyOf, newRow, type BatchRow } from "./batch-draft";

const MAX_FILE_BYTES = 1024 * 1024;

const CELLS = {
  amount: text,
  currency: text,
  reference: text,
  purpose: text,
  description: text,
  payFromCurrency: text,
};

const PayoutImportRow = record({
  line: number,
  input: record({ recipient: text, ...CELLS }),
  errors: list(text),
  matches: list(record({ beneficiaryId: id, name: text, bankHint: text })),
  item: optional(record({ beneficiaryId: id, ...CELLS })),
});
export type PayoutImportRow = Infer<typeof PayoutImportRow>;

/** "£1,250.50" as "1250.5", which is all that the bank reads. What is no amount is left for the bank to refuse. */
export const plainAmount = (cell: string, delimiter: string, currency: string): string =>
  readMajorAmount(cell, currency, figureLanguageOf(delimiter), 2) ?? cell;

/** The file as the bank reads one: in UTF-8, which not every spreadsheet writes, and with plain amounts. */
async function toBankFile(file: File): Promise<File> {
  const { default: Papa } = await import("papaparse");
  const text = decodeText(await file.arrayBuffer());
  const { meta } = Papa.parse<string[]>(text, { preview: 10 });
  const rows = csvCells(text, meta.delimiter);
  const header = rows.find((cells) => cells.some((cell) => cell.trim())) ?? [];
  const [place, currencyPlace] = ["amount", "currency"].map((column) =>
    header.findIndex((name) => name.trim().toLowerCase() === column),
  ) as [number, number];
  const plain = rows.map((cells) =>
    cells.map((cell, at) =>
      at === place ? plainAmount(cell, meta.delimiter, cells[currencyPlace]?.trim() ?? "") : cell,
    ),
  );
  const isPlain = plain.every((cells, at) => cells[place] === rows[at]![place]);
  const sent = isPlain ? text : Papa.unparse(plain, { delimiter: meta.delimiter });
  return new File([sent], file.name, { type: file.type });
}

export async function importSpreadsheet(brandId: string, file: File): Promise<PayoutImportRow[]> {
  const form = new FormData();
  form.append("file", await toBankFile(file));
  const answer = await apiClient.post(bankingPath(brandId, "payout-batches/import"), form);
  return readAnswer(record({ rows: list(PayoutImportRow) }), answer).rows;
}

/** Why a file isn't sent at all. */
export const fileProblem = ({ name, size }: File) =>
  (!/\.csv$/i.test(name) && "notCsv") || (size > MAX_FILE_BYTES && "tooLarge") || undefined;

const FILE_ERRORS = new Map<string | undefined, string>([
  ["FILE_REQUIRED", "required"],
  ["FILE_TOO_LARGE", "tooLarge"],
  ["TOO_MANY_ROWS", "tooManyRows"],
  ["HEADER_MISSING", "headerMissing"],
]);

export const fileErrorOf = (failure: unknown): string => FILE_ERRORS.get(failureCode(failure)) ?? "generic";

export function stateOf({ item, errors, matches }: PayoutImportRow): "ready" | "choose" | "error" {
  if (item && !errors.length) return "ready";
  return matches.length > 1 && errors.every((code) => code.toUpperCase() === "RECIPIENT_AMBIGUOUS")
    ? "choose"
    : "error";
}

export const matchOf = ({ item, matches }: PayoutImportRow) =>
  matches.find(({ beneficiaryId }) => beneficiaryId === item?.beneficiaryId) ?? matches[0];

function toBatchRow(row: PayoutImportRow, choice: string | undefined): BatchRow | undefined {
  const state = stateOf(row);
  // An item that comes with a question is the server's guess, which the user's choice replaces.
  const item = state === "ready" ? row.item : null;
  const match = item ? matchOf(row) : row.matches.find(({ beneficiaryId }) => beneficiaryId === choice);
  const beneficiaryId = item?.beneficiaryId ?? match?.beneficiaryId;
  if (state === "error" || !beneficiaryId) return undefined;
  const cells = item ?? row.input;
  const [currency, payFrom] = [cells.currency.trim().toUpperCase(), cells.payFromCurrency.trim().toUpperCase()];
  return newRow({
    beneficiaryId,
    recipient: { name: match?.name ?? "", bankHint: match?.bankHint ?? "" },
    // The file's decimal point may be the user's mark for thousands.
    amount: toTypedAmount(readMoney(cells.amount.trim(), currency)),
    currency,
    payFromCurrency: payFrom === currency ? "" : payFrom,
    reference: cutText(cells.reference.trim(), REFERENCE_LIMIT),
    purpose: readPurpose(cells.purpose) ?? "other",
    description: cells.description.trim(),
  });
}

/** The rows that are ready, and those whose recipient has been chosen (by line). */
export const addableRows = (rows: readonly PayoutImportRow[], choices: Record<number, string>): BatchRow[] =>
  rows.flatMap((row) => toBatchRow(row, choices[row.line]) ?? []);

/**
 * By their lines in a file, the payments that the batch holds already, as when it is uploaded again once its other rows
 * are mended. `corrected` are those with another amount for the same reference. Two equal payments in a file are two.
 */
export function heldBy(batch: readonly BatchRow[], rows: readonly PayoutImportRow[], choices: Record<number, string>) {
  const left = [...batch];
  const lines = new Map(
    rows.flatMap((row) => {
      const payment = toBatchRow(row, choices[row.line]);
      return payment ? [[row.line, payment] as const] : [];
    }),
  );
  function take(isSame: (held: BatchRow, payment: BatchRow) => boolean): Map<number, BatchRow> {
    const taken = new Map<number, BatchRow>();
    for (const [line, payment] of lines) {
      const place = left.findIndex((held) => held.beneficiaryId === payment.beneficiaryId && isSame(held, payment));
      if (place < 0) continue;
      taken.set(line, left.splice(place, 1)[0]!);
      lines.delete(line);
    }
    return taken;
  }
  const keyOf = (row: BatchRow) => JSON.stringify([moneyOf(row), row.reference.trim()]);
  const listed = take((held, payment) => keyOf(held) === keyOf(payment));
  // Another list, such as the same people's expenses, may have the same references.
  const isSameFile = listed.size > 0;
  const corrected = take(({ reference }, payment) => isSameFile && !!reference && reference === payment.reference);
  return { listed, corrected };
}

export const downloadTemplate = (): void =>
  downloadCsv(
    [
      ["recipient", "amount", "currency", "reference", "purpose", "description", "pay_from_currency"],
      ["Example Sound Ltd", 250.75, "GBP", "Invoice 42", "supplier", "", ""],
    ],
    "payments-template.csv",
    { isLocalised: true },
  );
