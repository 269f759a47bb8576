/*
 * Turns an opening message into a template's answers and row edits, starting from the template's
 * defaults. Priced items are split off first, and the remaining prose answers the questions.
 * Wishes with a verb then edit the rows that those answers give, and only after that are the
 * offers sold on top of both. Figures, wishes and extras that no step could use are handed back in
 * the organiser's own spelling.
 */
import { applyEventTemplate, pickBestForCapacityOption } from "../templates/apply-template";
import { NO_EDITS } from "../templates/edits";
import { extras } from "../templates/questions";
import { defaultAnswers, QUESTION } from "../templates/template";
import type { EventTemplate } from "../templates/template";
import { joinDates } from "./dates";
import type { Interpretation, InterpreterContext } from "./interpretation";
import { normalise } from "./normalise";
import { sellOffers } from "./offered-rows";
import { readPriceList } from "./offers";
import { answerQuestions, applySeededFigures, topicWords } from "./questions";
import { applyRowEdits } from "./row-edits";
import { namedRows } from "./rows";
import { asTyped, cutPhrase, mentionsAny } from "./text";
import { hasVerb, isEvent, isNotASetting } from "./words";

/** Reads a first description for a template, which it may name or which the organiser has chosen. */
export function readFirstDescription(
  template: EventTemplate,
  message: string,
  context: InterpreterContext,
  kind: "selected" | "switched" = "selected",
): Interpretation {
  const { t, optionLabels = {}, currency } = context;
  // Dates are joined before the price list is read, so that "16, 17 and 18 april" becomes "16 & 17
  // & 18 april" and no comma can cut it apart.
  const text = joinDates(normalise(message));
  const list = readPriceList(text);
  const defaults = defaultAnswers(template, currency?.code);
  // Prices are the price list's to read.
  const questions = template.questions.filter(({ id }) => id !== QUESTION.price);
  const read = answerQuestions(
    { ...template, questions },
    defaults,
    list.prose.join("\n"),
    [],
    optionLabels[template.id] ?? {},
  );
  const rows = namedRows(applyEventTemplate(template, read.answers, t));
  // "Tickets are £20 and include a drink"
  const wishes = read.untouched.filter((clause) => hasVerb(clause) && !/^includes?\b/.test(clause));
  const rowEdits = applyRowEdits(NO_EDITS, wishes, rows, message, topicWords(template));
  const edits = applySeededFigures(rowEdits.edits, read.seeded);

  const { answers, ...sold } = sellOffers(template, { ...read, edits }, list, message, t);
  // Goes through the keys of both sides, so that an answer the defaults lack, or one that selling
  // the offers took away, also counts as changed.
  const changedQuestionIds = Object.keys({ ...defaults, ...answers }).filter((id) => defaults[id] !== answers[id]);
  // The template's keywords are cut out first, so a clause that merely names the event stays
  // quiet, whereas "doors at 7pm" is reported for its digit.
  const isMissed = (clause: string) =>
    !hasVerb(clause) &&
    (isWorthSaying(template.recommendKeywords.reduce(cutPhrase, clause)) ||
      (mentionsAny(clause, EXTRA_WORDS) && !isEvent(clause)));
  const unread = [...read.untouched.filter(isMissed), ...read.halfRead, ...rowEdits.unread];
  // A structure is suggested only for fewer than two offers. Leftovers from the different steps
  // are freed of duplicates and put back in the order of the normalised text.
  return {
    state: { templateId: template.id, answers, edits: sold.edits },
    outcome: { kind, templateId: template.id, changedQuestionIds },
    suggestedStrategyId:
      list.offers.length < 2
        ? pickBestForCapacityOption(template, Number(answers[QUESTION.capacity]), answers)?.id
        : undefined,
    unsaid: sold.unsaid,
    notUnderstood: [...new Set([...sold.unread, ...unread])]
      .toSorted((one, other) => text.indexOf(one) - text.indexOf(other))
      .map((piece) => asTyped(piece, message)),
  };
}

const EXTRA_WORDS = Object.values(extras).flatMap(({ options }) => options.flatMap(({ keywords = [] }) => keywords));

/** A first description is mostly prose; only its figures, wishes and extras are missed when they change nothing. */
const isWorthSaying = (clause: string) =>
  /\d/.test(clause) ||
  isNotASetting(clause) ||
  /^(?:until\b|till\b|\+)/.test(clause) ||
  /\b(?:(?:invit(?:e|ation)|guest|member)s?[- ]only|by invit(?:e|ation)|(?:i|we) invite|guest ?list|donations?)\b/.test(
    clause,
  );
