import { getEventRolePermissions } from "@/kernel/roles/event-permissions";
import { isStaffUser } from "@/kernel/roles/roles";
import type { SessionUser } from "@/kernel/session/session-user";
import { slugify } from "@/kit/values/slug";
import type { Event } from "@/kernel/events/event";

/** The wizard asks for a venue and for dates, which online and imported events don't take from it. */
export const fitsWizard = (event: Event): boolean => !!event.flagDraft && !event.isOnlineEvent && !event.isPlxEvent;

export const mayContinueDraft = (event: Event, user: SessionUser | null): boolean =>
  getEventRolePermissions(event.self?.role).isAdminOrOwner || isStaffUser(user);

/** Whether a form stays open at an address. Once its event exists, an address that names no step begins another. */
export function staysOpenAt(address: URLSearchParams, eventId: string): boolean {
  const named = address.get("eventId");
  return named ? named === eventId : !eventId || address.has("step");
}

export const wizardPathOf = (event: Event): string => `/events/new?eventId=${encodeURIComponent(event.id)}`;

/** A draft saved without a name got a stand-in, and a link made of it: neither is meant for buyers. */
export function withoutStandInName(event: Event, standIn: string): Event {
  if (event.displayName !== standIn) return event;
  const slug = event.slug?.startsWith(slugify(standIn)) ? "" : event.slug;
  return { ...event, displayName: "", shortName: "", slug };
}
