/*
 * Checks the grouping, order and trimming of `buildPerformerSheet` on one made-up act, without
 * rendering anything. The labels mostly hand back the raw keys, so the expected output shows
 * directly which section, field or role each row came from.
 */
import { expect, test } from "vitest";
import { buildPerformerSheet } from "./performer-sheet";

const labels = {
  title: (name: string) => `${name}: day sheet`,
  subtitle: "Winter Lights",
  section: (key: string, label: string) => label || key,
  field: (_: string, key: string) => key,
  contact: (role: string) => role,
  contactsHeading: "Their team",
};

test("a performer's sheet keeps the sections' order, has the team's own last, and leaves out what is blank", () => {
  // The input is out of order on purpose of the check: technical comes before schedule, and
  // `stage_plot` before `backline`. `other` is no known technical field, `split` holds only
  // spaces, and the agent has no details at all.
  const sheet = buildPerformerSheet(
    {
      performerName: "Nightjar",
      sections: [
        {
          sectionKey: "technical",
          label: "",
          fields: { stage_plot: " Two risers ", backline: "Bass amp", other: "x" },
        },
        { sectionKey: "schedule", label: "Timings", fields: { load_in: "14:00" } },
        { sectionKey: "merch", label: "", fields: { split: "  " } },
        { sectionKey: "own_1", label: "Pyrotechnics", fields: { details: "Keep 3 m clear" } },
      ],
      collaborators: [
        { role: "Driver", name: "", phone: "+44 20 7946 0000", email: null },
        { role: "Agent", name: "", phone: null, email: null },
      ],
    },
    labels,
  );
  // Merch and the agent are gone, and the driver's blank name leaves no separator before the phone
  // number.
  expect(sheet).toEqual({
    title: "Nightjar: day sheet",
    subtitle: "Winter Lights",
    groups: [
      { heading: "Timings", rows: [{ label: "load_in", value: "14:00" }] },
      {
        heading: "technical",
        rows: [
          { label: "backline", value: "Bass amp" },
          { label: "stage_plot", value: "Two risers" },
        ],
      },
      { heading: "Pyrotechnics", rows: [{ label: "details", value: "Keep 3 m clear" }] },
      { heading: "Their team", rows: [{ label: "Driver", value: "+44 20 7946 0000" }] },
    ],
  });
});
