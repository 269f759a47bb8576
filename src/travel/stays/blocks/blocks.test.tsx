/*
 * Checks the draft helpers directly, then drives the blocks screen against the local API and reads
 * its stored blocks back. The screen tests cover changing rooms, closing, reopening, removing and
 * adding, along with a lost answer and a colleague's change in between.
 */
import { screen, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { signIn } from "../../../../local-api/test-client.ts";
import { hotelBlocks } from "../../../../local-api/travel/stays/blocks.ts";
import { blockDraft, changesBetween, newBlockBody, nightsFrom } from "./block-draft";

const BLOCKS = "/event/101/management/accommodation?view=blocks";

// The run over 28 March 2027 crosses the start of summer time in Europe: in London it spans 47
// hours from first midnight to last, yet must count as 3 nights. June 1 to July 31 is 61 nights,
// one over the limit, and so gives none.
test.each([
  ["2027-06-11", "", 1],
  ["2027-03-27", "2027-03-29", 3],
  ["2027-06-11", "2027-06-10", 0],
  ["2027-06-01", "2027-07-31", 0],
  ["", "2027-06-10", 0],
])("from %s to %s are %i nights", (first, last, count) => expect(nightsFrom(first, last)).toHaveLength(count));

test("ticket buyers' prices are sent as decimals, the event's own rates in minor units", () => {
  // The last night stays empty, so the body must repeat the first night as its last.
  const draft = { ...blockDraft(undefined, "GBP"), rate: 11950, firstNight: "2027-06-11", each: 20 };
  const own = newBlockBody({ ...draft, accommodationId: "1" });
  expect(own).toMatchObject({ accommodation_id: 1, rate_cents: 11950, last_night: "2027-06-11", rooms: 20 });
  expect(own).not.toHaveProperty("rate_amount");
  const buyers = newBlockBody({ ...draft, audience: "attendees", roomTypeId: "2" });
  expect(buyers).toMatchObject({ audience: "attendees", room_type_id: 2, rate_amount: "119.50" });
  // Two spaces trim to null, the same as the empty label before, so the notes are the one change,
  // sent trimmed.
  expect(changesBetween(draft, { ...draft, label: "  ", notes: "Ring first " })).toEqual({ notes: "Ring first" });
});

test("a block is changed, closed with a reason and reopened, and tells who did it", async () => {
  const { user, world } = await openScreen(`${BLOCKS}&block=1`);
  await press("Change rooms");
  const dialog = await findDialog();
  await user.click(within(dialog).getByLabelText("Different numbers on different nights"));
  // The block runs over three nights, so ticking the box gives three number fields.
  const [first, ...others] = within(dialog).getAllByRole("textbox");
  expect(others).toHaveLength(2);
  // An empty field must be refused rather than sent as 0.
  await user.clear(first!);
  await press("Save rooms", dialog);
  await within(dialog).findByText("Enter a whole number of rooms.");
  // These 3 rooms and 12 on the other two nights make the 15 room nights read further down.
  await user.type(first!, "3");
  await press("Save rooms", dialog);
  await screen.findByText("Rooms saved");
  await screen.findAllByText("1 room night more than the block holds");

  await press(/more/i, await findDialog());
  await user.click(await screen.findByRole("menuitem", { name: "Close block" }));
  await fill({ Reason: "The hotel was sold" }, await findDialog());
  await press("Close block", await findDialog());
  await screen.findByText("Block closed");
  await screen.findByText("Mara Lindqvist closed the block");
  // The hotel keeps none of them any more.
  await screen.findAllByText("Room nights booked: 0 of 15. Free: 0.");
  // Block 1 is for the event's own people, so reopening asks first; a buyers' block has no such
  // question.
  await press("Reopen");
  await screen.findByText("Does the hotel still have the rooms?");
  await press("Reopen", await findDialog());
  await screen.findByText("Block reopened");
  // Reopening also clears the reason given at closing.
  expect(hotelBlocks(world).find("1")).toMatchObject({ status: "open", closed_reason: null });
});

test.each([
  ["the event's own people", "1", false],
  ["ticket buyers", "2", true],
])("whoever removes a block for %s reads whether its rooms go on sale again", async (_, block, goBack) => {
  const { user } = await openScreen(`${BLOCKS}&block=${block}`);
  await press(/more/i, await findDialog());
  await user.click(await screen.findByRole("menuitem", { name: "Remove" }));
  const question = await screen.findByText(/^The block and its history are deleted for good/);
  // The sentence belongs to open blocks for ticket buyers, hence block 2 alone.
  expect(question.textContent.includes("Its nights go back to the room type's own rooms and price.")).toBe(goBack);
});

test("a new block says all that is missing at once, and is saved for one night, and once", async () => {
  const { world, failNext } = await openScreen(BLOCKS);
  await press("Add a block");
  const dialog = await findDialog();
  // One bad value and one missing number together show that the form does not stop at the first
  // error.
  await fill({ "Contact email": "groups" }, dialog);
  await press("Save", dialog);
  await within(dialog).findByText("Enter a valid email address.");
  within(dialog).getByText("Enter a whole number of rooms.");
  await choose(/^Hotel/, "Tobacco Wharf Flats", dialog);
  // The date is typed day first: it is stored as 5 January.
  await fill({ "Contact email": "", "Rooms each night": "4", "First night": "05/01/2099" }, dialog);
  const before = hotelBlocks(world).all().length;
  // The write is carried out but its answer is lost, so the block exists while the form shows a
  // failure.
  failNext("hotel-blocks", { status: 0, isCarriedOut: true });
  await press("Save", dialog);
  await within(dialog).findByRole("alert");
  // The same request key now comes with other rooms, which is refused. Going back to 4 matches
  // what is held and succeeds without a second block.
  await fill({ "Rooms each night": "5" }, dialog);
  await press("Save", dialog);
  await within(dialog).findByText(/These rooms are already held/);
  await fill({ "Rooms each night": "4" }, dialog);
  await press("Save", dialog);
  await screen.findByText("Hotel block added");
  // One more than before, though Save was pressed three times with rooms filled in.
  expect(hotelBlocks(world).all()).toHaveLength(before + 1);
  const block = hotelBlocks(world).all().at(-1);
  expect(block).toMatchObject({ accommodation_id: 2, rooms: { "2099-01-05": 4 }, rate_cents: null });
});

test("one number for every night stays what it is, though a colleague has set one for each meanwhile", async () => {
  const { world } = await openScreen(`${BLOCKS}&block=1`);
  await press("Change rooms");
  const dialog = await findDialog();
  // The box for different nights stays unticked, so this draft means 8 for the whole run.
  await fill({ "Rooms each night": "8" }, dialog);
  const [first, ...others] = Object.keys(hotelBlocks(world).find("1")!.rooms);
  const rooms = Object.fromEntries([[first, 9], ...others.map((night) => [night, 6])]);
  // The colleague's write raises the stored version, so the open dialog's save meets a newer block
  // and offers the choice below.
  await signIn(undefined, world).post("event/101/hotel-blocks/1/rooms", { rooms, expected_version: 1 });
  await press("Save rooms", dialog);
  await press("Keep my changes", dialog);
  await screen.findByText("Rooms saved");
  // A set of just 8 proves that the colleague's 9 and 6 did not turn the draft into numbers by
  // night.
  expect(new Set(Object.values(hotelBlocks(world).find("1")!.rooms))).toEqual(new Set([8]));
});
