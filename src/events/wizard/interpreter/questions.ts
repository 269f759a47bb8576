/*
 * Turns an organiser's message into answers to a template's questions. Option labels found in the
 * message are read first and cut out; the rest is split into clauses, and each clause is tried on
 * the questions it may answer. Answers build up as the loop runs, so a later clause is compared
 * with what earlier ones set. Clauses that found no use, or only a partial one, come back in
 * lists, and figures for the row of an extra come back as seeded, ready for applySeededFigures.
 */
import { editTemplateRow, type TemplateEdits } from "../templates/edits";
import { addedRows, effectiveAnswer, ON, QUESTION, rowKey } from "../templates/template";
import type { EventTemplate, TemplateAnswers, TemplateQuestion } from "../templates/template";
import { joinContinuations, splitClauses } from "./clauses";
import { daysIn } from "./dates";
import { readFigures, SAYS_PRICE, type Figures } from "./figures";
import { kindNamedIn } from "./goods";
import { normalise } from "./normalise";
import { readRowFigures, targetRow } from "./row-edits";
import type { NamedRow } from "./rows";
import { cutPhrase, isNegated, mentions, mentionsAny, wordsOf } from "./text";
import {
  ANYBODY,
  FILLERS,
  isAddClause,
  isEvent,
  isIncluded,
  isNotASetting,
  isRemoveClause,
  isRenameClause,
  PEOPLE,
} from "./words";

/** The texts of the options as the wizard shows them, by option id, for one template. */
export type OptionLabels = Readonly<Record<string, string>>;

interface Adjustment {
  questionId: string;
  isOn: boolean;
}

/** What a clause says about the row that a switched-on extra brings. */
interface SeededFigure {
  key: string;
  price?: string;
  quantity?: string;
  seats?: string;
  /**
   * True where the row had been removed; the entry is then kept even without a figure.
   */
  restores: boolean;
}

interface Answered {
  answers: TemplateAnswers;
  adjustments: Adjustment[];
  /** The clauses that answered no question. */
  untouched: string[];
  /** The clauses that answered a question, but of which a figure found no place. */
  halfRead: string[];
  seeded: SeededFigure[];
  /** The questions that the message answers, even if the answer is what it was before. */
  answered: ReadonlySet<string>;
}

/**
 * Switched off, as against undefined, where a clause says nothing on the question. A symbol can't
 * equal an option id.
 */
const OFF = Symbol("off");
type Reading = string | typeof OFF | undefined;

export function answerQuestions(
  template: EventTemplate,
  startAnswers: TemplateAnswers,
  message: string,
  rows: readonly NamedRow[],
  optionLabels: OptionLabels,
): Answered {
  let answers = startAnswers;
  const adjustments: Adjustment[] = [];
  const untouched: string[] = [];
  const halfRead: string[] = [];
  const seeded: SeededFigure[] = [];
  const answered = new Set<string>();
  const topic = topicWords(template);

  const answer = (question: TemplateQuestion, reading: string | typeof OFF) => {
    // Switching off leaves the question's key out instead of storing a value. A new object is made
    // each time, so startAnswers stays as it was.
    const { [question.id]: _, ...others } = answers;
    answers = reading === OFF ? others : { ...answers, [question.id]: reading };
    adjustments.push({ questionId: question.id, isOn: reading !== OFF });
  };

  // Labels go first and are cut out, so that their words aren't read again as a row or an extra.
  let rest = message;
  for (const question of template.questions) {
    const label = ({ id }: { id: string }) => normalise(optionLabels[id] ?? "");
    const named = question.kind === "single" && question.options.find((option) => mentions(rest, label(option)));
    if (!named) continue;
    answered.add(question.id);
    // A negated label changes no answer, yet it counts as answered and is cut all the same.
    if (!isNegated(rest, label(named)) && effectiveAnswer(question, answers) !== named.id) answer(question, named.id);
    rest = cutPhrase(rest, label(named));
  }

  const names = rows.map(({ spoken }) => spoken);
  // Once there are rows, a count of people is the room's only if the clause speaks of nobody in
  // particular; before that, any count will do.
  const isFollowUp = rows.length > 0;
  const read = (question: TemplateQuestion, clause: string) =>
    readAnswer(question, clause, readFigures(clause, names), topic, isFollowUp);
  const standsAlone = (clause: string) =>
    targetRow(clause, rows, topic) !== undefined ||
    template.questions.some((question) => read(question, clause) !== undefined);

  for (const clause of joinContinuations(splitClauses(rest), standsAlone)) {
    const figures = readFigures(clause, names);
    if (isIncluded(clause) && figures.price === undefined) continue;
    const namedExtras = template.questions.filter(
      (question) => isExtraFor(question, clause) && readToggle(question, clause) === ON,
    );
    const isExtraPriced = figures.price !== undefined && namedExtras.length > 0;
    // "VIP with a meet and greet £80" is one thing, and neither of the two.
    const isOneOfTwo = isExtraPriced && namedExtras.length > 1;
    if (figures.isUnclear || isOneOfTwo || isNotASetting(clause)) {
      untouched.push(clause);
      continue;
    }
    const row = targetRow(clause, rows, topic);
    // Naming a row isn't enough: without a figure, a new name or a removal, the clause can still
    // answer other questions.
    const isRowClause = row !== undefined && changesRow(clause, row);
    // A first description's "children's film screening" and "drinks reception at 6pm" put nothing on sale, and a
    // course for "10 students" has no student tickets.
    const isProse =
      !isFollowUp &&
      (figures.people !== undefined || /§/.test(figures.before) || wordsOf(clause).some((word) => topic.has(word)));
    const isAdding = isAddClause(clause) && !isProse;
    const mayAnswer = (question: TemplateQuestion) => {
      const { id, kind } = question;
      // The figures of a thing that is added are its own: "add 20 VIP at £50" mustn't set a money
      // or number answer.
      if (isAdding && (kind === "money" || kind === "number" || id === QUESTION.strategy)) return false;
      if (isRowClause) return id === QUESTION.capacity;
      if (kind === "toggle") return !isProse && isExtraFor(question, clause);
      if (id === QUESTION.price) return !isExtraPriced;
      // "VIP for 20 people" counts no others.
      return id !== QUESTION.capacity || !isFollowUp || namedExtras.length === 0;
    };

    const used = new Set<string>();
    for (const question of template.questions.filter(mayAnswer)) {
      const reading = read(question, clause);
      if (reading === undefined) continue;
      // "100 people, 20 seats at the front": the largest count is the whole room's. Of "5k £12, 10k £15" the first is all's.
      const isSmaller = question.id === QUESTION.capacity && Number(reading) < Number(answers[question.id]);
      // A smaller count gives way only to one from this message; a capacity set earlier can still
      // be lowered.
      if (answered.has(question.id) && (isSmaller || question.id === QUESTION.price)) continue;
      // Marked even when the answer stays the same, so that repeating an answer doesn't by itself
      // make the clause untouched.
      used.add(question.id);
      answered.add(question.id);
      // No answer counts as OFF, so "no parking" changes nothing where parking is off already.
      const hasChanged = reading !== (effectiveAnswer(question, answers) ?? OFF);
      if (hasChanged) answer(question, reading);
      // An extra that was on already gets here only after an add verb, and then just to bring its
      // removed row back.
      const figure = reading === ON && (hasChanged || isAdding) && seededFigure(question, figures, rows, hasChanged);
      if (figure) seeded.push(figure);
    }
    const { price, days, people, quantity = people } = figures;
    // A missing figure and a "0" both need no place. With a price of 12 and 3 days, where only the
    // price was used, the days fail and the clause isn't whole.
    const isPlaced = (figure: string | undefined, questionId: string) => !Number(figure) || used.has(questionId);
    const isWhole =
      isPlaced(price, QUESTION.price) && isPlaced(quantity, QUESTION.capacity) && isPlaced(days, QUESTION.days);
    const isDateLost = isFollowUp && /§/.test(figures.before + figures.after) && !used.has(QUESTION.days);
    // A clause that changes a row goes here even if it also gave the capacity, since the row's
    // change is still to be made.
    if (isRowClause || used.size === 0) untouched.push(clause);
    else if (isDateLost || (!isWhole && namedExtras.length === 0)) halfRead.push(clause);
  }
  return { answers, adjustments, untouched, halfRead, seeded, answered };
}

/** The words that say what the event is, which no row or price is named by. */
export function topicWords(template: EventTemplate): ReadonlySet<string> {
  return new Set(template.recommendKeywords.flatMap((keyword) => wordsOf(keyword)));
}

function changesRow(clause: string, row: NamedRow): boolean {
  return readRowFigures(clause, row) !== undefined || isRenameClause(clause) || isRemoveClause(clause);
}

function readAnswer(
  question: TemplateQuestion,
  clause: string,
  figures: Figures,
  topic: ReadonlySet<string>,
  isFollowUp: boolean,
): Reading {
  // True where no word beside the figures points to a particular group or row. A figure with
  // nothing around it passes; one unknown word is enough to fail.
  const isAboutAll = (people = ANYBODY) =>
    wordsOf(`${figures.before} ${figures.after}`).every(
      (word) => FILLERS.has(word) || topic.has(word) || isEvent(word) || new RegExp(`^${people}$`).test(word),
    );
  switch (question.id) {
    case QUESTION.price:
      if (figures.quantity || (figures.isBarePrice && !SAYS_PRICE.test(clause))) return undefined;
      return isAboutAll() ? figures.price : undefined;
    case QUESTION.capacity:
      return !isFollowUp || isAboutAll(PEOPLE) ? figures.people : undefined;
    case QUESTION.days:
      // A length that no option has, say 5 days where the options stop at 3, answers nothing.
      return question.options.find(({ id }) => id === (figures.days ?? daysIn(clause)))?.id;
  }
  // "Kids free" gives only them a free place.
  const said = figures.price === "0" && !isAboutAll() ? cutPhrase(clause, "free") : clause;
  return question.kind === "single" ? readChoice(question, said) : readToggle(question, clause);
}

/**
 * The first option with a mentioned keyword decides. If that keyword or another of its own is
 * negated, the reading is dropped and no later option is tried.
 */
function readChoice(question: TemplateQuestion, clause: string): Reading {
  const option = question.options.find(({ keywords = [] }) => mentionsAny(clause, keywords));
  return option?.keywords?.some((keyword) => isNegated(clause, keyword)) ? undefined : option?.id;
}

function readToggle({ kind, options }: TemplateQuestion, clause: string): Reading {
  if (kind !== "toggle" || isRenameClause(clause)) return undefined;
  const named = options[0]?.keywords?.filter((keyword) => mentions(clause, keyword)) ?? [];
  if (named.length === 0) return undefined;
  return isRemoveClause(clause) || named.some((keyword) => isNegated(clause, keyword)) ? OFF : ON;
}

/** "VIP tables" are no VIP tickets: an extra whose row is of another kind than the clause names isn't meant. */
function isExtraFor(question: TemplateQuestion, clause: string): boolean {
  // Where the kinds differ, "tables" in the clause rules the extra out, and so does another kind
  // after an add verb.
  const kind = kindNamedIn(clause);
  const row = question.options[0] && addedRows(question.options[0])[0];
  return !row || !kind || kind === row[0] || (kind !== "tables" && !isAddClause(clause));
}

function seededFigure(
  question: TemplateQuestion,
  { price, quantity, people, seats }: Figures,
  rows: readonly NamedRow[],
  isNew: boolean,
): SeededFigure | undefined {
  const row = question.options[0] && addedRows(question.options[0])[0];
  if (!row) return undefined;
  const key = rowKey(...row);
  const restores = rows.some((other) => other.key === key && other.isRemoved);
  const figures = isNew ? { price, quantity: quantity ?? people, seats } : {};
  // A price of "0" is a non-empty string, so a free extra still gives an entry.
  return restores || Object.values(figures).some(Boolean) ? { key, restores, ...figures } : undefined;
}

export const applySeededFigures = (start: TemplateEdits, seeded: readonly SeededFigure[]): TemplateEdits =>
  seeded.reduce(
    (edits, { key, restores, ...figures }) =>
      editTemplateRow(edits, key, { ...figures, ...(restores && { removed: false }) }),
    start,
  );
