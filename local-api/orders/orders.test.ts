import { expect, test } from "vitest";
import { SECOND } from "../clock.ts";
import { isLive } from "../sales/figures.ts";
import { salesOf } from "../sales/ledger.ts";
import { USERS } from "../seed.ts";
import { signIn } from "../test-client.ts";

test.each([
  ["limitedSupport", "Paid", "cancel", {}, 403],
  ["limitedSupport", "Paid", "refund", {}, 403],
  ["promoter", "Paid", "notes", { note: "Hello" }, 403],
  ["support", "Pending", "mark-as-paid", {}, 403],
  ["support", "Paid", "ticket-type", { ticketTypeId: "201", flagOverrideStock: true }, 403],
  ["support", "Paid", "ticket-type", { ticketTypeId: "221" }, 404],
  ["owner", "Refunded", "mark-as-paid", {}, 409],
  ["owner", "Pending", "refund", {}, 409],
  ["owner", "Sale in progress", "cancel", {}, 422],
] as const)("%s can't give a %s order: %s %j", async (role, status, action, body, refusal) => {
  const api = signIn(USERS[role]);
  const order = salesOf(api.world, "101").orders.findLast((one) => one.status === status)!;
  const before = structuredClone(order);
  expect((await api.post(`event/101/order/${order.id}/${action}`, body)).status).toBe(refusal);
  expect(order).toEqual(before);
});

test.each([
  ["rows", false],
  ["rows", true],
  ["columns", false],
  ["columns", true],
])("the buyers as %s, with add-ons: %s", async (layout, withAddOns) => {
  const api = signIn();
  const { data } = await api.post("event/101/list-exports", { list: "tickets", layout, include_add_ons: withAddOns });
  api.world.clock.advance(2 * SECOND);
  const { url } = (await api.post(`export-tasks/${data.task_id}/actions/file`)).data;
  const [headings, ...rows] = ((await api.get(new URL(url).pathname)).body as string).split("\r\n");

  const count = (kind: "tickets" | "addOns") =>
    salesOf(api.world, "101").orders.flatMap((order) => order[kind].filter(isLive)).length;
  expect(rows).toHaveLength(count("tickets") + (layout === "rows" && withAddOns ? count("addOns") : 0));
  const addOnColumns = layout === "columns" ? headings!.split("Tags")[1]!.split(",").length - 1 : 0;
  const inColumns = addOnColumns ? rows.flatMap((row) => row.split(",").slice(-addOnColumns)).map(Number) : [];
  expect(inColumns.reduce((sum, one) => sum + one, 0)).toBe(layout === "columns" && withAddOns ? count("addOns") : 0);
});
