import type { AppRoute } from "@/kernel/frame/route";
import { tokenPage } from "./token-page";

export const portalTokenRoutes: AppRoute[] = [
  tokenPage("approver", {
    catalogues: ["eventApproverLink", "eventApprovals"],
    page: async () => (await import("./approver/ApproverLinkPage")).ApproverLinkPage,
  }),
  tokenPage("review", {
    catalogues: ["eventApplications"],
    page: async () => (await import("./review/ReviewLinkPage")).ReviewLinkPage,
  }),
  tokenPage("contract", {
    catalogues: ["eventContracts"],
    page: async () => (await import("./contract/ContractSignRoutePage")).ContractSignRoutePage,
  }),
  tokenPage("advance", {
    catalogues: ["eventAdvancing", "eventAdvancePlan", "eventContracts"],
    page: async () => (await import("./advance/AdvancePortalPage")).AdvancePortalPage,
  }),
  tokenPage("pack", {
    catalogues: ["eventDocumentPacks", "eventShowDay", "eventRunningOrder", "eventSmallItems"],
    page: async () => (await import("./pack/PackLinkPage")).PackLinkPage,
  }),
  tokenPage("site-map", {
    catalogues: ["eventSitePlan", "eventSiteMap"],
    page: async () => (await import("./maps/SiteMapLinkPage")).SiteMapLinkPage,
  }),
];
