/*
 * Reads an event's sponsors and the ticket types that carry them into one checked form for the
 * app. The query fetches the answer, EventSponsorList parses it, and EventSponsor shapes each
 * entry on the way, filling gaps with defaults. Sorting comes last, on entries that are already
 * parsed.
 */
import { queryOptions } from "@tanstack/react-query";
import { anyRecord } from "@/kernel/api/fallback-fields";
import { apiClient } from "@/kernel/api/api-client";
import { readRecord } from "@/kernel/api/loose-values";
import { field, id, list, number, parse, readAnswer, record, text, type Infer } from "@/kernel/api/record";

/** Whether a sponsor shows nowhere, whatever else is chosen for it. */
export const isHiddenSponsor = ({ status }: { status: string }): boolean =>
  ["hidden", "declined", "cancelled", "archived"].includes(status);

/**
 * Strict on purpose of the comparison: true and the number 1 are on, while "1" and other truthy
 * values are off.
 */
const isOn = field((value) => value === true || value === 1);

const SentSponsor = record({
  id: text,
  sponsorName: text,
  tier: text,
  status: text,
  version: number,
  logoUrl: text,
  displayLogoUrl: text,
  websiteUrl: text,
  showOnTickets: isOn,
  showOnEventPage: isOn,
  displayOrder: number,
});

const EventSponsor = field((value) => {
  const { sponsorName, ...sent } = parse(SentSponsor, readRecord(value));
  // The sent fields are spread first so that the defaults below replace them. A version of 0
  // becomes 1, and an empty logo address becomes null.
  return {
    ...sent,
    name: sponsorName,
    tier: sent.tier || "partner",
    version: sent.version || 1,
    displayLogoUrl: sent.displayLogoUrl || null,
    hidden: isHiddenSponsor(sent),
  };
});
export type EventSponsor = Infer<typeof EventSponsor>;

/** A ticket type, with the sponsors that it carries beside those on every ticket. */
const SponsoredTicketType = record({ id, name: text, sponsorIds: list(id) });
export type SponsoredTicketType = Infer<typeof SponsoredTicketType>;

const SentList = record({
  eventId: text,
  sponsors: list(EventSponsor),
  ticketTypes: list(SponsoredTicketType),
  limits: anyRecord,
});

export const EventSponsorList = field((value) => {
  const { sponsors, limits, ...sent } = parse(SentList, value);
  // The sort is stable, so sponsors with equal displayOrder stay as they were sent.
  const inOrder = sponsors.toSorted((one, other) => one.displayOrder - other.displayOrder);
  // A limit of 0 gives 100 too, just like one that is missing.
  return { ...sent, sponsors: inOrder, shownLimit: parse(number, limits.shown) || 100 };
});
export type EventSponsorList = Infer<typeof EventSponsorList>;

export const sponsorShowcasePath = (eventId: string): string => `events/${eventId}/sponsor-showcase`;

export const sponsorShowcaseQueryKey = (eventId: string) => ["website-builder", "event-sponsors", eventId];

export const eventSponsorsQuery = (eventId: string) =>
  queryOptions({
    queryKey: sponsorShowcaseQueryKey(eventId),
    queryFn: async ({ signal }) =>
      readAnswer(EventSponsorList, await apiClient.get(sponsorShowcasePath(eventId), { signal })),
  });
