import type { IconName } from "@/kit/icons/Icon";

/** A ready-made starting point for an event: its rows, its values, and the few questions that shape both. */
export interface EventTemplate {
  id: string;
  eventType: string;
  icon: IconName;
  titleKey: string;
  title?: string;
  taglineKey: string;
  tagline?: string;
  descriptionKey: string;
  description?: string;
  /** The brand that shared the template; absent for the built-in ones. */
  contributedBy?: string;
  highlightKeys: string[];
  recommendKeywords: string[];
  base: EventPatch;
  tickets: TemplateRow[];
  tables: TemplateRow[];
  addons: TemplateRow[];
  questions: TemplateQuestion[];
}

/** Event values that a template or an answer sets in advance. */
export interface EventPatch {
  /** Times of day, "HH:mm"; the organiser only picks the date. */
  startTime?: string;
  endTime?: string;
  /** How many days the event lasts. */
  days?: number;
  minimumAge?: string;
}

export const ROW_KINDS = ["tickets", "tables", "addons"] as const;
export type RowKind = (typeof ROW_KINDS)[number];

export interface TemplateRow {
  /** With its kind, the row's identity under any answers. */
  nameKey: string;
  name?: string;
  /** A fixed amount, a multiple of the price that the organiser sets, or absent when it is theirs to fill in. */
  price?: number | { timesAnchor: number };
  quantity?: number;
  /** Its share of the event's capacity, in place of a quantity. */
  capacityShare?: number;
  description?: string;
  /** How many people one table is for, or one ticket for a group. */
  seats?: number;
  minGuests?: number;
  maxGuests?: number;
  refundedUponCheckIn?: boolean;
  /** On sale once the ticket before it has sold out. */
  isAfterPrevious?: boolean;
  /** Lets in on one day of a longer event; the others on each. */
  isForOneDay?: boolean;
}

export interface TemplateQuestion {
  id: string;
  kind: "single" | "toggle" | "money" | "number";
  options: TemplateOption[];
  /** For amounts and counts, the figure that the template starts with. */
  defaultOptionId?: string;
}

export interface TemplateOption {
  id: string;
  keywords?: string[];
  patch?: EventPatch;
  addTickets?: TemplateRow[];
  addTables?: TemplateRow[];
  addAddons?: TemplateRow[];
  /** Strategy options only: the ticket rows that replace the template's own. */
  tickets?: TemplateRow[];
  bestForCapacity?: { min?: number; max?: number };
}

export type TemplateAnswers = Readonly<Record<string, string>>;

/** The questions that play the same part in every template. */
export const QUESTION = {
  strategy: "strategy",
  price: "price",
  capacity: "capacity",
  days: "days",
  seating: "seating",
} as const;

/** The answer of a toggle that is on, and the id of the option that it chooses. */
export const ON = "on";

export const rowKey = (kind: RowKind, row: TemplateRow): string => `${kind}:${row.nameKey}`;

/** Templates are priced for pounds, dollars and euros: 20 yen would be no ticket's price. Not rates of exchange. */
// prettier-ignore
const PRICE_SCALES: Partial<Record<string, number>> = {
  DKK: 10, HKD: 10, MXN: 10, NOK: 10, SEK: 10, ZAR: 10, CZK: 20, THB: 20, INR: 50, PHP: 50,
  ISK: 100, JPY: 100, RUB: 100, HUF: 200, CLP: 1000, KRW: 1000, COP: 2000, IDR: 10_000, VND: 10_000,
};

export function defaultAnswers(template: EventTemplate, currencyCode = ""): TemplateAnswers {
  const scale = PRICE_SCALES[currencyCode];
  return Object.fromEntries(
    template.questions.flatMap(({ id, kind, defaultOptionId: answer }) =>
      answer === undefined ? [] : [[id, kind === "money" && scale ? String(Number(answer) * scale) : answer]],
    ),
  );
}

/** What counts as the answer: a list always has one option chosen, a toggle without an answer is off. */
export function effectiveAnswer(question: TemplateQuestion, answers: TemplateAnswers): string | undefined {
  return answers[question.id] ?? (question.kind === "single" ? question.defaultOptionId : undefined);
}

export function chosenOption(question: TemplateQuestion, answers: TemplateAnswers): TemplateOption | undefined {
  const answer = effectiveAnswer(question, answers);
  return question.options.find((option) => option.id === answer);
}

export function strategyQuestion(template: EventTemplate): TemplateQuestion | undefined {
  return template.questions.find((question) => question.id === QUESTION.strategy);
}

/** The ticket rows of the chosen structure, before any extras. */
export function structureTickets(template: EventTemplate, answers: TemplateAnswers): TemplateRow[] {
  const strategy = strategyQuestion(template);
  return (strategy && chosenOption(strategy, answers)?.tickets) ?? template.tickets;
}

/** The rows that an option adds, by kind. */
export function addedRows(option: TemplateOption): [RowKind, TemplateRow][] {
  return [
    ...(option.addTickets ?? []).map((row): [RowKind, TemplateRow] => ["tickets", row]),
    ...(option.addTables ?? []).map((row): [RowKind, TemplateRow] => ["tables", row]),
    ...(option.addAddons ?? []).map((row): [RowKind, TemplateRow] => ["addons", row]),
  ];
}
