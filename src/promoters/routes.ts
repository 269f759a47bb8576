/*
 * Declares the routes for commission, payouts, payees, applications and promoter insights. Team
 * pages go through `teamPage`, which turns one path into a route for each scope and derives both
 * the address and the required right from that scope. Pages outside the team area are written out
 * in full with their own rights. Each page is a function with a dynamic import, so its module is
 * loaded only when that function is called.
 */
import type { AppRoute } from "@/kernel/frame/route";

interface TeamPage extends Pick<AppRoute, "sample" | "catalogues"> {
  /**
   * Left out, the page gets two routes. With "event", a path of "commission/sign-off" yields just
   * "/event/:id/team/commission/sign-off", under the right "event.manage".
   */
  only?: "brand" | "event";
}

/** A page below the team page of a brand and of an event. */
const teamPage = (path: string, page: AppRoute["page"], { only, sample, catalogues = [] }: TeamPage = {}): AppRoute[] =>
  (only ? [only] : (["brand", "event"] as const)).map((scope) => ({
    path: `/${scope}/:id/team/${path}`,
    right: `${scope}.manage`,
    catalogues: ["promoterApplications", "promoterCommission", ...catalogues],
    page,
    sample,
  }));

export const promoterRoutes: AppRoute[] = [
  // Commission
  ...teamPage("commission/*", async () => (await import("./commission/CommissionPanel")).CommissionPanel, {
    sample: {
      unlinked: true,
      views: ["structures/2", "default", "promoters/3"].map((view) => ({ params: { "*": view } })),
    },
  }),

  // Payouts
  ...teamPage(
    "commission/payouts/:view?/:recordId?",
    async () => (await import("./payouts/PayoutsPanel")).PayoutsPanel,
    {
      only: "brand",
      sample: {
        views: [{ params: { view: "statements", recordId: "7003" } }, { params: { view: "events", recordId: "110" } }],
      },
    },
  ),
  ...teamPage("commission/sign-off", async () => (await import("./payouts/EventSignOffPage")).EventSignOffPage, {
    only: "event",
  }),

  // Payees
  ...teamPage(
    "commission/payouts/bank-details",
    async () => (await import("./payee/BankDetailsPage")).BankDetailsPage,
    {
      only: "brand",
      catalogues: ["banking", "vaultSca"],
    },
  ),
  {
    path: "/my-commission",
    right: "signedIn",
    catalogues: ["promoterCommission"],
    // The import gives the whole module, from which the named export is picked, so renaming the
    // component means changing this line too.
    page: async () => (await import("./payee/MyCommissionPage")).MyCommissionPage,
    sample: { as: "promoter" },
  },
  {
    path: "/my-commission/payout-details",
    right: "signedIn",
    catalogues: ["promoterCommission", "banking"],
    page: async () => (await import("./payee/PayoutDetailsPage")).MyCommissionPayoutDetailsPage,
    sample: { as: "promoter" },
  },
  {
    path: "/my-commission/payouts/:statementId?",
    right: "signedIn",
    catalogues: ["promoterCommission"],
    page: async () => (await import("./payee/MyPayoutsPage")).MyCommissionPayoutsPage,
    sample: { as: "promoter", views: [{ params: { statementId: "7001" } }] },
  },

  // Applications and insights
  ...teamPage("applications", async () => (await import("./applications/ApplicationsPage")).ApplicationsPage, {
    sample: { unlinked: true },
  }),
  {
    path: "/brand/:id/promoters",
    right: "brand.promoters",
    catalogues: ["brandPromoters", "promoterCommission", "events", "agent", "home"],
    page: async () => (await import("./insights/BrandPromotersPage")).BrandPromotersPage,
  },
];
