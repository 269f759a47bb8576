/*
 * Parses records through their schemas and checks which status comes out. A status the schemas
 * don't know is replaced by one that fits the record's other fields, and two words for a missed
 * delivery end as one. Undecided applications are checked by a plain filter.
 */
import { expect, test } from "vitest";
import { parse, type Schema } from "@/kernel/api/record";
import { passes } from "@/people/passes";
import { deliveryBookings } from "./arrivals/deliveries";
import { foundItems } from "./lost-property/lost-property";
import { isUndecided } from "./programme/applications";

/**
 * Arrival and departure share this instant in the last case, so "departed" can't depend on
 * departure being later.
 */
const NOON = "2027-01-29T12:00:00Z";
const DELIVERY = { organisation: {}, window: { id: 1 } };

test.each<[Schema<object>, object, string]>([
  [passes.of, {}, "waiting"],
  [foundItems.of, {}, "held"],
  [deliveryBookings.of, DELIVERY, "approved"],
  [deliveryBookings.of, { ...DELIVERY, arrived_at: NOON }, "arrived"],
  [deliveryBookings.of, { ...DELIVERY, arrived_at: NOON, departed_at: NOON }, "departed"],
])("a word that only the server knows leaves the next step open (%#)", (of, sent, status) =>
  expect(parse(of, { id: 1, status: "theirs", ...sent })).toMatchObject({ status }),
);

test("a vehicle that didn't come is over under either word", () =>
  expect(parse(deliveryBookings.of, { id: 1, status: "no_show", ...DELIVERY })).toMatchObject({
    status: "not_arrived",
  }));

test("an application waits until it is accepted or rejected", () =>
  expect(["submitted", "shortlisted", "accepted", "rejected"].filter((status) => isUndecided({ status }))).toEqual([
    "submitted",
    "shortlisted",
  ]));
