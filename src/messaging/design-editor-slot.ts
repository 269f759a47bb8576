// How the hub's screens learn where they are mounted, and how others lend them pieces, without importing each other.
import { createContext, use, type ComponentType, type ReactNode } from "react";
import type { EmailDesignDocument } from "./design-document";

export interface MessagingPaths {
  /** What the addresses of the hub's own pages start with. */
  basePath: string;
  /** The brand's hub, also from within an event's. */
  brandPath: string;
  event: { id: string; name: string } | null;
}

export interface DesignEditorSlotProps {
  value: EmailDesignDocument | null;
  onChange: (document: EmailDesignDocument) => void;
  mode: "design" | "content";
  brandId: string;
  brandName?: string;
  readOnly?: boolean;
  purpose?: "marketing" | "service";
  design?: EmailDesignDocument | null;
  preheader?: string;
  onStartFromTemplate?: () => void;
  onAskOrin?: () => void;
}

export const MessagingPathsContext = createContext<MessagingPaths | undefined>(undefined);
export const MessagingSlotsContext = createContext<{ mailchimp?: () => ReactNode }>({});
export const DesignEditorContext = createContext<ComponentType<DesignEditorSlotProps> | null>(null);

export function pathsOf(brandId: string, event: MessagingPaths["event"] = null): MessagingPaths {
  const brandPath = `/brand/${brandId}/messaging`;
  return { basePath: event ? `/event/${event.id}/messaging` : brandPath, brandPath, event };
}

export const useMessagingPaths = (brandId: string): MessagingPaths => use(MessagingPathsContext) ?? pathsOf(brandId);
export const useMessagingSlots = () => use(MessagingSlotsContext);
export const useDesignEditorSlot = () => use(DesignEditorContext);
