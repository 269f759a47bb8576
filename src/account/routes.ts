/*
 * Declares the settings page for signed-in users and the page after a deletion for everyone; the
 * code of either is imported only when its page function is called.
 */
import type { AppRoute } from "@/kernel/frame/route";
import { ACCOUNT_DELETED } from "./settings/account";

export const accountRoutes: AppRoute[] = [
  {
    path: "/account",
    right: "signedIn",
    catalogues: ["auth", "brands", "agentAccess"],
    page: async () => (await import("./settings/AccountSettingsPage")).AccountSettingsPage,
  },
  {
    path: `/${ACCOUNT_DELETED}`,
    for: "everyone",
    catalogues: ["auth"],
    page: async () => (await import("./deletion/AccountDeletedPage")).AccountDeletedPage,
    sample: { as: "visitor", unlinked: true },
  },
];
