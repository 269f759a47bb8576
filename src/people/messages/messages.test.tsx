/*
 * Checks the messages from two sides. The first tests call the audience functions directly and
 * compare what they return. The others open a screen against the local API, press and type as a
 * user would, and then look at the screen or into the records of that world. Where the number of
 * messages matters, it is counted in the records, because the screen alone wouldn't show that one
 * went out twice.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { messagesOf } from "../../../local-api/outside/messages.ts";
import { messages } from "../../../local-api/people/messages/messages.ts";
import { shiftPlaces } from "../../../local-api/people/shift-places.ts";
import { USERS } from "../../../local-api/seed.ts";
import { AudienceOptions, audienceToRequest, defaultAudienceGroup, type AudienceSelection } from "./audience";

const MESSAGES = "/event/101/management/messages";

// Each row names a case, the part of the selection that matters and the whole request. An empty
// list is kept for volunteers but dropped for a form's statuses and answers, and departments
// without an entry make no group at all. The last row is written press first, yet comes out as
// shifts, collaborators, press: the order is that of the code, not of the selection.
test.each<[string, Partial<AudienceSelection>, object]>([
  ["volunteers of any status", { volunteers: [] }, { groups: [{ source: "volunteers", statuses: [] }] }],
  ["no department ticked", { departments: [], crew: true }, { groups: [{ source: "crew" }] }],
  ["the whole rota", { rota: { day: null, teams: [] } }, { groups: [{ source: "shifts" }] }],
  [
    "a question without answers",
    { forms: { formId: "7", statuses: ["new"], question: "size", answers: [] } },
    { groups: [{ source: "forms", form_id: 7, statuses: ["new"] }] },
  ],
  [
    "the order of the groups, and who is left out",
    { press: ["approved"], collaborators: [], rota: { day: "2026-07-04", teams: ["Stewards"] }, exclude: ["crew/1"] },
    {
      groups: [
        { source: "shifts", day: "2026-07-04", departments: ["Stewards"] },
        { source: "collaborators", roles: [] },
        { source: "press", statuses: ["approved"] },
      ],
      exclude: ["crew/1"],
    },
  ],
])("the request for %s", (_, selection, request) => {
  // The empty exclude list comes first, so that a row's own list replaces it. As the whole object
  // is compared, a request that carried an empty exclude list would fail.
  expect(audienceToRequest({ exclude: [], ...selection })).toEqual(request);
});

test("volunteers start with those who come, where any do, and the rota with today's or the next shifts", () => {
  // Builds options from the statuses alone, with one person in each, and returns what the group
  // starts with.
  const volunteersOf = (...statuses: string[]) => {
    const options = parse(AudienceOptions, { volunteers: statuses.map((status) => ({ status, people: 1 })) });
    return defaultAudienceGroup("volunteers", options).volunteers;
  };
  // Of confirmed and completed only the first is among the known statuses, so it alone is ticked.
  expect(volunteersOf("applied", "confirmed")).toEqual(["confirmed"]);
  // Without anybody confirmed the list is empty, which stands for volunteers of every status.
  expect(volunteersOf("applied")).toEqual([]);

  const options = parse(AudienceOptions, { shiftDays: ["2026-07-03", "2026-07-05", "2026-07-06"] });
  // The four days are one before all shifts, one between two of them, one with shifts of its own
  // and one after the last. They give the first day, the next one, the day itself and the last.
  const dayOn = (today: string) => defaultAudienceGroup("rota", options, today).rota?.day;
  expect(["2026-07-01", "2026-07-04", "2026-07-05", "2026-07-09"].map(dayOn)).toEqual([
    "2026-07-03",
    "2026-07-05",
    "2026-07-05",
    "2026-07-06",
  ]);
});

test("the stewards get a message that Orin has drafted, and who joins after the check is asked about first", async () => {
  const { world, user } = await openScreen(MESSAGES);
  await press("New message");
  await user.click(await screen.findByRole("checkbox", { name: /^People on the rota/ }));
  const dialog = await findDialog();
  // The rota starts with a single day when it is switched on, so the day has to be widened before
  // the stewards of all shifts are counted.
  await choose("Day", "Every day", dialog);
  await user.click(await within(dialog).findByRole("checkbox", { name: "Stewards" }));
  await user.click(within(dialog).getByRole("checkbox", { name: "Text message" }));
  // Waiting for this sentence waits for the new count; the note on the next line comes from the
  // same preview and can be read at once.
  await within(dialog).findByText("2 people get this (2 by email, 0 by text)");
  within(dialog).getByText("1 person replied STOP to your texts, so they won't get a text message.");

  await fill(
    { "Email message": "Gates at six", "Ask Orin for a draft": "tell the stewards the gates open 30 minutes early" },
    dialog,
  );
  await press("Draft it for me", dialog);
  // The s flag lets the dot run over line breaks, as the greeting and the sentence may stand in
  // different paragraphs.
  const draft = /^Hello.*The gates open 30 minutes early\./s;
  await within(dialog).findByDisplayValue(draft);
  await fill({ "Ask Orin for a draft": "lunch is at noon" }, dialog);
  await press("Draft it for me", dialog);
  const second = /^Hello.*Lunch is at noon\./s;
  await within(dialog).findByDisplayValue(second);
  // Undo goes round in a ring of three texts. From the second draft it steps back to the first and
  // to the typed words, then comes to the second draft again and once more to the first. The test
  // ends on the draft about the gates, which the letters are searched for below.
  for (const earlier of [draft, "Gates at six", second, draft]) {
    await press("Undo", dialog);
    await within(dialog).findByDisplayValue(earlier);
  }
  await press("Check before sending to 2 people", dialog);

  // Copies a steward's place on the shift for person 5 after the check has counted two people, so
  // that the audience grows between checking and sending.
  const [place] = shiftPlaces(world).all(({ shift_id, person_id }) => shift_id === 4 && person_id === 3);
  shiftPlaces(world).create({ ...place!, person_id: 5 });
  await press("Send to 2 people");
  // The first press sends nothing: it brings the new number, and only the second one, with 3 on
  // the button, sends.
  await within(await findDialog()).findByText(/changed since you checked. It now goes to 3 people/);
  await press("Send to 3 people");
  await screen.findByText("Sending to 3 people");
  // The letters are looked for only once the world's clock has moved on by five seconds.
  world.clock.advance(5000);
  const letters = messagesOf(world).all(({ text }) => !!text?.includes("gates open 30 minutes early"));
  expect(letters).toHaveLength(3);
  // A placeholder left unfilled would fail here, as its brace is no word character.
  expect(letters.every(({ text }) => /^Hello \w+,/.test(text!))).toBe(true);
});

test("a show-day message goes out as a text, too, until it is taken back", async () => {
  await openScreen("/event/101/management/now-and-next");
  await press("Message people");
  await screen.findByRole("checkbox", { name: /^All crew/ });
  const dialog = await findDialog();
  // A function, so that the box is found and read afresh after each step.
  const isText = () => within(dialog).getByRole<HTMLInputElement>("checkbox", { name: "Text message" }).checked;
  await press("Pause for the weather", dialog);
  await within(dialog).findByDisplayValue(/^Weather pause: stay where you are/);
  expect(isText()).toBe(true);
  // The ready-made text ticked the channel as well, so one Undo has to take back both.
  await press("Undo", dialog);
  await waitFor(() => expect(isText()).toBe(false));
});

// Runs once with each value of sendsNamedOnly, which is passed on to the screen; the steps and
// what is expected are the same.
test.each([false, true])(
  "a ready-made message can be sent once its blanks are filled in (named fields only: %s)",
  async (sendsNamedOnly) => {
    const { user } = await openScreen("/event/101/management/now-and-next", { sendsNamedOnly });
    await press("Message people");
    await user.click(await screen.findByRole("checkbox", { name: /^All crew/ }));
    const dialog = await findDialog();
    await press("Running late", dialog);
    // With blanks still in the text this press doesn't lead on to sending, but names both of them.
    await press("Check before sending to 8 people", dialog);
    await within(dialog).findAllByText("Fill in [Stage or area] and [number].");

    await fill({ "Email message": "Hello" }, dialog);
    await press("first name", dialog);
    // The keyboard types into whatever has the focus, so the test waits until the field has it
    // again. The words that follow also show that the cursor stands behind the placeholder.
    await waitFor(() => expect(document.activeElement).toBe(within(dialog).getByDisplayValue("Hello {first_name}")));
    await user.keyboard(", we run late");
    await within(dialog).findByDisplayValue("Hello {first_name}, we run late");
  },
);

test("whoever writes to one day's shifts reads so before the message goes", async () => {
  const { user } = await openScreen(MESSAGES);
  await press("New message");
  await user.click(await screen.findByRole("checkbox", { name: /^People on the rota/ }));
  await fill({ "Email subject": "Park behind the hall", "Email message": "The front is closed." }, await findDialog());
  await press(/^Check before sending to/);
  // No day is chosen in this test: the digit in the brackets comes from the one with which the
  // rota starts.
  await screen.findByText(/^Who: People on the rota \(.*\d.*\)$/);
});

test("whoever writes to all groups reads that the outside teams, such as the caterer, don't hear of it", async () => {
  await openScreen(MESSAGES);
  await press("New message");
  // The note is there before any group is ticked.
  await screen.findByText(/^Outside teams, such as caterers, are in none of these groups\./);
});

test("a message whose answer was lost goes out once, also when its sender goes back and checks again", async () => {
  const { world, user, failNext } = await openScreen(MESSAGES);
  await press("New message");
  await user.click(await screen.findByRole("checkbox", { name: /^All crew/ }));
  await fill({ "Email subject": "Park behind the hall", "Email message": "The front is closed." }, await findDialog());
  await press("Check before sending to 8 people");
  // Has to be set before the press. The server carries the request out, but the sender's side gets
  // no answer, so the message exists although the dialog can't say so.
  failNext("POST /api/event/101/messages", { status: 0, isCarriedOut: true });
  await press("Send to 8 people");
  await screen.findByText(/We got no answer/);
  // Going back and checking again leaves the content as it was, so the second send has to be taken
  // for the first one repeated.
  await press("Back to the message", await findDialog());
  await press("Check before sending to 8 people");
  await press("Send to 8 people");
  await screen.findByText("Sending to 8 people");
  // Two records here would mean that the crew got the message twice.
  expect(messages(world).all(({ subject }) => subject === "Park behind the hall")).toHaveLength(1);
});

test("a message whose answer was lost, but which its sender sees in the list, goes out a second time", async () => {
  const { world, user, failNext } = await openScreen(MESSAGES);
  const sent = () => messages(world).all(({ subject }) => subject === "Doors held");
  // Writes the same words each time, so that the two messages can't be told apart by their
  // content.
  async function write() {
    await press("New message");
    await user.click(await screen.findByRole("checkbox", { name: /^All crew/ }));
    await fill({ "Email subject": "Doors held", "Email message": "10 more minutes." }, await findDialog());
    await press("Check before sending to 8 people");
  }
  await write();
  failNext("POST /api/event/101/messages", { status: 0, isCarriedOut: true });
  await press("Send to 8 people");
  await screen.findByText(/We got no answer/);
  // Each button belongs to the dialog that is open at that moment, so the dialog is looked up anew
  // for each press.
  for (const button of ["Back to the message", "Cancel", "Leave"]) await press(button, await findDialog());
  // The text in the list shows the sender that the message did go out. Writing it again after that
  // is meant as a new message, unlike a repeated send from the same form.
  await screen.findByText("10 more minutes.");
  expect(sent()).toHaveLength(1);
  await write();
  await press("Send to 8 people");
  await screen.findByText("Sending to 8 people");
  expect(sent()).toHaveLength(2);
});

test("a scheduled message is cancelled before it goes out", async () => {
  const { world } = await openScreen(MESSAGES);
  const scheduled = () => messages(world).all(({ status }) => status === "scheduled");
  expect(scheduled()).toHaveLength(1);
  await press(/Doors open/);
  await press("Cancel message", await findDialog());
  // The same label stands on two buttons: the first press asks for confirmation, the second gives
  // it in the dialog found then.
  await press("Cancel message", await findDialog());
  await screen.findByText("Message cancelled");
  await waitFor(() => expect(scheduled()).toHaveLength(0));
});

test("the crew reads what was sent, and can't write", async () => {
  await openScreen(MESSAGES, { as: USERS.crew });
  // Waits for the list first; otherwise the button might be missing only because nothing had
  // loaded yet.
  await screen.findByRole("list", { name: "Messages" });
  expect(screen.queryByRole("button", { name: "New message" })).toBeNull();
});
