/*
 * Shows events as a sortable table with a name, a date and a status for each, plus a pin button
 * and a menu. EventTable only describes the columns. The cells that need hooks of their own are
 * components, because the table's callbacks are plain functions. What a user may open or do with
 * an event comes from offerFor, which is asked for each row. The table starts with the latest
 * start date on top.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import type { EventListItem } from "@/kernel/events/event-list-item";
import { compareByStartDate } from "@/kernel/events/event-switcher";
import { isEventCancelled } from "@/kernel/events/event-time";
import { useFormat } from "@/kernel/format/useFormat";
import { formatAddress } from "@/kit/values/Address";
import { CustomContextMenu } from "@/kit/actions/CustomContextMenu";
import { tintOf } from "@/kit/event-card/card-event";
import { EventPosterImage } from "@/kit/event-card/EventPosterImage";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { compareNames } from "@/kit/values/compare-names";
import { useMenuOnlyActions } from "../cards/useMenuOnlyActions";
import { EventStatusBadge } from "../cards/EventStatusBadge";
import { PinButton } from "../cards/PinButton";
import type { EventCardOffer, OfferFor } from "../useEventActions";
import { usePoster } from "../usePoster";

/**
 * Kept outside the component so that the table gets the same function on every render.
 */
const idOf = ({ id }: EventListItem) => id;

/** All events in one table, which draws only the rows in sight. */
export function EventTable({ events, offerFor }: { events: readonly EventListItem[]; offerFor: OfferFor }) {
  const { t } = useTranslation("events");
  const format = useFormat();
  // Built anew on each render, as the cells depend on the language, the format and offerFor. The
  // key "startDate" is also named by the table's initial sort, so the two have to change together.
  const columns: DataTableColumn<EventListItem>[] = [
    {
      key: "displayName",
      title: t("list.columnName"),
      width: "minmax(240px, 1fr)",
      sortable: true,
      sortFn: (a, b) => compareNames(a.displayName, b.displayName),
      isMobileSummary: true,
      // Only the path is passed on; when the offer has none, the name is shown as plain text.
      render: (event) => <NameCell event={event} path={offerFor(event).path} />,
    },
    {
      key: "startDate",
      title: t("list.columnDate"),
      width: "180px",
      sortable: true,
      sortFn: compareByStartDate,
      isMobileSummary: true,
      // Sorting compares the events themselves, so the order doesn't depend on how this text is
      // written out.
      render: (event) => format.venueTime(event.startDate),
    },
    {
      key: "status",
      title: t("common:status"),
      width: "130px",
      isMobileSummary: true,
      render: (event) => <EventStatusBadge event={event} />,
    },
  ];
  return (
    <DataTable
      aria-label={t("list.events")}
      columns={columns}
      data={events}
      getRowId={idOf}
      getRowActions={(event) => [{ type: "node", content: <ActionsCell event={event} offer={offerFor(event)} /> }]}
      actionsWidth="96px"
      initialSort={{ key: "startDate", direction: "desc" }}
      isPaginationEnabled={false}
      enableCopyTable={false}
      isSortableOnMobile
    />
  );
}

/**
 * A component and not part of the render callback, because usePoster is a hook and has to run once
 * for each row.
 */
function NameCell({ event, path }: { event: EventListItem; path: string | undefined }) {
  const { t } = useTranslation("events");
  const poster = usePoster(event);
  // An online event shows no address, even if it has a venue. A missing venue counts as an empty
  // one, and an empty result is filtered out below, so an event without a place shows just its
  // owner, with no dot after it.
  const place = event.isOnlineEvent ? t("container.online") : formatAddress(event.venue ?? {});
  // Shared by the link and the plain text, so a name looks the same whether or not it can be
  // opened.
  const name = "tw:block tw:truncate tw:font-medium tw:text-ink";
  // The poster has an empty alt because the name stands next to it. The link carries the event in
  // its navigation state, where the page that opens can read it.
  return (
    <div className="tw:flex tw:min-w-0 tw:items-center tw:gap-3">
      <EventPosterImage
        {...poster}
        variant="condensed"
        alt=""
        tint={tintOf(event.id)}
        flagCancelled={isEventCancelled(event)}
        flagPostponed={event.flagPostponed}
      />
      <div className="tw:min-w-0">
        {path ? (
          <Link to={path} state={{ eventData: event }} className={`${name} tw:hover:text-accent`}>
            {event.displayName}
          </Link>
        ) : (
          <span className={name}>{event.displayName}</span>
        )}
        <span className="tw:block tw:truncate tw:text-xs tw:font-normal tw:text-ink-faint">
          {[event.owner.displayName, place].filter(Boolean).join(" · ")}
        </span>
      </div>
    </div>
  );
}

/**
 * The menu's items come from a hook, which getRowActions can't call itself, so the table is given
 * this component as a node.
 */
function ActionsCell({ event, offer }: { event: EventListItem; offer: EventCardOffer }) {
  return (
    <div className="tw:flex tw:items-center">
      <PinButton event={event} offer={offer} />
      <CustomContextMenu items={useMenuOnlyActions(event, offer)} />
    </div>
  );
}
