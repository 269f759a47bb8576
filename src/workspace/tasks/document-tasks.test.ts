/*
 * Checks which task titles follow from documents of different names, modules and subjects, and how
 * a document's label is cut from its name.
 */
import { expect, test } from "vitest";
import { documentLabel, tasksInDocument } from "./document-tasks";

/**
 * Two of the four points may become tasks: the one with an empty item and the one that is a fact
 * must be skipped. The second has no quantity, so its title carries no amount.
 */
const rider = {
  id: "7",
  name: "Band_Rider_v2.pdf",
  subject: { type: "artist", artistId: 3 } as const,
  points: [
    { type: "requirement", item: "towels", category: "hospitality", quantity: 4 },
    { type: "requirement", item: "DI box", category: "technical" },
    { type: "requirement", item: "" },
    { type: "fact", item: "Six people" },
  ],
};

// The variants change one condition or two. The module "technical" switches off the rule for names
// with "rider", and the crew subject yields nothing although its requirements are still there.
test.each([
  [
    "a rider",
    rider,
    ["Stock: 4× towels", "Source: DI box", "Collect passport / dietary forms from artist's tour manager"],
  ],
  [
    "an agreement",
    { ...rider, name: "AGREEMENT.final.pdf", points: [] },
    ["Counter-sign contract and file with brand finance", "Schedule deposit transfer per contract terms"],
  ],
  ["a rider filed elsewhere", { ...rider, module: "technical" as const, points: [] }, []],
  ["a crew member's document", { ...rider, subject: { type: "crew", crewId: "3" } as const }, []],
])("%s leads to its tasks", (_, document, titles) => {
  expect(tasksInDocument(document).map(({ title }) => title)).toEqual(titles);
});

test("a document is called by its name without the last extension", () => {
  expect(documentLabel({ name: "Rider.v2.pdf" })).toBe("Rider.v2");
});
