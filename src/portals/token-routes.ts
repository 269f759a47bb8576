/*
 * Builds the table of routes whose pages open from a key in the address. tokenPage supplies the
 * path, the open access, the read-ahead and the sample links, and an entry adds its text
 * catalogues and a function that imports its page once it is called. Where the address names its
 * parameter differently, the tokenPage result is spread first and path and prefetch are set after
 * it, so that they replace what tokenPage made.
 */
import type { AppRoute } from "@/kernel/frame/route";
import { readLinkAhead } from "./token-link";
import { tokenPage } from "./token-page";

/**
 * tokenPage merges sample one level deep, over its own defaults. The organisation entry gives
 * views alone, so it keeps the token "demo", but its list of views replaces the default one as a
 * whole.
 */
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
  tokenPage("pass-photo", {
    catalogues: ["eventAccreditation"],
    page: async () => (await import("./pass-photo/PassPhotoPage")).PassPhotoPage,
  }),
  tokenPage("site-map", {
    catalogues: ["eventSitePlan", "eventSiteMap"],
    page: async () => (await import("./maps/SiteMapLinkPage")).SiteMapLinkPage,
  }),
  tokenPage("organisation", {
    catalogues: ["eventOrganisations"],
    page: async () => (await import("./organisation/OrganisationPortalPage")).OrganisationPortalPage,
    sample: {
      views: ["ended", "cut-off", "demo-supplier", "demo-exhibitor", "demo-sponsor"].map((token) => ({
        params: { token },
      })),
    },
  }),
  tokenPage("trader", {
    catalogues: ["eventVendors", "eventTraders", "eventSitePlan", "eventContracts"],
    page: async () => (await import("./traders/TraderPortalPage")).TraderPortalPage,
  }),
  {
    ...tokenPage("trade-application", {
      catalogues: ["eventVendors", "eventTraders"],
      page: async () => (await import("./traders/TradeApplicationPage")).TradeApplicationPage,
      sample: {
        params: { code: "demo" },
        views: ["ended", "stopped", "cut-off"].map((code) => ({ params: { code } })),
      },
    }),
    path: "/trade-application/:code",
    // The key comes from the second argument, by its name in the path. The answer is kept under
    // what linkPath makes, such as links/trade-application/demo, where a read of the same kind and
    // code without params picks it up.
    prefetch: async (_, { code = "" }) => readLinkAhead("trade-application", code),
  },
  tokenPage("my-shifts", {
    catalogues: ["eventPeople", "eventHours", "eventStaffDocuments", "eventFileRequests", "eventShowDay"],
    page: async () => (await import("./shifts/MyShiftsPage")).MyShiftsPage,
  }),
  tokenPage("volunteer", {
    catalogues: ["eventVolunteering", "eventPeople", "eventStaffDocuments", "eventFileRequests", "eventShowDay"],
    page: async () => (await import("./volunteers/VolunteerPortalPage")).VolunteerPortalPage,
  }),
  {
    ...tokenPage("volunteer-application", {
      catalogues: ["eventVolunteering"],
      page: async () => (await import("./volunteers/VolunteerApplyPage")).VolunteerApplyPage,
      sample: { params: { formKey: "demo" }, views: [{ params: { formKey: "last-summer" } }] },
    }),
    path: "/volunteer-application/:formKey/:inviteToken?",
    // readLinkAhead takes a single key and sends no params, so nothing is read ahead when the
    // address also carries an invite token.
    prefetch: async (_, { formKey = "", inviteToken }) => {
      if (!inviteToken) readLinkAhead("volunteer-application", formKey);
    },
  },
];
