import { addedRows, effectiveAnswer, ON, QUESTION, rowKey } from "../templates/template";
import type { EventTemplate, TemplateAnswers, TemplateQuestion } from "../templates/template";
import {
  capacityIn,
  cutAmount,
  daysIn,
  entryPrice,
  freePrice,
  hasSecondPrice,
  markedPrice,
  rowQuantity,
  statedPrice,
  TABLE_SIZE,
  tableSeats,
} from "./amounts";
import { joinContinuations, splitClauses } from "./clauses";
import { offerIn } from "./price-list";
import { readRowFigures, targetRow } from "./row-edits";
import type { NamedRow } from "./rows";
import { cutPhrase, isNegated, mentions, mentionsAny, normalise, wordsOf } from "./text";
import {
  EVENT_WORDS,
  FILLERS,
  hasVerb,
  isAddClause,
  isIncluded,
  isNotASetting,
  isRemoveClause,
  isRenameClause,
  kindNamedIn,
} from "./words";

/** The texts of the options as the wizard shows them, by option id, for one template. */
export type OptionLabels = Readonly<Record<string, string>>;

interface Adjustment {
  questionId: string;
  isOn: boolean;
}

/** What a clause says about the row that a switched-on extra brings. */
export interface SeededFigure {
  key: string;
  price?: string;
  quantity?: string;
  seats?: string;
  restores: boolean;
}

interface Answered {
  answers: TemplateAnswers;
  adjustments: Adjustment[];
  /** The clauses that answered no question. */
  untouched: string[];
  /** The clauses that answered a question, but whose amount of money found no place. */
  halfRead: string[];
  seeded: SeededFigure[];
  /** The questions that the message answers, even if the answer is what it was before. */
  answered: ReadonlySet<string>;
}

const SAYS_WHEN = /\d ?[ap]m\b|\d[.:]\d\d\b|\b(?:at|from) \d/;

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
    const { [question.id]: _, ...others } = answers;
    answers = reading === OFF ? others : { ...answers, [question.id]: reading };
    adjustments.push({ questionId: question.id, isOn: reading !== OFF });
  };

  let rest = message;
  for (const question of template.questions) {
    const label = ({ id }: { id: string }) => normalise(optionLabels[id] ?? "");
    const named = question.kind === "single" && question.options.find((option) => mentions(rest, label(option)));
    if (!named) continue;
    if (!isNegated(rest, label(named)) && effectiveAnswer(question, answers) !== named.id) answer(question, named.id);
    rest = cutPhrase(rest, label(named));
  }

  const standsAlone = (clause: string) =>
    targetRow(clause, rows, topic) !== undefined ||
    template.questions.some((question) => readAnswer(question, clause, template, topic) !== undefined);

  const namesExtra = (clause: string) =>
    template.questions.some((question) => isExtraFor(question, clause) && readToggle(question, clause) === ON);

  for (const clause of joinContinuations(splitClauses(rest), standsAlone)) {
    const row = targetRow(clause, rows, topic);
    const isRowClause = row !== undefined && changesRow(clause, row);
    const isAdding = isAddClause(clause);
    const isExtraPriced = statedPrice(clause) !== undefined && namesExtra(clause);

    // A first message's "children's film screening" and "drinks reception 6.30pm" put nothing on sale.
    const isProse = rows.length === 0 && (wordsOf(clause).some((word) => topic.has(word)) || SAYS_WHEN.test(clause));

    let isUsed = isIncluded(clause);
    let isPricePlaced = isExtraPriced;
    for (const question of template.questions) {
      if (isNotASetting(clause)) break;
      if (isRowClause && question.id !== QUESTION.capacity) continue;
      if (isAdding && (question.kind === "money" || question.kind === "number")) continue;
      if (isAdding && question.id === QUESTION.strategy) continue;
      if (question.id === QUESTION.price && isExtraPriced) continue;
      if (question.kind === "toggle" && (isProse || !isExtraFor(question, clause))) continue;
      // "VIP for 20 people" counts no others.
      if (question.id === QUESTION.capacity && rows.length > 0 && namesExtra(clause)) continue;

      const reading = readAnswer(question, clause, template, topic, isRowClause);
      if (reading === undefined) continue;
      // "100 people, 20 seats at the front are for members": the largest count is the whole room's.
      const isPart = question.id === QUESTION.capacity && answered.has(question.id);
      if (isPart && Number(reading) < Number(answers[question.id])) continue;
      isUsed = true;
      isPricePlaced ||= question.id === QUESTION.price;
      answered.add(question.id);
      const current = effectiveAnswer(question, answers) ?? OFF;
      const hasChanged = reading !== current;
      if (hasChanged) answer(question, reading);
      const figure = reading === ON && (hasChanged || isAdding) && seededFigure(question, clause, rows, hasChanged);
      if (figure) seeded.push(figure);
    }
    if (isRowClause || !isUsed) untouched.push(clause);
    else if (!isPricePlaced && markedPrice(clause)) halfRead.push(clause);
    if (hasSecondPrice(clause)) halfRead.push(clause);
  }
  return { answers, adjustments, untouched, halfRead, seeded, answered };
}

/** The words that say what the event is, which no row or price is named by. */
export function topicWords(template: EventTemplate): ReadonlySet<string> {
  return new Set(template.recommendKeywords.flatMap((keyword) => wordsOf(keyword)));
}

function changesRow(clause: string, row: NamedRow): boolean {
  const { price, quantity } = readRowFigures(clause, row);
  return price !== undefined || quantity !== undefined || isRenameClause(clause) || isRemoveClause(clause);
}

function readAnswer(
  question: TemplateQuestion,
  clause: string,
  template: EventTemplate,
  topic: ReadonlySet<string>,
  isRowClause = false,
): Reading {
  switch (question.id) {
    case QUESTION.price:
      return readEntryPrice(clause, topic);
    case QUESTION.capacity:
      return capacityIn(clause, !isRowClause && !hasVerb(clause));
    case QUESTION.days:
      return optionNamed(question, daysIn(clause));
    case QUESTION.seating:
      return optionNamed(question, readSeating(clause));
  }
  return question.kind === "single" ? readChoice(question, clause) : readToggle(question, clause);
}

const optionNamed = (question: TemplateQuestion, id: string | undefined) =>
  question.options.find((option) => option.id === id)?.id;

function readSeating(clause: string): string | undefined {
  // "Standing £22, seated £30" are two tickets.
  if (markedPrice(clause) && !mentions(clause, "balcony")) return undefined;
  if (/\b(?:balcony|seated|some seats|seats upstairs)\b/.test(clause)) return "balcony";
  return /\bstanding\b/.test(clause) ? "standing" : undefined;
}

function readChoice(question: TemplateQuestion, clause: string): Reading {
  // "Kids free" gives only them a free place.
  const text = offerIn(clause)?.kind === "tickets" ? cutPhrase(clause, "free") : clause;
  const option = question.options.find(({ keywords = [] }) => mentionsAny(text, keywords));
  return option?.keywords?.some((keyword) => isNegated(clause, keyword)) ? undefined : option?.id;
}

/** A course for "10 students" has no student tickets. */
const COUNTED_GUESTS = /\b\d+ (?:students|children|kids)\b/;

function readToggle({ kind, options }: TemplateQuestion, clause: string): Reading {
  if (kind !== "toggle" || isRenameClause(clause)) return undefined;
  const said = markedPrice(clause) ? clause : clause.replace(COUNTED_GUESTS, " ");
  const named = options[0]?.keywords?.filter((keyword) => mentions(said, keyword)) ?? [];
  if (named.length === 0) return undefined;
  return isRemoveClause(clause) || isIncluded(clause) || named.some((keyword) => isNegated(clause, keyword)) ? OFF : ON;
}

/** "VIP tables" are no VIP tickets: an extra whose row is of another kind than the clause names isn't meant. */
function isExtraFor(question: TemplateQuestion, clause: string): boolean {
  const kind = kindNamedIn(clause);
  const row = question.options[0] && addedRows(question.options[0])[0];
  return !row || !kind || kind === row[0] || (kind !== "tables" && !isAddClause(clause));
}

function seededFigure(
  question: TemplateQuestion,
  clause: string,
  rows: readonly NamedRow[],
  isNew: boolean,
): SeededFigure | undefined {
  const row = question.options[0] && addedRows(question.options[0])[0];
  if (!row) return undefined;
  const key = rowKey(...row);
  const restores = rows.some((other) => other.key === key && other.isRemoved);
  const quantity = isNew ? rowQuantity(clause, "") : undefined;
  const rest = cutAmount(clause, quantity).replace(TABLE_SIZE, " ");
  const price = isNew ? (statedPrice(rest)?.value ?? freePrice(clause)) : undefined;
  const seats = isNew ? tableSeats(clause) : undefined;
  const guests = rows.length > 0 ? capacityIn(clause, true) : undefined;
  const count = quantity?.value ?? (isNew ? (offerIn(clause)?.quantity?.toString() ?? guests) : undefined);
  if (price === undefined && !count && !seats && !restores) return undefined;
  return { key, restores, price, quantity: count, seats };
}

const FREE =
  /\bfree (?:entry|admission|tickets?|event|of charge|to attend)\b|\b(?:entry|admission|tickets?|it'?s?|is|are) (?:is |are |will be )?free\b/;
const IS_COUNT = /^(?:\d|(?:people|pax|heads|seats?|spots|spaces|places|capacity)$)/;

/** The price that the others follow from. An amount beside any other word belongs to one kind of ticket, or to no ticket. */
function readEntryPrice(clause: string, topic: ReadonlySet<string>): string | undefined {
  const isFree = FREE.test(clause);
  const isAboutAll = wordsOf(clause.replace(FREE, " ")).every(
    (word) => FILLERS.has(word) || IS_COUNT.test(word) || topic.has(word) || EVENT_WORDS.includes(word),
  );
  if (!isAboutAll) return undefined;
  return isFree ? "0" : entryPrice(clause)?.value;
}
