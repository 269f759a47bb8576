/*
 * Checks through requests that acts, schedule, event days and stages keep in step with the cues of
 * the run of show, and what the live view, the day sheets and the running-order check make of
 * them. Each test signs in to a world of its own, changes it and then looks at its tables or at an
 * answer. Rows taken from a table are the live ones: a cue held since before a request shows what
 * the request did, and setting a field on it plans by hand. Where the time matters, the test first
 * moves the world's clock.
 */
import { expect, it } from "vitest";
import { shiftClock } from "../../../src/kernel/format/wall-clock.ts";
import { artists } from "../../artists/artists.ts";
import { eventDays, programmingItems } from "../../artists/programme.ts";
import { momentAt } from "../../events/event-rules.ts";
import { signIn } from "../../test-client.ts";
import { cues, endOf } from "../cues.ts";

// Two acts share one of the sets, so a new name has to reach both a title of its own and a joint
// one.
it("calls an act by its new name, and takes one that is no longer booked off the schedule and out of the run of show", async () => {
  const { world, put, delete: remove } = signIn();
  const titles = () =>
    cues(world)
      .all(({ eventId, kind }) => eventId === "101" && kind === "set")
      .map(({ title }) => title);
  expect(titles()).toEqual(expect.arrayContaining(["Tin Harbour", "Mira Solberg and Tin Harbour"]));
  await put("event/101/talent-bookings/5", { ...artists(world).find("5")!, display_name: "Tin Harbor" });
  expect(titles()).toEqual(expect.arrayContaining(["Tin Harbor", "Mira Solberg and Tin Harbor"]));
  await remove("event/101/talent-bookings/5");
  expect(titles()).not.toContain("Tin Harbor");
  // The shared set stays, now under the other act's name alone, and counts beside the one that act
  // plays by itself.
  expect(titles().filter((title) => title === "Mira Solberg")).toHaveLength(2);
});

it("has an act's sound check under its new name, and none once the act is no longer booked", async () => {
  const { world, patch, delete: remove } = signIn();
  // Asked anew each time, as a list taken earlier would still hold a cue that has since been
  // removed.
  const soundChecks = () => cues(world).all((cue) => cue.talent_booking_id === 1 && cue.kind === "sound_check");
  await patch("event/101/talent-bookings/1", { display_name: "Orchid" });
  expect(soundChecks()).toMatchObject([{ title: "Sound check: Orchid" }]);
  await remove("event/101/talent-bookings/1");
  expect(soundChecks()).toEqual([]);
});

it("moves an act's sound check with its set, also from a stage that is gone", async () => {
  const { world, patch, delete: remove } = signIn();
  const [soundCheck] = cues(world).all((cue) => cue.talent_booking_id === 1 && cue.kind === "sound_check");
  const [set] = programmingItems(world).all(({ participants }) => participants[0]?.talent_booking_id === 1);
  const moveTo = (venue_id: number) => patch(`event/101/programming-items/${set!.id}`, { venue_id });
  await moveTo(2);
  expect(soundCheck).toMatchObject({ stage_id: 2 });
  // With stage 2 deleted, the set moves on from a stage that can no longer be found, and the sound
  // check must still go along.
  await remove("event/101/stages/2");
  await moveTo(3);
  expect(soundCheck).toMatchObject({ stage_id: 3 });
  // At its planned end the sound check is over, so the set's move to stage 1 leaves it on stage 3,
  // where it took place.
  world.clock.moveTo(momentAt(world.events.find("101")!, endOf(soundCheck!)));
  await moveTo(1);
  expect(soundCheck).toMatchObject({ stage_id: 3 });
});

it("moves an act's sound check with the set that it is for, also where the act plays again later", async () => {
  const { world, patch, post } = signIn();
  const [soundCheck] = cues(world).all((cue) => cue.talent_booking_id === 1 && cue.kind === "sound_check");
  const [set] = programmingItems(world).all(({ participants }) => participants[0]?.talent_booking_id === 1);
  // The encore begins 30 minutes after the set ends and has the same act, so the act alone does
  // not tell which of the two the sound check is for.
  const encore = { venue_id: 1, start_at: shiftClock(set!.end_at!, { minutes: 30 }), participants: set!.participants };
  const { data: later } = await post("event/101/programming-items", { ...encore, title: "Encore" });
  await patch(`event/101/programming-items/${later.id}`, { venue_id: 2 });
  expect(soundCheck).toMatchObject({ stage_id: 1 });
  // Back on stage 1, the encore is out of the way before the earlier set moves, which is the one
  // the sound check must follow.
  await patch(`event/101/programming-items/${later.id}`, { venue_id: 1 });
  await patch(`event/101/programming-items/${set!.id}`, { venue_id: 2 });
  expect(soundCheck).toMatchObject({ stage_id: 2 });
});

it("has an act's sound check on the day that its set moved to, and back", async () => {
  const { world, patch } = signIn();
  const [soundCheck] = cues(world).all((cue) => cue.talent_booking_id === 1 && cue.kind === "sound_check");
  const [set] = programmingItems(world).all(({ participants }) => participants[0]?.talent_booking_id === 1);
  const { day_date, starts_at } = soundCheck!;
  // Taken out as plain strings before the first move, since the rows themselves change with it.
  const { start_at } = set!;
  // The end is cleared as well: after a move to the next day, the old end would lie before the new
  // start.
  const moveTo = (time: string) => patch(`event/101/programming-items/${set!.id}`, { start_at: time, end_at: null });
  // The set goes a day on and also half an hour earlier, but the sound check changes its day alone
  // and keeps its clock time.
  await moveTo(shiftClock(start_at, { days: 1, minutes: -30 }));
  const nextDay = shiftClock(day_date, { days: 1 });
  expect(soundCheck).toMatchObject({ day_date: nextDay, starts_at: shiftClock(starts_at, { days: 1 }) });
  await moveTo(start_at);
  expect(soundCheck).toMatchObject({ day_date, starts_at });
});

it("has what an act does right before its set earlier, too, once the set is", async () => {
  const { world, patch, post } = signIn();
  const [soundCheck] = cues(world).all((cue) => cue.talent_booking_id === 1 && cue.kind === "sound_check");
  const [set] = programmingItems(world).all(({ participants }) => participants[0]?.talent_booking_id === 1);
  const startAt = (start_at: string) => patch(`event/101/programming-items/${set!.id}`, { start_at });
  const { starts_at } = soundCheck!;
  // There is time between the sound check and the set, so the set can begin an hour earlier
  // without it.
  await startAt(shiftClock(set!.start_at, { minutes: -60 }));
  expect(soundCheck).toMatchObject({ starts_at });
  // Now they touch: the sound check ends when the set begins, and the 20 minutes of unloading end
  // when the sound check begins.
  soundCheck!.starts_at = shiftClock(set!.start_at, { minutes: -soundCheck!.duration_minutes });
  const { data: loadIn } = await post("event/101/show-day/cues", {
    title: "Unload",
    day_date: soundCheck!.day_date,
    starts_at: shiftClock(soundCheck!.starts_at, { minutes: -20 }),
    duration_minutes: 20,
    talent_booking_id: 1,
  });
  // The half hour goes down the whole chain: the set takes the sound check along, and that takes
  // the unloading, so that each still ends where the next begins.
  await startAt(shiftClock(set!.start_at, { minutes: -30 }));
  expect(endOf(soundCheck!)).toBe(set!.start_at);
  expect(endOf(cues(world).find(loadIn.id)!)).toBe(soundCheck!.starts_at);
});

it("has the changeover once a set that plays longer is over", async () => {
  const { world, patch } = signIn();
  const [changeover] = cues(world).all(({ kind }) => kind === "changeover");
  // The set is found by its end, which is where the changeover begins; a later end must not break
  // that link.
  const set = programmingItems(world).all(({ end_at }) => end_at === changeover!.starts_at)[0]!;
  const end_at = shiftClock(set.end_at!, { minutes: 10 });
  await patch(`event/101/programming-items/${set.id}`, { end_at });
  expect(changeover).toMatchObject({ starts_at: end_at, duration_minutes: 15 });
});

it("has a parade on every stage's day sheet, and not what was planned for a stage that is gone", async () => {
  const { get, post, delete: remove } = signIn();
  const [show] = (await get("event/101/event-days")).data.filter(
    (day: { day_kind: string }) => day.day_kind === "show",
  );
  const titles = async () =>
    (await get(`event/101/show-day/day-sheet?kind=stage&id=3&day=${show.date}`)).data.cues.map(
      ({ title }: { title: string }) => title,
    );
  const starts_at = `${show.date} 18:30:00`;
  // No stage is given, so the parade belongs to the whole site and shows on the sheet of stage 3
  // as well.
  await post("event/101/show-day/cues", { title: "Parade", day_date: show.date, starts_at, duration_minutes: 45 });
  const before = await titles();
  expect(before).toEqual(expect.arrayContaining(["Doors", "Parade"]));
  // Cues of a deleted stage must not pass for cues of the whole site, or they would turn up on the
  // sheet of stage 3.
  await remove("event/101/stages/1");
  expect(await titles()).toEqual(before);
});

it("keeps the cues of a night that begins at midnight instead of at eleven", async () => {
  const { world, put } = signIn();
  const [show] = eventDays(world).all(({ eventId, day_kind }) => eventId === "101" && day_kind === "show");
  const date = shiftClock(show!.date, { days: 1 });
  const hours = { start_time: "23:00", end_time: "05:00" };
  await put(`event/101/event-days/${show!.id}`, { ...show!, ...hours });
  const [doors] = cues(world).all(({ day_date, kind }) => day_date === show!.date && kind === "doors");
  const { starts_at } = doors!;
  // One hour later is already the next date, so the day's date jumps by one although it is the
  // same night. The doors go to the new day_date but keep the moment they had.
  await put(`event/101/event-days/${show!.id}`, { ...show!, ...hours, date, start_time: "00:00" });
  expect(doors).toMatchObject({ day_date: date, starts_at });
});

it("opens the doors with their day, unless they were planned for another time", async () => {
  const { world, put } = signIn();
  const [show] = eventDays(world).all(({ eventId, day_kind }) => eventId === "101" && day_kind === "show");
  const [doors] = cues(world).all(({ day_date, kind }) => day_date === show!.date && kind === "doors");
  const openAt = (start_time: string) => put(`event/101/event-days/${show!.id}`, { ...show!, start_time });
  // The first change gives the day a known start; the second then shows that the doors go with it.
  await openAt("18:00");
  await openAt("18:30");
  expect(doors!.starts_at).toBe(`${show!.date} 18:30:00`);
  // The doors now differ from the day's start of 18:30, so they count as planned for another time,
  // and a new start of 17:00 leaves them alone.
  doors!.starts_at = `${show!.date} 18:45:00`;
  await openAt("17:00");
  expect(doors!.starts_at).toBe(`${show!.date} 18:45:00`);
});

it("drafts the doors and the last entry when the event has them, and the doors' cue follows", async () => {
  const { world, patch, post } = signIn();
  const day = world.events.find("105")!.startDate!.slice(0, 10);
  const open = (checkInStart: string) =>
    patch("events/105", { checkInStart: `${day} ${checkInStart}:00`, checkInEnd: `${day} 21:15:00` });
  await open("17:45");
  const { data: draft } = await post("event/105/show-day/run-of-show/draft", { day });
  expect(draft.cues).toContainEqual(expect.objectContaining({ title: "Last entry", starts_at: `${day} 21:15:00` }));
  // The answer to the draft request is itself the body for applying it.
  await post("event/105/show-day/run-of-show/draft/apply", draft);
  const doors = () => cues(world).all(({ eventId, kind }) => eventId === "105" && kind === "doors");
  expect(doors()).toMatchObject([{ starts_at: `${day} 17:45:00` }]);
  await open("18:15");
  // The list must have exactly one element, so the doors' cue is moved and not added a second
  // time.
  expect(doors()).toMatchObject([{ starts_at: `${day} 18:15:00` }]);
});

it("calls the doors and the last entry as the event names them, also where their times were guessed first", async () => {
  const { world, patch, post } = signIn();
  const day = world.events.find("105")!.startDate!.slice(0, 10);
  // Drafted before the test gives the event any times for entry, so both cues begin at guessed
  // ones.
  const { data: draft } = await post("event/105/show-day/run-of-show/draft", { day });
  await post("event/105/show-day/run-of-show/draft/apply", draft);
  // The first round goes from the guess to named times, the second from named times to others.
  for (const times of [
    ["17:45", "21:15"],
    ["18:15", "21:30"],
  ]) {
    const [checkInStart, checkInEnd] = times.map((time) => `${day} ${time}:00`);
    await patch("events/105", { checkInStart, checkInEnd });
    // Exactly two cues may match, the doors first and the last entry second, in the table's order.
    const planned = cues(world).all(({ eventId, title }) => eventId === "105" && /Doors|Last entry/.test(title));
    expect(planned.map(({ starts_at }) => starts_at)).toEqual([checkInStart, checkInEnd]);
  }
});

it("keeps the last entry of a festival's first day on that day when the festival moves", async () => {
  const { world, patch, post } = signIn();
  const [startDate, endDate] = [world.events.find("105")!.startDate!, world.events.find("105")!.endDate!];
  const { data: draft } = await post("event/105/show-day/run-of-show/draft", { day: startDate.slice(0, 10) });
  await post("event/105/show-day/run-of-show/draft/apply", draft);
  const moved = (time: string) => shiftClock(time, { days: 7 });
  await patch("events/105", { startDate: moved(startDate), endDate: moved(endDate) });
  const [cue] = cues(world).all(({ eventId, title }) => eventId === "105" && title === "Last entry");
  // Just the date counts here: the cue belongs to the first day and must not be drawn to the
  // festival's end.
  expect(cue!.starts_at.slice(0, 10)).toBe(moved(startDate).slice(0, 10));
});

it("opens a festival's days from their first set to their last, and as planned when only the festival's start moves", async () => {
  const { world, patch, post } = signIn();
  const { startDate } = world.events.find("105")!;
  const day = shiftClock(startDate!, { days: 1 }).slice(0, 10);
  // Each call leaves the end on the second day at 23:00 and changes nothing but the hour of the
  // start.
  const startAt = (time: string) =>
    patch("events/105", { startDate: `${startDate!.slice(0, 10)} ${time}:00`, endDate: `${day} 23:00:00` });
  const draft = async (of = day) => (await post("event/105/show-day/run-of-show/draft", { day: of })).data;
  const doorsAt = (time: string, of = day) => expect.objectContaining({ kind: "doors", starts_at: `${of} ${time}:00` });
  await post("event/105/programming-items", { title: "Parade", start_at: `${day} 12:30:00` });
  const [firstDay, end_at] = [startDate!.slice(0, 10), `${startDate!.slice(0, 10)} 23:30:00`];
  await post("event/105/programming-items", { title: "Ceilidh", start_at: `${firstDay} 22:00:00`, end_at });
  // A rehearsal before the festival's start must not open the first day: its doors are expected at
  // 17:00, not at 15:00.
  await post("event/105/programming-items", { title: "Rehearsal", start_at: `${firstDay} 15:00:00` });
  await startAt("17:00");
  expect((await draft(firstDay)).cues).toContainEqual(doorsAt("17:00", firstDay));
  // The first day closes when its last set ends, at 23:30, and not with the festival's own end a
  // day later.
  expect((await draft(firstDay)).cues).toContainEqual(expect.objectContaining({ kind: "curfew", starts_at: end_at }));
  // The second day opens with whichever is earlier, its first set or the clock time of the
  // festival's start: here the parade at 12:30 and not 17:00, further down 12:00 and not 12:30.
  expect((await draft()).cues).toContainEqual(doorsAt("12:30"));
  await startAt("12:00");
  await post("event/105/show-day/run-of-show/draft/apply", await draft());
  // The second day's doors stay at 12:00 as planned, since this start is that of the first day.
  await startAt("13:00");
  expect(cues(world).all(({ eventId }) => eventId === "105")).toContainEqual(doorsAt("12:00"));
});

it("opens the doors when the event says so, also where its start moves with them or alone", async () => {
  const { world, patch, post } = signIn();
  const day = world.events.find("105")!.startDate!.slice(0, 10);
  const open = (start: string, doors: string) =>
    patch("events/105", {
      startDate: `${day} ${start}:00`,
      checkInStart: `${day} ${doors}:00`,
      checkInEnd: `${day} 21:15:00`,
    });
  // Start and doors agree at first, so the cue's time alone does not tell which of them it goes
  // by.
  await open("18:00", "18:00");
  const { data: draft } = await post("event/105/show-day/run-of-show/draft", { day });
  await post("event/105/show-day/run-of-show/draft/apply", draft);
  // Both move, to different times; then the start alone moves onto the doors' time; then it moves
  // away again. In the last round a cue that followed the start, because both stood at 18:30,
  // would end up at 18:45.
  for (const [start, doors] of [
    ["19:00", "18:30"],
    ["18:30", "18:30"],
    ["18:45", "18:30"],
  ]) {
    await open(start!, doors!);
    const [cue] = cues(world).all(({ eventId, kind }) => eventId === "105" && kind === "doors");
    expect(cue!.starts_at).toBe(`${day} ${doors}:00`);
  }
});

it("keeps a set's open end when it moves, and names whoever plays it now", async () => {
  const { world, put } = signIn();
  const [cue] = cues(world).all(({ eventId, kind }) => eventId === "101" && kind === "set");
  const set = programmingItems(world).find(cue!.programming_item_id!)!;
  const path = `event/101/programming-items/${set.id}`;
  // Clears the end on the live row too, so spreading the set again further down carries the null
  // along.
  await put(path, { ...set, end_at: null });
  const participants = [{ ...set.participants[0]!, talent_booking_id: 6 }];
  // New act and new time come in a single request. The cue has a duration, but no end may be
  // worked out from it and written to the schedule.
  await put(path, { ...set, participants, start_at: `${cue!.day_date} 19:10:00` });
  expect(set).toMatchObject({ start_at: `${cue!.day_date} 19:10:00`, end_at: null });
  expect(cue).toMatchObject({ starts_at: set.start_at, talent_booking_id: 6 });
});

it("is on time during a changeover or before a long pause, and once a late stage's day has moved by as much", async () => {
  const { world, get, post } = signIn();
  const sets = cues(world).all(({ eventId, kind, stage_id }) => eventId === "101" && kind === "set" && stage_id === 1);
  // The table need not be in playing order. Times written this way sort correctly as text.
  const [first, second] = sets.toSorted((one, other) => one.starts_at.localeCompare(other.starts_at));
  const day = first!.day_date;
  const latest = async () => (await get(`event/101/show-day/live?day=${day}&stage=1`)).data.timing;
  // The set is entered as begun on time, so lateness can come from its finish alone.
  const finish = (time: string) =>
    post(`event/101/show-day/cues/${first!.id}/times`, {
      actual_start: first!.starts_at,
      actual_finish: `${day} ${time}:00`,
    });
  // The first set is planned until 20:15, so 20:26 falls into the changeover, and the clock by
  // itself makes nothing late.
  world.clock.moveTo(momentAt(world.events.find("101")!, `${day} 20:26:00`));
  await post(`event/101/show-day/cues/${first!.id}/status`, { status: "done" });
  const told = async () => (await get(`event/101/show-day/day-sheet?kind=stage&id=1&day=${day}`)).data.running_late;
  await finish("20:15");
  expect((await latest()).stages).toMatchObject([{ lateness_minutes: 0 }]);
  // Finishing ten minutes early is no delay, so there is nothing to tell the acts.
  await finish("20:05");
  expect(await told()).toEqual([]);
  await finish("20:25");
  expect((await latest()).stages).toMatchObject([{ lateness_minutes: 10 }]);
  expect(await told()).toMatchObject([{ lateness_minutes: 10 }]);
  const { starts_at } = second!;
  // With the next set at 21:00 the pause takes up the ten minutes. The old start is put back
  // afterwards, so that the shift below begins from the original plan.
  second!.starts_at = `${day} 21:00:00`;
  expect((await latest()).stages).toMatchObject([{ lateness_minutes: 0 }]);
  second!.starts_at = starts_at;

  // The plan itself moves by the ten minutes that the stage is late, so forecast and plan meet
  // again.
  await post(`event/101/show-day/cues/${second!.id}/shift`, { minutes: 10, reflow: true });
  const { stages, cues: timings } = await latest();
  expect(stages).toMatchObject([{ lateness_minutes: 0 }]);
  const { projected_start } = timings.find(({ cue_id }: { cue_id: number }) => cue_id === Number(second!.id));
  expect(projected_start).toBe(second!.starts_at);
});

it("tells acts of a delay as it was called, and of none where nobody goes on calling", async () => {
  const { world, get, post } = signIn();
  const sets = cues(world).all(({ eventId, kind, stage_id }) => eventId === "101" && kind === "set" && stage_id === 1);
  const [first] = sets.toSorted((one, other) => one.starts_at.localeCompare(other.starts_at));
  const day = first!.day_date;
  const toldAt = async (time: string) => {
    world.clock.moveTo(momentAt(world.events.find("101")!, `${day} ${time}:00`));
    return (await get(`event/101/show-day/day-sheet?kind=stage&id=1&day=${day}`)).data.running_late;
  };
  await toldAt("19:50");
  await post(`event/101/show-day/cues/${first!.id}/status`, { status: "live" });
  // Called at 19:50 instead of 19:30, the 45-minute set should end at 20:35. At 20:45 it is
  // running over, yet the acts hear of the 20 minutes that were called and no more. By 21:15, with
  // nothing further called, the sheet stops telling of a delay.
  expect(await toldAt("20:45")).toMatchObject([{ lateness_minutes: 20 }]);
  expect(await toldAt("21:15")).toEqual([]);
});

it("has a stage on time until its next act is late, however late its sound checks are or whether they are called", async () => {
  const { world, get, post } = signIn();
  const [first] = cues(world).all(({ title }) => title === "Sound check: Orchid & Iron");
  const day = first!.day_date;
  const stageAt = async (time: string) => {
    world.clock.moveTo(momentAt(world.events.find("101")!, `${day} ${time}:00`));
    return (await get(`event/101/show-day/live?day=${day}&stage=1`)).data.timing.stages[0];
  };
  // A second sound check, which nobody calls at any point, between the first one and the evening's
  // sets.
  const { data: uncalled } = await post("event/101/show-day/cues", {
    kind: "sound_check",
    title: "Sound check",
    stage_id: 1,
    day_date: day,
    starts_at: `${day} 16:30:00`,
    duration_minutes: 30,
  });
  // Used here just to move the clock, so that the status below is entered at that time.
  await stageAt("15:20");
  await post(`event/101/show-day/cues/${first!.id}/status`, { status: "live" });
  await stageAt("16:20");
  await post(`event/101/show-day/cues/${first!.id}/status`, { status: "done" });
  // The uncalled sound check is still the next cue, 90 minutes after its planned start, but it
  // does not make the stage late.
  expect(await stageAt("18:00")).toMatchObject({ lateness_minutes: 0, next_cue_id: uncalled.id });
  // The set planned for 19:30 is next by now, and five minutes without a call make the stage five
  // minutes late.
  const late = await stageAt("19:35");
  expect(late.lateness_minutes).toBe(5);
  expect(cues(world).find(late.next_cue_id)).toMatchObject({ kind: "set" });
});

it("has a stage as late as its latest act, whatever was announced early or is entered afterwards", async () => {
  const { world, get, post } = signIn();
  const sets = cues(world).all(({ eventId, kind, stage_id }) => eventId === "101" && kind === "set" && stage_id === 1);
  const [first, second, third] = sets.toSorted((one, other) => one.starts_at.localeCompare(other.starts_at));
  const day = first!.day_date;
  const latenessOnceCalled = async (time: string, { id }: { id: string | number }) => {
    world.clock.moveTo(momentAt(world.events.find("101")!, `${day} ${time}:00`));
    await post(`event/101/show-day/cues/${id}/status`, { status: "live" });
    return (await get(`event/101/show-day/live?day=${day}&stage=1`)).data.timing.stages[0].lateness_minutes;
  };
  const welcome = { kind: "announcement", title: "Welcome", stage_id: 1, day_date: day, duration_minutes: 5 };
  const { data } = await post("event/101/show-day/cues", { ...welcome, starts_at: `${day} 19:40:00` });
  // Called five minutes before its planned 19:40. Being early here must not be set off against the
  // 20 minutes by which the first set is late.
  await latenessOnceCalled("19:35", data);
  expect(await latenessOnceCalled("19:50", first!)).toBe(20);
  // The third set begins on time at 21:30, although the second was not called. Entering the second
  // at 21:40 changes nothing, since the third comes later in the plan and is the one that counts.
  expect(await latenessOnceCalled("21:30", third!)).toBe(0);
  expect(await latenessOnceCalled("21:40", second!)).toBe(0);
});

it("has nothing late on the morning after, whether its last set was never called or never ended", async () => {
  const { world, get, post } = signIn();
  const ofStage = cues(world).all(
    ({ eventId, kind, stage_id }) => eventId === "101" && kind === "set" && stage_id === 1,
  );
  // The empty place in the pattern skips the second set.
  const [first, , last] = ofStage.toSorted((one, other) => one.starts_at.localeCompare(other.starts_at));
  const day = first!.day_date;
  const timingAt = async (time: string) => {
    world.clock.moveTo(momentAt(world.events.find("101")!, time));
    return (await get(`event/101/show-day/live?day=${day}&stage=1`)).data.timing.stages[0];
  };
  await timingAt(first!.starts_at);
  await post(`event/101/show-day/cues/${first!.id}/status`, { status: "done" });
  // The last set should have begun by now and was not called, but on the evening itself the stage
  // is still running.
  expect(await timingAt(`${day} 21:45:00`)).toMatchObject({ state: "running" });
  const finished = { state: "finished", current_cue_id: null, next_cue_id: null, lateness_minutes: 0 };
  // By nine the next morning the night is over, and a call that nobody made does not count as
  // hours of lateness.
  const morning = shiftClock(`${day} 09:00:00`, { days: 1 });
  expect(await timingAt(morning)).toMatchObject(finished);
  // The other way to forget: the set was called and not ended. Written straight to the row,
  // without a request.
  Object.assign(last!, { status: "live", actual_start: last!.starts_at });
  expect(await timingAt(morning)).toMatchObject(finished);
  // However late it began, it was on that night.
  last!.actual_start = shiftClock(`${day} 00:30:00`, { days: 1 });
  expect(await timingAt(last!.actual_start)).toMatchObject({ current_cue_id: Number(last!.id) });
});

it("expects the curfew at its time, however late the doors open or an announcement that nobody ended", async () => {
  const { world, get, post } = signIn();
  const [doors, curfew] = ["Doors", "Curfew"].map((title) => cues(world).all((cue) => cue.title === title)[0]!);
  const isOnTime = async () => {
    const { timing } = (await get(`event/101/show-day/live?day=${doors!.day_date}&stage=all`)).data;
    // Cues for the whole site have a null stage and get an entry of their own among the stages.
    expect(timing.stages).toContainEqual(expect.objectContaining({ stage_id: null, lateness_minutes: 0 }));
    expect(timing.cues).toContainEqual(
      expect.objectContaining({ cue_id: Number(curfew!.id), projected_start: curfew!.starts_at }),
    );
  };
  world.clock.moveTo(momentAt(world.events.find("101")!, `${doors!.day_date} 18:20:00`));
  // Doors that open late must not push the curfew, which goes by the clock and not by what came
  // before it.
  await post(`event/101/show-day/cues/${doors!.id}/status`, { status: "live" });
  await isOnTime();
  const { data: welcome } = await post("event/101/show-day/cues", {
    kind: "announcement",
    title: "Safety announcement",
    day_date: doors!.day_date,
    starts_at: `${doors!.day_date} 18:20:00`,
    duration_minutes: 5,
  });
  await post(`event/101/show-day/cues/${welcome.id}/status`, { status: "live" });
  // The five-minute announcement has been live for 100 minutes by now, because nobody ended it.
  world.clock.moveTo(momentAt(world.events.find("101")!, `${doors!.day_date} 20:00:00`));
  await isOnTime();
});

it("tells acts their sets before they are planned, plans what is added later, and leaves out what was left out", async () => {
  const { world, get, post, put } = signIn();
  const show = "event/105/show-day";
  const day = world.events.find("105")!.startDate!.slice(0, 10);
  const item = (start: string, ...participants: number[]) => ({
    title: `At ${start}`,
    start_at: `${day} ${start}:00`,
    end_at: `${day} 23:30:00`,
    participants: participants.map((talent_booking_id) => ({ talent_booking_id })),
  });
  const planned = async () =>
    (await get(`${show}/run-of-show?day=${day}`)).data.cues.flatMap((cue: { kind: string; title: string }) =>
      cue.kind === "set" ? cue.title : [],
    );
  const acts = await Promise.all(
    ["Una", "Duo"].map((display_name) => post("event/105/talent-bookings", { display_name })),
  );
  const [una, duo] = acts.map(({ data }) => data.id);
  // No kind is given, and the cue turns up among the sets below: a typed cue is a set unless it
  // says otherwise.
  await post(`${show}/cues`, { day_date: day, starts_at: `${day} 23:40:00`, title: "Last tune" });
  await post("event/105/programming-items", item("21:00", una));
  const { data: leftOut } = await post("event/105/programming-items", item("21:30"));
  // The two items on the schedule have no cues yet, and a cue typed by hand does not change that.
  expect(await planned()).toEqual(["Last tune"]);
  // The act's sheet and its whole stay already have the set, as it stands on the schedule.
  const { data: early } = await get(`${show}/day-sheet?kind=performer&id=${una}&day=${day}`);
  expect(early).toMatchObject({ cues: [{ title: "At 21:00" }], set_starts_at: `${day} 21:00:00` });
  const { data: trip } = await get(`${show}/whole-stay/${una}`);
  expect(trip.items).toMatchObject([{ kind: "set", starts_at: `${day} 21:00:00` }]);

  const { data: draft } = await post(`${show}/run-of-show/draft`, { day });
  const drafted = draft.cues.filter(({ kind }: { kind: string }) => kind === "set");
  expect(drafted).toMatchObject([{ title: "At 21:00" }, { title: "At 21:30" }]);
  // Applies the first of the two drafted sets and leaves out the one at 21:30. Sending the same
  // again saves 0, so repeating the request doubles no cue.
  const apply = () => post(`${show}/run-of-show/draft/apply`, { cues: drafted.slice(0, 1) });
  expect([(await apply()).data, (await apply()).data]).toEqual([{ saved: 1 }, { saved: 0 }]);

  // Now that a set from the day's schedule is planned, a new item gets its cue without another
  // draft, here even a panel that has a label instead of a stage.
  await post("event/105/programming-items", {
    ...item("22:00", una, duo),
    kind: "panel",
    vertical: "conference",
    venue_label: "Foyer",
  });
  // A new time must not bring back a set that was left out of the draft.
  await put(`event/105/programming-items/${leftOut.id}`, { ...leftOut, start_at: `${day} 21:40:00` });
  expect(await planned()).toEqual(["At 21:00", "At 22:00", "Last tune"]);

  const { performers } = (await get(`${show}/day-sheets/options?day=${day}`)).data;
  expect(performers.map(({ name }: { name: string }) => name)).toEqual(expect.arrayContaining(["Una", "Duo"]));
  const sheet = async () => (await get(`${show}/day-sheet?kind=performer&id=${duo}&day=${day}`)).data;
  const stay = async () => (await get(`${show}/whole-stay/${duo}`)).data.items;
  // There is no stage to name, so the item's label takes its place.
  expect(await sheet()).toMatchObject({
    cues: [{ title: "At 22:00" }],
    set_starts_at: `${day} 22:00:00`,
    stage_name: "Foyer",
  });
  expect(await stay()).toMatchObject([{ starts_at: `${day} 22:00:00`, details: { stage: "Foyer" } }]);
  // A skipped cue stays on the sheet, marked as such, but gives no start to be ready for and is
  // gone from the whole stay.
  cues(world).all(({ title }) => title === "At 22:00")[0]!.status = "skipped";
  expect(await sheet()).toMatchObject({ cues: [{ status: "skipped" }], set_starts_at: null });
  expect(await stay()).toEqual([]);
});

it("plans whoever plays in place of a night's only act", async () => {
  const { world, get, post, delete: remove } = signIn();
  const day = world.events.find("105")!.startDate!.slice(0, 10);
  const book = async (display_name: string) => {
    const { data: act } = await post("event/105/talent-bookings", { display_name });
    const participants = [{ talent_booking_id: act.id }];
    // No title is sent, so the set is called by its act, which is how Duo is found at the end.
    await post("event/105/programming-items", { start_at: `${day} 21:00:00`, participants });
    return act.id;
  };
  const una = await book("Una");
  const { data: draft } = await post("event/105/show-day/run-of-show/draft", { day });
  await post("event/105/show-day/run-of-show/draft/apply", draft);
  // This takes away the day's only set. The day must still count as planned, so that the next
  // act's set gets a cue without another draft.
  await remove(`event/105/talent-bookings/${una}`);
  await book("Duo");
  const { cues: planned } = (await get(`event/105/show-day/run-of-show?day=${day}`)).data;
  expect(planned).toContainEqual(expect.objectContaining({ kind: "set", title: "Duo" }));
});

it("knows when a stage that closes after midnight closes", async () => {
  const { world, get, patch } = signIn();
  const day = cues(world).all(({ eventId, kind }) => eventId === "101" && kind === "curfew")[0]!.day_date;
  // Read as 02:00 on the show's own date, closing would lie before the evening's sets, and they
  // would all be reported as too late.
  await patch("event/101/stages/1", { closes_at: "02:00" });
  const { issues } = (await get(`event/101/show-day/running-order/check?day=${day}`)).data;
  expect(issues.map(({ code }: { code: string }) => code)).not.toContain("after_closing");
});

it("moves a set that clashes, and not the one that begins at the same moment", async () => {
  const { world, get, put, post } = signIn();
  const support = programmingItems(world).find("10111")!;
  const headliner = programmingItems(world).find("10112")!;
  const day = headliner.start_at.slice(0, 10);
  // Both sets now begin at 21:30, and the support plays until 22:15.
  await put(`event/101/programming-items/${support.id}`, {
    ...support,
    start_at: headliner.start_at,
    end_at: `${day} 22:15:00`,
  });
  const { issues } = (await get(`event/101/show-day/running-order/check?day=${day}`)).data;
  const [clash] = issues.filter(({ code }: { code: string }) => code === "overlap");
  const fix = { day, issue_key: clash.key, kind: "shift_with_later" };
  await post("event/101/show-day/running-order/fix", fix);
  // The headliner makes up 45 minutes of overlap and 20 of changeover: 65 minutes, from 21:30 to
  // 22:35. The support begins at the very moment the headliner did, and must not be taken along as
  // something later.
  expect([support.start_at, headliner.start_at]).toEqual([`${day} 21:30:00`, `${day} 22:35:00`]);
  const changeovers = cues(world).all(({ kind, day_date }) => kind === "changeover" && day_date === day);
  expect(changeovers.map(({ starts_at }) => starts_at)).toContain(support.end_at);
});

it("needs no changeover between what an act does and its set", async () => {
  const { world, get, post } = signIn();
  const { start_at } = programmingItems(world).find("10112")!;
  const day_date = start_at.slice(0, 10);
  const late = async () =>
    (await get(`event/101/show-day/running-order/check?day=${day_date}`)).data.issues.map(
      ({ params }: { params: { title: string } }) => params.title,
    );
  expect(await late()).toContain("Orchid & Iron");
  const starts_at = shiftClock(start_at, { minutes: -15 });
  // On the same stage and right up to the set, so that what comes before the set is now its own
  // act, which needs no changeover.
  const lineCheck = { kind: "sound_check", title: "Line check", stage_id: 1, talent_booking_id: 1 };
  await post("event/101/show-day/cues", { ...lineCheck, day_date, starts_at, duration_minutes: 15 });
  // Ends as the line check begins and is on no stage, so it needs no time to get to one and adds
  // no clash. The line check is named once, for its own short gap after the set before it.
  const unload = { kind: "load_in", title: "Unload", talent_booking_id: 1, duration_minutes: 10 };
  await post("event/101/show-day/cues", { ...unload, day_date, starts_at: shiftClock(starts_at, { minutes: -10 }) });
  expect((await late()).filter((title: string) => title === "Line check")).toHaveLength(1);
  expect(await late()).not.toContain("Orchid & Iron");
});

it("leaves the evening's sets where they are when a sound check is late", async () => {
  const { get, post } = signIn();
  const day = "2031-05-03";
  function cue(kind: string, time: string) {
    const when = { day_date: day, starts_at: `${day} ${time}:00`, duration_minutes: 60 };
    return post("event/101/show-day/cues", { kind, title: `${kind} ${time}`, stage_id: 1, ...when });
  }
  // Each cue lasts 60 minutes, so both groups are back to back, and the ones after the first of a
  // group have a gap of 0. Between 18:00 and 21:00 the stage is free.
  for (const time of ["15:00", "16:00", "17:00"]) await cue("sound_check", time);
  for (const time of ["21:00", "22:00"]) await cue("set", time);
  const { issues } = (await get(`event/101/show-day/running-order/check?day=${day}`)).data;
  // The first fix is the one suggested. Three free hours after the sound checks let one of them
  // move alone; nothing follows the last set, so the move with the rest comes first there.
  const first = issues.map(({ params, fixes }: { params: { title: string }; fixes: { kind: string }[] }) => [
    params.title,
    fixes[0]?.kind,
  ]);
  expect(first).toEqual([
    ["sound_check 16:00", "shift"],
    ["sound_check 17:00", "shift"],
    ["set 22:00", "shift_with_later"],
  ]);
});

it("keeps one time for a set, on the schedule and in the run of show", async () => {
  const { world, put, post, delete: remove } = signIn();
  const [cue] = cues(world).all(({ eventId, kind }) => eventId === "101" && kind === "set");
  const set = programmingItems(world).find(cue!.programming_item_id!)!;
  const times = () => [cue!.starts_at, set.start_at, set.end_at].map((time) => time?.slice(11, 16));
  expect(times()).toEqual(["19:30", "19:30", "20:15"]);

  // A field set on the cue alone, to see that the shift changes its times and keeps what else was
  // planned.
  cue!.department_keys = ["lighting"];
  await post(`event/101/show-day/cues/${cue!.id}/shift`, { minutes: 10, reflow: false });
  expect(times()).toEqual(["19:40", "19:40", "20:25"]);
  expect(cue!.department_keys).toEqual(["lighting"]);

  const day = cue!.day_date;
  // From 19:20 to 20:15 are 55 minutes, so the cue has to follow both ends of the set, not just
  // its start.
  const moved = { ...set, start_at: `${day} 19:20:00`, end_at: `${day} 20:15:00`, venue_id: 2 };
  await put(`event/101/programming-items/${set.id}`, moved);
  expect(times()).toEqual(["19:20", "19:20", "20:15"]);
  expect(cue).toMatchObject({ duration_minutes: 55, stage_id: 2 });

  // Locks the stage that the set has just moved to. Moving the set, removing it and adding another
  // there are then each refused.
  await post("event/101/show-day/lock", { day, stage_id: 2 });
  const path = `event/101/programming-items/${set.id}`;
  const refused = { status: 422, body: { code: "day_locked" } };
  expect(await put(path, { ...moved, start_at: `${day} 19:00:00`, version: set.version })).toMatchObject(refused);
  expect(await remove(path)).toMatchObject(refused);
  expect(await post("event/101/programming-items", moved)).toMatchObject(refused);
  // Notes change neither time nor stage, so the lock lets them through.
  expect((await put(path, { ...moved, notes: "Bring the bells", version: set.version })).status).toBe(200);
  expect(times()).toEqual(["19:20", "19:20", "20:15"]);

  // An act that won't come isn't on, whatever is locked.
  await remove(`event/101/talent-bookings/${cue!.talent_booking_id}`);
  expect(cues(world).find(cue!.id)).toBeUndefined();
});

it("moves a set on the schedule with the cue that was typed for it, and tells its act one time", async () => {
  const { world, post, get } = signIn();
  const [planned] = cues(world).all(({ eventId, kind }) => eventId === "101" && kind === "set");
  const set = programmingItems(world).find(planned!.programming_item_id!)!;
  for (const cue of cues(world).all(({ eventId }) => eventId === "101")) cues(world).remove(cue.id);
  const { day_date, stage_id, starts_at, talent_booking_id, title } = planned!;
  // The typed cue names no programming item, so it can be matched to the set just by what it says,
  // such as its act, stage and time.
  const typed = { day_date, stage_id, starts_at, talent_booking_id, title, kind: "set", duration_minutes: 30 };
  const { data: cue } = await post("event/101/show-day/cues", typed);
  const { end_at } = set;
  await post(`event/101/show-day/cues/${cue.id}/shift`, { minutes: 30, reflow: false });
  // Start and end both move by 30 minutes, so the set keeps its length on the schedule whatever
  // duration was typed for the cue.
  const later = { starts_at: shiftClock(starts_at, { minutes: 30 }), ends_at: shiftClock(end_at!, { minutes: 30 }) };
  expect(set).toMatchObject({ start_at: later.starts_at, end_at: later.ends_at });
  const sheet = (await get(`event/101/show-day/day-sheet?kind=stage&id=${stage_id}&day=${day_date}`)).data.cues;
  // A single entry, with the end from the schedule: cue and set are told as one thing.
  expect(sheet.filter((each: { title: string }) => each.title === title)).toMatchObject([later]);
  expect(sheet.length).toBeGreaterThan(1);
});

it("leaves a guided tour on its deleted stage, and has one that is taken off its stage on the whole site", async () => {
  const { world, get, post, patch, delete: remove } = signIn();
  const [set] = programmingItems(world).all(({ eventId, venue_id }) => eventId === "101" && venue_id === 2);
  const { start_at, end_at } = set!;
  const addTour = async (title: string) =>
    (await post("event/101/programming-items", { title, venue_id: 2, start_at, end_at, kind: "stage_performance" }))
      .data.id;
  const [tour, parade] = [await addTour("Guided tour"), await addTour("Parade")];
  const day = cues(world).all(({ programming_item_id }) => programming_item_id === tour)[0]!.day_date;
  const onOtherStage = async () => {
    const { data } = await get(`event/101/show-day/day-sheet?kind=stage&id=1&day=${day}`);
    return data.cues.flatMap(({ title }: { title: string }) => title.match(/Guided tour|Parade/) ?? []);
  };
  // Without a stage the parade is for the whole site, so stage 1 has it on its sheet too.
  await patch(`event/101/programming-items/${parade}`, { venue_id: null });
  expect(await onOtherStage()).toEqual(["Parade"]);
  // The tour was meant for stage 2 alone and must not spread to the other stages now that its own
  // is gone.
  await remove("event/101/stages/2");
  expect(await onOtherStage()).toEqual(["Parade"]);
  // A set on a deleted stage can still be given a new one, and its cue goes with it.
  await patch(`event/101/programming-items/${tour}`, { venue_id: 1 });
  expect(await onOtherStage()).toHaveLength(2);
});
