/*
 * Shows the requests made to a brand as a card with a list, and lets the viewer decide on them. A
 * request's status picks its buttons through DECISIONS. Pressing one stores the listing and the
 * decision as the open question in ListingRequests, which then mounts the dialog. The dialog sends
 * the decision with its reason, and closing it clears the question.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { Card } from "@/kit/layout/Card";
import { NamedItem } from "@/kit/layout/NamedItem";
import { LoadState } from "@/kit/status/LoadState";
import {
  listingRequestsQuery,
  useListingRequestDecision,
  useRequesterName,
  type BrandListing,
  type ListingDecision,
} from "@/websites/listing-requests";
import { ListingDecisionNote } from "@/websites/ListingDecisionNote";

/**
 * Longest reason that the dialog takes. There need not be one, as the dialog is told that it isn't
 * required.
 */
const REASON_LIMIT = 500;

/**
 * Buttons appear in the order given here: "decline", then "approve" for a pending request. The map
 * is partial, so a status without an entry gives undefined and, through the optional chaining in
 * Request, no buttons.
 */
const DECISIONS: Partial<Record<BrandListing["status"], ListingDecision[]>> = {
  pending: ["decline", "approve"],
  active: ["revoke"],
};

interface Question {
  listing: BrandListing;
  decision: ListingDecision;
}

/**
 * The texts are looked up by decision: "revoke" reads dialog.revoke.title, dialog.revoke.body and
 * revoke under the prefix below. A further decision therefore needs those three translations too.
 */
function ListingDecisionDialog(props: Question & { brandId: string; onClose: () => void }) {
  const { brandId, listing, decision, onClose } = props;
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "listingRequests" });
  const brand = useRequesterName()(listing);
  // `decide` is called with the decision and also asked whether it is pending. While it is,
  // closing is ignored, so the dialog and the typed reason are still there if the write fails.
  const { decide } = useListingRequestDecision(brandId);
  return (
    <ReasonDialog
      title={t(`dialog.${decision}.title`, { brand })}
      body={t(`dialog.${decision}.body`)}
      label={t("dialog.reasonLabel")}
      hint={t("dialog.reasonHint")}
      required={false}
      maxLength={REASON_LIMIT}
      confirmLabel={t(decision)}
      tone={decision === "revoke" ? "danger" : "default"}
      onConfirm={(reason) => decide({ listing, decision, reason })}
      onClose={() => decide.isPending || onClose()}
    />
  );
}

/**
 * Pressing a button only reports the pair upward; nothing is written until the dialog is
 * confirmed.
 */
function Request({ listing, onAsk }: { listing: BrandListing; onAsk: (question: Question) => void }) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "listingRequests" });
  const format = useFormat();
  const brand = useRequesterName()(listing);
  const { status, site, note, createdAt } = listing;
  // Any status other than pending or active falls through to silver.
  const variant = status === "pending" ? "pending" : status === "active" ? "success" : "silver";
  return (
    <NamedItem
      as="li"
      aria-label={brand}
      className="tw:flex tw:flex-wrap tw:items-start tw:gap-3 tw:py-3 tw:first:pt-0 tw:last:pb-0"
    >
      <div className="tw:flex tw:min-w-0 tw:grow tw:basis-64 tw:flex-col tw:gap-1">
        <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
          <h3 className="tw:font-medium">{site.name ? t("fromSite", { brand, site: site.name }) : brand}</h3>
          <Badge size="small" variant={variant} text={t(`status.${status}`)} />
        </div>
        {createdAt && <p className="tw:text-sm tw:text-ink-soft">{t("askedOn", { date: format.day(createdAt) })}</p>}
        {note && (
          <p className="tw:text-sm tw:whitespace-pre-line tw:wrap-anywhere">
            <span className="tw:text-ink-soft">{t("theirNote", { brand })}</span> {note}
          </p>
        )}
        <ListingDecisionNote listing={listing} />
      </div>
      <div className="tw:flex tw:gap-2">
        {DECISIONS[status]?.map((decision) => (
          <Button key={decision} variant="tertiary" size="xs" onClick={() => onAsk({ listing, decision })}>
            {t(decision)}
          </Button>
        ))}
      </div>
    </NamedItem>
  );
}

/** Other brands' requests to list this brand's events; nothing where nobody has asked. */
export function ListingRequests({ brandId }: { brandId: string }) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "listingRequests" });
  const requests = useQuery(listingRequestsQuery(brandId));
  // Undefined means that no dialog is open. Holding the question above the list gives all rows one
  // dialog, and the listing in it stays as it was when the button was pressed.
  const [question, setQuestion] = useState<Question>();
  // Data is undefined while loading and has length 0 when nobody has asked, so both render
  // nothing. An error goes on to the card, where LoadState can report it.
  if (!requests.data?.length && !requests.isError) return null;
  return (
    <Card title={t("title")} subtitle={t("intro")}>
      <LoadState of={requests} failedTitle={t("loadError")}>
        {(listings) => (
          <ul className="tw:divide-y tw:divide-line">
            {listings.map((listing) => (
              <Request key={listing.id} listing={listing} onAsk={setQuestion} />
            ))}
          </ul>
        )}
      </LoadState>
      {question && <ListingDecisionDialog {...question} brandId={brandId} onClose={() => setQuestion(undefined)} />}
    </Card>
  );
}
