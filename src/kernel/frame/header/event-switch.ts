import { searchFor } from "@/kit/values/typed-search";
import type { EventListItem } from "../../events/event-list-item";
import { sortEventsForSwitcher } from "../../events/event-switcher";
import { getEventRolePermissions } from "../../roles/event-permissions";

/** The events with every typed word in their name, brand or id: coming ones from the next, then past ones from the last. */
export function findEvents(events: EventListItem[], search: string): EventListItem[] {
  const isFound = searchFor(search);
  return sortEventsForSwitcher(events).filter(({ displayName, owner, id }) =>
    isFound(`${displayName} ${owner.displayName} ${id}`),
  );
}

/** A section of the workspace is a page too. Below the menus' other pages stand records, which are the open event's own. */
export const workspaceSectionIn = (path: string): string | undefined =>
  /^\/event\/[^/]+\/management\/[^/]+/.exec(path)?.[0];

/** The same page of the other event where the user has as many rights there, else that event's first page. */
export function switchedPath(page: string, from: EventListItem | undefined, to: EventListItem): string {
  const role = to.self?.role;
  const keepsPage = role === from?.self?.role || getEventRolePermissions(role).isAdminOrOwner;
  return keepsPage ? page.replace(/^\/event\/[^/]+/, `/event/${to.id}`) : `/event/${to.id}`;
}
