import type { AppRoute } from "@/kernel/frame/route";
import { conciergeRoutes } from "./concierge/routes";

export const assistantRoutes: AppRoute[] = [
  ...conciergeRoutes,
  {
    path: "/brand/:id/onboarding",
    right: "brand.manage",
    catalogues: ["agent"],
    page: async () => (await import("./onboarding/OnboardingStudioPage")).OnboardingStudioPage,
  },
  {
    path: "/agent/claim",
    for: "everyone",
    catalogues: ["auth", "agentAccess"],
    page: async () => (await import("./claim/AgentClaimPage")).AgentClaimPage,
    sample: { unlinked: true },
  },
];
