/*
 * Lists an event's contracts with their status and next step. One query feeds the table, and the
 * tab and the search only filter its rows in the browser. The drawer shows while `opened` has an
 * id, which a click on a row, the batch area, the drawer itself and a newly created contract can
 * set. Whatever makes or sends contracts from the header depends on `canEdit`.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useColumn } from "@/kernel/lists/columns";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { NotedCell } from "@/kit/table/NotedCell";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { useAddressTab } from "@/kit/tabs/useAddressTab";
import { searchFor } from "@/kit/values/typed-search";
import { contractsWalkthrough } from "@/kit/walkthrough/definitions/artists";
import { useMakeOffer } from "@/venue-operations/useMakeOffer";
import { useRunsVenue } from "@/venue-operations/useRunsVenue";
import { CONTRACT_LOOKS, contractsQuery, type Contract } from "../contracts";
import type { ContractsViewProps } from "./ContractsSection";
import { useContractsLabels } from "../useContractsLabels";
import { ContractBatchArea } from "./batches/ContractBatchArea";
import { CONTRACT_FILTERS, nextStepOf } from "./contract-steps";
import { ContractDrawer } from "./ContractDrawer";
import { NewContractDialog } from "./NewContractDialog";
import { useContractActions } from "./useContractActions";

/**
 * Each tab's value with the ending of its label's key. The values are also looked up in
 * `CONTRACT_FILTERS`, so a tab renamed here must be renamed there too.
 */
const FILTERS = { all: "all", to_do: "toDo", waiting: "waiting", signed: "signed" } as const;

/** The event's contracts, and what each waits for. */
export function ContractsListView({ eventId, brandId, canEdit }: ContractsViewProps) {
  const { t, kindLabel, when } = useContractsLabels();
  const contracts = useQuery(contractsQuery(eventId));
  // Resolves with the new contract, whose id then opens the drawer on it.
  const { create } = useContractActions(eventId);
  // The id is also the drawer's key, so going from one contract to another mounts a new drawer and
  // no state of the previous one is left.
  const opened = useOpenRecord("contract");
  const mayOffer = useRunsVenue(brandId);
  const makeOffer = useMakeOffer();
  const [isCreating, setCreating] = useState(false);
  // The choosing itself happens in `ContractBatchArea`. The switch is kept here because the button
  // that turns it on is in the header.
  const [isChoosing, setChoosing] = useState(false);
  const column = useColumn<Contract>();
  // Only the filter bar's controls are needed from this hook, as the rows are filtered below and
  // not by a request.
  const { filterBar } = useListAddress({}).controls;
  const filters = Object.entries(FILTERS).map(([value, text]) => ({ value, label: t(`contracts.filters.${text}`) }));
  // `all` applies when the hook yields no tab.
  const [filter = "all", setFilter] = useAddressTab(filters, undefined, "state");

  // The typed text becomes a test once per render, which is then applied to each row's name.
  const isFound = searchFor(filterBar.search.value);
  // A row must pass both the tab and the search. For a tab without an entry in `CONTRACT_FILTERS`
  // the optional call gives undefined, which `??` turns into true, so every status passes. A false
  // from `includes` stays false, which `||` would turn into true.
  const isShown = ({ status, counterpartyName }: Contract) =>
    (CONTRACT_FILTERS[filter]?.includes(status) ?? true) && isFound(counterpartyName);

  // Meant for an event without contracts. When the tab or the search leaves no rows, the table
  // shows its own `noneInFilter` text instead, and the filter bar stays in reach to undo it.
  const empty = (
    <EmptyState
      iconName="document-copy"
      title={t("contracts.emptyTitle")}
      description={t(canEdit ? "contracts.emptyBody" : "contracts.emptyBodyReadOnly")}
    />
  );
  // Making an offer needs `mayOffer` on top of `canEdit`, while sending several and creating need
  // only `canEdit`. The tabs wait for the first contract, as there is nothing to filter before
  // that.
  return (
    <DashboardSectionShell
      secondaryActions={[
        canEdit && mayOffer && { label: t("contracts.makeOffer"), onClick: () => makeOffer(brandId, eventId) },
        canEdit && { label: t("eventContractBatches:actions.sendSeveral"), onClick: () => setChoosing(true) },
      ]}
      actions={
        canEdit && (
          <Button
            startIcon={<Icon name="plus" />}
            data-walkthrough={contractsWalkthrough.anchors.new}
            onClick={() => setCreating(true)}
          >
            {t("contracts.new")}
          </Button>
        )
      }
    >
      {!!contracts.data?.length && (
        <TabsGroup
          aria-label={t("contracts.filters.label")}
          tabs={filters}
          selectedValue={filter}
          onChange={setFilter}
        />
      )}
      <ContractBatchArea
        {...{ eventId, canEdit, isChoosing }}
        onCloseChoosing={() => setChoosing(false)}
        onOpenContract={opened.open}
      />
      <LoadState of={contracts} empty={empty}>
        {(rows) => (
          <>
            <FilterBar {...filterBar} />
            <div data-walkthrough={contractsWalkthrough.anchors.list}>
              <DataTable
                aria-label={t("section.title")}
                data={rows.filter(isShown)}
                getRowId={({ id }) => id}
                onRowClick={({ id }) => opened.open(id)}
                emptyViewProps={{ emptyDataTitle: t("contracts.noneInFilter") }}
                columns={[
                  {
                    key: "counterpartyName",
                    title: t("contracts.columns.name"),
                    sortable: true,
                    width: "minmax(200px, 2fr)",
                    // The kind is a note in this cell and has no column of its own, so it can't be
                    // sorted by.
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
                    // Takes the same texts and exceptions as the badge in `ContractOverview`, so
                    // that a status looks alike in both places.
                    render: ({ status }) => (
                      <StatusBadge status={status} texts="eventContracts:status" exceptions={CONTRACT_LOOKS} />
                    ),
                  },
                  {
                    key: "updatedAt",
                    title: t("contracts.columns.next"),
                    sortable: true,
                    width: "minmax(200px, 2fr)",
                    // Shows the next step, or the time of the last change when `nextStepOf` finds
                    // none. The column's key is `updatedAt`, so it stands for that time and not
                    // for the text in the cell.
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
      {opened.id && (
        <ContractDrawer
          key={opened.id}
          {...{ eventId, canEdit }}
          contractId={opened.id}
          onOpen={opened.open}
          onClose={opened.close}
        />
      )}
      {isCreating && (
        <NewContractDialog
          eventId={eventId}
          onCreate={async (start) => opened.open((await create(start)).id)}
          onClose={() => setCreating(false)}
        />
      )}
    </DashboardSectionShell>
  );
}
