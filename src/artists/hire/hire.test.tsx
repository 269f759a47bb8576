/*
 * Tests the hire lists from helper functions up to whole screens. The first tests call pure
 * functions with small objects. The others open a screen on a local API, act as a user would, and
 * then check the page, the records in its world, or both. Where a test needs special data, it
 * changes the world's records directly or signs in a colleague to the same world. Many steps wait
 * for a text first, because the next one relies on what that text shows to be finished.
 */
import { screen, waitFor, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { queryClient } from "@/kernel/cache/query-client";
import { choose, chooseFile, fill, findDialog, openScreen, press } from "@/test/screen";
import { purchaseOrders } from "../../../local-api/artists/deals.ts";
import { hireCounts, hireLines, hireNeeds, hireSuppliers } from "../../../local-api/artists/hire/records.ts";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";
import { quantityToCount } from "./GoodsCountModal";
import { groupHireLines, hasTooFew, HireLine, isPromised, shoppingDaysOf } from "./hire";
import { addressesIn } from "./SendToSupplierModal";

const HIRE = "/event/101/management/hire-and-shopping";
const PA = "PA for two days";

// The data holds both a category that is really called "none" and a line without any, which must
// not be mixed up.
test("lines are grouped by title, and those without one come last, whatever a category is called", () => {
  const supplier = (name: string) => ({ id: name || "9", name });
  const lines = [
    { category: "", supplier: supplier(" ") },
    { category: "none", supplier: supplier("Zeta") },
    { category: "Ämter", supplier: null },
    { category: "none", supplier: supplier("alpha") },
  ];
  const categories = groupHireLines(lines, "category");
  expect(categories.map(({ title, lines: own }) => [title, own.length])).toEqual([
    ["Ämter", 1],
    ["none", 2],
    [null, 1],
  ]);
  // Keys have to differ even here: the real "none" becomes "category=none", while the untitled
  // group becomes "category:none".
  expect(new Set(categories.map(({ key }) => key)).size).toBe(3);
  // A supplier's name of only spaces counts as no title, so that line joins the one whose supplier
  // is null in the last group.
  expect(groupHireLines(lines, "supplier").map(({ title }) => title)).toEqual(["alpha", "Zeta", null]);
});

// With all 10 arrived the suggestion is null, not 0. For returns, stillOut is used when it is
// known, as with 3; when it is null, the 4 that arrived are suggested.
test.each([
  ["arrived", { expected: 10, arrived: null, stillOut: 0 }, 10],
  ["arrived", { expected: 10, arrived: 10, stillOut: 10 }, null],
  ["returned", { expected: 10, arrived: 4, stillOut: null }, 4],
  ["returned", { expected: 10, arrived: 4, stillOut: 3 }, 3],
] as const)("counting what has %s begins with what is left of %o", (direction, line, quantity) => {
  expect(quantityToCount({ direction, line: { id: "1", name: "", ...line } })).toBe(quantity);
});

test("of an item without figures from the server, nothing is short or promised", () => {
  // Without a figure, expected falls back to the quantity, and 4 isn't fewer than 4. The missing
  // toOrder must not turn into 0, because a needed item with 0 left to order counts as promised.
  const line = parse(HireLine, { id: 1, quantity: 4, status: "needed" });
  expect([hasTooFew(line), isPromised(line)]).toEqual([false, false]);
});

test("a line of addresses may be parted in any way, and names what is none", () => {
  expect(addressesIn("a@b.example; c@d.example,\n broken@")).toEqual({
    addresses: ["a@b.example", "c@d.example"],
    others: ["broken@"],
  });
});

test("the shopping list adds up each day, place by place", () => {
  // The cast lets a need carry just the four fields that shoppingDaysOf reads.
  const need = (quantity: number, days: string[], dressingRoom: string | null, stageId: string | null) =>
    ({ quantity, days, dressingRoom, stageId }) as never;
  const needs = [
    need(4, ["mon", "tue"], "Green room", "1"),
    need(2, ["mon"], "Green room", "2"),
    need(1, ["mon"], null, null),
  ];
  // Monday comes to 4 + 2 + 1 = 7. A dressing room is one place whatever the stage, so the first
  // two needs merge into 6 and keep the stage of the first, "1". Only the first need includes
  // Tuesday, which leaves 4.
  expect(shoppingDaysOf([{ id: "1", name: "Towel", needs }])).toEqual([
    {
      day: "mon",
      lines: [
        {
          lineId: "1",
          name: "Towel",
          quantity: 7,
          places: [
            { dressingRoom: "Green room", stageId: "1", quantity: 6 },
            { dressingRoom: null, stageId: null, quantity: 1 },
          ],
        },
      ],
    },
    { day: "tue", lines: [expect.objectContaining({ quantity: 4 })] },
  ]);
});

test("a supplier's name that is typed and emptied again adds nobody", async () => {
  const { world, user } = await openScreen(`${HIRE}?view=backline`);
  const before = hireSuppliers(world).all().length;
  await press("Add an item");
  const form = await findDialog();
  await fill({ Item: "Cable" }, form);
  // Two backspaces empty the field again, and Tab leaves it without a choice.
  await user.type(within(form).getByRole("combobox", { name: "Supplier" }), "Qu{Backspace}{Backspace}{Tab}");
  await press("Add item", form);
  // Waiting for the item shows that the save has gone through; counted earlier, the suppliers
  // would be unchanged in any case.
  await screen.findByText("Cable");
  expect(hireSuppliers(world).all()).toHaveLength(before);
});

test("an item is added with a new supplier, and needed by an act where it plays", async () => {
  const { world, user } = await openScreen(`${HIRE}?view=backline`);
  await press("Add an item");
  const form = await findDialog();
  await fill({ Item: "Grand piano" }, form);
  // Enter on a name that isn't a supplier yet is enough; the supplier is created along with the
  // item.
  await user.type(within(form).getByRole("combobox", { name: "Supplier" }), "Quay Keys{Enter}");
  await press("Add item", form);
  await user.click(await screen.findByText("Grand piano"));
  const [line] = hireLines(world).all(({ name }) => name === "Grand piano");
  expect(hireSuppliers(world).find(line!.supplier_id!)?.name).toBe("Quay Keys");

  const drawer = await findDialog();
  await press("Add who needs it", drawer);
  await choose("Act", "Juniper Vale", drawer);
  await press("Save", drawer);
  await within(drawer).findByText("1 for Juniper Vale");
  // Adding the item has already made one need without an act, so the act's need is the second, and
  // together they make the 2 to hire.
  expect(hireNeeds(world).all(({ line_id }) => line_id === Number(line!.id))).toMatchObject([
    { talent_booking_id: null },
    { talent_booking_id: 2, stage_id: 1, days: [expect.any(String)], shared: true },
  ]);
  within(drawer).getByText("2 to hire");
});

test("kit can be hired for a new date that buyers don't know yet", async () => {
  const { world, post } = signIn();
  const dates = { postponedStart: "2027-03-12 19:00:00", postponedUntil: "2027-06-01 00:00:00" };
  // The event is postponed before the screen opens, and the same world is passed on, so the form
  // offers days from the new dates.
  await post("events/102/postpone", { flagPostponed: true, flagPostponedDateHidden: true, ...dates });
  await openScreen("/event/102/management/hire-and-shopping", { world });
  await press("Add an item");
  const form = await findDialog();
  await choose("Days", "Fri 12 Mar", form);
  expect(within(form).queryByText("Choose the days")).toBeNull();
});

test("a changed rider asks, and what was planned can stay", async () => {
  const { world, user } = await openScreen(`${HIRE}?view=backline&show=toReview`);
  await user.click(await screen.findByText("Monitor wedge"));
  const drawer = await findDialog();
  await within(drawer).findByText("The rider now asks for 5.");
  await press("Keep as it was", drawer);
  await waitFor(() => expect(within(drawer).queryByText(/rider now asks/)).toBeNull());
  // The record found here is looked at again after the second decision, so it must be the one that
  // the local API changes in place.
  const need = hireNeeds(world).all(
    ({ talent_booking_id, rider }) => talent_booking_id === 2 && rider?.item === "Monitor wedge",
  );
  // Keeping the plan leaves 3 as the quantity, while the rider's 5 stays on record beside it.
  expect(need).toMatchObject([{ quantity: 3, rider: { quantity: 5 } }]);

  await press(/More actions: Juniper Vale/, drawer);
  await user.click(await screen.findByText("Change the rider text"));
  // The drawer is still open, so the test waits for the rider's own field before it asks for the
  // dialog.
  await screen.findByLabelText("Backline");
  const rider = await findDialog();
  await fill({ Backline: "6 × Monitor wedge" }, rider);
  await press("Save rider", rider);
  await screen.findByText("Rider saved. The lists are up to date.");
  // Saving the rider doesn't change the plan by itself; the need goes to 6 only after this choice.
  await press("Use the new rider", drawer);
  await waitFor(() => expect(need[0]!.quantity).toBe(6));
});

test("an item and a need that a colleague has changed meanwhile keep both changes", async () => {
  const { world, user } = await openScreen(`${HIRE}?line=2`);
  const colleague = signIn(USERS.admin, world);
  const path = "event/101/hire-lists";
  const drawer = await findDialog();

  await press(/More actions: the event/, drawer);
  await user.click(await screen.findByRole("menuitem", { name: "Change" }));
  await fill({ "How many": "3" }, drawer);
  const [need] = hireNeeds(world).all(({ line_id }) => line_id === 2);
  // The colleague saves while the user's form is open, so the form's version is out of date and
  // its save leads to a question.
  await colleague.patch(`${path}/needs/${need!.id}`, { stage_id: 1, expected_version: 1 });
  await queryClient.invalidateQueries();
  await press("Save", drawer);
  await press("Keep my changes", drawer);
  // The 3 comes from the user and the stage from the colleague. Both survive only if the second
  // save leaves out the fields that the user didn't touch.
  await waitFor(() => expect(need).toMatchObject({ quantity: 3, stage_id: 1 }));

  await press("Change", await findDialog());
  await fill({ Notes: "With fluid" });
  // This time the queries aren't refreshed, so the page first meets the newer version when it
  // saves.
  await colleague.patch(`${path}/lines/2`, {
    category: "Effects",
    expected_version: hireLines(world).find("2")!.version,
  });
  await press("Save", await findDialog());
  await press("Keep my changes");
  await waitFor(() => expect(hireLines(world).find("2")).toMatchObject({ notes: "With fluid", category: "Effects" }));
});

test("a supplier is sent their items, and a mistyped address is named first", async () => {
  const { world } = await openScreen(`${HIRE}?pane=suppliers`);
  await press("Send their list");
  await screen.findByLabelText(/^Subject/);
  const dialog = await findDialog();
  await fill({ To: "yard@harbour.example, boss@harbour" }, dialog);
  await press("Send", dialog);
  await within(dialog).findByText("boss@harbour isn't an email address.");

  // A colleague wants four by now, and the list will say that the supplier knows.
  hireNeeds(world).find("2")!.quantity = 4;
  // The corrected address gets past the check, but the quantity has changed since the dialog
  // opened, so sending asks once more.
  await fill({ To: "yard@harbour.example, boss@harbour.example" }, dialog);
  await press("Send", dialog);
  await press("Keep my changes", dialog);
  await screen.findByText("List sent to Harbour Sound & Light");
  // The message has to carry the colleague's 4, not the quantity from when the dialog was opened.
  expect(lastMessageTo(world, "boss@harbour.example")?.text).toContain("4 × Haze machine");
  await screen.findByText(/Sent \d/);
});

test("a supplier with another name keeps the address that the server doesn't show", async () => {
  const { sent } = await openScreen(`${HIRE}?pane=suppliers`, { sendsNamedOnly: true });
  await press(/^More actions: Harbour/);
  await userEvent.click(await screen.findByRole("menuitem", { name: "Change" }));
  const form = await findDialog();
  await fill({ Name: "Harbour Sound" }, form);
  await press("Save", form);
  // The whole body is compared, so an email field would fail the test even if empty: sending one
  // could overwrite an address that the form never received.
  await waitFor(() => expect(sent("PATCH")).toEqual([{ name: "Harbour Sound", expected_version: 1 }]));
});

test("a supplier who collects at nine comes on the morning after the show", async () => {
  const world = new World();
  world.events.change("101", { startDate: "2027-01-08 19:00:00", endDate: "2027-01-08 23:00:00" });
  await openScreen(`${HIRE}?pane=suppliers`, { world });
  await press("Add a supplier");
  const form = await findDialog();
  // Only a time is typed; the day has to come from the end of the show, 23:00 on 8 January.
  await fill({ Collection: "9:00", Name: "Quay Keys" }, form);
  await within(form).findByDisplayValue("9 Jan 2027 09:00");
});

test("missing prices are named, a quote brings them, and only what isn't ordered yet is ordered", async () => {
  const { world } = await openScreen(`${HIRE}?pane=suppliers`);
  const haze = hireLines(world).find("2")!;
  // The price is removed and the quantity set to 2, so that the order is refused first and its
  // later total can be worked out.
  haze.unit_cents = null;
  hireNeeds(world).find("2")!.quantity = 2;
  await press("Make purchase order");
  await screen.findByText("1 item has no price: Haze machine. Add its price first.");
  await chooseFile("quote.txt", "2 Haze machine £52.50 £105.00");
  await press("Let Orin fill in the prices");
  await screen.findByText("Orin is reading");
  // Moving the world's clock forward lets the reading finish without a real wait.
  world.clock.advance(5000);
  await screen.findByText(/1 price filled in/);
  expect(haze.unit_cents).toBe(5250);
  expect(screen.queryByText(/^You have ordered this already/)).toBeNull();
  await press("Make purchase order");
  await screen.findByText("Purchase order PO-0004 made");
  // Accepting the supplier's other offer doesn't change the order.
  await screen.findByText(/^You have ordered this already/);
  // Two at 5250 cents make 10,500. The order holds the haze machine alone, as the other items have
  // nothing left to order.
  expect(purchaseOrders(world).all().at(-1)).toMatchObject({
    hire_list: "production",
    total_cents: 10_500,
    lines: [{ name: "Haze machine", quantity: 2, hire_line_id: 2 }],
  });
  await press("Set aside");
  const question = await findDialog();
  within(question).getByText("Set aside quote.txt?");
  // The button in the question has the same label as the one on the page, so the press is kept
  // within the dialog.
  await press("Set aside", question);
  await waitFor(() => expect(screen.queryByText("quote.txt")).toBeNull());
  // Setting the quote aside removes the file from the page but not the price that was taken from
  // it.
  expect(haze.unit_cents).toBe(5250);
});

test("an item of which the supplier brings only some says so in the list", async () => {
  const { world, post } = signIn();
  hireNeeds(world).find("2")!.quantity = 3;
  // The accepted reply promises 1 where 3 are needed, so expected is below the quantity and the
  // line says so.
  await post("event/101/hire-goods/replies/1/answer", { decision: "accept", note: null });
  await openScreen(HIRE, { world });
  await screen.findByText(/The supplier brings 1 of 3\.$/);
});

test("goods are counted once, and a lost answer shows what was counted", async () => {
  const { world, failNext } = await openScreen(`${HIRE}?line=1`);
  const drawer = await findDialog();
  await press("Count in", drawer);
  const dialog = await findDialog();
  await fill({ "How many": "1", "How many are damaged": "2" }, dialog);
  await press("Save count", dialog);
  await within(dialog).findByText(/The damaged number can't be higher/);
  await fill({ "How many are damaged": "" }, dialog);
  // The count is stored but its answer never arrives, so the dialog can't tell that the save
  // worked.
  failNext("POST /api/event/101/hire-goods", { status: 0, isCarriedOut: true });
  await press("Save count", dialog);
  await waitFor(() => expect(hireCounts(world).all(({ eventId }) => eventId === "101")).toHaveLength(1));
  // Trying again with another number must not add 2 to the 1 already stored; the user is told of
  // it and enters only the rest.
  await fill({ "How many": "2" }, dialog);
  await press("Save count", dialog);
  await within(dialog).findByText("1 was counted already. Enter only what comes on top.");
  await fill({ "How many": "1" }, dialog);
  await press("Save count", dialog);
  await screen.findByText("Count saved");
  // The lost save and the last one make 2. The refused attempts left nothing behind, neither goods
  // nor damage.
  expect(purchaseOrders(world).find("1")!.lines).toMatchObject([{ arrived: 2, damaged: 0 }]);
  expect(hireLines(world).find("1")!.status).toBe("arrived");
});

test("goods that a colleague counts while one is counting aren't counted twice unseen", async () => {
  const { world } = await openScreen(`${HIRE}?line=1`);
  await press("Count in", await findDialog());
  const dialog = await findDialog();
  const theirs = { direction: "arrived", quantity: 1, damaged: 0, note: null, request_key: "theirs" };
  // The colleague's count has its own request key and comes in after the dialog was opened, so the
  // dialog's figures are behind.
  await signIn(USERS.admin, world).post("event/101/hire-goods/1/counts", theirs);
  await fill({ "How many": "1" }, dialog);
  await press("Save count", dialog);
  await within(dialog).findByText("1 was counted already. Enter only what comes on top.");
  // Still one count: the user's was held back until they have seen the other.
  expect(hireCounts(world).all(({ eventId }) => eventId === "101")).toHaveLength(1);
});

test("a list printed from a page that has been open for long says what a colleague has bought since", async () => {
  const { world } = await openScreen(`${HIRE}?view=hospitality&pane=days`);
  await screen.findAllByText("Still water");
  const [water] = hireLines(world).all(({ name, eventId }) => name === "Still water" && eventId === "101");
  water!.status = "bought";
  // Marks the queries as stale without fetching them, so the open page keeps its old status and
  // printing has to get the new one.
  await queryClient.invalidateQueries({ refetchType: "none" });
  await press(/^Print/);
  const sheet = await within(await findDialog()).findByTitle<HTMLIFrameElement>("Preview");
  // The text of the frame runs the name and the place together without a space, as textContent
  // adds none between elements.
  await waitFor(() => expect(sheet.contentDocument?.body.textContent).toMatch(/Still waterMain Hall: \d+ · Bought/));
});

test("the crew reads the lists, without prices", async () => {
  await openScreen(HIRE, { as: USERS.crew });
  // The list must be there first, or the missing prices and buttons would prove nothing.
  await screen.findByText(PA);
  expect(screen.queryByText(/£|Add an item|no price/)).toBeNull();
});

test("whoever gives a package to an act once more reads that its items will be counted twice", async () => {
  const { user } = await openScreen(HIRE);
  await press("Packages");
  // Opens the package's dialog and ticks the act, without saving, so that the warning can be
  // checked both times before anything is added.
  const give = async () => {
    await press(/^Add .* to acts$/, await findDialog());
    await user.click(await screen.findByLabelText(/^Mira Solberg/));
  };
  await give();
  expect(screen.queryByText(/counted twice/)).toBeNull();
  await press("Add to 1 act");
  // The first dialog has to be gone, or the second round would find its old checkbox.
  await waitFor(() => expect(screen.queryByLabelText(/^Mira Solberg/)).toBeNull());
  await give();
  await screen.findByText(/^Mira Solberg: these items are on the lists already/);
});
