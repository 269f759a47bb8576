/*
 * Drives the line-up screens against a local API whose data lives in a `World`. Most tests act
 * through the screen and then check two sides: what the user reads, and what the public would get
 * from the same world. Colleagues are played by writing to the world directly or through a second
 * signed-in client. The first few tests call the time, email and joining functions without a
 * screen.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, findDialog, openScreen, press, rowOf } from "@/test/screen";
import { artists } from "../../../local-api/artists/artists.ts";
import { lineupEntries, lineupPublications } from "../../../local-api/artists/lineup.ts";
import { programmingItems } from "../../../local-api/artists/programme.ts";
import { DAY } from "../../../local-api/clock.ts";
import { publicLineupOf } from "../../../local-api/websites/lineup.ts";
import { USERS } from "../../../local-api/seed.ts";
import { toApiTime } from "../../../local-api/times.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";
import { amend } from "../../../local-api/workspace/collection.ts";
import { fromZonedInputValue, toZonedInputValue } from "../event-clock";
import { buildLineupChangeEmail } from "./change-email";
import { joinChanges } from "./untold-changes";

const LINEUP = "/event/101/management/public-line-up";

/**
 * Reads the public side from the world, not from the screen, so a test can tell a saved edit from
 * a published one. Without a public line-up it gives an empty list.
 */
const playing = (world: World) => publicLineupOf(world, "101")?.performers.map(({ name }) => name) ?? [];
/**
 * The pattern is anchored at the start alone, so further words in the switch's label don't matter.
 * The lookup waits for the list to load.
 */
const toggle = async (name: string) =>
  (await screen.findByRole("switch", { name: new RegExp(`^Show ${name}`) })).click();
/** What a colleague does while somebody looks. */
const change = (world: World, id: string, values: object) =>
  amend(world, "lineup_entry", lineupEntries(world).find(id)!, values);

// Stored moments are UTC and inputs follow the zone. 18:30 in March is 19:30 in Paris, one hour
// ahead, and 23:30 in July is 08:30 on the next day in Tokyo, nine hours ahead. Text that is no
// moment gives an empty field, and an empty field is sent as null. The first two rows also show
// that the way back ends in one format, whether or not the moment came with a `T` and a `Z`.
test.each([
  ["2025-03-01 18:30:00", "Europe/Paris", "2025-03-01T19:30", "2025-03-01 18:30:00"],
  ["2025-07-01T23:30:00Z", "Asia/Tokyo", "2025-07-02T08:30", "2025-07-01 23:30:00"],
  ["soon", "Europe/Paris", "", null],
  [null, "Europe/Paris", "", null],
])("%s in %s is entered as %s", (moment, zone, entered, sent) => {
  expect(toZonedInputValue(moment, zone)).toBe(entered);
  expect(fromZonedInputValue(entered, zone)).toBe(sent);
});

test("the change e-mail lists moved, added and removed sets, and no markup of theirs", () => {
  const set = (title: string, startsAt: string) => ({ title, startsAt, stageName: "" });
  // Stands in for the translations by writing the key and then the values in the order they are
  // passed. The expected lines below therefore also check which key was chosen and which values it
  // got.
  const say = (key: string, values: object = {}) => [key, ...Object.values(values)].join(" ");
  // Listed in the reverse of the expected order, since the email puts moved sets first, then added
  // and then removed ones. "Late" has a start time and uses `removedSet`, while "Gone" has none
  // and uses `removed`. The tags in the added title must come out escaped.
  const changes = {
    setsRemoved: [set("Late", "2027-06-12T23:00:00"), set("Gone", "")],
    setsAdded: [set("<b>New</b>", "")],
    setsMoved: [{ title: "Moved", from: set("", "2027-06-12T21:00:00"), to: set("", "2027-06-12T22:00:00") }],
  };
  const { body } = buildLineupChangeEmail(changes, say as never, "en-GB", "no time");
  expect([...body.matchAll(/<li>(.*?)<\/li>/g)].map(([, line]) => line)).toEqual([
    "moved Moved Sat 12 Jun, 21:00 Sat 12 Jun, 22:00",
    "added &#60;b&#62;New&#60;/b&#62; no time",
    "removedSet Late Sat 12 Jun, 23:00",
    "removed Gone no time",
  ]);
});

test("ticket holders hear of all that was published since they were last told, as one change", () => {
  const at = (title: string, hour: number) => ({ title, startsAt: `2027-06-12T${hour}:00:00`, stageName: "Main" });
  const moved = (title: string, from: number, to: number) => ({ title, from: at(title, from), to: at(title, to) });
  const none = { isFirstPublish: false, setTimeChangeCount: 1, setsMoved: [], setsAdded: [], setsRemoved: [] };
  // The first of two publishes. Each title stands for one case, which the second publish or the
  // live entries below then complete.
  const earlier = {
    ...none,
    setsMoved: [
      moved("Late", 20, 21),
      moved("Later still", 20, 21),
      moved("Back", 20, 21),
      moved("Colleague's", 20, 21),
    ],
    setsAdded: [at("Short", 18)],
    setsRemoved: [at("Returned", 18), at("Gone", 18)],
  };
  // "Later still" goes from 20 to 21 to 22 and is told as 20 to 22, while "Back" ends where it
  // began and is dropped. "Short" came and went, so nobody needs to hear of it. "Returned" was
  // removed at 18 and added at 19, which makes it a move. "Entered again" lost sets at 16 and 18
  // and regained the one at 18, so the one at 16 remains as removed.
  const later = {
    ...none,
    setsMoved: [moved("Later still", 21, 22), moved("Back", 21, 20)],
    setsAdded: [at("Returned", 19), at("Entered again", 18), at("Entered later", 20)],
    setsRemoved: [at("Short", 18), at("Entered again", 16), at("Entered again", 18), at("Entered later", 18)],
  };
  // "Colleague's" was moved to 21 by the earlier publish but stands at 23 here, and the expected
  // result leaves it out: its 21:00 is no longer true.
  const live = [at("Late", 21), at("Later still", 22), at("Back", 20), at("Returned", 19), at("Colleague's", 23)];
  const entries = live.map((set) => ({ name: set.title, isPublic: true, sets: [set] }));
  // The two counts of 1 add up to 2. `setsAdded` must be empty, because the added sets were
  // cancelled out or became moves.
  expect(joinChanges(earlier, later, entries)).toEqual({
    ...none,
    setTimeChangeCount: 2,
    setsMoved: [
      moved("Late", 20, 21),
      moved("Later still", 20, 22),
      moved("Returned", 18, 19),
      moved("Entered later", 18, 20),
    ],
    setsRemoved: [at("Gone", 18), at("Entered again", 16)],
  });
});

test("nothing is public before it is published, and what a colleague changes meanwhile is reviewed again", async () => {
  const { world } = await openScreen(LINEUP);
  await toggle("Tin Harbour");
  await screen.findByText("1 change isn't public yet. Publish to show it.");
  expect(playing(world)).not.toContain("Tin Harbour");

  await press("Publish");
  const dialog = await findDialog();
  await within(dialog).findByText("Tin Harbour");
  // The dialog holds a review from before this change, so the first press is refused and the
  // refetched review names Juniper Vale as well. The act must still be public at that point. The
  // second press sends the review that includes it.
  change(world, "2", { is_public: false });
  await press("Publish", dialog);
  await screen.findByText(/The line-up changed while you were looking at it/);
  await within(dialog).findByText("Juniper Vale");
  expect(playing(world)).toContain("Juniper Vale");
  await press("Publish", dialog);
  await screen.findByText("Your line-up is live");
  expect(playing(world)).toEqual(["Orchid & Iron", "The Saltmarsh Choir", "Tin Harbour"]);
  // Some will have come for Juniper Vale.
  screen.getByRole("button", { name: "Email ticket holders" });
});

test("whether the line-up is live follows what a colleague does, also where it is shared", async () => {
  const { world } = await openScreen(LINEUP);
  await screen.findByText(/^Live\./);
  // Goes through a second client, so the open screen makes no request of its own for this. The
  // status line has to follow without a reload.
  await signIn(USERS.admin, world).post("event/101/lineup/withdraw", {});
  await screen.findByText(/^Your line-up isn't live yet/);
});

test("an act's first biography isn't written over a colleague's", async () => {
  const { world } = await openScreen(LINEUP);
  await press("Edit: DJ Marigold");
  await fill({ Bio: "Ours" });
  const path = "event/101/lineup/entries/talent_booking/6";
  // Saved after the editor was opened, so the form still rests on an act without a biography. The
  // save must then ask instead of overwriting.
  await signIn(USERS.admin, world).patch(path, { bio: "Theirs" });
  await press("Save", await findDialog());
  await press("Keep my changes");
  // Version 2 shows that our text was saved on top of the colleague's entry, not as a second first
  // version.
  await waitFor(() => expect(lineupEntries(world).all().at(-1)).toMatchObject({ bio: "Ours", version: 2 }));
});

test("whoever takes off an act before its announcement reads there that it is still to come", async () => {
  const world = new World();
  const { entries } = lineupPublications(world).find("101")!;
  // Changes the published copy, not the entry being edited: the public has Juniper Vale as coming
  // in a day. Removing the act afterwards, without a publish, leaves that announcement standing,
  // which is what the artists page must warn of.
  entries.find(({ name }) => name === "Juniper Vale")!.announce_at = toApiTime(+world.now() + DAY);
  artists(world).remove("2");
  await openScreen("/event/101/management/artists", { world });
  await screen.findByText(/^Until you publish, Juniper Vale is still announced/);
});

test("a moved set is published and told to the ticket holders, without naming who is still to be announced", async () => {
  const { world } = await openScreen(LINEUP);
  const items = programmingItems(world).all(({ eventId }) => eventId === "101");
  // Both full and half hours become a quarter past, so 20:00:00 and 20:30:00 would each turn into
  // 20:15:00. The date stays the same, and every chosen set is certain to move if it started on
  // either.
  for (const item of items.filter(({ description }) => ["Support", "Acoustic"].includes(description ?? "")))
    amend(world, "programming_item", item, { start_at: item.start_at.replace(/:00:00$|:30:00$/, ":15:00") });
  await press("Publish");
  await press("Publish", await findDialog());
  await press("Email ticket holders");
  // The email editor is a large piece of code, which a busy machine takes long to read.
  const patiently = { timeout: 40_000 };
  await screen.findByDisplayValue("The programme has changed", {}, patiently);
  const { textContent } = document.body;
  // The `[^<]*` keeps the name and the time within one stretch of text, so another act's line with
  // 20:15 can't satisfy the pattern.
  await waitFor(() => expect(document.body.innerHTML).toMatch(/Juniper Vale: [^<]*20:15/), patiently);
  expect(textContent).not.toMatch(/Mira Solberg: /);
});

test("ticket holders can be told of a set that plays at its time on another stage", async () => {
  const { world } = await openScreen(LINEUP);
  const headline = programmingItems(world).all((set) => set.eventId === "101" && set.description === "Headline")[0]!;
  // Changes the stage and leaves the start time alone. The offer must then come from the moved set
  // itself, not from a count of changed times.
  amend(world, "programming_item", headline, { venue_id: 2 });
  await press("Publish");
  await press("Publish", await findDialog());
  await screen.findByRole("button", { name: "Email ticket holders" });
});

test("whoever publishes, or hides an act at once, reads that its set goes if it gave way to one that isn't shown", async () => {
  const { world } = await openScreen(LINEUP);
  const headline = programmingItems(world).all((set) => set.eventId === "101" && set.description === "Headline")[0]!;
  const participants = (id: number) => ({ participants: [{ talent_booking_id: id }] });
  // Gives the headline slot to an act that isn't shown. For the public the set of Orchid & Iron
  // disappears with no other in its place, so both the publish dialog and the hide dialog must say
  // so.
  amend(world, "programming_item", headline, participants(6));
  await press("Publish");
  const gone = /^Orchid & Iron: .* \(no longer on the timetable\)$/;
  await within(await findDialog()).findByText(gone);
  await press("Cancel");
  await toggle("Orchid & Iron");
  await within(await findDialog()).findByText(gone);
  await press("Cancel");
  // Now an act that is shown takes the same slot. The review lists Juniper Vale as changed, and
  // the line about a set that is gone must not appear.
  amend(world, "programming_item", headline, participants(2));
  await press("Publish");
  const dialog = await findDialog();
  await within(dialog).findByText("Juniper Vale");
  // Waiting for the act's name first makes sure that the review has loaded. Without it, the
  // absence would also hold for a dialog that is still empty.
  expect(within(dialog).queryByText(/no longer on the timetable/)).toBeNull();
});

test("whoever publishes reads that an act whose set was deleted is still on the line-up", async () => {
  const world = new World();
  const headline = programmingItems(world).all((set) => set.eventId === "101" && set.description === "Headline")[0]!;
  // Removes the set and not the act. The entry stays public with no set left, so the review has to
  // say that instead of naming a changed part.
  programmingItems(world).remove(headline.id);
  await openScreen(LINEUP, { world });
  await press("Publish");
  await within(await findDialog()).findByText("No set time yet");
});

test("a producer, who may publish but not write to ticket holders, isn't offered an email", async () => {
  const { world } = await openScreen(LINEUP, { as: USERS.producer });
  // Taking an act off gives the publish something to tell. The hint therefore appears for the
  // producer too, and the button alone is held back by the role.
  artists(world).remove("2");
  await press("Publish");
  await press("Publish", await findDialog());
  await screen.findByText(/^The programme has changed/);
  expect(screen.queryByRole("button", { name: "Email ticket holders" })).toBeNull();
});

test("the times that are put right after the event are no news for ticket holders", async () => {
  const world = new World();
  // Ends the event a day ago. The same removal leads to the hint for a running event, so its
  // absence here comes from the date.
  world.events.find("101")!.endDate = toApiTime(+world.now() - DAY);
  artists(world).remove("2");
  await openScreen(LINEUP, { world });
  await press("Publish");
  await press("Publish", await findDialog());
  await screen.findByText("Your line-up is live");
  expect(screen.queryByText(/^The programme has changed/)).toBeNull();
});

test("an act appears at its announcement by the clocks at the venue", async () => {
  const { world } = await openScreen(LINEUP);
  expect(playing(world)).not.toContain("Mira Solberg");
  // Stored moments have a space and no zone: "2099-02-01 10:00:00" becomes "2099-02-01T10:00:00Z".
  // Without the `Z` the computer's own zone would shift the moment and the checks around it.
  const at = new Date(`${lineupEntries(world).find("4")!.announce_at!.replace(" ", "T")}Z`);
  within(await rowOf("Mira Solberg")).getByText(/Announced .* 10:00/);
  // One minute before, the act must still be hidden, and at the exact moment it must be there.
  // Nothing is published in between, so the clock alone makes the difference.
  world.clock.moveTo(new Date(+at - 60_000));
  expect(playing(world)).not.toContain("Mira Solberg");
  world.clock.moveTo(at);
  expect(playing(world)).toContain("Mira Solberg");
});

test("an announcement that can't be read is not saved as the one before it", async () => {
  const { world, user } = await openScreen(LINEUP);
  await user.click(await screen.findByRole("checkbox", { name: "Select Tin Harbour" }));
  await press("Set announcement");
  const dialog = await findDialog();
  const field = within(dialog).getByLabelText("Announce at (Europe/London)");
  const save = within(dialog).getByRole("button", { name: "Save" });
  // Tab leaves the field, which is when the typed text is taken over. This first moment is valid
  // and enables the button, so there is an earlier value that could wrongly be kept.
  await user.type(field, "1 Jan 2099 10:00{Tab}");
  expect(save).toHaveProperty("disabled", false);
  await user.clear(field);
  // An unfinished year. The button must be disabled again, or a click would save the January date
  // that the field no longer shows.
  await user.type(field, "1 Feb 209{Tab}");
  expect(save).toHaveProperty("disabled", true);
  await user.clear(field);
  await user.type(field, "1 Feb 2099 10:00{Tab}");
  await user.click(save);
  await screen.findByText("1 entry updated.");
  // London is on UTC in February, so the stored moment has the same digits as the typed one.
  expect(lineupEntries(world).find("5")?.announce_at).toBe("2099-02-01 10:00:00");
});

test("hiding at once asks again when more has changed than was said", async () => {
  const { world } = await openScreen(LINEUP);
  await toggle("Juniper Vale");
  const dialog = await findDialog();
  // An enabled button means that the dialog has finished saying what hiding would do. The
  // colleague's change has to come after that, or it would already be part of the first text.
  await waitFor(() =>
    expect(within(dialog).getByRole("button", { name: "Hide now" })).toHaveProperty("disabled", false),
  );
  change(world, "3", { is_headline: true });
  await press("Hide now", dialog);
  await within(dialog).findByText("Hiding now also publishes 1 other change.");
  // The first press must have published nothing, neither the hiding nor the colleague's change.
  // The second press agrees to both.
  expect(playing(world)).toContain("Juniper Vale");
  await press("Hide now", dialog);
  await screen.findByText("Hidden from your public line-up.");
  expect(playing(world)).not.toContain("Juniper Vale");
});

test("hiding the last act at once takes the lineup down", async () => {
  const { world } = await openScreen(LINEUP);
  // Hides the other acts without publishing, which leaves Juniper Vale as the last one shown.
  // Hiding that act at once then publishes a line-up without anybody.
  for (const id of ["1", "3", "4"]) change(world, id, { is_public: false });
  await toggle("Juniper Vale");
  await press("Hide now", await findDialog());
  await screen.findByText(/Nobody can see your line-up right now/);
  // `playing` gives an empty list both for an empty line-up and for none at all. The text on the
  // screen is what tells that it was taken down.
  expect(playing(world)).toEqual([]);
});

test("Orin's draft becomes the bio, and links must be web addresses", async () => {
  const { world, user } = await openScreen(LINEUP);
  await press("Edit: Tin Harbour");
  const dialog = await findDialog();
  await press("Use this bio", dialog);
  await fill({ Website: "javascript:alert(1)" }, dialog);
  await press("Save", dialog);
  await within(dialog).findByText(/Enter a web address/);
  await fill({ Website: "tin-harbour.example" }, dialog);
  await press("Save", dialog);
  await waitFor(() =>
    expect(lineupEntries(world).find("5")).toMatchObject({
      bio: "Five friends, two fiddles and one very old accordion.",
      links: { website: "https://tin-harbour.example" },
    }),
  );
  // The editor has to be gone before the withdrawal starts, or the next `findDialog` could pick it
  // up instead of the confirmation.
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  await user.click(await screen.findByRole("button", { name: /^Withdraw$/ }));
  await press("Withdraw", await findDialog());
  await screen.findByText(/Nobody can see your line-up right now/);
  expect(playing(world)).toEqual([]);
});

test("the crew reads the lineup and changes nothing", async () => {
  await openScreen(LINEUP, { as: USERS.crew });
  // Waits until the list is there. The buttons would also be absent from a page that is still
  // loading, so the next check would prove nothing without this line.
  await rowOf("Juniper Vale");
  expect(screen.queryByRole("button", { name: /Publish$|Withdraw|^Edit/ })).toBeNull();
  // `getAllByRole` throws if it finds no switch, so `every` can't pass on an empty list.
  expect(screen.getAllByRole("switch").every((each) => each.matches(":disabled"))).toBe(true);
});
