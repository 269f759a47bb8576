import type { Event } from "./event";

/** An event of the lists and cards: what the server sends of it, with the marks that only lists carry. */
export interface EventListItem extends Event {
  poster?: string | null;
  isPlxEvent?: boolean;
  /** Pinned for the user without their doing. */
  defaultPinned?: boolean;
  /** Keeps its place in the brand's grid although it is pinned. */
  skipSort?: boolean;
  /** The section of the event's pages that the user opened last. */
  lastSection?: string;
  roles?: { product_id: string; product_name: string; role?: string; manufacturer_id: string }[];
}

export function toListItem(event: Event): EventListItem {
  const { id, displayName, self, owner, venue = null } = event;
  const role = { product_id: id, product_name: displayName, role: self?.role, manufacturer_id: owner.id };
  return { ...event, venue, roles: [role] };
}
