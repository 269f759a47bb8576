import { newRequestKey } from "@/kernel/api/request-key";
import { addOnFormDefaults } from "@/tickets/add-ons/add-on-values";
import { daysMoved, shiftClock } from "@/kernel/format/wall-clock";
import { interfaceLocale } from "@/kit/values/currency-amount";
import { dateFormat } from "@/kit/values/formatters";
import { countText, DEFAULT_CURRENCY } from "@/tickets/form/figures";
import { ticketTypeFormDefaults } from "@/tickets/form/ticket-values";
import { chooseEndDate, followersOf } from "../../form/field-rules";
import { clockTime, HOUR, lastsSeveralDays } from "../../form/wall-clock";
import { chooseStart } from "../basics/event-times";
import {
  changedFigures,
  entriesADay,
  unsettled,
  type AddOnRow,
  type TicketRow,
  type WizardRow,
  withDailyEntry,
  withTurn,
} from "../rows/rows";
import type { WizardForm } from "../wizard-form";
import { toWizardValues, type EventWizardValues } from "../wizard-values";
import { applyEventTemplate, type AppliedRow, type Translate } from "./apply-template";
import { editTemplateRow, NO_EDITS, type TemplateEdits } from "./edits";
import { QUESTION, type EventPatch, type EventTemplate, type TemplateAnswers } from "./template";

interface BuildOptions {
  currencyCode?: string;
  edits?: TemplateEdits;
  /** What was typed so far: the template is laid over it. */
  base?: EventWizardValues;
}

const ENGLISH_WEEKDAY = "\\b(?:mon|tues|wednes|thurs|fri|satur|sun)day\\b|\\b(?:fri|sat|sun)\\b";

/** Those that a name speaks of, in English, as in a description, or in the user's language. */
function weekdaysIn(name: string): string[] {
  const { format } = dateFormat(interfaceLocale(), { weekday: "long", timeZone: "UTC" });
  const own = Array.from({ length: 7 }, (_, day) => format(day * 24 * HOUR));
  return name.match(new RegExp([ENGLISH_WEEKDAY, ...own].join("|"), "gi")) ?? [];
}

/**
 * A first guess, for the organiser to correct: "Weekend" lets in on all days, "Saturday" on one, and "Under 16s" as usual at
 * this event.
 */
function isForAllDays(name: string, isUsual: boolean): boolean {
  if (/\b(?:week-?end|(?:all|both|two|three|[2-9])[ -]days?)\b/i.test(name)) return true;
  return isUsual && !/\bday\b/i.test(name) && weekdaysIn(name).length !== 1;
}

/** A new ticket lets in as the others do. */
export function withFirstEntry(row: TicketRow, others: TicketRow[], isForSeveralDays: boolean): TicketRow {
  const isUsual = others.length === 0 || others.some((other) => other.isPass || entriesADay(other));
  return withDailyEntry(row, isForAllDays(row.displayName, isUsual), isForSeveralDays);
}

/** The wizard's values for a template. Each of its rows carries the key of the template's row that it came from. */
export function buildWizardValuesFromTemplate(
  template: EventTemplate,
  answers: TemplateAnswers,
  t: Translate,
  { currencyCode = DEFAULT_CURRENCY, edits, base = toWizardValues() }: BuildOptions = {},
) {
  const applied = applyEventTemplate(template, answers, t, edits);
  // The same template again leaves the type and the age limit as the organiser has set them since.
  const isAgain = base.createdFrom?.templateId === template.id;
  const isRestructured = !isAgain || base.createdFrom?.answers[QUESTION.strategy] !== answers[QUESTION.strategy];
  const dates = datesUnder(applied.patch, base);
  const isForSeveralDays = lastsSeveralDays({ ...base, days: undefined, ...applied.patch, ...dates });
  const isOtherLength = isForSeveralDays !== lastsSeveralDays(base);
  const sizeOf = ({ seats, minGuests, maxGuests }: AppliedRow) => ({
    seats: countText(seats),
    minGuests: countText(minGuests),
    maxGuests: countText(maxGuests),
  });
  const newTicket = (row: AppliedRow): TicketRow => ({
    ...ticketTypeFormDefaults({ currencyCode }),
    requestKey: newRequestKey(),
    description: row.description ?? "",
    ...sizeOf(row),
    flagRefundedUponCheckIn: row.kind === "tickets" && !!row.refundedUponCheckIn,
    // Friends with one ticket come one by one. A table's guests do so by themselves.
    ...(row.kind === "tickets" &&
      row.maxGuests && { ticketRules: { ticket_scan_rules: [{ period: "day", quantity: row.maxGuests }] } }),
  });
  const toTicket = (row: AppliedRow, earlier?: TicketRow): TicketRow => {
    const known = earlier ?? newTicket(row);
    const isKnown = isAgain && known.displayName === row.name;
    // Any ticket of a concert that is on twice may be for one evening.
    const isPass = isKnown ? !!known.isPass : isForAllDays(row.name, !!applied.patch.days && !row.isForOneDay);
    const isOtherEntry = isPass !== !!known.isPass || (isPass && isOtherLength);
    const ticket = isOtherEntry ? withDailyEntry(known, isPass, isForSeveralDays) : known;
    return {
      ...(earlier && !isRestructured ? ticket : withTurn(ticket, !!row.isAfterPrevious)),
      displayName: row.name,
      faceValue: row.price,
      selectedCurrency: currencyCode,
      maxInventory: row.quantity,
      // The smallest party that a table takes stays while its size does.
      ...(row.kind === "tables" && ticket.maxGuests !== countText(row.maxGuests) && sizeOf(row)),
    };
  };
  const toAddOn = (row: AppliedRow, earlier?: AddOnRow): AddOnRow => ({
    ...(earlier ?? {
      ...addOnFormDefaults({ currencyCode }),
      requestKey: newRequestKey(),
      description: row.description ?? "",
    }),
    name: row.name,
    price: row.price,
    selectedCurrency: currencyCode,
    stock: row.quantity,
    stockUnlimited: row.quantity === "",
  });

  const values: EventWizardValues = {
    ...withoutRows(base),
    ...applied.patch,
    ...(isAgain ? { minimumAge: base.minimumAge } : { eventType: { [applied.eventType]: true } }),
    ...dates,
    tickets: rebuild(applied.tickets, base.tickets, toTicket),
    tableTypes: rebuild(applied.tables, base.tableTypes, toTicket),
    addons: rebuild(applied.addons, base.addons, toAddOn),
    createdFrom: applied.source,
  };
  return { values, removedRows: applied.removedRows };
}

/** Dates that stand as the last template's hours set them take those of the next. The organiser's own stay. */
function datesUnder(patch: EventPatch, values: EventWizardValues): Partial<EventWizardValues> {
  const { startDate, endDate, createdFrom } = values;
  const datesOf = ({ startTime, endTime, days }: EventPatch) =>
    chooseStart({ startTime, endTime, days, startDate: "", endDate: "" }, startDate, { isDayOnly: true });
  const usual = datesOf(values);
  const isUsual =
    clockTime(usual.startDate) === clockTime(startDate) && clockTime(usual.endDate) === clockTime(endDate);
  if (!createdFrom || !isUsual) return endAfter(patch.days, values);
  const dates = datesOf(patch);
  return { ...dates, ...followersOf(values, dates) };
}

/** An end that followed from the template's length follows it to another; one of the organiser's own stays. */
function endAfter(days = 1, values: EventWizardValues): Partial<EventWizardValues> {
  const { startDate, endDate, days: daysBefore = 1 } = values;
  const isFollowing = daysMoved(startDate, endDate) === daysBefore - 1;
  return isFollowing ? chooseEndDate(values, shiftClock(endDate, { days: days - daysBefore })) : {};
}

/**
 * Dates of another length answer the template's question anew. Else a festival that is cut to one day would go on selling
 * that day for less than its passes.
 */
export function followLength(
  form: EventWizardValues & Partial<Pick<WizardForm, "start">>,
  t: Translate,
  template?: EventTemplate,
): Partial<WizardForm> {
  const { createdFrom, startDate, endDate, start } = form;
  const days = String(lastsSeveralDays(form) ? Math.max(2, daysMoved(startDate, endDate) + 1) : 1);
  const question = template?.questions.find(({ id }) => id === QUESTION.days);
  const isKnown = question?.options.some(({ id }) => id === days);
  if (!template || !createdFrom || !isKnown || createdFrom.answers[QUESTION.days] === days) return {};

  const choice = start?.choice.templateId === template.id ? start.choice : undefined;
  const before = buildWizardValuesFromTemplate(template, createdFrom.answers, t, { edits: choice?.edits }).values;
  // The template knows nothing of what a guest or a colleague typed over its rows.
  const edits = before.tickets.reduce((known, row) => {
    const typed = form.tickets.find(({ templateKey }) => templateKey === row.templateKey);
    const change = typed ? changedFigures(row, typed) : { removed: true };
    return editTemplateRow(known, row.templateKey!, change, { keepBlank: true });
  }, choice?.edits ?? NO_EDITS);
  const answers = { ...createdFrom.answers, [QUESTION.days]: days };
  const currencyCode = form.tickets.find(({ templateKey }) => templateKey)?.selectedCurrency;
  const next = buildWizardValuesFromTemplate(template, answers, t, { currencyCode, edits, base: form }).values;
  return {
    days: next.days,
    tickets: next.tickets,
    createdFrom: next.createdFrom,
    ...(start &&
      choice && { start: { ...start, choice: { ...choice, answers: { ...choice.answers, [QUESTION.days]: days } } } }),
  };
}

/** Rows that are on the server, or that the organiser added in the last step, outlast their template. */
const outlasts = (row: WizardRow) => !!row.id || !row.templateKey;

export const withoutTemplate = (values: EventWizardValues): EventWizardValues => ({
  ...withoutRows(values),
  ...datesUnder({}, values),
});

const withoutRows = (values: EventWizardValues): EventWizardValues => ({
  ...values,
  ...(values.createdFrom && { minimumAge: "0" }),
  startTime: undefined,
  endTime: undefined,
  days: undefined,
  tickets: values.tickets.filter(outlasts),
  tableTypes: values.tableTypes.filter(outlasts),
  addons: values.addons.filter(outlasts),
  createdFrom: null,
});

/** A row that was there before keeps all but its figures. */
function rebuild<Row extends WizardRow>(
  applied: AppliedRow[],
  before: Row[],
  toRow: (row: AppliedRow, earlier?: Row) => Row,
): Row[] {
  const rows = applied.map((row): Row => {
    const earlier = before.find(({ templateKey }) => templateKey === row.key);
    const next = { ...toRow(row, earlier), templateKey: row.key };
    const isChanged = earlier?.id && Object.keys(changedFigures(earlier, next)).length > 0;
    return isChanged ? { ...next, ...unsettled(earlier) } : next;
  });
  const others = before.filter((row) => outlasts(row) && !applied.some(({ key }) => key === row.templateKey));
  return [...rows, ...others];
}
