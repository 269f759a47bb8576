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
];
