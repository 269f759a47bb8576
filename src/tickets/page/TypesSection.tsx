import { useQueryClient, type UseQueryResult } from "@tanstack/react-query";
import { useMemo } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/events/event";
import { formatNumber } from "@/kernel/format/numbers";
import { useLocale } from "@/kernel/format/useLocale";
import { Button } from "@/kit/Button";
import { EmptyState } from "@/kit/EmptyState";
import { Icon } from "@/kit/Icon";
import { LoadingBar } from "@/kit/LoadingBar";
import { LoadState } from "@/kit/LoadState";
import { isTimeSlot, type TicketKind, type TicketType } from "../ticket-type";
import { InventoryCard } from "./InventoryCard";
import { KINDS } from "./kinds";
import { saveOrder } from "./ordering/save-order";
import { SortHistoryBar } from "./ordering/SortHistoryBar";
import { useOrdering } from "./ordering/useOrdering";
import { salesOf } from "./type-rules";
import { TypeList } from "./TypeList";
import { useTypeActions } from "./useTypeActions";
import { useUnsavedMark } from "./useUnsavedMark";

interface TypesSectionProps {
  event: Event;
  kind: TicketKind;
  query: UseQueryResult<TicketType[]>;
  onEditSeatMap: (seatMapId: string) => void;
}

export function TypesSection({ event, kind, query, onEditSeatMap }: TypesSectionProps) {
  const { t } = useTranslation("events");
  const locale = useLocale();
  const client = useQueryClient();
  const texts = KINDS[kind];
  const types = useMemo(() => query.data?.filter((type) => !isTimeSlot(type)), [query.data]);
  const ordering = useOrdering(types, (order) => saveOrder(client, event.id, kind, order));
  const actions = useTypeActions({ event, kind, types: ordering.rows, ordering, onEditSeatMap });
  useUnsavedMark(`${kind}Order`, ordering.isChanged);

  const count = ordering.rows.length;
  const { sold, total } = salesOf(ordering.rows);
  const figures = { sold: formatNumber(sold, locale), total: formatNumber(total, locale) };
  const plus = <Icon name="plus" size={14} />;
  const variant = kind === "ticket" ? "primary" : "tertiary";

  return (
    <InventoryCard
      title={t(texts.title)}
      icon={texts.icon}
      anchor={texts.anchor}
      count={count}
      subtitle={count > 0 && t("eventTickets.soldOfTotal", figures)}
      actions={
        <>
          <Button
            variant="ghost"
            size="icon-compact"
            title={t("eventTickets.refreshAction")}
            aria-label={t("eventTickets.refreshAction")}
            isLoading={actions.isRefreshing}
            startIcon={<Icon name="refresh" size={16} />}
            onClick={actions.refresh}
          />
          {count > 0 && (
            <Button variant={variant} size="sm" aria-label={t(texts.create)} startIcon={plus} onClick={actions.create}>
              {t("eventTickets.createAction")}
            </Button>
          )}
        </>
      }
    >
      <LoadState
        of={query}
        failedTitle={t(texts.failed)}
        loading={<LoadingBar title={t(texts.loading)} />}
        isEmpty={() => count === 0}
        empty={
          <EmptyState
            title={t(texts.emptyTitle)}
            description={t(texts.emptyMessage)}
            className="tw:border-t tw:border-line tw:py-7"
            actions={
              <Button variant={variant} size="sm" startIcon={plus} onClick={actions.create}>
                {t(texts.create)}
              </Button>
            }
          />
        }
      >
        {() => (
          <TypeList event={event} kind={kind} ordering={ordering} busyId={actions.busyId} onAction={actions.run} />
        )}
      </LoadState>
      <SortHistoryBar ordering={ordering} />
      {actions.dialogs}
    </InventoryCard>
  );
}
