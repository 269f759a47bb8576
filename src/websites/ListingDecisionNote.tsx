/*
 * Shows a short note on how a listing request was decided, with its reason, or nothing where there
 * is neither.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import type { BrandListing } from "./listing-requests";

/**
 * First halves of text keys: "revoked" gives "stoppedBy" with a name and "stoppedOn" without.
 */
const DEEDS: Partial<Record<BrandListing["status"], string>> = {
  active: "answered",
  declined: "answered",
  revoked: "stopped",
  cancelled: "withdrawn",
};

/** Who answered, stopped or withdrew a request, when, and why. */
export function ListingDecisionNote({ listing }: { listing: BrandListing }) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "listingDecision" });
  const format = useFormat();
  const { status, decidedAt, decidedBy: name, reason } = listing;
  // Needs both a date and a status named above; a reason can still show alone.
  const deed = decidedAt && DEEDS[status];
  if (!deed && !reason) return null;
  return (
    <div className="tw:text-sm tw:text-ink-soft">
      {deed && <p>{t(`${deed}${name ? "By" : "On"}`, { name, date: format.day(decidedAt) })}</p>}
      {reason && <p className="tw:whitespace-pre-line tw:wrap-anywhere">{t("reason", { reason })}</p>}
    </div>
  );
}
