/*
 * Sets up the table of sponsors and the routes that edit it. The fields come in two layers:
 * `recordFields` is what the routes are given, while the table's rows also carry a place in the
 * order and a list of ticket types.
 */
import type { Api } from "../api.ts";
import { addCollection, noNumber, noText, workspaceTable, type WorkspaceRow } from "../workspace/collection.ts";
import { seedSponsors } from "./seed.ts";

const recordFields = {
  sponsor_name: "",
  legal_business_name: noText,
  tier: "other",
  status: "prospecting",
  amount_cents: noNumber,
  amount_currency: noText,
  in_kind_value_cents: noNumber,
  primary_contact_name: noText,
  primary_contact_email: noText,
  primary_contact_phone: noText,
  activation_deliverables: [] as { id?: string; label: string; status: string; notes?: string }[],
  logo_file_id: noNumber,
  notes: noText,
  logo_url: "",
  website_url: "",
  /** On the tickets of every type. */
  show_on_tickets: false,
  show_on_event_page: false,
};

/**
 * The two extra fields are not among those handed to `addCollection`, so a new sponsor gets them
 * from `onCreate`.
 */
export const sponsorFields = {
  ...recordFields,
  display_order: 0,
  /** The types whose tickets it is on in any case. */
  ticketTypeIds: [] as string[],
};

export type SponsorRow = WorkspaceRow & typeof sponsorFields;

export const sponsors = workspaceTable(sponsorFields, seedSponsors);

export const addSponsorRoutes = (api: Api) =>
  addCollection(api, {
    path: "sponsors",
    kind: "sponsor",
    section: "sponsors",
    table: sponsors,
    fields: recordFields,
    // A name of spaces counts as missing. The minus one below leaves the new row out of the count,
    // so an event's third sponsor gets 2.
    check: ({ sponsor_name }) => ({ sponsor_name: !sponsor_name.trim() && "Required" }),
    onCreate: ({ eventId }) => ({
      display_order: sponsors(api.world).all((row) => row.eventId === eventId).length - 1,
      ticketTypeIds: [],
    }),
  });
