import { expect, test } from "vitest";
import { signIn } from "../test-client.ts";

test.each([
  ["paid", (order: string) => `event/101/order/${order}/mark-as-paid`],
  ["void", (order: string) => `event/101/order/${order}/cancel`],
  ["void", () => "events/101/cancel"],
])("an invoice is %s as soon as its order is", async (status, pathOf) => {
  const { get, post } = signIn();
  const read = async () => (await get("event/101/bulk-invoices/2")).data.attributes;
  await post("event/101/bulk-invoices/2/send");
  expect((await post(pathOf((await read()).shop_order_id))).status).toBeLessThan(300);
  expect((await read()).status).toBe(status);
});
