/*
 * Lists the report's members in a table that can be searched, filtered by team status and sorted.
 * The status and the search come from the list controls, and the rows are worked out afresh from
 * the report on each render, first by status and then by search. Nothing is fetched here, so
 * filtering reaches only the members that the report holds. A click on a row hands the whole
 * member to the caller.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { Select } from "@/kit/select/Select";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { PersonCell } from "@/kit/table/PersonCell";
import { compareNames } from "@/kit/values/compare-names";
import { noted } from "@/kit/values/sentences";
import { searchFor } from "@/kit/values/typed-search";
import { brandPromotersWalkthrough } from "@/kit/walkthrough/definitions/analytics";
import { memberNameOf } from "./describe-insight";
import { PromoterMomentumCell, TeamStatusCell } from "./member-cells";
import { TEAM_STATUSES, type PromoterReport, type PromoterReportMember as Member } from "./promoter-report";
import { useResultColumns } from "./result-columns";

/**
 * Positive when the recent window sold more: 12 recent and 20 prior tickets give -8.
 */
const gainOf = ({ recent, prior }: Member) => recent.tickets - prior.tickets;

export function MembersTable({ report, onOpen }: { report: PromoterReport; onOpen: (member: Member) => void }) {
  const { t } = useTranslation("brandPromoters");
  const format = useFormat();
  const { filters, setFilters, filterBar } = useListAddress({ filters: { status: "" } }).controls;
  const nameOf = (member: Member) => memberNameOf(t, member);
  // An empty status lets everyone through. Both the rows and the counts in the menu rely on this,
  // so a count matches what its choice will show before any search.
  const having = (status: string) => report.members.filter((member) => !status || member.status === status);
  const isFound = searchFor(filterBar.search.value);
  // The search sees the name as displayed, so the wording for an unnamed member can be found too.
  const rows = having(filters.status).filter((member) => isFound(`${nameOf(member)} ${member.email}`));

  // Counted over the whole report, so typing in the search leaves these numbers alone. A status
  // that nobody has stays on offer.
  const statuses = [
    { value: "", label: t("table.filterAll", { count: report.members.length }) },
    ...TEAM_STATUSES.map((value) => ({ value, label: noted(t(`status.${value}`), having(value).length) })),
  ];
  // The columns in the middle come from a hook, so this array can't be built inside a condition or
  // a callback.
  const columns: DataTableColumn<Member>[] = [
    {
      key: "member",
      title: t("table.member"),
      width: "minmax(200px, 2fr)",
      sortable: true,
      // Compares the names as shown, so unnamed members sort by the wording they get.
      sortFn: (a, b) => compareNames(nameOf(a), nameOf(b)),
      // A deleted account has its notice where the email would be.
      render: (member) => (
        <PersonCell
          variant="condensed"
          name={nameOf(member)}
          email={member.accountDeleted ? t("member.accountDeleted") : member.email}
        />
      ),
    },
    {
      key: "status",
      title: t("table.status"),
      width: "minmax(150px, 2fr)",
      sortable: true,
      render: (member) => <TeamStatusCell member={member} />,
    },
    ...useResultColumns<Member>(report.reportingCurrency, report.unconverted),
    {
      key: "momentum",
      width: "minmax(140px, 2fr)",
      title: t("table.momentum", { days: report.momentumWindowDays }),
      sortable: true,
      // Ranks by the change in tickets, not by its proportion: going from 0 to 5 is level with
      // going from 100 to 105.
      sortFn: (a, b) => gainOf(a) - gainOf(b),
      render: (member) => <PromoterMomentumCell member={member} />,
    },
    {
      key: "eventsWithSales",
      title: t("table.eventsWithSales"),
      width: "max-content",
      align: "right",
      sortable: true,
      render: (member) => format.number(member.eventsWithSales),
    },
  ];

  // The first sort names "tickets", which is no key of the columns written out above, so
  // useResultColumns has to supply it. When the report is truncated, the subtitle gives the number
  // of members received, not the size of the team.
  return (
    <section
      data-walkthrough={brandPromotersWalkthrough.anchors.members}
      className="tw:flex tw:min-w-0 tw:flex-col tw:gap-3"
    >
      <SectionHeader
        title={t("table.title")}
        subtitle={report.truncated && t("table.truncated", { count: report.members.length })}
      />
      <FilterBar {...filterBar} search={{ ...filterBar.search, placeholder: t("table.searchPlaceholder") }}>
        <Select
          ariaLabel={t("table.filterLabel")}
          options={statuses}
          value={statuses.find(({ value }) => value === filters.status)}
          onChange={(option) => setFilters({ status: option?.value })}
        />
      </FilterBar>
      <DataTable
        aria-label={t("table.title")}
        columns={columns}
        data={rows}
        getRowId={(member) => member.customerId}
        initialSort={{ key: "tickets", direction: "desc" }}
        isPaginationEnabled
        onRowClick={onOpen}
        onMobileRowClick={onOpen}
        emptyViewProps={{ emptyDataTitle: t("table.emptyTitle"), emptyDataText: t("table.emptyBody") }}
      />
    </section>
  );
}
