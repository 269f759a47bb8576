import { applyEventTemplate, type AppliedRow } from "../templates/apply-template";
import { editTemplateRow, NO_EDITS, type TemplateEdits } from "../templates/edits";
import { isAtHome, usualSeats } from "../templates/places";
import { QUESTION, rowKey, structureTickets } from "../templates/template";
import type { EventTemplate, TemplateAnswers, TemplateRow } from "../templates/template";

export interface Choice {
  answers: TemplateAnswers;
  edits: TemplateEdits;
}

export const isAnchor = ({ price }: TemplateRow) => typeof price === "object" && price.timesAnchor === 1;

/** The ticket that most people buy: the one whose price the others follow. */
export function mainTicket(template: EventTemplate, answers: TemplateAnswers): TemplateRow | undefined {
  const tickets = structureTickets(template, answers);
  return tickets.find(isAnchor) ?? tickets[0];
}

function mainKey(template: EventTemplate, answers: TemplateAnswers): string | undefined {
  const main = mainTicket(template, answers);
  return main && rowKey("tickets", main);
}

const rowsFor = (template: EventTemplate, { answers, edits }: Choice) =>
  applyEventTemplate(template, answers, (key) => key, edits);

const placesOf = (rows: AppliedRow[]) =>
  rows
    .filter(({ name }) => !isAtHome(name))
    .reduce((sum, { kind, name, quantity, seats = usualSeats(kind, name) }) => sum + Number(quantity) * seats, 0);

/** Gives the main ticket the places that the others and the tables leave. */
export function fillRoom(template: EventTemplate, choice: Choice): TemplateEdits {
  const key = mainKey(template, choice.answers);
  const capacity = Number(choice.answers[QUESTION.capacity]);
  const { tickets, tables } = rowsFor(template, choice);
  const row = tickets.find((ticket) => ticket.key === key);
  if (!key || !row || !capacity) return choice.edits;

  const left = capacity - placesOf([...tickets.filter((ticket) => ticket !== row), ...tables]);
  if (left === Number(row.quantity)) return choice.edits;
  // Where none are left, the organiser says how many there are.
  return editTemplateRow(choice.edits, key, { quantity: left > 0 ? String(left) : "" }, { keepBlank: true });
}

/** Tickets and tables that filled the room before it changed go on filling it. */
export function keepRoomFull(template: EventTemplate, before: Partial<Choice>, after: Choice): TemplateEdits {
  const { answers = {}, edits = NO_EDITS } = before;
  const { tickets, tables } = rowsFor(template, { answers, edits });
  const isFull = placesOf([...tickets, ...tables]) === Number(answers[QUESTION.capacity]);
  const isOpen = tickets.some(({ key, quantity }) => quantity === "" && key === mainKey(template, answers));
  return isFull || isOpen ? fillRoom(template, after) : after.edits;
}
