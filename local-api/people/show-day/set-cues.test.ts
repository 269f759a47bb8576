import { expect, it } from "vitest";
import { artists } from "../../artists/artists.ts";
import { programmingItems } from "../../artists/programme.ts";
import { signIn } from "../../test-client.ts";
import { cues } from "../cues.ts";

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
  expect(titles().filter((title) => title === "Mira Solberg")).toHaveLength(2);
});

it("keeps a set's open end when it moves, and names whoever plays it now", async () => {
  const { world, put } = signIn();
  const [cue] = cues(world).all(({ eventId, kind }) => eventId === "101" && kind === "set");
  const set = programmingItems(world).find(cue!.programming_item_id!)!;
  const path = `event/101/programming-items/${set.id}`;
  await put(path, { ...set, end_at: null });
  const participants = [{ ...set.participants[0]!, talent_booking_id: 6 }];
  await put(path, { ...set, participants, start_at: `${cue!.day_date} 19:10:00` });
  expect(set).toMatchObject({ start_at: `${cue!.day_date} 19:10:00`, end_at: null });
  expect(cue).toMatchObject({ starts_at: set.start_at, talent_booking_id: 6 });
});

it("is on time again once the rest of a late stage's day has moved by as much", async () => {
  const { world, get, post } = signIn();
  const sets = cues(world).all(({ eventId, kind, stage_id }) => eventId === "101" && kind === "set" && stage_id === 1);
  const [first, second] = sets.toSorted((one, other) => one.starts_at.localeCompare(other.starts_at));
  const day = first!.day_date;
  const latest = async () => (await get(`event/101/show-day/live?day=${day}&stage=1`)).data.timing;
  const times = { actual_start: first!.starts_at, actual_finish: `${day} 20:25:00` };
  await post(`event/101/show-day/cues/${first!.id}/status`, { status: "done" });
  await post(`event/101/show-day/cues/${first!.id}/times`, times);
  expect((await latest()).stages).toMatchObject([{ lateness_minutes: 10 }]);

  const { next_cue_id } = (await latest()).stages[0];
  await post(`event/101/show-day/cues/${next_cue_id}/shift`, { minutes: 10, reflow: true });
  const { stages, cues: timings } = await latest();
  expect(stages).toMatchObject([{ lateness_minutes: 0 }]);
  const { projected_start } = timings.find(({ cue_id }: { cue_id: number }) => cue_id === Number(second!.id));
  expect(projected_start).toBe(second!.starts_at);
});

it("keeps one time for a set, on the schedule and in the run of show", async () => {
  const { world, put, post, delete: remove } = signIn();
  const [cue] = cues(world).all(({ eventId, kind }) => eventId === "101" && kind === "set");
  const set = programmingItems(world).find(cue!.programming_item_id!)!;
  const times = () => [cue!.starts_at, set.start_at, set.end_at].map((time) => time?.slice(11, 16));
  expect(times()).toEqual(["19:30", "19:30", "20:15"]);

  await post(`event/101/show-day/cues/${cue!.id}/shift`, { minutes: 10, reflow: false });
  expect(times()).toEqual(["19:40", "19:40", "20:25"]);

  const day = cue!.day_date;
  const moved = { ...set, start_at: `${day} 19:20:00`, end_at: `${day} 20:15:00`, venue_id: 2 };
  await put(`event/101/programming-items/${set.id}`, moved);
  expect(times()).toEqual(["19:20", "19:20", "20:15"]);
  expect(cue).toMatchObject({ duration_minutes: 55, stage_id: 2 });

  await post("event/101/show-day/lock", { day, stage_id: 2 });
  await put(`event/101/programming-items/${set.id}`, { ...moved, start_at: `${day} 19:00:00`, version: set.version });
  expect(times()).toEqual(["19:20", "19:00", "20:15"]);

  await post("event/101/show-day/unlock", { day, stage_id: 2 });
  await remove(`event/101/programming-items/${set.id}`);
  expect(cues(world).find(cue!.id)).toBeUndefined();
});
