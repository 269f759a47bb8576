import { useQuery } from "@tanstack/react-query";
import { useColumn } from "@/kernel/lists/columns";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { NotedCell } from "@/kit/table/NotedCell";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { useAddressTab } from "@/kit/tabs/useAddressTab";
import { contractsWalkthrough } from "@/kit/walkthrough/definitions/artists";
import { CONTRACT_LOOKS, contractsQuery, type Contract } from "../contracts";
import type { ContractsViewProps } from "../ContractsSection";
import { useContractsLabels } from "../useContractsLabels";
import { CONTRACT_FILTERS, nextStepOf } from "./contract-steps";

const FILTERS = { all: "all", to_do: "toDo", waiting: "waiting", signed: "signed" } as const;

/** The event's contracts, and what each waits for. */
export function ContractsListView({ eventId, canEdit }: ContractsViewProps) {
  const { t, kindLabel, when } = useContractsLabels();
  const contracts = useQuery(contractsQuery(eventId));
  const column = useColumn<Contract>();
  const { filterBar } = useListAddress({}).controls;
  const filters = Object.entries(FILTERS).map(([value, text]) => ({ value, label: t(`contracts.filters.${text}`) }));
  const [filter = "all", setFilter] = useAddressTab(filters, undefined, "state");

  const words = filterBar.search.value.trim().toLowerCase();
  const isShown = ({ status, counterpartyName }: Contract) =>
    (CONTRACT_FILTERS[filter]?.includes(status) ?? true) && counterpartyName.toLowerCase().includes(words);

  const empty = (
    <EmptyState
      iconName="document-copy"
      title={t("contracts.emptyTitle")}
      description={t(canEdit ? "contracts.emptyBody" : "contracts.emptyBodyReadOnly")}
    />
  );
  return (
    <LoadState of={contracts} empty={empty}>
      {(rows) => (
        <>
          <TabsGroup
            aria-label={t("contracts.filters.label")}
            tabs={filters}
            selectedValue={filter}
            onChange={setFilter}
          />
          <FilterBar {...filterBar} />
          <div data-walkthrough={contractsWalkthrough.anchors.list}>
            <DataTable
              aria-label={t("section.title")}
              data={rows.filter(isShown)}
              getRowId={({ id }) => id}
              emptyViewProps={{ emptyDataTitle: t("contracts.noneInFilter") }}
              columns={[
                {
                  key: "counterpartyName",
                  title: t("contracts.columns.name"),
                  sortable: true,
                  width: "minmax(220px, 3fr)",
                  render: ({ counterpartyName, kind }) => (
                    <NotedCell notes={kindLabel(kind)}>
                      <span className="tw:font-medium tw:text-ink">{counterpartyName}</span>
                    </NotedCell>
                  ),
                },
                column.money("feeCents", t("contracts.columns.fee")),
                {
                  key: "status",
                  title: t("contracts.columns.status"),
                  sortable: true,
                  isMobileSummary: true,
                  width: "minmax(136px, 1fr)",
                  render: ({ status }) => (
                    <StatusBadge status={status} texts="eventContracts:status" exceptions={CONTRACT_LOOKS} />
                  ),
                },
                {
                  key: "updatedAt",
                  title: t("contracts.columns.next"),
                  sortable: true,
                  width: "minmax(200px, 2fr)",
                  render(contract) {
                    const next = nextStepOf(contract);
                    return next
                      ? t(`contracts.next.${next}`)
                      : t("contracts.updated", { when: when(contract.updatedAt) });
                  },
                },
              ]}
            />
          </div>
        </>
      )}
    </LoadState>
  );
}
