// The list, the statistics and the CSV file all read a form's answers through these.
import { DAY } from "../../clock.ts";
import { searchIn } from "../../paging.ts";
import { sum } from "../../rows.ts";
import { toApiDay, toApiTime } from "../../times.ts";
import { askedIn, type FormRow, type Question, type SubmissionRow } from "./records.ts";

/**
 * Only a multiple choice is split: "s,m" gives two values, while a comma in a text answer stays.
 * Empty parts are dropped, so an unanswered question gives no values at all.
 */
const valuesIn = ({ type }: Question, answer = "") =>
  (type === "select_multi" ? answer.split(",") : [answer]).filter(Boolean);

/**
 * Puts an answer into words. Option values become option names, and a value without an option,
 * such as free text, stands for itself.
 */
function written(question: Question, answer = "", withRemoved = false): string {
  if (!question.settings.repeat)
    return valuesIn(question, answer)
      .map((value) => question.options?.find((each) => each.value === value)?.name ?? value)
      .join(", ");
  const rows: Record<string, string>[] = JSON.parse(answer || "[]");
  const fields = question.fields ?? [];
  // Keys that match no sub-question are skipped unless asked for. The routing relies on this: it
  // takes sensitive sub-questions out of the question first, so their answers don't show up in the
  // text.
  const lineOf = (row: Record<string, string>) => [
    ...fields.filter(({ name }) => row[name]).map((sub) => `${sub.label}: ${written(sub, row[sub.name])}`),
    ...Object.keys(row)
      .filter((name) => withRemoved && row[name] && !fields.some((sub) => sub.name === name))
      .map((name) => `${name} (removed): ${row[name]}`),
  ];
  // A row with nothing to show leaves no blank line, and a section of such rows counts as
  // unanswered.
  return rows
    .map((row) => lineOf(row).join("; "))
    .filter(Boolean)
    .join("\n");
}

/** `withRemoved` adds what was answered to questions that a repeat section has no more. */
export function textOf(question: Question, { answers, files }: SubmissionRow, withRemoved = false): string {
  // Files and signatures come before the answer's text, which is used only when there are no
  // names.
  const names = files
    .filter((each) => each.question === question.name)
    .map((each) => each.file?.name ?? each.signedName);
  return names.join(", ") || written(question, answers[question.name], withRemoved);
}

/** The answers that a query's filters let through, the newest first. */
export function narrowed(form: FormRow, rows: SubmissionRow[], query: Record<string, string | undefined>) {
  const questions = askedIn(form);
  // An unknown question name leaves this undefined, and the answer filter is then skipped.
  const asked = questions.find(({ name }) => name === query.question);
  const wanted = query.answer ?? "";
  // Options must match exactly, so "l" doesn't find "xl"; other answers match on any part, in
  // either case. With no answer given, whoever answered the question at all is let through.
  const isWanted = (value: string) =>
    asked?.options && wanted ? value === wanted : value.toLowerCase().includes(wanted.toLowerCase());
  const filtered = rows.filter(
    ({ status, routing, answers }) =>
      (!query.status || status === query.status) &&
      (!query.routing || (routing?.status ?? "none") === query.routing) &&
      (!asked || valuesIn(asked, answers[asked.name]).some(isWanted)),
  );
  // The search reads the words shown for an answer, not the stored values. Reversing relies on the
  // rows coming in oldest first.
  return searchIn(filtered, query, (row) => [...row.tags, ...questions.map((each) => textOf(each, row))]).toReversed();
}

/** What was answered to a question that the form has no more stays in the file, as on the page. */
export function csvRowsOf(form: FormRow, rows: SubmissionRow[]): string[][] {
  const questions = askedIn(form);
  const answered = new Set(rows.flatMap(({ answers }) => Object.keys(answers).filter((name) => answers[name])));
  // Only questions answered in the given rows get such a column, so a filtered export may have
  // fewer of them. Headings and rows must go through this list in the same order.
  const gone = [...answered].filter((name) => !questions.some((question) => question.name === name));
  return [
    [
      "Sent (UTC)",
      "Decision",
      "Tags",
      ...questions.map(({ label }) => label),
      ...gone.map((name) => `${name} (removed)`),
    ],
    ...rows.map((row) => [
      toApiTime(row.createdAt),
      row.status,
      row.tags.join(", "),
      ...questions.map((each) => textOf(each, row, true)),
      ...gone.map((name) => row.answers[name] ?? ""),
    ]),
  ];
}

function questionStatistics(question: Question, rows: SubmissionRow[]) {
  const { name, label, type, options } = question;
  // Choices are counted here, not people: somebody who ticked two options adds two values, but
  // adds one to "answered" below.
  const values = rows.flatMap(({ answers }) => valuesIn(question, answers[name]));
  const answers = (options ?? []).map((option) => ({
    value: option.value,
    label: option.name,
    count: values.filter((value) => value === option.value).length,
  }));
  // Values that no option has any more: with options "s" and "m", the values "s", "m" and "old"
  // leave 3 - 2 = 1.
  const others = options ? values.length - sum(answers, ({ count }) => count) : 0;
  const numbers = type === "number" ? values.map(Number) : [];
  // Without numbers this is NaN, which never gets out because the result is null then.
  const average = sum(numbers, (each) => each) / numbers.length;
  return {
    name,
    label,
    type,
    answered: rows.filter((row) => textOf(question, row)).length,
    answers: others ? [...answers, { value: "", label: "", count: others, other: true }] : answers,
    numbers: numbers.length ? { average, lowest: Math.min(...numbers), highest: Math.max(...numbers) } : null,
  };
}

/**
 * The week is the last seven times 24 hours, while the chart goes by whole UTC days and ends with
 * today: for day number 20000 it runs from 19971 to 20000, with zeros for quiet days. Failed,
 * pending and untried submissions all count as not added, but only if the form has a routing.
 */
export function statisticsOf(form: FormRow, rows: SubmissionRow[], now: number) {
  const count = (test: (row: SubmissionRow) => unknown) => rows.filter(test).length;
  const added = count(({ routing }) => routing?.status === "routed");
  const today = Math.floor(now / DAY);
  return {
    total: rows.length,
    this_week: count(({ createdAt }) => createdAt > now - 7 * DAY),
    statuses: Object.fromEntries(
      ["new", "accepted", "declined"].map((each) => [each, count(({ status }) => status === each)]),
    ),
    changed_by_applicant: count(({ changedAt }) => changedAt),
    added_to_opsweave: added,
    not_added: form.routing ? rows.length - added : 0,
    days: Array.from({ length: 30 }, (_, index) => today - 29 + index).map((day) => ({
      day: toApiDay(day * DAY),
      answers: count(({ createdAt }) => Math.floor(createdAt / DAY) === day),
    })),
    questions: askedIn(form).map((question) => questionStatistics(question, rows)),
  };
}
