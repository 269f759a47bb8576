/*
 * Tests the experiments from the pure functions up to the whole screens. The first tests call
 * validation, configuration and comparison directly with small forms and counts. The later ones
 * open a route, either with answers set for single paths or against the local API's world, which a
 * second client can change behind the page's back. That second client is how the conflict tests
 * make the page's revision outdated.
 */
import { screen, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { fill, openScreen, press } from "@/test/screen";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { compare } from "./comparison";
import { buildVariantConfig, Experiment, newVariant, validateExperiment, type ExperimentForm } from "./experiment";

const control = newVariant("A", true);
const withFaq = (...rows: [string, string][]) => ({
  ...newVariant("B"),
  faqItems: rows.map(([question, answer]) => ({ question, answer })),
});
/**
 * The second row of questions is blank once trimmed, so this form also shows that an empty row
 * doesn't make it invalid.
 */
const valid: ExperimentForm = {
  name: "Test",
  revision: 1,
  surface: "faq_below_pay_button",
  trafficAllocation: 100,
  variants: [control, withFaq(["Q", "A"], ["", " "])],
};

// Each case lays its change over the valid form. The translator only strips the prefix, so the
// errors are compared as bare keys, and a variant without an error has to leave undefined in its
// place.
test.each<[Partial<ExperimentForm>, object]>([
  [{}, {}],
  [
    { name: " ", trafficAllocation: 12.5 },
    { name: "nameRequired", trafficAllocation: "trafficRange" },
  ],
  [{ variants: [control, control] }, { variants: "oneControl" }],
  [{ variants: [control] }, { variants: "oneTreatment" }],
  [
    { variants: [control, withFaq(["Q", "A"], ["Q", ""])] },
    { variants: [undefined, { faqItems: "faqRowIncomplete" }] },
  ],
  [{ variants: [control, withFaq(["Q", ""])] }, { variants: [undefined, { faqItems: "faqRequired" }] }],
  [{ surface: "event_page" }, { variants: [undefined, { alternativeViewId: "alternativeViewRequired" }] }],
])("validates %j", (change, errors) =>
  expect(validateExperiment({ ...valid, ...change }, (key) => key.replace("validation.", ""))).toEqual(errors),
);

test("a variant's configuration keeps what the editor doesn't know", () => {
  const rawConfig = { theme: "dark", faq_below_pay_button: { heading: "Help", enabled: false } };
  // The first row has to keep its stored id and lose its spaces; the second has no answer and must
  // not be sent.
  const faqItems = [
    { question: " Q ", answer: "A", raw: { id: 4 } },
    { question: "Half", answer: "" },
  ];
  const treatment = { ...newVariant("B"), rawConfig, faqItems };
  // The control loses the whole block of questions, while the unrelated theme stays.
  expect(buildVariantConfig("faq_below_pay_button", { ...control, rawConfig })).toEqual({ theme: "dark" });
  expect(buildVariantConfig("faq_below_pay_button", treatment)).toEqual({
    theme: "dark",
    faq_below_pay_button: { heading: "Help", enabled: true, items: [{ id: 4, q: "Q", a: "A" }] },
  });
  // A new variant has no view chosen, which must become null and not 0.
  expect(buildVariantConfig("event_page", newVariant("B"))).toEqual({
    target: "alternative_view",
    alternative_view_id: null,
  });
});

// The pooled test gives z of about 2.75 for 140 orders, 1.43 for 120 and -2.41 for 70, against a
// limit of 1.96 either way. With 9 orders the side is below the minimum of 10, so no test is made.
test.each([
  [140, "better"],
  [120, "unclear"],
  [70, "worse"],
  [9, "tooEarly"],
])("%i orders against 100, of 1,000 visitors each: %s", (orders, verdict) =>
  expect(compare({ visitors: 1000, orders: 100 }, { visitors: 1000, orders }).verdict).toBe(verdict),
);

/**
 * Written as the server sends it, with numeric ids and snake case; the parsed record has text ids,
 * so variant 3 is compared as "3" below.
 */
const stored = {
  id: 751,
  name: "Questions",
  revision: 2,
  traffic_allocation: 100,
  variants: [
    { id: 3, name: "None", weight: 50, is_control: true },
    { id: 4, name: "Two questions", weight: 50, config: { faq_below_pay_button: { items: [{ q: "Q", a: "A" }] } } },
  ],
};

test("results that only say which version they are of are named and compared", async () => {
  // None of these has a name or says whether it is the control. The first two get both from the
  // stored variants, and 5 matches no variant, so its row starts with a dash.
  const results = [
    { variant_id: 4, visitors: 1000, orders: 140 },
    { variant_id: 3, visitors: 1000, orders: 100 },
    { variant_id: 5, visitors: 1000, orders: 100 },
  ];
  await openScreen("/event/101/experiments/751/edit/results", {
    before({ answerWith }) {
      // The pattern ends at the id, so it doesn't also catch the request for the results.
      answerWith(/experiments\/751$/, { data: { ...stored, status: "running" } });
      answerWith(/experiments\/751\/results$/, { data: { id: 751, results } });
    },
  });
  // The first row holds the column headings and is skipped.
  const [, ...rows] = within(await screen.findByRole("table", { name: "Results by version" })).getAllByRole("row");
  expect(rows.map(({ textContent }) => textContent)).toEqual([
    expect.stringMatching(/^Two questions.*Sells better$/),
    expect.stringMatching(/^None.*Control$/),
    expect.stringMatching(/^—/),
  ]);
});

// Before the start the record is empty and gives no results; later the list is found inside it,
// here under "variants".
test.each([
  [{}, []],
  [{ variants: [{ variant_id: 3, visitors: 900, orders: 40 }] }, [{ variantId: "3", visitors: 900, orders: 40 }]],
])("an experiment whose results come as the record %j", (results, expected) =>
  expect(parse(Experiment, { ...stored, results }).results).toMatchObject(expected),
);

test("the questions can be changed whatever the server calls their surface, which goes back as it came", async () => {
  const { sent } = await openScreen("/event/101/experiments/751/edit", {
    before: ({ answerWith }) => answerWith(/experiments\/751$/, { data: { ...stored, surface: "checkout_faq" } }),
  });
  // The unknown surface still selects the option for the questions, as surfaceKind maps anything
  // but the event page to it.
  await screen.findByRole("radio", { name: /FAQ below the pay button/, checked: true });
  await fill({ Answer: "At the door" });
  await press("Save changes");
  await screen.findByText("Experiment saved");
  // Only an answer was edited, yet the surface goes along with the variants, in the server's own
  // word.
  expect(sent("PATCH ")).toMatchObject([
    {
      surface: "checkout_faq",
      variants: [{}, { config: { faq_below_pay_button: { items: [{ a: "At the door" }] } } }],
    },
  ]);
});

test("a stale tab is refused, and can still save what was typed", async () => {
  const api = signIn(USERS.owner);
  await openScreen("/event/101/experiments/751/edit", { world: api.world });
  await screen.findByDisplayValue("Members' preview as the main page");
  await fill({ Name: "Mine" });
  // Sent after the page has loaded, so the page's own save goes out with an outdated revision. The
  // 40 must survive that save, next to the name typed in the page.
  await api.patch("events/101/experiments/751", { revision: 2, traffic_allocation: 40 });
  await press("Save changes");
  await press(/keep/i);
  await screen.findByText("Experiment saved");
  expect((await api.get("events/101/experiments/751")).data).toMatchObject({ name: "Mine", traffic_allocation: 40 });
});

test("a stale pause is refused, and works once the page has caught up", async () => {
  const api = signIn(USERS.owner);
  await openScreen("/event/101/experiments/751/edit", { world: api.world });
  await screen.findByRole("button", { name: "Pause" });
  await api.patch("events/101/experiments/751", { revision: 2, name: "Theirs" });
  await press("Pause");
  await screen.findByText(/Somebody else has just changed/);
  // The other client's name shows that the page holds the fresh experiment. Pressing again before
  // that could send the old revision once more.
  await screen.findByDisplayValue("Theirs");
  await press("Pause");
  expect(await screen.findByRole("button", { name: "Resume" })).toBeTruthy();
});

test("somebody without the role is told so", async () => {
  await openScreen("/event/101/experiments", { as: USERS.stats });
  expect(await screen.findByText("Your role doesn't include experiments")).toBeTruthy();
});
