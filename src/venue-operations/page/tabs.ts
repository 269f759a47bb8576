import type { ComponentType } from "react";
import { lazyPart } from "@/kit/lazy-part";

const panel = (load: () => Promise<ComponentType>) => lazyPart(async () => ({ default: await load() }));

/** In the order of their tabs; each panel's code comes once it is opened. */
export const VENUE_TABS = [
  { value: "calendar", Panel: panel(async () => (await import("../calendar/CalendarPanel")).CalendarPanel) },
  { value: "holds", Panel: panel(async () => (await import("../holds/HoldsPanel")).HoldsPanel) },
  { value: "offers", Panel: panel(async () => (await import("../offers/OffersPanel")).OffersPanel) },
  {
    value: "settlements",
    Panel: panel(async () => (await import("../settlements/SettlementsPanel")).SettlementsPanel),
  },
  { value: "contracts", Panel: panel(async () => (await import("../across-events/ContractsPanel")).ContractsPanel) },
  { value: "spaces", Panel: panel(async () => (await import("../spaces/SpacesPanel")).SpacesPanel) },
  { value: "people", Panel: panel(async () => (await import("../across-events/PeoplePanel")).PeoplePanel) },
  { value: "spend", Panel: panel(async () => (await import("../across-events/SpendPanel")).SpendPanel) },
] as const;
