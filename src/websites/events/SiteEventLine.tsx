import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import type { SiteEvent } from "../sites/site-records";
import { EventLine } from "./EventLine";

/** What an event is called on the website. */
export function useSiteEventName(): (event: SiteEvent) => string {
  const { t } = useTranslation("websiteBuilder");
  return ({ title, event }) => title || event.name || t("events.unnamed");
}

/** An event that the website lists, with whether its tickets can be bought. */
export function SiteEventLine({ event: listed, children }: { event: SiteEvent; children?: ReactNode }) {
  const { shopProductId: id, event, imageUrl } = listed;
  const line = {
    id,
    name: useSiteEventName()(listed),
    startsAt: event.startsAt,
    place: event.venueName,
    imageUrl: imageUrl || event.imageUrl,
  };
  const badge = <StatusBadge size="small" status={event.availability} texts="websiteBuilder:events.availability" />;
  return (
    <EventLine event={line} badge={badge}>
      {children}
    </EventLine>
  );
}
