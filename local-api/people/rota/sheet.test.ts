import { expect, test } from "vitest";
import { eventDays } from "../../artists/programme.ts";
import { World } from "../../world.ts";
import { readSheet } from "./sheet.ts";

const [FRIDAY, SATURDAY, SUNDAY] = ["2027-07-02", "2027-07-03", "2027-07-04"] as const;

// Two nights until six.
test.each([
  ["by the evening that they belong to", [FRIDAY, SATURDAY], [SATURDAY, SUNDAY]],
  ["by the calendar", [SATURDAY, SUNDAY], [SATURDAY, SUNDAY]],
])("a rota's hours after midnight, kept %s", (_, written, dates) => {
  const world = new World();
  for (const { id } of eventDays(world).all()) eventDays(world).remove(id);
  const night = { eventId: "101", day_kind: "show", start_time: "22:00", end_time: "06:00" };
  for (const date of [FRIDAY, SATURDAY])
    eventDays(world).create({ ...night, date, version: 1, created_at: "", updated_at: "" });
  const rows = [["Day", "Start", "End"], [FRIDAY, "21:30", "02:00"], ...written.map((day) => [day, "00:30", "05:00"])];
  const times = readSheet(world, "101", rows, ["day", "starts_at", "ends_at"]).map(({ shift }) => shift?.starts_at);
  expect(times).toEqual([`${FRIDAY} 21:30:00`, ...dates.map((date) => `${date} 00:30:00`)]);
});
