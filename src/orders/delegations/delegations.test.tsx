/*
 * Drives the delegation screens against a local server whose state lives in a World, and checks
 * both what the user sees and what the server stored. Most steps go through the page; issuing
 * tickets is done by posting to a delegate's link, as a delegate would. Passing the same world to
 * a second openScreen keeps the stored data while the page starts afresh.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import type { Network } from "@/test/network";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { emailTemplates } from "../../../local-api/messaging/email-templates.ts";
import { delegations } from "../../../local-api/orders/delegations.ts";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { stockOf, ticketTypes } from "../../../local-api/tickets/inventory.ts";
import { World } from "../../../local-api/world.ts";
import { parsePositiveId, readDelegationOptions } from "../delegation-service";

const PAGE = "/event/101/delegations";

/**
 * Fills the creation dialog with ten student guest tickets and one person, and leaves it open and
 * unsaved. Callers change it further or make the server fail before they press Save.
 */
async function delegateTen() {
  await press("Create Delegation");
  await fill({ "Delegation Name": "Radio", Quantity: "10" });
  await choose(/^Ticket Type/, "Student");
  await press("Add User");
  await fill({ "First Name": "Ada", "Last Name": "Byron", "Email Address": "ada@x.example" });
}

/**
 * Posts the guest as form data to the link and returns the status alone, so callers can tell
 * accepted, refused and unknown links apart.
 */
async function issueAt(world: World, link: string, allocation: string, quantity: number) {
  const guest = { firstName: "Jo", lastName: "Li", email: "jo@x.example" };
  const body = new URLSearchParams({ ...guest, allocation, quantity: String(quantity) });
  return (await signIn(USERS.owner, world).app.request(link, { method: "POST", body })).status;
}

test("a delegate issues the tickets set aside by the copied link, up to the limit and until the delegation is deleted", async () => {
  const { world, user } = await openScreen(PAGE);
  const [type] = ticketTypes(world).all((one) => one.eventId === "101" && one.displayName === "Student");
  // Taken before anything is delegated, so that offSale counts just what this test takes out of
  // sale.
  const atFirst = stockOf(world, type!);
  const offSale = () => atFirst - stockOf(world, type!);
  await delegateTen();
  // One more than the stock has to be refused, and the form stays open for the correction.
  await fill({ Quantity: String(atFirst + 1) });
  await press("Save");
  await screen.findByText(`Only ${atFirst} left`);
  await fill({ Quantity: "10" });
  await screen.findByText(/^They get no email, so send them their link yourself\./);
  await press("Save");
  await screen.findByText("Delegation created successfully");
  await press("Copy access link", await screen.findByRole("region", { name: "Radio" }));
  await screen.findByText(/^Access link copied/);
  const link = await navigator.clipboard.readText();
  // Looks up the allocation at the time of the call, as its id exists only after the delegation
  // has been saved. The new delegation is the last in the list.
  const issue = (quantity: number) => issueAt(world, link, delegations(world).all().at(-1)!.types[0]!.id, quantity);
  // The entries are awaited from left to right. The first 6 of 10 are accepted; 5 more would make
  // 11, so they are refused. All 10 are off sale from the start, whether issued or not.
  expect([await issue(6), await issue(5), offSale()]).toEqual([303, 422, 10]);

  await openScreen(PAGE, { world });
  await screen.findByText("6 of 10 issued");
  await press("Edit the limit of Student");
  // A limit can't fall below what has been issued: 5 is refused because of the 6, while 11 passes
  // and takes one more ticket out of sale.
  await fill({ Quantity: "5" });
  await press("Confirm");
  await screen.findByText("6 have been issued already");
  await fill({ Quantity: "11" });
  await press("Confirm");
  await screen.findByText("6 of 11 issued");
  expect(offSale()).toBe(11);

  await press("More actions: Radio");
  await user.click(await screen.findByRole("menuitem", { name: "Delete Delegation" }));
  await press("Delete Delegation", await findDialog());
  await screen.findByText("Delegation deleted successfully");
  // The link stops working with the delegation. Of the 11 set aside, the 5 that weren't issued go
  // back on sale, and the 6 issued stay taken.
  expect([await issue(1), offSale()]).toEqual([404, 6]);
});

test("a type may come twice only in both kinds, and an invitation needs a template", async () => {
  const { sent } = await openScreen(PAGE);
  await delegateTen();
  await press("Add Ticket");
  // Rows count from 0, so types.1 is the second. Both rows have the same labels, and this narrows
  // a step to the right one.
  const second = (field: string) => document.querySelector<HTMLElement>(`[data-field-name="types.1.${field}"]`)!;
  await choose(/^Ticket Type/, "Student", second("ticketTypeId"));
  await fill({ Quantity: "2" }, second("maxQuantity"));
  await press("Save");
  await screen.findByText("Duplicate");

  // Another kind makes the pair of type and kind unique, which settles the duplicate, but an
  // invitation then needs a template.
  await choose("Type", "Invitation", second("isGuestTicket"));
  await within(second("invitationTemplateId")).findByText("Required");
  await choose(/^Email Template/, "Press", second("invitationTemplateId"));
  await press("Save");
  await screen.findByText("Delegation created successfully");
  // The guest ticket row must be sent with a null template, and the invitation with the chosen
  // one.
  const types = [
    { isGuestTicket: 1, invitationTemplateId: null },
    { isGuestTicket: 0, invitationTemplateId: "1011" },
  ];
  expect(sent("POST /api/event/101/inventory-delegation")).toMatchObject([{ data: { attributes: { types } } }]);
});

test("when only the access fails, the delegation stays and the typed people wait for another try", async () => {
  const { world, failNext } = await openScreen(PAGE);
  await delegateTen();
  // Fails the request for the people and lets the one for the delegation through, which gives a
  // half-saved result.
  failNext(/POST .*\/access$/, { status: 500 });
  await press("Save");
  await screen.findByText(/^Delegation was created, but delegate access could not be saved/);
  // The creation dialog and the access dialog may overlap for a moment. Waiting for a single one
  // makes sure that the next Save is pressed in the access dialog.
  await waitFor(() => expect(screen.getAllByRole("dialog")).toHaveLength(1));
  await press("Save", await screen.findByRole("dialog", { name: "Manage access for Radio" }));
  await screen.findByText("Successfully saved delegation access");
  // Exactly one delegation may exist: the second try saves the people and doesn't create it again.
  expect(delegations(world).all(({ name }) => name === "Radio")).toMatchObject([{ access: [{ firstName: "Ada" }] }]);
});

test("a delegate whom a colleague has added meanwhile keeps the link", async () => {
  const { world, user } = await openScreen(PAGE);
  const row = delegations(world).find("1")!;
  await press(`More actions: ${row.name}`);
  await user.click(await screen.findByRole("menuitem", { name: "Manage Access" }));
  const [nadia] = row.access;
  const theirs = { ...nadia!, id: "theirs", token: "theirs", email: "theirs@x.example" };
  // Changes the server's record after the dialog has opened, so the dialog still holds the old
  // list. The copy gets its own id, token and address to count as another person.
  row.access = [nadia!, theirs];
  const dialog = await findDialog();
  await press("Add User", dialog);
  await fill({ "First Name": "Ada", "Email Address": "ada@x.example" }, dialog);
  await press("Save", dialog);
  await screen.findByText("Successfully saved delegation access");
  // Matching the whole stored entries includes their tokens, so the test also fails if a link was
  // replaced or the colleague's person was dropped.
  expect(row.access).toMatchObject([nadia, { email: "ada@x.example" }, theirs]);
});

test("a delegation lists its own invitations and no others", async () => {
  const { world } = await openScreen(PAGE);
  // Issues through the first delegation's own link, so that the recipients view has a new
  // invitation to show beside the one it must leave out.
  await issueAt(world, `/_outside/delegation/${delegations(world).find("1")!.access[0]!.token}`, "1-2", 2);
  await openScreen(`${PAGE}?recipients=1`, { world });
  await screen.findByText("jo@x.example");
  expect(screen.queryByText("ferrer@post.example")).toBeNull();
});

test("a guest is still invited in words once the invitation's email is deleted", async () => {
  const world = new World();
  // The template has to go before the tickets are issued, since the message is written then. One
  // word character in it is enough to show that it isn't blank.
  emailTemplates(world).remove("1010");
  await issueAt(world, `/_outside/delegation/${delegations(world).find("1")!.access[0]!.token}`, "1-2", 2);
  expect(lastMessageTo(world, "jo@x.example")).toMatchObject({ html: expect.stringMatching(/\w/) });
});

test("lists and ids are read leniently", () => {
  const data = [{ attributes: { name: "No id" } }, { id: 7, attributes: { name: "Press", active: "1" } }];
  // A record without an id is left out. A numeric id becomes text, a missing display name becomes
  // empty and the text "1" counts as active.
  expect(readDelegationOptions({ data })).toEqual([{ id: "7", name: "Press", displayName: "", active: true }]);
  expect(readDelegationOptions({ data: "none" })).toEqual([]);
  // Spaces around a number are accepted. Zero, a fraction, trailing letters and empty text give
  // null.
  expect([" 12 ", "0", "1.5", "12a", ""].map(parsePositiveId)).toEqual([12, null, null, null, null]);
});

test("a limit names the ticket type that it is for, also where only its id comes back", async () => {
  // Has the type's id as a number and no name, so the name in the dialog has to come from the
  // event's own ticket types.
  const types = [{ id: 1, ticketTypeId: 204, isGuestTicket: 1, maxQuantity: 7 }];
  const before = ({ answerWith }: Network) =>
    answerWith("GET /api/event/101/inventory-delegation", { data: [{ id: 5, attributes: { name: "Radio", types } }] });
  await openScreen(PAGE, { before });
  await press("Edit the limit of Student");
  await within(await findDialog()).findByText("Student");
});
