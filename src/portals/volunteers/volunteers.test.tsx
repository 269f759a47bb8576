/*
 * Drives the public volunteer pages as a visitor would: the application form first, then a
 * volunteer's own page. The server side is the local API, whose records live in a World. A test
 * sets up its World before openScreen, or changes it while the screen is open to play somebody
 * else's edit. It then checks the texts on screen, the requests that sent lists, or the records
 * themselves. A lost answer is made with failNext and isCarriedOut: the server does the work while
 * the page gets status 0.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { appConfig } from "@/kernel/config";
import type { Network } from "@/test/network";
import { choose, fill, openScreen, press } from "@/test/screen";
import { datesOf } from "../../../local-api/artists/programme.ts";
import { DAY } from "../../../local-api/clock.ts";
import { placesOf } from "../../../local-api/people/shift-places.ts";
import { shifts, staffingOf } from "../../../local-api/people/shifts.ts";
import { volunteers } from "../../../local-api/people/volunteers.ts";
import {
  applicationOf,
  invitations,
  programmeOf,
  shiftRequests,
} from "../../../local-api/people/volunteers/records.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { toApiTime } from "../../../local-api/times.ts";
import { World } from "../../../local-api/world.ts";

const FORM = "/volunteer-application/demo";

test("a form that the server sends by itself is open", async () => {
  const { form } = (await signIn().get("links/volunteer-application/demo")).data;
  // The answer's data is the bare form, not an object that holds it under "form". It is set up in
  // before so that it is in place for the page's first read.
  const before = ({ answerWith }: Network) => answerWith("GET /api/links", { data: form as object });
  await openScreen(FORM, { as: "visitor", before });
  await screen.findByRole("button", { name: "Send your application" });
});

test("somebody under 18 applies once, although the answer is lost, with what their guardian says", async () => {
  const world = new World();
  // The event's country decides how a phone without a country code is read. With France, "06 12 34
  // 56 78" is stored as +33612345678, which the last check expects.
  world.events.find("101")!.venue!.country = "France";
  const { user, failNext, sent } = await openScreen(FORM, { as: "visitor", world });
  // Takes the first match, because the pattern for days fits one box per day and a query for a
  // single box would throw.
  const tick = async (name: string | RegExp) => user.click(screen.getAllByRole("checkbox", { name })[0]!);
  await fill({ "Full name": "Ada Fox", Email: " ada@fox.example " });
  await tick("I am under 18");
  await press("Send your application");
  await screen.findByText("Choose at least one day.");
  expect(screen.getAllByText("Tick this to apply.")).toHaveLength(3);
  expect(sent("POST /api/links")).toEqual([]);

  await fill({ "Parent or guardian's name": "Bo Fox", "Parent or guardian's phone": "06 12 34 56 78" });
  await tick("My parent or guardian agrees");
  await tick("I am old enough to volunteer");
  // Fits a day's label such as "Sat 1 Aug": three letters, a number, three letters.
  await tick(/^\w{3} \d+ \w{3}$/);
  await tick("Cloakroom");
  await tick("I agree to the privacy notice");
  expect(screen.getByRole("link", { name: "privacy notice" })).toHaveProperty("href", appConfig.PRIVACY_URL);
  await choose("Can you lift 15 kg?", "Yes");
  // The server stores this application although the page reads a failure, so the page can say no
  // more than that it may have been saved.
  failNext("POST /api/links", { status: 0, isCarriedOut: true });
  await press("Send your application");
  await screen.findByText(/may have been saved/);
  // The order of these sends matters. With food needs added, the form differs from the stored
  // application and is answered with "We already have". Emptied again, it equals the first send,
  // counts as a repeat of it and gets the thanks.
  await fill({ "Food needs": "Severe nut allergy" });
  await press("Send your application");
  await screen.findByText(/^We already have your application/);
  await fill({ "Food needs": "" });
  await press("Send your application");
  await screen.findByText("Thank you. We have your application and will email you.");

  // The address was typed with spaces around it and is found without them. toMatchObject also
  // compares an array's length, so this proves that the three sends left one volunteer.
  const found = volunteers(world).all(({ email }) => email === "ada@fox.example");
  expect(found).toMatchObject([{ full_name: "Ada Fox", status: "applied", role: "Cloakroom" }]);
  expect(applicationOf(world, found[0]!.id)).toMatchObject({
    answers: { lift: "Yes" },
    guardian: { name: "Bo Fox", phone: "+33612345678" },
  });
});

test("whoever applies while the event moves reads so, and offers to help on its new days", async () => {
  const { world, patch } = signIn();
  const { user, sent } = await openScreen(FORM, { as: "visitor", world });
  // A function, because the boxes change when the event moves. A list kept from before would hold
  // boxes of the old days.
  const days = () => screen.getAllByRole("checkbox", { name: /^\w{3} \d+ \w{3}$/ });
  await fill({ "Full name": "Ada Fox", Email: "ada@fox.example" });
  for (const name of ["I am old enough to volunteer", "I agree to the privacy notice"])
    await user.click(screen.getByRole("checkbox", { name }));
  await choose("Can you lift 15 kg?", "Yes");
  await user.click(days().at(-1)!);
  const moved = { startDate: "2090-03-01 20:00:00", endDate: "2090-03-01 23:00:00" };
  // The event moves after the form has loaded, so the box ticked above belongs to a day that the
  // event no longer has.
  await patch("events/101", { data: { attributes: moved } });
  await press("Send your application");
  await screen.findByText(/^Someone else just changed this/);
  // The first press ran into the change. This one goes by the new days, among which nothing is
  // ticked, so the form stops it before any POST.
  await press("Send your application");
  await screen.findByText("Choose at least one day.");
  expect(sent("POST /api/links")).toEqual([]);

  await user.click(days().at(-1)!);
  await press("Send your application");
  await screen.findByText(/^Thank you/);
  const [found] = volunteers(world).all(({ email }) => email === "ada@fox.example");
  // The moved event starts and ends on 1 March 2090, and the last box stands for that day. The day
  // ticked earlier must not be stored beside it.
  expect(applicationOf(world, found!.id).days).toEqual(["2090-03-01"]);
});

test("an application that has closed meanwhile isn't sent, and says so beside its button", async () => {
  const { user, world, sent } = await openScreen(FORM, { as: "visitor" });
  await fill({ "Full name": "Ada Fox", Email: "ada@fox.example" });
  for (const name of ["I am old enough to volunteer", "I agree to the privacy notice", /^\w{3} \d+ \w{3}$/])
    await user.click(screen.getAllByRole("checkbox", { name })[0]!);
  await choose("Can you lift 15 kg?", "Yes");
  // Closed on the server after the form was loaded, so the page can learn of it only by asking
  // again when the button is pressed.
  programmeOf(world, "101").state = "closed";
  await press("Send your application");
  // The search stays inside the form, so the same words elsewhere on the page wouldn't satisfy it.
  const form = screen.getByRole("button", { name: "Send your application" }).closest("form")!;
  await within(form).findByText(/^Applications to volunteer at .* are closed/);
  expect(sent("POST /api/links")).toEqual([]);
});

test("who was invited back finds what they said last time", async () => {
  const world = new World();
  const earlier = volunteers(world).all(({ eventId }) => eventId === "108")[0]!;
  // Ties somebody from event 108 to event 101. The invitation's id is the last part of the address
  // opened below.
  invitations(world).add({ id: "back", eventId: "101", volunteerId: earlier.id });
  await openScreen(`${FORM}/back`, { as: "visitor", world });
  // The lookup throws while the form is loading and the comparison fails until the name is filled
  // in; waitFor repeats both.
  await waitFor(() => expect(screen.getByLabelText(/^Full name/)).toHaveProperty("value", earlier.full_name));
});

test.each([
  ["last-summer", /^Applications to volunteer at Northlight Festival 11 are closed/],
  ["nobodys", /does not lead to an application form/],
])("the form %s says why nobody can apply", async (formKey, words) => {
  await openScreen(`/volunteer-application/${formKey}`, { as: "visitor" });
  await screen.findByText(words);
});

test("applications close on the event's own day, wherever it is read", async () => {
  const world = new World();
  world.events.find("101")!.timezone = "America/Los_Angeles";
  // Read as UTC. Los Angeles is seven hours behind in summer, so 06:59:59 on 1 August is 23:59:59
  // on 31 July there, and the page must name 31 Jul.
  programmeOf(world, "101").closes_at = "2090-08-01 06:59:59";
  await openScreen(FORM, { as: "visitor", world });
  await screen.findByText(/^Applications close on \w+ 31 Jul\.$/);
});

test("a volunteer confirms a shift, asks to drop it, and picks another", async () => {
  const world = new World();
  // Each shift gets a note, so whichever one is offered first below has one to show.
  for (const shift of shifts(world).all()) shift.notes = `Bring gloves to ${shift.role}`;
  await openScreen("/volunteer/demo", { as: "visitor", world });
  // Reads the places anew on each call, whatever their status. The demo page belongs to volunteer
  // 2.
  const held = () => placesOf(world, { person_kind: "volunteer", person_id: 2 }).map(({ status }) => status);
  const before = held().length;
  await press("I'll be there");
  await screen.findByText("Thanks, you're confirmed.");
  await press("Ask to drop");
  await fill({ "Note for the team": "My train leaves at ten" });
  await press("Send request");
  await screen.findByText("You asked to change this shift.");
  screen.getByText("Until the team agrees, the shift is yours.");
  const asked = shiftRequests(world).all(({ volunteer_id }) => volunteer_id === 2);
  expect(asked).toMatchObject([{ kind: "drop", status: "pending", note: "My train leaves at ten" }]);
  // Takes the request back, so the confirmed shift stays and the pick below adds one place to the
  // count from the start.
  await press("Withdraw");
  await screen.findByText("Request withdrawn.");

  const [pick] = await screen.findAllByRole("button", { name: /^Pick this shift/ });
  within(pick!.closest("li")!).getByText(/^Bring gloves/);
  pick!.click();
  await screen.findByText("The shift is yours.");
  expect(held()).toHaveLength(before + 1);
});

test("a volunteer whose answer is lost reads on their page that they are confirmed", async () => {
  const { failNext } = await openScreen("/volunteer/demo", { as: "visitor" });
  // Set after the page has loaded, so it hits the confirmation. The page then has to find out for
  // itself that the answer was stored.
  failNext("POST /api/links", { status: 0, isCarriedOut: true });
  await press("I'll be there");
  await screen.findByText("Thanks, you're confirmed.");
  expect(screen.queryByRole("button", { name: "I'll be there" })).toBeNull();
  expect(screen.queryByText(/may have been saved/)).toBeNull();
});

test("whoever takes a shift's last place, and gets no answer, reads that it is theirs", async () => {
  const world = new World();
  // Leaves one open place in each shift that had some: with 3 filled, 4 are needed. Full shifts
  // stay as they are, so any shift offered below is down to its last place.
  for (const shift of shifts(world).all())
    if (staffingOf(world, shift).open_places) shift.headcount_needed = staffingOf(world, shift).filled + 1;
  const { failNext } = await openScreen("/volunteer/demo", { as: "visitor", world });
  const [pick] = await screen.findAllByRole("button", { name: /^Pick this shift/ });
  failNext("POST /api/links", { status: 0, isCarriedOut: true });
  pick!.click();
  await screen.findByText("The shift is yours.");
  expect(screen.queryByText(/may have been saved/)).toBeNull();
});

test("a volunteer reads which parts of their page didn't load, and tries again", async () => {
  const before = ({ failNext }: Network) => {
    // Two requests fail for each part and later ones are answered, which lets "Try again" succeed.
    failNext("/day-sheet", { times: 2 });
    failNext("GET /api/links/my-shifts", { times: 2 });
  };
  await openScreen("/volunteer/demo", { as: "visitor", before });
  const daySheet = (await screen.findByText("Your day sheet")).closest("section")!;
  // Both failed parts offer this button, so the press is limited to the day sheet. Once that has
  // loaded, one button is left and the later press needs no limit.
  await press("Try again", daySheet);
  await within(daySheet).findByText("Your team leads");
  expect(screen.queryByRole("button", { name: "Send your answers" })).toBeNull();
  await press("Try again");
  await screen.findByRole("button", { name: "Send your answers" });
  expect(screen.queryByText(/^This didn't load/)).toBeNull();
});

test("nobody is asked to confirm or change yesterday's shift", async () => {
  const world = new World();
  const [place] = placesOf(world, { person_kind: "volunteer", person_id: 2 });
  // Counted back from the world's own start, so the shift is a day old whenever the test runs.
  shifts(world).find(place!.shift_id)!.starts_at = toApiTime(world.startedAt.getTime() - DAY);
  await openScreen("/volunteer/demo", { as: "visitor", world });
  // Waits for the shifts to show; on a page still loading, the check for absent texts would pass
  // without proving anything.
  await screen.findByText("Your shifts");
  expect(screen.queryByText(/^(Please confirm|I'll be there|Ask to )/)).toBeNull();
});

test("the days for which a volunteer applied stand on their page", async () => {
  const world = new World();
  applicationOf(world, "2").days = datesOf(world, "101").slice(-1);
  await openScreen("/volunteer/demo", { as: "visitor", world });
  const answers = (await screen.findAllByLabelText(/^Can you work on /)).map(({ textContent }) => textContent);
  expect(answers.slice(-2)).toEqual(["Not said", "I can work"]);
});

test("a volunteer sees a shift's new times before they say that they come", async () => {
  const { world } = await openScreen("/volunteer/demo", { as: "visitor" });
  const [place] = placesOf(world, { person_kind: "volunteer", person_id: 2 });
  const shift = shifts(world).find(place!.shift_id)!;
  // The old times must be on screen before the record changes, or the page might load the new ones
  // straight away.
  await screen.findAllByText(/17:30–22:00/);
  shift.starts_at = shift.starts_at.replace("17:30", "08:00");
  await press("I'll be there");
  await screen.findByText(/^Someone else just changed this/);
  await screen.findAllByText(/08:00–22:00/);
  // The first press confirms nothing, because it was made in view of the old times. The second,
  // with 08:00 on screen, counts.
  expect(place).toMatchObject({ status: "invited" });
  await press("I'll be there");
  await waitFor(() => expect(place).toMatchObject({ status: "confirmed" }));
});
