// Whom an event can make a contract with, and what was agreed with them.
import { DAY } from "../clock.ts";
import { asPlanned, dayAsPlanned } from "../events/event-day.ts";
import { lastDayOf } from "../events/event-rules.ts";
import { organisations } from "../people/organisations.ts";
import { toMinor, toMoneyText } from "../sales/figures.ts";
import { toApiDay } from "../times.ts";
import { tradeFees, traders } from "../site/traders.ts";
import type { WorkspaceRow } from "../workspace/collection.ts";
import { dealSummary, depositOf, isAgreed, offersAt, offerTo, type OfferRow } from "../venue-operations/offers.ts";
import type { World } from "../world.ts";
import { FIGURE, onlyFigureIn, readWritten } from "../written-amounts.ts";
import { setsOf, showDateOf, showDayOf } from "./advances.ts";
import { artists, restOf, type ArtistRow } from "./artists.ts";
import type { Clause } from "./contract-templates.ts";
import { eventDayOf } from "./programme.ts";

/** Somebody who may sign for the other party. */
export interface Contact {
  id: number;
  name: string;
  role: string;
  email: string;
  is_main: boolean;
}

/** What a contract can start from. */
export const SOURCES = ["offer", "performer", "trader", "supplier"] as const;
export type Source = (typeof SOURCES)[number];

export interface Party {
  id: number;
  /** The kind of contract that they get. */
  kind: string;
  name: string;
  email: string | null;
  contacts: Contact[];
  fee_cents: number | null;
  currency: string;
  /** In words, where it isn't a flat fee. */
  deal?: string;
  deposit_cents?: number | null;
  deposit_due?: string | null;
  balance_due?: string | null;
  /** When they perform; on all of the event's days, unless given. */
  show_day?: string;
  /** The last day, where the offer or the schedule has several. */
  show_end_day?: string | null;
  /** Nobody has said yet on which of the event's days. */
  is_day_open?: boolean;
  /** Their offer's own wording. */
  own_words?: Pick<OfferRow, "bonuses" | "clauses_text" | "cancellation_terms" | "radius_clause">;
  /** What was noted for their contract in their booking. */
  special_clauses?: string | null;
  /** The record that names them, as a contract keeps it. */
  of: Partial<Record<"talent_booking_id" | "sales_vendor_id" | "organisation_id", number>>;
}

/** With the terms of the offer that is named, or else with those of the booking. */
function performer(world: World, act: ArtistRow, offer?: OfferRow, made = offer ?? offerTo(world, act.id)): Party {
  const { eventId, primary_contact_name: agent, primary_contact_email: email } = act;
  const booking = { eventId, talent_booking_id: Number(act.id) };
  const event = world.events.find(eventId)!;
  const planned = asPlanned(event);
  const show_day = showDateOf(world, booking, undefined, act);
  const { show_date, show_end_date } = made ?? {};
  const last = setsOf(world, booking).at(-1);
  const ends = [show_date === show_day ? show_end_date : null, last && eventDayOf(world, eventId, last.start_at)];
  return {
    id: Number(act.id),
    kind: act.participant_kind === "speaker" ? "speaker" : "performer",
    name: act.display_name,
    email,
    contacts: agent && email ? [{ id: 1, name: agent, role: "Agent", email, is_main: true }] : [],
    fee_cents: (offer?.guarantee_cents ?? act.fee_amount_cents) || null,
    currency: offer?.currency ?? act.fee_currency ?? "GBP",
    deal: offer && offer.deal_kind !== "flat" ? dealSummary(offer) : undefined,
    deposit_cents: (offer && depositOf(offer)) ?? act.deposit_amount_cents,
    deposit_due: offer?.deposit_due_on ?? act.deposit_due_date,
    balance_due: dayAsPlanned(event, offer?.balance_due_on ?? act.balance_due_date ?? ""),
    show_day: dayAsPlanned(event, show_day),
    show_end_day: ends
      .flatMap((day) => (day ? dayAsPlanned(event, day) : []))
      .sort()
      .at(-1),
    is_day_open:
      !act.performance_date && !setsOf(world, booking).length && lastDayOf(planned) !== planned.startDate?.slice(0, 10),
    own_words: made && isAgreed(made) ? made : undefined,
    special_clauses: act.special_conditions,
    of: { talent_booking_id: Number(act.id) },
  };
}

/** With the terms of the booking, and of the offer where a booking can't say them, such as a share of the sales. */
export function booked(world: World, act: ArtistRow, offer = offerTo(world, act.id)): Party {
  const isUnsaid = offer && isAgreed(offer) && (offer.deal_kind !== "flat" || !act.fee_amount_cents);
  return performer(world, act, isUnsaid ? offer : undefined, offer);
}

/** Those of one event, by what a contract with them starts from. */
export function partiesAt(world: World, eventId: string): Record<Source, Party[]> {
  const isHere = (row: WorkspaceRow) => row.eventId === eventId;
  const acts = artists(world).all(isHere);
  return {
    offer: offersAt(world, eventId)
      .filter(isAgreed)
      .flatMap((offer) => {
        const act = acts.find(({ id }) => Number(id) === offer.talent_booking_id);
        return act ? { ...performer(world, act, offer), id: Number(offer.id) } : [];
      }),
    performer: acts.map((act) => booked(world, act)),
    trader: traders(world)
      .all((trader) => isHere(trader) && /^(approved|confirmed|on_site)$/.test(trader.status))
      .map(({ id, business_name: name, contact_name, email, pitch_fee_id }) => {
        const fee = tradeFees(world).find(pitch_fee_id ?? 0);
        return {
          id: Number(id),
          kind: "trader",
          name,
          email,
          contacts: contact_name && email ? [{ id: 1, name: contact_name, role: "", email, is_main: true }] : [],
          fee_cents: fee?.price_cents ?? null,
          currency: fee?.currency ?? "GBP",
          of: { sales_vendor_id: Number(id) },
        };
      }),
    supplier: organisations(world)
      .all((one) => isHere(one) && !one.archived && /^(supplier|contractor)$/.test(one.kind))
      .map(({ id, name, contact_name, contact_email: email }) => ({
        id: Number(id),
        kind: "supplier",
        name,
        email,
        contacts: contact_name && email ? [{ id: 1, name: contact_name, role: "", email, is_main: true }] : [],
        fee_cents: null,
        currency: "GBP",
        of: { organisation_id: Number(id) },
      })),
  };
}

export const writeMoney = (amount: number | null | undefined, currency: string) =>
  amount ? toMoneyText(amount, currency) : undefined;

export const writeDay = (day: string | null | undefined) =>
  day ? new Date(day.slice(0, 10)).toLocaleDateString("en-GB", { dateStyle: "long", timeZone: "UTC" }) : undefined;

const USUAL_DEPOSIT = /(\d+)% of the fee is due (\d+) days before/;

/** A template's clause, with what was agreed otherwise in place of its usual terms. */
function agreed({ body: usual, ...clause }: Clause, party: Party, showDay = ""): Clause {
  const { bonuses, clauses_text, cancellation_terms, radius_clause } = party.own_words ?? {};
  const wordings: Record<string, (string | null | undefined)[]> = {
    show: [usual, clauses_text, radius_clause, party.special_clauses],
    fee: [usual, bonuses],
    cancellation: [cancellation_terms || usual],
  };
  const body = (wordings[clause.key] ?? [usual]).filter(Boolean).join("\n");
  const [, percent, days] = USUAL_DEPOSIT.exec(body) ?? [];
  const { fee_cents: fee, deposit_cents: deposit, deposit_due: due, balance_due: rest } = party;
  if (!percent || !fee || !deposit) return { ...clause, body };
  const daysBefore = (day: string) => (Date.parse(showDay) - Date.parse(day)) / DAY;
  const isUsual = deposit === Math.round((fee * Number(percent)) / 100);
  const hasOwnDue = due && daysBefore(due) !== Number(days);
  const hasOwnRest = rest && daysBefore(rest) !== 0;
  let own = body;
  if (!isUsual || hasOwnDue || hasOwnRest) own = own.replace(`${percent}% of the fee`, "{{deposit}}");
  if (hasOwnDue) own = own.replace(`${days} days before the show`, "by {{deposit_due}}");
  if (hasOwnRest) own = own.replace("on the day of the show", "by {{balance_due}}");
  return { ...clause, body: own };
}

/** The amount that a text names after these words, in the contract's currency. A share is none. */
function amountAfter(words: string, text: string, currency: string): number | undefined {
  const amount = new RegExp(String.raw`\b${words} (\D{0,4}?)(${FIGURE})(?![\d.,]*\s?%)`);
  const [, sign = "", figure] = amount.exec(text) ?? [];
  const isOurs = writeMoney(1, currency)?.includes(sign.trim());
  const read = figure && isOurs ? readWritten(figure, currency) : undefined;
  return read === undefined ? undefined : toMinor(read, currency);
}

/** The amount of a clause that was written anew, as in another language, if it names only one. */
export function onlyAmountIn(text: string, currency: string): number | undefined {
  const figure = onlyFigureIn(text, currency);
  const read = figure && readWritten(figure, currency);
  return read ? toMinor(read, currency) : undefined;
}

/**
 * The fee that a text names, as somebody may have changed it there. Whoever performs for none may pay the organiser
 * instead, such as a hall's rent, which a deal can also say in its `ownWords`.
 */
export function feeIn(
  contract: { clauses: Clause[]; currency: string; fee_cents: number | null; talent_booking_id: number | null },
  ownWords?: string | null,
): number | undefined {
  const { clauses, currency, fee_cents, talent_booking_id } = contract;
  const text = (clauses.find(({ key }) => key === "fee")?.body ?? "").replace(ownWords ?? "", "");
  if (fee_cents && !/\bpays\b/.test(text)) return onlyAmountIn(text, currency);
  return amountAfter(talent_booking_id && !fee_cents ? "organiser pays" : "pays", text, currency);
}

/** The same of the deposit, with its days. */
export function depositIn(clauses: Clause[], { fee_cents, currency, show_day = "", deposit_cents }: Party) {
  const text = clauses.map(({ body }) => body).join("\n");
  const [, percent] = /deposit of (\d+)% of the fee/.exec(text) ?? [];
  const [, days, due] = /is due (?:(\d+) days before|by (\d+ \w+ \d{4}))/.exec(text) ?? [];
  const [, rest] = /the rest by (\d+ \w+ \d{4})/.exec(text) ?? [];
  const fee = fee_cents ?? 0;
  const own = onlyAmountIn(clauses.find(({ key }) => key === "deposit")?.body ?? "", currency);
  // "Half of €1,800 on signing" names the fee, "the remaining €900 on the night" the balance.
  if (own && fee && deposit_cents && ![fee, fee - deposit_cents].includes(own) && !/deposit of/.test(text))
    return { deposit_amount_cents: own, balance_amount_cents: restOf(fee, own) };
  const deposit = percent ? Math.round((fee * Number(percent)) / 100) : amountAfter("deposit of", text, currency);
  const dueOn = due ? Date.parse(`${due} UTC`) : Date.parse(show_day) - Number(days) * DAY;
  const restOn = Date.parse(rest ? `${rest} UTC` : show_day);
  if (!fee || !deposit || !dueOn || !restOn) return undefined;
  return {
    deposit_amount_cents: deposit,
    deposit_due_date: toApiDay(dueOn),
    balance_amount_cents: restOf(fee, deposit),
    balance_due_date: toApiDay(restOn),
  };
}

/** When they perform, in words, unless nobody has said yet. */
export function writeShowDays(world: World, eventId: string, party: Party): string | undefined {
  const event = asPlanned(world.events.find(eventId)!);
  const [first, last] = [party.show_day ?? event.startDate, party.show_end_day ?? party.show_day];
  const days = new Set([first, last ?? lastDayOf(event)].map(writeDay));
  return party.is_day_open ? undefined : [...days].join(" – ") || undefined;
}

/** A template as it reads for this party. What nobody has entered yet stays in its braces. */
export function clausesFor(world: World, eventId: string, party: Party, template: Clause[]): Clause[] {
  const event = world.events.find(eventId);
  const showDay = party.show_day ?? showDayOf(world, eventId);
  const values: Record<string, string | undefined> = {
    counterparty: party.name,
    event_name: event?.displayName,
    show_date: writeShowDays(world, eventId, party),
    fee: party.deal ?? writeMoney(party.fee_cents, party.currency),
    deposit: writeMoney(party.deposit_cents, party.currency),
    deposit_due: writeDay(party.deposit_due),
    balance_due: writeDay(party.balance_due),
  };
  return template.map((clause) => {
    const { body, ...rest } = agreed(clause, party, showDay);
    return { ...rest, body: body.replaceAll(/{{(\w+)}}/g, (braces, name: string) => values[name] ?? braces) };
  });
}

/** Where what was agreed isn't what a template usually says. */
export const differencesFrom = (world: World, eventId: string, party: Party, template: Clause[]) => {
  const own = clausesFor(world, eventId, party, template);
  const nothingAgreed = { own_words: undefined, special_clauses: undefined, deposit_cents: undefined };
  const usual = clausesFor(world, eventId, { ...party, ...nothingAgreed }, template);
  return template.flatMap((clause, place) =>
    agreed(clause, party, party.show_day ?? showDayOf(world, eventId)).body === clause.body
      ? []
      : { title: clause.title, usual: usual[place]!.body, agreed: own[place]!.body },
  );
};
