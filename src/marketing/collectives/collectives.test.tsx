/*
 * Runs the collectives screens and their API against a local server kept in memory. Some tests
 * work through the screen and check what was sent, others call the API as different users. Where a
 * test needs both, it signs in first and hands `api.world` to the screen, so that the two share
 * one set of data.
 */
import { screen, waitFor } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { members } from "../../../local-api/marketing/collectives/records.ts";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { madeUpCustomer } from "../../../local-api/sales/customers.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";

const { email } = USERS.promoter;

// One long path on purpose: each step needs what the one before it left behind, from the new
// collective to its last history entry.
test("a collective is created, and who accepts its invitation can be given another role", async () => {
  const api = signIn(USERS.owner);
  const { user, sent } = await openScreen("/collectives", { world: api.world });
  await press("Create collective");
  await fill({ Name: " Night Owls " }, await findDialog());
  await press("Create collective", await findDialog());
  await press("Invite member");
  // The spaces around the name are gone, and the fields left empty aren't sent.
  expect(sent("POST /api/collectives")).toEqual([{ name: "Night Owls" }]);
  await fill({ Email: email }, await findDialog());
  await press("Send invitation");
  await screen.findByText(`Invitation sent to ${email}`);

  // The token is known only from the link in the message, so it is cut out of that address.
  const token = lastMessageTo(api.world, email)?.link?.path.split("token=")[1];
  // The owner is signed in here, but the invitation went to another email, so it is refused. The
  // refusal doesn't use the token up: the invited user's attempt on the next line succeeds.
  expect((await api.post("collective-invitations/accept", { token })).status).toBe(422);
  expect((await api.as(USERS.promoter).post("collective-invitations/accept", { token })).status).toBe(200);

  // The page still has the member as invited, so its first change is a stale one.
  await user.click(screen.getAllByRole("button", { name: /^More actions/ }).at(-1)!);
  await user.click(await screen.findByText("Change role"));
  await user.click(await screen.findByRole("radio", { name: /Administrator/ }));
  await press("Save");
  // Answers the conflict that the stale change meets; the change then goes through with the role
  // chosen before.
  await press("Keep my changes");
  await screen.findByText("Role changed");
  await user.click(screen.getByRole("tab", { name: "History" }));
  // The history tab is opened for the first time after the change, and shows the actor, the member
  // and both roles.
  await screen.findByText("Mara Lindqvist changed Ines Ferreira from Member to Administrator");
  expect(screen.getByText("Ines Ferreira joined")).toBeTruthy();
});

test("a collective takes a host's invitation up from its list", async () => {
  await openScreen("/collectives/1/deployments");
  await press("Accept");
  await screen.findByText("Deployment started");
  // Waits, because the badge goes away only when the list has been refreshed after the answer.
  await waitFor(() => expect(screen.queryByText("Needs your answer")).toBeNull());
});

// Covers a code that isn't found, a code that is, and the terms sent with the invitation.
test("a host looks a code up before it invites, for a share of its sales", async () => {
  const { sent } = await openScreen("/event/102/collectives");
  await press("Invite a collective");
  await fill({ "Invite code": "nothing" }, await findDialog());
  await press("Look up");
  await screen.findByText(/No collective has this code/);
  // Typed in lower case, whereas other tests here send the same code in capitals; the lookup finds
  // the collective either way.
  await fill({ "Invite code": "harbour7" }, await findDialog());
  await press("Look up");
  await choose("Commission", "Percentage of sales");
  await fill({ Percentage: "10" }, await findDialog());
  await press("Send invitation");
  await screen.findByText("Collective invited");
  await screen.findByText(/10%/);
  // The code goes out as typed, and the base is "net" although the test never chose one.
  expect(sent("POST /api/events/102/collective-engagements")).toEqual([
    { code: "harbour7", commission_type: "percentage", commission_value: 10, commission_base: "net" },
  ]);
});

// A figure keeps its meaning only between the two flat types. Taking 10 percent over as an amount
// of 10, or 2 per ticket as 2 percent, would silently change the terms.
test("a percentage doesn't turn into an amount, also by way of no commission", async () => {
  await openScreen("/collectives/1/deployments");
  await press("Engage a host");
  const dialog = await findDialog();
  // A function, so that each check reads the field as it is at that moment.
  const figure = () => dialog.querySelector<HTMLInputElement>("[name=commissionValue]")!.value;
  await choose("Commission", "Percentage of sales", dialog);
  await fill({ Percentage: "10" }, dialog);
  await choose("Commission", "Flat amount per ticket", dialog);
  expect(figure()).toBe("");
  await fill({ Amount: "2" }, dialog);
  await choose("Commission", "Flat amount per order", dialog);
  // Kept, as both flat types hold an amount of money.
  expect(figure()).toBe("2");
  // "No commission" lies between the amount and the percentage, and the old 2 must not come back
  // through it.
  await choose("Commission", "No commission", dialog);
  await choose("Commission", "Percentage of sales", dialog);
  expect(figure()).toBe("");
});

test("whoever can answer for the side that is asked hears of it", async () => {
  const api = signIn(USERS.owner);
  const admin = madeUpCustomer(1).email;
  // Read anew at each check, since the latest message changes as the test goes on.
  const path = () => lastMessageTo(api.world, admin)?.link?.path;
  // The administrator gets no message for this invitation. Once member 771 has been made an
  // ordinary member, the next one does reach the administrator, with a link to the collective's
  // deployments.
  await api.post("events/102/collective-engagements", { code: "HARBOUR7" });
  expect(path()).toBeUndefined();
  members(api.world).change("771", { role: "collective_member" });
  await api.post("events/103/collective-engagements", { code: "HARBOUR7" });
  expect(path()).toBe("/collectives/1/deployments");
});

test("only the side that was asked can accept, and the last owner stays", async () => {
  const api = signIn(USERS.owner);
  const accept = { action: "accept" };
  // The same engagement and the same user as in the accepted call below, but through the host's
  // path: the side that is asked decides, not who is signed in.
  expect((await api.post("events/105/collective-engagements/783/respond", accept)).status).toBe(422);
  // For a user who gets no access to the collective, the answer is 404 and not a refusal of the
  // action.
  expect((await api.as(USERS.stats).post("collectives/1/engagements/783/respond", accept)).status).toBe(404);
  expect((await api.post("collectives/1/engagements/783/respond", accept)).data).toMatchObject({ status: "active" });
  // Member 771 is the last owner, so the change to administrator is refused even though an owner
  // asks for it.
  expect((await api.patch("collectives/1/members/771", { role: "collective_admin", version: 1 })).status).toBe(422);
});

// An event can be reached both by its own engagement and by that of its brand, and one ticket must
// not count under both.
test("a collective that sells for a brand and for one of its events is paid once for each sale", async () => {
  const api = signIn(USERS.owner);
  const terms = { commission_type: "percentage", commission_value: 10, commission_base: "net" };
  await api.post("collectives/1/engagements", { host_type: "brand", host_id: "10", ...terms });
  api.world.clock.advance(1000);
  // Picks the engagement whose link leads to the event that the purchase below is made for.
  const [seller] = (await api.get("collectives/1/engagements")).data.filter((row: { promoterLink?: string }) =>
    row.promoterLink?.includes("winter-lights"),
  );
  const { pathname, search } = new URL(seller.promoterLink);
  const buyer = { firstName: "Ada", lastName: "Byron", email: "ada@post.example", "tickets-202": "1" };
  // Buys one ticket through the promoter link itself; its query string is kept because it is what
  // ties the sale to the collective.
  await api.app.request(pathname + search, { method: "POST", body: new URLSearchParams(buyer) });
  const soldBy = async (host: string) =>
    (await api.get(`${host}/collective-engagements`)).data.find((row: { status: string }) => row.status === "active")
      .aggregate.ticketsSold;
  // Read after the purchase, in spite of the name. The event has sales and the brand has none,
  // which shows that the sale wasn't counted a second time.
  const before = await soldBy("events/101");
  expect([before > 0, await soldBy("brands/10")]).toEqual([true, 0]);
});
