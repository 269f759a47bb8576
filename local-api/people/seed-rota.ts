/*
 * Makes the sample shifts, the people on them, and the departments with their leads. Shifts are
 * sketched by clock time and planned by day relative to their event, then given real dates from
 * the world. Both the shifts and their places call `shiftsOf`, which numbers shifts by their order
 * in the plan, so the places can refer to them by id. Some places are listed by hand and the
 * others are worked out from their position, which also decides who was late or missing.
 */
import { DAY, MINUTE } from "../clock.ts";
import { seededDay } from "../seed.ts";
import { HALL_NIGHTS } from "./seed.ts";
import { fromApiTime, toApiTime } from "../times.ts";
import type { Seed } from "../workspace/collection.ts";
import type { World } from "../world.ts";
import type { departmentFields } from "./departments.ts";
import type { PersonRef } from "./person-ref.ts";
import type { placeFields } from "./shift-places.ts";
import type { shiftFields } from "./shifts.ts";

/**
 * Times need two digits for the hour, because `shiftsOf` compares them as text.
 */
type Sketch = [department: string, role: string, from: string, to: string, people: number, zone?: string];

const BUILD: Sketch[] = [["Stage crew", "Stagehand", "08:00", "16:00", 4, "Yard gate"]];
const WINTER_NIGHT: Sketch[] = [
  ["Entry", "Ticket scanner", "17:30", "22:00", 4, "Main doors"],
  ["Stewards", "Steward", "17:30", "23:30", 5, "Main Hall"],
  ["Cloakroom", "Cloakroom", "18:00", "00:00", 2, "Foyer"],
  ["Stage crew", "Stagehand", "23:00", "02:00", 3, "Yard gate"],
];
const FESTIVAL_DAY: Sketch[] = [
  ["Entry", "Ticket scanner", "11:00", "18:00", 4],
  ["Stewards", "Steward", "12:00", "20:00", 4],
  ["Entry", "Ticket scanner", "18:00", "00:00", 3],
  ["Stewards", "Steward", "20:00", "02:00", 4],
];

/**
 * The five people here have to match the five places made for each hall night in
 * `seedShiftPlaces`.
 */
const HALL_NIGHT: Sketch[] = [["Stage crew", "Stagehand", "16:00", "23:30", 5]];

/**
 * The order gives the shifts their ids: 1 and 2 are the build days, 3 to 6 the winter night, 7 to
 * 18 the festival, and the hall nights follow. A row put in earlier would move the handwritten
 * places to other shifts.
 */
const PLAN: [eventId: string, day: number, shifts: Sketch[]][] = [
  ["101", -2, BUILD],
  ["101", -1, BUILD],
  ["101", 0, WINTER_NIGHT],
  ["108", 0, FESTIVAL_DAY],
  ["108", 1, FESTIVAL_DAY],
  ["108", 2, FESTIVAL_DAY],
  ...HALL_NIGHTS.map((eventId): (typeof PLAN)[number] => [eventId, 0, HALL_NIGHT]),
];

function shiftsOf(world: World) {
  const sketches = PLAN.flatMap(([eventId, day, shifts]) => shifts.map((shift) => ({ eventId, day, shift })));
  return sketches.map(({ eventId, day, shift: [department, role, from, to, headcount_needed, zone = null] }, index) => {
    const date = toApiTime(seededDay(world, eventId, day)).slice(0, 10);
    const starts_at = `${date} ${from}:00`;
    // A shift that ends at an earlier clock time than it starts ends on the next day: 23:00 to
    // 02:00 gets a day added, and so does 18:00 to 00:00.
    const end = fromApiTime(`${date} ${to}:00`) + (to < from ? DAY : 0);
    const times = { starts_at, ends_at: toApiTime(end) };
    return { id: String(index + 1), eventId, ...times, department, role, zone, headcount_needed };
  });
}

export const seedShifts: Seed<typeof shiftFields> = shiftsOf;

/**
 * The festival's places go round these twelve in turn. Shifts that overlap there have at most
 * eight places between them, next to each other in the order, so nobody is on two at once.
 */
const VOLUNTEERS_OF_108 = 12;

/** By the places' order: who didn't come, who forgot to check out, and who stayed much longer. */
const MISSED = [5, 8, 17];
const NO_CHECK_OUT = 20;
/**
 * Place 31 is on the third day's first shift, which ends at 18:00; 95 minutes more make it 19:35.
 */
const OVERTIME = 31;

/** The winter night still has open places. At the festival nearly everybody came, some a little late. */
export const seedShiftPlaces: Seed<typeof placeFields> = (world) => {
  const shifts = shiftsOf(world);
  const winter: [shift: number, person_kind: PersonRef["person_kind"], person_id: number, status: string][] = [
    [1, "crew", 7, "confirmed"],
    [1, "crew", 8, "confirmed"],
    [2, "crew", 7, "invited"],
    [3, "volunteer", 1, "confirmed"],
    [3, "volunteer", 2, "invited"],
    [4, "volunteer", 3, "confirmed"],
    [4, "volunteer", 4, "confirmed"],
    [4, "crew", 6, "declined"],
    [5, "volunteer", 5, "confirmed"],
    [6, "crew", 8, "confirmed"],
  ];
  const ahead = winter.map(([shift_id, person_kind, person_id, status]) => ({
    eventId: "101",
    shift_id,
    person_kind,
    person_id,
    status,
  }));
  // A shift appears once for each person it needs, so the three days of 15 give 45 places, counted
  // from 0 throughout.
  const places = shifts
    .filter(({ eventId }) => eventId === "108")
    .flatMap((shift) => Array.from({ length: shift.headcount_needed }, () => shift));
  const worked = places.map(({ id, eventId, starts_at, ends_at }, index) => {
    const came = !MISSED.includes(index);
    const left = came && index !== NO_CHECK_OUT;
    // Runs from 8 minutes early to 11 late: the first three places get -8, -1 and 6.
    const late = ((index * 7) % 20) - 8;
    const moved = (time: string, minutes: number) => toApiTime(fromApiTime(time) + minutes * MINUTE);
    return {
      eventId,
      shift_id: Number(id),
      person_kind: "volunteer" as const,
      person_id: 101 + (index % VOLUNTEERS_OF_108),
      status: left ? "checked_out" : came ? "checked_in" : "no_show",
      checked_in_at: came ? moved(starts_at, late) : null,
      checked_out_at: left ? moved(ends_at, index === OVERTIME ? 95 : (index * 5) % 15) : null,
    };
  });
  // Five of the eight, in turn. Once somebody stayed away, and once somebody called off late.
  const atHall = shifts
    .filter(({ eventId }) => HALL_NIGHTS.includes(eventId))
    .flatMap(({ id, eventId, starts_at, ends_at }, night) =>
      Array.from({ length: 5 }, (_, place) => {
        // Counted from 0 over all hall nights, 7 is the third place of the second night and 16 the
        // second place of the fourth.
        const status = { 7: "no_show", 16: "declined" }[night * 5 + place] ?? "checked_out";
        const came = status === "checked_out";
        // Each night starts three further along the eight crew members, so the first has numbers 1
        // to 5, the second 4 to 8, and the third 7, 8, 1, 2 and 3.
        return {
          eventId,
          shift_id: Number(id),
          person_kind: "crew" as const,
          person_id: Number(`${eventId}0${((night * 3 + place) % 8) + 1}`),
          status,
          checked_in_at: came ? starts_at : null,
          checked_out_at: came ? ends_at : null,
          ...(status === "declined" && { still_coming: { asked_at: starts_at, answer: "no" } }),
        };
      }),
    );
  const stageManager = { eventId: "101", shift_id: 6, person_kind: "crew" as const, person_id: 1, status: "confirmed" };
  // Ids are given only after joining, so that they run on from one list to the next without
  // repeats.
  return [...ahead, ...worked, ...atHall, stageManager].map((place, index) => ({ id: String(index + 1), ...place }));
};

/** The usual teams, each with the member of the crew who leads it. */
const DEPARTMENTS: [key: string, colour: string, lead: number][] = [
  ["production", "#8b8ff0", 2],
  ["stage", "#38b6a8", 1],
  ["sound", "#e8b931", 3],
  ["lighting", "#f0894b", 5],
  ["security", "#e86a8a", 0],
  ["hospitality", "#6cbf5f", 6],
  ["entry", "#5aa7e0", 2],
];

/**
 * Shared by both seeds below, so that members point to the ids their departments really get.
 */
const departments = ["101", "108"].flatMap((eventId) =>
  DEPARTMENTS.map(([key, colour, lead], index) => ({ eventId, key, colour, lead, id: `${eventId}${index + 1}` })),
);

export const seedDepartments: Seed<typeof departmentFields & { key: string; is_default_name: boolean }> = () =>
  departments.map(({ lead: _, ...department }) => ({
    ...department,
    name: department.key[0]!.toUpperCase() + department.key.slice(1),
    is_default_name: department.key !== "entry",
  }));

/**
 * A lead of 0 means none, so security gets no member. With at most one lead each, the department's
 * id can serve as the member's too. Crew numbers at 108 are ten higher: lead 2 is person 12 there.
 */
export const seedDepartmentMembers: Seed<PersonRef & { department_id: number; is_lead: boolean }> = () =>
  departments
    .filter(({ lead }) => lead)
    .map(({ id, eventId, lead }) => ({
      id,
      eventId,
      department_id: Number(id),
      person_kind: "crew",
      person_id: eventId === "101" ? lead : 10 + lead,
      is_lead: true,
    }));
