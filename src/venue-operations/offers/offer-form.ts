// The offer form's values, and what of them is sent, copied and compared. Amounts are in minor units.
import { inCurrency } from "@/kernel/format/minor-units";
import { dayText } from "@/kit/calendar/calendar";
import type { OfferTemplate, VenueHold, VenueOffer } from "../work/records";

export const DEAL_KINDS = ["flat", "versus", "plus", "percentage", "other"] as const;
export const BASES = ["gross", "net"] as const;

export const hasGuarantee = (dealKind: string): boolean => dealKind !== "percentage";
export const hasPercent = (dealKind: string): boolean => ["versus", "plus", "percentage"].includes(dealKind);

const terms = {
  currency: "GBP",
  dealKind: "flat",
  dealType: "",
  guarantee: null as number | null,
  percent: null as number | null,
  basis: "gross",
  expenses: null as number | null,
  production: null as number | null,
  buyout: null as number | null,
  ticketPrice: null as number | null,
  ticketNotes: "",
  bonuses: "",
  hospitality: "",
  clauses: "",
  cancellation: "",
  radius: "",
  capacity: null as number | null,
  depositMode: "none",
  depositPercent: null as number | null,
  deposit: null as number | null,
  depositDue: "",
  balanceDue: "",
  setLength: null as number | null,
  agencyMode: "none",
  agencyPercent: null as number | null,
  agencyAmount: null as number | null,
};
type OfferTerms = typeof terms;

export const emptyOffer = {
  ...terms,
  performer: "",
  eventId: "",
  eventName: "",
  spaceId: "",
  showDate: "",
  showEndDate: "",
  agentName: "",
  agentEmail: "",
  expiresOn: "",
  notes: "",
  templateId: null as string | null,
  version: undefined as number | undefined,
  /** What the form has filled in or relabelled by itself, as it then was: it may not fit this show. */
  toCheck: {} as Partial<Record<keyof OfferTerms, unknown>>,
};
export type OfferFormValues = typeof emptyOffer;

/** The kind of deal, with the figures that it goes by. */
export const DEAL: (keyof OfferFormValues)[] = ["dealKind", "dealType", "guarantee", "percent", "basis"];

const AMOUNTS = ["guarantee", "expenses", "production", "buyout", "ticketPrice", "deposit", "agencyAmount"] as const;
const PAYMENT_DAYS = ["depositDue", "balanceDue"] as const;

type Source = OfferTemplate | VenueOffer;

const modeOf = (percent: number | null, cents: number | null): string | undefined =>
  (percent !== null && "percent") || (cents !== null && "amount") || undefined;

/** What a template or an earlier offer says of the deal. Whatever it leaves open is left out. */
function termsOf(source: Source): Partial<OfferTerms> {
  const named: { [Name in keyof OfferTerms]: OfferTerms[Name] | undefined } = {
    currency: source.currency,
    dealKind: source.dealKind,
    dealType: source.dealType,
    guarantee: source.guaranteeCents,
    percent: source.backendPercent,
    basis: source.backendBasis,
    expenses: source.expensesCents,
    production: source.productionBudgetCents,
    buyout: source.buyoutCents,
    ticketPrice: source.ticketPriceCents,
    ticketNotes: source.ticketPriceNotes,
    bonuses: source.bonuses,
    hospitality: source.hospitality,
    clauses: source.clausesText,
    cancellation: source.cancellationTerms,
    radius: source.radiusClause,
    capacity: source.capacity,
    depositMode: modeOf(source.depositPercent, source.depositCents),
    depositPercent: source.depositPercent,
    deposit: source.depositCents,
    depositDue: source.depositDueOn,
    balanceDue: source.balanceDueOn,
    setLength: source.setLengthMinutes,
    agencyMode: modeOf(source.agencyFeePercent, source.agencyFeeCents),
    agencyPercent: source.agencyFeePercent,
    agencyAmount: source.agencyFeeCents,
  };
  return Object.fromEntries(Object.entries(named).filter(([, value]) => (value ?? "") !== "")) as Partial<OfferTerms>;
}

/** The figures stay as they were typed, in another currency: £1,200 becomes €1,200, which somebody has to look at. */
export function inOtherCurrency<Values extends OfferFormValues>(values: Values, currency: string): Values {
  if (currency === values.currency) return values;
  const relabelled = Object.fromEntries(
    AMOUNTS.filter((name) => values[name] !== null).map((name) => [
      name,
      inCurrency(values[name], values.currency, currency),
    ]),
  );
  return { ...values, ...relabelled, currency, toCheck: { ...values.toCheck, ...relabelled } };
}

/**
 * The terms of a template or an earlier offer over what the form holds. Performer, event, space and dates stay. Days for
 * paying belong to another show.
 */
export function applyOfferSource(source: Source, values: OfferFormValues): OfferFormValues {
  const taken = termsOf(source);
  const own = inOtherCurrency(values, taken.currency ?? values.currency);
  const days = PAYMENT_DAYS.filter((name) => taken[name]);
  const kept = Object.entries(own.toCheck).filter(([name]) => !(name in taken));
  return {
    ...own,
    ...taken,
    toCheck: { ...Object.fromEntries(kept), ...Object.fromEntries(days.map((name) => [name, taken[name]])) },
  };
}

/** What of `toCheck` still stands as the form has put it, and will be sent. */
export function leftToCheck(values: OfferFormValues): (keyof OfferTerms)[] {
  const isSent: Partial<Record<keyof OfferTerms, boolean>> = {
    guarantee: hasGuarantee(values.dealKind),
    deposit: values.depositMode === "amount",
    depositDue: values.depositMode !== "none",
    agencyAmount: values.agencyMode === "amount",
  };
  const names = Object.keys(values.toCheck) as (keyof OfferTerms)[];
  return names.filter((name) => isSent[name] !== false && values.toCheck[name] === values[name]);
}

export const offerValuesOf = (offer: VenueOffer): OfferFormValues => ({
  ...emptyOffer,
  ...termsOf(offer),
  performer: offer.performerName,
  eventId: offer.eventId ?? "",
  eventName: offer.eventName,
  spaceId: offer.spaceId ?? "",
  showDate: offer.showDate,
  showEndDate: offer.showEndDate,
  agentName: offer.agentName,
  agentEmail: offer.agentEmail,
  expiresOn: offer.expiresOn,
  notes: offer.notes,
  version: offer.version,
});

/** A new offer for whoever holds a date. */
export const offerValuesFromHold = (hold: VenueHold): Partial<OfferFormValues> => ({
  performer: hold.holdFor,
  eventId: hold.eventId ?? "",
  eventName: hold.eventName,
  spaceId: hold.spaceId,
  showDate: hold.startsOn,
  showEndDate: hold.endsOn === hold.startsOn ? "" : hold.endsOn,
  agentName: hold.contactName,
  agentEmail: hold.contactEmail,
});

/** The last day of a show or a hold whose first one moves: it takes as long as before, if that was right. */
export const lastDayAfterMove = (last: string, from: string, to: string): string =>
  from && to && last >= from ? dayText(Date.parse(last) + Date.parse(to) - Date.parse(from)) : last;

const orNull = (text: string): string | null => text.trim() || null;
const numbered = (id: string | null): number | null => (id ? Number(id) : null);

/** The deal as an offer or a template sends it. */
export function termsToBody(values: OfferTerms) {
  const { dealKind, depositMode, agencyMode } = values;
  return {
    currency: values.currency,
    deal_kind: dealKind,
    deal_type: orNull(values.dealType),
    guarantee_cents: hasGuarantee(dealKind) ? values.guarantee : null,
    backend_percent: hasPercent(dealKind) ? values.percent : null,
    backend_basis: hasPercent(dealKind) ? values.basis : null,
    expenses_cents: values.expenses,
    production_budget_cents: values.production,
    buyout_cents: values.buyout,
    ticket_price_cents: values.ticketPrice,
    ticket_price_notes: orNull(values.ticketNotes),
    bonuses: orNull(values.bonuses),
    hospitality: orNull(values.hospitality),
    clauses_text: orNull(values.clauses),
    cancellation_terms: orNull(values.cancellation),
    radius_clause: orNull(values.radius),
    capacity: values.capacity,
    deposit_percent: depositMode === "percent" ? values.depositPercent : null,
    deposit_cents: depositMode === "amount" ? values.deposit : null,
    deposit_due_on: depositMode === "none" ? null : orNull(values.depositDue),
    balance_due_on: orNull(values.balanceDue),
    set_length_minutes: values.setLength,
    agency_fee_percent: agencyMode === "percent" ? values.agencyPercent : null,
    agency_fee_cents: agencyMode === "amount" ? values.agencyAmount : null,
  };
}

export const offerFormToBody = (values: OfferFormValues) => ({
  ...termsToBody(values),
  performer_name: values.performer.trim(),
  event_id: numbered(values.eventId),
  space_id: numbered(values.spaceId),
  show_date: orNull(values.showDate),
  show_end_date: orNull(values.showEndDate),
  agent_name: orNull(values.agentName),
  agent_email: orNull(values.agentEmail),
  expires_on: orNull(values.expiresOn),
  notes: orNull(values.notes),
});
