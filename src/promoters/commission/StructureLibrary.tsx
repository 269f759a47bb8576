/*
 * Lists the commission structures of the current tenant, split into active and archived, and lets
 * a manager edit, archive or restore them. The table and its filters come from a paged list, while
 * the numbers on the tabs come from the library's facts. Archiving and restoring share one write,
 * which picks its direction from the structure's present status; archiving first checks that the
 * structure isn't a default anywhere. Opening a structure or starting a new one is left to the
 * commission views.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { Card } from "@/kit/layout/Card";
import { showToast } from "@/kit/popups/toast";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { commissionErrorText } from "./commission-failures";
import { COMMISSION, commissionPath } from "../commission-paths";
import { structuresQuery } from "./commission-queries";
import type { CommissionStructure, LibraryFacts } from "./commission-records";
import { describeCommissionTerms } from "./describe-commission";
import { useTeamTenant } from "./useTeamTenant";
import { useCommissionViews } from "./useCommissionViews";

/**
 * Kinds offered as buttons when the library is empty. Each value serves both as the key of its
 * label and as the starter passed on to the new structure, so it has to be a kind known to both.
 */
const STARTERS = ["percentage", "flat_per_ticket", "tiered"];

/**
 * Keeps the write, its confirmation and the check for defaults together. The caller must render
 * the returned dialog, or the question before archiving has nowhere to appear.
 */
function useStructureStatusActions() {
  const { t } = useTranslation("promoterCommission");
  const tenant = useTeamTenant();
  const format = useFormat();

  const move = useWrite({
    write({ id, status, version }: CommissionStructure, attempt) {
      // The status is the one before the move: an active structure goes to "archive", any other to
      // "restore".
      const path = commissionPath(tenant, "structures", id, status === "active" ? "archive" : "restore");
      return apiClient.post(path, { expected_version: version }, attempt);
    },
    // Only archiving asks, and its message depends on how many people have the structure: with 4
    // the text counts them, with 0 it says that nobody is affected. Restoring returns undefined
    // and goes straight through.
    confirm: ({ name, status, peopleCount: count }) =>
      status === "active"
        ? {
            title: t("confirm.archiveTitle", { name }),
            message: count ? t("confirm.archiveBody", { count }) : t("confirm.archiveBodyNobody"),
            confirmLabel: t("structures.archive"),
            tone: "danger",
          }
        : undefined,
    refreshes: { path: COMMISSION },
    // The status still comes from the structure as it was passed in, so "active" here means that
    // it has just been archived.
    success: (_, { name, status }) => t(`structures.${status === "active" ? "archived" : "restored"}Notice`, { name }),
    failure: commissionErrorText,
  });

  /** Where a structure is the default; empty where it is none. */
  function scopesOf({ isDefaultFor: { brand, events, eventsTotal: count } }: CommissionStructure): string {
    // A single event is called by its name if it has one; otherwise the number is given. The
    // number comes from eventsTotal and not from the length of the list.
    const ofEvents = (count === 1 && events[0]?.eventName) || t("structures.defaultForEvents", { count });
    // For a default of the brand and of 3 events, the brand's text and the text counting 3 events
    // are joined into one phrase. With a count of 0 the events are left out, even though their
    // text was made above.
    return format.and([...(brand ? [t("structures.defaultForBrand")] : []), ...(count ? [ofEvents] : [])]);
  }

  // A structure that is a default somewhere is refused at once, with a message naming the places,
  // and no request is sent. The others go on to the confirmation.
  function archive(structure: CommissionStructure): void {
    const scopes = scopesOf(structure);
    if (scopes) showToast(t("errors.structureIsDefault", { scopes }), "error");
    else move.start(structure);
  }

  // Restoring needs no check for defaults, so it is the write's start itself. isMoving lets the
  // menu disable both actions while a request is under way.
  return { archive, restore: move.start, isMoving: move.isPending, scopesOf, dialog: move.dialog };
}

export function StructureLibrary({ library }: { library: LibraryFacts }) {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "structures" });
  const { t: kindName } = useTranslation("promoterCommission", { keyPrefix: "kinds" });
  const tenant = useTeamTenant();
  const format = useFormat();
  const views = useCommissionViews();
  // The list opens on active structures; the tabs change this same filter.
  const structures = usePagedList(structuresQuery(tenant), { prefix: "structures-", filters: { status: "active" } });
  const { archive, restore, isMoving, scopesOf, dialog } = useStructureStatusActions();

  const columns: DataTableColumn<CommissionStructure>[] = [
    {
      key: "name",
      title: t("name"),
      width: "minmax(200px, 2fr)",
      // The badge sets the event's own structures apart from the others in an event's library.
      // Outside an event it would say nothing, so it is left out.
      render: (structure) => (
        <span className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-2 tw:gap-y-1">
          <span className="tw:font-medium">{structure.name}</span>
          {tenant.scope === "event" && structure.scope === "event" && (
            <Badge size="small" variant="silver" text={t("thisEvent")} />
          )}
        </span>
      ),
    },
    {
      key: "terms",
      title: t("terms"),
      width: "minmax(220px, 4fr)",
      isMobileSummary: true,
      render: ({ terms }) => <span className="tw:whitespace-normal">{describeCommissionTerms(terms)}</span>,
    },
    {
      key: "default",
      title: t("defaultFor"),
      width: "minmax(120px, 1.5fr)",
      // Uses the same phrase as the refusal to archive, so the column shows in advance which
      // structures can't be archived. A dash stands for no default.
      render: (row) => <span className="tw:block tw:first-letter:uppercase">{scopesOf(row) || "—"}</span>,
    },
    {
      key: "people",
      title: t("people"),
      width: "120px",
      align: "right",
      // The same number that the confirmation before archiving quotes.
      render: ({ peopleCount }) => format.number(peopleCount),
    },
  ];

  // The counts cover the whole library and not the current search, so they stay the same while
  // filtering. The tabs are shown only if the two add up to more than 0.
  const statuses = (["active", "archived"] as const).map((value) => ({
    value,
    label: t(`status.${value}`, { number: format.number(library.counts[value]) }),
  }));
  // Shown only in the empty state, and there only to those who can manage the library.
  const starters = STARTERS.map((starter) => (
    <Button key={starter} variant="tertiary" onClick={() => views.newStructure(starter)}>
      {kindName(starter)}
    </Button>
  ));
  return (
    <Card
      title={t("title")}
      subtitle={t("intro")}
      data-walkthrough="commission-structures"
      contentClassName="tw:flex tw:flex-col tw:gap-3"
      rightAction={
        library.counts.active + library.counts.archived > 0 && (
          <TabsGroup
            aria-label={t("status.label")}
            tabs={statuses}
            selectedValue={structures.filters.status}
            onChange={(status) => structures.setFilters({ status })}
          />
        )
      }
    >
      {!structures.isEmpty && <FilterBar search={{ ...structures.filterBar.search, placeholder: t("search") }} />}
      <LoadState
        of={structures}
        isEmpty={() => structures.isEmpty}
        empty={<EmptyState title={t("empty")} description={t("emptyHint")} actions={library.canManage && starters} />}
      >
        {() => (
          <DataTable
            {...structures.table}
            aria-label={t("title")}
            columns={columns}
            emptyViewProps={{ emptyDataTitle: t(structures.filterBar.search.value ? "noMatches" : "noneArchived") }}
            onRowClick={({ id }) => views.open("structures", id)}
            rowMenu={(row) =>
              library.canManage && row.canEdit
                ? [
                    { label: t("edit"), startIcon: "edit", onClick: () => views.open("structures", row.id) },
                    row.status === "active"
                      ? { label: t("archive"), variant: "danger", disabled: isMoving, onClick: () => archive(row) }
                      : { label: t("restore"), disabled: isMoving, onClick: () => restore(row) },
                  ]
                : []
            }
          />
        )}
      </LoadState>
      {dialog}
    </Card>
  );
}
