// The wizard's ticket, table and add-on rows: form values, and how far each is on its way to the server.
import { daysMoved, shiftClock } from "@/kernel/format/wall-clock";
import type { AddOnFormValues } from "@/tickets/add-ons/add-on-values";
import { readCount } from "@/tickets/form/figures";
import { AVAILABILITY_OPTIONS, type TicketTypeFormValues } from "@/tickets/form/ticket-values";
import type { RowOverride } from "../templates/edits";
import type { RowKind } from "../templates/template";

interface RowState<Values> {
  /** Tells rows apart, and goes with every try to create this one. */
  requestKey: string;
  /** The template's row that it came from. */
  templateKey?: string;
  /** Lets in on each day of an event that lasts several. */
  isPass?: boolean;
  /** The server may hold other values for it: a try got no answer, or its template changed after it was saved. */
  isUnsettled?: boolean;
  /** A saved row before the wizard changed it: only what differs goes out, so that a colleague's other changes stay. */
  saved?: Values;
}

export type TicketRow = TicketTypeFormValues & RowState<TicketTypeFormValues>;
export type AddOnRow = AddOnFormValues & RowState<AddOnFormValues>;
export type WizardRow = TicketRow | AddOnRow;

export interface WizardRows {
  tickets: TicketRow[];
  tableTypes: TicketRow[];
  addons: AddOnRow[];
}

export const ROWS_FIELD = { tickets: "tickets", tables: "tableTypes", addons: "addons" } as const;

export const rowsOf = (rows: WizardRows, kind: RowKind): WizardRow[] => rows[ROWS_FIELD[kind]];

export const isTicketRow = (row: WizardRow): row is TicketRow => "displayName" in row;

export const isSaved = (row: WizardRow): boolean => !!row.id && !row.isUnsettled;

/** What lets a saved row's changes go to the server. */
export const unsettled = <Row extends WizardRow>(row: Row): { isUnsettled?: boolean; saved?: Row } =>
  isSaved(row) ? { isUnsettled: true, saved: row } : {};

export function figuresOf(row: TicketTypeFormValues | AddOnFormValues) {
  return "displayName" in row
    ? { name: row.displayName, price: row.faceValue, quantity: row.maxInventory, seats: row.maxGuests }
    : { name: row.name, price: row.price, quantity: row.stockUnlimited ? "" : row.stock, seats: undefined };
}

/** What no other row of its kind has. The time slots of a group all bear one name. */
export const comparableName = (row: TicketTypeFormValues | AddOnFormValues): string =>
  "slotGroupName" in row && row.slotGroupName && row.id ? `slot ${row.id}` : figuresOf(row).name.trim().toLowerCase();

/** The form's rows with the server's: a saved row is as the server has it, and one on its way hides its namesake. */
export function mergeRows<Values extends TicketTypeFormValues | AddOnFormValues>(
  rows: readonly (Values & RowState<Values>)[],
  stored: readonly Values[] = [],
): (Values & RowState<Values>)[] {
  const isInForm = (one: Values) =>
    rows.some((row) => (row.id ? row.id === one.id : comparableName(row) === comparableName(one)));
  return [
    ...stored.filter((one) => !isInForm(one)).map((one) => ({ ...one, requestKey: `stored-${one.id}` })),
    ...rows.map((row) => (row.isUnsettled ? row : { ...row, ...stored.find(({ id }) => id === row.id) })),
  ];
}

/** Sets whether a type goes on sale only once the one before it has sold out; its dates stay. */
export function withTurn(row: TicketRow, isAfterPrevious: boolean): TicketRow {
  const flagAlwaysAvailable = !isAfterPrevious;
  const option = AVAILABILITY_OPTIONS.find(
    (each) => each.displaySaleDates === row.displaySaleDates && each.flagAlwaysAvailable === flagAlwaysAvailable,
  );
  return { ...row, flagAlwaysAvailable, optionSaleDates: option?.value ?? row.optionSaleDates };
}

export const entriesADay = ({ ticketRules }: TicketRow): number | null | undefined =>
  ticketRules.ticket_scan_rules.find(({ period }) => period === "day")?.quantity;

/** Without a rule, whoever came in with a pass on the first day stands outside on the second. */
export function withDailyEntry(row: TicketRow, isPass: boolean, isForSeveralDays = true): TicketRow {
  const others = row.ticketRules.ticket_scan_rules.filter(({ period }) => period !== "day");
  const daily = isPass && isForSeveralDays ? [{ period: "day", quantity: readCount(row.maxGuests) ?? 1 }] : [];
  return { ...row, isPass, ticketRules: { ticket_scan_rules: [...others, ...daily] }, ...unsettled(row) };
}

/** A pass, when its event gets another length. */
export const withEntry = (row: TicketRow, isForSeveralDays: boolean): TicketRow =>
  row.isPass ? withDailyEntry(row, true, isForSeveralDays) : row;

/** The first type has none before it to wait for, whichever was removed. */
export const startingAtOnce = ([first, ...others]: TicketRow[]): TicketRow[] =>
  first ? [first.flagAlwaysAvailable ? first : { ...withTurn(first, false), ...unsettled(first) }, ...others] : [];

export type EventDates = Record<"startDate" | "endDate", string>;

interface DoorTimes {
  checkInStart: string;
  checkInEnd: string;
}

/**
 * The types' own door times, time slots and times of sale, when their event moves from these days to others. Those of
 * other days stay.
 */
export function withTimesMoved(rows: TicketRow[], days: number, event: EventDates) {
  const isDuring = (time: string) =>
    !!time && !(daysMoved(event.startDate, time) < 0 || daysMoved(event.endDate, time) > 0);
  const later = (time: string) => shiftClock(time, { days });
  const moveSale = (time: string) => (isDuring(time) ? later(time) : time);
  const moveDoors = <Times extends DoorTimes>(times: Times): Times =>
    isDuring(times.checkInStart)
      ? { ...times, checkInStart: later(times.checkInStart), checkInEnd: later(times.checkInEnd) }
      : times;
  return rows.map((row): TicketRow => {
    // A visitor's own ticket has only its figures.
    const { salesStart, salesEnd, timeSlots = [] } = row;
    const doors = [row, ...timeSlots].map(({ checkInStart }) => checkInStart);
    if (![salesStart, salesEnd, ...doors].some(isDuring)) return row;
    return {
      ...moveDoors(row),
      salesStart: moveSale(salesStart),
      salesEnd: moveSale(salesEnd),
      timeSlots: timeSlots.map(moveDoors),
      ...unsettled(row),
    };
  });
}

/**
 * By how many days an event has moved; none if it only begins or ends on another day than before. One that has moved by
 * `days` already may have got longer or shorter since.
 */
export function daysOfMove(before: EventDates & { days: number }, now: EventDates): number {
  const [start, end] = [daysMoved(before.startDate, now.startDate), daysMoved(before.endDate, now.endDate)];
  if (Math.sign(start) !== Math.sign(end)) return 0;
  return start === end ? start : before.days || start;
}

/** The rows with their own times as they were. */
export const withTimesOf = (earlier: TicketRow[], rows: TicketRow[]): TicketRow[] =>
  rows.map((row) => {
    const was = earlier.find(({ requestKey }) => requestKey === row.requestKey) ?? row;
    const { salesStart, salesEnd, checkInStart, checkInEnd, timeSlots } = was;
    return { ...row, salesStart, salesEnd, checkInStart, checkInEnd, timeSlots };
  });

export function changedFigures(before: WizardRow, after: WizardRow): RowOverride {
  const [old, now] = [figuresOf(before), figuresOf(after)];
  return {
    ...(now.name !== old.name && { name: now.name }),
    ...(now.price !== old.price && { price: now.price }),
    ...(now.quantity !== old.quantity && { quantity: now.quantity }),
    ...(now.seats !== old.seats && { seats: now.seats }),
  };
}

/** The venue's country has changed the currency since the row was priced. */
export const isPricedOtherwise = (row: WizardRow, currencyCode: string): boolean =>
  row.selectedCurrency !== currencyCode && Number(figuresOf(row).price) > 0;

/** The server keeps prices in minor units, so £25 would turn into ¥2,500: such rows are sent again as they are shown. */
export const unsettleOtherCurrencies = <Row extends WizardRow>(rows: Row[], currencyCode: string): Row[] =>
  rows.map((row) => (isPricedOtherwise(row, currencyCode) ? { ...row, ...unsettled(row) } : row));
