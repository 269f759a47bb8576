/*
 * Shows the accommodation page of an event as a set of tabs, or a notice where the user lacks the
 * permission. Once that check passes, the event's properties are loaded a single time here and
 * handed down to the tabs that work on them. Until they arrive, the page shell has no tabs and
 * shows the state of the loading in their place.
 */
import { useQuery } from "@tanstack/react-query";
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useMay } from "@/kernel/roles/useMay";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { accommodationWalkthrough } from "@/kit/walkthrough/definitions/events";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { basePath, propertiesQuery, type Property } from "./accommodation";
import { AvailabilityTab } from "./AvailabilityTab";
import { BookingsTab } from "./BookingsTab";
import { ChargesTab } from "./ChargesTab";
import { GuestListTab } from "./GuestListTab";
import { PropertiesTab } from "./PropertiesTab";
import { RoomTypesTab } from "./RoomTypesTab";

/** Places to stay that are sold beside the tickets. */
export function EventAccommodation() {
  const { t } = useTranslation("accommodation");
  // The check stands before AccommodationTabs is mounted, so without the permission its properties
  // query and walkthrough do not start.
  if (useMay("event.accommodation")) return <AccommodationTabs />;
  return (
    <DashboardSectionShell title={t("page.title")}>
      <EmptyState iconName="building" title={t("notAvailable.title")} description={t("notAvailable.description")} />
    </DashboardSectionShell>
  );
}

function AccommodationTabs() {
  const { t } = useTranslation("accommodation");
  const { id: eventId, displayName: eventName } = useOpenEvent();
  const properties = useQuery(propertiesQuery(eventId));
  // Waits for the properties because the tabs, which carry one of the walkthrough's anchors, are
  // not on the page before then.
  useWalkthrough(accommodationWalkthrough, { enabled: properties.isSuccess });

  // Needs loaded properties, so the tabs inside can take the list as given and tell an empty one
  // from one still loading. The guest list gets none, as it asks by night across the event. The
  // value "properties" is also the end of the path that PropertyChoice links to, so the two must
  // change together.
  const tabsOf = (all: Property[]): { value: string; label: string; content: ReactNode }[] => [
    { value: "properties", label: t("tabs.properties"), content: <PropertiesTab properties={all} /> },
    { value: "room-types", label: t("tabs.roomTypes"), content: <RoomTypesTab properties={all} /> },
    { value: "availability", label: t("tabs.availability"), content: <AvailabilityTab properties={all} /> },
    { value: "charges", label: t("tabs.charges"), content: <ChargesTab properties={all} /> },
    { value: "bookings", label: t("tabs.bookings"), content: <BookingsTab properties={all} /> },
    { value: "guest-list", label: t("tabs.guestList"), content: <GuestListTab /> },
  ];

  // Both conditions look at the data and not at the query's status: with data there are tabs,
  // without it the LoadState. Its render function gives null because the tabs take over as soon as
  // there is something to show.
  return (
    <DashboardSectionShell
      title={t("page.title")}
      subtitle={eventName ? t("page.subtitleWithEvent", { eventName }) : t("page.subtitle")}
      tabs={properties.data && tabsOf(properties.data)}
      tabsPath={`/${basePath(eventId)}`}
      tabsWalkthroughId={accommodationWalkthrough.anchors.tabs}
    >
      {!properties.data && (
        <LoadState of={properties} failedTitle={t("errors.loadTitle")}>
          {() => null}
        </LoadState>
      )}
    </DashboardSectionShell>
  );
}
