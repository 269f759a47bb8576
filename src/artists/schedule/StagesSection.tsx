import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useColumns } from "@/kernel/lists/columns";
import { Button } from "@/kit/actions/Button";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { NumberField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { stages as stageList, type StageRecord } from "../stages";

const NEW_STAGE: StageRecord = { id: "", name: "", capacity: 500, color: "#bbbff4", version: 0 };

export function StagesSection() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "stages" });
  const { permissions } = useWorkspace();
  const stages = useCollection(stageList);
  const column = useColumns<StageRecord>();
  const question = useConfirm();
  const [edited, setEdited] = useState<StageRecord>();

  async function remove(stage: StageRecord) {
    const request = { title: t("deleteTitle"), message: t("deleteMessage", { ...stage }), confirmLabel: t("delete") };
    if (await question.confirm({ ...request, tone: "danger" })) void stages.remove(stage);
  }

  return (
    <DashboardSectionShell
      title={t("title")}
      actions={
        permissions.canManageStages && (
          <Button startIcon={<Icon name="plus" />} onClick={() => setEdited(NEW_STAGE)}>
            {t("add")}
          </Button>
        )
      }
    >
      <LoadState of={stages} empty={<EmptyState title={t("none")} description={t("noneHint")} />}>
        {(rows) => (
          <DataTable
            aria-label={t("title")}
            data={rows}
            getRowId={({ id }) => id}
            columns={[{ key: "name", title: t("name"), sortable: true }, column.count("capacity", t("capacity"))]}
            rowMenu={(stage) => [
              permissions.canManageStages && { label: t("edit"), onClick: () => setEdited(stage) },
              permissions.canManageStages && {
                label: t("delete"),
                variant: "danger",
                onClick: () => void remove(stage),
              },
            ]}
          />
        )}
      </LoadState>
      {edited && (
        <FormDialog
          title={t(edited === NEW_STAGE ? "add" : "edit")}
          initialValues={edited}
          valuesOf={stages.readCopy}
          onSubmit={(stage, { changes }) => (edited === NEW_STAGE ? stages.add(stage) : stages.change(stage, changes))}
          onClose={() => setEdited(undefined)}
        >
          <TextField name="name" label={t("name")} required />
          <NumberField name="capacity" label={t("capacity")} min={1} required />
        </FormDialog>
      )}
      {question.dialog}
    </DashboardSectionShell>
  );
}
