/*
 * Drives the promotions page, and the visitors' page for a code's sales, through the labels and
 * texts that a user sees. `openScreen` opens a path and gives back the `user`, the `world` behind
 * the local API and `sent`, which lists matching requests. A test changes the world before opening
 * to set the scene, or while a dialog is open to play a colleague who saves at the same time.
 * Results are checked in the requests, in the world or on the screen. The awaited texts between
 * steps matter, since each step relies on what the one before has put on the screen.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, onTestFinished, test } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { setWhiteLabelConfig } from "@/kernel/frame/white-label";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { promotions } from "../../../local-api/marketing/promotions.ts";
import { isLive } from "../../../local-api/sales/figures.ts";
import { salesOf } from "../../../local-api/sales/ledger.ts";
import { World } from "../../../local-api/world.ts";

/**
 * Of this event's promotions the tests use 602 "Members' price", 605 "Radio weekend" and 607
 * "Poster campaign".
 */
const PAGE = "/event/101/promotions";

// Submits several times with different mistakes. The last assertion matches a list of exactly one
// request, so the refused attempts must have sent nothing.
test("a promotion is refused at its fields, then created", async () => {
  const { user, sent } = await openScreen(PAGE);
  await screen.findByText("WINTER10");
  await press("Create promotion");
  const dialog = await findDialog();
  await press("Create promotion", dialog);
  await screen.findByText("Choose at least one ticket type");
  await fill({ Description: " Students " }, dialog);
  const codes = within(dialog).getByPlaceholderText("Enter code");
  // The space is on purpose: the code still clashes with WINTER10, so both the space and the case
  // have to be ignored.
  await user.type(codes, "winter 10{Enter}");
  await screen.findByText("Another promotion of this event already uses this code");
  // The refused code is still in the input, not among the codes, and such leftover text blocks the
  // submit until it is cleared.
  await press("Create promotion", dialog);
  await screen.findByText("Add what you typed, or clear it.");
  await user.clear(codes);
  await user.type(codes, "UNI 20{Enter}");

  // Both numbers are wrong in their own way, 150 for being over 100 and 2.5 for not being whole,
  // and both messages are expected from one submit.
  await fill({ Percentage: "150", "Uses of each code": "2.5" }, dialog);
  await user.click(await within(dialog).findByLabelText("Student"));
  await press("Create promotion", dialog);
  await screen.findByText("Enter a number of at most 100.");
  await screen.findByText("Enter a whole number.");
  await fill({ Percentage: "20", "Uses of each code": "2" }, dialog);
  // The first discount was filled in within the promotion's own dialog; a further one gets a
  // dialog of its own, found by name because two are open now.
  await press("Add another discount");
  const rows = await screen.findByRole("dialog", { name: "Add ticket types" });
  await fill({ Percentage: "10" }, rows);
  await user.click(await within(rows).findByLabelText("Balcony"));
  await press("Save", rows);
  // The discount entered first is now listed as a row beside the added one.
  await within(dialog).findByText("20% off");
  await press("Create promotion", dialog);

  await screen.findByText("Promotion created");
  // Ticket type ids are expected as numbers, and `currencies` is empty because there is no
  // currency besides the main one.
  const items = [
    { ticketTypeID: 204, discountType: "percentage", discountValue: 20, quantityLimit: 2, currencies: [] },
    { ticketTypeID: 203, discountType: "percentage", discountValue: 10, currencies: [] },
  ];
  // The name has lost its outer spaces and "UNI 20" its inner one.
  expect(sent("POST /api/promotions")).toMatchObject([{ data: { name: "Students", codes: ["UNI20"], items } }]);
});

test("a ticket type that the plain list leaves out can be discounted too", async () => {
  const { user, sent } = await openScreen(PAGE, {
    // The pattern ends at the path, so only the plain list is answered as empty. A request with a
    // query string after the path doesn't match and still brings the types.
    before: ({ answerWith }) => answerWith(/relationships\/tickets\/?$/, { data: [] }),
  });
  await press("Create promotion");
  const dialog = await findDialog();
  await fill({ Description: "Members", Percentage: "20" }, dialog);
  await user.type(within(dialog).getByPlaceholderText("Enter code"), "MEMBER{Enter}");
  await user.click(await within(dialog).findByLabelText("General Admission"));
  await press("Create promotion", dialog);
  await screen.findByText("Promotion created");
  // 202 is General Admission, which could only be chosen because it came from the other list.
  expect(sent("POST /api/promotions")).toMatchObject([{ data: { items: [{ ticketTypeID: 202 }] } }]);
});

// Checks the stored promotion instead of the request, so it covers what the local API makes of the
// nulls too.
test("an edit clears a schedule and changes one row", async () => {
  const { user, world } = await openScreen(PAGE);
  await user.click(await screen.findByText("Radio weekend"));
  const dialog = await findDialog();
  // Both go together: a start without an end, or the reverse, is refused by
  // `validatePromotionForm`.
  await fill({ "Start time": "", "End time": "" }, dialog);
  // The menu button belongs to the table row, not to the text, hence the climb from the name to
  // its row.
  await press(/actions/i, (await within(dialog).findByText("Balcony")).closest<HTMLElement>("[role=row], tr")!);
  await user.click(await screen.findByRole("menuitem", { name: "Edit discount" }));
  const row = await screen.findByRole("dialog", { name: "Balcony" });
  await choose(/^Discount type/, "Set price", row);
  // What was taken off is no price.
  expect(within(row).getByLabelText<HTMLInputElement>(/^Price in GBP/).value).toBe("");
  await fill({ "Price in GBP": "19" }, row);
  // This saves the row into the promotion's form only; the second "Save", in the outer dialog,
  // sends it.
  await press("Save", row);
  await within(dialog).findByText("Price £19.00");
  await press("Save", dialog);
  await screen.findByText("Promotion saved");
  const { startDate, endDate, items } = promotions(world).find("605")!;
  // Null shows that the dates were sent as cleared. Left out of the request, they would have
  // stayed.
  expect([startDate, endDate]).toEqual([null, null]);
  // Exactly one item may have the kind "price", so this also shows that the other rows kept
  // theirs.
  expect(items.filter(({ discountType }) => discountType === "price")).toMatchObject([{ ticketTypeID: 203 }]);
});

// The form still holds the codes and discounts from when it was opened. Saving them as they are
// would undo the colleague's change, so only what the user touched may win.
test("a new name leaves the codes and discounts that a colleague has just saved", async () => {
  const { user, world } = await openScreen(PAGE);
  await user.click(await screen.findByText("Members' price"));
  const dialog = await findDialog();
  await fill({ Description: "Members and friends" }, dialog);
  const { codes, items } = promotions(world).find("602")!;
  const theirs = { codes: [...codes, "FRIENDS"], items: items.map((item) => ({ ...item, discountValue: 15 })) };
  // Has to come after the dialog is open and before "Save", or the form would start from the new
  // values and nothing would be tested.
  promotions(world).change("602", theirs);
  await press("Save", dialog);
  await screen.findByText("Promotion saved");
  expect(promotions(world).find("602")).toMatchObject({
    name: "Members and friends",
    codes: theirs.codes,
    items: items.map(() => ({ discountValue: 15 })),
  });
});

// Both people change the same discount, one its amount and the other its kind. Merged field by
// field it would end up as a price of 6, which nobody chose.
test("after a conflict a discount is one person's, not one's amount with the other's kind", async () => {
  const { user, world } = await openScreen(PAGE);
  await user.click(await screen.findByText("Radio weekend"));
  const dialog = await findDialog();
  await press(/actions/i, (await within(dialog).findByText("Balcony")).closest<HTMLElement>("[role=row], tr")!);
  await user.click(await screen.findByRole("menuitem", { name: "Edit discount" }));
  const row = await screen.findByRole("dialog", { name: "Balcony" });
  await fill({ "Off each ticket, in GBP": "6" }, row);
  await press("Save", row);
  const { items } = promotions(world).find("605")!;
  // Only Balcony's row, ticket type 203, changes its kind; its value stays, so the clash is about
  // a single row.
  const theirs = items.map((item) => (item.ticketTypeID === 203 ? { ...item, discountType: "price" } : item));
  promotions(world).change("605", { items: theirs });
  await press("Save", dialog);
  // Appears because both sides changed the same row; the user's whole row is then kept, kind and
  // amount together.
  await press("Keep my changes", dialog);
  await screen.findByText("Promotion saved");
  expect(
    promotions(world)
      .find("605")!
      .items.find(({ ticketTypeID }) => ticketTypeID === 203),
  ).toMatchObject({
    discountType: "amount",
    discountValue: 6,
  });
});

test("a discount says that its ticket type was deleted, and the promotion is saved without it", async () => {
  const world = new World();
  const { items } = promotions(world).find("602")!;
  // Only the first discount is moved to ticket type 99, which stands for a deleted one. The world
  // is changed before the page opens, so the page loads it that way.
  promotions(world).change("602", {
    items: items.map((item, place) => (place ? item : { ...item, ticketTypeID: 99 })),
  });
  const { user } = await openScreen(PAGE, { world });
  await user.click(await screen.findByText("Members' price"));
  // With no type found and no name sent along, the row goes by the text for removed types.
  await press("More actions: Removed ticket type");
  await user.click(await screen.findByRole("menuitem", { name: "Remove discount" }));
  await press("Save", await findDialog());
  await screen.findByText("Promotion saved");
  expect(promotions(world).find("602")!.items).toHaveLength(items.length - 1);
});

test("only a saved code gets a link, and its characters don't change the path", async () => {
  const world = new World();
  // "/" and "?" have a meaning in a URL: put unescaped into a request's path, the code would split
  // it and start a query.
  const promotion = promotions(world).change("602", { codes: ["50/50?"] });
  const { user } = await openScreen(PAGE, { world });
  await user.click(await screen.findByText("Members' price"));
  await press("Generate link");
  await screen.findByText("This promo code already has a tracking link");
  await screen.findByText(new RegExp(`promo-code-sales\\?token=${promotion.promoCodeTokens[0]!.token}`));
  // This code is only in the form and not yet stored, so choosing it has to give the hint instead
  // of a link.
  await user.type(screen.getByPlaceholderText("Enter code"), "NEW{Enter}");
  await choose("Code to track", "NEW");
  await screen.findByText(/^Save the promotion first/);
});

test("a link that a colleague has made for a code meanwhile goes on working, and shows", async () => {
  const world = new World();
  const { user } = await openScreen(PAGE, { world });
  await user.click(await screen.findByText("Members' price"));
  // Set after the page has loaded, so the page doesn't know of this link when "Generate link" is
  // pressed.
  promotions(world).change("602", { promoCodeTokens: [{ code: "MEMBERS", token: "theirs" }] });
  await press("Generate link");
  await screen.findByText(/promo-code-sales\?token=theirs$/);
  // The colleague's token is still the only one: no new token has taken its place.
  expect(promotions(world).find("602")!.promoCodeTokens).toMatchObject([{ token: "theirs" }]);
});

test("a new link is asked about where a code may have one that can't be told from the others", async () => {
  // The token is a bare string without its code, and there are two codes, so it could belong to
  // either.
  const stored = { id: 602, name: "Street team", codes: ["SPRING", "LANTERN"], promoCodeTokens: ["theirs"], items: [] };
  const { user, sent } = await openScreen(PAGE, {
    before: ({ answerWith }) => answerWith(/GET .*\/relationships\/promotions/, { data: [stored] }),
  });
  await user.click(await screen.findByText("Street team"));
  await press("Generate link");
  await screen.findByText(/the old one stops working/);
  // The question is still open at this point, so no token may have been requested.
  expect(sent("generate-promotion-token")).toEqual([]);
});

test("a deleted promotion is switched off and leaves the list", async () => {
  const { user, sent } = await openScreen(PAGE);
  // The list's row holds the menu; the "Delete" pressed after the menu item is the one that
  // confirms.
  await press(/actions/i, (await screen.findByText("Poster campaign")).closest<HTMLElement>("[role=row], tr")!);
  await user.click(await screen.findByRole("menuitem", { name: "Delete" }));
  await press("Delete");
  await screen.findByText("Promotion deleted");
  // Deleting is a PATCH that sets `enabled` to false and repeats the stored promotion, its codes
  // included.
  expect(sent("PATCH /api/promotions/607")).toMatchObject([{ data: { enabled: false, codes: ["POSTER"] } }]);
  // `queryByText` gives null when nothing is found, where `getByText` would throw.
  expect(screen.queryByText("POSTER")).toBeNull();
});

// Three cases: a token that leads to a code, one that leads nowhere and no token at all.
test.each([
  ["?token=winter-newsletter", "WINTER10"],
  ["?token=old", "This link is not valid."],
  ["", "Nothing to show"],
])("a visitor at /promo-code-sales%s reads %s", async (query, text) => {
  await openScreen(`/promo-code-sales${query}`, { as: "visitor" });
  expect(await screen.findByText(text)).toBeTruthy();
});

test("a code whose sales the platform doesn't tell isn't said to be unused", async () => {
  await openScreen("/event/108/promotions", { sendsNamedOnly: true });
  const row = await screen.findByRole("row", { name: /LOCALS/ });
  // Waits until no query is running, so the dashes are the final answer and not what shows during
  // loading.
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  // `textContent` joins cells without a gap, so this looks for two dashes next to each other.
  expect(row.textContent).toContain("——");
});

test("a code's uses count in every currency that the event sells in", async () => {
  const { world } = await openScreen("/event/108/promotions");
  const row = (await screen.findByText("LOCALS")).closest<HTMLElement>("[role=row], tr")!;
  const orders = salesOf(world, "108").orders.filter(({ promoCode }) => promoCode === "LOCALS");
  // Guards the test itself: without an order in EUR the count would be right even if other
  // currencies were ignored.
  expect(orders.some(({ currency }) => currency === "EUR")).toBe(true);
  // Uses are live tickets, not orders: an order with three live tickets counts three times.
  const uses = orders.flatMap(({ tickets }) => tickets.filter(isLive)).length;
  expect(await within(row).findByText(String(uses))).toBeTruthy();
});

test("a partner's domain offers the export, and has its own address for a code", async () => {
  const { user, sent } = await openScreen(PAGE);
  const row = await screen.findByText("Members' price");
  const TagsField = { messages: { promotionUrl: "https://partner.example/{slug}/{code}" } };
  const Promotion = { appearance: { showExportPromoButton: true }, children: { TagsField } };
  // The key is the route's pattern, not the path of event 101. It is set after the page has opened
  // and before the dialog does.
  setWhiteLabelConfig({ "/event/:id/promotions": { children: { Promotion } } });
  // The configuration is shared by the tests in this run, so it is reset even when an assertion
  // fails.
  onTestFinished(() => setWhiteLabelConfig({}));
  await user.click(row);
  await press("Copy promotion link: MEMBERS", await findDialog());
  // `{slug}` and `{code}` in the template are replaced by the event's slug and the promotion's
  // code.
  expect(await navigator.clipboard.readText()).toBe("https://partner.example/winter-lights-opening-night/MEMBERS");
  await press("Export codes");
  // The request follows the click with a delay, so the check is repeated until exactly one has
  // been made.
  await waitFor(() => expect(sent("GET /api/event/101/promotions/602/export")).toHaveLength(1));
});
