import { dealsOf } from "../artists/seed-deals.ts";
import { DAY } from "../clock.ts";
import { nameOf } from "../names.ts";
import { toMoneyText } from "../sales/figures.ts";
import { table } from "../table.ts";
import { toApiDay, toIso } from "../times.ts";
import type { UserRow, World } from "../world.ts";
import { announce } from "../workspace/changes.ts";

type Figure = number | null;
type Text = string | null;

/** The deal that an offer proposes, and that a template keeps. Money is in minor units. */
export const dealFields = {
  currency: "GBP",
  deal_kind: "flat" as "flat" | "versus" | "plus" | "percentage" | "other",
  deal_type: null as Text,
  guarantee_cents: null as Figure,
  backend_percent: null as Figure,
  backend_basis: null as "gross" | "net" | null,
  expenses_cents: null as Figure,
  production_budget_cents: null as Figure,
  buyout_cents: null as Figure,
  ticket_price_cents: null as Figure,
  ticket_price_notes: null as Text,
  bonuses: null as Text,
  hospitality: null as Text,
  clauses_text: null as Text,
  cancellation_terms: null as Text,
  radius_clause: null as Text,
  capacity: null as Figure,
  deposit_percent: null as Figure,
  deposit_cents: null as Figure,
  deposit_due_on: null as Text,
  balance_due_on: null as Text,
  set_length_minutes: null as Figure,
  agency_fee_percent: null as Figure,
  agency_fee_cents: null as Figure,
};

export const offerFields = {
  ...dealFields,
  performer_name: "",
  event_id: null as Figure,
  space_id: null as Figure,
  show_date: null as Text,
  show_end_date: null as Text,
  agent_name: null as Text,
  agent_email: null as Text,
  expires_on: null as Text,
  notes: null as Text,
  template_id: null as Figure,
  hold_id: null as Figure,
};

export type OfferStatus =
  | "draft"
  | "sent"
  | "countered"
  | "accepted"
  | "contracted"
  | "declined"
  | "expired"
  | "withdrawn";

interface OfferEntry {
  id: number;
  /** A status that it came to, "created", or "terms" for a change to what was sent. */
  kind: OfferStatus | "created" | "terms";
  at: string;
  /** "person" or "system". */
  actor_kind: string;
  actor_name: Text;
}

/** What an offer can promise beside the performer's fee. */
export type Extra = "buyout" | "agency_fee";

export type OfferRow = typeof offerFields & {
  id: string;
  brandId: string;
  status: OfferStatus;
  /** The act at the event that it was made to, or that came of it. */
  talent_booking_id: Figure;
  /** The answer that Orin has read, until somebody records it: "accepted", "countered" or "declined". */
  reply_suggestion: { answer: string; quote: string } | null;
  /** What the performer gets, once the show is settled. */
  settled_cents?: number;
  /** The same for what was promised beside the fee. */
  settled_extras?: Partial<Record<Extra, number>>;
  /** Null for a draft. */
  sent_at: Text;
  history: OfferEntry[];
  version: number;
};

/** The offers that a show can be settled with. */
export const isAgreed = ({ status }: Pick<OfferRow, "status">): boolean =>
  status === "accepted" || status === "contracted";

const BASIS_TEXTS = { gross: "ticket sales", net: "ticket sales after tax and fees" };

/** The deal in one line. */
export function dealSummary(offer: OfferRow): string {
  const guarantee = toMoneyText(offer.guarantee_cents ?? 0, offer.currency);
  const share = `${offer.backend_percent ?? 0}% of ${BASIS_TEXTS[offer.backend_basis ?? "gross"]}`;
  return {
    flat: `${guarantee} fee`,
    versus: `${guarantee} against ${share}, whichever is higher`,
    plus: `${guarantee}, plus ${share} above it`,
    percentage: share,
    other: [offer.guarantee_cents && guarantee, offer.deal_type || "other terms"].filter(Boolean).join(", with "),
  }[offer.deal_kind];
}

/** What is paid beforehand, whether it was agreed as an amount or as a share of the guarantee. */
export const depositOf = ({ deposit_cents, deposit_percent, guarantee_cents }: OfferRow): Figure =>
  deposit_cents ?? (deposit_percent === null ? null : Math.round(((guarantee_cents ?? 0) * deposit_percent) / 100));

/** What an offer promises beside the performer's fee, on which the agency's can depend. */
export function extrasOf(
  offer: OfferRow,
  fee = offer.settled_cents ?? offer.guarantee_cents ?? 0,
): { kind: Extra; payee: string; cents: number }[] {
  const { buyout_cents, agency_fee_percent: percent, agency_fee_cents, agent_name, performer_name } = offer;
  const agency = percent ? Math.round((fee * percent) / 100) : agency_fee_cents;
  return [
    { kind: "buyout", payee: performer_name, cents: buyout_cents ?? 0 },
    { kind: "agency_fee", payee: agent_name ?? "", cents: agency ?? 0 },
  ];
}

type Sketch = Pick<OfferRow, "performer_name" | "status"> &
  Partial<Omit<OfferRow, "deposit_due_on" | "balance_due_on">> & {
    /** Days from today, like the other two. */
    days: number;
    expires?: number;
    deposit_due_on?: number;
    balance_due_on?: number;
  };

const sketches: Sketch[] = [
  {
    performer_name: "The Velvet Foxes",
    status: "contracted",
    days: 23,
    event_id: 102,
    space_id: 1,
    hold_id: 4,
    deal_kind: "versus",
    guarantee_cents: 450_000,
    backend_percent: 70,
    backend_basis: "net",
  },
  { performer_name: "Ada Quill", status: "sent", days: 13, space_id: 2, guarantee_cents: 60_000, expires: 2 },
  { performer_name: "Marlow & the Tides", status: "draft", days: 16, space_id: 1, guarantee_cents: 280_000 },
  // A year of shows, all of them settled.
  {
    performer_name: "Brass Tides",
    status: "contracted",
    days: -40,
    event_id: 111,
    space_id: 1,
    guarantee_cents: 150_000,
    capacity: 250,
    ticket_price_cents: 1600,
    agency_fee_percent: 10,
    agent_name: "Nadia Brandt",
  },
  {
    performer_name: "Ottoline Grey",
    status: "accepted",
    days: -131,
    event_id: 112,
    space_id: 2,
    deal_kind: "versus",
    guarantee_cents: 90_000,
    backend_percent: 80,
    backend_basis: "gross",
    capacity: 120,
    ticket_price_cents: 2200,
  },
  {
    performer_name: "The Velvet Foxes",
    status: "contracted",
    days: -177,
    event_id: 113,
    space_id: 1,
    deal_kind: "plus",
    guarantee_cents: 320_000,
    backend_percent: 60,
    backend_basis: "net",
    capacity: 450,
    ticket_price_cents: 2000,
    hospitality: "Hot meals for seven, two dressing rooms",
    deposit_percent: 50,
    deposit_due_on: -191,
    balance_due_on: -177,
  },
  {
    performer_name: "Night Ferry",
    status: "contracted",
    days: -238,
    event_id: 114,
    space_id: 1,
    guarantee_cents: 60_000,
    buyout_cents: 12_000,
    capacity: 250,
    ticket_price_cents: 1400,
  },
  {
    performer_name: "The Velvet Foxes",
    status: "contracted",
    days: -289,
    event_id: 115,
    space_id: 1,
    deal_kind: "versus",
    guarantee_cents: 250_000,
    backend_percent: 70,
    backend_basis: "net",
    capacity: 250,
    ticket_price_cents: 1800,
  },
  {
    performer_name: "Marlow & the Tides",
    status: "accepted",
    days: -336,
    event_id: 116,
    space_id: 2,
    deal_kind: "percentage",
    backend_percent: 75,
    backend_basis: "net",
    capacity: 120,
    ticket_price_cents: 1900,
  },
  { performer_name: "Night Ferry", status: "declined", days: -110, space_id: 2, guarantee_cents: 45_000 },
];

/** To the acts that are booked from the start. */
const offersToActs = (world: World): OfferRow[] =>
  dealsOf(world).map((deal) => {
    const at = toIso(world.startedAt.getTime() - 40 * DAY);
    const status = deal.has("signed") ? "contracted" : deal.has("accepted") ? "accepted" : "sent";
    const event = world.events.find(deal.eventId);
    const entry = { at, actor_kind: "person", actor_name: "Mara Lindqvist" };
    return {
      ...offerFields,
      id: String(500 + Number(deal.actId)),
      brandId: event?.ownerId ?? "",
      event_id: Number(deal.eventId),
      talent_booking_id: Number(deal.actId),
      performer_name: deal.name,
      status,
      show_date: deal.balanceDue,
      currency: deal.currency,
      guarantee_cents: deal.fee,
      deposit_cents: deal.deposit,
      deposit_due_on: deal.depositDue,
      balance_due_on: deal.balanceDue,
      hospitality: `4 guest list places, ${Math.ceil(deal.party / 2)} rooms, 2 meals a person each day`,
      agent_name: deal.agent,
      agent_email: deal.agentEmail,
      sent_at: at,
      reply_suggestion: null,
      history: [
        { ...entry, id: 1, kind: "created" },
        { ...entry, id: 2, kind: status },
      ],
      version: 1,
    };
  });

export const venueOffers = table<OfferRow>((world) => {
  const today = +world.startedAt;
  const day = (days: number | undefined) => (days === undefined ? null : toApiDay(today + days * DAY));
  const own = sketches.map(({ days, expires, deposit_due_on, balance_due_on, ...sketch }, place) => {
    const sentAt = toIso(today + (days > 0 ? -8 : days - 30) * DAY);
    const entry = { at: sentAt, actor_kind: "person", actor_name: "Mara Lindqvist" };
    return {
      ...offerFields,
      id: String(place + 1),
      brandId: "10",
      show_date: day(days),
      show_end_date: day(days),
      expires_on: day(expires),
      talent_booking_id: null,
      reply_suggestion: null,
      deposit_due_on: day(deposit_due_on),
      balance_due_on: day(balance_due_on),
      sent_at: sketch.status === "draft" ? null : sentAt,
      history: [
        { ...entry, id: 1, kind: "created" as const },
        ...(sketch.status === "draft" ? [] : [{ ...entry, id: 2, kind: sketch.status }]),
      ],
      version: 1,
      ...sketch,
    };
  });
  return [...own, ...offersToActs(world)];
});

/** Those of an event, for its workspace. */
export const offersAt = (world: World, eventId: string): OfferRow[] =>
  venueOffers(world).all(({ event_id }) => event_id === Number(eventId));

/** The agreed ones of an event. An act has one deal: the chosen one, or else the latest. */
export function dealsAt(world: World, eventId: string, chosen?: OfferRow): OfferRow[] {
  const agreed = offersAt(world, eventId).filter((offer) => isAgreed(offer) && offer !== chosen);
  const byAct = [...agreed, ...(chosen ? [chosen] : [])].map(
    (offer) => [offer.talent_booking_id ?? `offer ${offer.id}`, offer] as const,
  );
  return [...new Map(byAct).values()];
}

/** The latest offer to an act. */
export const offerTo = (world: World, bookingId: string | number | null): OfferRow | undefined =>
  bookingId === null
    ? undefined
    : venueOffers(world)
        .all(({ talent_booking_id }) => talent_booking_id === Number(bookingId))
        .at(-1);

/** What has happened to an offer, with this. */
export const withEntry = (
  world: World,
  { history }: Pick<OfferRow, "history">,
  kind: OfferEntry["kind"],
  user?: UserRow,
) => [
  ...history,
  {
    id: history.length + 1,
    kind,
    at: toIso(world.now()),
    actor_kind: user ? "person" : "system",
    actor_name: user ? nameOf(user) : null,
  },
];

/** The workspace of the offer's event hears of it. */
export function announceOffer(world: World, offer: OfferRow, user?: UserRow): void {
  if (offer.event_id === null) return;
  const at = toIso(world.now());
  const { brandId: _, ...row } = offer;
  announce(
    world,
    "offer",
    { after: { ...row, eventId: String(offer.event_id), created_at: at, updated_at: at } },
    user,
  );
}

type NewOffer = Partial<OfferRow> & Pick<OfferRow, "brandId" | "performer_name">;

export function makeOffer(world: World, values: NewOffer, user?: UserRow): OfferRow {
  const history = withEntry(world, { history: [] }, "created", user);
  const fresh = { status: "draft" as const, talent_booking_id: null, reply_suggestion: null, sent_at: null };
  const offer = venueOffers(world).create({ ...offerFields, ...fresh, history, version: 1, ...values });
  announceOffer(world, offer, user);
  return offer;
}

/** For what changes in an offer without a request of the brand's own pages. */
export function changeOffer(world: World, offer: OfferRow, values: Partial<OfferRow>, user?: UserRow): void {
  const { status } = values;
  const history = status && status !== offer.status ? withEntry(world, offer, status, user) : offer.history;
  venueOffers(world).change(offer.id, { ...values, history, version: offer.version + 1 });
  announceOffer(world, offer, user);
}
