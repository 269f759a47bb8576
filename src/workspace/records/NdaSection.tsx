import { useState } from "react";
import { useTranslation } from "react-i18next";
import { programmingItems } from "@/artists/programming-items";
import { useColumn } from "@/kernel/lists/columns";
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
import { ndaSignatures, ndaStateOf, type NdaSignature } from "../nda-signatures";
import { useCollection } from "../useCollection";
import { useWorkspace } from "../useWorkspace";
import { NdaForm } from "./NdaForm";

export function NdaSection() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "nda" });
  const { canManage } = useWorkspace();
  const signatures = useCollection(ndaSignatures);
  const items = useCollection(programmingItems).rows;
  const column = useColumn<NdaSignature>();
  const question = useConfirm();
  const [edited, setEdited] = useState<NdaSignature | "new">();

  async function ask(signature: NdaSignature, step: "revoke" | "delete", act: () => Promise<unknown>) {
    const isSure = await question.confirm({
      title: t(`${step}Title`),
      message: t(`${step}Message`, { name: signature.personName }),
      confirmLabel: t(step),
      tone: "danger",
    });
    if (isSure)
      act().then(
        () => notifySuccess(t(`${step}Done`)),
        () => {},
      );
  }

  const stepsOf = (signature: NdaSignature) => [
    { label: t("edit"), onClick: () => setEdited(signature) },
    ndaStateOf(signature) === "active" && {
      label: t("revoke"),
      onClick: () =>
        void ask(signature, "revoke", () => signatures.change(signature, { revokedAt: new Date().toISOString() })),
    },
    {
      label: t("delete"),
      variant: "danger" as const,
      onClick: () => void ask(signature, "delete", () => signatures.remove(signature)),
    },
  ];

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
      <LoadState
        of={signatures}
        empty={<EmptyState iconName="lock" title={t("emptyTitle")} description={canManage && t("emptyBody")} />}
      >
        {(rows) => (
          <DataTable
            aria-label={t("title")}
            data={rows}
            getRowId={({ id }) => id}
            columns={[
              {
                key: "personName",
                title: t("person"),
                sortable: true,
                width: "minmax(200px, 3fr)",
                render: ({ personName, organisation }) => (
                  <NotedCell notes={organisation}>
                    <span className="tw:font-medium tw:text-ink">{personName}</span>
                  </NotedCell>
                ),
              },
              {
                key: "programmingItemId",
                title: t("covers"),
                width: "minmax(170px, 2fr)",
                render: ({ programmingItemId }) =>
                  items.find(({ id }) => id === programmingItemId)?.title || t("wholeEvent"),
              },
              column.venueDay("signedOn", t("signedOn")),
              column.venueDay("expiresOn", t("expiresOn")),
              {
                key: "state",
                title: t("state"),
                sortable: true,
                isMobileSummary: true,
                value: ndaStateOf,
                render: (signature) => (
                  <StatusBadge status={ndaStateOf(signature)} texts="eventManagement:nda.states" />
                ),
              },
            ]}
            onRowClick={canManage ? setEdited : undefined}
            rowMenu={canManage ? stepsOf : undefined}
          />
        )}
      </LoadState>
      {edited && <NdaForm signature={edited === "new" ? undefined : edited} onClose={() => setEdited(undefined)} />}
      {question.dialog}
    </DashboardSectionShell>
  );
}
