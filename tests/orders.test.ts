import { readFile } from "node:fs/promises";
import { unzipSync } from "fflate";
import jsQR from "jsqr";
import Papa from "papaparse";
import type { Locator, Page } from "playwright-core";
import { extractImages, extractText, getDocumentProxy } from "unpdf";
import { expect, test } from "vitest";
import { savedViews } from "../local-api/orders/orders.ts";
import { salesOf, soldOf } from "../local-api/sales/ledger.ts";
import { cancelOrder, placeOrder, refundOrder, scanTicket } from "../local-api/sales/writes.ts";
import { ticketTypes } from "../local-api/tickets/inventory.ts";
import { useDashboard } from "./dashboard.ts";
import { rowOf } from "./ticketsPage.ts";

const dashboard = useDashboard();
const buyer = { firstName: "Ольга", lastName: "Nguyễn", email: "olga@post.example" };

const press = (inside: Page | Locator, name: string | RegExp) =>
  inside.getByRole("button", { name, exact: true }).last().click();

async function choose(page: Page, select: Locator, name: string | RegExp) {
  await select.click();
  await page.getByRole("option", { name }).click();
}

async function downloaded(page: Page, start: () => Promise<unknown>) {
  const [file] = await Promise.all([page.waitForEvent("download"), start()]);
  return { name: file.suggestedFilename(), bytes: await readFile(await file.path()) };
}

async function exported(page: Page, entry: string) {
  await press(page, "Export orders and tickets");
  const { bytes } = await downloaded(page, () => page.getByRole("menuitem", { name: entry }).click());
  return Papa.parse<Record<string, string>>(bytes.toString(), { header: true, skipEmptyLines: true }).data;
}

// The PDF reader asks for this, and Node 20 doesn't have it.
(ArrayBuffer.prototype as { transferToFixedLength?: unknown }).transferToFixedLength ??= function (
  this: ArrayBuffer,
  length?: number,
) {
  return this.slice(0, length);
};

async function readQrCode(pdf: Uint8Array, pageNumber: number) {
  const [image] = await extractImages(await getDocumentProxy(pdf.slice()), pageNumber);
  const { data, width, height, channels } = image!;
  const rgba = new Uint8ClampedArray(width * height * 4).map((_, at) => data[(at >> 2) * channels]!);
  return jsQR(rgba, width, height)?.data;
}

test("a saved view's orders and tickets are exported, and no others", async () => {
  const { world } = dashboard.server;
  for (const { id } of savedViews(world).all()) savedViews(world).remove(id);
  refundOrder(
    world,
    placeOrder(world, world.events.find("101")!, { buyer, tickets: [{ typeId: "203", quantity: 1 }] }),
  );
  const wanted = salesOf(world, "101").orders.filter(
    ({ status, tickets }) => status !== "Refunded" && tickets.some(({ typeId }) => typeId === "203"),
  );
  const page = await dashboard.openSignedIn("/event/101/orders");

  await press(page, "Show Filter");
  await choose(page, page.getByRole("combobox", { name: "Value" }), "Balcony");
  await press(page, "Set a condition");
  await choose(page, page.getByRole("combobox", { name: "Field" }).nth(1), "Statuses");
  await choose(page, page.getByRole("combobox", { name: "Value" }).nth(1), "Refunded");
  await press(page, "Not");
  await press(page, "Save View");
  await page.getByLabel("View name").fill("Upstairs");
  await press(page.getByRole("dialog"), "Save");
  await page.getByText("View saved").waitFor();

  await page.goto(`${dashboard.server.url}/event/101/orders`);
  await choose(page, page.getByRole("combobox", { name: "Select View" }), "Upstairs");
  await page.getByText(`${wanted.length} orders`, { exact: true }).waitFor();
  const ids = (rows: { id: string }[]) => rows.map(({ id }) => id).sort();
  expect((await exported(page, "Export to CSV")).map((row) => row["Order ID"]).sort()).toEqual(ids(wanted));
  const tickets = await exported(page, "Export Filtered Tickets");
  expect(tickets.map((row) => row["Ticket ID"]).sort()).toEqual(ids(wanted.flatMap((order) => order.tickets)));

  await press(page, "Export orders and tickets");
  await page.getByRole("menuitem", { name: "Export ticket buyers" }).click();
  await press(page.getByRole("dialog"), /^Export/);
  expect((await downloaded(page, () => press(page.getByRole("dialog"), /^Download/))).name).toBe("tickets_101.csv");
  expect(dashboard.problems).toEqual([]);
});

test("250 tickets are three PDFs in one ZIP, and their codes open the door", async () => {
  const { world } = dashboard.server;
  const event = world.events.find("104")!;
  for (const ofEarlierTry of salesOf(world, event.id).orders) cancelOrder(world, ofEarlierTry);
  const { tickets } = placeOrder(world, event, { buyer, tickets: [{ typeId: "241", quantity: 250 }] });
  const page = await dashboard.openSignedIn("/event/104/orders");

  await press(page, "Print tickets");
  await choose(page, page.getByRole("combobox", { name: "Ticket type" }), "Market Entry");
  await press(page, "Prepare tickets");
  await page.getByText("File 3 of 3").waitFor();
  const { name, bytes } = await downloaded(page, () => press(page, "Download all as ZIP"));

  const files = Object.values(unzipSync(bytes));
  const sizes = await Promise.all(files.map(async (file) => (await getDocumentProxy(file.slice())).numPages));
  expect([name, sizes]).toEqual(["all_tickets.zip", [100, 100, 50]]);
  const codes = [await readQrCode(files[0]!, 1), await readQrCode(files[2]!, 50)];
  expect(codes).toEqual([tickets[0]!.id, tickets[249]!.id]);
  expect((await extractText(files[2]!.slice())).text[0]).toContain("Ольга Nguyễn");
  expect(scanTicket(world, event, { code: codes[1]!, staff: "Jonas", zone: "Gate" }).refusal).toBeUndefined();
});

test("orders are dealt with one after another in the panel, and the tickets page follows", async () => {
  const { world } = dashboard.server;
  const place = (status: "Paid" | "Pending") => {
    world.clock.advance(60_000);
    return placeOrder(world, world.events.find("101")!, { buyer, status, tickets: [{ typeId: "202", quantity: 2 }] });
  };
  const [older, newer] = [place("Paid"), place("Pending")];
  const soldStudents = () => soldOf(world, ticketTypes(world).find("204")!);
  const soldBefore = soldStudents();
  const page = await dashboard.openSignedIn("/event/101/tickets");
  const student = rowOf(page, "Student");
  const unsold = await student.innerText();
  await page.evaluate((path) => {
    history.pushState(null, "", path);
    dispatchEvent(new PopStateEvent("popstate"));
  }, `/event/101/orders/all/${newer.id}`);
  const top = page.locator("[role=dialog]:not([inert])");
  const panelOf = ({ id }: { id: string }) =>
    page.locator("[role=dialog]:not([inert])", {
      has: page.getByRole("heading", { name: `Order #${id}`, exact: true }),
    });
  const panel = panelOf(newer);

  await press(panel, "Approve");
  await press(top, "Approve");
  await press(panel, "Add Note");
  await top.getByRole("textbox").fill("Rang about access");
  await page.keyboard.press("ArrowRight");
  await press(top, "Save");
  await panel.getByText("Rang about access").waitFor();

  await press(panel, "Change Ticket Type");
  await choose(page, top.getByRole("combobox"), "Student");
  await press(top, "Save");
  await press(panel, /More actions: Ticket/);
  await page.getByRole("menuitem", { name: "Issue Add-on" }).click();
  await top
    .getByRole("button", { name: /^One more/ })
    .first()
    .click();
  await press(top, "Issue Add-on");
  await panel.getByText(/^1 × /).waitFor();

  await press(panel, "Refund");
  await panel.waitFor({ state: "detached" });
  await top
    .getByText(/^Student/)
    .first()
    .click();
  await press(top, "Refund £24.00");
  await panel.getByText(/^Refunded on/).waitFor();
  expect((await downloaded(page, () => press(panel, "Download for Ticket Printer"))).name).toBe(
    `order_${newer.id}.pdf`,
  );

  await page.keyboard.press("ArrowRight");
  await press(panelOf(older).locator("footer"), "More actions");
  await page.getByRole("menuitem", { name: "Cancel order" }).click();
  await press(top, "Cancel order");
  await press(top, "OK");
  await press(panelOf(older), "Previous order");
  await press(panel, "Customer details");
  await top.getByText("Total orders").waitFor();
  await page.keyboard.press("Escape");
  await press(panel, "Close");

  expect([newer.status, older.status, soldStudents()]).toEqual(["Paid", "Cancelled", soldBefore + 1]);
  await page.goBack();
  await expect.poll(() => student.innerText()).not.toBe(unsold);
  expect(dashboard.problems).toEqual([]);
});

test("on a phone a swipe leads to the next order, and scrolling doesn't", async () => {
  const [newest, next] = salesOf(dashboard.server.world, "102")
    .orders.toReversed()
    .toSorted((a, b) => b.placedAt - a.placedAt);
  const page = await dashboard.openSignedIn(`/event/102/orders/all/${newest!.id}`, { width: 380 });
  await page.getByRole("button", { name: "Next", exact: true }).waitFor();
  const swipe = (across: number, down: number) =>
    page.getByText("Order Information").evaluate(
      (target, [across, down]) => {
        for (const [type, clientX, clientY] of [
          ["touchstart", 300, 400],
          ["touchend", 300 + across!, 400 + down!],
        ] as const) {
          const touches = [new Touch({ identifier: 1, target, clientX, clientY })];
          target.dispatchEvent(new TouchEvent(type, { bubbles: true, touches, changedTouches: touches }));
        }
      },
      [across, down],
    );
  await swipe(-80, -200);
  await swipe(-150, 20);
  await expect.poll(() => page.url()).toContain(next!.id);
});

test("an order opens over its list, which stays where it is, and Back leads past it", async () => {
  const page = await dashboard.openSignedIn("/event/101/orders", { width: 380 });
  const rows = page.locator("main li > [tabindex='0']");
  const place = () => page.evaluate(() => Math.round(scrollY));
  const order = page.getByRole("dialog", { name: /^Order #/ });
  await rows.nth(10).scrollIntoViewIfNeeded();
  await rows.nth(6).waitFor();
  const before = await place();
  expect(before).toBeGreaterThan(100);
  for (const close of [
    () => press(order, "Close"),
    () => page.keyboard.press("Escape"),
    () => page.goBack(),
    () => press(order, "Close"),
  ]) {
    await rows.nth(9).click({ position: { x: 60, y: 10 } });
    await order.waitFor();
    await close();
    await order.waitFor({ state: "detached" });
    expect(await place()).toBe(before);
  }
  await rows.nth(9).click({ position: { x: 60, y: 10 } });
  await order.getByText("Winter Lights: Opening Night").click();
  await page.waitForURL("**/performance");
  await expect.poll(place).toBe(0);
  await page.goBack();
  await press(order, "Close");
  await order.waitFor({ state: "detached" });
  await expect.poll(place).toBe(before);
});
