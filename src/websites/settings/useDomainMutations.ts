/*
 * Gathers the writes that add, promote, verify and remove a website's addresses. Each hands its
 * input and the `attempt` from `useWrite` to the service, and all share one `refreshes`, which
 * covers the list of addresses and the website itself. Four of them report success with a fixed
 * message. Verifying picks its message from the answer, since a check that went through may still
 * find the address not ready.
 */
import { useTranslation } from "react-i18next";
import { useWrite } from "@/kernel/form/useWrite";
import { showToast } from "@/kit/popups/toast";
import { domainsPath, siteQuery } from "../sites/site-queries";
import type { SiteDomain } from "../sites/site-records";
import { WebsiteBuilderService } from "../sites/website-builder-service";
import { customDomainHttpsStep } from "./custom-domain-https";

/** What changes a website's addresses. The screen places the dialog of `deleteCustomDomain`. */
export function useDomainMutations(brandId: string, siteId: string) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "webAddress" });
  // The website names its primary address.
  const refreshes = { path: domainsPath(brandId, siteId), queryKey: siteQuery(brandId, siteId).queryKey };

  const addAddress = useWrite({
    /** Without a label the server picks one. */
    write: (label: string | undefined, attempt) =>
      WebsiteBuilderService.provisionSubdomain(brandId, siteId, label, attempt),
    refreshes,
    success: t("toasts.added"),
    failure: t("errors.addFailed"),
  });
  const setPrimary = useWrite({
    write: (domainId: string, attempt) => WebsiteBuilderService.setPrimaryDomain(brandId, siteId, domainId, attempt),
    refreshes,
    success: t("toasts.primarySet"),
    failure: t("errors.primaryFailed"),
  });
  const addCustomDomain = useWrite({
    write: (hostname: string, attempt) => WebsiteBuilderService.addCustomDomain(brandId, siteId, hostname, attempt),
    refreshes,
    success: t("custom.toasts.connected"),
    failure: t("custom.errors.connectFailed"),
  });
  // Has no `success` text: the request succeeding says nothing yet about the domain, so
  // `onSuccess` tells the outcome.
  const verifyDomain = useWrite({
    write: (domainId: string, attempt) => WebsiteBuilderService.verifyCustomDomain(brandId, siteId, domainId, attempt),
    refreshes,
    onSuccess({ domain, secure, ownershipVerified }) {
      // A step other than null means the domain is judged by its HTTPS, otherwise by its
      // ownership. This picks both the test and the family of messages below.
      const hasProgress = customDomainHttpsStep(domain) !== null;
      // `??` falls back to `domain.isVerified` only where the answer leaves `ownershipVerified`
      // out. An explicit `false` stands, even if the domain says it is verified.
      const isDone = hasProgress ? secure || domain.https?.secure : (ownershipVerified ?? domain.isVerified);
      const outcome = hasProgress
        ? `https.toasts.${isDone ? "secure" : "notYet"}`
        : `custom.toasts.${isDone ? "verified" : "notYet"}`;
      showToast(t(outcome), isDone ? "success" : "warning");
    },
    failure: t("custom.errors.verifyFailed"),
  });
  const deleteCustomDomain = useWrite({
    // Only `id` is sent. `isOnlyWay` comes from the caller to choose the wording of the
    // confirmation.
    write: ({ id }: SiteDomain & { isOnlyWay: boolean }, attempt) =>
      WebsiteBuilderService.deleteCustomDomain(brandId, siteId, id, attempt),
    confirm: ({ hostname, isOnlyWay }) => ({
      title: t("custom.removeTitle"),
      message: t(isOnlyWay ? "custom.removeOnlyConfirm" : "custom.removeConfirm", { hostname }),
      confirmLabel: t("custom.remove"),
      tone: "danger",
    }),
    refreshes,
    success: t("custom.toasts.removed"),
    failure: t("custom.errors.removeFailed"),
  });
  return { addAddress, setPrimary, addCustomDomain, verifyDomain, deleteCustomDomain };
}
