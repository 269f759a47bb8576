/*
 * Shows an event's custom fields in a settings card, one table per group, and lets the user add,
 * edit and delete them. The query supplies the groups, and `editing` holds the field handed to the
 * dialog, so setting it opens the dialog and clearing it closes it. Adding and editing share that
 * one path, because `newField` gives a draft of the same shape as a stored field. Deleting goes
 * through `useWrite`, which gets the confirmation texts and the path to refresh.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useWrite } from "@/kernel/form/useWrite";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { AddButton } from "../cards/AddButton";
import { Note } from "../cards/Note";
import { SettingsCard } from "../cards/SettingsCard";
import { customFieldsPath, customFieldsQuery, deleteCustomField, FIELD_TYPES, newField } from "./custom-fields";
import type { CustomField, CustomFieldGroup } from "./custom-fields";
import { CustomFieldDialog } from "./CustomFieldDialog";

/**
 * Keyed by group type. `Partial` makes a lookup possibly undefined, so a group type that isn't
 * listed here has to be handled where the texts are read.
 */
const GROUP_TEXTS: Partial<Record<string, { heading: string; none: string }>> = {
  order: {
    heading: "events:eventSettings.customFields.ofOrders.title",
    none: "events:eventSettings.customFields.ofOrders.none",
  },
  ticket: {
    heading: "events:eventSettings.customFields.ofTickets.title",
    none: "events:eventSettings.customFields.ofTickets.none",
  },
};

export function CustomFieldsCard({ eventId }: { eventId: string }) {
  const { t } = useTranslation();
  const groups = useQuery(customFieldsQuery(eventId));
  const [editing, setEditing] = useState<CustomField>();
  const remove = useWrite({
    write: (field: CustomField) => deleteCustomField(eventId, field),
    refreshes: { path: customFieldsPath(eventId) },
    confirm: {
      title: t("events:eventSettings.customFields.deleteTitle"),
      message: t("deleteCustomFieldConfirm"),
      confirmLabel: t("delete"),
      tone: "danger",
    },
  });

  const columns: DataTableColumn<CustomField>[] = [
    { key: "label", title: t("label"), width: "minmax(140px, 2fr)" },
    {
      key: "type",
      title: t("type"),
      isMobileSummary: true,
      // A type outside `FIELD_TYPES` is shown as it was sent, so that no text key is built for it.
      render: ({ type }) => (FIELD_TYPES.includes(type) ? t(`customFieldTypes.${type}`) : type),
    },
    { key: "name", title: t("name") },
    { key: "defaultValue", title: t("defaultValue"), render: ({ defaultValue }) => defaultValue || "—" },
    { key: "order", title: t("events:eventSettings.customFields.order"), align: "right", width: "80px" },
  ];

  // A plain function called while rendering, not a component: it shares `columns`, `setEditing`
  // and `remove` with the card, and must not call hooks, since the number of groups can change
  // between renders.
  function groupTable(group: CustomFieldGroup) {
    const { type } = group;
    const known = GROUP_TEXTS[type];
    // A group of type "venue" has no texts here, so its heading is "venue" followed by the general
    // text for custom fields. The first letter is made a capital by the heading's style alone; the
    // aria-labels keep the type as sent.
    const heading = known ? t(known.heading) : `${type} ${t("customFields")}`;
    return (
      <section key={group.type} aria-label={heading} className="tw:flex tw:flex-col tw:gap-2">
        <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2">
          <h3 className="tw:font-medium tw:first-letter:uppercase">{heading}</h3>
          <AddButton onClick={() => setEditing(newField(group))}>{t("createCustomField")}</AddButton>
        </div>
        {group.fields.length ? (
          <DataTable
            aria-label={heading}
            variant="embedded"
            columns={columns}
            data={group.fields}
            getRowId={({ id }) => id}
            rowMenu={(field) => [
              { label: t("edit"), onClick: () => setEditing(field) },
              { label: t("delete"), variant: "danger", onClick: () => remove.start(field) },
            ]}
          />
        ) : (
          <Note>{known ? t(known.none) : t("noCustomFields", { type })}</Note>
        )}
      </section>
    );
  }

  return (
    <SettingsCard
      title={t("events:eventSettings.customFields.title")}
      subtitle={t("events:eventSettings.customFields.subtitle")}
      icon="question"
    >
      <LoadState of={groups}>{(all) => all.map(groupTable)}</LoadState>
      {editing && (
        <CustomFieldDialog
          eventId={eventId}
          field={editing}
          groups={groups.data ?? []}
          onClose={() => setEditing(undefined)}
        />
      )}
      {remove.dialog}
    </SettingsCard>
  );
}
