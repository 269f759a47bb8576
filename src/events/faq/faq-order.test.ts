/*
 * Checks the pure order functions with sections written as short strings, so that a drop or a
 * merge can be read as text before and after.
 */
import { expect, test } from "vitest";
import type { FaqSection } from "./faq-service";
import { afterDrop, arranged, orderOf } from "./faq-order";

/**
 * The first character of each word is a section, the others its questions: "B45" is section B with
 * questions 4 and 5, and "C" is an empty one.
 */
const sectionsOf = (written: string) =>
  written
    .split(" ")
    .map(([id, ...questions]) => ({ id, questions: questions.map((each) => ({ id: each })) })) as FaqSection[];
const orderFrom = (written: string) => orderOf(sectionsOf(written));

test.each([
  ["faq-sections", 0, "faq-sections", 2, "B45 C A123"],
  ["questions-0", 0, "questions-0", 2, "A231 B45 C"],
  ["questions-0", 1, "questions-1", 0, "A13 B452 C"],
  ["questions-1", 0, "questions-2", 0, "A123 B5 C4"],
  ["questions-0", 1, "questions-0", 1, undefined],
  ["questions-0", 1, "questions-x", 0, undefined],
  ["faq-sections", 0, "questions-1", 0, undefined],
])("a drop from %s %i to %s %i gives %s", (from, index, to, place, outcome) => {
  const drop = { source: { droppableId: from, index }, destination: { droppableId: to, index: place } };
  expect(afterDrop(orderFrom("A123 B45 C"), drop)).toEqual(outcome && orderFrom(outcome));
});

// Section C is gone, so its claim on 2 lapses and 2 stays in A, after the moved 3 and before the
// new 6. Question 5 no longer exists and drops out; the new section D follows last.
test("unsaved moves lose nothing that a colleague has added or whose new section they deleted", () => {
  expect(orderOf(arranged(sectionsOf("A1236 B4 D7"), orderFrom("C2 B541 A3")))).toEqual(orderFrom("B41 A326 D7"));
});
