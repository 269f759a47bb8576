/*
 * Declares the home route, whose page and welcome prefetch are each imported only when they are
 * called for.
 */
import type { AppRoute } from "@/kernel/frame/route";

export const homeRoutes: AppRoute[] = [
  {
    path: "/",
    right: "signedIn",
    catalogues: ["home", "events"],
    page: async () => (await import("./page/HomePage")).HomePage,
    prefetch: async () => (await import("./welcome/usePersonalisedWelcome")).prefetchPersonalisedWelcome(),
  },
];
