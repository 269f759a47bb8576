/*
 * Lists an event's pass types, with editing and deleting in each row's menu. The rows come from
 * the parent as a prop, so they are not altered here: a deletion goes to the API, and `refreshes`
 * names the path whose data is then out of date.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { DataTable } from "@/kit/table/DataTable";
import { passTypesPath, type PassType } from "./entry-passes";
import { PassTypeDialog } from "./pass-dialogs";

export function PassTypesTable({ eventId, passTypes }: { eventId: string; passTypes: PassType[] }) {
  const { t } = useTranslation("events");
  const format = useFormat();
  // Holds the chosen row itself; while it is set the dialog is open, and closing clears it.
  const [edited, setEdited] = useState<PassType>();
  // The row menu's start(type) asks for confirmation, and `write` then receives that same type.
  const remove = useWrite({
    write: ({ id }: PassType) => apiClient.delete(`${passTypesPath(eventId)}/${id}`),
    refreshes: { path: passTypesPath(eventId) },
    success: t("multiEntryPasses.successDeleted"),
    confirm: {
      title: t("multiEntryPasses.warning"),
      message: t("multiEntryPasses.confirmDeletePassType"),
      confirmLabel: t("common:delete"),
      tone: "danger",
    },
  });
  return (
    <>
      <DataTable
        aria-label={t("multiEntryPasses.manageTypes")}
        data={passTypes}
        getRowId={({ id }) => id}
        columns={[
          { key: "name", title: t("common:name"), isMobileSummary: true, isPrimaryTextColor: true },
          {
            key: "description",
            title: t("multiEntryPasses.description"),
            // `||` rather than `??`, so an empty description gets the dash as well as a missing
            // one.
            render: ({ description }) => description || "—",
          },
          { key: "type", title: t("multiEntryPasses.type"), render: ({ type }) => t(`multiEntryPasses.kinds.${type}`) },
          {
            key: "maxUsesPerEvent",
            title: t("multiEntryPasses.maxUses"),
            align: "right",
            render: ({ maxUsesPerEvent }) => format.number(maxUsesPerEvent),
          },
        ]}
        rowMenu={(type) => [
          { label: t("common:edit"), onClick: () => setEdited(type) },
          { label: t("common:delete"), variant: "danger", onClick: () => remove.start(type) },
        ]}
      />
      {edited && <PassTypeDialog eventId={eventId} passType={edited} onClose={() => setEdited(undefined)} />}
      {remove.dialog}
    </>
  );
}
