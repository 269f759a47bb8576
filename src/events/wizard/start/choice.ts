/*
 * Works out the next choice when a question is answered or an extra is switched, without changing
 * the one passed in. Answers and row edits are updated together, because a new strategy can undo
 * removals and a new capacity makes the room be filled again.
 */
import type { InterpreterState } from "../interpreter/interpretation";
import { keepRoomFull } from "../interpreter/room";
import { clearRemovalsOnStrategyChange, editTemplateRow, NO_EDITS } from "../templates/edits";
import { addedRows, ON, QUESTION, rowKey, type EventTemplate, type TemplateQuestion } from "../templates/template";

export function withAnswer(
  template: EventTemplate,
  choice: InterpreterState,
  questionId: string,
  answer: string | undefined,
): InterpreterState {
  // Clearing an answer drops its key altogether instead of storing undefined.
  const { [questionId]: _, ...others } = choice.answers;
  const answers = answer === undefined ? others : { ...choice.answers, [questionId]: answer };
  const edits = clearRemovalsOnStrategyChange(template, choice.answers, answers, choice.edits ?? NO_EDITS);
  const isRoomNew = questionId === QUESTION.capacity;
  return { ...choice, answers, edits: isRoomNew ? keepRoomFull(template, choice, { answers, edits }) : edits };
}

const extraRowKeys = ({ options }: TemplateQuestion) => options.flatMap(addedRows).map((row) => rowKey(...row));

/** An extra whose row was removed shows as off, whatever its answer. */
export const isExtraOn = (extra: TemplateQuestion, { answers, edits }: InterpreterState): boolean =>
  answers[extra.id] === ON && !extraRowKeys(extra).some((key) => edits?.overrides[key]?.removed);

export function toggleExtra(template: EventTemplate, choice: InterpreterState, extra: TemplateQuestion) {
  const edits = extraRowKeys(extra).reduce(
    (restored, key) => editTemplateRow(restored, key, { removed: false }),
    choice.edits ?? NO_EDITS,
  );
  // Whether the extra was on is read from the choice before its rows were restored. Otherwise an
  // extra that shows as off because its row was removed would be switched off instead of on.
  return withAnswer(template, { ...choice, edits }, extra.id, isExtraOn(extra, choice) ? undefined : ON);
}
