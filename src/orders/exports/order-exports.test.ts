/*
 * Runs five orders through the CSV and the copied text, with the heading row sliced off both. They
 * cover a deposit with mixed tickets, a gift in yen, and one tax charge on a pending, a paid and a
 * cancelled order.
 */
import type { TFunction } from "i18next";
import { expect, test } from "vitest";
import { getFormat } from "@/kernel/format/useFormat";
import { testOrder } from "@/test/orders";
import { buildOrdersCopyText, buildOrdersCsv } from "./order-exports";

/**
 * Keeps what follows the last dot of a key, so `orders:table.csvHeaders.date` becomes `date`.
 */
const t = ((key: string, values?: { count: number }) =>
  key.replace(/.*\./, "").replace("WithCount", ` ${values?.count}`)) as TFunction;

test("exports go by the venue's day, count valid tickets, keep the currency's digits and defuse what buyers typed", () => {
  const tickets = ["valid", "refunded", "checked in"].map((status) => ({ status }));
  const buyer = { billingFirstName: "=SUM(A1)", billingLastName: "a\tb" };
  const charges = [{ id: "1", name: "VAT", amount: "1230.00" }];
  const orders = [
    testOrder({ ...buyer, orderDateTime: "2026-09-30 23:30:00", currentDeposit: 1234.5 }, { tickets }),
    testOrder({ id: 2, currency: "JPY", totalCost: null }, { gift: { ticketQuantity: 3 } }),
    testOrder({ id: 3, status: "Pending" }, { charges }),
    testOrder({ id: 4 }, { charges }),
    testOrder({ id: 5, status: "Cancelled", totalCost: "0.00" }, { charges }),
  ];
  // 23:30 on 30 September, read as UTC, is 08:30 the next day in Tokyo, and the refunded ticket is
  // left out of three, which gives 2.
  expect(
    buildOrdersCsv(orders, t, getFormat("en-GB"), "Asia/Tokyo")
      .slice(1)
      .map((cells) => [cells[1], cells[6], cells[9]]),
  ).toEqual([
    ["1 Oct 2026, 08:30", 2, "20.00"],
    ["", 3, "0"],
    ["", 0, "20.00"],
    ["", 0, "20.00"],
    ["", 0, "0.00"],
  ]);
  // Order 4 has paid 20.00 plus 1230.00 of tax, and order 3 still owes that same 1250.00. The last
  // empty string comes from the newline that ends the text.
  expect(buildOrdersCopyText(orders, t, getFormat("de"), "Asia/Tokyo").split("\n").slice(1)).toEqual([
    "1\t01.10.2026, 08:30\tpaid\t'=SUM(A1) a b\t\t2\t\tGBP\t1234.50\t0",
    "2\t\tpaid\t\t\t3\t\tJPY\t0\t0",
    "3\t\tpending\t\t\t0\t\tGBP\t0.00\t1250.00",
    "4\t\tpaid\t\t\t0\t\tGBP\t1250.00\t0",
    "5\t\tcancelled\t\t\t0\t\tGBP\t0.00\t0",
    "",
  ]);
});
