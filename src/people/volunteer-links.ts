import { apiClient } from "@/kernel/api/api-client";
import type { Attempt } from "@/kernel/form/useWrite";

interface SentLinks {
  /** Everybody who was accepted, unless named. */
  volunteerIds?: string[];
  /** Accepts them as it sends. */
  approve?: boolean;
  /** The event's usual words, unless given. */
  subject?: string;
  message?: string;
}

/** Emails volunteers the link to their own page, where they have none that works. */
export const sendVolunteerLinks = (eventId: string, { volunteerIds, ...sent }: SentLinks, attempt?: Attempt) =>
  apiClient.post(`event/${eventId}/volunteering/links`, { volunteer_ids: volunteerIds?.map(Number), ...sent }, attempt);
