/*
 * Lists an event's ticket categories with the ticket and table types in each, and lets the user
 * create, rename and delete them. One form serves both creating and renaming: the state that opens
 * it also supplies its initial values, and an empty id marks a new category. Deleting goes through
 * its own write with a confirmation. Both writes name the event as what to refresh.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { TextField } from "@/kit/form/TextField";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { useEventTablesQuery, useEventTicketsQuery } from "../inventory-queries";
import { TicketCategoriesApi, useTicketCategories, type TicketCategory } from "./ticket-categories";

export function TicketCategoriesCard({ eventId }: { eventId: string }) {
  const { t } = useTranslation("events");
  const format = useFormat();
  const categories = useTicketCategories(eventId);
  // Tickets and tables are searched as one list. Until a query has data it counts as empty, so the
  // column of types may fill in after the categories appear.
  const types = [useEventTicketsQuery(eventId).data ?? [], useEventTablesQuery(eventId).data ?? []].flat();
  // Undefined means that no form is open.
  const [edited, setEdited] = useState<TicketCategory>();
  // The `id` comes along from the initial values, though the form has no field for it; it decides
  // between update and create. The name is trimmed in both cases.
  const save = useWrite({
    write: ({ id, name }: TicketCategory, attempt) =>
      id
        ? TicketCategoriesApi.update(eventId, id, { name: name.trim() }, attempt)
        : TicketCategoriesApi.create(eventId, { name: name.trim() }, attempt),
    refreshes: { eventId },
    success: t("ticketCategories.saved"),
  });
  // Started from the row menu rather than by a form, which is why the card itself renders
  // `remove.dialog`.
  const remove = useWrite({
    write: ({ id }: TicketCategory) => TicketCategoriesApi.remove(eventId, id),
    refreshes: { eventId },
    confirm: ({ name }) => ({
      title: t("ticketCategories.deleteTitle"),
      message: t("ticketCategories.deleteMessage", { name }),
      confirmLabel: t("ticketCategories.delete"),
      tone: "danger",
    }),
  });

  // Types in a slot group go by the group's name, and the set then merges them: three types of one
  // group show as a single name. A category without types gets a dash.
  function typesIn({ id }: TicketCategory): string {
    const names = types
      .filter(({ categoryId }) => categoryId === id)
      .map((type) => type.slotGroupName || type.displayName);
    return format.and([...new Set(names)]) || "—";
  }

  return (
    <Card
      title={t("ticketCategories.title")}
      subtitle={t("ticketCategories.subtitle")}
      rightAction={
        <Button size="sm" startIcon={<Icon name="plus" />} onClick={() => setEdited({ id: "", name: "" })}>
          {t("ticketCategories.create")}
        </Button>
      }
    >
      <LoadState
        of={categories}
        empty={<EmptyState title={t("ticketCategories.empty")} description={t("ticketCategories.emptyHint")} />}
      >
        {(rows) => (
          <DataTable
            aria-label={t("ticketCategories.title")}
            data={rows}
            getRowId={({ id }) => id}
            columns={[
              { key: "name", title: t("common:name"), isMobileSummary: true, isPrimaryTextColor: true },
              { key: "types", title: t("ticketCategories.types"), width: "minmax(200px, 2fr)", render: typesIn },
            ]}
            rowMenu={(category) => [
              { label: t("ticketCategories.rename"), onClick: () => setEdited(category) },
              { label: t("ticketCategories.delete"), variant: "danger", onClick: () => remove.start(category) },
            ]}
          />
        )}
      </LoadState>
      {edited && (
        <FormDialog
          title={t(edited.id ? "ticketCategories.rename" : "ticketCategories.create")}
          initialValues={edited}
          onSubmit={save}
          onClose={() => setEdited(undefined)}
        >
          <TextField name="name" label={t("common:name")} required isFirst />
        </FormDialog>
      )}
      {remove.dialog}
    </Card>
  );
}
