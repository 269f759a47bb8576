/*
 * Tests the team pages of a brand, an event and a tour on the rendered screen, against a local API
 * whose data lives in a `World`. A test opens an address, works the page as a user would, and
 * checks the text on it or what the world holds afterwards, such as whether a token is still
 * accepted. Where a `world` is handed to `openScreen` again, the new screen starts from what
 * earlier steps changed. The last two tests call the team rules directly, without a screen.
 */
import { screen, waitFor, within } from "@testing-library/react";
import userEvent, { type UserEvent } from "@testing-library/user-event";
import { expect, test } from "vitest";
import { choose, findDialog, openScreen, press, rowOf } from "@/test/screen";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { USERS } from "../../../local-api/seed.ts";
import { joinTeam, permissions, roleOn } from "../../../local-api/teams.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";
import { membersOf, withJustInvited } from "./team-rules";
import type { Invitation, Person } from "../team-service";

/**
 * The menu entry is looked for on the whole screen and not within the row, so only one menu may be
 * open at a time.
 */
async function act(user: Pick<UserEvent, "click">, row: string, action: string) {
  await press(/More actions/i, await rowOf(row));
  await user.click(await screen.findByRole("menuitem", { name: action }));
}

/**
 * Takes a path as well as a full address, since only what follows `token=` is kept. Without a
 * token the result is undefined, and accepting then fails the test by its status.
 */
const tokenOf = (address = "") => address.split("token=")[1];
/**
 * Signs in as the same person each time and returns the status: 200 if the token let them in, 409
 * if it no longer does.
 */
const accept = async (world: World, token: string | undefined) =>
  (await signIn({ id: "62" }, world).post("team-invitations/accept", { token })).status;

test("somebody is invited, accepts, gets another role and is removed", async () => {
  const { user, world, failNext } = await openScreen("/brand/10/team");
  await press("Add Team Member");
  const dialog = await findDialog();
  await user.type(within(dialog).getByRole("textbox"), "Ewan@door.example, a@b ");
  await screen.findByText("Please enter a valid email address.");
  await user.type(within(dialog).getByRole("textbox"), ".example ");
  await user.type(within(dialog).getByRole("textbox"), "mara@lanternhall.example ");
  await screen.findByText(/^This person is on the team already/);
  // Takes out the address that was refused for being on the team already, before the form is sent.
  await user.clear(within(dialog).getByRole("textbox"));
  // Nobody can be invited as an owner, even by an owner; the form says how to get there instead.
  expect(screen.queryByRole("radio", { name: /Owner/ })).toBeNull();
  screen.getByText(/To do so, invite them as an admin, and change their role to Owner once they have joined\.$/);
  await user.click(screen.getByRole("radio", { name: /^Curator/ }));
  // Only the next request fails, so the error shows at the form first, and pressing the button
  // again sends the same values successfully.
  failNext("POST /api/team-invitations", { status: 422, fields: { emails: "Not today" } });
  await press("Send Invitation");
  await within(dialog).findByText("Not today");
  await press("Send Invitation");
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());

  await act(user, "a@b.example", "Cancel");
  await press("Cancel Invitation", await findDialog());
  await waitFor(() => expect(screen.queryByText("a@b.example")).toBeNull());
  // One of the two invitations was cancelled and the other wasn't, so the same person is refused
  // with the first token and let in with the second.
  expect(await accept(world, tokenOf(lastMessageTo(world, "a@b.example")?.link?.path))).toBe(409);
  expect(await accept(world, tokenOf(lastMessageTo(world, "ewan@door.example")?.link?.path))).toBe(200);

  // The last name stands first in this search, so the row is found through `reversedName`. The
  // same world is passed on, because the invitation was accepted in it.
  const later = await openScreen("/brand/10/team?search=price+ewan", { world });
  await act(later.user, "Ewan Price", "Edit");
  await later.user.click(await screen.findByRole("radio", { name: /^Door Staff/ }));
  await press("Save");
  await screen.findByText("Role changed");
  within(await rowOf("Ewan Price")).getByText("Door Staff");
  await act(later.user, "Ewan Price", "Remove");
  await press("Remove", await findDialog());
  // The search is still set, so the empty table speaks of the search and not of a team without
  // members.
  await screen.findByText("No members match your current search");
});

test("whose invitation is taken back after a lost answer can be invited again", async () => {
  const { user, world, failNext } = await openScreen("/brand/10/team");
  async function invite() {
    await press("Add Team Member");
    const dialog = within(await findDialog());
    await userEvent.type(dialog.getByRole("textbox"), "ewan@door.example ");
    await userEvent.click(dialog.getByRole("radio", { name: /^Curator/ }));
    await press("Send Invitation");
  }
  // The server carries the request out but the answer is lost, so the invitation exists although
  // the form can't tell.
  failNext("POST /api/team-invitations", { status: 0, isCarriedOut: true });
  await invite();
  await screen.findByText(/may have been saved/);
  await press("Cancel");
  // The form still holds unsent values, so closing it asks once more.
  await press("Leave", await findDialog());
  await act(user, "ewan@door.example", "Cancel");
  await press("Cancel Invitation", await findDialog());
  await waitFor(() => expect(screen.queryByText("ewan@door.example")).toBeNull());
  // The same address and role as before must make a new invitation. Were the write taken for a
  // repeat of the first, the token would belong to the cancelled one and the last line would get
  // 409.
  await invite();
  await rowOf("ewan@door.example");
  expect(await accept(world, tokenOf(lastMessageTo(world, "ewan@door.example")?.link?.path))).toBe(200);
});

test("an admin can't touch the owner or become one, and the filter follows a role's only holder", async () => {
  const { user } = await openScreen("/brand/10/team", { as: USERS.admin });
  // `mayEdit` is false for an owner when the viewer isn't one, which leaves the row without a
  // menu.
  expect(within(await rowOf("Mara Lindqvist")).queryByRole("button")).toBeNull();
  await act(user, "Callum Reid", "Edit");
  await user.click(await screen.findByRole("radio", { name: /^Stats/ }));
  expect(screen.queryByRole("radio", { name: /^Owner/ })).toBeNull();
  await press("Save");
  // The placeholder counts the people of the filtered role. No filter was set at first, so the low
  // number shows that it moved to Stats along with Callum, the only holder of his former role.
  await screen.findByPlaceholderText("Search 3 members...");
  await press("Add Team Member");
  await screen.findByText(/ If they have left for good, contact Kestrune support\.$/);
});

test("a role that nobody here can give still shows as its holder's", async () => {
  const { user } = await openScreen("/brand/10/team?search=yasmin");
  await act(user, "Yasmin Haddad", "Edit");
  // Marketing isn't among the roles that can be given, so this radio is the one that `rolesFor`
  // adds.
  expect(await screen.findByRole("radio", { name: "Marketing" })).toHaveProperty("checked", true);
});

test("an event's team shows where inherited roles come from, and changes only its own", async () => {
  // The search matches email addresses too, and so brings up one member inherited from the brand
  // and one of the event's own.
  await openScreen("/event/102/team?search=door.example");
  const inherited = within(await rowOf("Jonas Weber"));
  inherited.getByText("From Brand");
  expect(inherited.queryByRole("button")).toBeNull();
  within(await rowOf("Ewan Price")).getByRole("button");
});

test("whoever invites somebody of the brand to an event reads which role theirs takes the place of", async () => {
  const { user } = await openScreen("/event/102/team");
  await press("Add Team Member");
  const dialog = within(await findDialog());
  // A function, because the text has to be looked up again after each step.
  const replaced = () => dialog.queryByText(/^Jonas Weber is on this team already, as Door Staff\. Here, the role/);
  await user.type(dialog.getByRole("textbox"), "mara@lanternhall.example ");
  expect(dialog.queryByText(/on this team already, as/)).toBeNull();
  await user.type(dialog.getByRole("textbox"), "jonas@door.example ");
  expect(replaced()).toBeTruthy();
  // Inviting him with the role that he already has replaces nothing, so the note goes away.
  await user.click(dialog.getByRole("radio", { name: /^Door Staff/ }));
  expect(replaced()).toBeNull();
});

test("a promoter is invited with a commission structure", async () => {
  const world = new World();
  // Has to be switched on before the screen opens, as the commission field depends on it.
  world.brands.change("10", { flagEnablePromoterCommission: true });
  const { user, sent } = await openScreen("/event/101/team", { world });
  await press("Add Team Member");
  await user.type(within(await findDialog()).getByRole("textbox"), "kit@street.example ");
  // Whatever the label reads, the request below must carry the role `promoter`.
  await user.click(screen.getByRole("radio", { name: /^Varivuvi/ }));
  await choose("Commission", "Street team (10% of each ticket)");
  await press("Send Invitation");
  await screen.findByText("Invitation sent");
  const attributes = { eventId: 101, role: "promoter", commission: { mode: "structure", structure_id: 1 } };
  // `toMatchObject` ignores further attributes, but the array's length must fit, so this also
  // proves that a single request was sent.
  expect(sent("POST /api/team-invitations")).toMatchObject([{ data: { attributes } }]);
});

test("a regenerated promoter link kills the old one, and a deactivated one refuses until it is enabled", async () => {
  const { world } = await openScreen("/brand/10/team");
  await press("Invite Promoters");
  const field = await screen.findByLabelText<HTMLInputElement>(/Send a unique link/);
  // Kept now, because the field shows the new token after regenerating.
  const old = tokenOf(field.value);
  await press("Regenerate");
  // The first press only opens the question; this one, inside the dialog, confirms it.
  await press("Regenerate", await screen.findByRole("dialog", { name: "Are you sure?" }));
  await screen.findByText("Link regenerated");
  expect(await accept(world, old)).toBe(409);

  await press("Deactivate");
  await screen.findByText(/This link is deactivated/);
  // The field is read anew here and below. It is the same token both times: refused while the link
  // is off, accepted once it is on again.
  expect(await accept(world, tokenOf(field.value))).toBe(409);
  await press("Enable");
  // The button's label changes back only when the link has been read again, so the token isn't
  // tried too early.
  await screen.findByRole("button", { name: "Deactivate" });
  expect(await accept(world, tokenOf(field.value))).toBe(200);
});

test("whoever was let into a tour gets another role there, or is removed from it", async () => {
  const { user, world } = await openScreen("/tour/20/team?search=sasha");
  // Reads the role on one of the tour's events, which shows that a change on the tour reaches
  // them. As a function it sees the world as it is at each call.
  const roleOf = () => roleOn(world, "61", "event", "102");
  expect(roleOf()).toBe("admin");
  await act(user, "Sasha Ivanova", "Edit");
  await user.click(await screen.findByRole("radio", { name: /^Door Staff/ }));
  await press("Save");
  await waitFor(() => expect(roleOf()).toBe("staff"));
  await act(user, "Sasha Ivanova", "Remove");
  await screen.findByText(/remove Sasha Ivanova from your tour\? They’ll only be able to open events/);
  await press("Remove", await findDialog());
  // A tour's team keeps former members in the list, so the row stays and only its note changes.
  within(await rowOf("Sasha Ivanova")).getByText("Not on the team");
  expect(roleOf()).toBeUndefined();
});

test("whoever removes a promoter reads what they stay as, or that their link earns them nothing more", async () => {
  const world = new World();
  world.brands.change("10", { flagEnablePromoterCommission: true });
  // Both are promoters of the event. One of them is also a curator on the brand's team and so
  // stays after a removal, while the other doesn't.
  for (const id of [USERS.curator.id, "62"]) joinTeam(world, id, "event", "101", "promoter");
  joinTeam(world, "62", "tour", "20", "promoter");
  // Collects the lines below the question and cancels, so nobody is removed and the next person
  // can be asked about in the same world.
  async function questionAbout(name: string) {
    await act(userEvent, name, "Remove");
    const dialog = within(await findDialog());
    const lines = dialog.getAllByRole("listitem").map(({ textContent }) => textContent);
    await press("Cancel");
    return lines;
  }
  await openScreen("/event/101/team", { world });
  // Whoever stays through another team isn't told about the link, so this is the only line.
  expect(await questionAbout("Amara Diallo")).toEqual(["They stay on it as Curator, through the brand's team."]);
  const earnsNothing =
    "Their link still sells tickets, but from now on it earns them commission only where they're still on a team. Let them know.";
  expect(await questionAbout("Ewan Price")).toEqual([earnsNothing]);
  await openScreen("/tour/20/team?search=ewan", { world });
  // A tour has no commission tenant, yet the line is the same, because `questionFor` lets a tour's
  // promoters through as well.
  expect(await questionAbout("Ewan Price")).toEqual([earnsNothing]);
});

test("whoever removes an admin is asked to end their webhooks and sales reports, unless they go on running the event", async () => {
  const world = new World();
  joinTeam(world, "62", "event", "101", "admin");
  const place = { scope: "event", scopeId: "101", role: "admin", enabled: true } as const;
  // Gives the brand's admin a role of his own on the event. Without it his role there would be
  // inherited and couldn't be removed; with it he stays an admin through the brand.
  permissions(world).create({ ...place, userId: USERS.admin.id });
  const { user } = await openScreen("/event/101/team", { world });
  // The things to stop come after the handover, so the last line tells whether there are any.
  async function lastLineAbout(name: string) {
    await act(user, name, "Remove");
    const line = within(await findDialog())
      .getAllByRole("listitem")
      .at(-1);
    await press("Cancel");
    return line?.textContent;
  }
  // Cards and form replies belong to a brand, so of the whole list an event's admin leaves these
  // three.
  expect(await lastLineAbout("Ewan Price")).toBe(
    "Stop these yourself, if they have any: sales report emails, webhooks and desk links.",
  );
  // He goes on managing through the brand, so all of the conditions for things to stop are false
  // and the handover is the last line.
  expect(await lastLineAbout("Tobias Okafor")).toBe("Hand over their open tasks and approvals.");

  await act(user, "Ewan Price", "Edit");
  // While the old role is still selected nothing is lost, so the hint appears only after another
  // one is chosen.
  expect(screen.queryByText(/^Delete the webhooks/)).toBeNull();
  await user.click(await screen.findByRole("radio", { name: /^Door Staff/ }));
  screen.getByText(/^Delete the webhooks that they added.* sales report emails\.$/);
});

test("whoever removes a brand's admin, or takes their rights, reads what would go on", async () => {
  const world = new World();
  // Written with a capital letter to show that the brand's address and the member's are compared
  // regardless of case.
  world.brands.change("10", { email: "Tobias@lanternhall.example" });
  const { user } = await openScreen("/brand/10/team", { world });
  await act(user, "Tobias Okafor", "Remove");
  const lines = within(await findDialog()).getAllByRole("listitem");
  expect(lines.map(({ textContent }) => textContent)).toEqual([
    "Hand over their open tasks and approvals, and the sign-in to payment accounts that they connected.",
    "Stop these yourself, if they have any: payment cards, recurring payments to them, sales report emails, website form replies, webhooks and desk links.",
    "Their email address is in the brand's details. Put another one there.",
  ]);
  await press("Cancel");

  // Gives undefined once the hint is gone, which the last step relies on.
  const hint = () => screen.queryByText(/Stop these yourself/)?.textContent;
  await act(user, "Tobias Okafor", "Edit");
  await user.click(await screen.findByRole("radio", { name: /^Stats/ }));
  // Stats may still see gross revenue, so sales reports aren't named; with Door Staff, below, they
  // are.
  expect(hint()).toMatch(/^Delete the webhooks.* if they have any: website form replies\.$/);
  await user.click(screen.getByRole("radio", { name: /^Door Staff/ }));
  expect(hint()).toMatch(/ if they have any: sales report emails and website form replies\.$/);
  await user.click(screen.getByRole("radio", { name: /^Owner/ }));
  // An owner manages just as an admin does, so nothing would go on without permission.
  expect(hint()).toBeUndefined();
});

test("an event's own people stand before those of its tour and brand, each by role", () => {
  // Has only the fields that `membersOf` reads. All permissions can share one id, as the order
  // doesn't depend on it.
  const person = (firstName: string, role: string, scope: string) =>
    ({ firstName, lastName: "", permissions: [{ id: "1", role, scope, enabled: true }] }) as Person;
  // Listed almost in reverse, so the expected order can't come from the input.
  const people = [
    person("Brand owner", "owner", "brand"),
    person("Tour admin", "admin", "tour"),
    person("Door", "staff", "event"),
    person("Stats", "stats", "event"),
  ];
  const names = membersOf({ scope: "event", id: "1" }, people).map(({ name }) => name);
  // Distance comes before role: both of the event's own people precede the tour's admin, although
  // an admin ranks higher. Among those two, Stats ranks before Door Staff.
  expect(names).toEqual(["Stats", "Door", "Tour admin", "Brand owner"]);
});

test("an invitation that the server doesn't list yet stands first, in place of an earlier one", () => {
  // The first address differs from the invited one by a space and a capital letter and has another
  // role, so its row is replaced. The second has the same address and role and keeps its row.
  const listed = [
    { id: "1", email: " Ann@post.example", role: "stats", status: "pending" },
    { id: "2", email: "bo@post.example", role: "admin", status: "pending" },
  ] as Invitation[];
  // The new row has no id yet and stands first; the one with id 2 is the listed row, not a second
  // copy.
  expect(withJustInvited(listed, { emails: ["ann@post.example", "bo@post.example"], role: "admin" })).toMatchObject([
    { id: "", email: "ann@post.example", role: "admin" },
    { id: "2" },
  ]);
});
