/*
 * Checks which talks plannedWith reports as needing the place or people of one fixed talk at the
 * same time.
 */
import { expect, test } from "vitest";
import { plannedWith } from "./same-time";

const TALK = {
  key: "1",
  place: "Quay Room",
  people: ["7"],
  startAt: "2027-01-20 14:00:00",
  endAt: "2027-01-20 14:30:00",
};

// Each row overrides only some fields of a copy with key 2, so whatever it leaves out still
// matches. Times written with "T" and with a space must compare alike.
test.each([
  ["in its room as it begins", { people: [], endAt: "2027-01-20T14:30" }, true],
  ["in its room without an end", { people: [], startAt: "2027-01-20T14:15", endAt: null }, true],
  ["with its speaker in another room", { place: "Attic" }, true],
  ["with others in another room", { place: "Attic", people: ["8"] }, false],
  ["with others where neither has a room", { place: "", people: [] }, false],
  ["right after it", { startAt: "2027-01-20 14:30:00", endAt: "2027-01-20 15:00:00" }, false],
  ["without a time", { startAt: "", endAt: null }, false],
  ["itself", { key: "1" }, false],
])("a talk shares its time with one %s: %o", (_, other, isShared) => {
  expect(plannedWith({ ...TALK, key: "2", ...other }, [TALK])).toEqual(isShared ? [TALK] : []);
});
