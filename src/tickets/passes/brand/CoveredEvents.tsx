/*
 * Lists the events that a pass covers and lets a manager add events, remove those added by hand,
 * or choose which ticket a pass gets at each. Both dialogs and the row menu go through one `save`,
 * which takes events to put and an event to drop and rewrites the eligible list from them. An
 * empty ticket type id stands throughout for "no choice made", and what that means to the reader
 * depends on `isAutomatic`. The ticket field loads the types of its own event only once the choice
 * dialog is open.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { queryClient } from "@/kernel/cache/query-client";
import { useDistinctNames } from "@/kernel/events/namesakes";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { EventField } from "@/kernel/pickers/EventPicker";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { SelectField } from "@/kit/form/fields";
import { Icon } from "@/kit/icons/Icon";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { eventPassDetailWalkthrough } from "@/kit/walkthrough/definitions/tickets";
import { useEventTicketsQuery } from "../../inventory-queries";
import { ticketLabel } from "../../slot-groups";
import {
  coveredEventsQuery,
  passTypePath,
  saveCoveredEvents,
  type CoveredEvent,
  type EligibleEvent,
  type PassRef,
} from "./event-passes";

/**
 * `isAutomatic` decides how a missing ticket choice is worded and whether the note on the cheapest
 * ticket can show; `isSold` decides whether a removal needs a confirmation.
 */
interface CoveredEventsProps {
  pass: PassRef;
  isAutomatic: boolean;
  isSold: boolean;
}

export function CoveredEvents({ pass, isAutomatic, isSold }: CoveredEventsProps) {
  const { t } = useTranslation("eventPasses", { keyPrefix: "events" });
  const format = useFormat();
  const distinctName = useDistinctNames();
  const events = useQuery(coveredEventsQuery(pass));
  const [isAdding, setAdding] = useState(false);
  // Holds the row as it was when its menu was used. The dialog takes its event and first value
  // from here, so a later reload of the table doesn't change them while it is open.
  const [choosing, setChoosing] = useState<CoveredEvent>();
  const save = useWrite({
    write: ({ put = [], drop }: { put?: EligibleEvent[]; drop?: string }, attempt) => {
      // Keeps the entries that are neither dropped nor put anew, so an event never stands in the
      // list both with its old and its new ticket. With A and B eligible, putting B with another
      // ticket keeps A and adds the new B after it; dropping A leaves B.
      const isKept = ({ eventId }: EligibleEvent) => eventId !== drop && !put.some((each) => each.eventId === eventId);
      // The new list is given as a function of the eligible events rather than computed from the
      // table's rows, which also hold events from other sources, such as a series.
      return saveCoveredEvents(pass, (eligible) => [...eligible.filter(isKept), ...put], attempt);
    },
    // Asks only when an event is removed from a pass that has been sold. Adding events or changing
    // a ticket goes without a question, as does a removal before the first sale.
    confirm: ({ drop }) =>
      drop && isSold
        ? {
            title: t("removeTitle"),
            message: t("soldLoseEvent"),
            confirmLabel: t("remove"),
            tone: "danger",
          }
        : undefined,
    refreshes: { path: passTypePath(pass) },
    success: t("saved"),
  });
  // Used both in the table and as the empty option of the ticket field, so that the same state
  // reads alike in both places.
  const withoutChoice = t(isAutomatic ? "ticketAutomatic" : "ticketMissing");
  const columns: DataTableColumn<CoveredEvent>[] = [
    { key: "name", title: t("event"), width: "minmax(180px, 2fr)", isMobileSummary: true, isPrimaryTextColor: true },
    {
      key: "startDate",
      title: t("date"),
      isMobileSummary: true,
      render: ({ startDate }) => format.venueTime(startDate),
    },
    {
      key: "ticket",
      title: t("chooseTicketLabel"),
      width: "minmax(200px, 2fr)",
      // Tells a missing choice from a missing name: a row with a ticket id but no name gets the
      // fallback label, and only a row without an id reads as not chosen.
      render: (row) => (row.ticketTypeId ? row.ticketTypeName || t("ticketFallbackLabel") : withoutChoice),
    },
    {
      key: "source",
      title: t("source"),
      render: ({ source }) => <Badge variant={source === "series" ? "orin" : "silver"} text={t(`sources.${source}`)} />,
    },
  ];

  return (
    <>
      <Button
        variant="tertiary"
        fitContent
        startIcon={<Icon name="plus" />}
        data-walkthrough={eventPassDetailWalkthrough.anchors.addEvent}
        onClick={() => setAdding(true)}
      >
        {t("add")}
      </Button>
      {isAutomatic && events.data?.some(({ ticketTypeId }) => !ticketTypeId) && (
        <p className="tw:text-sm tw:text-ink-soft">{t("cheapestMayBeReduced")}</p>
      )}
      <LoadState of={events} empty={<EmptyState title={t("emptyTitle")} description={t("emptyDescription")} />}>
        {(rows) => (
          <DataTable
            aria-label={t("title")}
            data={rows}
            getRowId={({ eventId }) => eventId}
            columns={columns}
            rowMenu={(row) => [
              { label: t("chooseTicket"), onClick: () => setChoosing(row) },
              row.source === "manual" && {
                label: t("remove"),
                variant: "danger",
                // Offered for rows whose source is "manual" only. `start` is given just the
                // event's id, so `put` falls back to an empty list and nothing is added.
                onClick: () => save.start({ drop: row.eventId }),
              },
            ]}
          />
        )}
      </LoadState>
      {save.dialog}
      {isAdding && (
        <FormDialog
          title={t("add")}
          submitLabel={t("add")}
          draftPlace={`pass-events/${pass.passTypeId}`}
          initialValues={{ eventIds: [] as string[] }}
          now={false}
          onSubmit={({ eventIds }) => save({ put: eventIds.map((eventId) => ({ eventId, ticketTypeId: "" })) })}
          onClose={() => setAdding(false)}
        >
          <EventField
            name="eventIds"
            label={t("title")}
            brandId={pass.brandId}
            isMulti
            required
            filter={({ value }) => !events.data?.some(({ eventId }) => eventId === value)}
          />
        </FormDialog>
      )}
      {choosing && (
        <FormDialog
          title={t("chooseTicketTitle", {
            eventName: distinctName({ id: choosing.eventId, displayName: choosing.name }),
          })}
          draftPlace={`pass-event/${pass.passTypeId}/${choosing.eventId}`}
          initialValues={{ redeemTicketTypeId: choosing.ticketTypeId }}
          now={async () => {
            // A stale time of 0 makes the query fetch again even if the cache holds the rows, so
            // the form learns the ticket that is saved now, not the one the table was drawn with.
            const covered = await queryClient.fetchQuery({ ...coveredEventsQuery(pass), staleTime: 0 });
            // The event may have left the pass in the meantime; then there is no row, and the form
            // gets undefined instead of values.
            const row = covered.find(({ eventId }) => eventId === choosing.eventId);
            return row && { redeemTicketTypeId: row.ticketTypeId };
          }}
          onSubmit={({ redeemTicketTypeId }) =>
            save({ put: [{ eventId: choosing.eventId, ticketTypeId: redeemTicketTypeId }] })
          }
          onClose={() => setChoosing(undefined)}
        >
          <p>{t("chooseTicketDescription")}</p>
          <TicketChoiceField row={choosing} withoutChoice={withoutChoice} />
        </FormDialog>
      )}
    </>
  );
}

/**
 * Select field for the ticket of one covered event, with the empty value first, then the event's
 * types, then the present choice if the list lacks it.
 */
function TicketChoiceField({ row, withoutChoice }: { row: CoveredEvent; withoutChoice: string }) {
  const { eventId, ticketTypeId, ticketTypeName } = row;
  const { t } = useTranslation("eventPasses", { keyPrefix: "events" });
  const format = useFormat();
  const tickets = useEventTicketsQuery(eventId);
  const listed = (tickets.data ?? []).map((type) => ({ value: type.id, label: ticketLabel(type, format) }));
  // True also while the types are loading or after they failed to load, since the list is empty
  // then. The saved choice thus stays among the options under its own name. With "t1" saved and
  // only "t2" listed, the options are "", "t2" and "t1".
  const isUnlisted = !!ticketTypeId && !listed.some(({ value }) => value === ticketTypeId);
  return (
    <SelectField
      name="redeemTicketTypeId"
      label={t("chooseTicketLabel")}
      hint={tickets.isError && <span className="tw:text-danger">{t("ticketsLoadFailed")}</span>}
      isLoading={tickets.isLoading}
      options={[
        { value: "", label: withoutChoice },
        ...listed,
        ...(isUnlisted ? [{ value: ticketTypeId, label: ticketTypeName || t("ticketFallbackLabel") }] : []),
      ]}
    />
  );
}
