/*
 * Checks which requests the ticket services send, how they pass on failures, and what a refresh
 * does to the cache. Where a request is made, a stubbed `fetch` takes the server's place and
 * records it, aborts or answers. The stub and the shared `queryClient` are global, so both are
 * reset after each test.
 */
import { afterEach, expect, test, vi } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { loadTicketFormContext } from "./form/ticket-form-context";
import { eventTicketsKeys, refreshInventory, ticketTypesQuery } from "./inventory-queries";
import * as tracking from "./sales-tracking-service";
import { blockSeats, unblockSeats } from "./seating/seat-map-service";
import { downloadPosOrder, downloadPosTickets, fetchTicketsByGroups } from "./ticket-service";

afterEach(() => {
  vi.unstubAllGlobals();
  queryClient.clear();
});

/**
 * The tier is passed as "12" but sent as the number 12. Blocking and unblocking share this body
 * and differ in method and address.
 */
const seats = { data: { attributes: { seats: ["A1"], tierId: 12 } } };

// Each row holds the expected request, the call that should cause it and the body, if there is
// one. `group_ids%5B%5D` is `group_ids[]` percent-encoded, and appears once for each id.
test.each<[string, () => Promise<unknown>, object?]>([
  ["GET event/7/sales-tracking/", () => tracking.fetchTicketTrackingData(7)],
  [
    "POST event/7/sales-tracking/",
    () => tracking.createTicketTrackingData(7, { name: "Agent" }),
    { data: { name: "Agent" } },
  ],
  ["DELETE event/7/sales-tracking/3/", () => tracking.deleteTicketTrackingData(7, 3)],
  ["PATCH event/7/sales-tracking/3/regenerate-token/", () => tracking.regenerateTrackingToken(7, 3)],
  ["GET get-sales-tracking-breakdown/?token=a%26b", () => tracking.fetchTrackingDataByToken("a&b")],
  ["POST event/7/seats/block/", () => blockSeats(7, ["A1"], "12"), seats],
  ["DELETE event/7/seats/unblock/", () => unblockSeats(7, ["A1"], "12"), seats],
  ["GET event/7/order/3/download-pos-order", () => downloadPosOrder(7, 3)],
  ["GET event/7/ticket-type/3/download-pos-tickets?bulk_size=50&offset=0", () => downloadPosTickets(7, 3)],
  [
    "GET events/7/relationships/tickets/?date=2031-05-14&group_ids%5B%5D=1&group_ids%5B%5D=2",
    () => fetchTicketsByGroups(7, [1, 2], "2031-05-14"),
  ],
])("%s", async (request, call, body) => {
  const sent: unknown[] = [];
  vi.stubGlobal("fetch", async (address: string, init: { method: string; body?: string }) => {
    // Cuts the address after the first `/api/`, so "/api/event/7/seats/block/" is noted as
    // "event/7/seats/block/". An absent body stays undefined, as `JSON.parse` would throw on it.
    sent.push([`${init.method} ${address.replace(/^.*?\/api\//, "")}`, init.body && JSON.parse(init.body)]);
    return Response.json({ data: [] });
  });
  await call();
  // The whole list is compared, so an extra request fails the test as much as a wrong one.
  expect(sent).toEqual([[request, body]]);
});

test("a cancelled batch of printable tickets is told apart from a failure", async () => {
  // `throwIfAborted` throws the signal's reason, by default an error named `AbortError`. That name
  // has to come through the service for a caller to recognise a cancellation.
  vi.stubGlobal("fetch", async (_: string, { signal }: RequestInit) => signal?.throwIfAborted());
  await expect(downloadPosTickets(7, 3, 50, 0, AbortSignal.abort())).rejects.toMatchObject({ name: "AbortError" });
});

test("a change of an event's ticket types outdates its filtered lists too, and no other event's", async () => {
  const keys = [
    eventTicketsKeys.byEvent(7),
    eventTicketsKeys.byEvent(7, { date: "2031-05-14" }),
    eventTicketsKeys.byEvent(8),
  ];
  for (const key of keys) queryClient.setQueryData(key, []);
  // The list was stored under the number 7 and is found with the string "7", so both spellings of
  // an id must lead to one key.
  expect(queryClient.getQueryData(ticketTypesQuery("7").queryKey)).toEqual([]);
  await refreshInventory(queryClient, "7", ["tickets"]);
  // The list filtered by date is outdated along with the plain one of event 7, while event 8 keeps
  // its own.
  expect(keys.map((key) => queryClient.getQueryState(key)?.isInvalidated)).toEqual([true, true, false]);
});

test("the form's context does without time-slot groups, but not without its event", async () => {
  // Just the address of event 7 succeeds. Its time-slot groups therefore fail with 404 and become
  // an empty list, whereas for event 8 the event itself fails and the 404 is passed on.
  vi.stubGlobal("fetch", async (address: string) =>
    address.endsWith("events/7/")
      ? Response.json({ data: { id: "7", attributes: { inventoryMode: "stock" } } })
      : Response.json({}, { status: 404 }),
  );
  expect(await loadTicketFormContext(7)).toMatchObject({ eventId: "7", inventoryMode: "stock", timeSlotGroups: [] });
  await expect(loadTicketFormContext(8)).rejects.toMatchObject({ response: { status: 404 } });
});
