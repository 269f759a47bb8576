import { expect, test } from "vitest";
import { signIn } from "../test-client.ts";
import { draftOf, lineupEntries, lineupEntryFields, setsWithNames } from "./lineup.ts";

test("a talk is in its speakers' lines, and once in the timetable, by its own name where people can pick it", async () => {
  const { world, get, post, put } = signIn();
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
  await put(`event/104/programming-items/${item.id}`, { ...talk, start_at: "2027-03-04 11:00:00", version: 1 });
  const { entries } = (await get("event/104/lineup")).data;
  const at = [{ id: String(item.id), starts_at: "2027-03-04T11:00:00" }];
  expect(entries).toMatchObject([
    { name: "Ines Dahl", sets: at },
    { name: "Omar Reyes", sets: at },
  ]);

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
  expect(timetable()).toEqual(["Ines Dahl & Omar Reyes"]);
  const { data: session } = await post("event/104/sessions", {
    title: "Measuring quiet",
    programming_item_id: item.id,
  });
  show("session", session.id);
  expect(timetable()).toEqual(["Measuring quiet"]);
});
