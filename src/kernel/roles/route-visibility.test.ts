import { expect, test } from "vitest";
import { testUser } from "@/test/users";
import { decideRouteVisibility, type Visit } from "./route-visibility";

const guarded = { alwaysDisplaySection: false };
const staff = testUser({ ksStaff: true, ksRole: "ks_support" });

test.each<[string, Partial<Visit>, string]>([
  ["a route without settings, to anybody", { appearance: undefined }, "show"],
  ["a guarded route, to an ordinary user", {}, "refuse"],
  ["a guarded route, to staff", { user: staff }, "show"],
  [
    "a route that is switched off, to staff",
    { user: staff, appearance: { ...guarded, displaySection: false } },
    "refuse",
  ],
  [
    "a route kept from the team, to support",
    { user: staff, appearance: { ...guarded, isVisibleForKsrTeam: false } },
    "show",
  ],
  ["an event's route, to its admin", { isEvent: true, eventRole: "admin" }, "show"],
  ["another route, to the selected event's admin", { eventRole: "admin" }, "refuse"],
  ["an event's route, to its producer", { isEvent: true, eventRole: "producer" }, "refuse"],
  [
    "a route for producers, to one",
    { isEvent: true, eventRole: "producer", appearance: { ...guarded, isVisibleForProducer: true } },
    "show",
  ],
  [
    "any route for door staff, to them",
    { eventRole: "staff", appearance: { ...guarded, isVisibleForDoorStaff: true } },
    "show",
  ],
  [
    "a tour's route, to an unverified maker of tours",
    { isTour: true, user: testUser({ verifyInfo: null, clientRoles: { createTour: true } }) },
    "show",
  ],
  ["a tour's route, to another unverified user", { isTour: true, user: testUser({ verifyInfo: null }) }, "verify"],
])("%s", (_, visit, decision) => {
  expect(decideRouteVisibility({ appearance: guarded, user: testUser(), ...visit })).toBe(decision);
});
