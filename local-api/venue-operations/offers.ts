import { DAY } from "../clock.ts";
import { table } from "../table.ts";
import { toApiDay, toIso } from "../times.ts";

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

export type OfferStatus = "draft" | "sent" | "accepted" | "contracted" | "declined" | "expired" | "withdrawn";

interface OfferEntry {
  id: number;
  /** A status that it came to, "created", or "terms" for a change to what was agreed. */
  kind: OfferStatus | "created" | "terms";
  at: string;
  /** "person" or "system". */
  actor_kind: string;
  actor_name: Text;
}

export type OfferRow = typeof offerFields & {
  id: string;
  brandId: string;
  status: OfferStatus;
  /** Null for a draft. */
  sent_at: Text;
  history: OfferEntry[];
  version: number;
};

/** The offers that a show can be settled with. */
export const isAgreed = ({ status }: Pick<OfferRow, "status">): boolean =>
  status === "accepted" || status === "contracted";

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

export const venueOffers = table<OfferRow>(({ startedAt }) => {
  const today = +startedAt;
  const day = (days: number | undefined) => (days === undefined ? null : toApiDay(today + days * DAY));
  return sketches.map(({ days, expires, deposit_due_on, balance_due_on, ...sketch }, place) => {
    const sentAt = toIso(today + (days > 0 ? -8 : days - 30) * DAY);
    const entry = { at: sentAt, actor_kind: "person", actor_name: "Mara Lindqvist" };
    return {
      ...offerFields,
      id: String(place + 1),
      brandId: "10",
      show_date: day(days),
      show_end_date: day(days),
      expires_on: day(expires),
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
});
