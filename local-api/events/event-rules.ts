import { TZDate } from "@date-fns/tz";
import type { AlternativeView } from "../../src/events/alternative-views/alternative-view.ts";
import type { EventCurrency } from "../../src/kernel/events/event.ts";
import { currencyFractionDigits } from "../../src/kit/values/currency-digits.ts";
import { refuseFields } from "../answers.ts";
import { DAY, HOUR, MINUTE } from "../clock.ts";
import { freeSlugOf } from "../names.ts";
import { seededDay, seedEvents } from "../seed.ts";
import { table } from "../table.ts";
import { fromApiTime, toApiDay, toApiTime } from "../times.ts";
import type { EventRow, World } from "../world.ts";
import { savedPixels } from "./settings/meta-pixels.ts";

/** What a request may carry for an event: a currency may come as its bare code. */
export type EventInput = Omit<Partial<EventRow>, "currency"> & {
  currency?: Partial<EventCurrency> | string;
  owner?: string | { id: string };
  metadata?: EventRow["vlEventMetadataObj"];
};

// prettier-ignore
const SET_BY_THE_PLATFORM = new Set([
  "id", "version", "ownerId", "owner", "self", "status", "published", "scheduledAt", "previewKey", "pinned",
  "hasSales", "hasRsvpCustomer", "flagFundsRemitted", "flagCancelled", "flagPostponed", "flagIsStripeConnected",
  "currency", "metadata", "countryPayout", "hasAlternativeViews", "flagIsStripePaymentMethod", "flagAuctionsEnabled",
  "flagIsFixedQuotaAvailable", "flagFundlarkPaymentsReady",
]);

/** Sent one by one, and kept together in `bankingDetails`. */
// prettier-ignore
const BANK_FIELDS = new Set([
  "accountName", "accountNumber", "accountType", "bankName", "bsb", "clabe", "fullAddress", "ifscNumber",
  "institutionNumber", "routingNumber", "sortCode", "swiftCode", "transitNumber",
]);

const DATES = ["startDate", "endDate", "salesStartDate", "salesEndDate", "checkInStart", "checkInEnd"] as const;

/** A date in the API's own form; text without a zone counts as UTC. Empty for none, null for what is no date. */
export function readApiTime(text: unknown): string | null {
  if (!text) return "";
  if (typeof text !== "string" || !/^\d{4}-\d\d-\d\d/.test(text)) return null;
  const date = new Date(/[T ][\d:.]+$/.test(text) ? `${text.replace(" ", "T")}Z` : text);
  return Number.isNaN(date.getTime()) ? null : toApiTime(date);
}

/** What the clocks at an event's venue show now, in the form of its dates. */
export const clockAt = (event: Pick<EventRow, "timezone">, now: Date): string =>
  now.toLocaleString("sv-SE", { timeZone: event.timezone || "UTC" });

/** The moment at which the venue's clocks show this date. */
export function momentAt(event: Pick<EventRow, "timezone">, date: string): Date {
  const [year = 0, month = 1, day = 1, hour = 0, minute = 0, second = 0] = date.split(/\D/).map(Number);
  return new Date(+new TZDate(year, month - 1, day, hour, minute, second, event.timezone || "UTC"));
}

/** How long it is from one time of an event's clocks to another, also in the night when they change. */
export function elapsedMinutes(world: World, eventId: string, from: string, to: string): number {
  const event = world.events.find(eventId) ?? {};
  return (+momentAt(event, to) - +momentAt(event, from)) / MINUTE;
}

/** Until six in the morning it is still the evening before; so is all of a night that is over within a day. */
export function lastDayOf({ startDate = "", endDate = "" }: Partial<EventRow>): string {
  const [start, end] = [fromApiTime(startDate), fromApiTime(endDate)];
  return end - start >= DAY ? toApiDay(end - 6 * HOUR - 1) : startDate.slice(0, 10);
}

export const isDayOf = (event: Partial<EventRow>, day: string): boolean =>
  day >= (event.startDate ?? "").slice(0, 10) && day <= lastDayOf(event);

/** When an event begins; NaN while it has no such date. */
export const startOf = (event: EventRow): number => (event.startDate ? +momentAt(event, event.startDate) : Number.NaN);

/** When an event ends; NaN while it has no such date. */
export const endOf = (event: EventRow): number => (event.endDate ? +momentAt(event, event.endDate) : Number.NaN);

/** The day that it is at an event's venue, or will be in so many days. */
export const dayAt = (world: World, eventId: string, days = 0): string =>
  clockAt(world.events.find(eventId)!, new Date(+world.now() + days * DAY)).slice(0, 10);

/** The moment at which the clocks show this hour on a seeded event's first day, or so many days later. */
export function seededHour({ startedAt }: { startedAt: Date }, eventId: string, hour: number, days = 0): number {
  const event = seedEvents(startedAt).find(({ id }) => id === eventId)!;
  return +momentAt(event, toApiTime(seededDay({ startedAt }, eventId, days) + hour * HOUR));
}

export function currencyOf(code: string): EventCurrency | undefined {
  const currency = code.toUpperCase();
  if (!/^[A-Z]{3}$/.test(currency)) return undefined;
  const format = new Intl.NumberFormat("en-GB", { style: "currency", currency, currencyDisplay: "narrowSymbol" });
  const symbol = format.formatToParts(0).find(({ type }) => type === "currency")?.value ?? currency;
  return { currency, symbol, decimal_places: currencyFractionDigits(currency) };
}

function isTimeZone(timeZone: string): boolean {
  try {
    return !!new Intl.DateTimeFormat("en-GB", { timeZone });
  } catch {
    return false;
  }
}

export const alternativeViews = table<Omit<AlternativeView, "viewId"> & { id: string; eventId: string }>(() => [
  {
    id: "501",
    eventId: "101",
    slug: "winter-lights-members",
    displayName: "Winter Lights: Members' Preview",
    referenceDescription: "Members' newsletter",
  },
]);

/** A view may sell tickets of its own. The event's page leaves them out unless it is to show them too. */
export function isOnPage(world: World, type: { id: string; eventId: string }, viewId?: string): boolean {
  const views = alternativeViews(world).all(({ eventId }) => eventId === type.eventId);
  const has = (ids: (string | number)[] = []) => ids.map(String).includes(type.id);
  const own = views.find((view) => view.id === viewId)?.ticketTypes;
  if (own?.length) return has(own);
  return views.every((view) => !has(view.ticketTypes) || has(view.ticketTypesShowInMainEvent));
}

/** Events and their alternative views share one space of addresses; `own` names the one that asks. */
export function isSlugTaken(world: World, slug: string, own: { eventId?: string; viewId?: string } = {}): boolean {
  const events = world.events.all(({ id }) => id !== own.eventId);
  const views = alternativeViews(world).all(({ id, eventId }) => id !== own.viewId && !!world.events.find(eventId));
  return [...events, ...views].some((other) => other.slug?.toLowerCase() === slug.toLowerCase());
}

/** The name's slug, numbered where another event has it. */
export const freeSlug = (world: World, name: string): string =>
  freeSlugOf(name, "event", (slug) => isSlugTaken(world, slug));

/** The event as it would be with a request's values. Refuses the fields that break a rule. */
export function applyEventInput(world: World, before: EventRow, input: EventInput): EventRow {
  const fields: Record<string, string> = {};
  const given = Object.entries(input).filter(([name]) => !SET_BY_THE_PLATFORM.has(name));
  const bank = given.flatMap(([name, value]) =>
    BANK_FIELDS.has(name) ? [[name, typeof value === "string" ? value : ""] as const] : [],
  );
  const event: EventRow = { ...before, ...Object.fromEntries(given.filter(([name]) => !BANK_FIELDS.has(name))) };
  if (bank.length) event.bankingDetails = { ...before.bankingDetails, ...Object.fromEntries(bank) };

  for (const name of DATES.filter((each) => each in input)) {
    const date = readApiTime(input[name]);
    if (date === null) fields[name] = "This is not a valid date";
    event[name] = date ?? "";
  }
  const code = typeof input.currency === "string" ? input.currency : input.currency?.currency;
  if (code) event.currency = currencyOf(code);
  if (code && !event.currency) fields.currency = "This currency is not supported";
  if (input.venue) event.venue = { ...before.venue, ...input.venue, notifyTicketHolders: undefined };
  if (input.metadata) event.vlEventMetadataObj = { ...before.vlEventMetadataObj, ...input.metadata };
  if (input.pixels) event.pixels = savedPixels(before.pixels, input.pixels);
  if (input.imageURLs) {
    event.imageURL = input.imageURLs.en || null;
    event.blurredBackgroundUrl = input.imageURLs.en ?? "";
  }
  // A finished event never turns back into a draft.
  event.flagDraft = !!before.flagDraft && !!event.flagDraft;
  if (!event.flagDraft && event.status === "draft") event.status = "unpublished";
  if (!event.flagDraft) event.salesEndDate ||= event.endDate;

  refuseFields({ ...fields, ...brokenRules(world, event), ...brokenLocks(before, event), ...fields });
  return event;
}

function brokenRules(world: World, event: EventRow): Record<string, string> {
  const { displayName, slug = "", startDate, endDate, timezone } = event;
  const fields: Record<string, string> = {};
  if (!displayName?.trim()) fields.displayName = "Required";
  else if (displayName.length > 100) fields.displayName = "Must be 100 characters or fewer";
  else if (/[<>"`]/.test(displayName)) fields.displayName = "Event names can't use the symbols >, <, \" or `";
  if (!/^[\w-]{1,100}$/.test(slug)) fields.slug = "A link needs letters, digits, underscores or hyphens";
  else if (isSlugTaken(world, slug, { eventId: event.id })) fields.slug = "This link is already used by another event";
  if (timezone && !isTimeZone(timezone)) fields.timezone = "This time zone is not known";
  if (event.flagDraft) return fields;
  if (!startDate) fields.startDate = "Required";
  if (!endDate) fields.endDate = "Required";
  else if (startDate && endDate <= startDate) fields.endDate = "The end date must be a date after the start date";
  return fields;
}

function brokenLocks(before: EventRow, event: EventRow): Record<string, string> {
  const fields: Record<string, string> = {};
  if (before.hasSales && event.currency?.currency !== before.currency?.currency)
    fields.currency = "The currency can't change once tickets are sold";
  if (before.hasSales && before.venue?.country && event.venue?.country !== before.venue.country)
    fields.country = "The country can't change once tickets are sold";
  for (const name of ["startDate", "endDate"] as const)
    if (before.flagFundsRemitted && event[name] !== before[name])
      fields[name] = "The dates can't change once funds are released";
  return fields;
}
