import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useParams } from "react-router";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import type { Actions } from "@/kit/actions/Actions";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { Icon } from "@/kit/icons/Icon";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { useEventNotes, useNoteChange, type EventNote, type NoteAction } from "./event-notes";
import { EventNoteActionDialog } from "./EventNoteActionDialog";

export function EventNotesPage() {
  const { t } = useTranslation("events", { keyPrefix: "supportNotes" });
  const { id = "" } = useParams();
  const format = useFormat();
  const notes = useEventNotes(id);
  const change = useNoteChange(id);
  const [asked, setAsked] = useState<{ action: NoteAction; note?: EventNote } | null>(null);

  const moment = (key: "createdAt" | "updatedAt", title: string): DataTableColumn<EventNote> => ({
    key,
    title,
    width: "170px",
    sortable: true,
    render: (note) => format.moment(note[key]),
  });
  const columns: DataTableColumn<EventNote>[] = [
    {
      key: "note",
      title: t("columnNote"),
      width: "minmax(220px, 3fr)",
      render: ({ note }) => <span className="tw:line-clamp-2 tw:whitespace-normal">{note}</span>,
    },
    { key: "createdBy", title: t("columnCreatedBy"), sortable: true },
    { key: "creatorEmail", title: t("columnCreatorEmail"), width: "minmax(190px, 1.5fr)" },
    moment("createdAt", t("columnDateAdded")),
    moment("updatedAt", t("columnLastUpdated")),
  ];
  const menuOf = (note: EventNote): Actions =>
    (["view", "edit", "delete"] as const).map((action) => ({
      label: t(`${action}Note`),
      variant: action === "delete" ? "danger" : "default",
      onClick: () => setAsked({ action, note }),
    }));

  return (
    <DashboardSectionShell
      title={t("internalNotes")}
      actions={
        <Button startIcon={<Icon name="plus" />} onClick={() => setAsked({ action: "create" })}>
          {t("createNote")}
        </Button>
      }
    >
      <LoadState
        of={notes}
        empty={<EmptyState iconName="notes" title={t("noNotesYet")} description={t("emptyMessage")} />}
      >
        {(rows) => (
          <DataTable
            aria-label={t("internalNotes")}
            isSearchable
            columns={columns}
            data={rows}
            getRowId={(note) => note.id}
            rowMenu={menuOf}
            emptyViewProps={{ emptyDataTitle: t("noNotesFound") }}
          />
        )}
      </LoadState>
      {asked && (
        <EventNoteActionDialog
          actionType={asked.action}
          data={asked.note}
          loading={change.isPending}
          onSubmit={({ note }) =>
            change.mutate({ action: asked.action, noteId: asked.note?.id, note }, { onSuccess: () => setAsked(null) })
          }
          onClose={() => setAsked(null)}
        />
      )}
    </DashboardSectionShell>
  );
}
