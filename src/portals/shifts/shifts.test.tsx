import { act, screen, waitFor, within } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { changeLanguage } from "@/i18n/config";
import { queryClient } from "@/kernel/cache/query-client";
import { shiftClock } from "@/kernel/format/wall-clock";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { inductions } from "../../../local-api/artists/requests/inductions.ts";
import { DAY } from "../../../local-api/clock.ts";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { foodNeedsOf } from "../../../local-api/people/food-needs.ts";
import { lacksInduction } from "../../../local-api/people/inductions-done.ts";
import { availability } from "../../../local-api/people/offers.ts";
import { personOf } from "../../../local-api/people/person.ts";
import { offerShift, putOnShift, shiftsPageOf } from "../../../local-api/people/rota/staffing.ts";
import { placesOf } from "../../../local-api/people/shift-places.ts";
import { shifts } from "../../../local-api/people/shifts.ts";
import { toApiDay } from "../../../local-api/times.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";

const ANN = { person_kind: "crew" as const, person_id: 5 };
const BEN = { person_kind: "crew" as const, person_id: 4 };

test("the first to accept an offer gets the shift, although the answer is lost", async () => {
  const world = new World();
  const shift = shifts(world).find("5")!;
  const notes = "The back gate is locked: come by Dock Street";
  Object.assign(shift, { headcount_needed: 2, min_age: 18, skill: "Forklift licence", notes });
  offerShift(world, shift, [ANN, BEN]);
  const pageOf = (person: typeof ANN) => lastMessageTo(world, personOf(world, person)!.email!)!.link!.path;

  const { failNext } = await openScreen(pageOf(ANN), { as: "visitor", world });
  expect(await screen.findByRole("button", { name: "Accept" })).toHaveProperty("disabled", true);
  screen.getByText("Skill needed: Forklift licence");
  screen.getByText(notes);
  screen.getByRole("checkbox", { name: "I am 18 or older" }).click();
  failNext("POST /api/links", { status: 0, isCarriedOut: true });
  await press("Accept");
  await screen.findByText("The shift is yours. It's on your list below.");
  await screen.findByText("You took this shift");
  expect(placesOf(world, ANN).filter(({ shift_id }) => shift_id === 5)).toHaveLength(1);

  await openScreen(pageOf(BEN), { as: "visitor", world });
  await screen.findByText("Someone else took it");
});

test('a tap beside "Accept" turns no shift down', async () => {
  const world = new World();
  offerShift(world, shifts(world).find("5")!, [ANN]);
  await openScreen(shiftsPageOf(world, "101", ANN), { as: "visitor", world });
  await press("No thanks");
  const question = await findDialog();
  within(question).getByText(/\d\d:\d\d–\d\d:\d\d\. Only the team can offer it to you again\.$/);
  await press("Cancel", question);
  await press("No thanks");
  await press("Decline", await findDialog());
  await screen.findByText("You said no");
});

test("somebody gives a shift back, and says when they can work", async () => {
  const world = new World();
  await openScreen(shiftsPageOf(world, "101", { person_kind: "crew", person_id: 7 }), { as: "visitor", world });
  const held = () => placesOf(world, { person_kind: "crew", person_id: 7 }).map(({ status }) => status);
  expect(held()).toEqual(["confirmed", "invited"]);
  const calendar = screen.getByRole("link", { name: "Add all your shifts to your calendar" }).getAttribute("href")!;
  const { body } = await signIn(undefined, world).get(calendar.replace("/api/", ""));
  expect(body.match(/SUMMARY:/g)).toHaveLength(2);
  await press("Confirm");
  await waitFor(() => expect(held()).toEqual(["confirmed", "confirmed"]));
  const dayOfShift = screen.getAllByText(/^Can you work on /).at(-2)!;
  await choose(dayOfShift.textContent, "I can work");
  await fill({ [dayOfShift.textContent.replace("Can you work", "Start time").slice(0, -1)]: "23:00" });
  act(() => (document.activeElement as HTMLElement).blur());
  await screen.findByText(/^Your shift that day starts earlier/);
  await choose(dayOfShift.textContent, "I can't work");
  await screen.findByText(/^You still have a shift that day/);
  screen.getAllByRole("button", { name: "I can't make it" })[0]!.click();
  const question = await findDialog();
  within(question).getByText(/ 08:00–16:00/);
  await press("I can't make it", question);
  await waitFor(() => expect(held()).toContain("declined"));

  await press("Save", screen.getByRole("form", { name: "When you can work" }));
  await screen.findByText("Your days are saved.");
  expect(availability(world).all()).toMatchObject([{ person_id: 7, days: [{ can_work: false }] }]);
});

test("whoever can't work on a club night reads that they still have a shift in it after midnight", async () => {
  const world = new World();
  const person = { person_kind: "crew" as const, person_id: 7 };
  const day = shifts(world).find(placesOf(world, person).at(-1)!.shift_id)!.starts_at.slice(0, 10);
  for (const { shift_id } of placesOf(world, person)) {
    const night = shiftClock(day, { days: 1 });
    Object.assign(shifts(world).find(shift_id)!, { starts_at: `${night} 00:30:00`, ends_at: `${night} 06:00:00` });
  }
  await openScreen(shiftsPageOf(world, "101", person), { as: "visitor", world });
  const label = new RegExp(`^Can you work on .*\\b${Number(day.slice(8))}\\b`);
  await choose((await screen.findByText(label)).textContent, "I can't work");
  await screen.findByText(/^You still have a shift that day/);
});

test("days that somebody has chosen are still the same ones the next morning", async () => {
  const { world } = await openScreen("/my-shifts/demo", { as: "visitor" });
  const [first, second, third] = (await screen.findAllByText(/^Can you work on /)).map((label) => label.textContent);
  await choose(second!, "I can't work");
  world.clock.advance(DAY);
  await act(() => queryClient.refetchQueries());
  await waitFor(() => expect(screen.queryByText(first!)).toBeNull());
  await choose(third!, "I can work");
  await press("Save", screen.getByRole("form", { name: "When you can work" }));
  await screen.findByText("Your days are saved.");
  expect(availability(world).all()[0]!.days).toMatchObject([{ can_work: false }, { can_work: true }]);
});

test("a volunteer fails the induction test, passes it, and tells the kitchen what they can't eat", async () => {
  const world = new World();
  const kwame = { person_kind: "volunteer" as const, person_id: 2 };
  const { user, failNext } = await openScreen("/volunteer/demo", { as: "visitor", world });
  const answer = async (choice: string) => {
    await user.click(await screen.findByRole("radio", { name: choice }));
    await press("Send your answers");
  };
  expect(screen.queryByRole("button", { name: "I've read it" })).toBeNull();
  await answer("In the yard");
  await screen.findByText("Your last score was 0. You need 1 to pass.");
  expect(lacksInduction(world, "101", kwame)).toBe(true);
  failNext("POST /api/links", { status: 0, isCarriedOut: true });
  await answer("Behind the Quay Room bar");
  await screen.findByText(/may have been saved/);
  await press("Send your answers");
  await screen.findByText("You passed. Your score was 1.");
  expect(lacksInduction(world, "101", kwame)).toBe(false);

  const food = screen.getByRole("form", { name: "Your food needs" });
  await fill({ "What should the kitchen know?": "  " });
  expect(within(food).getByRole("button", { name: "Save" })).toHaveProperty("disabled", true);
  await fill({ "What should the kitchen know?": "Vegan, no nuts or sesame" });
  // The last "Save" of the page is for all that was filled in above it.
  await press("Save", screen.getByRole("form", { name: "When you can work" }));
  await screen.findByText("Thanks. The kitchen can see your food needs.");
  expect(foodNeedsOf(world, kwame)).toMatchObject({
    needs: ["vegan", "nut_allergy", "other"],
    from_application: false,
  });
});

test.each(["my-shifts", "volunteer"])(
  "whoever has read the briefing on %s before it was reworded reads it again",
  async (page) => {
    const world = new World();
    const [induction] = inductions(world).all((row) => row.eventId === "101");
    induction!.questions = [];
    let readings = 0;
    const get = () => `https://files.example.com/${++readings}/induction.pdf`;
    Object.defineProperty(induction, "url", { get });
    await openScreen(`/${page}/demo`, { as: "visitor", world });
    const button = /^I('ve| have) read/;
    await screen.findByRole("button", { name: button });
    induction!.briefing = "Wear a helmet on the loading dock.";
    await press(button);
    await screen.findByText(/^Someone else just changed this/);
    await screen.findByText(induction!.briefing);
    await press(button);
    await waitFor(() => expect(screen.queryByRole("button", { name: button })).toBeNull());
  },
);

test("whoever leads a team corrects and approves its hours, but not their own", async () => {
  const world = new World();
  const aidan = { person_kind: "crew" as const, person_id: 1 };
  const day = toApiDay(+world.now() - 2 * DAY);
  const shift = shifts(world).find("1")!;
  Object.assign(shift, { starts_at: `${day} 08:00:00`, ends_at: `${day} 16:00:00`, headcount_needed: 5 });
  const times = { status: "checked_out", checked_in_at: `${day} 08:00:00`, checked_out_at: `${day} 16:00:00` };
  putOnShift(world, shift, aidan, times);
  const yusuf = placesOf(world, { person_kind: "crew", person_id: 7 }).find(({ shift_id }) => shift_id === 1)!;
  Object.assign(yusuf, { ...times, status: "checked_in", checked_out_at: null });
  await openScreen(shiftsPageOf(world, "101", aidan), { as: "visitor", world });

  await press("Approve: Aidan Byrne");
  await screen.findByText("You can't approve your own hours. Ask another lead or the event team.");
  await press("Change these hours: Yusuf Karim");
  const dialog = await findDialog();
  await fill({ Reason: "Forgot to check out" });
  await press("Save", dialog);
  await press("Approve: Yusuf Karim");
  await screen.findByText("1 line approved, 8 h in total.");
});

test.each(["my-shifts", "volunteer"])("whoever comes back to %s reads where a shift has moved", async (page) => {
  const { world } = await openScreen(`/${page}/demo`, { as: "visitor" });
  const shown = async () => (await screen.findByText("Your shifts")).closest("section")!;
  await within(await shown()).findByText(/17:30–22:00/);
  const shift = shifts(world).find("3")!;
  shift.starts_at = shift.starts_at.replace("17:30", "16:45");
  vi.spyOn(Date, "now").mockReturnValue(Date.now() + 60_000);
  act(() => void window.dispatchEvent(new Event("visibilitychange")));
  await within(await shown()).findByText(/16:45–22:00/);
});

test.each(["my-shifts", "volunteer"])(
  "whoever reads %s in German is on a built-in team by its German name",
  async (page) => {
    const world = new World();
    shifts(world).find("3")!.department = "Stage";
    onTestFinished(() => changeLanguage("en-GB"));
    await openScreen(`/${page}/demo`, { as: "visitor", world });
    await act(() => changeLanguage("de"));
    expect(await screen.findAllByText(/\bBühne · /)).not.toEqual([]);
  },
);
