import { lazyPart } from "@/kit/lazy-part";

/** In the order of their tabs; each panel's code comes once it is opened. */
export const VENUE_TABS = [
  { value: "calendar", Panel: lazyPart(async () => (await import("../calendar/CalendarPanel")).CalendarPanel) },
  { value: "holds", Panel: lazyPart(async () => (await import("../holds/HoldsPanel")).HoldsPanel) },
  { value: "offers", Panel: lazyPart(async () => (await import("../offers/OffersPanel")).OffersPanel) },
  {
    value: "settlements",
    Panel: lazyPart(async () => (await import("../settlements/SettlementsPanel")).SettlementsPanel),
  },
  { value: "contracts", Panel: lazyPart(async () => (await import("../across-events/ContractsPanel")).ContractsPanel) },
  { value: "spaces", Panel: lazyPart(async () => (await import("../spaces/SpacesPanel")).SpacesPanel) },
  { value: "people", Panel: lazyPart(async () => (await import("../across-events/PeoplePanel")).PeoplePanel) },
  { value: "spend", Panel: lazyPart(async () => (await import("../across-events/SpendPanel")).SpendPanel) },
] as const;
