/*
 * Describes how commission data from the server is read into typed values, mostly as a record and
 * a type of the same name. The records build on each other: a structure sits inside the effective
 * commission, which in turn is part of assignments and promoters. A `record` takes camel-case
 * names for snake-case wire keys, so `earned_minor` arrives as `earnedMinor`. Code inside a
 * `field` that uses `readRecord` sees the raw object and has to use the wire's own spelling.
 * Missing or odd values are mostly replaced by fallbacks, so that one bad entry doesn't cost the
 * whole list.
 */
import { listOrNone, numberOr, textOr, trueUnlessDenied } from "@/kernel/api/fallback-fields";
import { readList, readRecord, toFiniteNumber } from "@/kernel/api/loose-values";
import {
  amount,
  field,
  flag,
  id,
  moment,
  number,
  oneOf,
  optional,
  parse,
  record,
  text,
  type Infer,
} from "@/kernel/api/record";
import { currenciesOf, CurrencyOption, exponent, parseCommissionRate, parseCommissionTerms } from "./commission-terms";

/** Who made a change: "orin" and "support" aren't people of the team. */
const Actor = record({ name: text });
const actorKind = oneOf("person", "orin", "support");

/**
 * The part of a structure that can be read field by field. Terms and versions are left to
 * `CommissionStructure`, since reading them also takes the currencies found here.
 */
const StructureFacts = record({
  id,
  scope: oneOf("brand", "event"),
  brandId: optional(text),
  eventId: optional(text),
  eventName: optional(text),
  name: text,
  status: oneOf("active", "archived"),
  currencies: listOrNone(CurrencyOption),
  termsVersion: numberOr(1),
  version: number,
  isDefaultFor: record({
    brand: flag,
    events: listOrNone(record({ eventId: id, eventName: optional(text) })),
    eventsTotal: optional(number),
  }),
  peopleCount: number,
  canEdit: trueUnlessDenied,
  createdAt: optional(moment),
  updatedAt: optional(moment),
  archivedAt: optional(moment),
  updatedBy: optional(Actor),
});

/**
 * What a version says beside its terms, which `CommissionStructure` adds from the same entry.
 */
const VersionFacts = record({
  termsVersion: numberOr(1),
  effectiveFrom: moment,
  actorKind,
  createdBy: optional(Actor),
});

/**
 * Reading goes in two steps. The facts come first because the terms are parsed with the
 * structure's currencies; the versions use those same currencies.
 */
export const CommissionStructure = field((value) => {
  const wire = readRecord(value);
  const { currencies, isDefaultFor, ...facts } = parse(StructureFacts, value);
  // `kind` sits next to `terms` rather than inside it, so both are taken from one object. A
  // structure and an entry of its `versions` have that same shape, which lets one function read
  // either.
  const termsOf = (of: unknown) => parseCommissionTerms(readRecord(of).kind, readRecord(of).terms, currencies);
  // Also the source of the currencies when the server sends none. In a similar way, `eventsTotal`
  // falls back to the number of events listed; a total that was sent is kept, even if the list is
  // shorter.
  const terms = termsOf(wire);
  return {
    ...facts,
    terms,
    currencies: currencies.length ? currencies : currenciesOf(terms),
    isDefaultFor: { ...isDefaultFor, eventsTotal: isDefaultFor.eventsTotal ?? isDefaultFor.events.length },
    versions: readList(wire.versions).map((one) => ({ ...parse(VersionFacts, one), terms: termsOf(one) })),
  };
});
export type CommissionStructure = Infer<typeof CommissionStructure>;

/**
 * Wraps the value in a list of one, because `listOrNone` drops an entry that it can't read. A
 * missing or unreadable structure thus becomes null and doesn't fail the record around it.
 */
const structureOrNone = field((value) => parse(listOrNone(CommissionStructure), [value])[0] ?? null);

/** What a page of the library says beside its structures. */
export const LibraryFacts = record({
  counts: record({ active: number, archived: number }),
  canManage: flag,
  canEditBrandLibrary: flag,
  currencyOptions: listOrNone(CurrencyOption),
  suggestedCurrencies: listOrNone(CurrencyOption),
});
export type LibraryFacts = Infer<typeof LibraryFacts>;

/** One change of a default, or of a person's commission. */
export const CommissionHistoryEntry = record({
  scope: text,
  effectiveFrom: moment,
  mode: oneOf("none", "default", "follow_brand", "structure"),
  structureName: text,
  actorKind,
  createdBy: optional(Actor),
});
export type CommissionHistoryEntry = Infer<typeof CommissionHistoryEntry>;

/** What applies, and whose setting it comes from: "person_event", "person_brand", "event", "brand" or "none". */
const EffectiveCommission = record({
  source: textOr("none"),
  mode: oneOf("none", "structure"),
  structure: structureOrNone,
});
export type EffectiveCommission = Infer<typeof EffectiveCommission>;

/** The default commission of a brand or an event. */
export const CommissionAssignment = record({
  scope: oneOf("brand", "event"),
  mode: oneOf("none", "follow_brand", "structure"),
  structure: structureOrNone,
  effective: EffectiveCommission,
  version: number,
  updatedBy: optional(Actor),
  updatedAt: optional(moment),
  history: listOrNone(CommissionHistoryEntry),
  uncoveredCurrencies: listOrNone(id),
});
export type CommissionAssignment = Infer<typeof CommissionAssignment>;

/**
 * The sums as they arrive. An entry without a currency is dropped from the list, since its amounts
 * would mean nothing. The balance is optional: `commissionTotals` works it out when it is absent,
 * so 900 earned, 200 reversed and 50 adjusted give 750. A balance that was sent wins, zero
 * included.
 */
const SentTotals = record({
  currency: id,
  exponent,
  tickets: number,
  orders: number,
  earnedMinor: amount,
  reversedMinor: amount,
  adjustedMinor: amount,
  balanceMinor: optional(number),
});

/** One per currency. */
export const commissionTotals = field((value) =>
  parse(listOrNone(SentTotals), value).map((totals) => ({
    ...totals,
    balanceMinor: totals.balanceMinor ?? totals.earnedMinor - totals.reversedMinor + totals.adjustedMinor,
  })),
);
export type CommissionTotals = Infer<typeof commissionTotals>[number];

/** One earnings line. Its kind is "earned", "reversed" or "adjusted". */
export const CommissionEntry = record({
  id,
  kind: textOr("earned"),
  reason: text,
  orderId: optional(text),
  ticketType: optional(record({ id, name: text })),
  basis: textOr("ticket"),
  units: number,
  unitAmountMinor: amount,
  amountMinor: amount,
  currency: text,
  exponent,
  baseMinor: optional(number),
  refundedMinor: optional(number),
  guestRevenueMinor: optional(number),
  rate: optional(field((value) => parseCommissionRate(value))),
  tier: field((value) => {
    // Only a whole number as `index` makes a tier, and 0 counts; a numeric string doesn't. An
    // index of 1 with `from_ticket` 11 gives `{ index: 1, fromTicket: 11 }`, while a missing start
    // is read as ticket 1.
    const { index, from_ticket } = readRecord(value);
    return Number.isInteger(index) ? { index: Number(index), fromTicket: toFiniteNumber(from_ticket) ?? 1 } : null;
  }),
  positions: field((value) => {
    // Without a start there are no positions. A missing end means a single position, so a `from`
    // of 5 alone becomes 5 to 5.
    const from = toFiniteNumber(readRecord(value).from);
    return from === null ? null : { from, to: toFiniteNumber(readRecord(value).to) ?? from };
  }),
  reversesEntryId: optional(text),
  soldAt: optional(moment),
  createdAt: optional(moment),
});
export type CommissionEntry = Infer<typeof CommissionEntry>;

/** The tickets that earned nothing, by the reason. */
export const NotEarned = record({
  ownOrder: number,
  currencyNotCovered: number,
  uncoveredTickets: number,
  noTerms: number,
  notAvailable: number,
});
export type NotEarned = Infer<typeof NotEarned>;

/** A person's own setting at a brand or an event. */
const OwnCommission = record({
  mode: oneOf("default", "none", "structure"),
  structure: structureOrNone,
  version: number,
});

/** An event in which a promoter has earned. */
export const CommissionEvent = record({
  eventId: id,
  eventName: text,
  eventStart: moment,
  brandName: text,
  totals: commissionTotals,
  ownEvent: optional(OwnCommission),
  lastEntryAt: optional(moment),
  readyToPay: flag,
});
export type CommissionEvent = Infer<typeof CommissionEvent>;

/**
 * `commission` is what applies to the person after all settings are weighed, whereas `own` holds
 * just their personal settings. Keep the `version` in `own`: a change request sends it back as the
 * expected version.
 */
export const CommissionPromoter = record({
  person: record({
    customerId: id,
    name: text,
    email: text,
    teamRole: optional(text),
    onTeam: flag,
    collective: optional(record({ id, name: text })),
  }),
  commission: EffectiveCommission,
  own: record({ event: OwnCommission, brand: OwnCommission }),
  totals: commissionTotals,
});
export type CommissionPromoter = Infer<typeof CommissionPromoter>;

/**
 * Spreads the fields of the list's record, so a field added there is read here as well.
 */
export const PromoterCommissionPerson = record({
  ...CommissionPromoter.fields,
  notEarned: NotEarned,
  history: listOrNone(CommissionHistoryEntry),
});
export type PromoterCommissionPerson = Infer<typeof PromoterCommissionPerson>;

/**
 * A change can cover several people and succeed for only some of them. A caller has to look at
 * both lists, since a skipped person comes with a reason rather than as a failed request.
 */
export const CommissionChangeResult = record({
  changed: listOrNone(record({ customerId: id, mode: text, structureId: optional(text), version: number })),
  skipped: listOrNone(record({ customerId: id, reason: text })),
});
export type CommissionChangeResult = Infer<typeof CommissionChangeResult>;
