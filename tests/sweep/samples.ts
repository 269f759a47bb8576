// Where and as whom the sweep opens a route.
import { generatePath } from "react-router";
import type { Brand, Tour } from "@/kernel/brands/brand";
import type { Event } from "@/kernel/events/event";
import type { AppRoute } from "@/kernel/frame/route";
import { may } from "@/kernel/roles/rights";
import { USERS } from "../../local-api/seed.ts";
import type { Role } from "../visitor.ts";

const SEEDED_IDS: Record<string, string> = { event: "101", brand: "10", tour: "20" };

export const addressOf = ({ path, sample }: AppRoute): string =>
  generatePath(path, { id: SEEDED_IDS[path.split("/")[1]!], ...sample?.params }) + (sample?.suffix ?? "");

export const roleOf = (route: AppRoute): Role => route.sample?.as ?? (route.for === "guests" ? "visitor" : "owner");

/** The route as it is usually opened, then once for each of its other views. */
export const viewsOf = (route: AppRoute): AppRoute[] => [
  route,
  ...(route.sample?.views ?? []).map((sample) => ({
    ...route,
    path: addressOf({ ...route, sample }),
    sample: { as: sample.as ?? route.sample?.as },
  })),
];

const WEAKEST = [
  ["doorStaff", "staff"],
  ["stats", "stats"],
] as const;

/** Somebody of the team who lacks the route's right; nobody where all of the team have it. */
export function refusedRoleOf({ right }: AppRoute): Role | undefined {
  if (!right) return undefined;
  const brand = { flagIntelligenceEnabled: true } as Brand;
  return WEAKEST.find(
    ([name, role]) => !may({ user: USERS[name], event: { self: { role } } as Event, brand, tour: {} as Tour }, right),
  )?.[0];
}
