/*
 * Checks the sentence about a post's sales, from the raw answer through `parse` to the rendered
 * text.
 */
import { render } from "@testing-library/react";
import { beforeAll, expect, test } from "vitest";
import { loadTexts, startTranslations } from "@/i18n/config";
import { parse } from "@/kernel/api/record";
import { PostSales } from "./post-sales";
import { PostSalesLine } from "./PostSalesLine";

// The texts must be loaded before the first render, or the line would lack its words.
beforeAll(async () => {
  await startTranslations();
  await loadTexts(["social"]);
});

// 4850 is £48.50 in pence and rounds to £49, while an exponent of 0 leaves it at 4,850 yen. Orders
// without tickets still give a line, and without a currency the revenue is left out.
test.each([
  [{ tickets: 2, orders: 1, revenue: 4850, currency: "GBP" }, "Tickets from this post: 2 · £49"],
  [
    { tickets: 3, orders: 1, revenue: 4850, currency: "JPY", currency_exponent: 0 },
    "Tickets from this post: 3 · JP¥4,850",
  ],
  [{ tickets: 0, orders: 2 }, "Tickets from this post: 0"],
  [{ tickets: 0, orders: 0, currency: "GBP" }, ""],
])("what %o has sold reads “%s”", (sales, text) => {
  const { container } = render(<PostSalesLine sales={parse(PostSales, sales)} />);
  expect(container.textContent).toBe(text);
});
