/*
 * Shows a single agreement, picked by the provider and agreement ids in the route, with its
 * totals, terms, advances and repayments, and opens the export dialog. The agreement query comes
 * first: the two lists are drawn by its render function, so they start their own reads after it
 * and take their currency from it. One API path is built at the top and handed down. The export
 * hook is called by the page and not by the dialog, so the chosen kind and the followed task
 * outlast a closed dialog.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useParams } from "react-router";
import { useFormat } from "@/kernel/format/useFormat";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { repaymentStatusKey } from "@/kernel/roles/capital-portal-access";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { capitalPortalAgreementWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { AgreementBadge, AgreementTerms } from "../agreement-display";
import { formatDecimal, type CapitalAdvance } from "../capital-records";
import { CapitalExportDialog } from "./CapitalExportDialog";
import { PortalLoadState, TotalsStrip } from "./portal-pieces";
import { advancesQuery, agreementPath, agreementQuery, providerAddress, repaymentsQuery } from "./portal-service";
import type { Repayment } from "./portal-service";
import { useCapitalAgreementExport } from "./useCapitalAgreementExport";

/**
 * The marks on the page and the call to `useWalkthrough` draw on the same definition, so a step
 * and the part it points at share one name.
 */
const { anchors } = capitalPortalAgreementWalkthrough;

export function CapitalPortalAgreement() {
  const { t } = useTranslation("capitalPortal");
  // The defaults turn `string | undefined` into the plain string that the path builders and the
  // export hook ask for.
  const { provider: providerId = "", agreement: agreementId = "" } = useParams();
  const path = agreementPath(providerId, agreementId);
  const query = useQuery(agreementQuery(path));
  const [isExporting, setIsExporting] = useState(false);
  // Called on each render, as hooks must be, whether or not the dialog is open. Passing
  // `isExporting` as `enabled` holds back the read of recent exports until the dialog opens, and
  // each opening clears the errors of earlier attempts.
  const file = useCapitalAgreementExport(providerId, agreementId, isExporting);
  // Undefined until the first load succeeds. Until then the header has a general title, no badge
  // and no export button.
  const shown = query.data;
  // The tour waits for the data because the parts it points at are not drawn before then.
  useWalkthrough(capitalPortalAgreementWalkthrough, { enabled: !!shown });
  return (
    <DashboardSectionShell
      back={{ to: providerAddress(providerId), label: t("agreement.back") }}
      title={shown?.brandName || t("agreement.title")}
      badge={shown && <AgreementBadge state={shown.state} />}
      actions={
        shown && (
          <Button
            startIcon={<Icon name="download" />}
            data-walkthrough={anchors.export}
            onClick={() => setIsExporting(true)}
          >
            {t("export.start")}
          </Button>
        )
      }
    >
      <PortalLoadState of={query}>
        {(agreement) => (
          <>
            <div data-walkthrough={anchors.totals}>
              <TotalsStrip totals={agreement} />
            </div>
            <Card title={t("agreement.terms")} data-walkthrough={anchors.terms}>
              <AgreementTerms agreement={agreement} />
            </Card>
            <Advances path={path} currency={agreement.currency} />
            <Repayments path={path} currency={agreement.currency} />
          </>
        )}
      </PortalLoadState>
      {isExporting && <CapitalExportDialog file={file} onClose={() => setIsExporting(false)} />}
    </DashboardSectionShell>
  );
}

/**
 * `path` is the agreement's API path, from which both list queries derive theirs. `currency` is
 * the agreement's too, since the amounts in the rows are formatted with it.
 */
interface ListProps {
  path: string;
  currency: string;
}

/**
 * Builds the amount column for both tables. The constraint asks only for a string `amount`, so one
 * function fits advances and repayments alike, and the value reaches `formatDecimal` without being
 * turned into a number here.
 */
const amountColumn = <Row extends { amount: string }>(title: string, currency: string): DataTableColumn<Row> => ({
  key: "amount",
  title,
  align: "right",
  isMobileSummary: true,
  render: ({ amount }) => formatDecimal(amount, currency),
});

/**
 * Reads the advances as one plain list, so the table is given its rows and row ids directly.
 * `Repayments` is paged and gets those from `list.table` instead.
 */
function Advances({ path, currency }: ListProps) {
  const { t } = useTranslation("capitalPortal");
  const format = useFormat();
  const advances = useQuery(advancesQuery(path));
  const columns: DataTableColumn<CapitalAdvance>[] = [
    { key: "paidOn", title: t("advances.date"), render: ({ paidOn }) => format.venueDay(paidOn) },
    { key: "reference", title: t("providers.reference"), render: (row) => row.providerReference || "—" },
    {
      key: "status",
      title: t("repayments.status"),
      isMobileSummary: true,
      // A reversed advance stays in the table with its full amount; only the badge tells it apart.
      render: ({ reversed }) => (
        <Badge variant={reversed ? "silver" : "success"} text={t(reversed ? "advances.reversed" : "advances.paid")} />
      ),
    },
    amountColumn(t("advances.amount"), currency),
  ];
  return (
    <Card title={t("advances.title")} data-walkthrough={anchors.advances}>
      <PortalLoadState of={advances} empty={<p className="tw:text-ink-soft">{t("advances.empty")}</p>}>
        {(rows) => (
          <DataTable aria-label={t("advances.title")} columns={columns} data={rows} getRowId={({ id }) => id} />
        )}
      </PortalLoadState>
    </Card>
  );
}

/**
 * The rows travel inside `list.table`, which is why the render function takes no argument, and why
 * emptiness is asked of `list.isEmpty` rather than judged from the data.
 */
function Repayments({ path, currency }: ListProps) {
  const { t } = useTranslation("capitalPortal");
  const format = useFormat();
  const list = usePagedList(repaymentsQuery(path));
  const columns: DataTableColumn<Repayment>[] = [
    { key: "createdAt", title: t("repayments.date"), render: ({ createdAt }) => format.moment(createdAt) },
    {
      key: "status",
      title: t("repayments.status"),
      isMobileSummary: true,
      // The status was already normalised when the record was read in `portal-service`, so
      // `repaymentStatusKey` works on that form and not on the server's raw word.
      render: ({ status }) => <StatusBadge status={status} text={t(repaymentStatusKey(status))} />,
    },
    amountColumn(t("repayments.amount"), currency),
  ];
  return (
    <Card title={t("repayments.title")} data-walkthrough={anchors.repayments}>
      <PortalLoadState
        of={list}
        isEmpty={() => list.isEmpty}
        empty={<p className="tw:text-ink-soft">{t("repayments.empty")}</p>}
      >
        {() => <DataTable {...list.table} variant="embedded" aria-label={t("repayments.title")} columns={columns} />}
      </PortalLoadState>
    </Card>
  );
}
