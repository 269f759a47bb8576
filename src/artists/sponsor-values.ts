/*
 * Builds a tidied copy of a sponsor and leaves the one passed in untouched; deliverables whose
 * label is blank are dropped, and a logo address that can't be read is kept as typed, only
 * trimmed.
 */
import { completeAddress, readWebAddress } from "@/kit/values/web-address";
import type { SponsorRecord } from "@/site/sponsors";

/**
 * Null, empty and blank text all end as null: "  " trims to "", which || replaces and ?? would
 * keep.
 */
const trimmed = (text: string | null) => text?.trim() || null;

/** The sponsor as it is saved: without blanks, and with a currency only where there is an amount. */
export const cleanSponsor = (sponsor: SponsorRecord): SponsorRecord => ({
  ...sponsor,
  sponsorName: sponsor.sponsorName.trim(),
  legalBusinessName: trimmed(sponsor.legalBusinessName),
  amountCurrency: sponsor.amountCents === null && sponsor.inKindValueCents === null ? null : sponsor.amountCurrency,
  primaryContactName: trimmed(sponsor.primaryContactName),
  primaryContactEmail: trimmed(sponsor.primaryContactEmail),
  primaryContactPhone: trimmed(sponsor.primaryContactPhone),
  activationDeliverables: sponsor.activationDeliverables
    .map(({ label, notes, ...row }) => ({ ...row, label: label.trim(), notes: notes.trim() }))
    .filter(({ label }) => label),
  notes: trimmed(sponsor.notes),
  logoUrl: sponsor.logoUrl && (readWebAddress(sponsor.logoUrl) ?? sponsor.logoUrl.trim()),
  websiteUrl: sponsor.websiteUrl && completeAddress(sponsor.websiteUrl),
});
