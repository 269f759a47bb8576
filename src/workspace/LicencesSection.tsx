import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { useFormat } from "@/kernel/format/useFormat";
import { notifySuccess } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { complianceDocuments, daysLeft, type ComplianceDocument } from "./compliance-documents";
import { LicenceForm } from "./records/LicenceForm";
import { useHolders } from "./records/useHolders";
import { useCollection } from "./useCollection";
import { useWorkspace } from "./useWorkspace";

const LOOKS = { expiring_soon: "pending" } as const;

/** The licences, permits and certificates of the event and its traders. `views` lead to the section's other lists. */
export function LicencesSection({ views }: { views?: ReactNode }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "licences" });
  const format = useFormat();
  const { canManage } = useWorkspace();
  const licences = useCollection(complianceDocuments);
  const { nameOf } = useHolders();
  const question = useConfirm();
  const [edited, setEdited] = useState<ComplianceDocument | "new">();
  const [refused, setRefused] = useState<ComplianceDocument>();

  async function remove(licence: ComplianceDocument) {
    const isSure = await question.confirm({
      title: t("deleteTitle"),
      message: t("deleteMessage", { kind: t(`kinds.${licence.documentKind}`), holder: nameOf(licence) }),
      confirmLabel: t("delete"),
      tone: "danger",
    });
    if (isSure)
      licences.remove(licence).then(
        () => notifySuccess(t("deleted")),
        () => {},
      );
  }

  function expiry(licence: ComplianceDocument) {
    const days = daysLeft(licence);
    if (days === null) return "—";
    const notes = days < 0 ? t("expired") : days <= 60 && t("daysLeft", { count: days });
    return <NotedCell notes={notes}>{format.venueDay(licence.expiresAt)}</NotedCell>;
  }

  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={t("subtitle")}
      actions={
        canManage && (
          <Button startIcon={<Icon name="plus" />} onClick={() => setEdited("new")}>
            {t("add")}
          </Button>
        )
      }
    >
      {views}
      <LoadState
        of={licences}
        empty={<EmptyState iconName="orders" title={t("emptyTitle")} description={canManage && t("emptyBody")} />}
      >
        {(rows) => (
          <DataTable
            aria-label={t("title")}
            data={rows}
            getRowId={({ id }) => id}
            initialSort={{ key: "expiresAt", direction: "asc" }}
            columns={[
              {
                key: "documentKind",
                title: t("licence"),
                sortable: true,
                width: "minmax(220px, 3fr)",
                render: ({ documentKind, documentNumber, issuingAuthority }) => (
                  <NotedCell notes={[documentNumber === "PENDING" ? t("noNumber") : documentNumber, issuingAuthority]}>
                    <span className="tw:font-medium tw:text-ink">{t(`kinds.${documentKind}`, documentKind)}</span>
                  </NotedCell>
                ),
              },
              { key: "holder", title: t("holder"), sortable: true, width: "minmax(160px, 2fr)", value: nameOf },
              {
                key: "expiresAt",
                title: t("expiresAt"),
                sortable: true,
                width: "minmax(130px, 1fr)",
                render: expiry,
              },
              {
                key: "status",
                title: t("status"),
                sortable: true,
                isMobileSummary: true,
                width: "minmax(150px, 2fr)",
                render: ({ status, rejectionReason, notes }) => (
                  <NotedCell notes={status === "rejected" ? rejectionReason : notes}>
                    <StatusBadge status={status} texts="eventManagement:licences.statuses" exceptions={LOOKS} />
                  </NotedCell>
                ),
              },
            ]}
            onRowClick={canManage ? setEdited : undefined}
            rowMenu={
              canManage
                ? (licence) => [
                    ["pending_review", "rejected"].includes(licence.status) && {
                      label: t("verify"),
                      onClick: () => void licences.change(licence, { status: "verified", rejectionReason: null }),
                    },
                    licence.status !== "rejected" && { label: t("reject"), onClick: () => setRefused(licence) },
                    { label: t("edit"), onClick: () => setEdited(licence) },
                    { label: t("delete"), variant: "danger", onClick: () => void remove(licence) },
                  ]
                : undefined
            }
          />
        )}
      </LoadState>
      {edited && <LicenceForm licence={edited === "new" ? undefined : edited} onClose={() => setEdited(undefined)} />}
      {refused && (
        <ReasonDialog
          isOpen
          title={t("rejectTitle")}
          confirmLabel={t("reject")}
          tone="danger"
          onConfirm={(rejectionReason) => licences.change(refused, { status: "rejected", rejectionReason })}
          onClose={() => setRefused(undefined)}
        />
      )}
      {question.dialog}
    </DashboardSectionShell>
  );
}
