import type { EventListItem } from "@/kernel/events/event-list-item";

/** A published event of the user's own, far in the future, unless told otherwise. */
export const testEvent = (id: string, more: Partial<EventListItem> = {}): EventListItem => ({
  id,
  status: "published",
  displayName: `Event ${id}`,
  startDate: "2099-01-01 20:00:00",
  owner: { id: "10", displayName: "Lantern Hall" },
  self: { id: "1", role: "owner" },
  ...more,
});
