/*
 * Exercises lending, ordering and taking back kit, through the screens and through the local API
 * behind them. Many tests work as a user would and then read the tables of the simulated `World`,
 * to see what was stored and not just what was displayed. Colleagues are played by changing that
 * world, or by posting as another user, while a dialog is open. Names, order numbers and
 * quantities that a test doesn't create itself come from the data the world starts with, so
 * changes there can break expectations here.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { balanceOf } from "../../../local-api/banking/ledger.ts";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { USERS } from "../../../local-api/seed.ts";
import { equipmentOrders, kitItems, kitLoans, outOf, stillOutOf } from "../../../local-api/site/kit.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { openProposals } from "../../../local-api/workspace/proposals.ts";
import { World } from "../../../local-api/world.ts";

const KIT = "/event/101/management/kit";

/**
 * Waits for the tag field, since the screen may still be loading, and ends with Enter as the field
 * acts on a finished tag.
 */
const scan = async (tag: string, user: { type: (field: HTMLElement, text: string) => Promise<void> }) =>
  user.type(await screen.findByLabelText("Scan or type a tag"), `${tag}{Enter}`);

test("many radios are added from a number, and one is handed out, lost and found by its tag", async () => {
  const { user, world } = await openScreen(KIT);
  await press("Add kit");
  const form = await findDialog();
  await user.click(within(form).getByLabelText("Many with tags"));
  // 501 is more than the form accepts. The dialog has to stay open with its other answers, because
  // the next step corrects just the number.
  await fill({ "What is it?": "Radio", "How many?": "501", "First number": "101" }, form);
  await press("Add kit", form);
  expect(kitItems(world).all(({ tag }) => tag === "101")).toEqual([]);
  await fill({ "How many?": "6" }, form);
  // Six tags counted from 101 end at 106, as the first number is one of the six.
  within(form).getByText("101 to 106");
  await press("Add kit", form);
  await screen.findByText("6 items added");

  // What a scan opens depends on where the thing is: the radio is in, so this offers to hand it
  // out. The same tag further down, with the loan still open, offers to take it back.
  await scan("106", user);
  const handOut = await findDialog();
  await press("Someone else", handOut);
  // The spaces around the name are deliberate: the loan is expected to hold it trimmed.
  await fill({ "Their name": " Ada Quill " }, handOut);
  await press("Hand out", handOut);
  await screen.findByText("Ada Quill has Radio 106");
  const radio = kitItems(world).all(({ tag }) => tag === "106")[0]!;
  expect(kitLoans(world).all(({ item_id }) => item_id === Number(radio.id))).toMatchObject([
    { holder_kind: "person", holder_name: "Ada Quill", quantity: 1 },
  ]);

  await user.click(screen.getByRole("tab", { name: "Who has what" }));
  await press(/More actions.*Ada Quill/);
  await user.click(await screen.findByText("Mark as lost"));
  await press("Mark as lost", await findDialog());
  await screen.findByText("Marked as lost");

  // Being marked as lost doesn't end the loan, so a radio that turns up can be scanned and
  // returned like one that was never missing.
  await scan("106", user);
  const back = await findDialog();
  within(back).getByText("Take back Radio 106 from Ada Quill");
  await user.click(within(back).getByLabelText("Damaged"));
  await press("Take back", back);
  await screen.findByText("Radio 106 is back");
  // The return does two things that are checked apart: it ends the loan, and it writes the chosen
  // condition onto the item itself.
  expect(outOf(world, radio)).toBe(0);
  expect(radio.condition).toBe("damaged");
});

test("whoever adds kit goes on typing when a colleague postpones the event without a date", async () => {
  const { world } = await openScreen(KIT);
  await press("Add kit");
  await fill({ "What is it?": "Ladder" }, await findDialog());
  // Changes the event behind the screen's back; the invalidation after it makes the open page read
  // its data again.
  world.events.change("101", { flagPostponed: true, postponedStart: "", postponedEnd: "" });
  await queryClient.invalidateQueries();
  // Waiting for the new state proves that the page has rendered again. Without it the last line
  // could find the typed text in the old rendering and show nothing.
  await screen.findAllByText(/postponed/i);
  screen.getByDisplayValue("Ladder");
});

test("an unknown tag says so, and a batch is found by its name, with what a colleague has left of it", async () => {
  const { user, world, sent } = await openScreen(KIT);
  await scan("R-999", user);
  await screen.findByText("Nothing on the kit list has the tag R-999.");
  await user.clear(screen.getByLabelText("Scan or type a tag"));
  // Typed without its hyphen, the tag still finds R-012.
  await scan("R012", user);
  await press("Cancel", await screen.findByRole("dialog", { name: /R-012/ }));
  await scan("head torch", user);
  const dialog = await findDialog();
  within(dialog).getByText("20 are available");
  // The colleague's change has to reach the dialog through the stream, so the test waits until
  // that has been requested. Nothing is invalidated by hand here.
  await waitFor(() => expect(sent("intelligence/stream")).toHaveLength(1));
  const [torch] = kitItems(world).all(({ name }) => name === "Head torch");
  // 15 of the 20 available go to somebody else, which leaves the 5 that the open dialog must show.
  const handedOut = { item_id: Number(torch!.id), quantity: 15, holder: { name: "Ada Quill" } };
  await signIn(USERS.producer, world).post("event/101/kit/check-out", handedOut);
  await within(dialog).findByText("5 are available", {}, { timeout: 5000 });
});

test("what an approved order holds can't be ordered or handed out again, and comes back in parts", async () => {
  const { user, world } = await openScreen(`${KIT}?view=orders&order=2`);
  const drawer = await findDialog();
  await press("Approve", drawer);
  await press("Approve", await findDialog());
  await waitFor(() => expect(equipmentOrders(world).find("2")).toMatchObject({ status: "approved" }));

  await press("Hand out", drawer);
  // The first press only brings up a warning about payment. Its button has the same label as the
  // one in the drawer, so the press is confined to the dialog around the warning.
  const unpaid = await screen.findByText("This order isn't paid yet.");
  await press("Hand out", unpaid.closest<HTMLElement>("[role=alertdialog], [role=dialog]")!);
  await press("Take back", drawer);
  const back = await findDialog();
  const [radios, reels] = within(back).getAllByLabelText("How many came back");
  await user.clear(radios!);
  await user.type(radios!, "2");
  // An emptied quantity means that none of this line came back, and the form leaves the line out.
  await user.clear(reels!);
  // One of the radios was damaged when it was handed out.
  await press("Take back", back);
  await within(back).findByText("Required");
  // The first fieldset is the radios' line. It is the one that asks for a condition, because its
  // quantity is filled in and its condition started blank.
  await choose("Condition", "Damaged", back.querySelector("fieldset")!);
  await press("Take back", back);
  await within(drawer).findByText(/6 still out/);
  // Two radios that come back are two loans ended, and the condition chosen once for the line must
  // be on both items.
  const returned = kitLoans(world).all(({ order_line, returned_at }) => order_line === "2/1" && !!returned_at);
  expect(returned).toHaveLength(2);
  expect(returned.map(({ item_id }) => kitItems(world).find(item_id)?.condition)).toEqual(["damaged", "damaged"]);
});

test("kit that is held for an order names it", async () => {
  const { user, world } = await openScreen(KIT);
  await user.click(await screen.findByText("Trestle table"));
  await user.click(await screen.findByRole("link", { name: /× 6$/ }));
  await within(await findDialog()).findByText("6 × Trestle table");
  // The order is approved but not handed out, so what the item's link leads to is a hold and not a
  // loan.
  expect(equipmentOrders(world).find("1")).toMatchObject({ status: "approved", handed_out_at: null });
});

test("an order follows its kit to a new name, and isn't handed out in part", async () => {
  const api = signIn(USERS.owner);
  const [tables] = kitItems(api.world).all(({ name }) => name === "Trestle table");
  // Renames the tables and at the same time cuts them to 4, fewer than the 6 that order 1 asks
  // for, to set up both halves of the test.
  const renamed = { name: "Trestle table, 1.8 m", quantity: 4, expected_version: tables!.version };
  expect((await api.patch(`event/101/kit/${tables!.id}`, renamed)).status).toBe(200);
  await openScreen(`${KIT}?view=orders&order=1`, { world: api.world });
  const drawer = await findDialog();
  await within(drawer).findByText("6 × Trestle table, 1.8 m");
  await press("Hand out", drawer);
  await screen.findByText("Only 4 are left. Add kit to your kit list first.");
  expect(equipmentOrders(api.world).find("1")!.handed_out_at).toBeNull();
  // No loan may exist for any order line: the four tables that are there must not go out on their
  // own.
  expect(kitLoans(api.world).all(({ order_line }) => !!order_line)).toEqual([]);
  // The price list follows the new name too, and offers none of the 4 tables, as the approved
  // order claims more than that.
  expect((await api.get("event/101/equipment/price-list")).data).toContainEqual(
    expect.objectContaining({ name: "Trestle table, 1.8 m", price_cents: 800, available: 0 }),
  );
});

test("a team's orders together stay within what one team can order", async () => {
  const { post } = signIn(USERS.owner);
  const order = (quantity: number) =>
    post("event/101/equipment/orders", { organisation_id: 1, lines: [{ item_id: 1, quantity }] });
  // The limit is 10 for the team's orders together: 7 and 4 make 11 and are refused, 7 and 3 make
  // exactly 10 and pass. Cancelling the first order frees its 7, so another 7 fits beside the 3.
  const first = await order(7);
  expect(await order(4)).toMatchObject({ status: 409, body: { code: "over_limit", limit: 10 } });
  expect((await order(3)).status).toBe(201);
  await post(`event/101/equipment/orders/${first.data.id}/cancel`);
  expect((await order(7)).status).toBe(201);
});

test("a team that has paid by the link in its invoice gets the kit without a question", async () => {
  const api = signIn(USERS.owner);
  const balance = () => balanceOf(api.world, api.world.events.find("101")!.ownerId, "GBP");
  const before = balance();
  const act = (name: string, sent = {}) => api.post(`event/101/equipment/orders/2/${name}`, sent);
  await act("approve", { send_invoice: true });
  // Unpaid, the order is refused here. The same call at the end succeeds, so the payment in
  // between is what makes the difference.
  expect((await act("hand-out")).status).toBe(409);
  const { link } = lastMessageTo(api.world, "duncan@quayside-security.example")!;
  await api.app.request(link!.path, { method: "POST" });
  // Eight at 1500 each add 12,000 to the balance of the event's owner, in the smallest unit of the
  // currency.
  expect(balance()).toBe(before + 8 * 1500);
  expect((await act("hand-out")).status).toBe(200);
});

test("an order for a team is told how many are left", async () => {
  const { world } = await openScreen(`${KIT}?view=orders`);
  await press("Order for a team");
  const form = await findDialog();
  await choose("Outside team", "Quayside Security", form);
  await press("Place order", form);
  await within(form).findByText("Choose at least one item.");
  // Somebody else takes most of the tables meanwhile.
  equipmentOrders(world).find("1")!.lines[0]!.quantity = 27;
  // With 27 tables in the other order 3 remain, so 5 is too many. The price is part of the field's
  // label, which is why it appears in the name used to find it.
  await fill({ "Trestle table · £8.00": "5" }, form);
  await press("Place order", form);
  await within(form).findByText("Only 3 are left.");
});

test("several loans that are taken back at once say how many things that is", async () => {
  const { user } = await openScreen("/event/108/management/kit?view=outstanding");
  for (const holder of ["Fellside Stewarding", "Car park team"])
    await user.click(await screen.findByRole("checkbox", { name: `Hi-vis vest, ${holder}` }));
  await press("Take back", await screen.findByRole("region", { name: "2 chosen" }));
  // The count is of things and not of loans: two rows are chosen, and together they have 17 vests
  // out.
  await press("Take back", await screen.findByRole("dialog", { name: "Take back 17 items" }));
  await screen.findByText("17 items are back");
});

test("a damaged radio comes back damaged, and beside a good one the user says how they are", async () => {
  const world = new World();
  const radio = kitItems(world).find("1")!;
  // Set before the screen opens, so that the loans are loaded with one damaged radio among them.
  radio.condition = "damaged";
  const { user } = await openScreen(`${KIT}?view=outstanding`, { world });
  for (const holder of ["Aidan Byrne", "Rosa Lindgren"])
    await user.click(await screen.findByRole("checkbox", { name: new RegExp(holder) }));
  await press("Take back", await screen.findByRole("region", { name: "2 chosen" }));
  const both = await findDialog();
  await press("Take back", both);
  // One damaged and one good thing leave the condition blank, and the form asks for it instead of
  // guessing.
  await within(both).findByText("Choose the condition.");
  await press("Cancel", both);

  await press("Take back", screen.getByRole("row", { name: /Aidan Byrne/ }));
  // Alone, the damaged radio's loan starts with its condition already filled in, so it can be
  // taken back without a choice.
  await press("Take back", await findDialog());
  await waitFor(() => expect(outOf(world, radio)).toBe(0));
  expect(radio.condition).toBe("damaged");
});

test("of two people who take the same things back the second reads it first", async () => {
  const { world } = await openScreen("/event/108/management/kit?view=outstanding");
  const [loan] = kitLoans(world).all(({ holder_name }) => holder_name === "Fellside Stewarding");
  const left = () => stillOutOf(kitLoans(world).find(loan!.id)!);
  // Remembered before anybody returns anything; both later counts are measured from here.
  const out = left();
  await press("Take back", await screen.findByRole("row", { name: /Fellside Stewarding/ }));
  const dialog = await findDialog();
  await fill({ "How many came back?": "2" }, dialog);
  const returned = { quantity: 2, condition: "good", expected_version: loan!.version };
  // The colleague returns 2 while the dialog is open with its own 2 typed in.
  await signIn(USERS.admin, world).post(`event/108/kit/loans/${loan!.id}/return`, returned);
  await queryClient.invalidateQueries();
  await press("Take back", dialog);
  await within(dialog).findByText(/^This has changed since you last saw it/);
  // Only the colleague's 2 have come back so far: the first press showed the notice and sent
  // nothing that counted. Pressing again confirms it, which makes 4 in all.
  expect(left()).toBe(out - 2);
  await press("Take back", dialog);
  await waitFor(() => expect(left()).toBe(out - 4));
});

test("a loan that doesn't say what is still out has out what hasn't come back", async () => {
  // Neither loan states what is still out. The first must come to 5 − 2 = 3, and the second to
  // nothing, because it has a return time, even without a returned quantity.
  const loans = [
    { id: 1, item_id: 1, item_name: "Radio", holder_name: "Ana Ruiz", quantity: 5, returned_quantity: 2 },
    { id: 2, item_id: 1, item_name: "Lamp", holder_name: "Bo Lind", quantity: 4, returned_at: "2027-01-01 10:00:00" },
  ];
  await openScreen(`${KIT}?view=outstanding`, {
    before: ({ answerWith }) => answerWith("/kit/loans", { data: loans }),
  });
  within(await screen.findByRole("row", { name: /Ana Ruiz/ })).getByText("3");
  expect(screen.queryByText("Bo Lind")).toBeNull();
});

test("the crew sees who has what, and can't change it", async () => {
  await openScreen(`${KIT}?view=outstanding`, { as: USERS.crew });
  // Waits for a loan to appear first, as a page that is still loading would have no buttons
  // either.
  await screen.findByText("Harbour Haulage");
  expect(screen.queryByRole("button", { name: /add kit|take back|more actions/i })).toBeNull();
});

test("Orin asks each holder once, and not for what has come back", async () => {
  const { user, world } = await openScreen(KIT);
  await user.click(screen.getByRole("tab", { name: "Who has what" }));
  const drafts = () => openProposals(world, "101").filter(({ kind }) => kind === "kit_return");
  const ask = async () => {
    await press("Let Orin ask for it back");
    await screen.findByText('Orin drafted 4 emails; approve them under "Today"');
  };
  await ask();
  // Asking a second time must not add drafts: there are still 4 afterwards, one for each holder.
  await ask();
  expect(drafts()).toHaveLength(4);
  await press("Take back", screen.getByRole("row", { name: /Aidan Byrne/ }));
  await press("Take back", await findDialog());
  // Taking the radio back withdraws the draft to its holder, which leaves 3.
  await waitFor(() => expect(drafts()).toHaveLength(3));
});

test("what is handed out first is in its history once", async () => {
  const { post, get } = signIn();
  const { data: radio } = await post("event/102/kit", { name: "Radio", tag: "R-01" });
  await post("event/102/kit/check-out", { item_id: radio.id, quantity: 1, holder: { name: "Ada Quill" } });
  // Adding the radio and handing it out together leave a single entry in its history.
  expect((await get(`event/102/kit/${radio.id}/history`)).data).toHaveLength(1);
});
