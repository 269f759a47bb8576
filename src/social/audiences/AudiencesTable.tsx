/*
 * Draws the table of audiences with their status, size, last build and row actions. It keeps no
 * state: rows and paging come from the parent, and each click goes back to it through a callback.
 * What a row allows follows from its status, with building as the most restricted one.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useColumn } from "@/kernel/lists/columns";
import { Badge } from "@/kit/badges/Badge";
import { StatusPill, type StatusTone } from "@/kit/badges/StatusPill";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { AUDIENCE_STATUSES, type AudienceStatus, type SocialAudience } from "./audience";

/**
 * The record type demands a tone for each status, so a status added to the list won't compile
 * until it has one here.
 */
const TONES: Record<AudienceStatus, StatusTone> = {
  draft: "neutral",
  building: "lavender",
  ready: "mint",
  failed: "peach",
};

/**
 * `page`, `perPage` and `total` describe the server's paging, so `items` holds the rows of one
 * page and not the whole list.
 */
interface AudiencesTableProps {
  items: SocialAudience[];
  page: number;
  perPage: number;
  total: number;
  isLoading: boolean;
  onPageChange: (page: number) => void;
  onBuild: (audience: SocialAudience) => void;
  onSync: (audience: SocialAudience) => void;
  onEdit: (audience: SocialAudience) => void;
  onDelete: (audience: SocialAudience) => void;
}

export function AudiencesTable(props: AudiencesTableProps) {
  const { items, page, perPage, total, isLoading, onPageChange, onBuild, onSync, onEdit, onDelete } = props;
  const { t } = useTranslation("socialAudiences");
  const format = useFormat();
  const column = useColumn<SocialAudience>();
  // The pill gets all statuses as options and finds label and tone by its value.
  const statuses = AUDIENCE_STATUSES.map((value) => ({ value, label: t(`statuses.${value}`), tone: TONES[value] }));
  const columns: DataTableColumn<SocialAudience>[] = [
    {
      key: "name",
      title: t("table.columns.name"),
      width: "minmax(220px, 2fr)",
      // The badge hangs on the mailing list id alone, so it stays after a sync even if the
      // audience is built again or fails later.
      render: ({ name, mailingListId }) => (
        <span className="tw:flex tw:min-w-0 tw:flex-wrap tw:items-center tw:gap-2">
          <span className="tw:font-medium tw:wrap-anywhere">{name}</span>
          {mailingListId !== null && <Badge size="small" variant="success" text={t("table.syncedChip")} />}
        </span>
      ),
    },
    {
      key: "status",
      title: t("table.columns.status"),
      width: "minmax(120px, 1fr)",
      isMobileSummary: true,
      // Disabled because the pill only shows the status here and offers no way to change it.
      render: ({ status }) => <StatusPill disabled value={status} options={statuses} />,
    },
    column.count("size", t("table.columns.size"), {
      sortable: false,
      // A draft gets a dash, since a zero would read like the result of a build. In the other
      // statuses the number is shown, even if it is 0.
      render: ({ status, size }) => (status === "draft" ? "—" : format.number(size)),
    }),
    column.moment("lastBuiltAt", t("table.columns.lastBuilt"), {
      sortable: false,
      render: ({ lastBuiltAt }) => (lastBuiltAt ? format.moment(lastBuiltAt) : t("table.neverBuilt")),
    }),
  ];
  // Building comes first, whatever was built before. Otherwise the last build decides: a failed
  // audience with an earlier build offers a rebuild, a failed one without it offers a first build.
  const buildLabel = ({ status, lastBuiltAt }: SocialAudience) =>
    t(`table.actions.${status === "building" ? "building" : lastBuiltAt ? "rebuild" : "build"}`);
  // While an audience is being built, the row click, the build button and the edit entry are all
  // blocked, so its rules can't be opened from here in the meantime. Deleting stays possible in
  // each status, and syncing is offered only once the audience is ready.
  return (
    <DataTable
      aria-label={t("title")}
      data={items}
      columns={columns}
      getRowId={({ id }) => id}
      isLoading={isLoading}
      isPaginationEnabled
      serverMode={{ page, pageSize: perPage, total, onPageChange }}
      onRowClick={onEdit}
      isRowClickable={({ status }) => status !== "building"}
      getRowActions={(audience) => [
        {
          type: "button",
          content: buildLabel(audience),
          buttonProps: { disabled: audience.status === "building", "data-confirms": true } as object,
          onClick: onBuild,
        },
      ]}
      rowMenu={(audience) => [
        audience.status === "ready" && { label: t("table.actions.sync"), onClick: () => onSync(audience) },
        {
          label: t("table.actions.edit"),
          disabled: audience.status === "building",
          // Does the same as a click on the row, so the two must be blocked under the same
          // condition.
          onClick: () => onEdit(audience),
        },
        { label: t("table.actions.delete"), variant: "danger", onClick: () => onDelete(audience) },
      ]}
    />
  );
}
