import type { Brand, Tour } from "../brands/brand";
import type { Event } from "../events/event";
import type { SessionUser } from "../session/session-user";
import { isStaffUser, Roles } from "./roles";

/** A user, and the event, brand or tour on which their standing counts. */
export interface Viewer {
  user: SessionUser;
  event?: Event | null;
  brand?: Brand | null;
  tour?: Tour | null;
}

type Rule = (viewer: Viewer) => boolean;

const RIGHTS = {
  signedIn: () => true,
  staff: ({ user }) => isStaffUser(user),
  "event.view": ({ event }) => !!event,
  "event.manage": ({ event, user }) =>
    event?.self?.role ? ["owner", "admin"].includes(event.self.role) : isStaffUser(user),
  "event.notes": ({ user }) => Roles.is_ks_support(user.ksRole),
  "brand.view": ({ brand }) => !!brand,
} satisfies Record<string, Rule>;

export type Right = keyof typeof RIGHTS;

export const may = (viewer: Viewer, right: Right): boolean => RIGHTS[right](viewer);
