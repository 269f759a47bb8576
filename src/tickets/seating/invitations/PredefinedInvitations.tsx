/*
 * Shows an event's invitations: a part that sends them and, below it, a table of those already
 * there. The kind of seating decides which pair of components does this. The two recipient
 * components differ only in how they name a place, and hand that as `placeOf` to the shared
 * `Recipients`. This one loads the list, fills in missing names from other queries, and offers to
 * copy the link, resend or withdraw while an invitation is not yet purchased.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { isUnpublished } from "@/kernel/events/event-query";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { notifyError, notifySuccess } from "@/kernel/store/notices";
import { copyFetched } from "@/kit/actions/copy-text";
import { Badge } from "@/kit/badges/Badge";
import { useUnpublishedEventGuard } from "@/kit/dialogs/useUnpublishedEventGuard";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { getEventPromoters } from "@/promoters/event-promoters";
import { SalesStartNotice } from "../../SalesStartNotice";
import { useSellableTypes } from "../../useSellableTypes";
import { channelsQuery, seatChartQuery, usesSeatChart } from "../chart/chart-service";
import { useForNight } from "../chart/SeatsIoSeasonEventPicker";
import { NoSeatMap } from "../map/NoSeatMap";
import { useSeatMap } from "../map/useSeatMap";
import { ChartInvitations } from "./ChartInvitations";
import { MapInvitations } from "./MapInvitations";
import {
  deleteReservedSeat,
  fetchReservedSeatUrl,
  resendReservedSeat,
  reservedSeatsPath,
} from "./reserved-seat-service";
import { reservedSeatsQuery, type ReservedSeat } from "./reserved-seat-service";

export function PredefinedInvitations() {
  const { t } = useTranslation("events");
  const event = useOpenEvent();
  // Chosen as a pair, so that the places on offer and the names in the table come from the same
  // source. Each component calls its own hooks, so switching the component keeps their order
  // intact where a condition around the hooks would not. The key on `Invite` mounts it anew for
  // another event, which drops a seat or dialog left from the one before.
  const [Invite, Sent] = usesSeatChart(event) ? [ChartInvitations, ChartRecipients] : [MapInvitations, MapRecipients];
  return (
    <DashboardSectionShell
      title={t("common:documentTitles.predefined_invitations")}
      back={{ to: `/event/${event.id}/seating`, label: t("seatMap.title") }}
    >
      {event.flagSeatMapAllowed ? (
        <>
          <Invite key={event.id} event={event} />
          <Sent event={event} />
        </>
      ) : (
        <NoSeatMap eventId={event.id} />
      )}
    </DashboardSectionShell>
  );
}

function MapRecipients({ event }: { event: Event }) {
  // Undefined until the map is loaded; the table shows a dash for nameless seats meanwhile and
  // gets the names with the next render.
  const places = useSeatMap(event).data?.places;
  return <Recipients event={event} placeOf={({ seatId }) => places?.find(({ id }) => id === seatId)?.name} />;
}

function ChartRecipients({ event }: { event: Event }) {
  const forNight = useForNight(useQuery(seatChartQuery(event.id)).data?.chart?.seasonData);
  const channels = useQuery(channelsQuery(event.id)).data;
  function placeOf({ seatId, channelId, activeId }: ReservedSeat): string | undefined {
    // A seat's id serves as its name here, while a channel's id has to be looked up. An unknown
    // channel, or one whose list is still loading, gives undefined.
    const place = seatId || channels?.find(({ id }) => id === channelId)?.name;
    // With seat "A-1" and an `activeId` the name goes through `forNight`; without an `activeId` it
    // stays "A-1".
    return place && activeId ? forNight(place, activeId) : place;
  }
  return <Recipients event={event} placeOf={placeOf} />;
}

interface RecipientsProps {
  event: Event;
  /** Names the seat or channel of an invitation that comes without its name. */
  placeOf: (invitation: ReservedSeat) => string | undefined;
}

function Recipients({ event, placeOf }: RecipientsProps) {
  const { t } = useTranslation("events", { keyPrefix: "predefinedInvitations" });
  const { t: own } = useTranslation("events", { keyPrefix: "seatMap" });
  const format = useFormat();
  const eventId = event.id;
  const guard = useUnpublishedEventGuard(isUnpublished(event));
  const invitations = useQuery(reservedSeatsQuery(eventId));
  const { nameOf } = useSellableTypes(eventId);
  const promoters = useQuery(getEventPromoters(eventId)).data;
  // Fills the gaps before the rows reach the table, so the sortable columns hold the values that
  // are shown. `||` rather than `??` lets an empty string count as missing. A promoter who can't
  // be found becomes a dash, but a row without a `promoterId` keeps an empty value, which the
  // column tells apart.
  function named(row: ReservedSeat): ReservedSeat {
    const promoter = promoters?.find(({ id }) => id === row.promoterId);
    return {
      ...row,
      seatName: row.seatName || placeOf(row) || "—",
      ticketTypeName: nameOf(row.ticketTypeId, row.ticketTypeName),
      promoterEmail: row.promoterEmail || promoter?.email || promoter?.name || (row.promoterId && "—"),
    };
  }
  // The row menu runs this through the guard, so for an unpublished event it has no question of
  // its own. Only the list's path is named for refreshing, while withdrawing names the whole
  // event.
  const resend = useWrite({
    isLetter: true,
    write: ({ id }: ReservedSeat, attempt) => resendReservedSeat(eventId, id, attempt),
    // One question is enough.
    confirm: isUnpublished(event)
      ? undefined
      : {
          title: t("resendInvitationTitle"),
          message: t("resendInvitationConfirm"),
          details: <SalesStartNotice eventId={eventId} />,
          confirmLabel: own("resend"),
        },
    refreshes: { path: reservedSeatsPath(eventId) },
    success: t("invitationSentSuccess"),
  });
  // Started from the menu without the guard, so its own question is asked whether or not the event
  // is published. The seat's id goes along with the invitation's.
  const withdraw = useWrite({
    write: ({ id, seatId }: ReservedSeat) => deleteReservedSeat(eventId, id, seatId),
    confirm: {
      title: t("withdrawInvitationTitle"),
      message: t("withdrawInvitationConfirm"),
      confirmLabel: own("withdraw"),
      tone: "danger",
    },
    refreshes: { eventId },
    success: t("invitationWithdrawnSuccess"),
  });
  // Hands over the promise of the link, not the link, so `copyFetched` is called before the answer
  // has arrived. A rejection is handled here and ends in the error notice.
  const copyLink = ({ id }: ReservedSeat) =>
    void copyFetched(fetchReservedSeatUrl(eventId, id)).then(
      () => notifySuccess(t("invitationUrlCopied")),
      () => notifyError(t("failedToCopyUrl")),
    );

  // The keys are fields of the rows as `named` returns them, not as the service does.
  const columns: DataTableColumn<ReservedSeat>[] = [
    { key: "email", title: t("recipientEmail"), width: "minmax(200px, 2fr)", sortable: true },
    { key: "seatName", title: own("label.seat"), width: "minmax(140px, 2fr)", sortable: true, isMobileSummary: true },
    { key: "ticketTypeName", title: t("seatTicket"), sortable: true },
    {
      key: "promoterEmail",
      title: t("promoterEmail"),
      sortable: true,
      // Empty only if the row has no `promoterId`; an unknown promoter already shows as a dash.
      render: (row) => row.promoterEmail || t("noPromoter"),
    },
    { key: "sentAt", title: own("sentAt"), width: "170px", sortable: true, render: (row) => format.moment(row.sentAt) },
    {
      key: "status",
      title: own("label.status"),
      sortable: true,
      // There are two statuses, so whatever is not sent is purchased.
      render: ({ status }) =>
        status === "sent" ? (
          <Badge text={own("sent")} variant="pending" />
        ) : (
          <Badge text={own("purchased")} variant="success" />
        ),
    },
  ];

  // A purchased invitation gets an empty menu, as its actions are for "sent" ones. The three
  // dialogs stand outside `LoadState`, so they don't depend on the rows being shown.
  return (
    <Card title={t("recipients")}>
      <LoadState
        of={invitations}
        empty={<EmptyState iconName="send" title={own("noInvitations")} description={own("noInvitationsText")} />}
      >
        {(rows) => (
          <DataTable
            aria-label={t("recipients")}
            data={rows.map(named)}
            columns={columns}
            getRowId={({ id }) => id}
            isPaginationEnabled
            initialPageSize={10}
            rowMenu={(row) =>
              row.status === "sent"
                ? [
                    { label: own("copyLink"), onClick: () => guard.run(() => copyLink(row)) },
                    { label: own("resend"), onClick: () => guard.run(() => resend.start(row)) },
                    { label: own("withdraw"), variant: "danger", onClick: () => withdraw.start(row) },
                  ]
                : []
            }
          />
        )}
      </LoadState>
      {guard.dialog}
      {resend.dialog}
      {withdraw.dialog}
    </Card>
  );
}
