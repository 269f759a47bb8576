/*
 * Drives the customers page of a brand as a user would, against a World from the local API that
 * plays the server. Most tests fill a world with orders of one known buyer, open that buyer's
 * panel and compare what it shows with what was ordered. Some change the world while the panel is
 * open, to play a colleague or a later correction, and then check either the screen or the world
 * itself. The world must hold the buyer before the panel is opened.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { MINUTE } from "../../../local-api/clock.ts";
import { brandCustomersOf } from "../../../local-api/orders/customers.ts";
import { cancelOrder, placeOrder } from "../../../local-api/sales/writes.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { ticketTypes } from "../../../local-api/tickets/inventory.ts";
import { World } from "../../../local-api/world.ts";

/**
 * The phone is in its international form, while the search test types the national one, so that
 * case also covers matching between the two.
 */
const ROBIN = { firstName: "Robin", lastName: "Quill", email: "rq@post.example", phone: "+447911123456" };

/** Robin has six orders of £24 and one of €10. */
function worldWithRobin() {
  const world = new World();
  const buy = (currency: string, price: number) =>
    placeOrder(world, world.events.find("101")!, {
      buyer: ROBIN,
      currency,
      tickets: [{ typeId: "202", quantity: 1, price }],
    });
  // Prices are in hundredths: 2400 is £24 and 1000 is €10. The euro order is placed first, so
  // orders.at(-1) is one in pounds.
  const orders = [buy("EUR", 1000), ...Array.from({ length: 6 }, () => buy("GBP", 2400))];
  return { world, orders };
}

async function openRobin(world: World) {
  const opened = await openScreen("/brand/10/customers?search=quill", { world });
  await opened.user.click(await screen.findByText("Robin Quill"));
  // This label belongs to the figures card, which is drawn from the details, so waiting for it
  // means that the customer has been read.
  await screen.findByText("Revenue from orders");
  return { ...opened, panel: await findDialog() };
}

/**
 * The value is the element right after its label. A label that is missing or occurs twice makes
 * getByText throw.
 */
const figure = (label: string) => screen.getByText(label).nextElementSibling?.textContent;

// The cases are a name that runs from first into last, the start of an address, and a phone number
// with a space and without the country code.
test.each(["robin qu", "rq@post", "07911 123456"])("a search for %j finds the one customer", async (typed) => {
  const { user } = await openScreen("/brand/10/customers", worldWithRobin());
  await user.click(await screen.findByRole("searchbox"));
  // Pasting enters the whole text as one change instead of one for each key.
  await user.paste(typed);
  await screen.findByText("1 customer");
  screen.getByText("Robin Quill");
});

test("the server sorts by the column, and subscribers are listed apart", async () => {
  const { user } = await openScreen("/brand/10/customers?sort=tickets&direction=asc");
  await screen.findByText(/^[\d,]+ customers$/);
  // Cell 3 is the tickets column, after customer, revenue impact and visits; a new column before
  // it moves this index.
  const ticketsOf = (row: HTMLElement) => within(row).getAllByRole("cell")[3]?.textContent;
  // The header row is cut off and the set folds equal cells together, so a single row with another
  // count fails the test.
  expect(new Set(screen.getAllByRole("row").slice(1).map(ticketsOf))).toEqual(new Set(["0 tickets"]));
  await user.click(screen.getByText("Subscribers"));
  await screen.findByText(/^\d+ subscribers$/);
  expect(screen.getAllByText("Subscriber · no tickets yet")).toHaveLength(25);
});

test("a customer's figures follow the currency, and a failed page of orders can be asked for again", async () => {
  const { panel, failNext } = await openRobin(worldWithRobin().world);
  // A function, because the list has to be looked up again after more orders have loaded.
  const orders = () => within(within(panel).getByRole("list", { name: "Orders" })).getAllByRole("listitem");
  // Six orders of £24 make £144.00, with the €10 order left out. The total of 7 is the server's
  // count, while only the first page of 5 is listed.
  expect([figure("Revenue from orders"), figure("Total orders"), orders().length]).toEqual(["£144.00", "7", 5]);
  expect(within(panel).getByText("Not subscribed")).toBeTruthy();
  await choose(/currency/i, /EUR/, panel);
  expect(figure("Revenue from orders")).toBe("€10.00");

  // The failure is set for the second page only, which starts at offset 5. The button must survive
  // it for the second press to work; that one brings the last 2 orders, and with all 7 listed the
  // button goes.
  failNext("ordersOffset=5", { status: 422, message: "Not now" });
  await press("Load more orders");
  await screen.findByText(/Not now/);
  await press("Load more orders");
  await waitFor(() => expect(orders()).toHaveLength(7));
  expect(screen.queryByText("Load more orders")).toBeNull();
});

test("an order's menu resends to where its tickets are now, blocks its resale and never cancels it", async () => {
  const { world, orders } = worldWithRobin();
  const { user } = await openRobin(world);
  const order = orders.at(-1)!;
  // Only the ticket's holder gets the new address and the buyer keeps the old one, so finding it
  // in the form shows that the form follows the holder. The button pressed next is on the first
  // page, so this order must be among the 5 listed first.
  order.tickets[0]!.holder = { ...ROBIN, email: "corrected@post.example" };
  await press(`More actions: #${order.id}`);
  await user.click(await screen.findByRole("menuitem", { name: "Resend tickets" }));
  await screen.findByDisplayValue("corrected@post.example");
  // This closes the resend form and has nothing to do with cancelling the order.
  await press("Cancel", await findDialog());
  await press(`More actions: #${order.id}`);
  // That the entry is absent says something only while the menu is open, which the click on the
  // next entry confirms.
  expect(screen.queryByRole("menuitem", { name: /cancel/i })).toBeNull();
  await user.click(await screen.findByRole("menuitem", { name: "Block resale" }));
  await waitFor(() => expect(order.isResaleDisabled).toBe(true));
  await press(`More actions: #${order.id}`);
  await screen.findByRole("menuitem", { name: "Allow resale" });
});

test("a customer's order says when they are expected, not when the first of the time slots begins", async () => {
  const world = new World();
  const slots = ["311", "312", "313"].map((id) => ticketTypes(world).find(id)!);
  // Slot 311 begins on 1 January, 312 on the 2nd and 313 on the 3rd, all at 15:00.
  for (const [at, slot] of slots.entries()) slot.checkInStart = `2090-01-0${at + 1} 15:00:00`;
  // Two tickets share slot 312, so its date must appear once. None is for 311, so a text made from
  // the event's earliest slot would show the wrong day.
  const tickets = ["312", "312", "313"].map((typeId) => ({ typeId, quantity: 1 }));
  const event = world.events.find("104")!;
  placeOrder(world, event, { buyer: ROBIN, tickets });
  // The cancelled order holds only slot 311 and must still show that day, 1 January.
  cancelOrder(world, placeOrder(world, event, { buyer: ROBIN, tickets: [{ typeId: "311", quantity: 1 }] }));
  const { panel } = await openRobin(world);
  await within(panel).findByText("2 Jan 2090, 15:00, 3 Jan 2090, 15:00");
  await within(panel).findByText("1 Jan 2090, 15:00");
});

test("the arrow keys step to the next customer, and an order opens over its customer", async () => {
  const { user } = await openScreen("/brand/10/customers?sort=revenue&direction=desc");
  await screen.findByText(/^[\d,]+ customers$/);
  // Addresses are unique enough to tell rows apart; the filter keeps those in table cells, in the
  // order of the rows.
  const [first, second] = screen.getAllByText(/@.*\.example$/).filter((cell) => cell.closest("td"));
  await user.click(first!);
  await screen.findByText("Revenue from orders");
  // One step from the first customer must land on the second, whose address is then looked for
  // inside the panel.
  await user.keyboard("{ArrowRight}");
  const panel = await findDialog();
  await within(panel).findByText(second!.textContent);
  await user.click(within(panel).getAllByRole("button", { name: /, #\d+ · / })[0]!);
  await screen.findByRole("dialog", { name: /^Order #/ });
});

test("a colleague's note that came since the panel was read isn't overwritten", async () => {
  const { world, orders } = worldWithRobin();
  await openRobin(world);
  // A second client on the same world. Its note is saved after the panel was read, so the panel
  // still believes there is none.
  const colleague = signIn(undefined, world);
  const path = `crm/customers/${orders[0]!.customerId}`;
  await colleague.put(`${path}/note`, { brandId: "10", note: "Needs a ramp" });

  await press("Add note");
  await fill({ Note: "Comes by train" }, await findDialog());
  // The draft and the server's note both differ from the empty one the form began with, so this
  // save has to stop and offer the other version. The save after loading it goes through.
  await press("Save", await findDialog());
  await press("Load their version");
  await fill({ Note: "Needs a ramp, comes by train" }, await findDialog());
  await press("Save", await findDialog());
  await screen.findByText("Needs a ramp, comes by train", { selector: "p" });
  // Read back through the colleague's client, so the check is on what the server holds and not on
  // what the screen shows.
  const [{ note }] = (await colleague.get(`${path}?brandId=10`)).data.attributes;
  expect(note).toBe("Needs a ramp, comes by train");
});

test("a social link is added and changed; only a web address can be followed", async () => {
  const { user } = await openRobin(worldWithRobin().world);
  await press("Add Social Media");
  await fill({ "Social Media Name": "Photos", URL: "javascript:alert(1)" }, await findDialog());
  await press("Add Link");
  // The address is kept and shown as plain text, but with no link around it.
  expect((await screen.findByText("javascript:alert(1)", { selector: "span" })).closest("a")).toBeNull();

  await press("More actions: Photos");
  await user.click(await screen.findByRole("menuitem", { name: "Edit" }));
  await fill({ URL: "photos.example/rq" }, await findDialog());
  await press("Save Link");
  const link = await screen.findByRole("link", { name: "photos.example/rq" });
  expect(link.getAttribute("href")).toBe("https://photos.example/rq");
  expect(screen.queryByText("javascript:alert(1)")).toBeNull();
});

test("the export holds every customer of the brand", async () => {
  // Stubbed so that the download doesn't navigate; the address it was called with is fetched
  // below.
  const assign = vi.spyOn(location, "assign").mockImplementation(() => {});
  const { world } = await openScreen("/brand/10/customers", worldWithRobin());
  await press("Export customers");
  await screen.findByText("You can leave this page. We carry on, and your file waits here.");
  // The export is finished by the world's clock, so the test moves that on instead of waiting.
  world.clock.advance(MINUTE);
  await press("Download");
  await waitFor(() => expect(assign).toHaveBeenCalled());
  const lines = (await (await fetch(assign.mock.calls[0]![0])).text()).split("\r\n");
  // One header line and one line for each customer. A line break at the end would add an empty
  // entry and fail this.
  expect(lines).toHaveLength(1 + brandCustomersOf(world, "10").size);
  // 10 and 144 are the buyer's totals in euros and in pounds, both on the one line.
  expect(lines.find((line) => line.includes(ROBIN.email))).toMatch(/^Robin,Quill,.*,10,0,10,144,0,144/);
});
