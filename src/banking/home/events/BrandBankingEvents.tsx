/*
 * Lists the open brand's events in a paged table with their dates, lifecycle and payout state. The
 * tabs and the search box both act on one paged list object, which also feeds the table and the
 * load state. From a row, the user goes on to that event's money page.
 */
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useFormat } from "@/kernel/format/useFormat";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { RowLink } from "@/kit/table/RowLink";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { vaultEventsWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { bankingEventsQuery, type BankingEvent } from "../../events/banking-event";
import { useBankingAccount } from "../../account/useBankingAccount";
import { LifecycleBadge, PayoutBadge } from "./badges";
import { eventMoneyAddress } from "../../event-payees";
import { eventDatesText } from "./event-money";

const { anchors } = vaultEventsWalkthrough;
/**
 * The left side is the filter value the list works with and the tab's value; the right side only
 * completes the translation key. Choosing payout_due sets the filter to payout_due while its label
 * comes from filter.payoutDue. The order here is the order of the tabs.
 */
const FILTERS = { all: "all", upcoming: "upcoming", ended: "ended", payout_due: "payoutDue", on_hold: "onHold" };

export function BrandBankingEvents() {
  const { t } = useTranslation("vault", { keyPrefix: "events" });
  const format = useFormat();
  const navigate = useNavigate();
  const brand = useOpenBrand();
  // The menu's banking entries wait for the account.
  useBankingAccount(brand.id);
  // Starts on the filter all, which must stay one of the tab values above so that a tab is
  // selected on arrival.
  const events = usePagedList(bankingEventsQuery(brand.id), {
    filters: { filter: "all" },
    pageSize: 25,
  });
  // Held back until the list has data, since the table that one of the anchors marks isn't
  // rendered before then.
  useWalkthrough(vaultEventsWalkthrough, { enabled: !!events.data });
  // Shared by the link in the name column and the click on a row, so both lead to the same page.
  const addressOf = ({ eventId }: BankingEvent) => eventMoneyAddress(brand.id, eventId);

  // Only two states have a date to show: paid gives the single day of payment, expected gives a
  // range of days. Any other state shows a dash, even if the payout carries dates.
  function payoutDate({ payout: { state, paidAt, expectedFrom, expectedTo } }: BankingEvent) {
    if (state === "paid") return format.day(paidAt);
    return state === "expected" ? format.dayRange(expectedFrom, expectedTo) : "—";
  }
  const columns: DataTableColumn<BankingEvent>[] = [
    {
      key: "name",
      title: t("column.event"),
      width: "minmax(200px, 2fr)",
      isMobileSummary: true,
      render: (event) => <RowLink to={addressOf(event)}>{event.name}</RowLink>,
    },
    {
      key: "dates",
      title: t("column.dates"),
      width: "minmax(140px, 1.5fr)",
      isMobileSummary: true,
      // An event without dates yields empty text, which the fallback turns into a dash so that the
      // cell isn't blank.
      render: (event) => eventDatesText(event) || "—",
    },
    { key: "lifecycle", title: t("column.status"), render: (event) => <LifecycleBadge state={event.lifecycle} /> },
    {
      key: "payout",
      title: t("column.payout"),
      width: "minmax(150px, 1fr)",
      isMobileSummary: true,
      render: (event) => <PayoutBadge {...event} />,
    },
    { key: "payoutDate", title: t("column.payoutDate"), width: "minmax(140px, 1.5fr)", render: payoutDate },
  ];

  // The tabs and search sit outside the load state, so they stay in place while the list loads,
  // fails or is empty. Two empty cases are kept apart: isEmpty replaces the whole table with an
  // empty state, while a table that is shown without rows uses the noMatch text.
  return (
    <DashboardSectionShell title={t("title")} subtitle={t("subtitle")} walkthroughId={anchors.intro}>
      <div data-walkthrough={anchors.filters} className="tw:flex tw:flex-col tw:gap-4">
        <TabsGroup
          aria-label={t("filterLabel")}
          tabs={Object.entries(FILTERS).map(([value, key]) => ({ value, label: t(`filter.${key}`) }))}
          selectedValue={events.filters.filter}
          onChange={(filter) => events.setFilters({ filter })}
        />
        <FilterBar search={{ ...events.filterBar.search, placeholder: t("search") }} />
      </div>
      <LoadState
        of={events}
        failedTitle={t("errors.load")}
        isEmpty={() => events.isEmpty}
        empty={<EmptyState iconName="events" title={t("emptyTitle")} description={t("emptyBody")} />}
      >
        {() => (
          <DataTable
            {...events.table}
            aria-label={t("title")}
            data-walkthrough={anchors.table}
            columns={columns}
            getRowId={({ eventId }) => eventId}
            emptyViewProps={{ emptyDataTitle: t("noMatch") }}
            onRowClick={(event) => void navigate(addressOf(event))}
          />
        )}
      </LoadState>
    </DashboardSectionShell>
  );
}
