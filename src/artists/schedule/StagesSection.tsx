import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useColumn } from "@/kernel/lists/columns";
import { Button } from "@/kit/actions/Button";
import { StageBadge } from "@/kit/badges/StageBadge";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { stages as stageList, type StageRecord } from "../stages";
import { StageEditor } from "./StageEditor";

export function StagesSection() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "stages" });
  const { eventName, permissions } = useWorkspace();
  const mayManage = permissions.canManageStages;
  const stages = useCollection(stageList);
  const column = useColumn<StageRecord>();
  const question = useConfirm();
  const [edited, setEdited] = useState<StageRecord | "new">();

  async function remove(stage: StageRecord) {
    setEdited(undefined);
    const isSure = await question.confirm({
      title: t("deleteTitle"),
      message: t("deleteMessage", { name: stage.name, event: eventName }),
      confirmLabel: t("delete"),
      tone: "danger",
    });
    if (isSure) void stages.remove(stage);
  }

  return (
    <DashboardSectionShell
      title={t("title")}
      actions={
        mayManage && (
          <Button startIcon={<Icon name="plus" />} onClick={() => setEdited("new")}>
            {t("add")}
          </Button>
        )
      }
    >
      <LoadState of={stages} empty={<EmptyState title={t("none")} description={mayManage && t("noneHint")} />}>
        {(rows) => (
          <DataTable
            aria-label={t("title")}
            data-walkthrough="em-stages-table"
            data={rows}
            getRowId={({ id }) => id}
            columns={[
              {
                key: "name",
                title: t("name"),
                sortable: true,
                width: "minmax(180px, 3fr)",
                render: ({ name, color }) => <StageBadge name={name} color={color} labelClassName="tw:text-ink" />,
              },
              column.count("capacity", t("capacity"), { isMobileSummary: true }),
            ]}
            onRowClick={mayManage ? setEdited : undefined}
            rowMenu={
              mayManage
                ? (stage) => [
                    { label: t("edit"), onClick: () => setEdited(stage) },
                    { label: t("delete"), variant: "danger", onClick: () => void remove(stage) },
                  ]
                : undefined
            }
          />
        )}
      </LoadState>
      {edited && (
        <StageEditor
          stage={edited === "new" ? undefined : edited}
          onDelete={(stage) => void remove(stage)}
          onClose={() => setEdited(undefined)}
        />
      )}
      {question.dialog}
    </DashboardSectionShell>
  );
}
