/*
 * Shows one scope's packs in a card, as a table of leader, member count and ticket count. One
 * paged list built from the scope's query feeds the filter bar, the load state and the table, so
 * the three stay in step. An empty list swaps the table for an empty state.
 */
import { useTranslation } from "react-i18next";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { PersonCell } from "@/kit/table/PersonCell";
import { prizeAnchors } from "@/kit/walkthrough/definitions/marketing";
import type { PrizeScope } from "../prize-scope";
import { packsQuery } from "../prize-service";

export function PacksPanel({ scope }: { scope: PrizeScope }) {
  const { t } = useTranslation("prizes", { keyPrefix: "packs" });
  // Its isEmpty decides two things at once: the filter bar goes away and LoadState shows the empty
  // text instead of the table.
  const packs = usePagedList(packsQuery(scope));
  return (
    <Card
      title={t("title")}
      subtitle={t("subtitle")}
      data-walkthrough={prizeAnchors.packs}
      contentClassName="tw:flex tw:flex-col tw:gap-4"
    >
      {!packs.isEmpty && <FilterBar {...packs.filterBar} />}
      <LoadState
        of={packs}
        isEmpty={() => packs.isEmpty}
        empty={<EmptyState iconName="people" title={t("emptyTitle")} description={t("emptyDescription")} />}
      >
        {() => (
          <DataTable
            {...packs.table}
            aria-label={t("title")}
            columns={[
              {
                key: "leader",
                title: t("leader"),
                width: "minmax(220px, 3fr)",
                // The leader's fields become the cell's props. They are spread last, so a field
                // named variant would override the one set here.
                render: ({ leader }) => <PersonCell variant="condensed" {...leader} />,
              },
              { key: "membersCount", title: t("members"), align: "right" },
              { key: "ticketsCount", title: t("tickets"), align: "right" },
            ]}
          />
        )}
      </LoadState>
    </Card>
  );
}
