/*
 * Checks the rules for planning a pickup, moving a flight, filling in a vehicle and undoing a
 * mark, all as plain functions without a server. The tables give only what differs from a valid
 * base, so each row shows the one thing that it is about.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { nextPickupStatus, Pickup } from "./ground-day";
import { pickupChanges, planOf, signedMinutes, type PlanForm } from "./plan";
import { vehicleProblem } from "./vehicle-form";

const start: PlanForm = {
  driver: "1",
  vehicle: "",
  drive: 40,
  bags: null,
  pickupAt: "2027-01-04 15:10:00",
  version: 1,
};
/**
 * These two differ in their source alone. An unchanged drive of 40 minutes is left out when it was
 * entered, but sent when it was estimated.
 */
const entered = { driveTime: { minutes: 40, source: "entered" } };
const estimated = { driveTime: { minutes: 40, source: "estimated" } };

// A cleared driver is sent as null, while an untouched one is left out. A cleared pickup time
// isn't sent at all.
test.each([
  [{}, entered, {}],
  [{}, estimated, { drive_minutes: 40 }],
  [{ driver: "", bags: 3 }, entered, { driver_id: null, bags: 3 }],
  [{ drive: null }, entered, { drive_minutes: null }],
  [{ pickupAt: "2027-01-04T15:55:00" }, entered, { pickup_at: "2027-01-04 15:55:00" }],
  [{ pickupAt: "" }, entered, {}],
])("a plan that changes %o of a drive %o sends %o", (changes, pickup, sent) =>
  expect(pickupChanges({ ...start, ...changes }, start, pickup)).toEqual(sent),
);

// Without an id `planOf` puts the name in `driver`. Clearing it then differs from the start, which
// is what makes the null go out.
test("a driver who was typed by hand can be taken off a pickup", () => {
  const pickup = parse(Pickup, { id: 1, status: "assigned", driver_name: "Gareth", drive_time: entered.driveTime });
  const plan = planOf(pickup);
  expect(plan.driver).toBe("Gareth");
  expect(pickupChanges({ ...plan, driver: "" }, plan, pickup)).toEqual({ driver_id: null });
});

// Each limit is tried along with the first number past it.
test.each([
  ["720", false, 720],
  ["721", false, undefined],
  ["180", true, -180],
  ["181", true, undefined],
  ["0", false, undefined],
  ["2.5", false, undefined],
])("%s minutes, early: %s, move a pickup by %s", (typed, isEarly, minutes) =>
  expect(signedMinutes(typed, isEarly)).toBe(minutes),
);

// No luggage space is allowed, and so are exactly 80 seats.
test.each([
  [{ name: " " }, "name"],
  [{ seats: 0 }, "seats"],
  [{ seats: 81 }, "seats"],
  [{ luggageSpace: 201 }, "luggageSpace"],
  [{ seats: 80, luggageSpace: null }, undefined],
])("a vehicle with %o has a problem with its %s", (typed, problem) =>
  expect(vehicleProblem({ name: "Van", seats: 4, luggageSpace: 2, plate: "", ...typed })).toBe(problem),
);

test("an undone pickup goes back one step", () => {
  expect(nextPickupStatus("completed", "undone")).toBe("en_route");
  expect(nextPickupStatus("en_route", "undone")).toBe("assigned");
});
