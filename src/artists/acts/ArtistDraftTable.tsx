/*
 * Shows the drafts of several artists as a table for typing, with a number, one column for each
 * entry of DRAFT_FIELDS and a button to remove the row. The table holds no values of its own; the
 * cells are DraftField components, and removal is left to the parent.
 */
import { Trash2 } from "lucide-react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { DataTable } from "@/kit/table/DataTable";
import type { ArtistEntryDraft } from "./artist-drafts";
import { DRAFT_FIELDS, DraftField } from "./DraftField";

interface ArtistDraftTableProps {
  drafts: ArtistEntryDraft[];
  removeRow: (id: string) => void;
}

/** One row for each artist that is typed in. */
export function ArtistDraftTable({ drafts, removeRow }: ArtistDraftTableProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "artists.several" });
  return (
    <DataTable
      aria-label={t("title")}
      data={drafts}
      getRowId={({ id }) => id}
      isMobileView={false}
      isPaginationEnabled={false}
      columnFit="content"
      emptyViewProps={{ emptyDataTitle: t("noRows") }}
      columns={[
        { key: "number", title: "#", width: "24px", render: (_, index) => index + 1 },
        ...DRAFT_FIELDS.map(({ field, width }) => ({
          key: field,
          title: t(`columns.${field}`),
          width,
          // The cell gets the field and the row's index but not the draft, so the rows must stand
          // in the same order as the drafts being edited.
          render: (_: ArtistEntryDraft, index: number) => <DraftField field={field} index={index} />,
        })),
        {
          key: "remove",
          width: "36px",
          // Goes by id, which does not shift as the index does. The last remaining row cannot be
          // removed.
          render: ({ id }) => (
            <Button
              variant="transparent"
              size="icon"
              aria-label={t("removeRow")}
              disabled={drafts.length === 1}
              startIcon={<Trash2 size={16} />}
              onClick={() => removeRow(id)}
            />
          ),
        },
      ]}
    />
  );
}
