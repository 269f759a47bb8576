/*
 * Drives the performance page and the public tracking page through the rendered screen, with the
 * answers coming from a local API whose data sits in a World. Tests open a path as some user, act
 * through roles and labels, and read the tables, the summary or the clipboard. Some change the
 * world or queue a failure and then check what the page makes of it. The exact figures depend on
 * the seeded data, so a change to the seed can break them without any change to the page.
 */
import { act, screen, waitFor, within } from "@testing-library/react";
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { findDialog, openScreen, press } from "@/test/screen";
import { salesTrackingLinks } from "../../../local-api/analytics/performance/sales-tracking.ts";
import { salesOf } from "../../../local-api/sales/ledger.ts";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { USERS } from "../../../local-api/seed.ts";
import { World } from "../../../local-api/world.ts";
import { buy } from "../../../tests/buy.ts";

// Without an observer a card counts as in view.
beforeEach(() => void vi.stubGlobal("IntersectionObserver", undefined));

/**
 * Waits for exactly one table with this accessible name; two of the same name would make it fail.
 */
const findTable = (name: string) => screen.findByRole("table", { name });
const headingsOf = (table: HTMLElement) =>
  within(table)
    .getAllByRole("columnheader")
    .map((cell) => cell.textContent);
/**
 * Looking only inside the summary keeps a bare number such as "357" from matching a table cell. A
 * string has to equal an element's whole text.
 */
const findInSummary = async (text: string | RegExp) =>
  within(await screen.findByRole("region", { name: "Summary" })).findByText(text);

/**
 * Turns the copied text into rows of cells, with the headings as row 0: "a⇥b" and "1⇥2" on two
 * lines become two arrays of two. Trimming the end keeps a final line break from adding an empty
 * row.
 */
async function copied(): Promise<string[][]> {
  await press("Copy table");
  return (await navigator.clipboard.readText())
    .trimEnd()
    .split("\n")
    .map((line) => line.split("\t"));
}

test("on a page that stays open past midnight, today's sales become yesterday's", async () => {
  // The faked clock still runs along with real time; otherwise the waits of the find queries would
  // never get any further.
  vi.useFakeTimers({ shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  const world = new World();
  buy(world, "101", { tickets: [{ typeId: "202", quantity: 2 }] });
  await openScreen("/event/101/performance", { world });
  // Read from the page rather than written out, so the test holds whatever else was sold today.
  const today = (await screen.findByText(/^Today: /)).textContent!.match(/Today: (\d+)/)![1];
  // Moves the date by 13 hours but fires no timers; the next line does that, with act so that
  // React applies the updates.
  vi.setSystemTime(Date.now() + 13 * 3_600_000);
  await act(() => vi.advanceTimersByTimeAsync(61_000));
  // The space after the number stops 12 from matching 120.
  await screen.findByText(new RegExp(`^Today: 0 · Yesterday: ${today} `));
});

test("every tab of a busy event has rows", async () => {
  const { user } = await openScreen("/event/101/performance");
  await findInSummary("357");
  // 357 sold of 601 is 59.4%, shown as 59%.
  await findInSummary("59% of 601");
  const tabs = screen.getAllByRole("tab").filter(({ textContent }) => textContent !== "Passwords");
  // Of the 16 known paths, "my-commission" is hidden from anyone but promoters and "Passwords" is
  // filtered out above, which leaves 14. A new tab changes this count.
  expect(tabs).toHaveLength(14);
  for (const tab of tabs) {
    await user.click(tab);
    await within(await screen.findByRole("tabpanel", { name: tab.textContent })).findByRole("table");
  }
  // This event has no password sales, so it serves for the empty text, and another event shows the
  // rows.
  await user.click(screen.getByRole("tab", { name: "Passwords" }));
  await screen.findByText("No sales by password yet");
  await openScreen("/event/102/performance/sales-by-password");
  await screen.findAllByText("soundcheck");
});

test("a currency narrows the sales to its orders; the charges keep the event's own", async () => {
  const { user } = await openScreen("/event/108/performance");
  await findInSummary("4,434");
  await press("EUR");
  await findInSummary("of 4,434 in all currencies");
  await findInSummary("454");
  expect((await findTable("Sales by day")).textContent).not.toContain("£");
  await user.click(screen.getByRole("tab", { name: "Charges" }));
  // The charges are still in pounds although EUR is pressed.
  expect((await findTable("Additional charges")).textContent).toMatch(/Donation.*£2\.00/);
});

test("running totals follow the sort, and the copy holds every page in plain yen", async () => {
  await openScreen("/event/110/performance/sales-by-ticket-type");
  await press("Sales by day");
  const table = await findTable("Sales by day");
  expect(table.textContent).not.toMatch(/¥[\d,]+\.\d/);
  // Pressing the heading turns the order round, so the latest day comes first.
  await press("Order date", table);
  const [, ...days] = await copied();
  expect(days.length).toBeGreaterThan(10);
  // Compares strings, which works only while the copied dates start with the year.
  expect(days[0]![0]! > days[1]![0]!).toBe(true);
  // With the latest day on top, the running total starts at that day's own count and reaches the
  // full 181 in the last row.
  expect([days[0]![2], days.at(-1)![2]]).toEqual([days[0]![1], "181"]);
  expect(days.at(-1)![4]).toMatch(/^\d{6}$/);
});

test("a promoter has two tabs, without stock and gross; limited stats sees no money", async () => {
  await openScreen("/event/101/performance/sales-by-promoter", { as: USERS.promoter });
  await findTable("Sales by day");
  expect(screen.getAllByRole("tab").map(({ textContent }) => textContent)).toEqual(["Ticket sales", "Ticket types"]);
  expect((await copied())[0]).toEqual(["Order date", "Tickets sold", "Running total (tickets)", "Revenue"]);
  await openScreen("/event/101/performance/sales-by-ticket-type", { as: USERS.promoter });
  expect(headingsOf(await findTable("Sales by ticket type")).join()).not.toMatch(/Stock|Gross/);

  await openScreen("/event/101/performance/sales-by-ticket-type", { as: USERS.limitedStats });
  await findInSummary("357");
  // Waiting for the stock column first matters: a page that is still loading has no pound sign
  // either, and the next check would pass on it.
  await screen.findByRole("columnheader", { name: "Stock" });
  expect(screen.getByRole("main").textContent).not.toContain("£");
});

test("a failed read is told, with a retry, and never as no sales", async () => {
  await openScreen("/event/101/performance/sales-by-promo-code", {
    // Both failures have to be used up before the retry is pressed, as the read after it must
    // succeed.
    before: ({ failNext }) => failNext("section=promo_code_sales", { times: 2 }),
  });
  await press(/Try again|Retry/, await screen.findByRole("tabpanel"));
  expect((await findTable("Sales by promo code")).textContent).toContain("WINTER10");
});

test("the last row adds up what the search has found", async () => {
  const { user } = await openScreen("/event/101/performance/sales-by-promo-code");
  const table = await findTable("Sales by promo code");
  // The text of the cells is joined without gaps, so neighbouring figures run together after the
  // label.
  expect(table.textContent).toContain("Total2243");
  await user.type(within(screen.getByRole("tabpanel")).getByRole("searchbox"), "member");
  // Reads the same element again and again, so it relies on the table staying mounted during the
  // search.
  await waitFor(() => expect(table.textContent).toContain("Total814"));
});

test("an opened promoter stays open when another one's first sale comes in", async () => {
  const { world } = await openScreen("/event/101/performance/sales-by-promoter");
  const table = await findTable("Sales by promoter");
  await press("Expand", within(table).getByRole("row", { name: /^Noor Okonkwo/ }));
  await within(table).findByRole("table", { name: "Noor Okonkwo" });
  // Gives an order without a promoter to one who had no sales yet, which adds a row on the next
  // read.
  salesOf(world, "101").orders.find(({ promoterId }) => !promoterId)!.promoterId = "1";
  await press("Refresh");
  // Five closed rows besides the opened one prove that the new data has arrived; only then does
  // the last line mean anything.
  await waitFor(() => expect(within(table).getAllByRole("button", { name: "Expand" })).toHaveLength(5));
  within(table).getByRole("table", { name: "Noor Okonkwo" });
});

test("resending the promoters' links says when it fails, and else mails the team's, also before their first sale", async () => {
  const { world, failNext } = await openScreen("/event/101/performance/sales-by-promoter");
  failNext("resend-links", { status: 422, message: "Mail is paused" });
  await press("Resend all links");
  // The dialog's confirm button has the same label as the button that opened it, hence the search
  // inside the dialog.
  await press("Resend all links", await findDialog());
  await screen.findAllByText("Mail is paused");
  await press("Resend all links");
  await press("Resend all links", await findDialog());
  await screen.findAllByText(/^Links sent to \d+ promoters$/);
  expect(lastMessageTo(world, "pia@lanternhall.example")?.text).toContain("ref=83");
  expect(lastMessageTo(world, USERS.promoter.email)?.text).toContain("ref=3");
});

test("the RSVP list is exported", async () => {
  const { world } = await openScreen("/event/101/performance/rsvp");
  await press("Export RSVPs");
  await screen.findByText("We are preparing your file.");
  // The export finishes on the world's clock, so it is moved only after the first message has
  // shown.
  world.clock.advance(2000);
  await screen.findByText("Your file is ready.");
});

test("a tracking link shows its own types to a visitor, and no figures once it is deleted", async () => {
  // Only intervals are faked, so that polling can be stepped while other timers run for real.
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"], shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  const { world, sent } = await openScreen("/sales-tracking/winter-lights-agent", { as: "visitor" });
  const table = await findTable("Sales by ticket type");
  expect(table.textContent).toMatch(/Balcony.*Total353/);
  expect((await findTable("Sales by add-on")).textContent).toContain("Winter Lights T-shirt: Medium");

  salesTrackingLinks(world).remove("701");
  vi.advanceTimersByTime(10_000);
  await screen.findByText("This link no longer works");
  await waitFor(() => expect(screen.queryByRole("table")).toBeNull());
  await vi.advanceTimersByTimeAsync(30_000);
  // One read when the page opened and one that found the link gone; the further 30 seconds add
  // none, so polling has stopped.
  expect(sent("get-sales-tracking-breakdown")).toHaveLength(2);
});
