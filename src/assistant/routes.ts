import type { AppRoute } from "@/kernel/frame/route";

export const assistantRoutes: AppRoute[] = [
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
