/*
 * Runs the site map screen against a local API whose data lives in a `World`, and checks both what
 * is on the screen and what was stored. A test opens the screen, gets `tap` and `keys` from
 * `findMap`, acts as a user would and then waits for the world to change. Saving is asynchronous,
 * hence the `waitFor` around most checks of stored places. Some tests change the world directly to
 * play a colleague, or make a request fail or wait.
 */
import { fireEvent, screen, waitFor, within } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { USERS } from "../../../local-api/seed.ts";
import { mapPlaces, siteMaps } from "../../../local-api/site/map-places.ts";
import { rules } from "../../../local-api/site/map/rules.ts";
import { World } from "../../../local-api/world.ts";

const MAP = "/event/101/management/site-map";

/** The plan's units are the test's pixels. */
async function findMap() {
  const map = await screen.findByRole("application", { name: "Site map" });
  // Clicks follow one another without waiting, so a whole outline is drawn in one call. The
  // coordinates are those of the plan.
  const tap = (...spots: [x: number, y: number][]) =>
    spots.forEach(([clientX, clientY]) => fireEvent.click(map, { clientX, clientY }));
  const keys = (...names: string[]) => names.forEach((key) => fireEvent.keyDown(map, { key }));
  return { tap, keys };
}

/**
 * Reads the stored data, not the screen. Gives undefined when no place has the name, and the first
 * one when several do.
 */
const placeIn = (world: World, name: string) => mapPlaces(world).all((place) => place.name === name)[0];

test("a pitch is drawn corner by corner; an area whose sides cross and a scale of no length aren't taken", async () => {
  const { world } = await openScreen(MAP);
  const { tap } = await findMap();
  await press("Pitch");
  // The fourth tap is on the first corner again and closes the shape, so three points are stored,
  // not four.
  tap([700, 100], [740, 100], [740, 140], [700, 100]);
  await waitFor(() => expect(placeIn(world, "Pitch 21")).toMatchObject({ kind: "area", icon: "trader" }));
  expect(placeIn(world, "Pitch 21")!.points).toHaveLength(3);
  await screen.findByRole("heading", { name: "Selected place" });

  // Counted after the pitch was stored, so the comparison below shows that the crossed area added
  // nothing.
  const count = mapPlaces(world).all().length;
  await press("Area");
  // The side from 300,100 to 400,200 and the one from 400,100 to 300,200 cross at 350,150.
  tap([300, 100], [400, 200], [400, 100], [300, 200], [300, 100]);
  await screen.findByText("The edges of an area can't cross. Draw it again.");
  expect(mapPlaces(world).all()).toHaveLength(count);

  await press("Set the scale");
  // Only 3 units apart, which is too close. The first point is kept, and the tap at 500,100 then
  // serves as the second.
  tap([300, 100], [303, 100]);
  await screen.findByText("Choose two points that lie apart.");
  expect(screen.queryByRole("dialog")).toBeNull();
  tap([500, 100]);
  const dialog = await findDialog();
  const save = within(dialog).getByRole("button", { name: "Save scale" });
  await fill({ "Distance between the two points, in metres": "0" }, dialog);
  expect(save).toHaveProperty("disabled", true);
  await fill({ "Distance between the two points, in metres": "0.05" }, dialog);
  await press("Save scale", dialog);
  // Points are stored as shares of the plan: on one of 1200 by 800, the first tap at 300,100
  // becomes 300 / 1200 = 0.25 and 100 / 800 = 0.125.
  await waitFor(() => expect(siteMaps(world).find("1")?.scale).toMatchObject({ a: [0.25, 0.125], metres: 0.05 }));
});

test("a place is put on the map and moved by keyboard", async () => {
  const { world } = await openScreen(MAP);
  const { keys } = await findMap();
  const count = mapPlaces(world).all().length;
  await press("Drinking water");
  keys("Enter");
  await screen.findByRole("heading", { name: "Selected place" });
  // New places go to the end, so the old count is the index of the one just added.
  const added = mapPlaces(world).all()[count]!;
  // The numbers are taken out before the move, because `added` is the stored object and its points
  // change with it.
  const [[x, y]] = added.points as [[number, number]];
  keys("ArrowRight");
  await waitFor(() => expect(added.points[0]![0]).toBeCloseTo(x + 0.002));
  expect(added.points[0]![1]).toBe(y);

  // Enter alone puts down a finished shape, an area of four corners or a line of two. The water
  // point took index `count`, so these two follow at `count + 1` and `count + 2`.
  for (const [index, [tool, corners]] of Object.entries({ Area: 4, Line: 2 }).entries()) {
    await press(tool);
    keys("Enter");
    await waitFor(() => expect(mapPlaces(world).all()[count + 1 + index]?.points).toHaveLength(corners));
  }
});

test("two exits have names of their own, each read out as it is added", async () => {
  const { world } = await openScreen(MAP);
  const { keys } = await findMap();
  for (const [button, name] of [
    ["Exit", "Exit"],
    ["Draw another: Exit", "Exit 2"],
  ] as const) {
    // After the first exit the button's name changes, which is why the second round looks for
    // another one. The number 1 is left out of a name, so the names run "Exit", "Exit 2".
    await press(button);
    keys("Enter");
    await waitFor(() => expect(placeIn(world, name)?.icon).toBe("exit"));
    // The element that holds the announcement must contain the new name and nothing else.
    await waitFor(() => expect(document.querySelector("[data-above-modals]")?.textContent).toBe(name));
  }
});

test("a drawing that wasn't stored stays, to be sent again", async () => {
  const { world, failNext } = await openScreen(MAP);
  const { tap } = await findMap();
  await press("Pitch");
  // Only the next request fails. The closing tap sends it, and "Finish" then sends the same three
  // corners without their being drawn again.
  failNext("POST /api/event/101/site-map/items", { status: 500 });
  tap([700, 100], [740, 100], [740, 140], [700, 100]);
  await press("Finish");
  await waitFor(() => expect(placeIn(world, "Pitch 21")?.points).toHaveLength(3));
});

test.each(["stored", "lost"])(
  "the next line is drawn on while the last one is being saved, which is then %s",
  async (outcome) => {
    const { world, hold, failNext } = await openScreen(MAP);
    const { tap, keys } = await findMap();
    const before = mapPlaces(world).all().length;
    const placesDrawn = () => mapPlaces(world).all().length - before;
    const save = "POST /api/event/101/site-map/items";
    // Keeps the request waiting until `answer` is called, so the next line can be begun in
    // between.
    const answer = hold(save);
    if (outcome === "lost") failNext(save, { status: 0 });
    await press("Line");
    tap([700, 100], [740, 100]);
    keys("Enter");
    // The first point of the next line, set while the last one is still being saved.
    tap([300, 100]);
    answer();
    // The outcome has to reach the screen or the store before drawing goes on: a lost answer shows
    // as a message, a stored line as one more place.
    const isKnown = () => (outcome === "lost" ? screen.queryByText(/may have been saved/) : placesDrawn() === 1);
    await waitFor(() => expect(isKnown()).toBeTruthy());
    tap([300, 200], [400, 200]);
    keys("Enter");
    await screen.findByRole("heading", { name: "Selected place" });
    // Three points mean that the tap made during the save survived its outcome. Had it been
    // dropped, there would be two.
    expect(mapPlaces(world).all().at(-1)?.points).toHaveLength(3);
  },
);

test("a PDF and a picture that is too large aren't taken as the plan", async () => {
  const { sent } = await openScreen("/event/105/management/site-map");
  await screen.findByText("Choose a picture of your site");
  const input = document.querySelector("input[type=file]")!;
  const give = (file: File) => fireEvent.change(input, { target: { files: [file] } });
  // The type claims a picture, so only the ending of the name, in capitals, gives the PDF away.
  give(new File(["%PDF"], "PLAN.PDF", { type: "image/png" }));
  await screen.findByText("A PDF can't be used as the plan. Save it as a picture first.");
  const large = new File([""], "site.png", { type: "image/png" });
  // A file's size is read-only and follows its content. Defining it on the object gives 30,000,000
  // bytes, above the limit of 20,971,520, without building such a file.
  Object.defineProperty(large, "size", { value: 30_000_000 });
  give(large);
  await screen.findByText("This picture is too large. Choose a smaller copy.");
  expect(sent("site-map/plan")).toEqual([]);
});

test("arrow keys move a place and save once, at the latest when another is moved or the page left", async () => {
  const { world, sent } = await openScreen(MAP);
  const { tap, keys } = await findMap();
  const [bar, aid] = [placeIn(world, "Long bar")!, placeIn(world, "First aid")!];
  // Copied as numbers before the moves, as `bar` and `aid` are the stored objects themselves.
  const [[barX], [aidX]] = [bar.points[0]!, aid.points[0]!];
  tap([300, 290]);
  await screen.findByDisplayValue("Long bar");
  // Three steps of 0.002 make the 0.006 expected below. Selecting another place straight
  // afterwards must not lose them.
  keys("ArrowRight", "ArrowRight", "ArrowRight");
  tap([900, 280]);
  await screen.findByDisplayValue("First aid");
  keys("ArrowLeft");
  // Leaves the map right after the key press, so the last move has to be saved on the way out.
  fireEvent.click(screen.getByRole("tab", { name: "Move requests (2)" }));
  await waitFor(() => expect(aid.points[0]![0]).toBeCloseTo(aidX - 0.002));
  expect(bar.points[0]![0]).toBeCloseTo(barX + 0.006);
  // One request for each place, although the bar was moved three times.
  expect(sent(/site-map\/items/)).toHaveLength(2);
});

test("a place chosen from the list is moved by the arrow keys at once", async () => {
  await openScreen(MAP);
  await press("Long bar");
  await screen.findByDisplayValue("Long bar");
  // The arrow keys are handled by the map, so the focus has to go there from the list without
  // another click.
  expect(document.activeElement).toBe(screen.getByRole("application", { name: "Site map" }));
});

test("a phone shows the map to read, also held sideways", async () => {
  // Registered before anything is replaced, so the browser's values come back even if the test
  // fails.
  onTestFinished(() => void vi.restoreAllMocks().unstubAllGlobals());
  vi.spyOn(navigator, "userAgent", "get").mockReturnValue("iPhone");
  // Held sideways, the screen is 844 wide but only 340 high. This replaces the browser's global;
  // the imported `screen` of the testing library is a binding of its own and goes on working.
  vi.stubGlobal("screen", { width: 844, height: 340 });
  await openScreen(MAP);
  await screen.findByText("To change the map, open it on a larger screen.");
});

test("a place's notes are kept when another is selected by mistake", async () => {
  const { world } = await openScreen(MAP);
  const { tap } = await findMap();
  tap([300, 290]);
  await screen.findByDisplayValue("Long bar");
  await fill({ Name: "Harbour bar" });
  // Selecting another place with an unsaved name brings up a question first. After "Stay", the
  // typed name is still there to be saved.
  tap([900, 280]);
  await press("Stay", await findDialog());
  await press("Save");
  await waitFor(() => expect(placeIn(world, "Harbour bar")).toBeDefined());
});

test("a place that was just moved can be removed, also while its name is being changed", async () => {
  const { world } = await openScreen(MAP);
  const { tap, keys } = await findMap();
  tap([300, 290]);
  await screen.findByDisplayValue("Long bar");
  keys("ArrowRight");
  await fill({ Name: "Old gate" });
  await press("Remove");
  const question = await findDialog();
  // The move is stored while the question is already open, so the removal has to work with a
  // version that came in after the question was asked.
  await waitFor(() => expect(placeIn(world, "Long bar")?.version).toBe(2));
  await press("Remove", question);
  await waitFor(() => expect(placeIn(world, "Long bar")).toBeUndefined());
  await waitFor(() => expect(screen.queryByRole("heading", { name: "Selected place" })).toBeNull());
});

test("whoever removes a place reads which rules end for it", async () => {
  await openScreen(MAP);
  const everybody = "It goes from the map for everybody.";
  const rule = "These rules no longer hold for it: “Keep the fire lane clear”.";
  // One place with a rule and one without. The text is matched as a whole, so for the tap nothing
  // about rules may be added.
  for (const [place, warning] of [
    ["Fire lane", `${everybody} ${rule} To change the place, move its points instead.`],
    ["Tap", everybody],
  ] as const) {
    await press(place);
    await screen.findByDisplayValue(place);
    await press("Remove");
    const question = await findDialog();
    within(question).getByText(warning);
    await press("Cancel", question);
    // Closes the selected place, so the next round starts from the list again.
    await press("Close");
  }
});

test("a name that a colleague has changed meanwhile isn't overwritten unasked", async () => {
  const { world } = await openScreen(MAP);
  const { tap } = await findMap();
  tap([300, 290]);
  await screen.findByDisplayValue("Long bar");
  await fill({ Name: "Harbour bar" });
  const { id, version } = placeIn(world, "Long bar")!;
  // Plays the colleague: the name and version change in the store while the form still holds the
  // old ones. Saving then leads to a question, and the form's name is stored only after "Keep my
  // changes".
  mapPlaces(world).change(id, { name: "Quay bar", version: version + 1 });
  await press("Save");
  await press("Keep my changes");
  await waitFor(() => expect(placeIn(world, "Harbour bar")).toBeDefined());
});

test("a rule in one's own words is read, corrected, and never saved without its number", async () => {
  const { world } = await openScreen(`${MAP}?view=rules`);
  // The words give no distance, yet the rule is read back with 25 m.
  await fill({ "New rule": "keep the two coffee vans apart" });
  await press("Add rule");
  await screen.findByText("Keep coffee at least 25 m apart.");
  await press(/keep the two coffee vans apart/);
  fireEvent.click(await screen.findByRole("menuitem", { name: "Correct this rule" }));
  const dialog = await findDialog();
  await choose("Kind of rule", "Limit the traders in a zone", dialog);
  await choose("Zone", "Market lane", dialog);
  await press("Save", dialog);
  // The first save had no number, so the stored rule must still be of its old kind. The second
  // one, with 3 filled in, goes through.
  expect(rules(world).all().at(-1)).toMatchObject({ kind: "keep_apart" });
  await fill({ "Maximum number of traders": "3" }, dialog);
  await press("Save", dialog);
  await screen.findByText("No more than 3 of coffee in Market lane.");
});

test("Orin's plan places those who are ticked, and names who has lost their pitch meanwhile", async () => {
  const { world } = await openScreen(`${MAP}?view=rules`);
  await press("Plan pitches with Orin");
  const plan = await screen.findByRole("list", { name: "Pitches in Orin's plan" });
  within(plan).getByRole("checkbox", { name: "Place Knit Wit" }).click();
  const line = within(plan).getByText(/^Churro Club on /).textContent!;
  // Puts somebody else on the pitch that the plan gives to Churro Club, after the plan was made.
  // The pitch is found by cutting the trader's name off the line.
  Object.assign(placeIn(world, line.replace("Churro Club on ", ""))!, { sales_vendor_id: 99 });
  await press("Place 4 traders");
  // Of the four still ticked, three are placed and Churro Club is refused. With Knit Wit, who was
  // unticked, that leaves the two without a pitch.
  await screen.findByText("3 traders placed. 1 no longer fitted, because the map changed.");
  screen.getByText("Churro Club: someone else is on the pitch now");
  await screen.findByText(/2 traders without a pitch/);
});

test("Orin plans pitches for traders whom the check lists by their ids alone", async () => {
  // The answer has no names of traders, only two ids. The screen must still count them and offer
  // to plan.
  const data = { findings: [], unplaced: [502, 505], free_pitches: 1 };
  await openScreen(`${MAP}?view=rules`, { before: (to) => to.answerWith("/site-plan/check", { data }) });
  await screen.findByRole("button", { name: "Plan pitches with Orin" });
  screen.getByText(/2 traders without a pitch/);
});

test("a trader who asks to move gets a free pitch and is told; one that breaks a rule is refused with the reason", async () => {
  const { world } = await openScreen(`${MAP}?view=moves`);
  // With the corners of A4, pitch A5 lies exactly on top of it, so whoever is put there overlaps
  // the neighbour.
  Object.assign(placeIn(world, "Pitch A5")!, { points: placeIn(world, "Pitch A4")!.points });
  await screen.findByText(/Our van is 5 metres long/);
  await press("Move to a free pitch", (await screen.findByText("Harbour Coffee")).closest("li")!);
  const dialog = await findDialog();
  await choose("Pitch", "Pitch A5", dialog);
  await press("Place trader", dialog);
  // The reason appears inside the dialog, which stays open for another choice.
  await within(dialog).findByText("Harbour Coffee and Saffron Street overlap.");
  await choose("Pitch", "Pitch B2", dialog);
  await press("Place trader", dialog);
  await screen.findByText("Moved");
  expect(placeIn(world, "Pitch B2")).toMatchObject({ sales_vendor_id: 6 });
  expect(lastMessageTo(world, "jem@harbour-coffee.example")?.text).toContain("Pitch B2");
});

test("whoever doesn't run the event reads the map", async () => {
  await openScreen(MAP, { as: USERS.crew });
  const { tap } = await findMap();
  // Checked after the map has been found, so the button is missing because of who is looking, not
  // because the screen is still loading.
  expect(screen.queryByRole("button", { name: "Publish" })).toBeNull();
  tap([790, 280]);
  await screen.findByText("14");
});
