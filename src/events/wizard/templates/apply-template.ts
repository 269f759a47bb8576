/*
 * Turns a template, the organiser's answers and their edits into the rows and values of an event.
 * The answers first choose a patch and the template's own rows; edits are then laid over those
 * rows by key. Counts come next: tables are sized from the capacity, and tickets without a
 * quantity share the places that are left. Only then can rows be resolved to texts, since a blank
 * quantity is filled from that division. Nothing is written back to the template, so the same
 * inputs can be applied again after every new answer. A separate function at the end compares a
 * capacity with the ticket structures.
 */
import { additionKey, NO_EDITS } from "./edits";
import type { RowAddition, RowOverride, TemplateEdits } from "./edits";
import {
  addedRows,
  chosenOption,
  effectiveAnswer,
  QUESTION,
  ROW_KINDS,
  rowKey,
  strategyQuestion,
  structureTickets,
} from "./template";
import { isAtHome, shareRoom, tableCount, USUAL_TABLE, usualSeats } from "./places";
import type { EventPatch, EventTemplate, RowKind, TemplateAnswers, TemplateOption, TemplateRow } from "./template";

export type Translate = (key: string, values?: Record<string, unknown>) => string;

/** A row as the event gets it. Figures are texts, as they are edited; a blank one is still to be filled in. */
export interface AppliedRow {
  /**
   * Also the key under which `TemplateEdits` stores changes to this row, so it has to stay the
   * same from one application to the next.
   */
  key: string;
  kind: RowKind;
  name: string;
  price: string;
  quantity: string;
  description?: string;
  seats?: number;
  minGuests?: number;
  maxGuests?: number;
  refundedUponCheckIn?: boolean;
  isAfterPrevious?: boolean;
  isForOneDay?: boolean;
}

interface RemovedRow {
  key: string;
  kind: RowKind;
  name: string;
}

/** Where an event came from; it keeps this record. */
export interface TemplateSource {
  templateId: string;
  answers: TemplateAnswers;
}

export interface AppliedTemplate extends Record<RowKind, AppliedRow[]> {
  patch: EventPatch;
  eventType: string;
  removedRows: RemovedRow[];
  source: TemplateSource;
}

export function applyEventTemplate(
  template: EventTemplate,
  answers: TemplateAnswers,
  t: Translate,
  edits: TemplateEdits = NO_EDITS,
): AppliedTemplate {
  const figures = { price: readFigure(answers[QUESTION.price]), capacity: readFigure(answers[QUESTION.capacity]) };
  const { patch, rows } = chooseRows(template, answers);
  const nameOf = (row: TemplateRow, override?: RowOverride) => override?.name ?? row.name ?? t(row.nameKey);
  const overrideOf = (kind: RowKind, row: TemplateRow) => edits.overrides[rowKey(kind, row)];

  const kept = (kind: RowKind) => rows[kind].filter((row) => !overrideOf(kind, row)?.removed);
  // A blank or zero figure falls back: the typed seats first, then the template's, then
  // USUAL_TABLE. The result is therefore never zero, which matters because table counts divide by
  // it.
  const seatsOf = (table: TemplateRow) => Number(overrideOf("tables", table)?.seats || table.seats) || USUAL_TABLE;
  const added = edits.additions.filter(({ kind, removed }) => kind !== "addons" && !removed);
  const besideTables = [...kept("tickets").map(({ nameKey }) => nameKey), ...added.map(({ name }) => name)];
  // With one kind of table and nothing beside it but tickets for watching at home, tables may fill
  // the whole room. For tables of ten at a capacity of 100 that gives 10; with other tickets on
  // sale and no capacityShare it gives 5 at most. An added table counts as something beside it.
  const isAlone = kept("tables").length === 1 && besideTables.every(isAtHome);
  const suggested = (kind: RowKind, row: TemplateRow): number | undefined => {
    if (kind === "tables") return tableCount(row, { seats: seatsOf(row), capacity: figures.capacity, isAlone });
    // A class of twelve eats no hundred lunches.
    const most = (kind === "addons" && figures.capacity) || Infinity;
    return row.quantity && Math.min(row.quantity, most);
  };
  // Tables bring a number here, zero if need be, so they use up places but get no share. Tickets
  // whose quantity is undefined divide the rest: five tables of ten in a room for 100 leave 50
  // places. The map holds counts for those sharing rows only.
  const shared = shareRoom(figures.capacity, [
    ...kept("tickets").map((row) => ({
      key: rowKey("tickets", row),
      quantity: Number(overrideOf("tickets", row)?.quantity) || row.quantity,
      seats: row.seats ?? usualSeats("tickets", nameOf(row, overrideOf("tickets", row))),
      capacityShare: row.capacityShare,
      isAtHome: isAtHome(row.nameKey),
    })),
    ...kept("tables").map((row) => ({
      key: rowKey("tables", row),
      quantity: Number(overrideOf("tables", row)?.quantity ?? suggested("tables", row)) || 0,
      seats: seatsOf(row),
    })),
    ...edits.additions.flatMap(({ kind, name, quantity, seats, capacityShare, removed }, position) => {
      // Skipping inside flatMap, not filtering beforehand, keeps `position` equal to the index in
      // `edits.additions`, on which additionKey depends.
      if (kind === "addons" || removed) return [];
      return {
        key: additionKey(position),
        quantity: Number(quantity) || (capacityShare ? undefined : 0),
        seats: Number(seats) || usualSeats(kind, name),
        capacityShare,
        isAtHome: isAtHome(name),
      };
    }),
  ]);

  const removedRows: RemovedRow[] = [];
  // Fills `removedRows` on the side, so call it once per kind; a second call would list the same
  // removed rows again.
  const resolve = (kind: RowKind): AppliedRow[] => {
    for (const row of rows[kind]) {
      const override = overrideOf(kind, row);
      if (override?.removed) removedRows.push({ key: rowKey(kind, row), kind, name: nameOf(row, override) });
    }
    return kept(kind).map((row) => {
      const key = rowKey(kind, row);
      const override = edits.overrides[key];
      const { description, seats, minGuests, maxGuests, refundedUponCheckIn, isAfterPrevious, isForOneDay } = row;
      return {
        key,
        kind,
        name: nameOf(row, override),
        price: override?.price ?? priceText(kind, row, figures.price),
        quantity: override?.quantity ?? String(suggested(kind, row) ?? shared.get(key) ?? ""),
        description,
        seats,
        minGuests,
        maxGuests,
        refundedUponCheckIn,
        isAfterPrevious,
        isForOneDay,
        ...tableSize(override?.seats),
      };
    });
  };
  const applied = { tickets: resolve("tickets"), tables: resolve("tables"), addons: resolve("addons") };

  edits.additions.forEach((addition, position) => {
    const row = addedRow(addition, position, shared.get(additionKey(position)));
    if (addition.removed) removedRows.push({ key: row.key, kind: row.kind, name: row.name });
    else applied[row.kind].push(row);
  });

  const source = { templateId: template.id, answers: { ...answers } };
  return { patch, eventType: template.eventType, ...applied, removedRows, source };
}

/** The rows and values that the answers ask for, before the organiser's own edits. */
function chooseRows(template: EventTemplate, answers: TemplateAnswers) {
  const strategy = strategyQuestion(template);
  // The lists are copied because added rows are pushed into them below, and the template is used
  // again for the next answers.
  const rows: Record<RowKind, TemplateRow[]> = {
    tickets: [...structureTickets(template, answers)],
    tables: [...template.tables],
    addons: [...template.addons],
  };
  let patch = template.base;
  for (const question of template.questions) {
    const option = chosenOption(question, answers);
    if (!option) continue;
    patch = { ...patch, ...option.patch };
    // The strategy's patch has been merged by now, but its ticket rows are left to
    // structureTickets above.
    if (question === strategy) continue;
    // Where each ticket is for one session, none for a whole day goes for less.
    const isBySession = rows.tickets.every(({ isForOneDay }) => isForOneDay);
    for (const [kind, row] of addedRows(option)) if (!(isBySession && row.isForOneDay)) rows[kind].push(row);
  }
  // When no option was chosen, `patch` is still the template's own `base`, hence the copy.
  return { patch: { ...patch }, rows };
}

function tableSize(typed: string | undefined) {
  // Undefined means untouched, and the row keeps its own sizes. A blank text gives three undefined
  // values instead, which clear those sizes because this result is spread last. "8" gives 8 seats
  // for 1 to 8 guests.
  if (typed === undefined) return {};
  const seats = Number(typed) || undefined;
  return { seats, minGuests: seats && 1, maxGuests: seats };
}

function addedRow(addition: RowAddition, position: number, part: number | undefined): AppliedRow {
  const { kind, name, price = "", quantity = String(part ?? "") } = addition;
  return {
    key: additionKey(position),
    kind: ROW_KINDS.includes(kind) ? kind : "addons",
    name,
    price,
    quantity,
    ...tableSize(addition.seats),
  };
}

function readFigure(answer: string | undefined): number | undefined {
  // Zero survives as a figure of its own, distinct from undefined: a main price of 0 means free
  // entry, whereas no answer leaves dependent prices blank.
  const figure = Number.parseFloat(answer ?? "");
  return Number.isFinite(figure) ? figure : undefined;
}

function priceText(kind: RowKind, { price, seats = 1 }: TemplateRow, anchor: number | undefined): string {
  if (price === undefined) return "";
  if (typeof price === "number") return String(price);
  if (anchor === undefined) return "";
  // Free entry makes neither VIP tickets nor T-shirts free, only what costs hardly more than the main ticket.
  if (anchor === 0 && (kind === "addons" || price.timesAnchor > 1.2 * seats)) return "";
  // The main price is kept exactly as given, say 12.34, while multiples are rounded: 18 times 1.5
  // gives 27, and 4.2 times 1.5, or 6.3, becomes 6.5.
  return String(price.timesAnchor === 1 ? anchor : roundPrice(anchor * price.timesAnchor));
}

/** Prices that people would set by hand: whole units, and halves below ten. */
function roundPrice(amount: number): number {
  return amount < 10 ? Math.round(amount * 2) / 2 : Math.round(amount);
}

/** The ticket structure that suits a capacity better than the one in effect, when there is one. */
export function pickBestForCapacityOption(
  template: EventTemplate,
  capacity: number | undefined,
  answers: TemplateAnswers = {},
): TemplateOption | undefined {
  const strategy = strategyQuestion(template);
  if (!strategy || !capacity || capacity < 0) return undefined;
  // Both bounds are inclusive and a missing one is open. An option without a range is never
  // suggested.
  const candidates = strategy.options.filter(({ bestForCapacity: range }) => {
    return range && capacity >= (range.min ?? 0) && capacity <= (range.max ?? Infinity);
  });
  const current = effectiveAnswer(strategy, answers);
  // A structure in effect that already suits the capacity is left alone, even if the default would
  // suit it too.
  if (candidates.some((option) => option.id === current)) return undefined;
  return candidates.find((option) => option.id === strategy.defaultOptionId) ?? candidates[0];
}
