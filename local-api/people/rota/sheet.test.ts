/*
 * Checks how rows of a spreadsheet become shifts: which evening a time after midnight belongs to,
 * whether a written date puts the month first, and what a second import makes of a shift that is
 * already there. The tests on days call readSheet directly with a world of their own, while the
 * one on the repeated import posts its rows through the API.
 */
import { expect, test } from "vitest";
import { eventDays } from "../../artists/programme.ts";
import { signIn } from "../../test-client.ts";
import { World } from "../../world.ts";
import { shifts, shownToWorkers } from "../shifts.ts";
import { readSheet } from "./sheet.ts";

const [FRIDAY, SATURDAY, SUNDAY] = ["2027-07-02", "2027-07-03", "2027-07-04"] as const;

// Two nights until six.
test.each([
  [
    "by the evening that they belong to",
    [`${FRIDAY} 21:30`, `${FRIDAY} 00:30`, `${SATURDAY} 00:30`, `${SATURDAY} 06:00`],
    [`${FRIDAY} 21:30`, `${SATURDAY} 00:30`, `${SUNDAY} 00:30`, `${SUNDAY} 06:00`],
  ],
  [
    "by their evening, of the second night alone",
    [`${SATURDAY} 21:30`, `${SATURDAY} 02:00`],
    [`${SATURDAY} 21:30`, `${SUNDAY} 02:00`],
  ],
  ["by the calendar", [`${FRIDAY} 21:30`, `${SATURDAY} 00:30`, `${SATURDAY} 21:30`, `${SUNDAY} 06:00`]],
  ["by the calendar, of those who come late", [`${SATURDAY} 02:00`, `${SUNDAY} 02:00`]],
])("a rota's hours after midnight, kept %s", (_, written, begin = written) => {
  const world = new World();
  // The days already there go first, so that only the two nights created below decide where a time
  // belongs.
  for (const { id } of eventDays(world).all()) eventDays(world).remove(id);
  const night = { eventId: "101", day_kind: "show", start_time: "22:00", end_time: "06:00" };
  for (const date of [FRIDAY, SATURDAY])
    eventDays(world).create({ ...night, date, version: 1, created_at: "", updated_at: "" });
  const rows = [["Day", "Start", "End"], ...written.map((time) => [...time.split(" "), "08:00"])];
  const times = readSheet(world, "101", rows, ["day", "starts_at", "ends_at"]).map(({ shift }) => shift?.starts_at);
  expect(times).toEqual(begin.map((time) => `${time}:00`));
});

test.each([null, "Yard gate"])(
  "a rota that is read in again has the shifts on a stage, too, in the zone %s",
  async (zone) => {
    const { world, post } = signIn();
    const shift = Object.assign(shifts(world).find("1")!, { zone, stage_id: 2 });
    const { starts_at, ends_at, department, role } = shift;
    // With no zone the place comes from the stage, so the sheet holds what workers are shown and
    // not the field itself.
    const place = shownToWorkers(world, shift).zone!;
    const rows = [place, "Blue tent"].map((each) => [department!, role!, each, starts_at, ends_at]);
    const sheet = { file_name: "rota.csv", rows: [["Team", "Role", "Place", "Starts", "Ends"], ...rows] };
    const { data } = await post("event/101/shifts/imports", sheet);
    expect(data.rows).toMatchObject([
      { problems: [{ code: "on_rota" }] },
      { problems: [], shift: { zone: "Blue tent" } },
    ]);
  },
);

test("days that an American spreadsheet wrote are those around the event", () => {
  const world = new World();
  // Month first, the two days lie within two days of this start; day first they would be 7 March
  // and 7 April, months away, so the nearer reading wins.
  world.events.change("101", { startDate: "2027-07-04 20:00:00" });
  const rows = [["Day", "Start", "End"], ...["7/3/2027", "7/4/2027"].map((day) => [day, "6:00 PM", "11:00 PM"])];
  const times = readSheet(world, "101", rows, ["day", "starts_at", "ends_at"]).map(({ shift }) => shift?.starts_at);
  expect(times).toEqual(["2027-07-03 18:00:00", "2027-07-04 18:00:00"]);
});
