import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { listQuery } from "@/kernel/cache/queries";
import { useWrite } from "@/kernel/form/useWrite";
import { BrandListing } from "../listing-requests";
import { siteEventsPath, sitePath } from "../sites/site-queries";
import { SiteEvent } from "../sites/site-records";

const listingsPath = (brandId: string, siteId: string) => `${sitePath(brandId, siteId)}/brand-listings`;

/** The website's requests to list events of other brands. */
export const brandListingsQuery = (brandId: string, siteId: string) =>
  listQuery({ path: listingsPath(brandId, siteId), of: BrandListing });

/** The upcoming events of a brand that has agreed. */
export const brandListingEventsQuery = (brandId: string, siteId: string, listingId: string) =>
  listQuery({ path: `${listingsPath(brandId, siteId)}/${listingId}/events`, of: SiteEvent });

/** The brand is found by its id, or by the address of one of its events. */
type BrandListingRequest = ({ brand_id: number } | { event_url: string }) & { note: string };

export function useBrandListingMutations(brandId: string, siteId: string) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "otherBrands" });
  const path = listingsPath(brandId, siteId);
  const request = useWrite({
    write: (body: BrandListingRequest, attempt) => apiClient.post(path, body, attempt),
    refreshes: { path },
    success: t("toasts.asked"),
    failure: t("errors.saveFailed"),
  });
  /** Takes a request back, or ends the listing that it has led to. */
  const withdraw = useWrite({
    write: ({ id, status }: BrandListing, attempt) => apiClient.post(`${path}/${id}/withdraw`, { status }, attempt),
    confirm({ status, brand }) {
      const deed = status === "active" ? "stop" : "withdraw";
      const name = { brand: brand.name || t("unnamedBrand") };
      return {
        title: t(`${deed}Confirm.title`, name),
        message: t(`${deed}Confirm.body`),
        confirmLabel: t(deed),
        tone: "danger",
      };
    },
    // The events of a listing that ends leave the website.
    refreshes: ({ status }) => ({ path: status === "active" ? [path, siteEventsPath(brandId, siteId)] : path }),
    success: (_answer, { status }) => t(status === "active" ? "toasts.stopped" : "toasts.withdrawn"),
    failure: t("errors.saveFailed"),
  });
  return { request, withdraw };
}
