import { isSame } from "@/kernel/form/form-values";
import { slugify } from "@/kit/values/slug";
import type { EventSeries, SeriesInput } from "./event-series-service";

export const seriesFormValues = (series?: EventSeries, eventIds: string[] = []) => ({
  name: series?.name ?? "",
  description: series?.description ?? "",
  nameContains: series?.matchRule.nameContains ?? "",
  nameStartsWith: series?.matchRule.nameStartsWith ?? "",
  isPublic: series?.isPublic ?? false,
  slug: series?.slug ?? "",
  eventIds,
  lockVersion: series?.lockVersion ?? 0,
});
export type SeriesFormValues = ReturnType<typeof seriesFormValues>;

/** The form has no field for the rule's venues: they stay as they are. Without a link, the server makes one of the name. */
export function toSeriesInput(values: SeriesFormValues, series?: EventSeries): SeriesInput & { name: string } {
  const slug = slugify(values.slug.trim());
  const matchRule = {
    nameContains: values.nameContains.trim() || null,
    nameStartsWith: values.nameStartsWith.trim() || null,
    venueIds: series?.matchRule.venueIds ?? [],
  };
  return {
    name: values.name,
    description: values.description.trim() || null,
    // The same one may have terms that only the server knows.
    ...(!isSame(matchRule, series?.matchRule) && { matchRule }),
    isPublic: values.isPublic,
    slug: slug || null,
    slugAuto: !slug,
  };
}

/** "Warehouse Sessions #12" is an edition of "Warehouse Sessions"; "" where nothing of the name is left. */
export function seriesNameFromEventName(eventName: string): string {
  const name = eventName
    .trim()
    .replaceAll(/\b(?:19|20)\d{2}\b/g, " ")
    .replaceAll(/\b(?:volume|vol\.?|part|edition|ed\.)\s*#?\d+/gi, " ")
    .replaceAll(/#\d+/g, " ")
    .replace(/\s+\d{1,3}$/, " ")
    .replaceAll(/\s+/g, " ")
    .replaceAll(/^[\s\-–—:|,.·]+|[\s\-–—:|,.·]+$/g, "");
  return name.length < 3 || !/\p{L}/u.test(name) ? "" : name;
}

export function seriesFormValuesFromEvent(eventName: string): Partial<SeriesFormValues> {
  const name = seriesNameFromEventName(eventName) || eventName.trim();
  return { name, nameContains: name };
}
