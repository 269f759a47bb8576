import { addedRows, effectiveAnswer, ON, QUESTION, rowKey, strategyQuestion } from "../templates/template";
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
import { isListedTicket, readRowFigures, targetRow } from "./row-edits";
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
  isMoneyTalk,
  PEOPLE,
} from "./words";

/** The texts of the options as the wizard shows them, by option id, for one template. */
export type OptionLabels = Readonly<Record<string, string>>;

export interface Adjustment {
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

export interface Answered {
  answers: TemplateAnswers;
  adjustments: Adjustment[];
  /** The clauses that answered no question. */
  untouched: string[];
  /** The clauses that answered a question, but whose amount of money found no place. */
  halfRead: string[];
  seeded: SeededFigure[];
  /** The message says what a ticket costs, even if that is what it cost before. */
  hasPrice: boolean;
}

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
  let hasPrice = false;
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

  for (const clause of joinContinuations(splitClauses(rest), standsAlone)) {
    const row = targetRow(clause, rows, topic);
    const isRowClause = row !== undefined && changesRow(clause, row);
    const isAdding = isAddClause(clause);
    const isExtraPriced =
      statedPrice(clause) !== undefined &&
      template.questions.some((question) => isExtraFor(question, clause) && readToggle(question, clause) === ON);

    let isUsed = isIncluded(clause);
    let isPricePlaced = isExtraPriced;
    for (const question of template.questions) {
      if (isNotASetting(clause)) break;
      if (isRowClause && question.id !== QUESTION.capacity) continue;
      if (isAdding && (question.kind === "money" || question.kind === "number")) continue;
      if (isAdding && question.id === QUESTION.strategy) continue;
      if (question.id === QUESTION.price && isExtraPriced) continue;
      if (question.kind === "toggle" && !isExtraFor(question, clause)) continue;

      const reading = readAnswer(question, clause, template, topic, isRowClause);
      if (reading === undefined) continue;
      isUsed = true;
      isPricePlaced ||= question.id === QUESTION.price;
      hasPrice ||= question.id === QUESTION.price;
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
  return { answers, adjustments, untouched, halfRead, seeded, hasPrice };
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
      return readEntryPrice(clause, template, topic);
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
  const option = question.options.find(({ keywords = [] }) => mentionsAny(clause, keywords));
  return option?.keywords?.some((keyword) => isNegated(clause, keyword)) ? undefined : option?.id;
}

function readToggle({ kind, options }: TemplateQuestion, clause: string): Reading {
  if (kind !== "toggle" || isRenameClause(clause)) return undefined;
  const named = options[0]?.keywords?.filter((keyword) => mentions(clause, keyword)) ?? [];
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
  if (price === undefined && !quantity && !seats && !restores) return undefined;
  return { key, restores, price, quantity: quantity?.value, seats };
}

const FREE =
  /\bfree (?:entry|admission|tickets?|event|of charge|to attend)\b|\b(?:entry|admission|tickets?|it'?s?|is|are) (?:is |are |will be )?free\b/;
const COUNT_WORD = new RegExp(`^(?:\\d|${PEOPLE}$)`);
const TICKET_WORD = /([\p{L}\p{N}'-]+)\s+(?:tickets?|pass(?:es)?|entry|admission|prices?)\b/u;

/** The price that the others follow from. An amount that belongs to one kind of ticket or to something else is none. */
function readEntryPrice(clause: string, template: EventTemplate, topic: ReadonlySet<string>): string | undefined {
  if (isMoneyTalk(clause) || isListedTicket(clause, topic)) return undefined;
  if (FREE.test(clause)) return "0";
  const structures = strategyQuestion(template)?.options ?? [];
  const keywordsOf = (isTiered: boolean) =>
    structures.filter(({ tickets = [] }) => tickets.length > 1 === isTiered).flatMap(({ keywords = [] }) => keywords);
  const plainWords = keywordsOf(false).flatMap(wordsOf);
  const isTopic = (word: string) => topic.has(word) || topic.has(word.replace(/s$/, "")) || EVENT_WORDS.includes(word);
  const isKnown = (word: string) =>
    FILLERS.has(word) || isTopic(word) || plainWords.includes(word) || COUNT_WORD.test(word);
  const words = wordsOf(clause);

  // "A free film screening"; where being free is a structure of its own, the price is that of its deposit.
  const isFreeEvent = freePrice(clause) && words.every((word) => word === "free" || isKnown(word));
  if (isFreeEvent && !plainWords.includes("free")) return "0";

  const found = entryPrice(clause);
  if (!found || mentionsAny(clause, keywordsOf(true))) return undefined;
  const qualifier = TICKET_WORD.exec(clause)?.[1];
  if (qualifier !== undefined) return isKnown(qualifier) ? found.value : undefined;
  return words.some(isTopic) || words.every(isKnown) || /\btickets?\b|\bentry\b/.test(clause) ? found.value : undefined;
}
