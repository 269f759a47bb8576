/*
 * Exercises incidents from two sides: through the rendered screen, and through direct calls to the
 * local API with a signed-in client. Both work on a World that holds the stored incidents,
 * messages and clock, so a test can prepare records first and check afterwards what was really
 * kept. The cases centre on alerts sent once, private details kept from those without the right,
 * and the timeline.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { SECOND } from "../../../local-api/clock.ts";
import { messagesOf } from "../../../local-api/outside/messages.ts";
import { incidents } from "../../../local-api/people/incidents.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";

const INCIDENTS = "/event/101/management/incidents";

test("a critical incident whose answer was lost is reported once, and alerts once", async () => {
  const { world, failNext, sent } = await openScreen(INCIDENTS);
  await press("Report an incident");
  const dialog = await findDialog();
  // Submitting the empty form first shows the complaint about the summary. The next attempt shows
  // that severity has no default and must be picked.
  await press("Report incident", dialog);
  await within(dialog).findByText("Say what happened.");
  await fill({ "What happened?": "Smoke backstage", "People involved": "Jo, 34" }, dialog);
  await press("Report incident", dialog);
  await within(dialog).findByText("Required");
  await press("Critical", dialog);
  await choose("Type", "Something else", dialog);
  await fill({ "Enter your own type": "Dry ice" }, dialog);
  // The request is carried out but its answer never arrives, so the form shows an error although
  // the incident already exists.
  failNext("POST /api/event/101/incidents", { status: 0, isCarriedOut: true });
  await press("Report incident", dialog);
  await within(dialog).findByRole("alert");
  await press("Report incident", dialog);
  await screen.findByText("Incident reported. The people who need to know have been alerted.");
  // Two requests went out, yet the check below finds a single record: the second attempt must be
  // recognised as the same report.
  expect(sent("POST /api/event/101/incidents")).toHaveLength(2);
  expect(incidents(world).all(({ summary }) => summary === "Smoke backstage")).toMatchObject([
    { severity: "critical", category: "Dry ice", people_involved: "Jo, 34" },
  ]);
  const alerts = messagesOf(world).all(({ subject }) => subject.includes("Smoke"));
  // As many different recipients as messages means that nobody was told twice. An empty list would
  // pass here too, but the subject check further down needs at least one alert.
  expect(new Set(alerts.map(({ to }) => to)).size).toBe(alerts.length);
  await screen.findByText("Dry ice");
  expect(alerts[0]?.subject).toBe("Incident: Smoke backstage (Winter Lights: Opening Night)");
});

test("the oldest of many incidents is found in the log while it is open", async () => {
  const world = new World();
  const [oldest] = incidents(world).all(({ eventId }) => eventId === "101");
  // The seeded incident is given an open status and a summary of its own, so it can be told apart
  // from the 24 closed ones added after it.
  incidents(world).change(oldest!.id, { status: "responding", summary: "A gate is stuck" });
  for (let count = 0; count < 24; count++)
    incidents(world).create({ ...oldest!, summary: `Spilt drink ${count}`, status: "closed" });
  await openScreen(INCIDENTS, { world });
  await screen.findByText("A gate is stuck");
});

test("a producer's edit leaves what is written about people, and private incidents closed", async () => {
  const world = new World();
  const clamp = incidents(world).change("6", { people_involved: "Jo, 34" });
  // A sensitive copy under another id, which the producer's list must not show.
  incidents(world).add({ ...clamp, id: "7", summary: "Theft", sensitive: true });
  const { user } = await openScreen(INCIDENTS, { as: USERS.producer, world });
  await user.click(await screen.findByText("A lighting bar has a loose clamp"));
  expect(screen.queryByText("Theft")).toBeNull();
  const drawer = await findDialog();
  expect(within(drawer).queryByText(/Jo, 34/)).toBeNull();
  await press("Edit", drawer);
  await fill({ "Where did it happen?": "Boiler Room" }, await findDialog());
  await press("Save", await findDialog());
  await within(drawer).findByText("Details changed");
  // The producer never received the text about people, so the edit must leave it out of the
  // request. Sending it empty would have erased it.
  expect(incidents(world).find("6")).toMatchObject({ location: "Boiler Room", people_involved: "Jo, 34" });
});

test("an incident is followed to its end on its timeline", async () => {
  const { world, user } = await openScreen(INCIDENTS);
  await user.click(await screen.findByText("A lighting bar has a loose clamp"));
  const drawer = await findDialog();
  await fill({ "What has happened since?": "Clamp replaced" }, drawer);
  // Closing with an unsent note brings up a question. After "Stay" the text is still there, and
  // the next press sends it.
  await press("Close", drawer);
  await press("Stay");
  await press("Add an update", drawer);
  // The selector accepts only elements inside a list item, so the words in the note field cannot
  // pass for the timeline entry.
  await within(drawer).findByText("Clamp replaced", { selector: "li *" });
  await press("Ask Orin what to do", drawer);
  await screen.findByText(/Orin is looking at this/);
  // The suggestion is due some time after the request, so the world's clock is moved on by five
  // seconds instead of waiting.
  world.clock.advance(5 * SECOND);
  await within(drawer).findByText("Orin suggested what to do next");
  await press("Mark resolved", drawer);
  await screen.findByText("Incident resolved.");
  await within(drawer).findByText("Changed to Resolved");
  // With hidden set, rows outside the accessibility tree count as well. Without it, a row merely
  // covered by the open drawer could look as if it had left the list.
  await waitFor(() => expect(screen.queryByRole("row", { name: /loose clamp/, hidden: true })).toBeNull());
});

test("what was written about people is gone from an incident's history too, once it is removed", async () => {
  const { world, post, patch, get } = signIn();
  await patch("event/101/incidents/6", {
    people_involved: "Jo, 34",
    expected_version: incidents(world).find("6")!.version,
  });
  const { body } = await get("event/101/intelligence/versions/incident/6");
  // Makes sure the history did hold the text, so that the empty result after the removal means
  // something.
  expect(JSON.stringify(body)).toContain("Jo, 34");
  await post("event/101/incidents/6/remove-personal-details");
  expect((await get("event/101/intelligence/versions/incident/6")).data).toEqual([]);
});

test("the first report is its reporter's, whoever handles the incident", async () => {
  const { post } = signIn();
  const { data } = await post("event/102/incidents", { summary: "Fight at the bar", assigned_to_name: "Ravi Patel" });
  // The entry's actor is the signed-in user, not the name given in assigned_to_name.
  expect(data.timeline).toMatchObject([{ kind: "reported", actor_name: "Mara Lindqvist" }]);
});

test("an incident that becomes serious alerts once", async () => {
  const { world, post, patch } = signIn();
  const { data } = await post("event/101/incidents", { summary: "Smoke at the bar", severity: "low" });
  const alerts = () => messagesOf(world).all(({ subject }) => subject.includes("Smoke")).length;
  expect(alerts()).toBe(0);
  await patch(`event/101/incidents/${data.id}`, { severity: "critical" });
  // The count after the rise from low to critical is kept, because the number of recipients
  // depends on the seeded data.
  const told = alerts();
  expect(told).toBeGreaterThan(0);
  // Still serious, and changed in another field too, but the alert has already gone out, so the
  // count must stay the same.
  await patch(`event/101/incidents/${data.id}`, { severity: "high", location: "Foyer" });
  expect(alerts()).toBe(told);
});
