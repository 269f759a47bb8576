/*
 * Lists a promoter's payout statements and opens one of them in a drawer over the list. The
 * address holds the open statement: a row or its button navigates to the statement's path, the
 * route parameter mounts the drawer, and closing goes back to the list's path. The query string
 * travels along in both directions, so the list keeps its place. The drawer loads its own
 * statement by id, and borrows the organiser's name from the list when its own answer has none.
 */
import { useTranslation } from "react-i18next";
import { Link, useLocation, useNavigate, useParams } from "react-router";
import { pagedQuery } from "@/kernel/cache/queries";
import { useFormat } from "@/kernel/format/useFormat";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { OVER_LIST, useCloseToList } from "@/kernel/lists/useStepBack";
import { Button } from "@/kit/actions/Button";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { myPayoutsWalkthrough } from "@/kit/walkthrough/definitions/promoters";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { myCommissionPath } from "../commission-paths";
import { formatCommissionMoney } from "../commission/describe-commission";
import { StatementStatusBadge } from "../payouts/statement-blocks";
import { CommissionStatementRow } from "../payouts/statement-records";
import { StatementDrawer } from "../payouts/StatementDrawer";
import { inPayoutWords } from "../commission/load-failure";

/**
 * Both the way into a statement and the way back are built on this path, so it has to match the
 * route that renders this page.
 */
const ADDRESS = "/my-commission/payouts";

const myPayoutsQuery = pagedQuery({ path: myCommissionPath("payouts"), of: CommissionStatementRow });

export function MyCommissionPayoutsPage() {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "myPayouts" });
  const format = useFormat();
  const navigate = useNavigate();
  const closeToList = useCloseToList();
  const { search } = useLocation();
  // Empty on the plain list address. The drawer mounts for digits alone: "7002" opens it, while ""
  // or "abc" leaves just the list.
  const { statementId = "" } = useParams();
  const statements = usePagedList(myPayoutsQuery, { staleTime: 0 });
  // The walkthrough waits for the rows and stays off while the address names a statement, as the
  // drawer would cover the list it points at.
  useWalkthrough(myPayoutsWalkthrough, { enabled: !!statements.data && !statementId });
  // Statement 7002 under the search "?page=2" becomes "/my-commission/payouts/7002?page=2".
  const addressOf = ({ id }: CommissionStatementRow) => `${ADDRESS}/${id}${search}`;
  // Shared by the row click and the button, so that both mark the step as one over the list and
  // leave the scroll position alone.
  const overList = { state: OVER_LIST, preventScrollReset: true };
  // Tries the record's own name, then the loaded row with the same id, then a general word. The
  // drawer needs the later steps: a statement opened straight from its address may come before the
  // list has loaded, or may not be on the loaded page.
  const organiserOf = ({ id, brandName }: { id: string; brandName: string }) =>
    brandName || statements.data?.find((row) => row.id === id)?.brandName || t("organiserFallback");

  const columns: DataTableColumn<CommissionStatementRow>[] = [
    { key: "brandName", title: t("brand"), width: "minmax(160px, 2fr)", render: organiserOf },
    {
      key: "totalMinor",
      title: t("amount"),
      width: "minmax(150px, 1.6fr)",
      isMobileSummary: true,
      // Null means that there is no amount yet, and gets words in its place. The strict comparison
      // matters, because a total of 0 is a real amount and must be formatted as money.
      render: ({ totalMinor, currency, exponent }) =>
        totalMinor === null ? (
          <span className="tw:whitespace-normal tw:text-ink-soft">{t("amountLater")}</span>
        ) : (
          <span className="tw:tabular-nums">{formatCommissionMoney(totalMinor, currency, exponent)}</span>
        ),
    },
    {
      key: "status",
      title: t("status"),
      width: "minmax(170px, 1.3fr)",
      isMobileSummary: true,
      render: ({ status, payoutState }) => <StatementStatusBadge status={status} payoutState={payoutState} />,
    },
    { key: "approvedAt", title: t("approved"), render: ({ approvedAt }) => format.day(approvedAt) },
    { key: "paidAt", title: t("paid"), render: ({ paidAt }) => format.day(paidAt) },
    { key: "invoiceNumber", title: t("invoice"), render: ({ invoiceNumber }) => invoiceNumber || "—" },
    {
      key: "open",
      width: "150px",
      align: "right",
      isMobileSummary: true,
      // A real link beside the row click, so a statement can also be reached by keyboard or opened
      // in a new tab.
      render: (row) => (
        <Button as={Link} to={addressOf(row)} {...overList} variant="tertiary" size="xs">
          {t("open")}
        </Button>
      ),
    },
  ];

  // The drawer is keyed by the statement's id, so moving from one statement to another mounts a
  // fresh drawer and carries no state over.
  return (
    <DashboardSectionShell title={t("title")} subtitle={t("intro")} back={{ to: "/my-commission", label: t("back") }}>
      <div data-walkthrough={myPayoutsWalkthrough.anchors.myPayoutsList}>
        <LoadState
          of={inPayoutWords(statements)}
          failedTitle={t("loadFailed")}
          isEmpty={() => statements.isEmpty}
          empty={<EmptyState iconName="cash-money" title={t("emptyTitle")} description={t("emptyBody")} />}
        >
          {() => (
            <DataTable
              {...statements.table}
              aria-label={t("title")}
              columns={columns}
              onRowClick={(row) => void navigate(addressOf(row), overList)}
            />
          )}
        </LoadState>
      </div>
      {/^\d+$/.test(statementId) && (
        <StatementDrawer
          key={statementId}
          path={myCommissionPath("payouts", statementId)}
          title={(statement) => t("statementTitle", { brand: organiserOf(statement) })}
          organiser={organiserOf}
          onClose={() => closeToList(ADDRESS + search)}
        />
      )}
    </DashboardSectionShell>
  );
}
