/*
 * Lists an event's personal invitations page by page, with search, sorting and a row menu to
 * resend or cancel one. The paged list hands its state to both the filter bar and the table, while
 * the two writes take the clicked row and ask for confirmation through the dialogs rendered at the
 * end. The filter bar and the reminder button go away when the list is empty. A search without
 * results is a different case, with its own text inside the table.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import type { Event } from "@/kernel/events/event";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { NotedCell } from "@/kit/table/NotedCell";
import { SalesStartNotice } from "@/tickets/SalesStartNotice";
import { cancelInvitation, invitationsQuery, resendInvitation } from "../invitation-service";
import type { Invitation, InvitationFilter } from "../invitation-service";
import { orderAddress } from "../order-service";
import { unlockedTypesOf } from "./invitation-rules";
import { ReminderDialog } from "./ReminderDialog";

/**
 * The trim drops the space left over when one name is empty: "" and "Berg" give "Berg". Two empty
 * names give an empty text.
 */
const nameOf = ({ firstName, lastName }: Invitation) => `${firstName} ${lastName}`.trim();

interface ExistingInvitationsProps {
  event: Event;
  /**
   * Handed to the query as it is; left out, the query is asked by the event's id alone.
   */
  filterBy?: InvitationFilter;
  /**
   * False also drops the description from the empty state, not just the button.
   */
  showSendReminder?: boolean;
}

/** The personal invitations that have gone out. The columns' keys are the server's sort fields. */
export function ExistingInvitations({ event, filterBy, showSendReminder = true }: ExistingInvitationsProps) {
  const { t } = useTranslation("events");
  const format = useFormat();
  // Decides whether order numbers are links or plain text; the numbers themselves show either way.
  const maySeeOrders = useMay("event.orders");
  const [isReminding, setIsReminding] = useState(false);
  // Newest first until the user sorts otherwise. The key has to be one of the column keys below.
  const invitations = usePagedList(invitationsQuery(event.id, filterBy), {
    sort: { key: "created_at", direction: "desc" },
  });
  // Rows with the status "withdrawn" get an empty menu, so neither this write nor `cancel` can be
  // started from them.
  const resend = useWrite({
    isLetter: true,
    write: ({ id }: Invitation, attempt) => resendInvitation(id, attempt),
    success: t("eventInvitation.successSent"),
    confirm: {
      title: t("invitation.resendInvitationTitle"),
      message: t("invitation.resendInvitationConfirm"),
      details: <SalesStartNotice eventId={event.id} />,
      confirmLabel: t("invitation.resend"),
    },
  });
  const cancel = useWrite({
    write: ({ id }: Invitation) => cancelInvitation(id),
    refreshes: { eventId: event.id },
    // The server's own message wins. Because of `||`, an empty message falls back to the
    // translated text just as a missing one does.
    success: ({ data }) => data?.message || t("eventInvitation.successCancelled"),
    // A function, unlike the confirmation for resending, because the message names the person in
    // the clicked row.
    confirm: (invitation) => ({
      title: t("invitation.cancelTitle"),
      message: t("invitation.cancelConfirm", { name: nameOf(invitation) }),
      confirmLabel: t("invitation.cancelInvitation"),
      cancelLabel: t("invitation.keepInvitation"),
      tone: "danger",
    }),
  });

  const orderOf = (orderId: string) =>
    maySeeOrders ? (
      <Link key={orderId} className="tw:link tw:block" to={orderAddress({ eventId: event.id, orderId })}>
        {orderId}
      </Link>
    ) : (
      <div key={orderId}>{orderId}</div>
    );

  // The table below marks each of these columns as sortable, so a new column needs a key that the
  // server can sort by, even when its cell is put together from several fields, as the name is.
  const columns: DataTableColumn<Invitation>[] = [
    { key: "name", title: t("invitation.columns.name"), isPrimaryTextColor: true, render: nameOf },
    {
      key: "email",
      title: t("invitation.columns.email"),
      isMobileSummary: true,
      width: "minmax(150px, 1.7fr)",
      render: ({ email }) => (
        <span className="tw:block tw:truncate" title={email}>
          {email}
        </span>
      ),
    },
    {
      key: "invited_by",
      title: t("invitation.columns.invitedBy"),
      // With both names empty the trimmed text is "", which `||` turns into the dash.
      render: (row) => `${row.invitedByFirstName} ${row.invitedByLastName}`.trim() || "—",
    },
    {
      key: "ticket_type",
      title: t("invitation.columns.ticketType"),
      isMobileSummary: true,
      render: (row) => unlockedTypesOf(row, t),
    },
    {
      key: "max_quantity",
      title: t("invitation.columns.maxQuantity"),
      width: "104px",
      align: "right",
      render: ({ maxQuantity }) => format.number(maxQuantity),
    },
    {
      key: "status",
      title: t("invitation.columns.status"),
      width: "128px",
      isMobileSummary: true,
      // The status is lowercased to find its translation: "SENT" looks up
      // "invitation.status.sent". A status without a translation shows as the server wrote it, and
      // an empty one looks up "unknown".
      render: ({ status }) => (
        <StatusBadge
          status={status}
          text={t(`invitation.status.${status.toLowerCase() || "unknown"}`, { defaultValue: status })}
          exceptions={{ sent: "orin" }}
        />
      ),
    },
    {
      key: "orders_str",
      title: t("invitation.columns.orderIds"),
      width: "92px",
      // An empty array would still draw an empty div, hence the check on its length.
      render: ({ orderIds }) => (orderIds.length ? <div>{orderIds.map(orderOf)}</div> : "—"),
    },
    {
      key: "created_at",
      title: t("invitation.columns.invitedAt"),
      width: "108px",
      // The day and the time in the note both use the event's time zone. With the viewer's zone in
      // one of them, the two could contradict each other around midnight.
      render: ({ createdAt }) => (
        <NotedCell notes={format.moment(createdAt, { timeStyle: "short", timeZone: event.timezone })}>
          {format.day(createdAt, { timeZone: event.timezone })}
        </NotedCell>
      ),
    },
  ];

  // The same search object feeds the filter bar and the text for no results, which quotes the
  // trimmed search term.
  const { search } = invitations.filterBar;
  return (
    <>
      {!invitations.isEmpty && (
        <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2 tw:max-md:*:w-full">
          <FilterBar search={search} />
          {showSendReminder && (
            <Button variant="tertiary" onClick={() => setIsReminding(true)}>
              {t("invitation.sendReminder")}
            </Button>
          )}
        </div>
      )}
      <LoadState
        of={invitations}
        isEmpty={() => invitations.isEmpty}
        empty={
          <EmptyState
            iconName="invitation"
            title={t("invitation.emptyTitle")}
            description={showSendReminder && t("invitation.emptyMessage")}
          />
        }
      >
        {() => (
          <DataTable
            {...invitations.table}
            aria-label={t("invitation.recipients")}
            columns={columns.map((column) => ({ ...column, sortable: true }))}
            emptyViewProps={{
              emptyDataTitle: t("invitation.noResultsTitle"),
              emptyDataText: t("invitation.noResultsMessage", { search: search.value.trim() }),
            }}
            rowMenu={(row) =>
              row.status === "withdrawn"
                ? []
                : [
                    { label: t("invitation.resend"), onClick: () => resend.start(row) },
                    { label: t("invitation.cancelInvitation"), variant: "danger", onClick: () => cancel.start(row) },
                  ]
            }
          />
        )}
      </LoadState>
      {isReminding && <ReminderDialog onClose={() => setIsReminding(false)} />}
      {resend.dialog}
      {cancel.dialog}
    </>
  );
}
