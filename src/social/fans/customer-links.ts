/*
 * Builds the paths and requests that link a fan to a customer or take the link away.
 * `useLinkCustomer` wraps both in one write, while the bulk link calls `linkCustomer` itself; both
 * refresh the same reads, namely the fan list, the single fans and the inbox.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { useWrite } from "@/kernel/form/useWrite";
import { fanPath, fansPath } from "./fan-story";

interface CustomerLink {
  fanId: number;
  /** Null takes the link away. */
  customerId: number | null;
}

export const fanListPath = (brandId: string) => `brand/${brandId}/social/fans`;
const linkPath = (brandId: string, fanId: number) => `${fanPath(brandId, fanId)}/link-customer`;

/**
 * `options` carries the write's `attempt` when a single fan is linked; the bulk link leaves it
 * out.
 */
export const linkCustomer = (brandId: string, fanId: number, customerId: number, options?: object) =>
  apiClient.post(linkPath(brandId, fanId), { customer_id: customerId }, options);

/** What shows whose customer a fan is. */
export const readsOfLinks = (brandId: string) => ({
  path: [fanListPath(brandId), fansPath(brandId), `brand/${brandId}/social/inbox`],
});

/** Says which customer a fan is. Its words stand in the `socialFans` catalogue. */
export function useLinkCustomer(brandId: string) {
  const { t } = useTranslation("socialFans");
  return useWrite({
    // Linking and unlinking share one path and differ in the method: null sends a delete, a number
    // posts the customer id.
    write: ({ fanId, customerId }: CustomerLink, attempt) =>
      customerId === null
        ? apiClient.delete(linkPath(brandId, fanId), attempt)
        : linkCustomer(brandId, fanId, customerId, attempt),
    refreshes: readsOfLinks(brandId),
    success: (_, { customerId }) => t(customerId === null ? "toast.unlinked" : "toast.linked"),
    failure: t("toast.linkFailed"),
    // Only unlinking asks first. For a link this returns undefined, so there is no question to
    // show.
    confirm: ({ customerId }) =>
      customerId === null
        ? {
            title: t("unlink.title"),
            message: t("unlink.message"),
            confirmLabel: t("unlink.confirm"),
            cancelLabel: t("unlink.keep"),
            tone: "danger" as const,
          }
        : undefined,
  });
}
