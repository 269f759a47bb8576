/*
 * Reduces a tour to its editable values, with empty defaults for a new one, and checks a web
 * address.
 */
import type { Tour } from "@/kernel/brands/brand";

export type TourValues = Pick<Tour, "displayName" | "slug" | "description" | "bannerURL" | "backgroundURL" | "events">;

export function tourValuesOf(tour?: Tour): TourValues {
  const { displayName = "", slug = "", description = "", bannerURL = "", backgroundURL = "", events = [] } = tour ?? {};
  return { displayName, slug, description, bannerURL, backgroundURL, events };
}

export function slugProblem(slug: string, tours: Pick<Tour, "id" | "slug">[], ownId?: string) {
  // An empty slug passes, and the comparison below respects case: "Other" is free beside "other".
  if (!/^[\w-]*$/.test(slug)) return "slugInvalidChars";
  return tours.some((tour) => tour.id !== ownId && tour.slug === slug) ? "slugAlreadyTaken" : undefined;
}
