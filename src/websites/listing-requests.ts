/*
 * Reads the requests that websites have made to list a brand's events, and posts the brand's
 * answer to one of them. The list and the answer are built on the same path, so a decision
 * refreshes the list that it was taken from.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { id, moment, oneOf, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { useWrite } from "@/kernel/form/useWrite";

/** A website's request to list another brand's events. */
export const BrandListing = record({
  id,
  status: oneOf("other", "pending", "active", "declined", "revoked", "cancelled"),
  requestingBrand: record({ name: text }),
  /** Whose events are asked for. */
  brand: record({ id: text, name: text }),
  site: record({ name: text }),
  note: text,
  createdAt: moment,
  /** These three tell of the answer, the stop or the withdrawal, whichever came last. */
  reason: text,
  decidedAt: moment,
  decidedBy: text,
});
export type BrandListing = Infer<typeof BrandListing>;

/**
 * Each word serves as the last part of the request's path and as the key of its toast: "approve"
 * posts to ".../approve" and shows `toasts.approve`. A further decision needs both.
 */
export type ListingDecision = "approve" | "decline" | "revoke";

const requestsPath = (brandId: string) => `brands/${brandId}/listing-requests`;

export const listingRequestsQuery = (brandId: string) => listQuery({ path: requestsPath(brandId), of: BrandListing });

/**
 * Returns a function, so that the hook is called once and names can then be looked up inside
 * callbacks. An empty name also gets the fallback, because of `||`.
 */
export function useRequesterName(): (listing: BrandListing) => string {
  const { t } = useTranslation("websiteBuilder");
  return ({ requestingBrand }) => requestingBrand.name || t("otherBrands.unnamedBrand");
}

/** Answers a request to list the events of this brand. */
export function useListingRequestDecision(brandId: string) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "listingRequests" });
  const nameOf = useRequesterName();
  const decide = useWrite({
    write: (answer: { listing: BrandListing; decision: ListingDecision; reason: string }, attempt) => {
      const { listing, decision, reason } = answer;
      // The reason goes along with each kind of decision, also when it is empty.
      return apiClient.post(`${requestsPath(brandId)}/${listing.id}/${decision}`, { reason }, attempt);
    },
    refreshes: { path: requestsPath(brandId) },
    // The name comes from the listing that was passed in, so the toast doesn't depend on what the
    // server answers.
    success: (_answer, { listing, decision }) => t(`toasts.${decision}`, { brand: nameOf(listing) }),
    failure: t("errors.decideFailed"),
  });
  return { decide };
}
