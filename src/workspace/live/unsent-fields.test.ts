/*
 * Tries both guards on a small collection in which `toBody` sends `name` and `isOpen`, `pitch` is
 * listed as shown only, and `motto` is in neither place, which makes it the field to be refused.
 */
import { expect, test } from "vitest";
import { flag, id, number, optional, record, text } from "@/kernel/api/record";
import { collection } from "../collection";
import { refuseUnread, refuseUnsent } from "./unsent-fields";

const stalls = collection({
  path: "stalls",
  kind: "stall",
  of: record({ id, name: text, motto: text, pitch: optional(text), isOpen: flag, version: number }),
  toBody: ({ name, isOpen }) => ({ name: name.trim(), is_open: isOpen }),
  shownOnly: ["pitch"],
  label: "",
  nameOf: ({ name }) => name,
});
const stall = { id: "1", name: "Soup", motto: "", pitch: null, isOpen: false, version: 1 };

const change = (changes: object) => () => refuseUnsent(stalls, stall, { ...stall, ...changes }, changes);

test("a change is refused where a part of it would be lost", () => {
  expect(change({ name: "Soups", motto: "Hot" })).toThrow("stalls: motto is not sent");
  // " Soup" trims to the old "Soup", so nothing new could be lost.
  expect(change({ name: " Soup" })).not.toThrow();
  expect(change({ isOpen: true, pitch: "A1", version: 2 })).not.toThrow();
});

test("a form is refused for a field that could only be typed in", () => {
  // "pitch" passes through `shownOnly`, and the last name because the row has no such field.
  expect(() => refuseUnread(stalls, stall, ["name", "isOpen", "pitch", "notOfTheRecord"])).not.toThrow();
  expect(() => refuseUnread(stalls, stall, ["name", "motto"])).toThrow("stalls: motto is not sent");
});
