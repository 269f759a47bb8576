/*
 * Holds the event types on offer and turns them into translated choices for a select, in the order
 * of the list.
 */
import type { TFunction } from "i18next";

export const EVENT_TYPES = [
  "concert",
  "clubShow",
  "stadiumShow",
  "comedyShow",
  "festival",
  "conference",
  "technologyEvent",
  "convention",
  "filmFestival",
  "filmScreening",
  "beerFestival",
  "wineFestival",
  "foodFestival",
  "culinaryEvent",
  "businessEvent",
  "corporateEvent",
  "sportsEvent",
  "esportsTournament",
  "gamingEvent",
  "communityEvent",
  "outdoorEvent",
  "privateEvent",
  "driveInEvent",
] as const;

export type EventType = (typeof EVENT_TYPES)[number];

/**
 * Takes any text, not just an EventType: one without a translation is shown as it is, through
 * defaultValue.
 */
export const eventTypeLabel = (type: string, t: TFunction): string =>
  t(`events:eventTaxonomy.eventType_${type}`, { defaultValue: type });

export const eventTypeOptions = (t: TFunction): { value: EventType; label: string }[] =>
  EVENT_TYPES.map((value) => ({ value, label: eventTypeLabel(value, t) }));
