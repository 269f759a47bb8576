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

export type OfferRow = typeof offerFields & {
  id: string;
  brandId: string;
  status: OfferStatus;
  /** Null for a draft. */
  sent_at: Text;
  version: number;
};

type Sketch = Pick<OfferRow, "performer_name" | "status"> & Partial<OfferRow> & { days: number; expires?: number };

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
];

export const venueOffers = table<OfferRow>(({ startedAt }) => {
  const day = (days: number) => toApiDay(+startedAt + days * DAY);
  return sketches.map(({ days, expires, ...sketch }, place) => ({
    ...offerFields,
    id: String(place + 1),
    brandId: "10",
    show_date: day(days),
    show_end_date: day(days),
    expires_on: expires === undefined ? null : day(expires),
    sent_at: sketch.status === "draft" ? null : toIso(+startedAt - 8 * DAY),
    version: 1,
    ...sketch,
  }));
});
