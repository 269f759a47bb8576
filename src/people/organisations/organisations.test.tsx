/*
 * Runs the outside-teams screen against a local API whose state lives in a World, and checks both
 * what the screen shows and what that state holds afterwards. The tests cover giving passes, the
 * page link and its letter, editing a quota, who may look, and what is said when no team can be
 * chosen. Where a test needs special data it changes the World before the screen opens, so that
 * the first load sees it already.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { messagesOf } from "../../../local-api/outside/messages.ts";
import { organisations } from "../../../local-api/people/organisations.ts";
import { passes, passGroups } from "../../../local-api/people/passes.ts";
import { USERS } from "../../../local-api/seed.ts";
import { createApi } from "../../../local-api/server.ts";
import { World } from "../../../local-api/world.ts";

const TEAMS = "/event/101/management/outside-teams";

test("a press team gets 10 passes and the page on which it names its people", async () => {
  const { world, user } = await openScreen(TEAMS);
  await press("Add an organisation");
  await fill({ Name: "Tidewater Radio", "Contact's name": "Ana Sol", "Contact's email": "ana@tidewater.example" });
  await press("Add an organisation", await findDialog());
  await user.click(await screen.findByText("Tidewater Radio"));
  await press("Give them passes", await findDialog());
  const form = await findDialog();
  await choose("Pass type", "Press", form);
  await fill({ "How many passes?": "10" }, form);
  await press("Give passes", form);
  await screen.findByText("Passes given");
  const drawer = await findDialog();
  await within(drawer).findByText("10 passes need names");

  await press("Make a link", drawer);
  const address = await within(drawer).findByText(/\/organisation\//);
  // The group is looked up by the organisation's name, which shows that giving passes also made a
  // group of that name; its id is needed for the request below.
  const [group] = passGroups(world).all(({ name }) => name === "Tidewater Radio");
  const people = [{ request_key: "1", person_name: "Lou Reeve", role: "Reporter", email: "lou@tidewater.example" }];
  // Plays the outside team: it posts straight to the API, using the path of the address that the
  // drawer has just shown. A wrong link would therefore fail here.
  await createApi(world).request(`/api/links${new URL(address.textContent!).pathname}/people`, {
    method: "POST",
    headers: { "Content-Type": "application/json" },
    body: JSON.stringify({ group_id: Number(group!.id), people }),
  });
  // A person named from outside starts out pending, and takes the organisation's name from the
  // group.
  expect(passes(world).all(({ group_id }) => group_id === Number(group!.id))).toMatchObject([
    { person_name: "Lou Reeve", role: "Reporter", organisation: "Tidewater Radio", approval: { status: "pending" } },
  ]);
  // Nothing here reloads the drawer, so the name has to reach it without a step by the user. With
  // 1 of 10 passes named, 9 are left.
  await within(drawer).findByText("Lou Reeve");
  await within(drawer).findByText("9 passes need names");

  await press("Edit", drawer);
  await fill({ "Contact's email": "anna@tidewater.example" }, await findDialog());
  // The warning appears before anything is saved, and names the old address rather than the one
  // just typed.
  await within(await findDialog()).findByText(/^Links sent to ana@tidewater.example stop working/);
});

test("a link that lost its answer goes out anew once the contact's address was corrected", async () => {
  const { world, user, failNext } = await openScreen(TEAMS);
  // A function rather than a list, because the messages have to be read anew on every retry of
  // waitFor.
  const sentTo = () => messagesOf(world).all(({ subject }) => subject.startsWith("Name your people"));
  await user.click((await screen.findAllByText("Quayside Security"))[0]!);
  const drawer = await findDialog();
  // The request does its work but the screen gets no answer, so one letter is out although sending
  // looks failed.
  failNext("/link/send", { status: 0, isCarriedOut: true });
  await press("Email the page link", drawer);
  await waitFor(() => expect(sentTo()).toHaveLength(1));
  await press("Edit", drawer);
  await fill({ "Contact's email": "right@quayside.example" }, await findDialog());
  await press("Save", await findDialog());
  // Two dialogs are open while the form lies over the drawer. Waiting for one makes sure that the
  // save is through and that the next press lands in the drawer.
  await waitFor(() => expect(screen.getAllByRole("dialog")).toHaveLength(1));
  await press("Email the page link", await findDialog());
  // Looks at the latest letter. Had the second press merely repeated the first request, the last
  // one would still be addressed to the old contact.
  await waitFor(() => expect(sentTo().at(-1)?.to).toBe("right@quayside.example"));
});

test("a new quota keeps the pass type and the cut-off", async () => {
  const cutoff_at = "2030-01-02 12:00:00";
  const world = new World();
  // The cut-off is set before the screen opens, so the form starts from it and could lose it on
  // saving.
  passGroups(world).change("1", { cutoff_at });
  const { user } = await openScreen(`${TEAMS}?organisation=1`, { world });
  const drawer = await findDialog();
  await press(/More actions.*Severn Gazette/, drawer);
  await user.click(await screen.findByRole("menuitem", { name: "Edit" }));
  within(await findDialog()).getByLabelText("Pass type of new passes");
  await fill({ "How many passes?": "6" }, await findDialog());
  await press("Save", await findDialog());
  // Only the quota was typed, so the other two values must come back from the form unchanged.
  await waitFor(() => expect(passGroups(world).find("1")).toMatchObject({ quota: 6, credential_id: 1014, cutoff_at }));
  await within(drawer).findByText("1 of 6 passes have names · 5 left");
});

test("only who runs the event sees organisations, also by a link to one", async () => {
  const { world } = await openScreen(`${TEAMS}?organisation=1`, { as: USERS.crew });
  await screen.findByText("Organisations are for the event's organisers");
  // Checked after the notice has appeared; on a screen still loading, the name would be missing in
  // any case. queryByText gives null where getByText would throw.
  expect(screen.queryByText(organisations(world).find("1")!.name)).toBeNull();
});

test.each([
  ["arrivals?view=bookings", "Book a delivery"],
  ["kit?view=orders", "Order for a team"],
  ["licences?view=outside-teams", "Ask for a file"],
])("at %s, whoever has only archived teams to choose from reads what to do first", async (section, action) => {
  const world = new World();
  // Archives every team in place, so teams exist but none can be chosen. An empty list would not
  // test that difference.
  for (const team of organisations(world).all()) team.archived = true;
  await openScreen(`/event/101/management/${section}`, { world });
  await press(action);
  await within(await findDialog()).findByText("Add outside teams to the event first.");
});
