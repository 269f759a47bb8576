/*
 * Applies a later message to an event that already has answers and edits. The questions get the
 * text first, and what they leave untouched goes to the rows, so a changed answer is in force
 * before any row is edited. A message that changes neither is checked for agreement and otherwise
 * returns the state as it came. A new capacity additionally refills the room and may bring a
 * suggestion for another structure.
 */
import { applyEventTemplate, pickBestForCapacityOption } from "../templates/apply-template";
import type { Translate } from "../templates/apply-template";
import { clearRemovalsOnStrategyChange, editTemplateRow, NO_EDITS } from "../templates/edits";
import { QUESTION, rowKey } from "../templates/template";
import type { EventTemplate, TemplateAnswers } from "../templates/template";
import type { Interpretation, InterpreterContext, InterpreterState } from "./interpretation";
import { normalise } from "./normalise";
import { answerQuestions, applySeededFigures, topicWords } from "./questions";
import { isAnchor, keepRoomFull, mainTicket, type Choice } from "./room";
import { applyRowEdits } from "./row-edits";
import { namedRows } from "./rows";
import { asTyped, isNegated, mentions, mentionsAny, wordsOf } from "./text";
import { CONFIRM_PHRASES, FILLERS } from "./words";

/** Reads a message about the event that is being set up. */
export function readFollowUp(
  template: EventTemplate,
  state: InterpreterState,
  message: string,
  context: InterpreterContext,
): Interpretation {
  const text = normalise(message);
  const read = readMessage(template, state, text, message, context);
  const { answers, edits, changedRowKeys, unread } = read;
  // Two passes over the same text can adjust one question twice, hence the Set.
  const changedQuestionIds = [...new Set(read.changedQuestionIds)];
  const notUnderstood = unread.filter((clause) => !isPolite(clause)).map((clause) => asTyped(clause, message));

  if (changedQuestionIds.length === 0 && changedRowKeys.length === 0) {
    // Agreement counts only here, after nothing has changed: "perfect, make it 500" is an
    // adjustment and no confirmation.
    const agrees = CONFIRM_PHRASES.some((phrase) => mentions(text, phrase));
    const disagrees = CONFIRM_PHRASES.some((phrase) => isNegated(text, phrase));
    const isConfirmed = agrees && !disagrees;
    return {
      state,
      outcome: { kind: isConfirmed ? "confirm" : "no_change" },
      notUnderstood: isConfirmed ? [] : notUnderstood,
    };
  }
  // Compared with the state before the message, so repeating the current capacity neither reshares
  // the places nor suggests anything.
  const hasNewCapacity = answers[QUESTION.capacity] !== state.answers[QUESTION.capacity];
  return {
    state: { ...state, answers, edits: hasNewCapacity ? keepRoomFull(template, state, { answers, edits }) : edits },
    outcome:
      changedQuestionIds.length > 0
        ? { kind: "adjusted", changedQuestionIds }
        : { kind: "edited", changedRowKeys: [...new Set(changedRowKeys)] },
    suggestedStrategyId: hasNewCapacity
      ? pickBestForCapacityOption(template, Number(answers[QUESTION.capacity]), answers)?.id
      : undefined,
    notUnderstood,
  };
}

const isPolite = (clause: string) =>
  mentionsAny(clause, CONFIRM_PHRASES) || wordsOf(clause).every((word) => FILLERS.has(word) || word === "thanks");

/** Answers the questions, then applies what is left of the message to the rows that the answers give. */
function readMessage(
  template: EventTemplate,
  { answers: before, edits: startEdits = NO_EDITS }: InterpreterState,
  text: string,
  message: string,
  { t, optionLabels = {} }: InterpreterContext,
) {
  // Rows are built with the edits from before this message, so that added and renamed rows can be
  // recognised by name.
  const rowsFor = (answers: TemplateAnswers) => namedRows(applyEventTemplate(template, answers, t, startEdits));
  const labels = optionLabels[template.id] ?? {};
  const startRows = rowsFor(before);
  let read = answerQuestions(template, before, text, startRows, labels);
  const rows = rowsFor(read.answers);
  const keys = (list: typeof rows) => list.map((row) => row.key).join();
  // New answers can bring rows that the first pass couldn't know. The text is then read again
  // against them, starting from the first pass's answers. Adjustments and seeded figures of both
  // passes are kept, but the untouched and half-read clauses are those of the second.
  if (keys(rows) !== keys(startRows)) {
    const again = answerQuestions(template, read.answers, text, rows, labels);
    read = {
      ...again,
      adjustments: [...read.adjustments, ...again.adjustments],
      seeded: [...read.seeded, ...again.seeded],
    };
  }
  const { answers, untouched, seeded, adjustments, answered } = read;
  // Has to precede the row edits, which build on the cleared set; a removal asked for in this
  // message is therefore added after the clearing.
  const cleared = clearRemovalsOnStrategyChange(template, before, answers, startEdits);
  const rowEdits = applyRowEdits(cleared, untouched, rowsFor(answers), message, topicWords(template));
  // Runs on the edits that the message has just made, so a rename in the same message is already
  // visible to it.
  const priced = answered.has(QUESTION.price) ? priceMainTicket(template, { answers, edits: rowEdits.edits }, t) : {};
  return {
    answers,
    edits: applySeededFigures(priced.edits ?? rowEdits.edits, seeded),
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
  // Amounts are strings, so a price of "0" passes the check below and can make a ticket free,
  // while a missing or empty one changes nothing. The new name is given only to a place that the
  // template gives away and that has no name of its own yet.
  const price = answers[QUESTION.price];
  if (!key || !row || !price || row.price === price) return {};
  const isFreePlace = main.price === 0 && !edits.overrides[key]?.name;
  const name = isFreePlace ? t("wizard.templates.rows.generalAdmission") : undefined;
  return { key, edits: editTemplateRow(edits, key, { price: isAnchor(main) ? "" : price, name }) };
}
