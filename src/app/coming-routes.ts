import { matchPath } from "react-router";
import type { AppRoute } from "@/kernel/frame/route";
import type { Right } from "@/kernel/roles/rights";

// The pages that menus and links lead to and the dashboard doesn't have yet, with their rights. Each stands for
// everything below it too. An area's own route takes a page's place by itself.
const COMING: Record<string, Record<string, Right>> = {
  "": {
    "travel-earnings": "staff.reports",
    "travel-commission-statements": "staff.statements",
  },
  "/event/:id": {
    site: "event.manage",
    accommodation: "event.manage",
    management: "event.workspace",
    travel: "event.travel",
  },
  "/brand/:id": {
    "travel-payouts": "brand.travelPayouts",
    websites: "brand.manage",
  },
};

const serves = ({ path }: AppRoute, base: string, name: string) =>
  path.includes(`/${name}`) && !!matchPath(path, `${base}/${name}`);

/** The routes that stand in for pages which none of the real routes serves. */
export function comingRoutes(real: AppRoute[]): AppRoute[] {
  const page = async () => (await import("@/kernel/frame/ComingPage")).ComingPage;
  return Object.entries(COMING).flatMap(([base, rights]) =>
    Object.entries(rights)
      .filter(([name]) => !real.some((route) => serves(route, base, name)))
      .map(([name, right]): AppRoute => ({ path: `${base}/${name}/*`, right, page })),
  );
}
