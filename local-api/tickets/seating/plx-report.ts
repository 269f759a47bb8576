/*
 * Imitates the check of a published chart against the limits of PLX. No job runs: the state
 * follows from the time since `validatedFrom`, and the report is worked out from the published
 * sections whenever it is asked for.
 */
import { SECOND } from "../../clock.ts";
import type { World } from "../../world.ts";
import { rowsOf, type ChartRow, type ChartSection } from "./charts.ts";

const LONGEST_ROW = 20;
const LONGEST_CODE = 12;
const DURATION = 2 * SECOND;

const statusOf = (isValid: boolean) => (isValid ? "valid" : "invalid");
/**
 * Turns a list into an object by code; of two items with the same code, the later one stays.
 */
const keyed = <Item extends { code: string }>(items: Item[]) =>
  Object.fromEntries(items.map((each) => [each.code, each]));

function sectionReport(section: ChartSection) {
  // A general admission area has no rows, so the limit on their length doesn't apply to it.
  const status = statusOf(!section.rows || section.seats <= LONGEST_ROW);
  const rows = rowsOf(section).map(({ label, seats }) => {
    const checked = seats.map((code, at) => ({
      code,
      label: String(at + 1),
      valid: statusOf(at < LONGEST_ROW),
      messages: at < LONGEST_ROW ? [] : [{ level: "error", message: `PLX knows ${LONGEST_ROW} seats in this row` }],
    }));
    return { code: `${section.name}-${label}`, label, status, seats: keyed(checked) };
  });
  // A warning leaves the status alone: a name of 13 characters is still valid.
  const tooLong = { level: "warning", message: `PLX cuts a section's code to ${LONGEST_CODE} characters` };
  return {
    code: section.name,
    label: section.name,
    status,
    messages: section.name.length > LONGEST_CODE ? [tooLong] : [],
    ...(section.rows ? { rows: keyed(rows) } : { is_ga: true, capacity: section.seats }),
  };
}

/** The last validation of a chart: its task and, once that is through, its report. */
export function validationOf(world: World, { validatedFrom, published }: ChartRow) {
  if (validatedFrom === undefined) return { task: null, report: null };
  // In percent, so half of the duration gives 50.
  const progress = (100 * (world.now().getTime() - validatedFrom)) / DURATION;
  if (progress < 100) return { task: { status: "processing", progress }, report: null };
  // An empty chart fails only after the full duration, like a real run.
  if (!published.length) return { task: { status: "failed", message: "The chart is empty" }, report: null };
  return { task: { status: "completed" }, report: { sections: keyed(published.map(sectionReport)) } };
}
