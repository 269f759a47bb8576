/*
 * Runs the feedback section against a local imitation of the server and checks both what is on
 * screen and what that server has stored. Most tests open a screen, act on it by visible labels
 * and then read the records of the same `World`. Two work without a screen: one gives `stageOf` a
 * table of times, the other gives `toSurveyChanges` a set of rows. Stored surveys are held by
 * reference and read again after later steps, so those checks rely on the world changing its
 * records in place.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { surveys } from "../../../local-api/workspace/feedback/surveys.ts";
import { tasks } from "../../../local-api/workspace/tasks.ts";
import { World } from "../../../local-api/world.ts";
import { FeedbackSurvey, stageOf, type FeedbackQuestion } from "./feedback";
import { newQuestion, toSurveyChanges } from "./survey-changes";

const FEEDBACK = "/event/101/management/feedback";
const cardOf = (name: string) => screen.findByRole("heading", { name });

test("the standard survey starts for both audiences, and where only the first succeeds, the other is offered again", async () => {
  const { world, user, failNext } = await openScreen(FEEDBACK);
  await screen.findByText("A rating of each of your 4 stages");
  await user.click(screen.getByRole("switch", { name: /Also ask ticket holders/ }));
  // The refused request is the one for the first audience. `create` goes through the audiences in
  // turn and stops at a failure, so the second is never asked for and the stored list stays empty.
  failNext("POST /api/event/101/feedback/surveys", { status: 403 });
  await press("Use the standard survey");
  await screen.findByText("Only the event's owners, admins and producers can change surveys.");
  const made = () => surveys(world).all(({ eventId }) => eventId === "101");
  expect(made()).toEqual([]);

  // Nothing was made the first time, so this sends both audiences again, and they are stored in
  // the order in which they were sent.
  await press("Use the standard survey");
  await cardOf("Ticket holders who didn't come");
  expect(made().map(({ audience }) => audience)).toEqual(["attended", "missed"]);
  // The second Delete button belongs to the second survey. Once that is gone its audience has no
  // survey, which brings back the offer to set one up.
  await user.click(screen.getAllByRole("button", { name: "Delete" })[1]!);
  await press("Delete", await findDialog());
  await screen.findByRole("button", { name: "Set it up" });
});

test("questions are written, and the survey is scheduled and stopped", async () => {
  const { world, user } = await openScreen(FEEDBACK);
  await press("Use the standard survey");
  await press("Edit questions");
  const editor = await findDialog();
  await press("Add a question", editor);
  // Looked up once, while the new question is the last list item, and kept, since the following
  // steps all work within it.
  const question = within(editor).getAllByRole("listitem").at(-1)!;
  await choose("Kind of answer", "Stars for each one", question);
  await press("Add something to rate", question);
  // Saving with a blank row is tried twice, as blank rows don't count: first with one unnamed
  // thing to rate, then with a single empty answer.
  await press("Save", editor);
  await within(question).findByText("Enter something to rate.");
  await choose("Kind of answer", "One answer from a list", question);
  await press("Add an answer", question);
  await press("Save", editor);
  await within(question).findByText("Enter at least two answers.");
  await fill({ Question: "Would you camp?" }, question);
  await press("Add an answer", question);
  await press("Add an answer", question);
  // The first text box is the question itself, hence `slice(1)`. Of the three answer rows the
  // middle one stays blank. It is dropped before keys are given out, so "Yes" and "No" get `own_1`
  // and `own_2` with no gap.
  const [yes, , no] = within(question).getAllByRole("textbox").slice(1) as HTMLInputElement[];
  await user.type(yes!, "Yes");
  await user.type(no!, "No");
  await press("Save", editor);
  await screen.findByText("Questions saved");
  // This object is checked again after scheduling and after stopping, without another lookup.
  const [survey] = surveys(world).all(({ eventId }) => eventId === "101");
  expect(survey?.questions.at(-1)).toMatchObject({
    label: "Would you camp?",
    options: [
      { key: "own_1", label: "Yes" },
      { key: "own_2", label: "No" },
    ],
  });

  await press("Schedule");
  const dialog = await findDialog();
  const confirm = within(dialog).getByRole<HTMLButtonElement>("button", { name: /^Schedule/ });
  // One value for each way to fail: below the range, above it, not whole, and empty. Each has to
  // keep the button disabled.
  for (const days of ["0", "61", "7.5", ""]) {
    await fill({ "How many days can people answer?": days }, dialog);
    expect(confirm.disabled).toBe(true);
  }
  // 60 is the highest number of days accepted, so the only thing left to refuse is the send time,
  // which lies before the event's end.
  await fill({ "How many days can people answer?": "60", "Send at (Europe/London)": "1 Nov 2026 10:00" }, dialog);
  await press(/^Schedule/, dialog);
  await within(dialog).findByText("Choose a time after the event.");
  await fill({ "Send at (Europe/London)": "1 Nov 2027 10:00" }, dialog);
  await press(/^Schedule/, dialog);
  // The eight questions are the seven of the standard survey and the one added above.
  await screen.findByText(/^Goes out .*, 10:00 · 8 questions$/);
  expect(survey).toMatchObject({ status: "scheduled", open_days: 60 });
  await press("Stop it");
  // Stopping asks for no confirmation, so the test only waits for the stored status to change
  // back.
  await waitFor(() => expect(survey?.status).toBe("draft"));
});

// Each row holds the send time in London, the closing time in UTC and the expected stage. The rows
// presuppose a clock between 11:30 and 12:30 on 20 January 2027: the second row is still ahead of
// it, the third already past.
test.each([
  ["", "", "draft"],
  ["2027-01-20 12:30", "", "scheduled"],
  ["2027-01-20 11:30", "2027-02-01 12:00:00", "open"],
  ["2027-01-01 12:00", "2027-01-15 12:00:00", "closed"],
])("under a status of the platform's own, a survey sent at '%s' and closed at '%s' is %s", (sent, closed, stage) => {
  // No timezone is given, so `stageOf` falls back on the zone passed as its second argument.
  // "live" isn't among its known stages, which makes the times decide.
  const survey = parse(FeedbackSurvey, { id: 1, status: "live", send_at_local: sent, closes_at: closed });
  expect(stageOf(survey, "Europe/London")).toBe(stage);
  // A known status wins over the times: even the row whose send time is still to come counts as
  // closed.
  expect(stageOf({ ...survey, status: "closed" }, "Europe/London")).toBe("closed");
});

test("a survey is offered for the morning after a new date that buyers don't know yet", async () => {
  const world = new World();
  // The end at 01:00 on 13 March belongs to the evening of the 12th. One day later at 10:00 gives
  // 13 March, 10:00, and not the 14th.
  const dates = { postponedStart: "2027-03-12 19:00:00", postponedEnd: "2027-03-13 01:00:00" };
  world.events.change("101", { flagPostponed: true, flagPostponedDateHidden: true, ...dates });
  await openScreen(FEEDBACK, { world });
  await screen.findByText(/at Sat 13 Mar, 10:00/);
  await press("Use the standard survey");
  await press("Schedule");
  await press(/^Schedule/, await findDialog());
  await waitFor(() => expect(surveys(world).all().at(-1)?.send_at_local).toBe("2027-03-13 10:00"));
});

// Both sides start from the same version. The colleague's change is stored first, so the save from
// the open editor meets a newer version and has to be settled by choice.
test("questions that a colleague has changed meanwhile aren't overwritten unseen", async () => {
  const { world, user } = await openScreen(FEEDBACK);
  await press("Use the standard survey");
  await press("Edit questions");
  const editor = await findDialog();
  await fill({ Introduction: "Tell us" }, editor);
  await press("Add a question", editor);
  await user.type(within(editor).getAllByLabelText("Question").at(-1)!, "Too loud?");
  const [survey] = surveys(world).all(({ eventId }) => eventId === "101");
  // `newQuestion` makes a key of its own for each question, so this one can't be mistaken for the
  // one just added in the editor.
  const theirs = { ...newQuestion(), label: "Too long?" };
  await signIn(USERS.producer, world).patch(`event/101/feedback/surveys/${survey!.id}`, {
    title: "Your night",
    questions: [...survey!.questions, theirs],
  });
  await press("Save", editor);
  await press("Keep my changes", editor);
  await screen.findByText("Questions saved");
  // The title comes from the colleague, who alone changed it, and the introduction from the
  // editor.
  expect(survey).toMatchObject({ title: "Your night", intro: "Tell us" });
  // Both added questions survive, the editor's before the colleague's.
  expect(survey!.questions.slice(-2).map(({ label }) => label)).toEqual(["Too loud?", "Too long?"]);
});

test("a survey's results lead to the answers, to their file and to the next event's plan", async () => {
  const { world, user } = await openScreen("/event/108/management/feedback");
  const rating = await screen.findByRole("region", { name: "How was Northlight Festival 11?" });
  expect(
    within(rating)
      .getAllByRole("progressbar")
      .map((bar) => bar.getAttribute("aria-label")),
  ).toEqual(["5 stars", "4 stars", "3 stars", "2 stars", "1 star"]);
  await press("Add the main points to the plan for next time");
  await waitFor(() => expect(screen.queryByText(/Orin can turn what people missed/)).toBeNull());
  // The tasks arrive in the next event, 105, and not in 108, whose results are on screen.
  expect(tasks(world).all(({ eventId }) => eventId === "105").length).toBeGreaterThan(0);

  await press("See answers");
  const dialog = await findDialog();
  await user.click(within(dialog).getByRole("tab", { name: "People who wouldn't recommend it" }));
  // Each score reads like "4 of 10", and `parseInt` takes the number in front. Those who wouldn't
  // recommend the event gave 6 or less. `getAllByText` throws when it finds nothing, so an empty
  // list can't pass, and `waitFor` tries again until the filtered answers are there.
  await waitFor(() =>
    expect(
      within(dialog)
        .getAllByText(/ of 10$/)
        .every((each) => Number.parseInt(each.textContent) <= 6),
    ).toBe(true),
  );
  await press("Close", dialog);
  await press("Download");
  await within(await findDialog()).findByText(/\d+ rows/);
  await press("Cancel", await findDialog());
});

test("who can't manage surveys reads the results without the answers", async () => {
  await openScreen("/event/108/management/feedback", { as: USERS.readOnly });
  await screen.findByText("Net Varivuvi Score");
  // Looking for absent buttons means something only after the results have loaded, which is why
  // the score is awaited first.
  expect(screen.queryByRole("button", { name: /See answers|Download|Delete|Set it up|Open it again/ })).toBeNull();
});

test("what was left blank isn't sent, and a standard question keeps its options", () => {
  const question: FeedbackQuestion = {
    key: "a",
    standard: null,
    type: "choice",
    label: " Tea? ",
    options: [],
    items: [],
  };
  // Covers the three cases of a row: one with a key keeps it, a blank one goes, and one without a
  // key gets the first free one. As `own_1` is taken, "No " becomes `own_2`, and its label is
  // trimmed.
  const own = [
    { key: "own_1", label: "Yes" },
    { key: "", label: " " },
    { key: "", label: "No " },
  ];
  // Its label is as blank as the dropped row above, yet it has to stay, because a standard option
  // takes its wording from its key.
  const standard = [{ key: "ill", label: "" }];
  const { questions } = toSurveyChanges({
    title: " ",
    intro: "",
    questions: [
      { ...question, options: own },
      { ...question, standard: "why_missed", options: standard },
    ],
  });
  expect(questions[0]).toMatchObject({ label: "Tea?", options: [own[0], { key: "own_2", label: "No" }] });
  expect(questions[1]?.options).toEqual(standard);
});
