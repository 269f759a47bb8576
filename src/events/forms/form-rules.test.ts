/*
 * Tests the rules of the form editor without a screen: which problems are found, how option
 * values, default answers and visibility rules follow a change, what a form looks like when it is
 * sent, and how repeated answers are read. The helpers at the top build parsed questions, so the
 * tests start from the same shape as the editor does.
 */
import { expect, test, vi } from "vitest";
import { parse } from "@/kernel/api/record";
import { parseRepeatAnswers } from "./answers/answer-texts";
import { formDocument, valuesOfStarter } from "./customer-form";
import { findFormProblems } from "./form-problems";
import { followingOptions, FormQuestion, withNewOption, withOptions, withRenamedOption, withType } from "./questions";

/**
 * The type is also the name, so a rule can refer to "text" or "radio". `more` is spread last and
 * can replace the label or add options.
 */
const ask = (type: string, settings: object = {}, more: object = {}) =>
  parse(FormQuestion, { type, name: type, label: "Label", settings, ...more });
const ruleOn = (field: string, operator = "is", value = "a") =>
  ask("textarea", { rules: [{ field, operator, value }] });
/**
 * A valid repeat section: a heading with a `repeat`, whose maximum of 3 lies within the range.
 */
const section = (...fields: object[]) => ask("heading", { repeat: { max: 3 } }, { fields });
const radio = ask("radio", {}, { options: [{ name: "A", value: "a" }] });
const fee = (amount: string, currency: string) => ask("fee_acknowledgement", { amount, currency });

// The second value lists the expected problems as code and index, in the order found. A problem
// inside a section has the section's index, which is why both in the third case have 0. In the
// first case the paragraph may go without a label, so only the text at 1 is reported.
test.each<[FormQuestion[], string]>([
  [[ask("paragraph", {}, { label: "" }), ask("text", {}, { label: " " })], "noLabel 1"],
  [[ask("text", { repeat: { max: 3 } }), ask("heading", { repeat: { max: 21 } })], "repeatNotHeading 0, repeatRange 1"],
  [[section(ask("file"), ask("text", { prefill: "phone" }))], "repeatType 0, prefillType 0"],
  [
    [ask("text", { prefill: "age" }), ask("number", { prefill: "phone" }), ask("email", { prefill: "email" })],
    "prefillType 0, prefillType 1",
  ],
  [[section(ask("text")), ruleOn("text")], "ruleRepeat 1"],
  [[ask("text"), ruleOn("text", "is", " "), ruleOn("text", "answered", "")], "ruleAnswer 1"],
  [[radio, ruleOn("radio"), ruleOn("radio", "is", "removed")], "ruleAnswer 2"],
  [[ruleOn("text"), ask("text"), ask("file"), ruleOn("file")], "ruleAbove 0, ruleAbove 3"],
  [[ask("select", {}, { options: [{ name: " " }] })], "noOptions 0"],
  [[fee("0", "EUR"), fee("-1", "eur"), fee("", "GBP")], "feeAmount 1, feeCurrency 1, feeAmount 2"],
  [[ask("number", { min: 2, max: 1 }), ask("number", { min: 2, max: "" })], "numberRange 0"],
])("problems %#", (questions, found) => {
  expect(
    findFormProblems(questions)
      .map(({ code, index }) => `${code} ${index}`)
      .join(", "),
  ).toBe(found);
});

test("in a new question an option's value is unique, and the rules follow it", () => {
  const options = ["Bar", "A"].map((name) => ({ name, value: name.toLowerCase() }));
  // The name has no Latin letters to make a value from, so the option gets its place, 2.
  expect(withRenamedOption(options, 1, "門")[1]?.value).toBe("2");
  // "A" is renamed to "Bar" next to an option with the value "bar", so it gets "bar_2". The rule
  // waited for "a" and has to wait for the new value.
  const [follower] = followingOptions([ruleOn("radio")], { ...radio, options }, withRenamedOption(options, 1, "Bar"));
  expect(follower?.settings.rules?.[0]?.value).toBe("bar_2");
});

test("a saved option keeps its value, and none that is added later gets one that a removed option had", () => {
  const saved = ["はい", "いいえ"].map((name, place) => ({ id: name, name, value: String(place + 1) }));
  // An option with an `id` is a saved one: the new name leaves its value at "1".
  expect(withRenamedOption(saved, 0, "Yes")[0]).toEqual({ id: "はい", name: "Yes", value: "1" });
  let options = saved;
  // Each round removes the first option, appends one and names it, so after two rounds both saved
  // options are gone.
  for (const name of ["参加する", "参加しない"])
    options = withRenamedOption(withNewOption(options.slice(1)), 1, name) as typeof saved;
  expect(options.map((option) => option.name)).toEqual(["参加する", "参加しない"]);
  // Two saved and two new options with four different values: neither "1" nor "2" was given out
  // again.
  expect(new Set([...saved, ...options].map(({ value }) => value)).size).toBe(4);
});

test("a default answer follows its option, and a changed type drops what it can't use", () => {
  const options = ["a", "b"].map((value) => ({ name: value, value }));
  const size = ask("radio", {}, { options, defaultValue: "b" });
  // Renames the default option "b", then removes the other option, then removes "b" itself. The
  // default becomes "large", stays "b" and is emptied.
  const changes = [withRenamedOption(options, 1, "Large"), options.slice(1), options.slice(0, 1)];
  expect(changes.map((next) => withOptions(size, next).defaultValue)).toEqual(["large", "b", ""]);
  expect(findFormProblems([withType(ask("text", { prefill: "phone" }), "number")])).toEqual([]);
});

test("a question of a newer server's keeps its own options, and doesn't hold back the form", () => {
  // An option without a name and the prefill would both be reported on a known type. The `image`
  // is a property that has to survive parsing and sending.
  const options = [{ id: "1", name: "", value: "bar", image: "/bar.png" }];
  const question = ask("image_choice", { prefill: "phone" }, { options });
  expect(findFormProblems([question])).toEqual([]);
  const { attributes } = formDocument({ ...valuesOfStarter("Email"), fields: [question] }).data;
  expect(attributes.fields[0]?.attributes.fields).toMatchObject([{ type: "image_choice", options }]);
});

test("a form is sent with its dates in minutes, also at an hour that the reader's clock leaves out, and with options only on choices", () => {
  // In London the clock jumps from 1:00 to 2:00 on this day, so 1:30 doesn't exist there. A detour
  // through a local `Date` would shift it.
  vi.stubEnv("TZ", "Europe/London");
  // The second question still carries the options of the radio it was copied from; they must not
  // be sent with a text.
  const fields = [radio, { ...radio, type: "text" }];
  const { attributes } = formDocument({
    ...valuesOfStarter("Email"),
    fields,
    startDate: "2025-03-30T01:30:00",
    endDate: "soon",
  }).data;
  expect(attributes).toMatchObject({
    startDate: "2025-03-30 01:30",
    endDate: null,
    fields: [{ type: "custom_fields" }],
  });
  expect(attributes.fields[0]?.attributes.fields.map((each) => "options" in each)).toEqual([true, false]);
});

// Rows without an answer and entries that aren't objects, such as 7, are dropped. An option is
// shown by its name, a question without a label by its own name, and a key without a question as
// "Removed", after the known ones. Broken JSON, or JSON that isn't a list, gives no rows.
test.each([
  [
    '[{"radio":"a","text":["x","y"]},{"text":""},7]',
    [
      [
        { label: "Label", answer: "A" },
        { label: "text", answer: "x,y" },
      ],
    ],
  ],
  [
    '[{"email":"ada@example.com","radio":"a","gone":""}]',
    [
      [
        { label: "Label", answer: "A" },
        { label: "Removed", answer: "ada@example.com" },
      ],
    ],
  ],
  ['{"text":"x"}', []],
  ["[", []],
])("the repeated answers %s", (stored, rows) => {
  expect(parseRepeatAnswers(stored, [radio, ask("text", {}, { label: "" })], "Yes", "Removed")).toEqual(rows);
});
