/*
 * Turns what a form's page posts into answers, files and problems, and carries stored answers over
 * when the form's questions change. Questions are read in the order of askedIn, and each one's
 * rules are tested against the answers gathered so far, so a rule can depend only on an earlier
 * question. An answer is one string throughout: several choices are joined by commas, and repeated
 * rows are JSON.
 */
import { randomUUID } from "node:crypto";
import { isValidEmail } from "../../../src/kit/values/email-address.ts";
import { askedIn, type FormRow, type Question, type SubmissionRow } from "./records.ts";

type Rules = Question["settings"]["rules"];

/** Whether a question's conditions hold. The form's page runs this too, so it uses nothing from outside itself. */
export const isShown = (rules: Rules, answers: Record<string, string | undefined>): boolean =>
  (rules ?? []).every(({ field, operator, value }) => {
    // A question without an answer, which includes a hidden one, counts as empty text here.
    const [answer, wanted] = [(answers[field] ?? "").trim().toLowerCase(), value.trim().toLowerCase()];
    if (operator.endsWith("answered")) return !!answer === (operator === "answered");
    // The first comparison catches an option that has a comma in its own value; the second finds
    // "bar" in the choices "gate,bar".
    const isAmong = answer === wanted || answer.split(",").includes(wanted);
    // Whole words are compared, thanks to the spaces around both sides: "Bar, gate" includes
    // "bar", but "barn" doesn't. An operator that gets past "is" means "is not".
    return operator === "includes"
      ? ` ${answer.replaceAll(/[,.\n]/g, " ")} `.includes(` ${wanted} `)
      : isAmong === (operator === "is");
  });

/**
 * Gives a message, or something falsy if the answer will do. An empty answer is a problem only if
 * one is required. The number check is written as a negation so that "abc", which becomes NaN,
 * fails it as well.
 */
function problemOf({ type, required, options, settings: { min, max } }: Question, answer: string) {
  if (!answer) return required && "needs an answer";
  if (type === "email") return !isValidEmail(answer) && "needs an email address";
  if (type === "number")
    return !(Number(answer) >= (min ?? -Infinity) && Number(answer) <= (max ?? Infinity)) && "is out of range";
  const chosen = type === "select_multi" ? answer.split(",") : [answer];
  return (
    options && !chosen.every((value) => options.some((each) => each.value === value)) && "isn't one of the choices"
  );
}

/** What the form's page has sent, without the answers to questions that its rules hide. Files `before` stay unless replaced. */
export function readAnswers(form: FormRow, sent: FormData, before: SubmissionRow["files"] = []) {
  const answers: SubmissionRow["answers"] = {};
  const files: SubmissionRow["files"] = [];
  const problems: string[] = [];
  // Ticked boxes share one name, so their values are joined: "gate,bar". Files under the same name
  // are skipped.
  const textOf = (name: string) =>
    sent
      .getAll(name)
      .filter((each) => typeof each === "string")
      .join(",")
      .trim();

  // Returns the answer even if it has a problem, so that the page can show it again for
  // correction.
  function checked(question: Question, answer: string): string {
    const problem = problemOf(question, answer);
    if (problem) problems.push(`"${question.label}" ${problem}.`);
    return answer;
  }

  // Inputs are named like "referees.0.name". Rows with nothing in them are dropped before the
  // check, so their required fields raise no problem: with rows 0 and 2 filled, the JSON holds two
  // rows.
  function rowsOf({ name, fields = [], settings }: Question): string {
    const rows = Array.from({ length: settings.repeat!.max }, (_, place) => `${name}.${place}`)
      .filter((row) => fields.some((sub) => textOf(`${row}.${sub.name}`)))
      .map((row) => Object.fromEntries(fields.map((sub) => [sub.name, checked(sub, textOf(`${row}.${sub.name}`))])));
    return rows.length ? JSON.stringify(rows) : "";
  }

  function filesOf({ name, type }: Question): SubmissionRow["files"] {
    // Browsers send an empty file for a file input that was left alone, hence the check of the
    // size.
    const uploads = sent.getAll(name).filter((each): each is File => each instanceof File && each.size > 0);
    const signedName = type === "signature" && textOf(name);
    if (uploads.length) return uploads.map((file) => ({ id: randomUUID(), question: name, file }));
    return signedName
      ? [{ id: randomUUID(), question: name, signedName }]
      : before.filter((each) => each.question === name);
  }

  for (const question of askedIn(form)) {
    if (!isShown(question.settings.rules, answers)) continue;
    if (["file", "signature"].includes(question.type)) {
      const own = filesOf(question);
      // The first file's id stands in for the answer, so a required question without a file is
      // reported.
      checked(question, own[0]?.id ?? "");
      files.push(...own);
    } else {
      const answer = question.settings.repeat ? rowsOf(question) : checked(question, textOf(question.name));
      if (answer) answers[question.name] = answer;
    }
  }
  return { answers, files, problems };
}

/** The answers to questions that have changed. Whoever chose an option that is gone is listed with its last name. */
export function namingGoneOptions(
  before: Question[],
  after: Question[],
  answers: SubmissionRow["answers"],
): SubmissionRow["answers"] {
  const named = Object.entries(answers).map(([name, answer]) => {
    const [was, is] = [before, after].map((questions) => questions.find((each) => each.name === name));
    if (was?.settings.repeat) {
      const rows: SubmissionRow["answers"][] = JSON.parse(answer);
      return [name, JSON.stringify(rows.map((row) => namingGoneOptions(was.fields ?? [], is?.fields ?? [], row)))];
    }
    const isOffered = (value: string) => is?.options?.some((option) => option.value === value);
    // An option "b1" named "Bar" that is gone is written as "Bar", or as "b2" if the new form has
    // a "Bar" with that value. The old value stays if a part of the name between commas equals a
    // value on offer, since that part would then read as a choice.
    const written = (value: string) => {
      if (isOffered(value)) return value;
      const text = was?.options?.find((option) => option.value === value)?.name ?? value;
      const sameAgain = is?.options?.find((option) => option.name === text);
      return sameAgain?.value ?? (text.split(",").some(isOffered) ? value : text);
    };
    return [name, was?.type === "select_multi" ? answer.split(",").map(written).join(",") : written(answer)];
  });
  return Object.fromEntries(named);
}
