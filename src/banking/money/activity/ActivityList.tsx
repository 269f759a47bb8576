/*
 * Shows a brand's money movements as a filterable, paged table. Period, currency and type live in
 * the list's filters, and changing one there is what asks for other rows. Balances are read beside
 * the list: they supply the currencies to filter by, and help tell an account that has never been
 * used from one whose movements are merely filtered out. On small screens some columns are hidden
 * and their values move into notes of the others.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { PeriodPicker } from "@/kit/date-picker/PeriodPicker";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { NotedCell } from "@/kit/table/NotedCell";
import { formatBankingMoney } from "../amounts";
import { activityQuery, MOVEMENT_TYPES, type Movement } from "../movement";
import { MovementAmount } from "../MovementAmount";
import { useBalances } from "../useBalances";

/**
 * Both the starting filters and what the clear button returns to, so clearing goes back to the
 * last 30 days, not to all time. An empty string means no restriction.
 */
const USUAL_FILTERS = { period: "last30Days", currency: "", type: "" };

export function ActivityList({ brandId }: { brandId: string }) {
  const { t } = useTranslation("vaultMoney", { keyPrefix: "activity" });
  const format = useFormat();
  // Taken once on mount, so the picker gets the same latest date on every render instead of a new
  // Date object each time.
  const [today] = useState(() => new Date());
  const { balances, currencies } = useBalances(brandId);
  const list = usePagedList(activityQuery(brandId), { filters: USUAL_FILTERS });

  // Builds one of the two selects, with the "all" choice first under the empty value. A filter
  // value that isn't among the options, such as a currency while the balances are still loading,
  // shows as nothing selected. Clearing the select writes the empty string, the same as choosing
  // "all".
  function filter(name: "currency" | "type", all: string, choices: { value: string; label: string }[]) {
    const options = [{ value: "", label: all }, ...choices];
    return (
      <Select
        ariaLabel={t(`${name}Label`)}
        className="tw:sm:w-48"
        options={options}
        value={options.find(({ value }) => value === list.filters[name]) ?? null}
        onChange={(option) => list.setFilters({ [name]: option?.value ?? "" })}
      />
    );
  }

  // The description is the heading if there is one, and the type then goes into the notes. Without
  // a description the type is the heading, and its note is dropped so that it isn't said twice. A
  // fee that is absent or 0 adds no note. Further notes come last.
  const what = ({ type, description, fee }: Movement, ...more: string[]) => (
    <NotedCell
      notes={[
        description && t(`type.${type}`),
        !!fee?.amount && t("includesFee", { fee: formatBankingMoney(fee) }),
        ...more,
      ]}
    >
      {description || t(`type.${type}`)}
    </NotedCell>
  );
  const columns: DataTableColumn<Movement>[] = [
    {
      key: "what",
      title: t("column.what"),
      width: "minmax(220px, 3fr)",
      render: (row) => what(row),
      // The time column is hidden on mobile, so the time joins the notes here.
      renderMobile: (row) => what(row, format.moment(row.postedAt)),
    },
    {
      key: "postedAt",
      title: t("column.when"),
      width: "minmax(170px, 1.4fr)",
      isHiddenOnMobile: true,
      render: ({ postedAt }) => format.moment(postedAt),
    },
    {
      key: "amount",
      title: t("column.amount"),
      align: "right",
      isMobileSummary: true,
      render: ({ amount }) => <MovementAmount amount={amount} />,
      // Likewise stands in for the balance column, which mobile hides.
      renderMobile: ({ amount, balanceAfter }) => (
        <NotedCell notes={[t("balanceAfterShort", { amount: formatBankingMoney(balanceAfter) })]}>
          <MovementAmount amount={amount} />
        </NotedCell>
      ),
    },
    {
      key: "balanceAfter",
      title: t("column.balanceAfter"),
      align: "right",
      isHiddenOnMobile: true,
      className: "tw:tabular-nums",
      render: ({ balanceAfter }) => formatBankingMoney(balanceAfter),
    },
  ];

  // The usual filter leaves out what moved before its days.
  const hasMoved = balances.some(({ total }) => total?.amount);
  // Three cases. With filters changed from the usual ones, the text speaks of filters and offers
  // to clear them. With the usual filters but a balance other than zero, money must have moved
  // earlier, so it still speaks of filters, without a button, as there is nothing to clear.
  // Otherwise the account reads as unused.
  const empty =
    list.isNarrowed || hasMoved ? (
      <EmptyState
        iconName="filter"
        title={t("emptyFilteredTitle")}
        description={t("emptyFilteredBody")}
        actions={
          list.isNarrowed && (
            <Button variant="tertiary" onClick={() => list.setFilters(USUAL_FILTERS)}>
              {t("clearFilters")}
            </Button>
          )
        }
      />
    ) : (
      <EmptyState iconName="arrows-cycle" title={t("emptyTitle")} description={t("emptyBody")} />
    );

  // The undefined search comes after the spread on purpose: it overrides what filterBar may bring,
  // and the other order would let that win. While the table is loading, a list without rows
  // doesn't count as empty, so changing a filter doesn't flash the empty message before the answer
  // is there.
  return (
    <section data-walkthrough="vault-activity-list" className="tw:flex tw:flex-col tw:gap-3">
      <SectionHeader level={2} title={t("listTitle")} subtitle={t("orderNote")} />
      <FilterBar {...list.filterBar} search={undefined} walkthroughId="vault-activity-filters">
        <PeriodPicker
          label={t("rangeLabel")}
          customLabel={t("range.custom")}
          maxDate={today}
          value={list.filters.period}
          onChange={(period) => list.setFilters({ period })}
        />
        {filter(
          "currency",
          t("allCurrencies"),
          currencies.map((value) => ({ value, label: value })),
        )}
        {filter(
          "type",
          t("allTypes"),
          [...MOVEMENT_TYPES, "other" as const].map((value) => ({ value, label: t(`type.${value}`) })),
        )}
      </FilterBar>
      <LoadState
        of={list}
        failedTitle={t("loadError")}
        isEmpty={(rows) => !rows.length && !list.table.isLoading}
        empty={empty}
      >
        {() => <DataTable {...list.table} aria-label={t("listTitle")} columns={columns} />}
      </LoadState>
    </section>
  );
}
