import { useQuery } from "@tanstack/react-query";
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { toPositiveSafeInteger } from "@/kernel/api/loose-values";
import type { PagedQuery } from "@/kernel/cache/queries";
import { looksAgainAfter } from "@/kernel/cache/query-client";
import { Button } from "@/kit/actions/Button";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";

/** The id by which an address opens one thing, such as `comment_id`. */
export const readPositiveIdParam = (query: URLSearchParams, name: string): number | null =>
  toPositiveSafeInteger(query.get(name));

export const readTextParam = (query: URLSearchParams, name: string): string | null => query.get(name)?.trim() || null;

/** Stands in for what the address names and nobody can show. */
export function FocusedItemUnavailable({ onBack }: { onBack: () => void }) {
  const { t } = useTranslation("socialWork", { keyPrefix: "focus" });
  return (
    <EmptyState
      title={t("unavailableTitle")}
      description={t("unavailableDescription")}
      actions={
        <Button variant="tertiary" onClick={onBack}>
          {t("back")}
        </Button>
      }
    />
  );
}

interface FocusedItemProps<Row> {
  source: PagedQuery<Row>;
  /** What the server finds it by. */
  filters: Record<string, string | number>;
  isNamed: (row: Row) => boolean;
  /** In milliseconds, for rows that change by themselves. */
  refetchInterval?: (rows: Row[]) => number | false;
  children: (row: Row) => ReactNode;
}

/** The one row of a list that the address names, and the way back to all of them. */
export function FocusedItem<Row>({ source, filters, isNamed, refetchInterval, children }: FocusedItemProps<Row>) {
  const { t } = useTranslation("socialWork", { keyPrefix: "focus" });
  const [, setAddress] = useSearchParams();
  const asked = Object.fromEntries(Object.entries(filters).map(([name, value]) => [name, String(value)]));
  const found = useQuery({
    queryKey: [...source.key, "focused", { filters: asked }],
    queryFn: ({ signal }) => source.fetchPage({ page: 1, pageSize: 25, filters: asked }, signal),
    refetchInterval: (query) => looksAgainAfter(query) || refetchInterval?.(query.state.data?.rows ?? []) || false,
  });
  const back = () => setAddress({});
  return (
    <LoadState of={found} isEmpty={({ rows }) => !rows.some(isNamed)} empty={<FocusedItemUnavailable onBack={back} />}>
      {({ rows }) => (
        <>
          {children(rows.find(isNamed)!)}
          <Button variant="tertiary" fitContent onClick={back}>
            {t("back")}
          </Button>
        </>
      )}
    </LoadState>
  );
}
