/*
 * Pins down how three protocol parsers treat loose input: questions with options, chart specs, and
 * tool results that carry an HTML artifact. Usable input must come back cleaned, with odd values
 * dropped or set to a default. For unusable input the question parser must return a retryable
 * error with a message, while the chart and artifact parsers must return null. Single cases spread
 * the small fixtures below and override one or two fields.
 */
import { expect, test } from "vitest";
import { parseChartSpec, parseHtmlArtifactResult } from "../../../src/assistant/protocol/artifacts";
import { parseAskUserQuestionInput } from "../../../src/assistant/protocol/question-input";

/**
 * `more` is spread last, so a case can override a sound field, as `{ header: "" }` does.
 */
const ask = (options: unknown, more: object = {}) =>
  parseAskUserQuestionInput({ header: "Day", question: "Which day?", options, ...more });

test("a question keeps its first four usable options", () => {
  // Six entries go in: A, one without a label, then B to E. The limit of four counts only labelled
  // ones, so D still gets in and E falls out. A loses its numeric value.
  const options = [{ label: "A", value: 1 }, { description: "no label" }, ..."BCDE"].map((o) =>
    typeof o === "string" ? { label: o, description: "", value: o.toLowerCase() } : o,
  );
  // Neither flag is a boolean here, so each falls back to its default: the text "true" doesn't
  // turn `multiSelect` on, and 0 doesn't turn `allowOtherTextInput` off.
  expect(ask(options, { multiSelect: "true", allowOtherTextInput: 0 })).toEqual({
    header: "Day",
    question: "Which day?",
    options: [{ label: "A" }, { label: "B", value: "b" }, { label: "C", value: "c" }, { label: "D", value: "d" }],
    multiSelect: false,
    allowOtherTextInput: true,
  });
});

test.each([
  [ask("A, B"), /received `options` as a string \("A, B"\), not an array\. /],
  [ask([{ label: "A" }, { label: "" }]), /at least 2 valid options .* but parsed 1\. /],
  [ask([], { header: "" }), /requires non-empty `header` and `question`/],
  [parseAskUserQuestionInput(null), /requires non-empty/],
])("a question that can't be asked is sent back to be corrected: %#", (result, message) => {
  expect(result).toEqual({ error: expect.stringMatching(message), retryable: true });
});

const line = {
  type: "line",
  title: "Sales",
  x_axis: { key: "day", format: "date" },
  series: [{ key: "gbp", name: "Revenue", color: "red" }],
  data: [{ day: "2026-05-01", gbp: 4 }],
};
/**
 * A value of 0 can be drawn, whereas the -1 further down costs the whole chart. "chart-2" is kept
 * as a colour, while "red" above becomes null.
 */
const pie = { type: "pie", title: "Channels", data: [{ name: "Web", value: 0, color: "chart-2" }] };

test("charts are cleaned of what can't be drawn", () => {
  expect(parseChartSpec(line)).toEqual({
    ...line,
    subtitle: null,
    x_axis: { key: "day", label: null, format: "date" },
    y_axis: null,
    series: [{ key: "gbp", name: "Revenue", color: null }],
  });
  expect(parseChartSpec({ ...pie, subtitle: "" })).toEqual({ ...pie, subtitle: null });
});

test.each([
  { ...line, type: "area" },
  { ...line, y_axis: "£" },
  { ...line, series: [...line.series, { key: "n", name: "" }] },
  { ...line, data: [] },
  { ...pie, data: [...pie.data, { name: "Door", value: -1 }] },
])("no chart is made of %j", (spec) => {
  expect(parseChartSpec(spec)).toBeNull();
});

test("a report is shown up to a million characters", () => {
  const result = (html: string, more = {}) => ({
    success: true,
    data: { html_artifact: { title: "T", html, ...more } },
  });
  // The limit is inclusive: 1,000,000 characters pass and one more gives null.
  const longest = "x".repeat(1_000_000);
  expect(parseHtmlArtifactResult(result(longest))).toMatchObject({ summary: "", artifact: { byteSize: 1_000_000 } });
  // A size given with the result wins over the measured one: "x" is one byte long, yet 7 comes
  // back.
  expect(parseHtmlArtifactResult(result("x", { byte_size: 7 }))).toMatchObject({ artifact: { byteSize: 7 } });
  expect(parseHtmlArtifactResult(result(`${longest}x`))).toBeNull();
  expect(parseHtmlArtifactResult({ ...result("x"), success: "true" })).toBeNull();
});
