/*
 * Drives the orders page against a World held in memory, from the first reading of a list to
 * exports, searches, filters and resent confirmations. What a test changes directly in that world
 * is unknown to the page until it asks again, so it stands for another tab or a colleague. `hold`
 * and `failNext` delay or break chosen requests and `sent` lists those made, which lets a test
 * count pages. Ages are set by moving `readAt` in the shared `queryClient`, since the limits in
 * the list's query are measured against the real date.
 */
import { act, fireEvent, screen, waitFor, within } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { findDialog, openScreen, press, type OpenScreen } from "@/test/screen";
import { campaigns } from "../../../local-api/messaging/records.ts";
import { messagesOf } from "../../../local-api/outside/messages.ts";
import { addLargeEvent, sellOneMore } from "../../../local-api/sales/large-event.ts";
import { salesOf } from "../../../local-api/sales/ledger.ts";
import type { Order } from "../../../local-api/sales/records.ts";
import { cancelOrder, placeOrder, refundOrder } from "../../../local-api/sales/writes.ts";
import { World } from "../../../local-api/world.ts";
import { orderQuery } from "../order-service";
import { eventOrdersQuery } from "./orders-query";

/**
 * An order with nothing in the way of a full refund or an exact match: paid online, two tickets,
 * no add-ons, dispute or earlier refund. Refunded without naming items, it ends as "Refunded",
 * which the export's test looks for.
 */
const isPlain = ({ status, tickets, addOns, channel, dispute, refunds }: Order) =>
  status === "Paid" && channel === "online" && tickets.length === 2 && !addOns.length && !dispute && !refunds.length;

/**
 * The entry is awaited, because it is drawn only after the click on the menu.
 */
async function pick({ user }: Pick<OpenScreen, "user">, menu: HTMLElement, entry: string) {
  await user.click(menu);
  await user.click(await screen.findByRole("menuitem", { name: entry }));
}

/** As if all of an event's orders had last been read that long ago. */
const ageList = (eventId: string, ms: number) =>
  queryClient.setQueryData(eventOrdersQuery(eventId).queryKey, (all) => all && { ...all, readAt: Date.now() - ms });

test("orders come two pages at a time; a failed page says so, warns before an export and can be retried", async () => {
  const world = new World();
  const { id } = addLargeEvent(world, 750);
  let release = () => {};
  const opened = await openScreen(`/event/${id}/orders`, {
    world,
    // Both rules must stand before the page opens, since it asks for orders at once. The pattern
    // lets `offset=0` through and stops the later pages, so the list stays at its first 100.
    before({ hold, failNext }) {
      release = hold(/relationships\/orders.*offset=[1-9]/);
      failNext("offset=300");
    },
  });
  await screen.findByText("Loading 100 of 750 orders");
  await opened.user.type(screen.getByRole("searchbox"), "nobody");
  await screen.findByText("Not found yet");
  await opened.user.clear(screen.getByRole("searchbox"));
  // Three requests: offset 0 with 100 orders, then offsets 100 and 300 with 200 each, two being
  // the most that run at once. The two later ones send `include_total=0`, as the total is known
  // from the first. Searching meanwhile adds none.
  expect([opened.sent("relationships/orders").length, opened.sent("include_total=0").length]).toEqual([3, 2]);

  release();
  // Offsets 0 and 100 brought 100 + 200 orders. The failure at 300 ends the reading, but what came
  // is kept.
  await screen.findByText(/Only 300 of 750 orders loaded/);
  await pick(opened, screen.getByRole("button", { name: "Export orders and tickets" }), "Export to CSV");
  await screen.findByText("Only 300 of 750 orders have loaded. The others will be missing.");
  await press("Cancel", await findDialog());

  await press("Try again");
  await screen.findByText("750 orders");
  expect(screen.queryByText(/Only 300 of 750 orders loaded/)).toBeNull();
});

test("a list that is exported has the refund of a minute ago from another tab", async () => {
  const world = new World();
  const opened = await openScreen("/event/101/orders", { world });
  await screen.findByText(/^\d+ orders$/);
  // A reading still under way would set `readAt` to now when it ends and undo the ageing below.
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  // A minute lies between two limits: too old for an export, which accepts 15 seconds, yet too
  // young for the five minutes after which a usual refetch reads to the end.
  ageList("101", 60_000);
  const order = salesOf(world, "101").orders.findLast(isPlain)!;
  refundOrder(world, order);

  // The file is caught as the Blob from which its address is made, so its text can be read without
  // a download.
  const save = vi.spyOn(URL, "createObjectURL");
  await pick(opened, screen.getByRole("button", { name: "Export orders and tickets" }), "Export to CSV");
  await waitFor(() => expect(save).toHaveBeenCalled());
  expect(await (save.mock.lastCall![0] as Blob).text()).toMatch(new RegExp(`^${order.id},.*,Refunded,`, "m"));
});

test("an open list asks for its newest orders each minute, and a minute that passes doesn't break off a reading", async () => {
  // Only intervals are faked, so `Date` keeps real time: a minute that passes here triggers the
  // list's next question but doesn't make the list older. `shouldAdvanceTime` keeps the faked
  // clock moving while the test waits.
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"], shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  const world = new World();
  const event = addLargeEvent(world, 1000);
  const { id } = event;
  const { orders } = salesOf(world, id);
  // The server counts one that the list can't hold.
  orders.unshift(orders[0]!);
  const { sent, hold } = await openScreen(`/event/${id}/orders`, { world });
  const asked = () => sent("relationships/orders").length;
  const passMinute = () => act(() => vi.advanceTimersByTimeAsync(60_000));
  await screen.findByText("1,000 orders");
  // The server counts 1,001, read as 100 from offset 0 and then up to 200 each from 100, 300, 500,
  // 700 and 900: six requests.
  expect(asked()).toBe(6);

  // One request a minute is enough, as totals of the server are compared with each other. First
  // 1,001 - 1,001 = 0 new orders are due, then 1,002 - 1,001 = 1, which the first page holds.
  // Compared with the 1,000 in the list, one would always seem to be lacking.
  await passMinute();
  sellOneMore(world, event);
  await passMinute();
  await screen.findByText("1,001 orders");
  expect(asked()).toBe(8);

  refundOrder(world, orders[500]!);
  // Six minutes is past the five that a list of this length may reach, so the next question goes
  // on to the end and finds a refund far behind the first page.
  ageList(id, 6 * 60_000);
  const release = hold("offset=300");
  await passMinute();
  await passMinute();
  release();
  // Asked of the cache, because the table draws 100 rows at most and this order comes long after
  // them.
  const isRefunded = () =>
    queryClient.getQueryData(eventOrdersQuery(id).queryKey)?.orders.some(({ order }) => order.status === "Refunded");
  await waitFor(() => expect(isRefunded()).toBe(true));
  // Eight before and six for one whole reading. Had the second minute begun it anew, there would
  // be more.
  expect(asked()).toBe(14);
});

test("an order that is placed during the first reading pushes none out of the list", async () => {
  const world = new World();
  const event = addLargeEvent(world, 300);
  let release = () => {};
  // With the second page held, the sale falls between two pages. Everything moves down by one, so
  // offset 100 repeats an order of the first page and the oldest lands at offset 300. The page
  // comes full with 200 rows, which raises the total to 100 + 200 + 1 = 301 and has one more page
  // read.
  await openScreen(`/event/${event.id}/orders`, { world, before: ({ hold }) => (release = hold("offset=100")) });
  await screen.findByText("Loading 100 of 300 orders");
  sellOneMore(world, event);
  release();
  await screen.findByText("300 orders");
  // React Query takes this event as a return to the window and asks again for what is stale, which
  // this list always is with its `staleTime` of 0.
  fireEvent(window, new Event("visibilitychange"));
  await screen.findByText("301 orders");
});

test("a sale shows in the open list after the next question, and a colleague's change within minutes", async () => {
  const { world, user, failNext } = await openScreen("/event/103/orders");
  await screen.findByText(/^Orders show here/);
  // Places the order in the world alone, so the open page isn't told of it.
  const buy = (firstName: string) => {
    const buyer = { firstName, lastName: "Late", email: "late@post.example" };
    return placeOrder(world, world.events.find("103")!, { buyer, tickets: [{ typeId: "231", quantity: 1 }] });
  };
  const order = buy("Robin");
  fireEvent(window, new Event("visibilitychange"));
  await screen.findByText("Robin Late");

  buy("Petra");
  // No event is fired this time: the search itself has the list ask again, though Robin already
  // matches.
  await user.type(screen.getByRole("searchbox"), "late");
  await screen.findByText("Petra Late");

  // Older than the 15 seconds within which a search that finds nobody relies on the last full
  // reading.
  ageList("103", 20_000);
  order.tickets[0]!.holder = { firstName: "Andrea", lastName: "Early", email: "late@post.example" };
  await user.clear(screen.getByRole("searchbox"));
  await user.type(screen.getByRole("searchbox"), "andrea");
  // Checked right after typing: while the list is still being asked, an empty result mustn't be
  // called final.
  expect(screen.queryByText("No orders match")).toBeNull();
  // Found by the ticket's holder, while the row goes on naming the buyer.
  await screen.findByText("Robin Late");
  await user.clear(screen.getByRole("searchbox"));

  cancelOrder(world, order);
  ageList("103", 6 * 60_000);
  fireEvent(window, new Event("visibilitychange"));
  await within(await screen.findByRole("row", { name: /Robin Late/ })).findByText(/^Cancell?ed$/);

  // Over a dead line, nobody is called missing without a word about it.
  buy("Quentin");
  failNext("relationships/orders", { status: 0, times: 4 });
  await user.type(screen.getByRole("searchbox"), "quentin");
  await screen.findByText(/^Couldn't reload the orders/);
});

test("a list learns of a colleague's refund after five minutes, and keeps what an opened order said when it is left", async () => {
  const world = new World();
  const { id } = addLargeEvent(world, 300);
  const { hold } = await openScreen(`/event/${id}/orders`, { world });
  await screen.findByText("300 orders");
  const [first, second, third] = salesOf(world, id).orders as [Order, Order, Order];
  // `exact` matters, since the key of the first page's query begins with this one and would match
  // too.
  const list = { queryKey: eventOrdersQuery(id).queryKey, exact: true };
  const statusOf = (wanted: Order) =>
    queryClient.getQueryData(list.queryKey)?.orders.find(({ order }) => order.id === wanted.id)?.order.status;

  refundOrder(world, first);
  // One millisecond over, because `isOld` asks for more than five minutes. Longer limits start
  // only above 5,000 orders.
  ageList(id, 5 * 60_000 + 1);
  await queryClient.refetchQueries(list);
  expect(statusOf(first)).toBe("Refunded");

  const release = hold("offset=100");
  // Not awaited, as this reading can't end while its second page is held.
  void queryClient.invalidateQueries(list);
  refundOrder(world, second);
  // Reading the single order also writes it into the cached list, in the midst of the list's own
  // reading.
  await queryClient.fetchQuery({ ...orderQuery({ eventId: id, orderId: second.id }), staleTime: 0 });
  // As when its page is left.
  await queryClient.cancelQueries(list);
  // Cancelling puts a query back to what it held before its reading began. The refund survives
  // because `orderQuery` sets it with `manual`.
  expect(statusOf(second)).toBe("Refunded");
  release();
  refundOrder(world, third);
  await queryClient.refetchQueries(list);
  expect(statusOf(third)).toBe("Refunded");
});

test("a search that leaves one order opens it with Enter, and is still there afterwards", async () => {
  const { world, user } = await openScreen("/event/101/orders");
  const { id } = salesOf(world, "101").orders.findLast(isPlain)!;
  await user.type(await screen.findByRole("searchbox"), `#${id}`);
  await screen.findByText("1 order");
  await user.keyboard("{Enter}");
  await press("Close", await screen.findByRole("dialog", { name: `Order #${id}` }));
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  expect(screen.getByRole("searchbox")).toHaveProperty("value", `#${id}`);
  await screen.findByText("1 order");
  // Typed without a click, so focus must have returned to the field with its old text selected;
  // otherwise the value wouldn't be just "nobody".
  await user.keyboard("nobody");
  const field = screen.getByRole("searchbox");
  expect(field).toHaveProperty("value", "nobody");

  // Whoever has bought since is there the second time.
  await screen.findByText("No orders match");
  const buyer = { firstName: "Nobody", lastName: "Quill", email: "nq@post.example" };
  placeOrder(world, world.events.find("101")!, { buyer, tickets: [{ typeId: "202", quantity: 1 }] });
  await user.keyboard("{Enter}");
  await screen.findByText("1 order");

  // A scanner's next code ends with Enter before anything is drawn.
  const next = salesOf(world, "101").orders.find(isPlain)!.id;
  // Inside one `act` React draws only at the end, so Enter is handled while `rows` still belongs
  // to the old search. The order has to be found from the field's new text.
  act(() => {
    fireEvent.change(field, { target: { value: next } });
    fireEvent.keyDown(field, { key: "Enter" });
  });
  await screen.findByRole("dialog", { name: `Order #${next}` });
});

test("filters say when no order has what they name, and that the tickets' file leaves out the tab", async () => {
  // The first filter asks for a ticket type and the second, with `isNot`, excludes one that no
  // order has. That one must be reported although it narrows nothing.
  const filters = ["General Admission", "Gone"].map((value, at) => ({
    type: "ticketType",
    value,
    isNot: at > 0,
    isAnd: true,
  }));
  const address = new URLSearchParams({ status: "refunded", filters: JSON.stringify(filters) });
  const opened = await openScreen(`/event/101/orders?${address}`);
  await screen.findByText("No order has “Gone”. It may have another name by now.");
  const exportTickets = async () =>
    pick(opened, screen.getByRole("button", { name: "Export orders and tickets" }), "Export Filtered Tickets");
  await exportTickets();
  await screen.findByText(/^This file will have every ticket that your filters find/);
  await press("Cancel", await findDialog());
  // Opening the warning and leaving it must not ask for a file; only the confirmed export below
  // does, once.
  expect(opened.sent("tickets/export")).toEqual([]);
  await exportTickets();
  await press("Export", await findDialog());
  await waitFor(() => expect(opened.sent("tickets/export")).toHaveLength(1));
});

test("another event's order isn't shown", async () => {
  await openScreen("/event/101/orders/all/102000001");
  await screen.findByText("This order doesn't exist");
});

test("abandoned carts that fail to load don't look like none, and whoever agreed to news is written to", async () => {
  const { world } = await openScreen("/event/101/orders?status=abandoned-carts", {
    before: ({ failNext }) => failNext("/abandoned-carts", { times: 2 }),
  });
  await screen.findByText(/We couldn’t load abandoned carts/);
  await press("Try again");
  // The count can't begin with 0, so an empty result in place of the failed one wouldn't pass.
  await screen.findByText(/^[1-9]\d* abandoned carts$/);
  await press("Email these people");
  await waitFor(() => expect(location.pathname).toMatch(/^\/event\/101\/messaging\/campaigns\/\d+$/));
  const draft = campaigns(world).all().at(-1);
  expect(draft).toMatchObject({ purpose: "marketing", event_id: "101", audience: { type: "event_abandoned_carts" } });
});

test("confirmations are resent to all once, also when they couldn't be counted or the answer was lost", async () => {
  const { failNext, world } = await openScreen("/event/101/orders");
  failNext("GET /api/event/101/resend-confirmations", { times: 2 });
  await press("Resend confirmations");
  await screen.findByText(/We could not count/);
  // The server does the work but its answer is lost, so the page can't tell whether anything was
  // sent.
  failNext("POST /api/event/101/resend-confirmations", { status: 0, isCarriedOut: true });
  await press("Resend confirmations", await findDialog());
  await screen.findByText(/may have been saved/);
  const resent = messagesOf(world).all().length;
  // Without this, the equal counts at the end would also hold if nothing had ever been sent.
  expect(resent).toBeGreaterThan(0);
  await press("Resend confirmations");
  await press("Resend confirmations", await findDialog());
  await screen.findByText(/are being sent again/);
  expect(messagesOf(world).all()).toHaveLength(resent);
});

test("confirmations whose answer was lost go out again once a colleague has moved the event", async () => {
  const { failNext, world } = await openScreen("/event/101/orders");
  const letters = () => messagesOf(world).all(({ subject }) => subject.startsWith("Your tickets")).length;
  failNext("POST /api/event/101/resend-confirmations", { status: 0, isCarriedOut: true });
  await press("Resend confirmations");
  await press("Resend confirmations", await findDialog());
  await screen.findByText(/may have been saved/);
  const resent = letters();
  // The one difference from the test before: with the event changed, the same request counts as a
  // new one and the letters double instead of staying as they were.
  world.events.change("101", { startDate: "2027-01-09 19:00:00" });
  await press("Resend confirmations");
  await press("Resend confirmations", await findDialog());
  await screen.findByText(/are being sent again/);
  expect(letters()).toBe(2 * resent);
});
