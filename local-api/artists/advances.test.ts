import { expect, test } from "vitest";
import { makeLink } from "../portals/links.ts";
import { signIn } from "../test-client.ts";
import { saveSection } from "./advance-writes.ts";
import { advances, fieldsOf } from "./advances.ts";

test("an accepted set time goes on following the schedule, names each of several sets, and yields to the team's words", async () => {
  const { world, post, patch } = signIn();
  const { data: speaker } = await post("event/104/talent-bookings", { display_name: "Ines Dahl" });
  await post("event/104/advances/prepare");
  const row = advances(world).all(({ talent_booking_id }) => talent_booking_id === speaker.id)[0]!;
  const schedule = () => row.sections.find(({ section_key }) => section_key === "schedule")!;
  const setTime = () => fieldsOf(world, row, schedule()).set_time;
  const talk = { kind: "session", title: "Measuring quiet", participants: [{ talent_booking_id: speaker.id }] };
  const { data: first } = await post("event/104/programming-items", { ...talk, start_at: "2027-03-03 11:00:00" });
  saveSection(world, row, schedule(), { accept_orin_fields: true }, "system");
  await patch(`event/104/programming-items/${first.id}`, { start_at: "2027-03-03 14:00:00" });
  expect(setTime()).toBe("14:00");
  await post("event/104/programming-items", { ...talk, start_at: "2027-03-04 09:30:00", venue_label: "Attic" });
  expect(setTime()).toBe("Wed 3 March at 14:00\nThu 4 March at 09:30 · Attic");
  saveSection(world, row, schedule(), { fields: { set_time: "After lunch" } }, "collaborator");
  expect(setTime()).toBe("After lunch");
});

test("an act's team can't open its advance any more once the booking is deleted", async () => {
  const { world, post, get, delete: remove } = signIn();
  const { data: speaker } = await post("event/104/talent-bookings", { display_name: "Ines Dahl" });
  await post("event/104/advances/prepare");
  const { id } = advances(world).all(({ talent_booking_id }) => talent_booking_id === speaker.id)[0]!;
  const link = makeLink(world, { kind: "advance", eventId: "104", subjectId: id, person: "Ines Dahl" });
  expect((await get(`links/${link.id}`)).status).toBe(200);
  await remove(`event/104/talent-bookings/${speaker.id}`);
  expect((await get(`links/${link.id}`)).status).toBe(410);
});
