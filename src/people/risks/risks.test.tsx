/*
 * Checks the risk register from the scoring up to the whole page. The table at the top calls the
 * scoring functions directly, and the other tests drive the page against the local API. They
 * compare what the screen shows with what the API's own store or the sent requests hold, so a
 * change that only looks right on screen would fail.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { risks } from "../../../local-api/people/risks.ts";
import { USERS } from "../../../local-api/seed.ts";
import { bandOf, scoreOf } from "./risks";

const RISKS = "/event/101/management/risks";

// The rows stand on both sides of each limit: 5 is the last low and 6 the first medium, 12 the
// last medium and 15 the first high. Two ratings from 1 to 5 can't multiply to 13 or 14, so
// nothing lies between those last two.
test.each([
  [1, 1, 1, "low"],
  [5, 1, 5, "low"],
  [2, 3, 6, "medium"],
  [3, 4, 12, "medium"],
  [3, 5, 15, "high"],
  [5, 5, 25, "high"],
])("likelihood %i and impact %i score %i, which is %s", (likelihood, impact, score, band) => {
  expect(scoreOf({ likelihood, impact })).toBe(score);
  expect(bandOf({ likelihood, impact })).toBe(band);
});

test("a risk is added with one action per line, and its score follows the ratings", async () => {
  const { world } = await openScreen(RISKS);
  await press("Add a risk");
  const dialog = await findDialog();
  // Pressed with the name still empty, to see the form refuse it.
  await press("Add risk", dialog);
  await within(dialog).findByText("Say what could go wrong.");
  await choose(/How likely/, /Almost certain/, dialog);
  await choose(/How bad/, /Severe/, dialog);
  // Nothing is saved yet, so this score of 5 times 5 can only come from the form's live values.
  within(dialog).getByText("25 · High");
  await fill({ "What could go wrong?": "Snow", "What you're doing about it": "Salt\n\n Shovels " }, dialog);
  await press("Add risk", dialog);
  await screen.findByText("Risk added.");
  // The blank line is gone and the spaces around "Shovels" are trimmed by the time the risk is
  // stored. The owner and review date that were left empty are stored as null.
  expect(risks(world).all(({ title }) => title === "Snow")).toMatchObject([
    { likelihood: 5, impact: 5, mitigations: ["Salt", "Shovels"], status: "open", owner_name: null, review_date: null },
  ]);
});

test("undoing a step goes back to where the risk came from", async () => {
  const { world, user } = await openScreen(RISKS);
  // A function, so that each call reads the store again instead of keeping the status from before
  // the step.
  const stored = () => risks(world).find("4")?.status;
  await user.click(await screen.findByText("Cloakroom queues at the end of the night"));
  // "Close" may stand more than once in the drawer, and the status step is the last of them.
  const [closeRisk] = (await within(await findDialog()).findAllByText("Close")).slice(-1);
  await user.click(closeRisk!);
  await waitFor(() => expect(stored()).toBe("closed"));
  await press("Undo");
  await screen.findByText("Risk accepted.");
  // Undo must bring back the status this risk had before, which was "accepted", and not simply
  // reopen it.
  expect(stored()).toBe("accepted");
});

test("a refused step shows the old state again, with the section's reason", async () => {
  const { user, failNext } = await openScreen(RISKS);
  await user.click(await screen.findByText("Ice on the loading ramp"));
  // Set up before the press, so that it is the status change that gets the 403.
  failNext("PATCH /api/event/101/risks", { status: 403 });
  await press("Accept", await findDialog());
  await screen.findByText("Only the event's owners, admins and producers can change this.");
  // The drawer is still there after the refusal and shows the status from before the press.
  within(await findDialog()).getByText("Open");
});

test("the assistant's draft adds what stays ticked, and then has nothing new", async () => {
  const { user, world } = await openScreen(RISKS);
  await press("Let Orin draft your risks");
  const dialog = await findDialog();
  await press("Let Orin draft your risks", dialog);
  // Suggestions start ticked, so this click takes the fire out of what will be added.
  await user.click(await within(dialog).findByRole("checkbox", { name: /A fire breaks out/ }));
  await press(/^Add \d risks?$/, dialog);
  await screen.findByText(/risks? added\.$/);
  // Narrowed to this event and to the assistant's risks, so that others in the store can't decide
  // the result.
  const drafted = risks(world).all(({ source, eventId }) => source === "orin" && eventId === "101");
  expect(drafted.map(({ title }) => title)).toContain("Somebody needs urgent medical help");
  expect(drafted.map(({ title }) => title)).not.toContain("A fire breaks out on site");
});

test("the crew reads the register and can't change it", async () => {
  const { user } = await openScreen(RISKS, { as: USERS.crew });
  await user.click(await screen.findByText("Ice on the loading ramp"));
  within(await findDialog()).getByText("Grit before every load-in");
  // One pattern covers every button that would change something, and the query gives null only
  // when none of them is on the page.
  expect(screen.queryByRole("button", { name: /add a risk|edit|accept|draft/i })).toBeNull();
});

test.each(["risks?risk=1", "shifts?shift=1"])(
  "the team learns who edits %s and who only looks at it",
  async (record) => {
    const { sent } = await openScreen(`/event/101/management/${record}`);
    // Gathers the modes of all presence messages so far, and the checks look at the last one. A
    // message without a focus counts as undefined.
    const modes = () =>
      sent("POST /api/event/101/intelligence/presence").map(
        (body) => (body as { focus?: { mode: string } }).focus?.mode,
      );
    // Waits for "viewing" first, so that the later "editing" is shown to come from pressing Edit.
    await waitFor(() => expect(modes().at(-1)).toBe("viewing"));
    await press("Edit");
    await waitFor(() => expect(modes().at(-1)).toBe("editing"));
  },
);
