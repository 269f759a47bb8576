// How the hub's screens learn where they are mounted, and how others lend them pieces, without importing each other.
import { createContext, use, type ReactNode } from "react";

interface MessagingPaths {
  /** What the addresses of the hub's own pages start with. */
  basePath: string;
  /** The brand's hub, also from within an event's. */
  brandPath: string;
  event: { id: string; name: string; isCalledOff: boolean; isOver: boolean; hasTimeSlots: boolean } | null;
}

export const MessagingPathsContext = createContext<MessagingPaths | undefined>(undefined);
export const MessagingSlotsContext = createContext<{ mailchimp?: () => ReactNode }>({});

export function pathsOf(brandId: string, event: MessagingPaths["event"] = null): MessagingPaths {
  const brandPath = `/brand/${brandId}/messaging`;
  return { basePath: event ? `/event/${event.id}/messaging` : brandPath, brandPath, event };
}

export const useMessagingPaths = (brandId: string): MessagingPaths => use(MessagingPathsContext) ?? pathsOf(brandId);
export const useMessagingSlots = () => use(MessagingSlotsContext);
