import type { AppRoute } from "@/kernel/frame/route";

interface TeamPage extends Pick<AppRoute, "sample" | "catalogues"> {
  only?: "brand" | "event";
}

/** A page below the team page of a brand and of an event. */
export const teamPage = (
  path: string,
  page: AppRoute["page"],
  { only, sample, catalogues = [] }: TeamPage = {},
): AppRoute[] =>
  (only ? [only] : (["brand", "event"] as const)).map((scope) => ({
    path: `/${scope}/:id/team/${path}`,
    right: `${scope}.manage`,
    catalogues: ["promoterApplications", "promoterCommission", ...catalogues],
    page,
    sample,
  }));

export const promoterRoutes: AppRoute[] = [
  // Commission

  // Payouts

  // Payees

  // Applications and insights
];
