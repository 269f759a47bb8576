/*
 * Checks the words that the advancing hooks write, against the loaded texts of two namespaces.
 * Each hook is rendered once while the module loads, and the functions it returns are then called
 * outside of any component. The first table compares whole labels; the second turns a status and a
 * body into an error and looks for a telling part of the message.
 */
import { renderHook } from "@testing-library/react";
import { expect, test } from "vitest";
import { loadTexts, withTexts } from "@/test/texts";
import type { AllowanceItem } from "./advancing";
import { useAdvancePlanErrors } from "./useAdvancePlanErrors";
import { useAdvancePlanLabels } from "./useAdvancePlanLabels";
import { useAdvancingLabels } from "./useAdvancingLabels";

/**
 * The texts have to be there before the first hook renders, hence the await at the top of the
 * module.
 */
const wrapper = withTexts(await loadTexts(["eventAdvancing", "eventAdvancePlan"]));
/**
 * Takes what the hook returned on its first render; later renders aren't followed.
 */
const read = <Value,>(hook: () => Value) => renderHook(hook, { wrapper }).result.current;

const advancing = read(useAdvancingLabels);
const plan = read(useAdvancePlanLabels);
const errorText = read(useAdvancePlanErrors);

/**
 * The base of the allowance rows: 3 allowed and 1 used leaves 2, which reads "2 of 3 left".
 */
const rooms = { kind: "rooms", quantity: 3, perPersonPerDay: false, used: 1, remaining: 2, over: false };
/**
 * Keeps the quantity of 3 from rooms, yet its expected words have no number, because askedLabel
 * names only the kind.
 */
const meals = { ...rooms, kind: "meals", perPersonPerDay: true, source: "", version: 1 };
/**
 * The item is spread last, so a row states only what differs from the base.
 */
const line = (item: Partial<AllowanceItem>) => plan.allowanceLine({ ...rooms, source: "", version: 1, ...item });
/**
 * Has the shape of a failed request, with the status and the body under response.
 */
const refused = (status: number, data: object) => errorText({ response: { status, data } });

// The rows also settle which case wins: no limit and a daily number are both written plainly even
// when over is true. Labels are worked out while the table is built, so one that throws stops the
// whole file and not just its row.
test.each([
  ["no limit, whatever is used", line({ quantity: null, used: 5, over: true }), "No limit"],
  ["a number a day, also when it is over", line({ perPersonPerDay: true, over: true }), "3 rooms a night"],
  ["a number that nobody counts", line({ used: null }), "3 rooms"],
  ["more than allowed", line({ used: 4, over: true }), "4 used, more than the 3 allowed"],
  ["what is left", line({}), "2 of 3 left"],
  ["what is asked for", plan.askedLabel("rooms", [{ ...rooms, source: "", version: 1 }]), "hotel rooms"],
  ["what is asked for each", plan.askedLabel("meals", [meals]), "meals a person each day"],
  ["a speaker's section", advancing.sectionLabel({ sectionKey: "technical" }, "speaker"), "AV and slides"],
  ["a speaker's plain field", advancing.fieldLabel("schedule", "doors", "speaker"), "Doors"],
  ["a section of one's own", advancing.sectionLabel({ sectionKey: "custom_14", label: "Wi-Fi" }), "Wi-Fi"],
  ["a field without a text", advancing.fieldLabel("custom_14", "guest_password"), "Guest password"],
  ["a day", advancing.formatDate("2027-01-05"), "5 Jan 2027"],
  ["a day with its weekday", advancing.formatDate("2027-01-05", true), "Tue 5 Jan"],
  ["what is no day", advancing.formatDate("Friday night", true), "Friday night"],
  ["a usual role, however it is written", advancing.roleLabel("TOUR manager"), "Tour manager"],
  ["a stored role", advancing.roleLabel("fohEngineer"), "FOH engineer"],
  ["any other role", advancing.roleLabel("Driver's mate"), "Driver's mate"],
  ["the days that are left", advancing.daysToShow(1), "1 day to go"],
  ["a show that has passed", advancing.daysToShow(-1), "Show has passed"],
])("advancing writes %s", (_, written, expected) => expect(written).toBe(expected));

// The status alone isn't enough: a 409 reads as a newer version with that code or with none, but
// already_decided has words of its own. A 410 goes by its status, even with the code
// version_conflict.
test.each([
  ["a newer version", 409, { code: "version_conflict", data: {} }, /Someone else changed this first/],
  ["a conflict without a code", 409, {}, /Someone else changed this first/],
  ["a 409 with a code of its own", 409, { code: "already_decided", data: {} }, /already answered this ask/],
  ["a closed link", 410, { code: "version_conflict" }, /This link has stopped working/],
  [
    "a full allowance",
    422,
    { code: "allowance_full", data: { kind: "rooms", allowance: 3, used: 3 } },
    /The allowance is 3 hotel rooms and 3 are already used/,
  ],
  ["a full allowance without its numbers", 422, { code: "allowance_full" }, /The allowance is full/],
  ["a role that may not", 403, { code: "forbidden" }, /Your role cannot make this change/],
  ["what is gone", 404, {}, /no longer on the advance/],
  ["anything else", 500, {}, /That did not work/],
])("a refused change says why: %s", (_, status, data, words) => expect(refused(status, data)).toMatch(words));
