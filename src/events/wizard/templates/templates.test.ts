/*
 * Checks how templates become priced and counted rows, from the answers through the organiser's
 * edits to the wizard's values, and how templates are recommended or made from shared ones. Exact
 * figures are tested on `gig`, a small template whose rows `rowsOf` turns into short strings;
 * rules that must hold throughout are run over the whole built-in catalogue. Most tests translate
 * with a function that returns the key, so expected names are keys or names typed by hand.
 */
import { describe, expect, it } from "vitest";
import { parse } from "@/kernel/api/record";
import { loadTexts } from "@/test/texts";
import type { InterpreterState } from "../interpreter/interpretation";
import { toggleExtra, withAnswer } from "../start/choice";
import { applyEventTemplate, pickBestForCapacityOption } from "./apply-template";
import { allocateCapacity } from "./places";
import { EVENT_TEMPLATES } from "./catalogue";
import { CommunityTemplate, communityTemplateToWizardTemplate } from "./community-templates";
import { clearRemovalsOnStrategyChange, editTemplateRow, NO_EDITS, type TemplateEdits } from "./edits";
import { recommendTemplates } from "./recommend";
import { defaultAnswers, type EventTemplate, type TemplateAnswers } from "./template";
import { buildWizardValuesFromTemplate } from "./template-values";

const t = (key: string) => key;
/**
 * Takes the key as it stands, without the prefix that the catalogue's own `row` helper adds.
 */
const row = (nameKey: string, timesAnchor = 1, more = {}) => ({ nameKey, price: { timesAnchor }, ...more });

/**
 * Borrows the fields that do not matter here from a built-in template. Option C has no tickets of
 * its own and so falls back on the template's. The row "never" must not appear, because a
 * structure's tickets come from `tickets` and not from `addTickets`.
 */
const gig: EventTemplate = {
  ...EVENT_TEMPLATES[0]!,
  base: { startTime: "19:00", endTime: "22:00" },
  tables: [row("booth", 10, { quantity: 4 })],
  questions: [
    {
      id: "strategy",
      kind: "single",
      defaultOptionId: "A",
      options: [
        { id: "A", tickets: [row("early", 0.8, { capacityShare: 0.25 }), row("full")], bestForCapacity: { max: 300 } },
        { id: "B", tickets: [row("full")], addTickets: [row("never")], bestForCapacity: { min: 301, max: 1000 } },
        { id: "C", patch: { endTime: "23:00" }, bestForCapacity: { min: 1001 } },
      ],
    },
    {
      id: "late",
      kind: "toggle",
      options: [
        { id: "on", patch: { endTime: "02:00" }, addAddons: [row("bus", 0.1), row("lunch", 0.5, { quantity: 80 })] },
      ],
    },
  ],
};

function rowsOf(answers: TemplateAnswers, edits?: TemplateEdits, template = gig) {
  const { tickets, tables, addons } = applyEventTemplate(
    template,
    { price: "20", capacity: "100", ...answers },
    t,
    edits,
  );
  // A blank figure leaves its side of the × empty, as in "bus 2×".
  return [...tickets, ...tables, ...addons].map(({ name, price, quantity }) => `${name} ${price}×${quantity}`);
}

describe("applying a template", () => {
  it("works prices and quantities out from the answers", () => {
    // The four booths take 24 of the 100 places. Of the 76 left, a quarter is 19 for "early", and
    // "full", which has no share, gets the remaining 57.
    expect(rowsOf({})).toEqual(["early 16×19", "full 20×57", "booth 200×4"]);
    expect(rowsOf({ strategy: "B", late: "on" })).toEqual(["full 20×76", "booth 200×4", "bus 2×", "lunch 10×80"]);
    // The 80 lunches are cut to the 12 people there is room for.
    expect(rowsOf({ capacity: "12", late: "on" })).toContain("lunch 10×12");
    expect(rowsOf({ price: "", capacity: "many" })).toEqual(["early ×", "full ×", "booth ×4"]);
    // The toggle's end time is laid over that of option C, which is laid over the base.
    expect(applyEventTemplate(gig, { strategy: "C", late: "on" }, t).patch).toEqual({
      startTime: "19:00",
      endTime: "02:00",
    });
  });

  it("leaves the price of extras open where entry is free", () => {
    const extras = { vip: "on", vipTables: "on", drinks: "on", groups: "on" };
    const clubNight = EVENT_TEMPLATES.find(({ id }) => id === "clubNight")!;
    const { tickets, tables, addons } = applyEventTemplate(clubNight, { ...extras, price: "0", capacity: "600" }, t);
    const unpriced = [...tickets, ...tables, ...addons].filter(({ price }) => price !== "0");
    // Twice nothing would give VIP entry away, so these prices stay blank for the organiser. The
    // group ticket is on as well but missing from the list, since it stays free like plain entry.
    expect(unpriced.map(({ name, price }) => [name.split(".").at(-1), price])).toEqual([
      ["vip", ""],
      ["vipTable", ""],
      ["drink", ""],
    ]);
  });

  it.each([1, 7, 100, 999])("hands out exactly %i places", (capacity) => {
    // The shares add up to 1.15 and the last row has none, so neither rounding nor excess may gain
    // or lose a place.
    const rows = [row("a", 1, { capacityShare: 0.8 }), row("b", 1, { capacityShare: 0.35 }), row("c")];
    expect(allocateCapacity(capacity, rows).reduce((sum = 0, part = 0) => sum + part)).toBe(capacity);
  });

  it("leaves the others what the organiser's own quantities leave of the room", () => {
    const tables = editTemplateRow(NO_EDITS, "tables:booth", { seats: "5" });
    const early = editTemplateRow(tables, "tickets:early", { quantity: "40" });
    const added = { kind: "tickets" as const, price: "9" };
    const student = { ...added, name: "Student", quantity: "10" };
    const stream = { ...added, name: "Livestream", quantity: "500" };
    // Four booths of 5 leave 80 places. "early" takes its 40 and Student 10, so "full" gets 30;
    // the livestream's 500 take no room.
    expect(rowsOf({ strategy: "A" }, { ...early, additions: [student, stream] })).toEqual([
      "early 16×40",
      "full 20×30",
      "Student 9×10",
      "Livestream 9×500",
      "booth 200×4",
    ]);
  });

  it("fills the room with tables where all guests come by the table", () => {
    const single = editTemplateRow(NO_EDITS, "tickets:full", { removed: true });
    const tables = editTemplateRow(single, "tables:booth", { seats: "5" });
    // With the only ticket removed, 100 guests at 5 a table need 20 booths instead of the
    // template's 4.
    expect(rowsOf({ strategy: "B" }, tables)).toEqual(["booth 200×20"]);
  });

  it("keeps edits under new answers, and brings removed tickets back with another structure", () => {
    let edits = editTemplateRow(NO_EDITS, "tickets:full", { name: "Stalls", removed: true });
    edits = editTemplateRow(edits, "tables:booth", { removed: true });
    expect(applyEventTemplate(gig, {}, t, edits).removedRows.map(({ name }) => name)).toEqual(["Stalls", "booth"]);
    // Expects the very same object, as a new price does not change the structure.
    expect(clearRemovalsOnStrategyChange(gig, {}, { price: "5" }, edits)).toBe(edits);
    const cleared = clearRemovalsOnStrategyChange(gig, {}, { strategy: "B" }, edits);
    // Only the ticket's removal is cleared. Its new name survives, the booth stays away, and so
    // all 100 places go to the ticket.
    expect(rowsOf({ strategy: "B" }, cleared)).toEqual(["Stalls 20×100"]);
  });

  it("drops an emptied figure unless it is to stay blank", () => {
    const priced = editTemplateRow(NO_EDITS, "tickets:full", { price: "9" });
    expect(editTemplateRow(priced, "tickets:full", { price: "" })).toEqual(NO_EDITS);
    // A price kept blank is an edit in its own right, and the quantity is still worked out.
    expect(rowsOf({}, editTemplateRow(priced, "tickets:full", { price: "" }, { keepBlank: true }))).toContain(
      "full ×57",
    );
  });

  it("keeps a removed addition in its place until it is asked back", () => {
    // Additions are addressed by their position, so a removed one keeps its slot; otherwise
    // "added:0" would come to mean the next one.
    const added: TemplateEdits = { overrides: {}, additions: [{ kind: "addons", name: "Cloak", removed: true }] };
    const priced = editTemplateRow(added, "added:0", { price: "3" });
    expect(rowsOf({}, priced)).not.toContain("Cloak 3×");
    expect(rowsOf({}, editTemplateRow(priced, "added:0", { removed: false }))).toContain("Cloak 3×");
  });

  // Bounds are inclusive: 1000 still suits B. Nothing is suggested for a capacity of 0, or where
  // the fitting option is already chosen, as A is by default for 300.
  it.each([
    [500, {}, "B"],
    [1000, {}, "B"],
    [300, {}, undefined],
    [0, { strategy: "B" }, undefined],
    [500, { strategy: "B" }, undefined],
    [2000, { strategy: "B" }, "C"],
  ])("for %i people with %j suggests %s", (capacity, answers, id) => {
    expect(pickBestForCapacityOption(gig, capacity, answers)?.id).toBe(id);
  });
});

it("gives every built-in template named, priced and counted rows under each of its options", async () => {
  const texts = (await loadTexts(["events"])).getFixedT("en-GB", "events");
  for (const template of EVENT_TEMPLATES) {
    for (const { id, options } of template.questions) {
      for (const option of options) {
        // Varies one question at a time and leaves the others at their defaults. Questions for
        // figures have no options and are passed over.
        const applied = applyEventTemplate(template, { ...defaultAnswers(template), [id]: option.id }, texts);
        const rows = [...applied.tickets, ...applied.tables, ...applied.addons];
        // A missing text shows as its key, hence the search for "wizard.". Prices are strings, so
        // "0" passes as a price while a blank fails; a quantity must be above zero or at least not
        // blank.
        expect(rows.filter(({ name, price, quantity }) => name.includes("wizard.") || !price || !+quantity)).toEqual(
          [],
        );
      }
    }
  }
});

it("sells no more places than there is room for, and a group's ticket lets all of them in", () => {
  for (const template of EVENT_TEMPLATES) {
    let choice: InterpreterState = { templateId: template.id, answers: defaultAnswers(template) };
    // Switches on all extras together, when they compete hardest for room.
    for (const question of template.questions.filter(({ kind }) => kind === "toggle"))
      choice = toggleExtra(template, choice, question);
    // The blank round comes first and tests the template's own capacity, before 300 replaces it.
    for (const capacity of ["", "300"]) {
      if (capacity) choice = withAnswer(template, choice, "capacity", capacity);
      const { tickets, tables } = applyEventTemplate(template, choice.answers, t, choice.edits);
      const rows = [...tickets, ...tables].filter(({ name }) => !name.endsWith("online"));
      // A row for several people counts all its seats: 10 tickets for four fill 40 places.
      const places = rows.reduce((sum, { quantity, seats = 1 }) => sum + Number(quantity) * seats, 0);
      expect([template.id, places]).toEqual([template.id, Number(choice.answers.capacity)]);
    }
  }
  const clubNight = EVENT_TEMPLATES.find(({ id }) => id === "clubNight")!;
  const { values } = buildWizardValuesFromTemplate(clubNight, { ...defaultAnswers(clubNight), groups: "on" }, t);
  expect(values.tickets.at(-1)?.ticketRules.ticket_scan_rules).toEqual([{ period: "day", quantity: 4 }]);
});

it("recommends by words and, more strongly, by phrases", () => {
  const scores = (...given: Parameters<typeof recommendTemplates>) =>
    recommendTemplates(...given).map(({ template, score }) => `${template.id} ${score}`);
  expect(scores("A Beer Festival")).toEqual(["beerFestival 4", "festival 1"]);
  expect(scores("comedy gigs")).toEqual(["concert 1", "comedyNight 1"]);
  // A negative limit counts as 0; passed on to `slice` as it is, it would cut from the end
  // instead.
  expect(scores("comedy gigs", -1)).toEqual([]);
  expect(scores("x", 3, { concert: ["x"] })).toEqual([]);
  // The blank keyword must not score, although every text contains the empty string.
  expect(scores("xy", 3, { concert: ["x", ""] })).toEqual(["concert 1"]);
});

it("prices a community template's tiers from its anchor tier", () => {
  const shared = parse(CommunityTemplate, {
    id: "concert",
    eventType: "concert",
    title: "Quiz",
    summary: "",
    contributedBy: "The Crown",
    anchorTier: "Player",
    tiers: [
      { name: "Snack", kind: "addon", price: "free" },
      { name: "", kind: "ticket" },
      { name: "Player", kind: "ticket" },
      { name: "Team", kind: "table", price: 5, quantity: 8 },
      { name: "Patron", kind: "ticket", price: null, quantity: null },
    ],
  });
  const template = communityTemplateToWizardTemplate(shared);
  expect(template.id).not.toBe("concert");
  // Eight tables take 48 places, and the two tickets share the other 52. Team's 5 is a multiple of
  // the anchor's 20, a null price stays blank, "free" becomes 0, and the tier without a name is
  // dropped.
  expect(rowsOf({}, NO_EDITS, template)).toEqual(["Player 20×26", "Patron ×26", "Team 100×8", "Snack 0×"]);
});

it("seats a shared event's guests at as many tables as it had, and at more in a larger room", () => {
  const shared = parse(CommunityTemplate, {
    id: "2",
    anchorTier: "Player",
    tiers: [
      { name: "Player", kind: "ticket", quantity: 20 },
      { name: "Team", kind: "table", price: 5, quantity: 10, seats: 6 },
    ],
  });
  const template = communityTemplateToWizardTemplate(shared);
  // The tiers add up to 80 places: 20 players and 10 tables of 6. A room for 160 doubles both, to
  // 40 players and 20 tables.
  expect(rowsOf({ ...defaultAnswers(template) }, NO_EDITS, template)).toEqual(["Player 25×20", "Team 125×10"]);
  expect(rowsOf({ capacity: "160" }, NO_EDITS, template)).toEqual(["Player 20×40", "Team 100×20"]);
});
