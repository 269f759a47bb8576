/*
 * Lays out an event's name, dates, brand, venue, age limit and invitation rule as tiles, with a
 * text ready for most details that are missing. The values are worked out first, so that the
 * markup just picks between a value and its substitute. The caller's notices come in as
 * `children`, between the name and the tiles.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { isEventPast } from "@/kernel/events/event-time";
import { useFormat } from "@/kernel/format/useFormat";
import { formatRegion } from "@/kernel/places/countries";
import { formatAddress } from "@/kit/values/Address";
import { Icon, type IconName } from "@/kit/icons/Icon";
import { useSalesStart } from "../useSalesStart";

interface PublishEventSummaryProps {
  /**
   * `venueName` steps in when the venue itself has no name to show.
   */
  event: Event & { venueName?: string };
  /** What to know before publishing, below the event's name. */
  children?: ReactNode;
}

/** What buyers will see of an event, for a last look before it is published. */
export function PublishEventSummary({ event, children }: PublishEventSummaryProps) {
  const { t } = useTranslation("events", { keyPrefix: "publish" });
  const { t: common } = useTranslation();
  const format = useFormat();
  // The empty fallback matters: it is falsy, so a missing start of sales can fall through to
  // "immediately".
  const at = (date: string | undefined) => format.venueTime(date, { fallback: "" });
  const salesStart = useSalesStart(event);
  // A missing, unreadable or zero age becomes 0, which reads as open to all ages; "18" becomes 18.
  const age = Number(event.minimumAge) || 0;
  const country = formatRegion({ country: event.venue?.country });
  // The brand's country is filled in by itself, and alone leads nobody to the venue.
  const place = { ...event.venue, displayName: "", country: "" };
  // The first call only tests whether anything but the country is known. For a venue with just
  // "United Kingdom" it gives an empty text, and the tile says that there is no address; with the
  // city "Leeds" the second call gives "Leeds, United Kingdom".
  const address = formatAddress(place, "full") && formatAddress({ ...place, country }, "full");
  const isByInvitation = !!event.flagInvitationsOnly;

  // A past event gets a dash for its start of sales, since an empty start would otherwise read as
  // on sale immediately.
  return (
    <section className="tw:@container">
      <p className="tw:text-xs tw:font-semibold tw:text-accent">{t("eventName")}</p>
      <h3 className="tw:mb-3 tw:text-xl tw:font-semibold tw:tracking-tight tw:wrap-anywhere">{event.displayName}</h3>
      {children}
      <dl className="tw:grid tw:gap-2 tw:@min-[500px]:grid-cols-2">
        <Tile
          icon="ticket"
          title={t("ticketsOnSale")}
          value={isEventPast(event) ? "—" : at(salesStart) || t("immediately")}
          below={event.salesEndDate && t("salesEndAt", { date: at(event.salesEndDate) })}
        />
        <Tile
          icon="clock-2"
          title={t("eventStartsAt")}
          value={at(event.startDate)}
          below={event.endDate && t("endsAt", { date: at(event.endDate) })}
        />
        <Tile icon="building" title={t("brand")} value={event.owner.displayName || "-"} below={t("eventOrganizer")} />
        <Tile
          icon="location-pin"
          title={t("venue")}
          value={event.venue?.displayName || event.venueName || t("noVenueSpecified")}
          below={address || t("noAddressSpecified")}
        />
        <Tile
          icon="user"
          title={t("minimumAge")}
          value={age ? t("minimumAgeValue", { age }) : t("allAges")}
          below={age ? t("minimumAgeDescription", { age }) : t("anyAgeMayAttend")}
        />
        <Tile
          icon="lock"
          title={t("invitationRequired")}
          value={common(isByInvitation ? "yes" : "no")}
          below={t(isByInvitation ? "invitationRequiredDescription" : "noInvitationRequiredDescription")}
        />
      </dl>
    </section>
  );
}

/**
 * The icon is taken out of the flow and sits in the wide left padding, so the two must be changed
 * together. An empty `below` leaves no line behind.
 */
function Tile({ icon, title, value, below }: { icon: IconName; title: string; value: string; below?: string }) {
  return (
    <div className="tw:relative tw:rounded-card tw:bg-canvas tw:py-2.5 tw:pr-3 tw:pl-11 tw:wrap-anywhere">
      <dt className="tw:text-xs tw:text-ink-soft">
        <Icon name={icon} size={18} className="tw:absolute tw:top-3 tw:left-3.5 tw:text-ink-faint" />
        {title}
      </dt>
      <dd className="tw:font-medium">{value}</dd>
      {below && <dd className="tw:text-xs tw:text-ink-faint">{below}</dd>}
    </div>
  );
}
