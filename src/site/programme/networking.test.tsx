/*
 * Tests the networking page: meeting places and times, booked meetings, and the questions and
 * polls of a Q&A board. Most tests act on the screen and then read the local API's world, or
 * change that world first to play a colleague or the audience. Two need no screen, since they
 * check plain functions: counting meeting times, and reading the server's words for a question's
 * status.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { findItem } from "../../../local-api/sales/ledger.ts";
import { attendeeProfiles, meetingPlaces, meetings, meetingTimes } from "../../../local-api/site/networking.ts";
import { ask, qaBoards, qaPolls, qaQuestions, votePoll } from "../../../local-api/site/programme/qa.ts";
import { USERS } from "../../../local-api/seed.ts";
import { countTimes } from "../meeting-times";
import { QaBoard } from "./networking";

const PAGE = "/event/101/management/networking";

// Only whole meetings count: 120 minutes hold six of 20, and 50 minutes hold two with 10 left
// over. An end before the start, a span that is too short and a missing start all give 0.
test.each([
  ["10:00", "12:00", 20, 6],
  ["10:00", "10:50", 20, 2],
  ["12:00", "10:00", 20, 0],
  ["10:00", "10:10", 20, 0],
  ["", "10:10", 20, 0],
])("from %s to %s fit meetings of %i minutes: %i", (from, to, minutes, count) => {
  expect(countTimes({ from, to, minutes })).toBe(count);
});

test("twenty tables and a morning of meeting times are added, each once although an answer is lost", async () => {
  const { world, failNext } = await openScreen(PAGE);
  await press("Add place");
  const place = await findDialog();
  // Both fields are wrong at once, a name of spaces and one table too many, so that both messages
  // have to appear together.
  await fill({ Name: "  ", "Number of tables": "201" }, place);
  await press("Add place", place);
  await within(place).findByText("Enter a name for this place.");
  within(place).getByText("Enter a whole number from 1 to 200.");
  await fill({ Name: "Long hall", "Number of tables": "20" }, place);
  // The place is added but the answer is lost. Pressing again must finish without adding a second
  // one, which the count of places named "Long hall" checks.
  failNext("POST /api/event/101/networking/places", { status: 0, isCarriedOut: true });
  await press("Add place", place);
  await within(place).findByText(/may have been/);
  await press("Add place", place);
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  await screen.findByText("20 tables");
  expect(meetingPlaces(world).all(({ name }) => name === "Long hall")).toHaveLength(1);

  // Counted beforehand because the world may already hold times; the check is on the six that are
  // added.
  const before = meetingTimes(world).all().length;
  await press("Add times");
  await press("Add 6 meeting times", await findDialog());
  await screen.findByText("6 meeting times added.");
  expect(meetingTimes(world).all()).toHaveLength(before + 6);
});

test("a place keeps the tables that booked meetings need", async () => {
  const { world } = await openScreen(PAGE);
  // Gives the place an accepted meeting, so that it can't go down to no tables.
  meetings(world).change("2", { status: "accepted", time_id: 1, place_id: 1 });
  await press("More actions: Gallery tables");
  (await screen.findByRole("menuitem", { name: "Edit" })).click();
  const dialog = await findDialog();
  await fill({ "Number of tables": "0" }, dialog);
  await press("Save", dialog);
  // Either 1 or 2 is accepted as the lowest number in the message; what matters is that 0 is
  // refused.
  await within(dialog).findByText(/Enter a whole number from [12] to 200/);
});

test("a meeting is called off with a reason, and both hear of it", async () => {
  const { world } = await openScreen(`${PAGE}?view=meetings`);
  const { name, ticket_id } = attendeeProfiles(world).find("1")!;
  // Looks inside the table row that names the place, since the pattern would match the menu button
  // of any other row too.
  await press(/^More actions/, (await screen.findByText("Gallery tables")).closest("tr")!);
  (await screen.findByRole("menuitem", { name: "Cancel meeting" })).click();
  const dialog = await findDialog();
  within(dialog).getByText(new RegExp(name));
  await fill({ "Reason (optional)": "The gallery is closed" }, dialog);
  await press("Cancel meeting", dialog);
  await waitFor(() => expect(meetings(world).find("1")?.status).toBe("cancelled"));
  // The address is found by way of the profile's ticket and its holder, and the typed reason has
  // to be part of the message.
  expect(lastMessageTo(world, findItem(world, ticket_id)!.holder.email)?.text).toContain("The gallery is closed");
});

test("a question that the server calls approved, rejected or pending is shown, hidden or waits", () => {
  // Null stands for a question without a status and is expected to wait, like "pending".
  // "published" is a second word for shown.
  const words = ["approved", "published", "rejected", "pending", "answered", null];
  const board = { id: 1, questions: words.map((status, place) => ({ id: place + 1, status })) };
  // Matched to the words above by position, so a word added there needs its result at the same
  // place here.
  const stands = ["shown", "shown", "hidden", "waiting", "answered", "waiting"];
  expect(parse(QaBoard, board).questions.map(({ status }) => status)).toEqual(stands);
});

test("questions wait for the moderator, and a poll runs among them", async () => {
  const { world } = await openScreen(`${PAGE}?view=qa`);
  await press("Show: Will you play the one about the ferry?");
  await waitFor(() => expect(qaQuestions(world).find("3")?.status).toBe("shown"));
  // Asked straight in the world, as the audience would, while the moderator has the page open.
  ask(world, qaBoards(world).find("1")!, "<b>Encore?</b>", null);
  await press("Start: Which verse do we write first?");
  // The button's new name shows that the poll has started; the votes are cast after that.
  await screen.findByRole("button", { name: "End: Which verse do we write first?" });
  votePoll(world, qaPolls(world).find("1")!, "a", 2);
  votePoll(world, qaPolls(world).find("1")!, "a", 1);

  await press("Presenter view");
  const presenter = await findDialog();
  await within(presenter).findByText("How do you know that a song is finished?");
  await press("Next question", presenter);
  await within(presenter).findByText("Do you start with the words or the tune?");
  // Going on to the next question is expected to mark the one before it as answered on the server
  // too, not just to change what is shown.
  expect(qaQuestions(world).find("2")?.status).toBe("answered");
});

test("a poll that a colleague has changed meanwhile is saved once that is known", async () => {
  const { world } = await openScreen(`${PAGE}?view=qa`);
  await press("Edit");
  const dialog = await findDialog();
  // Changed after the form was opened, so the form still holds the older version when it is saved.
  qaPolls(world).change("1", { question: "Theirs?", version: 5 });
  await fill({ Question: "Mine?" }, dialog);
  await press("Save", dialog);
  await press("Keep my changes", dialog);
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  // Keeping one's own changes overwrites the colleague's text on top of version 5, which makes 6.
  expect(qaPolls(world).find("1")).toMatchObject({ question: "Mine?", version: 6 });
});

test("whoever doesn't manage the event sees the set-up, wherever the address leads", async () => {
  await openScreen(`${PAGE}?view=meetings`, { as: USERS.readOnly });
  // Waiting for the set-up first gives the two checks for missing elements a loaded page to look
  // at.
  await screen.findByText("Meeting places");
  expect(screen.queryByRole("tab", { name: "Meetings" })).toBeNull();
  expect(screen.queryByRole("button", { name: "Add place" })).toBeNull();
});
