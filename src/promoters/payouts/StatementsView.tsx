/*
 * Lists a brand's statements in a table with a search and a status filter, and passes the id of a
 * clicked row to onOpen. One usePagedList result feeds the filter bar, the load state and the
 * table, so all three act on the same list. An error that means the user may not see payouts also
 * goes to onRefused, for the page around this view to deal with.
 */
import { useTranslation } from "react-i18next";
import { pagedQuery } from "@/kernel/cache/queries";
import { useFormat } from "@/kernel/format/useFormat";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { NotedCell } from "@/kit/table/NotedCell";
import { commissionPath } from "../commission-paths";
import { formatCommissionMoney } from "../commission/describe-commission";
import { StatementStatusBadge } from "./statement-blocks";
import { CommissionStatementRow } from "./statement-records";
import { ListFilter, useRefusal, type PayoutsViewProps } from "./list-parts";

/**
 * Each value is both what the filter is set to and the key of its label. The badge knows more
 * codes than these: a failed payment, for one, shows on a statement that is still approved.
 */
const STATUSES = ["open", "approved", "paid", "cancelled"];

export function StatementsView({ brand, onOpen, onRefused }: PayoutsViewProps) {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "statements" });
  const format = useFormat();
  // With a staleTime of 0 a cached page counts as out of date at once, so a stored answer doesn't
  // spare a new request when the view is opened again.
  const statements = usePagedList(
    pagedQuery({ path: commissionPath(brand, "statements"), of: CommissionStatementRow }),
    {
      filters: { status: "" },
      staleTime: 0,
    },
  );
  // The hook's effect depends on onRefused as well as on the error, so a caller that passes a new
  // function on each render is told of the same refusal again each time.
  useRefusal(statements, onRefused);

  const columns: DataTableColumn<CommissionStatementRow>[] = [
    {
      key: "statement",
      title: t("list.statement"),
      width: "minmax(180px, 2fr)",
      // The statement's number is a note beside the person, and moves up to be the main text when
      // there is no name or email to show.
      render: ({ id, person }) => (
        <NotedCell notes={person && t("list.number", { id })}>
          {person?.name || person?.email || t("list.number", { id })}
        </NotedCell>
      ),
    },
    {
      key: "status",
      title: t("summary.status"),
      width: "minmax(170px, 1.4fr)",
      isMobileSummary: true,
      // A row has no payments to look through, so its payout state comes as a field of its own.
      render: ({ status, payoutState }) => <StatementStatusBadge status={status} payoutState={payoutState} />,
    },
    { key: "approvedAt", title: t("summary.approved"), render: ({ approvedAt }) => format.day(approvedAt) },
    { key: "paidAt", title: t("list.paid"), render: ({ paidAt }) => format.day(paidAt) },
    { key: "invoice", title: t("summary.invoice"), render: ({ invoiceNumber }) => invoiceNumber || "—" },
    {
      key: "amount",
      title: t("list.amount"),
      align: "right",
      isMobileSummary: true,
      // The total wins; until there is one, the commission stands in with a note that it is before
      // tax. A total of null and a commission of 900 show 900 with the note, a total of 1080 shows
      // 1080 without it, and two nulls show a dash. A total of 0 counts as a total.
      render({ totalMinor, commissionMinor, currency, exponent }) {
        const minor = totalMinor ?? commissionMinor;
        if (minor === null) return "—";
        return (
          <NotedCell notes={totalMinor === null && t("list.beforeTax")}>
            <span className="tw:tabular-nums">{formatCommissionMoney(minor, currency, exponent)}</span>
          </NotedCell>
        );
      },
    },
  ];

  // Two kinds of empty are kept apart: isEmpty hides the filter bar and shows the empty state,
  // while a table left without rows keeps the bar, so that the filter can be changed, and says
  // that nothing matches.
  return (
    <>
      {!statements.isEmpty && (
        <FilterBar {...statements.filterBar} search={{ ...statements.filterBar.search, placeholder: t("list.search") }}>
          <ListFilter
            label={t("summary.status")}
            all={t("list.anyStatus")}
            options={STATUSES.map((value) => ({ value, label: t(`status.${value}`) }))}
            value={statements.filters.status}
            onChange={(status) => statements.setFilters({ status })}
          />
        </FilterBar>
      )}
      <LoadState
        of={statements}
        failedTitle={t("list.loadFailed")}
        isEmpty={() => statements.isEmpty}
        empty={<EmptyState iconName="receipt" title={t("list.emptyTitle")} description={t("list.emptyBody")} />}
      >
        {() => (
          <DataTable
            {...statements.table}
            aria-label={t("list.label")}
            columns={columns}
            emptyViewProps={{ emptyDataTitle: t("list.noMatches") }}
            onRowClick={({ id }) => onOpen(id)}
          />
        )}
      </LoadState>
    </>
  );
}
