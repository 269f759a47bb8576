import { useQuery, type UseQueryResult } from "@tanstack/react-query";
import { useEffect, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { tableTypesQuery, ticketTypesQuery } from "@/tickets/inventory-queries";
import { sectionQuery, type PerformanceSection, type SectionRequest } from "../../performance-service";

/** What the page hands every card. */
export interface CardProps {
  /** Its `selectedCurrency` is the one chosen on the page; null stands for all sales, in the event's own. */
  event: Event;
  hideGross: boolean;
  isCardVisible: boolean;
  onTabAvailabilityChange: (hasRows: boolean) => void;
}

export const POLL_INTERVAL = 30_000;

export const ownCurrencyOf = (event: Event): string => event.currency?.currency ?? "";
export const activeCurrencyOf = (event: Event): string => event.selectedCurrency ?? ownCurrencyOf(event);

/** A card's section, kept fresh while the card is on screen; in the chosen currency unless a request is given. */
export const usePerformanceSection = <Name extends PerformanceSection>(
  { event, isCardVisible }: CardProps,
  name: Name,
  request: SectionRequest = { currency: event.selectedCurrency },
) => useQuery({ ...sectionQuery(event.id, name, request), enabled: isCardVisible, refetchInterval: POLL_INTERVAL });

/** Ticket types, time slots and tables; undefined until all are there, and without an event. */
export function useTypesOnSale(eventId: string | null) {
  const tickets = useQuery(ticketTypesQuery(eventId)).data;
  const tables = useQuery(tableTypesQuery(eventId)).data;
  return tickets && tables && [...tickets, ...tables];
}

interface SectionStateProps<Row> {
  of: UseQueryResult<Row[]>;
  card: CardProps;
  /** The key, below "performance.empty", of what is said without rows. */
  empty: string;
  children: (rows: Row[]) => ReactNode;
}

/** Draws a card's rows, or that they are loading, failed or missing, and tells the page whether there are any. */
export function SectionState<Row>({ of: query, card, empty, children }: SectionStateProps<Row>) {
  const { onTabAvailabilityChange } = card;
  const hasRows = query.data && query.data.length > 0;
  useEffect(() => {
    if (hasRows !== undefined) onTabAvailabilityChange(hasRows);
  }, [hasRows, onTabAvailabilityChange]);
  return (
    <LoadState of={query} empty={<NothingYet of={empty} />}>
      {children}
    </LoadState>
  );
}

export function NothingYet({ of }: { of: string }) {
  const { t } = useTranslation("events", { keyPrefix: "performance.empty" });
  return (
    <SurfaceCard>
      <EmptyState iconName="statistics" title={t(`${of}.title`)} description={t(`${of}.text`)} />
    </SurfaceCard>
  );
}
