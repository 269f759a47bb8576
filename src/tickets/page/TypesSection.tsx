/*
 * Shows the card for one kind of type, tickets or tables, from loading through empty to the
 * sortable list. The query's data loses its time slots, then passes through useOrdering, whose
 * rows feed the count, the sales figures, the actions and the list. A reordering is saved through
 * saveOrder, and the rows send their actions to useTypeActions, which also supplies the dialogs
 * drawn at the end of the card.
 */
import { useQueryClient, type UseQueryResult } from "@tanstack/react-query";
import { useMemo } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { isEventCancelled } from "@/kernel/events/event-time";
import { useFormat } from "@/kernel/format/useFormat";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { isTimeSlot, type TicketKind, type TicketType } from "../ticket-type";
import { CreateButton, InventoryCard, InventoryEmpty, RefreshButton } from "./InventoryCard";
import { InventoryList } from "./InventoryList";
import { KINDS } from "./kinds";
import { saveOrder } from "./ordering/save-order";
import { SortHistoryBar } from "../SortHistoryBar";
import { useOrdering } from "./ordering/useOrdering";
import { previousOf, salesOf } from "./type-rules";
import { TypeRow } from "./TypeRow";
import { useTypeActions } from "./useTypeActions";
import { useUnsavedMark } from "./useUnsavedMark";

/**
 * The parent owns the query and the seat map editor; the section reads the one and asks for the
 * other.
 */
interface TypesSectionProps {
  event: Event;
  kind: TicketKind;
  query: UseQueryResult<TicketType[]>;
  onEditSeatMap: (seatMapId: string) => void;
}

export function TypesSection({ event, kind, query, onEditSeatMap }: TypesSectionProps) {
  const { t } = useTranslation("events");
  const format = useFormat();
  const client = useQueryClient();
  const texts = KINDS[kind];
  // Memoised on the data, because a fresh array in each render would defeat the memo of the rows,
  // which receive it. It stays undefined until there is data.
  const types = useMemo(() => query.data?.filter((type) => !isTimeSlot(type)), [query.data]);
  const ordering = useOrdering(types, (order) => saveOrder(client, event.id, kind, order));
  // Works on the rows as ordered, so it has to come after useOrdering.
  const actions = useTypeActions({ event, kind, types: ordering.rows, ordering, onEditSeatMap });
  // The kind is part of the key, giving "ticketOrder" and "tableOrder", so the two sections can be
  // marked as unsaved independently.
  useUnsavedMark(`${kind}Order`, ordering.isChanged);

  const count = ordering.rows.length;
  // Summed over the rows without time slots. With a total of 0 the card gets no subtitle.
  const { sold, total } = salesOf(ordering.rows);
  const figures = { sold: format.number(sold), total: format.number(total) };
  const isLocked = isEventCancelled(event);
  // Shared by two places that exclude each other: the header shows the short button once there are
  // rows, and the empty state shows the full one when there are none. A cancelled event disables
  // both.
  const create = {
    label: t(texts.create),
    variant: kind === "ticket" ? "primary" : "tertiary",
    disabled: isLocked,
    onClick: actions.create,
  } as const;

  // The previous type is looked up in the ordered rows, so the name a row mentions follows the
  // order of the list. Types that are always available get none, as they wait for no other.
  // Comparing with busyId here gives each row a plain boolean.
  return (
    <InventoryCard
      title={t(texts.title)}
      icon={texts.icon}
      anchor={texts.anchor}
      count={count}
      subtitle={total > 0 && t("eventTickets.soldOfTotal", figures)}
      actions={
        <>
          <RefreshButton isLoading={actions.isRefreshing} onClick={actions.refresh} />
          {count > 0 && <CreateButton {...create} isShort />}
        </>
      }
    >
      <LoadState
        of={query}
        failedTitle={t(texts.failed)}
        loading={
          <LoadingPanel
            label={t(texts.loading)}
            rows={kind === "ticket" ? 6 : 2}
            className="tw:border-t tw:border-line tw:p-4 tw:max-md:gap-10 tw:md:px-5"
          />
        }
        isEmpty={() => count === 0}
        empty={
          <InventoryEmpty
            title={t(texts.emptyTitle)}
            description={t(texts.emptyMessage)}
            actions={<CreateButton {...create} />}
          />
        }
      >
        {() => (
          <InventoryList
            title={t(texts.title)}
            quantityHead={t("eventTickets.colSold")}
            ordering={ordering}
            isLocked={isLocked}
          >
            {(type) => (
              <TypeRow
                event={event}
                kind={kind}
                type={type}
                types={types}
                previous={type.flagAlwaysAvailable ? undefined : previousOf(type, ordering.rows, event)?.displayName}
                isBusy={type.id === actions.busyId}
                onAction={actions.run}
              />
            )}
          </InventoryList>
        )}
      </LoadState>
      <SortHistoryBar ordering={ordering} />
      {actions.dialogs}
    </InventoryCard>
  );
}
