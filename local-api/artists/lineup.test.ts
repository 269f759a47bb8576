/*
 * Follows line-ups through the local API, from the programme and the team's decisions to what is
 * published and what ticket holders are told. Most tests change something by a request and then
 * look at the effect elsewhere, in an answer or directly in the world's tables. Where a publish is
 * needed, the review is read just before it, because its sequence and fingerprint must match the
 * current state. The last two tests leave the line-up for sessions, their rooms and their door
 * links.
 */
import { expect, test } from "vitest";
import { shiftClock } from "../../src/kernel/format/wall-clock.ts";
import { DAY } from "../clock.ts";
import { links } from "../portals/links.ts";
import { signIn } from "../test-client.ts";
import { eventDays } from "./programme.ts";
import { sessions } from "./sessions.ts";
import { draftOf, lineupEntries, lineupEntryFields, publishedEntries, setChanges, setsWithNames } from "./lineup.ts";

test("a talk is in its speakers' lines, and once in the timetable, by its own name", async () => {
  const { world, get, post, put, patch } = signIn();
  const event = world.events.find("104")!;
  const speakers = await Promise.all(
    ["Ines Dahl", "Omar Reyes"].map((display_name) => post("event/104/talent-bookings", { display_name })),
  );
  const ids = speakers.map(({ data }) => data.id as number);
  const talk = {
    kind: "session",
    vertical: "conference",
    title: "Measuring quiet",
    start_at: "2027-03-03 11:00:00",
    end_at: "2027-03-03 11:45:00",
    participants: ids.map((talent_booking_id) => ({ talent_booking_id })),
  };
  const { data: item } = await post("event/104/programming-items", talk);
  // Moves the talk to the next day, so the sets below show that the line-up reads the programme as
  // it now stands.
  await put(`event/104/programming-items/${item.id}`, { ...talk, start_at: "2027-03-04 11:00:00", version: 1 });
  const { entries } = (await get("event/104/lineup")).data;
  // Both speakers must show the same set id, the programme item's own: that is what lets the
  // timetable join their lines into one.
  const at = [{ id: String(item.id), starts_at: "2027-03-04T11:00:00" }];
  expect(entries).toMatchObject([
    { name: "Ines Dahl", sets: at },
    { name: "Omar Reyes", sets: at },
  ]);

  // Writes the decision straight into the table. Nothing is published in this test; the timetable
  // is that of the draft.
  const show = (subject_kind: string, subject_id: number) =>
    lineupEntries(world).create({
      ...lineupEntryFields,
      eventId: "104",
      subject_kind,
      subject_id,
      is_public: true,
      version: 1,
      created_at: "",
      updated_at: "",
    });
  const timetable = () => setsWithNames(draftOf(world, event)).map(({ title }) => title);
  for (const id of ids) show("talent_booking", id);
  // The first speaker gives "Measuring quiet · Ines Dahl", and the second finds the same set id
  // and adds " & Omar Reyes".
  expect(timetable()).toEqual(["Measuring quiet · Ines Dahl & Omar Reyes"]);
  // Linked to the item, the session takes that item's id for its set. Without the link it would
  // have an id of its own and stand as a second line.
  const { data: session } = await post("event/104/sessions", {
    title: "Measuring quiet",
    programming_item_id: item.id,
  });
  show("session", session.id);
  // Sessions come after the acts, so the set is already known as a talk and the session's entry is
  // passed over.
  expect(timetable()).toEqual(["Measuring quiet · Ines Dahl & Omar Reyes"]);
  await patch(`event/104/programming-items/${item.id}`, { title: "Measuring silence" });
  expect(timetable()).toEqual(["Measuring silence · Ines Dahl & Omar Reyes"]);
  // The new name is given to the session this time, and has to reach the talk in the speaker's
  // line.
  await patch(`event/104/sessions/${session.id}`, { title: "Silence" });
  expect((await get(`event/104/lineup`)).data.entries[0].sets).toMatchObject([{ talk: "Silence" }]);
});

test("a public talk stays so with another speaker, until it is called off", async () => {
  const { get, post, patch, delete: remove } = signIn();
  // Publishes before it reads, so each call also sets what the next one is compared with.
  const timetable = async () => {
    const { latest_sequence: sequence, fingerprint } = (await get("event/104/lineup/review")).data;
    await post("event/104/lineup/publish", { sequence, fingerprint });
    const { entries } = (await get("event/104/lineup")).data;
    return entries.map(({ name, is_public, sets }: Record<string, unknown[]>) => [name, is_public, sets!.length]);
  };
  const { data: ines } = await post("event/104/talent-bookings", { display_name: "Ines Dahl" });
  const { data: omar } = await post("event/104/talent-bookings", { display_name: "Omar Reyes" });
  const by = ({ id }: { id: number }) => ({ participants: [{ talent_booking_id: id }] });
  const talk = { kind: "session", title: "Measuring quiet", start_at: "2027-03-03 11:00:00", ...by(ines) };
  const { data: item } = await post("event/104/programming-items", talk);
  await patch(`event/104/lineup/entries/talent_booking/${ines.id}`, { is_public: true });
  expect(await timetable()).toEqual([
    ["Ines Dahl", true, 1],
    ["Omar Reyes", false, 0],
  ]);
  // Only the speaker changes; the item, and so the set's id, stays the same.
  await patch(`event/104/programming-items/${item.id}`, by(omar));
  await post("event/104/lineup/withdraw");
  // Nobody has decided about Omar. He is public because the last line-up that was published,
  // before the withdrawal, holds a set with this talk's id.
  expect(await timetable()).toContainEqual(["Omar Reyes", true, 1]);
  const { data: session } = await post("event/104/sessions", { title: item.title, programming_item_id: item.id });
  await post(`event/104/sessions/${session.id}/cancel`, {});
  // Without a set there is nothing to inherit from. The publish inside timetable() goes through
  // because Ines is still public, and it stores a line-up without the talk.
  expect(await timetable()).toContainEqual(["Omar Reyes", false, 0]);
  await remove(`event/104/sessions/${session.id}`);
  // Deleting the cancelled session mustn't bring the talk back.
  expect(await timetable()).toContainEqual(["Omar Reyes", false, 0]);
  // He gives another one at that time.
  await patch(`event/104/programming-items/${item.id}`, { title: "Loud rooms" });
  // The set is back under the same id, but the latest publication no longer holds it, so Omar
  // stays hidden until the team decides.
  expect(await timetable()).toContainEqual(["Omar Reyes", false, 1]);
});

test("the published line-up names its event's new days as soon as that moves", async () => {
  const { world, patch } = signIn();
  const { startDate, endDate } = world.events.find("101")!;
  const days = () => publishedEntries(world, "101")!.flatMap(({ sets }) => sets.map((set) => set.starts_at));
  const inAWeek = (time: string) => shiftClock(time, { days: 7 });
  // Kept as text before the move, since days() reads the publication anew each time.
  const before = days();
  await patch("events/101", { startDate: inAWeek(startDate!), endDate: inAWeek(endDate!) });
  // There is no publish in between: the stored copy itself must move, so that a set at
  // 2027-06-12T21:30:00 would now read 2027-06-19T21:30:00.
  expect(days()).toEqual(before.map((time) => inAWeek(time!)));
});

test("ticket holders hear that an act's set is another's now, not that this other act has moved", async () => {
  const { get, post, patch } = signIn();
  const { data: sets } = await get("event/101/programming-items");
  // The set in which act 1 plays; the test then hands it to act 2 and gives it another time as
  // well.
  const headline = sets.find(({ participants }: { participants: object[] }) =>
    participants.some((each) => "talent_booking_id" in each && each.talent_booking_id === 1),
  );
  const participants = [{ talent_booking_id: 2 }];
  await patch(`event/101/programming-items/${headline.id}`, { participants, start_at: "2027-01-07 21:45:00" });
  const { latest_sequence: sequence, fingerprint } = (await get("event/101/lineup/review")).data;
  const { changes } = (await post("event/101/lineup/publish", { sequence, fingerprint })).data;
  // The count of new times goes by the set's id alone, so it is 1. A set counts as moved only if
  // somebody who played it still does; here nobody does, so it is removed under the old name and
  // added under the new one.
  expect(changes).toMatchObject({
    set_time_change_count: 1,
    sets_moved: [],
    sets_added: [{ title: "Juniper Vale" }],
    sets_removed: [{ title: "Orchid & Iron" }],
  });
});

test("ticket holders hear of an act that is off the line-up before it had a set", () => {
  const una = {
    key: "talent_booking:1",
    name: "Una",
    bio: "",
    links: {},
    is_headline: true,
    announce_at: null,
    sets: [],
  };
  // An act without sets is in no timetable, so it has to be found by its key, and it is reported
  // with its own name and no time.
  expect(setChanges([una], []).sets_removed).toMatchObject([{ title: "Una", starts_at: null }]);
  expect(setChanges([una], [una]).sets_removed).toEqual([]);
});

test("the event's page names an act that is announced before it has a set", async () => {
  const { world, get, post } = signIn();
  const { data: act } = await post("event/102/talent-bookings", { display_name: "Una Lark" });
  const decided = { ...lineupEntryFields, subject_id: act.id, is_public: true };
  // Event 102 starts without decisions or publications, so this is the first row of its line-up
  // and the publish below its first one.
  lineupEntries(world).create({ ...decided, eventId: "102", version: 1, created_at: "", updated_at: "" });
  const { latest_sequence: sequence, fingerprint } = (await get("event/102/lineup/review")).data;
  await post("event/102/lineup/publish", { sequence, fingerprint });
  const { body } = await get(`/_outside/shop/event/${world.events.find("102")!.slug}`);
  // Exactly one mention: the act is neither left out for want of a set nor named twice. With no
  // match at all, match gives null and the expectation fails.
  expect(body.match(/Una Lark/g)).toHaveLength(1);
});

test("a session stays in its room when that gets another name, until it is gone", async () => {
  const { world, post, patch, delete: remove } = signIn();
  const { data } = await post("event/101/sessions", { title: "Yoga for ears", room: "Quay Room" });
  await patch("event/101/stages/2", { name: "Harbour Room" });
  expect(sessions(world).find(data.id)?.room).toBe("Harbour Room");
  await remove("event/101/stages/2");
  // The session itself outlives the stage and only loses its room.
  expect(sessions(world).find(data.id)?.room).toBeNull();
});

test("a session's door link lasts until the day after it, also when it or its whole day moves to a later one", async () => {
  const { world, post, patch } = signIn();
  await post("event/101/sessions/1/door-link", { name: "Balcony" });
  // The row is held on to and its endsAt read again after each change, so the test relies on
  // updates changing this same object.
  const [link] = links(world).all(({ person }) => person === "Balcony");
  const [day] = eventDays(world).all(({ eventId, day_kind }) => eventId === "101" && day_kind === "show");
  // Taken as a number now, so that a later change to the link can't alter it.
  const before = link!.endsAt!.getTime();
  await patch(`event/101/event-days/${day!.id}`, { date: shiftClock(day!.date, { days: 3 }) });
  // The day moves by three, and the link of a session on it must end exactly three days later.
  expect(link!.endsAt!.getTime() - before).toBe(3 * DAY);
  await patch("event/101/sessions/1", { starts_at: "2027-03-03 14:00:00", ends_at: "2027-03-03 15:00:00" });
  // The session now ends on 3 March at 15:00, so the link ends at that time on 4 March.
  expect(link!.endsAt).toEqual(new Date("2027-03-04T15:00:00Z"));
});
