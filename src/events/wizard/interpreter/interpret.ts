import { applyEventTemplate, pickBestForCapacityOption } from "../templates/apply-template";
import type { Translate } from "../templates/apply-template";
import { findEventTemplate } from "../templates/catalogue";
import { clearRemovalsOnStrategyChange, editTemplateRow, NO_EDITS } from "../templates/edits";
import type { TemplateEdits } from "../templates/edits";
import { extras } from "../templates/questions";
import type { BrandKeywords } from "../templates/recommend";
import { defaultAnswers, QUESTION, rowKey } from "../templates/template";
import type { EventTemplate, TemplateAnswers } from "../templates/template";
import { daysByDate } from "./amounts";
import { sellOffers, type Unsaid } from "./first-description";
import { isEvent, pickTemplate } from "./pick-template";
import { readPriceList } from "./price-list";
import { isAnchor, keepRoomFull, mainTicket, type Choice } from "./room";
import { answerQuestions, topicWords } from "./questions";
import type { OptionLabels, SeededFigure } from "./questions";
import { applyRowEdits } from "./row-edits";
import { namedRows } from "./rows";
import { asTyped, cutPhrase, isNegated, mentions, mentionsAny, normalise, wordsOf } from "./text";
import { CONFIRM_PHRASES, FILLERS, hasVerb, isNotASetting, RESET_PHRASES, SWITCH_PHRASES } from "./words";

export interface InterpreterState {
  templateId: string | null;
  answers: TemplateAnswers;
  edits?: TemplateEdits;
}

export interface InterpreterContext {
  t: Translate;
  currency?: { code: string };
  brandKeywords?: BrandKeywords;
  communityTemplates?: readonly EventTemplate[];
  /** Per template id. */
  optionLabels?: Readonly<Record<string, OptionLabels>>;
}

export type Outcome =
  | { kind: "need_template" | "reset" | "confirm" | "no_change" }
  | { kind: "selected" | "switched"; templateId: string; changedQuestionIds: string[] }
  | { kind: "adjusted"; changedQuestionIds: string[] }
  | { kind: "edited"; changedRowKeys: string[] };

export interface Interpretation {
  state: InterpreterState;
  outcome: Outcome;
  /** The ticket structure that would suit the new capacity better. */
  suggestedStrategyId?: string;
  /** The pieces of the message that said something and changed nothing. */
  notUnderstood: string[];
  /** What a first description left to a guess. */
  unsaid?: Unsaid;
}

/** Reads one message about an event against the wizard's current template. */
export function interpretEventDescription(
  state: InterpreterState,
  message: string,
  context: InterpreterContext,
): Interpretation {
  const text = normalise(message);
  const communityTemplates = context.communityTemplates ?? [];
  const picked = pickTemplate(text, context.brandKeywords ?? {}, communityTemplates);
  if (state.templateId === null) {
    if (!picked) return { state, outcome: { kind: "need_template" }, notUnderstood: [] };
    return readFirstDescription(picked, message, context);
  }

  const template = findEventTemplate(state.templateId, communityTemplates);
  const asksForReset = mentionsAny(text, RESET_PHRASES) && !RESET_PHRASES.some((phrase) => isNegated(text, phrase));
  if (!template || asksForReset) {
    return { state: { templateId: null, answers: {} }, outcome: { kind: "reset" }, notUnderstood: [] };
  }
  // Words about rows ("rename General to Festival pass instead") don't ask for another event.
  const asksToSwitch = mentionsAny(text, SWITCH_PHRASES) && !hasVerb(text);
  if (asksToSwitch && picked && picked.id !== template.id) {
    return readFirstDescription(picked, message, context, "switched");
  }
  return followUp(template, state, text, message, context);
}

/** "I'd like to set up a gala for 80 people" adds nothing to an event that is there. */
const withoutOpening = (text: string) =>
  text.replace(/\b(?:set up|add|introduce|offer) (?=((?:an?|our|my|the) [^,;.\n]*))/g, (verb, what: string) =>
    isEvent(what) ? "have " : verb,
  );

/** Reads a first description for a template, which it may name or which the organiser has chosen. */
export function readFirstDescription(
  template: EventTemplate,
  message: string,
  context: InterpreterContext,
  kind: "selected" | "switched" = "selected",
): Interpretation {
  const { t, optionLabels = {}, currency } = context;
  const text = withoutOpening(normalise(message));
  const list = readPriceList(text, isEvent);
  // What named the template says nothing more: a "food and drink festival" has no drinks for sale yet.
  const phrases = template.recommendKeywords.filter((keyword) => keyword.includes(" "));
  const rest = phrases.reduce(cutPhrase, list.prose.join("\n"));
  const defaults = defaultAnswers(template, currency?.code);
  // Prices are the price list's to read.
  const questions = template.questions.filter(({ id }) => id !== QUESTION.price);
  const read = answerQuestions({ ...template, questions }, defaults, rest, [], optionLabels[template.id] ?? {});
  const days = template.questions
    .find(({ id }) => id === QUESTION.days)
    ?.options.find(({ id }) => id === daysByDate(text));
  const asked = days ? { ...read, answers: { ...read.answers, [QUESTION.days]: days.id } } : read;
  const rows = namedRows(applyEventTemplate(template, asked.answers, t));
  // "Tickets are £20 and include a drink"
  const wishes = asked.untouched.filter((clause) => hasVerb(clause) && !/^includes?\b/.test(clause));
  const rowEdits = applyRowEdits(NO_EDITS, wishes, rows, message, topicWords(template));
  const edits = asked.seeded.reduce(applySeededFigure, rowEdits.edits);

  const { answers, ...sold } = sellOffers(template, { ...asked, edits }, list, message, t);
  const changedQuestionIds = Object.keys({ ...defaults, ...answers }).filter((id) => defaults[id] !== answers[id]);
  const isMissed = (clause: string) =>
    !hasVerb(clause) &&
    (isWorthSaying(template.recommendKeywords.reduce(cutPhrase, clause)) ||
      (mentionsAny(clause, EXTRA_WORDS) && !isEvent(clause)));
  const unread = [...asked.untouched.filter(isMissed), ...rowEdits.unread];
  return {
    state: { templateId: template.id, answers, edits: sold.edits },
    outcome: { kind, templateId: template.id, changedQuestionIds },
    ...(list.offers.length < 2 && suggestStrategy(template, answers)),
    unsaid: sold.unsaid,
    notUnderstood: [...new Set([...sold.unread, ...unread])]
      .toSorted((one, other) => text.indexOf(one) - text.indexOf(other))
      .map((piece) => asTyped(piece, message)),
  };
}

const EXTRA_WORDS = Object.values(extras).flatMap(({ options }) => options.flatMap(({ keywords = [] }) => keywords));

/** A first description is mostly prose; only its figures, wishes and extras are missed when they change nothing. */
const isWorthSaying = (clause: string) =>
  /(?<!\d)\d+(?!\d|k\b|-[a-z])/.test(clause) ||
  isNotASetting(clause) ||
  /\b(?:(?:invit(?:e|ation)|guest|member)s?[- ]only|by invit(?:e|ation)|(?:i|we) invite|guest ?list|donations?)\b/.test(
    clause,
  );

function followUp(
  template: EventTemplate,
  state: InterpreterState,
  text: string,
  message: string,
  context: InterpreterContext,
): Interpretation {
  const read = readMessage(template, state, text, message, context);
  const { answers, edits, changedRowKeys, unread } = read;
  const changedQuestionIds = [...new Set(read.changedQuestionIds)];
  const notUnderstood = unread.filter((clause) => !isPolite(clause)).map((clause) => asTyped(clause, message));

  if (changedQuestionIds.length === 0 && changedRowKeys.length === 0) {
    const agrees = CONFIRM_PHRASES.some((phrase) => mentions(text, phrase));
    const disagrees = CONFIRM_PHRASES.some((phrase) => isNegated(text, phrase));
    const isConfirmed = agrees && !disagrees;
    return {
      state,
      outcome: { kind: isConfirmed ? "confirm" : "no_change" },
      notUnderstood: isConfirmed ? [] : notUnderstood,
    };
  }
  const hasNewCapacity = answers[QUESTION.capacity] !== state.answers[QUESTION.capacity];
  return {
    state: { ...state, answers, edits: hasNewCapacity ? keepRoomFull(template, state, { answers, edits }) : edits },
    outcome:
      changedQuestionIds.length > 0
        ? { kind: "adjusted", changedQuestionIds }
        : { kind: "edited", changedRowKeys: [...new Set(changedRowKeys)] },
    ...(hasNewCapacity && suggestStrategy(template, answers)),
    notUnderstood,
  };
}

const isPolite = (clause: string) =>
  mentionsAny(clause, CONFIRM_PHRASES) || wordsOf(clause).every((word) => FILLERS.has(word) || word === "thanks");

function suggestStrategy(template: EventTemplate, answers: TemplateAnswers) {
  const suggestedStrategyId = pickBestForCapacityOption(template, Number(answers[QUESTION.capacity]), answers)?.id;
  return suggestedStrategyId === undefined ? {} : { suggestedStrategyId };
}

/** Answers the questions, then applies what is left of the message to the rows that the answers give. */
function readMessage(
  template: EventTemplate,
  { answers: before, edits: startEdits = NO_EDITS }: InterpreterState,
  text: string,
  message: string,
  { t, optionLabels = {} }: InterpreterContext,
) {
  const rowsFor = (answers: TemplateAnswers) => namedRows(applyEventTemplate(template, answers, t, startEdits));
  const labels = optionLabels[template.id] ?? {};
  const startRows = rowsFor(before);
  let read = answerQuestions(template, before, text, startRows, labels);
  const rows = rowsFor(read.answers);
  const keys = (list: typeof rows) => list.map((row) => row.key).join();
  if (keys(rows) !== keys(startRows)) {
    const again = answerQuestions(template, read.answers, text, rows, labels);
    read = {
      ...again,
      adjustments: [...read.adjustments, ...again.adjustments],
      seeded: [...read.seeded, ...again.seeded],
    };
  }
  const { answers, untouched, seeded, adjustments, answered } = read;
  const cleared = clearRemovalsOnStrategyChange(template, before, answers, startEdits);
  const rowEdits = applyRowEdits(cleared, untouched, rowsFor(answers), message, topicWords(template));
  const priced = answered.has(QUESTION.price) ? priceMainTicket(template, { answers, edits: rowEdits.edits }, t) : {};
  return {
    answers,
    edits: seeded.reduce(applySeededFigure, priced.edits ?? rowEdits.edits),
    changedQuestionIds: adjustments.map((adjustment) => adjustment.questionId),
    changedRowKeys: [
      ...rowEdits.changedKeys,
      ...(priced.key ? [priced.key] : []),
      ...seeded.filter((figure) => figure.restores).map((figure) => figure.key),
    ],
    unread: [...new Set([...read.halfRead, ...rowEdits.unread])],
  };
}

/** What tickets cost by a message, they do, also where the template gives them away or they had a price of their own. */
function priceMainTicket(template: EventTemplate, { answers, edits }: Choice, t: Translate) {
  const main = mainTicket(template, answers);
  const key = main && rowKey("tickets", main);
  const row = applyEventTemplate(template, answers, t, edits).tickets.find((ticket) => ticket.key === key);
  const price = answers[QUESTION.price];
  if (!key || !row || !price || row.price === price) return {};
  const isFreePlace = main.price === 0 && !edits.overrides[key]?.name;
  const name = isFreePlace ? t("wizard.templates.rows.generalAdmission") : undefined;
  return { key, edits: editTemplateRow(edits, key, { price: isAnchor(main) ? "" : price, name }) };
}

const applySeededFigure = (edits: TemplateEdits, { key, restores, ...figures }: SeededFigure) =>
  editTemplateRow(edits, key, { ...figures, ...(restores && { removed: false }) });
