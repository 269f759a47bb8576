import type { EventListItem } from "@/kernel/events/event-list-item";
import { Roles } from "@/kernel/roles/roles";
import type { SessionUser } from "@/kernel/session/session-user";

export interface GridSizing {
  minCardWidth: number;
  gridGap: number;
  maxEventsPerRow: number;
  showSingleRowOnly?: boolean;
  singleColumnVisibleLimit?: number;
  twoColumnVisibleLimit?: number;
}

/** The columns of a home grid of this width, and the most cards that it shows. */
export function calculateEventsPerRow(width: number, sizing: GridSizing): { columns: number; visible: number } {
  const { minCardWidth, gridGap, maxEventsPerRow } = sizing;
  const fit = Math.floor((width + gridGap) / (minCardWidth + gridGap));
  const columns = Math.max(1, Math.min(fit, maxEventsPerRow));
  if (sizing.showSingleRowOnly) return { columns, visible: Math.max(2, columns) };
  const limit = [sizing.singleColumnVisibleLimit, sizing.twoColumnVisibleLimit][columns - 1];
  return { columns, visible: limit ?? columns * 3 };
}

/** Events that aren't published are on the home only for those who can do something about it. */
export const isShownOnHome = (event: EventListItem, user: SessionUser | null): boolean =>
  event.status === "published" ||
  event.self?.role === "admin" ||
  event.self?.role === "owner" ||
  Roles.is_ks_support(user?.ksRole);
