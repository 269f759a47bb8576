import { applyEventTemplate, pickBestForCapacityOption } from "../templates/apply-template";
import type { Translate } from "../templates/apply-template";
import { EVENT_TEMPLATES, findEventTemplate } from "../templates/catalogue";
import { clearRemovalsOnStrategyChange, editTemplateRow, NO_EDITS } from "../templates/edits";
import type { TemplateEdits } from "../templates/edits";
import { extras } from "../templates/questions";
import { keywordScore } from "../templates/recommend";
import type { BrandKeywords } from "../templates/recommend";
import { defaultAnswers, QUESTION } from "../templates/template";
import type { EventTemplate, TemplateAnswers } from "../templates/template";
import { fitListedRows } from "./listed-rows";
import { answerQuestions, topicWords } from "./questions";
import type { OptionLabels, SeededFigure } from "./questions";
import { applyRowEdits } from "./row-edits";
import { namedRows } from "./rows";
import { asTyped, cutPhrase, isNegated, mentions, mentionsAny, normalise, wordsOf } from "./text";
import { CONFIRM_PHRASES, FILLERS, hasVerb, RESET_PHRASES, SWITCH_PHRASES } from "./words";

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
    return startTemplate(picked, "selected", text, message, context);
  }

  const template = findEventTemplate(state.templateId, communityTemplates);
  const asksForReset = mentionsAny(text, RESET_PHRASES) && !RESET_PHRASES.some((phrase) => isNegated(text, phrase));
  if (!template || asksForReset) {
    return { state: { templateId: null, answers: {} }, outcome: { kind: "reset" }, notUnderstood: [] };
  }
  // Words about rows ("rename General to Festival pass instead") don't ask for another event.
  const asksToSwitch = mentionsAny(text, SWITCH_PHRASES) && !hasVerb(text);
  if (asksToSwitch && picked && picked.id !== template.id) {
    return startTemplate(picked, "switched", text, message, context);
  }
  return followUp(template, state, text, message, context);
}

/** The template whose keywords say most about the message; a community template is picked by its title. */
function pickTemplate(text: string, brandKeywords: BrandKeywords, community: readonly EventTemplate[]) {
  const titled = community.find(({ title = "" }) => mentions(text, normalise(title)));
  if (titled) return titled;
  let best: EventTemplate | undefined;
  let bestScore = 0;
  for (const template of EVENT_TEMPLATES) {
    const score = [...template.recommendKeywords, ...(brandKeywords[template.id] ?? [])]
      .filter((keyword) => mentions(text, keyword.toLowerCase()))
      .reduce((sum, keyword) => sum + keywordScore(keyword), 0);
    if (score > bestScore) [best, bestScore] = [template, score];
  }
  return best;
}

function startTemplate(
  template: EventTemplate,
  kind: "selected" | "switched",
  text: string,
  message: string,
  context: InterpreterContext,
): Interpretation {
  // What named the template says nothing more: a "food and drink festival" has no drinks for sale yet.
  const phrases = template.recommendKeywords.filter((keyword) => keyword.includes(" "));
  const rest = phrases.reduce(cutPhrase, text);
  const start = { templateId: template.id, answers: defaultAnswers(template, context.currency?.code), edits: NO_EDITS };
  const read = readMessage(template, start, rest, message, context);
  const { answers, edits } = fitListedRows(template, read, text, context.t);
  const changedQuestionIds = Object.keys({ ...start.answers, ...answers }).filter(
    (id) => start.answers[id] !== answers[id],
  );
  return {
    state: { templateId: template.id, answers, edits },
    outcome: { kind, templateId: template.id, changedQuestionIds },
    ...suggestStrategy(template, answers),
    notUnderstood: read.unread.filter(isWorthSaying).map((clause) => asTyped(clause, message)),
  };
}

const EXTRA_WORDS = Object.values(extras).flatMap(({ options }) => options.flatMap(({ keywords = [] }) => keywords));

/** A first description is mostly prose; only its figures, wishes and extras are missed when they change nothing. */
const isWorthSaying = (clause: string) => /\d/.test(clause) || hasVerb(clause) || mentionsAny(clause, EXTRA_WORDS);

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
  return {
    state: { templateId: template.id, answers, edits },
    outcome:
      changedQuestionIds.length > 0
        ? { kind: "adjusted", changedQuestionIds }
        : { kind: "edited", changedRowKeys: [...new Set(changedRowKeys)] },
    ...(answers[QUESTION.capacity] !== state.answers[QUESTION.capacity] && suggestStrategy(template, answers)),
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
  const { answers, untouched, seeded, adjustments } = read;
  const cleared = clearRemovalsOnStrategyChange(template, before, answers, startEdits);
  const rowEdits = applyRowEdits(cleared, untouched, rowsFor(answers), message, topicWords(template));
  return {
    answers,
    edits: seeded.reduce(applySeededFigure, rowEdits.edits),
    changedQuestionIds: adjustments.map((adjustment) => adjustment.questionId),
    hasPrice: read.hasPrice,
    changedRowKeys: [
      ...rowEdits.changedKeys,
      ...seeded.filter((figure) => figure.restores).map((figure) => figure.key),
    ],
    unread: [...new Set([...read.halfRead, ...rowEdits.unread])],
  };
}

const applySeededFigure = (edits: TemplateEdits, { key, restores, ...figures }: SeededFigure) =>
  editTemplateRow(edits, key, { ...figures, ...(restores && { removed: false }) });
