import type { Event, PartnerListing } from "@/kernel/events/event";
import { chosenKeys } from "./field-rules";

const orNull = (flags?: Record<string, boolean> | null) => (chosenKeys(flags ?? {}).length ? flags : null);

/** How the partner domain lists an event once these values are changed, as the `metadata` of a save. */
export function buildVlEventMetadata(changed: Partial<PartnerListing>, event: Partial<Event>) {
  const values: Partial<PartnerListing> = { rsvpUrl: event.rsvpUrl, ...event.vlEventMetadataObj, ...changed };
  return {
    eventGrade: values.eventGrade,
    isAccessFeatured: !!values.accessSubGroup,
    accessSubGroup: values.accessSubGroup || null,
    eventGenres: orNull(values.eventGenres),
    eventCategory: orNull(values.eventCategory),
    rsvpUrl: values.rsvpUrl,
    flagPrivate: values.flagPrivate ?? false,
    flagRecommended: values.flagRecommended ?? false,
    brief: values.brief,
    region: values.region,
    sendToVL: true,
  };
}
