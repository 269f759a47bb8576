/*
 * Lays out notes as a table with fixed columns, whose titles come from the chosen catalogue. The
 * caller passes everything else the table needs, such as its rows, straight through to
 * `DataTable`.
 */
import { useTranslation } from "react-i18next";
import type { DataTableColumn } from "@/kit/table/column";
import type { DataTableProps } from "@/kit/table/data-table-props";
import { DataTable } from "@/kit/table/DataTable";
import { useFormat } from "../format/useFormat";
import type { Note, NoteCatalogue } from "./note";

/**
 * Columns are left out because the component sets them itself, after the spread props.
 */
type NotesTableProps = Omit<DataTableProps<Note>, "columns"> & { catalogue: NoteCatalogue };

export function NotesTable({ catalogue, ...table }: NotesTableProps) {
  const { t } = useTranslation(catalogue, { keyPrefix: "supportNotes" });
  const format = useFormat();
  // Both dates share one column shape; the key serves as the column's key and also picks the
  // note's field to format.
  const dated = (key: "createdAt" | "updatedAt", title: string): DataTableColumn<Note> => ({
    key,
    title,
    width: "170px",
    sortable: true,
    render: (note) => format.moment(note[key]),
  });
  const columns: DataTableColumn<Note>[] = [
    {
      key: "note",
      title: t("columnNote"),
      width: "minmax(220px, 3fr)",
      sortable: true,
      // Long notes are cut after two lines, so one note can't stretch its row.
      render: ({ note }) => <span className="tw:line-clamp-2 tw:whitespace-normal">{note}</span>,
    },
    { key: "createdBy", title: t("columnCreatedBy"), sortable: true },
    { key: "creatorEmail", title: t("columnCreatorEmail"), width: "minmax(190px, 1.5fr)", sortable: true },
    dated("createdAt", t("columnDateAdded")),
    dated("updatedAt", t("columnLastUpdated")),
  ];
  return <DataTable {...table} columns={columns} />;
}
