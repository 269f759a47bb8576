/*
 * Runs the brand's performance page against a local API, whose world holds the data and the clock.
 * Each test opens the page as some user, acts through labels and roles as a person would, and then
 * checks the text on screen, the address or the requests sent. Tests that need special data build
 * a World first and hand it to openScreen; the others take what openScreen sets up.
 */
import { screen, waitFor } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { USERS } from "../../../../local-api/seed.ts";
import { salesOf } from "../../../../local-api/sales/ledger.ts";
import { signIn } from "../../../../local-api/test-client.ts";
import { World } from "../../../../local-api/world.ts";

const PAGE = "/brand/10/performance";

// The steps build on each other: the venue chosen first must turn up in the export request, and
// the export started here is the one looked for after the reload.
test("a venue narrows the figures, the table and the export, which refuses a reversed range and outlasts a reload", async () => {
  const { user, world, sent } = await openScreen(PAGE);
  await screen.findByRole("link", { name: "Harvest Supper" });
  await choose("Show sales for", "One venue");
  await screen.findByText("Choose the events above to see their sales.");
  await choose("One venue", /Lantern Hall/);
  await screen.findByText("1,617");
  expect(screen.queryByRole("link", { name: "Harvest Supper" })).toBeNull();

  await press("Export transactions");
  const dialog = await findDialog();
  // The valid date is remembered so that it can be put back after the reversed range has been
  // refused.
  const to = (await screen.findByLabelText<HTMLInputElement>(/^To/, { selector: "input" })).value;
  await fill({ To: "01/01/2020" }, dialog);
  await user.tab();
  await press("Start export", dialog);
  await screen.findByText("The last date must be on or after the first date.");
  await fill({ To: to }, dialog);
  await user.tab();
  await press("Start export", dialog);
  await screen.findByText(/You can leave this page and come back|You can download it until/);
  // Start export was pressed twice, so exactly one request shows that the reversed range never
  // reached the server and that the venue went along with the valid one.
  expect(sent(/POST .*transaction-exports\?venue_id=/)).toHaveLength(1);

  // A reload is imitated by opening the page again on the same world, with the stored entries
  // copied before and put back through the before hook. The clock moves on in between, so that the
  // export is ready to download.
  const kept = Object.keys(localStorage).map((key) => [key, localStorage.getItem(key)!] as const);
  world.clock.advance(5000);
  await openScreen(PAGE, { world, before: () => kept.forEach(([key, value]) => localStorage.setItem(key, value)) });
  await press("See export");
  await screen.findByText(/Events: 8 · /);
  // Replaced so that the download address is only recorded and the test page isn't navigated away.
  const assign = vi.spyOn(location, "assign").mockImplementation(() => {});
  await press("Download");
  await waitFor(() => expect(assign).toHaveBeenCalledWith(expect.stringContaining("/api/exports/download/")));
});

// The export is always made by the owner for brand 10; the cases change who opens the link and
// under which brand. In each of them the export parameter must leave the address while the period
// stays.
test.each([
  ["its own brand", "10", USERS.owner, /You can download it until/],
  ["another brand", "11", USERS.owner, "We can't find this export any more."],
  ["somebody who may not export", "10", USERS.stats, "You don't have access to this brand's exports."],
])("a link to an export opened at %s", async (_, brandId, as, words) => {
  const world = new World();
  const range = { date_from: "2026-01-01", date_to: "2026-01-02" };
  const { data } = await signIn(USERS.owner, world).post("brands/10/relationships/transaction-exports", range);
  world.clock.advance(5000);
  await openScreen(`/brand/${brandId}/performance?period=90d&export=${data.task_id}`, { world, as });
  await screen.findByText(words);
  await waitFor(() => expect(location.search).toBe("?period=90d"));
});

// The event and its orders are both moved to dinars, which have three decimal places, hence
// 258.940. The "≈" marks a converted amount, so it must be missing here.
test("revenue without an exchange rate stands alone, and isn't said to be worth nothing", async () => {
  const world = new World();
  const dinar = { currency: "TND", decimal_places: 3, symbol: "TND" };
  world.events.change("102", { currency: dinar });
  for (const order of salesOf(world, "102").orders) order.currency = "TND";
  await openScreen(PAGE, { world });
  const row = await screen.findByRole("row", { name: /The Velvet Foxes/ });
  expect(row.textContent).toMatch(/TND.258\.940/);
  expect(row.textContent).not.toContain("≈");
});

// The link in the navigation tells the two roles apart as well: it is there for limited stats and
// gone for door staff.
test("limited stats sees counts and no money; door staff are told that it isn't for them", async () => {
  await openScreen(`${PAGE}?compare=101,102`, { as: USERS.limitedStats });
  await screen.findByText("Came back");
  expect(screen.getAllByText("Your role doesn't let you see amounts of money.")).toHaveLength(2);
  expect(document.querySelector("main")!.textContent).not.toMatch(/[£¥]|Export transactions/);
  expect(document.querySelector(`nav a[href="${PAGE}"]`)).not.toBeNull();

  await openScreen(PAGE, { as: USERS.doorStaff });
  await screen.findByText(/You can't see this brand's sales/);
  expect(document.querySelector(`nav a[href="${PAGE}"]`)).toBeNull();
});

// Three backspaces take out the events picked by default. The address then says compare=none,
// which keeps a choice emptied on purpose apart from no choice made.
test("the best sellers are compared until others are chosen, or none", async () => {
  const { user, sent } = await openScreen(PAGE);
  const picker = await screen.findByRole("combobox", { name: "Choose events to compare" });
  // Waiting for the curves request makes sure that the default events are in the picker before
  // they are deleted.
  await waitFor(() => expect(sent(/sales-curves.*101/)).toHaveLength(1));
  await user.click(picker);
  await user.keyboard("{Backspace}{Backspace}{Backspace}");
  await screen.findByText("Choose at least two events.");
  expect(location.search).toBe("?compare=none");
});

test("the assistant is asked about the brand's sales", async () => {
  await openScreen(PAGE);
  await press("Ask Orin");
  // Lets modules imported on demand finish loading before the log is looked for.
  await vi.dynamicImportSettled();
  const log = await screen.findByRole("log");
  // The log's text is polled for up to 10 seconds, and the s flag lets the pattern run across line
  // breaks.
  await expect
    .poll(() => log.textContent, { timeout: 10_000 })
    .toMatch(/the sales of brand Lantern Hall.*Lantern Hall has sold/s);
});

test("a failed read says so instead of showing the figures of the period before", async () => {
  const { failNext } = await openScreen(PAGE);
  // The old figure has to be on screen first; otherwise its absence after the failure would prove
  // nothing.
  await screen.findByText("1,960");
  failNext("sales-summary", { times: 2 });
  await choose("Time period", "Last 30 days");
  await screen.findByText(/We couldn't load your sales/);
  expect(screen.queryByText("1,960")).toBeNull();
  await press("Try again");
  await screen.findByText("Sales by day");
});
