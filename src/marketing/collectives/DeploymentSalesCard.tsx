/*
 * Shows what a collective sold for one host and the commission that came of it. The totals come
 * from the report's aggregate and the table from its members, so the two are formatted separately:
 * totals through `money`, rows with each row's own currency.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Badge } from "@/kit/badges/Badge";
import { StatStrip } from "@/kit/display/StatStrip";
import { Card } from "@/kit/layout/Card";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { labelled } from "@/kit/values/labelled";
import { hostNameOf, type CollectiveDeploymentReport } from "./collective";

export function DeploymentSalesCard({ engagement, report: { aggregate, members } }: CollectiveDeploymentReport) {
  const { t } = useTranslation("collectives");
  const format = useFormat();
  // The aggregate is optional. Without one, the amount defaults to 0 and the currency comes from
  // the engagement, so a deployment with no sales in EUR shows zero euros and not an empty figure.
  const money = (amount = 0) => format.money(amount, aggregate?.currency ?? engagement.currency);
  const columns: DataTableColumn<(typeof members)[number]>[] = [
    { key: "name", title: t("sales.member"), isMobileSummary: true, render: ({ name }) => name || t("sales.member") },
    { key: "tickets", title: t("sales.ticketsSold"), align: "right", render: (row) => format.number(row.ticketsSold) },
    {
      key: "revenue",
      title: t("sales.revenue"),
      align: "right",
      // Uses the row's currency and not `money`, which would format the amount in the currency of
      // the totals.
      render: (row) => format.money(row.grossRevenue, row.currency),
    },
    {
      key: "owed",
      title: t("sales.commissionOwed"),
      align: "right",
      isMobileSummary: true,
      render: (row) => <strong className="tw:text-ink">{format.money(row.commissionOwed, row.currency)}</strong>,
    },
  ];
  // The badge needs both an aggregate and a commission type other than "none"; the strip below it
  // still shows the amount owed, as zero where there is no aggregate. The member table is left out
  // when the report has no members.
  return (
    <Card
      title={labelled(t("deployments.host"), hostNameOf(engagement))}
      contentClassName="tw:flex tw:flex-col tw:gap-4"
      rightAction={
        aggregate &&
        engagement.commissionType !== "none" && (
          <Badge variant="success" text={labelled(t("commission.owed"), money(aggregate.commissionOwed))} />
        )
      }
    >
      <StatStrip
        items={[
          { key: "tickets", label: t("sales.ticketsSold"), value: format.number(aggregate?.ticketsSold ?? 0) },
          { key: "revenue", label: t("sales.revenue"), value: money(aggregate?.grossRevenue) },
          { key: "owed", label: t("sales.commissionOwed"), value: money(aggregate?.commissionOwed) },
        ]}
      />
      {members.length > 0 && (
        <DataTable
          aria-label={t("sales.byMember", { host: hostNameOf(engagement) })}
          columns={columns}
          data={members}
          getRowId={({ collectiveMemberId }) => collectiveMemberId}
        />
      )}
    </Card>
  );
}
