/*
 * Reads sponsors from the server and turns an edited one back into the body of a write. The record
 * gives tier and status a fallback that is in the lists below, and the collection ties that shape
 * to its path, its label and the field names that are sent.
 */
import { textOr } from "@/kernel/api/fallback-fields";
import { flag, id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { toServerId } from "@/kernel/api/server-id";
import { collection } from "@/workspace/collection";

export const SPONSOR_TIERS = ["headline", "gold", "silver", "bronze", "media", "partner", "other"] as const;
export const SPONSOR_STATUSES = ["prospecting", "contacted", "negotiating", "confirmed", "declined"] as const;

/**
 * Tier and status are typed as plain text, not as members of the lists above, so code that looks
 * one up must allow for other values.
 */
const SponsorRecord = record({
  id,
  sponsorName: text,
  legalBusinessName: optional(text),
  tier: textOr("other"),
  status: textOr("prospecting"),
  amountCents: optional(number),
  amountCurrency: optional(text),
  inKindValueCents: optional(number),
  primaryContactName: optional(text),
  primaryContactEmail: optional(text),
  primaryContactPhone: optional(text),
  activationDeliverables: list(record({ id: text, label: text, status: textOr("pending"), notes: text })),
  logoFileId: optional(text),
  logoUrl: optional(text),
  websiteUrl: optional(text),
  showOnTickets: optional(flag),
  showOnEventPage: optional(flag),
  notes: optional(text),
  updatedAt: text,
  version: number,
});
export type SponsorRecord = Infer<typeof SponsorRecord>;

export const sponsors = collection({
  path: "sponsors",
  kind: "sponsor",
  of: SponsorRecord,
  // Four fields are taken out first because their null has to become undefined, which JSON leaves
  // out, whereas null would be sent. `??` keeps false and empty text, so a flag can still be
  // switched off. A deliverable's id and notes use `||`, so there empty text is dropped too. The
  // version and the time of the last update are not part of this body.
  toBody: ({ logoUrl, websiteUrl, showOnTickets, showOnEventPage, ...sponsor }) => ({
    sponsor_name: sponsor.sponsorName,
    legal_business_name: sponsor.legalBusinessName,
    tier: sponsor.tier,
    status: sponsor.status,
    amount_cents: sponsor.amountCents,
    amount_currency: sponsor.amountCurrency,
    in_kind_value_cents: sponsor.inKindValueCents,
    primary_contact_name: sponsor.primaryContactName,
    primary_contact_email: sponsor.primaryContactEmail,
    primary_contact_phone: sponsor.primaryContactPhone,
    activation_deliverables: sponsor.activationDeliverables.map(({ id, notes, ...deliverable }) => ({
      ...deliverable,
      id: id || undefined,
      notes: notes || undefined,
    })),
    logo_file_id: toServerId(sponsor.logoFileId),
    notes: sponsor.notes,
    // The event's sponsors page sets these too: whoever doesn't have them leaves them alone.
    logo_url: logoUrl ?? undefined,
    website_url: websiteUrl ?? undefined,
    show_on_tickets: showOnTickets ?? undefined,
    show_on_event_page: showOnEventPage ?? undefined,
  }),
  label: "eventManagement:records.sponsor",
  nameOf: ({ sponsorName }) => sponsorName,
});
