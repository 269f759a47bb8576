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
import type { EventPatch, EventTemplate, RowKind, TemplateAnswers, TemplateOption, TemplateRow } from "./template";

export type Translate = (key: string, values?: Record<string, unknown>) => string;

/** A row as the event gets it. Figures are texts, as they are edited; a blank one is still to be filled in. */
export interface AppliedRow {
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
  /** The organiser added it; the template has no such row. */
  added?: true;
}

export interface RemovedRow {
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
  const seatsOf = (table: TemplateRow) => Number(overrideOf("tables", table)?.seats || table.seats) || USUAL_TABLE;
  const suggested = (kind: RowKind, row: TemplateRow): number | undefined => {
    if (kind === "tables") return tableCount(row, seatsOf(row), figures.capacity);
    // A class of twelve eats no hundred lunches.
    const most = (kind === "addons" && figures.capacity) || Infinity;
    return row.quantity && Math.min(row.quantity, most);
  };
  const atTables = kept("tables").reduce((sum, table) => {
    const count = Number(overrideOf("tables", table)?.quantity ?? suggested("tables", table)) || 0;
    return sum + count * seatsOf(table);
  }, 0);
  const added = edits.additions.filter(({ kind, removed }) => kind !== "addons" && !removed);
  const guests = [
    ...kept("tickets").map(({ nameKey, quantity, seats = 1, capacityShare, ...row }) => ({
      quantity: Number(overrideOf("tickets", { nameKey, ...row })?.quantity) || quantity,
      seats,
      capacityShare,
      isInRoom: !isAtHome(nameKey),
    })),
    ...added.map(({ kind, name, quantity, seats, capacityShare }) => ({
      quantity: Number(quantity) || (capacityShare ? undefined : 0),
      seats: Number(seats) || (kind === "tables" ? USUAL_TABLE : 1),
      capacityShare,
      isInRoom: !isAtHome(name),
    })),
  ];
  const counted = guests.reduce((sum, { isInRoom, quantity = 0, seats }) => sum + (isInRoom ? quantity * seats : 0), 0);
  const places = allocateCapacity(figures.capacity && figures.capacity - atTables - counted, guests);
  // A ticket for four takes four places; the largest other type has what that leaves.
  const over = guests.reduce((sum, { seats }, i) => sum + ((places[i] ?? 0) % seats), 0);
  const largest = Math.max(...places.map((part = 0, i) => (guests[i]?.seats === 1 ? part : 0)));
  const parts = places.map((part, i) => {
    const seats = guests[i]?.seats ?? 1;
    return part && Math.floor(part / seats) + (i === places.indexOf(largest) ? over : 0);
  });

  const removedRows: RemovedRow[] = [];
  const resolve = (kind: RowKind): AppliedRow[] => {
    for (const row of rows[kind]) {
      const override = overrideOf(kind, row);
      if (override?.removed) removedRows.push({ key: rowKey(kind, row), kind, name: nameOf(row, override) });
    }
    return kept(kind).map((row, i) => {
      const override = overrideOf(kind, row);
      const { description, seats, minGuests, maxGuests, refundedUponCheckIn, isAfterPrevious, isForOneDay } = row;
      return {
        key: rowKey(kind, row),
        kind,
        name: nameOf(row, override),
        price: override?.price ?? priceText(row, figures.price),
        quantity:
          override?.quantity ?? String(suggested(kind, row) ?? (kind === "tickets" ? parts[i] : undefined) ?? ""),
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
    const row = addedRow(
      addition,
      position,
      added.includes(addition) ? parts[kept("tickets").length + added.indexOf(addition)] : undefined,
    );
    if (addition.removed) removedRows.push({ key: row.key, kind: row.kind, name: row.name });
    else applied[row.kind].push(row);
  });

  const source = { templateId: template.id, answers: { ...answers } };
  return { patch, eventType: template.eventType, ...applied, removedRows, source };
}

/** How many places a table takes until the organiser has said how many it is for. */
const USUAL_TABLE = 6;

/** Whoever watches from home takes no place in the room. */
export const isAtHome = (name: string) => /online|stream|virtual/i.test(name);

/** Tables have their share of the room, or else take half of it at most. */
function tableCount({ quantity, capacityShare }: TemplateRow, seats: number, capacity?: number): number | undefined {
  if (!capacity || !seats) return quantity;
  if (capacityShare) return Math.round((capacity * capacityShare) / seats);
  return quantity && Math.min(quantity, Math.max(1, Math.floor(capacity / 2 / seats)));
}

/** The rows and values that the answers ask for, before the organiser's own edits. */
function chooseRows(template: EventTemplate, answers: TemplateAnswers) {
  const strategy = strategyQuestion(template);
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
    if (question !== strategy) for (const [kind, row] of addedRows(option)) rows[kind].push(row);
  }
  return { patch: { ...patch }, rows };
}

function tableSize(typed: string | undefined) {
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
    added: true,
  };
}

function readFigure(answer: string | undefined): number | undefined {
  const figure = Number.parseFloat(answer ?? "");
  return Number.isFinite(figure) ? figure : undefined;
}

function priceText({ price }: TemplateRow, anchor: number | undefined): string {
  if (price === undefined) return "";
  if (typeof price === "number") return String(price);
  if (anchor === undefined) return "";
  return String(price.timesAnchor === 1 ? anchor : roundPrice(anchor * price.timesAnchor));
}

/** Prices that people would set by hand: whole units, and halves below ten. */
function roundPrice(amount: number): number {
  return amount < 10 ? Math.round(amount * 2) / 2 : Math.round(amount);
}

/**
 * Divides the capacity among the ticket rows: each gets its share, rows without one divide the rest evenly, and what
 * rounding leaves goes to the rows that lost most by it. Rows with a quantity of their own take no part.
 */
export function allocateCapacity(
  capacity: number | undefined,
  rows: readonly Partial<TemplateRow>[],
): (number | undefined)[] {
  const taking = rows.flatMap((row, i) => (row.quantity === undefined ? [i] : []));
  const seats = Math.floor(capacity ?? 0);
  const result: (number | undefined)[] = rows.map(() => undefined);
  if (seats <= 0 || taking.length === 0) return result;

  const shares = taking.map((i) => rows[i]?.capacityShare);
  const given = shares.reduce<number>((sum, share) => sum + (share ?? 0), 0);
  const open = shares.filter((share) => share === undefined).length;
  const evenShare = given < 1 ? (1 - given) / (open || 1) : given / shares.length;
  const weights = shares.map((share) => share ?? evenShare);
  const total = weights.reduce((sum, weight) => sum + weight, 0);

  const exact = weights.map((weight) => (seats * weight) / total);
  const left = seats - exact.reduce((sum, part) => sum + Math.floor(part), 0);
  const loss = (i: number) => (exact[i] ?? 0) % 1;
  const roundedUp = new Set([...exact.keys()].toSorted((a, b) => loss(b) - loss(a)).slice(0, left));

  taking.forEach((row, i) => (result[row] = Math.floor(exact[i] ?? 0) + (roundedUp.has(i) ? 1 : 0)));
  return result;
}

/** The ticket structure that suits a capacity better than the one in effect, when there is one. */
export function pickBestForCapacityOption(
  template: EventTemplate,
  capacity: number | undefined,
  answers: TemplateAnswers = {},
): TemplateOption | undefined {
  const strategy = strategyQuestion(template);
  if (!strategy || !capacity || capacity < 0) return undefined;
  const candidates = strategy.options.filter(({ bestForCapacity: range }) => {
    return range && capacity >= (range.min ?? 0) && capacity <= (range.max ?? Infinity);
  });
  const current = effectiveAnswer(strategy, answers);
  if (candidates.some((option) => option.id === current)) return undefined;
  return candidates.find((option) => option.id === strategy.defaultOptionId) ?? candidates[0];
}
