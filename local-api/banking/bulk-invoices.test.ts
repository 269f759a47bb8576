/*
 * Checks that an invoice follows the fate of the order behind it, and that the customer hears when
 * nothing is left to pay. Each test signs in, changes an order or its event over HTTP, and then
 * reads the invoice or the last message to the buyer. The invoice is sent first where one is
 * involved, because sending is what places its order.
 */
import { expect, test } from "vitest";
import { lastMessageTo } from "../outside/messages.ts";
import { placeOrder } from "../sales/writes.ts";
import { signIn } from "../test-client.ts";

test.each([
  ["paid", (order: string) => `event/101/order/${order}/mark-as-paid`],
  ["void", (order: string) => `event/101/order/${order}/cancel`],
  ["void", () => "events/101/cancel"],
])("an invoice is %s as soon as its order is", async (status, pathOf) => {
  const { get, post } = signIn();
  const read = async () => (await get("event/101/bulk-invoices/2")).data.attributes;
  await post("event/101/bulk-invoices/2/send");
  // The invoice is read only after the send, since the seeded draft has no order id to build the
  // path from.
  expect((await post(pathOf((await read()).shop_order_id))).status).toBeLessThan(300);
  expect((await read()).status).toBe(status);
});

test.each(["reject", "cancel"])("whoever was sent an invoice reads that it is void, after %j", async (action) => {
  const { get, post, world } = signIn();
  const email = "owen@brunel-studios.example";
  const buyer = { firstName: "Owen", lastName: "Tully", email };
  // A second, ordinary order by the same buyer. The message about the void invoice must still name
  // this order's ticket.
  const paid = placeOrder(world, world.events.find("101")!, { buyer, tickets: [{ typeId: "202", quantity: 1 }] });
  await post("event/101/bulk-invoices/2/send");
  expect(lastMessageTo(world, email)!.text).toContain("Your tickets are sent once this is paid.");
  const { shop_order_id: orderId } = (await get("event/101/bulk-invoices/2")).data.attributes;
  await post(`event/101/order/${orderId}/${action}`);
  const { text } = lastMessageTo(world, email)!;
  expect(text).toContain("Invoice INV-0002 is void, so there is nothing to pay.");
  expect(text).toContain(paid.tickets[0]!.id);
});

test("whoever waited for the organiser and is declined reads that there is nothing to pay", async () => {
  const { post, world } = signIn();
  const buyer = { firstName: "Owen", lastName: "Tully", email: "owen@brunel-studios.example" };
  const draft = { buyer, tickets: [{ typeId: "202", quantity: 1 }], status: "Pending" as const };
  // No invoice exists for this order, so the message takes the wording for orders that were only
  // waiting for approval.
  const { id } = placeOrder(world, world.events.find("101")!, draft, { withholdsTickets: true });
  await post(`event/101/order/${id}/reject`);
  expect(lastMessageTo(world, buyer.email)!.text).toBe(`Order ${id}: It wasn't confirmed. You have nothing to pay.`);
});
