import type { AppRoute } from "@/kernel/frame/route";
import type { LinkPage } from "@/kernel/link-pages";
import { readLinkAhead } from "./token-link";

type TokenRoute = Pick<AppRoute, "page" | "catalogues" | "sample">;

/**
 * The route of a page that a link opens, `/<kind>/:token`, for an area's `token-routes.ts`. The local API's makeDemoLinks
 * gives it a link to open.
 */
export const tokenPage = (kind: LinkPage, route: TokenRoute): AppRoute => ({
  path: `/${kind}/:token`,
  for: "everyone",
  options: { skipSessionFetch: true },
  prefetch: async (token) => readLinkAhead(kind, token),
  ...route,
  sample: {
    params: { token: "demo" },
    as: "visitor",
    unlinked: true,
    views: ["ended", "stopped", "cut-off"].map((token) => ({ params: { token } })),
    ...route.sample,
  },
});
