import { decimalToMinor } from "@/kernel/format/minor-units";
import type { Format } from "@/kernel/format/useFormat";

/** A decimal in major units; null where the server doesn't tell it. */
export type Amount = number | null;

export type Group<Row> = [Row, ...Row[]];

/** Rows that agree in all parts of their key, in the order of their first appearance. */
export function groupRows<Row>(rows: readonly Row[], keyOf: (row: Row) => unknown): Group<Row>[] {
  const groups = new Map<unknown, Group<Row>>();
  for (const row of rows) {
    const parts = keyOf(row);
    const key = Array.isArray(parts) ? JSON.stringify(parts) : parts;
    if (!groups.get(key)?.push(row)) groups.set(key, [row]);
  }
  return [...groups.values()];
}

export const countOf = <Row>(rows: readonly Row[], of: (row: Row) => number): number =>
  rows.reduce((total, row) => total + of(row), 0);

/** A missing amount counts 0, but the sum of nothing but missing ones is missing too. */
export function amountOf<Row>(rows: readonly Row[], of: (row: Row) => Amount): Amount {
  const isWithheld = rows.length > 0 && rows.every((row) => of(row) === null);
  return isWithheld ? null : countOf(rows, (row) => of(row) ?? 0);
}

/** So many at a price, less what was refunded. */
export const takingsOf = (count: number, price: Amount, refunded: Amount = 0): Amount =>
  price === null ? null : count * price - (refunded ?? 0);

export const plus = (amount: Amount, ...more: Amount[]): Amount =>
  amount === null ? null : amount + countOf(more, (each) => each ?? 0);

export const writeAmount = (format: Format, amount: Amount, currency: string): string =>
  format.money(decimalToMinor(amount ?? 0, currency), currency);

/** How a chart writes amounts: in full at a point, short along its axis. */
export const moneyAxis = (format: Format, currency: string) => ({
  formatValue: (amount: number) => writeAmount(format, amount, currency),
  formatTick: (amount: number) => format.money(decimalToMinor(amount, currency), currency, { notation: "compact" }),
});
