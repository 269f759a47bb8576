/*
 * Shows a brand's payees in a paged, filterable table and lets the user pick some of them to
 * create statements for. The paged list holds the filters, the sort order and the selected ids,
 * while this component keeps the rows behind those ids, because the table holds just the current
 * page. From both it derives the chosen payees on each render, and their number of people decides
 * which hints and buttons appear. The chosen rows then go to the dialog, which reports back on
 * closing whether the order was sent.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useFormat } from "@/kernel/format/useFormat";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { commissionAddress, type CommissionTenant } from "../commission-paths";
import { libraryQuery } from "../commission/commission-queries";
import { CreateStatementsDialog } from "./CreateStatementsDialog";
import { ListFilter, useRefusal, type PayoutsViewProps } from "./list-parts";
import { MOST_PEOPLE, payeesQuery, peopleAmong, type PromoterPayee } from "./payees";
import { usePayeeColumns } from "./usePayeeColumns";

/**
 * Each value is both what the filter is set to and the end of its text key, so a new one also
 * needs a text under `filters`.
 */
const FILTERS = ["ready", "open", "payable"];

/** The brand's usual currencies first. */
function useCurrencies(brand: CommissionTenant): string[] {
  // Until the library has loaded, or if it fails, both lists are empty and the currency filter
  // offers just its entry for all currencies.
  const { suggestedCurrencies = [], currencyOptions = [] } = useQuery(libraryQuery(brand)).data ?? {};
  // A Set keeps the first place of a repeated code: suggested EUR, USD with options GBP, EUR gives
  // EUR, USD, GBP.
  return [...new Set([...suggestedCurrencies, ...currencyOptions].map(({ code }) => code))];
}

export function PeopleView({ brand, onOpen, onRefused }: PayoutsViewProps) {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "payouts.people" });
  const { t: tAll } = useTranslation("promoterCommission");
  const format = useFormat();
  const payees = usePagedList(payeesQuery(brand), {
    filters: { currency: "", filter: "" },
    sort: { key: "name", direction: "asc" },
    pageSize: 25,
    staleTime: 15_000,
    refetchInterval: () => 30_000,
  });
  useRefusal(payees, onRefused);
  const currencies = useCurrencies(brand);
  const columns = usePayeeColumns(onOpen);
  const { filters, setFilters, selection, table } = payees;

  // The selection spans pages, so the rows of pages that were left are remembered.
  const [remembered, setRemembered] = useState<PromoterPayee[]>([]);
  // Of two entries with the same id the later one wins, so a row on the current page replaces its
  // remembered copy and its amounts follow the latest read.
  const known = new Map([...remembered, ...table.data].map((payee) => [payee.payeeId, payee]));
  // An id without a known row is dropped, so the result can be shorter than the set of ids.
  const payeesOf = (ids: ReadonlySet<string>) => [...ids].flatMap((id) => known.get(id) ?? []);
  const chosen = payeesOf(selection.selectedIds);
  // The limit and the texts go by people and not by selected rows, which is why this is not
  // `chosen.length`.
  const count = peopleAmong(chosen).length;
  const clearSelection = () => selection.onChange(new Set());
  // The dialog is mounted only while this is true, so its own state starts afresh at each opening.
  const [isCreating, setIsCreating] = useState(false);

  return (
    <>
      {!payees.isEmpty && (
        <FilterBar {...payees.filterBar} search={{ ...payees.filterBar.search, placeholder: t("search") }}>
          <ListFilter
            label={t("currency")}
            all={t("allCurrencies")}
            options={currencies.map((code) => ({ value: code, label: code }))}
            value={filters.currency}
            onChange={(currency) => setFilters({ currency })}
          />
          <ListFilter
            label={t("filter")}
            all={t("filters.all")}
            options={FILTERS.map((value) => ({ value, label: t(`filters.${value}`) }))}
            value={filters.filter}
            onChange={(filter) => setFilters({ filter })}
          />
        </FilterBar>
      )}
      <LoadState
        of={payees}
        failedTitle={t("loadFailed")}
        isEmpty={() => payees.isEmpty}
        empty={<EmptyState iconName="users" title={t("emptyTitle")} description={t("emptyBody")} />}
      >
        {() => (
          <>
            {table.data.some(({ waitingMinor }) => waitingMinor > 0) &&
              !table.data.some(({ readyMinor }) => readyMinor > 0) && (
                <Callout>
                  {t("waitingHint")}
                  <Link to={commissionAddress(brand, "payouts", "events")} className="tw:link">
                    {t("markEvents")}
                  </Link>
                </Callout>
              )}
            <div
              data-walkthrough="commission-payouts-create"
              className="tw:flex tw:flex-wrap tw:items-center tw:justify-end tw:gap-2"
            >
              <p aria-live="polite" className="tw:grow tw:text-ink-soft">
                {count ? t("chosen", { count }) : t("chooseHint")}
                {count > MOST_PEOPLE && (
                  <span className="tw:ml-2 tw:text-danger">{t("tooMany", { limit: format.number(MOST_PEOPLE) })}</span>
                )}
              </p>
              {count > 0 && (
                <Button variant="tertiary" onClick={clearSelection}>
                  {t("clear")}
                </Button>
              )}
              <Button disabled={!count || count > MOST_PEOPLE} onClick={() => setIsCreating(true)}>
                {tAll("createStatements.title")}
              </Button>
            </div>
            <DataTable
              {...table}
              aria-label={tAll("payouts.views.people")}
              data-walkthrough="commission-payouts-people"
              columns={columns}
              getRowId={({ payeeId }) => payeeId}
              emptyViewProps={{ emptyDataTitle: t("noMatches") }}
              onSortStateChange={(sort) => {
                // A new sort order starts with nothing selected. Rows still in `remembered` do no
                // harm, as they are looked up only by selected id.
                clearSelection();
                table.onSortStateChange(sort);
              }}
              selection={{
                selectedIds: selection.selectedIds,
                // The currency is part of the label so that rows with the same name in two
                // currencies can be told apart by a screen reader.
                labelOf: ({ name, email, currency }) => t("choose", { name: name || email, currency }),
                onChange(ids) {
                  // This has to use the `known` map of the current render, which still holds the
                  // page on screen. With two rows remembered from page one and one ticked on page
                  // two, three are stored; an unticked row is forgotten.
                  setRemembered(payeesOf(ids));
                  selection.onChange(ids);
                },
              }}
            />
          </>
        )}
      </LoadState>
      {isCreating && (
        <CreateStatementsDialog
          brand={brand}
          payees={chosen}
          onOpenStatement={onOpen}
          onClose={(wasSent) => {
            setIsCreating(false);
            // Closing without sending keeps the selection, so the user can adjust it and open the
            // dialog again.
            if (wasSent) clearSelection();
          }}
        />
      )}
    </>
  );
}
