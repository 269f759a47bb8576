/*
 * Lists the promoters of the current tenant with their commission, tickets and balance, and lets a
 * manager change the commission of several at once. The paged list holds the filters, sorting and
 * selected ids, while this card also remembers the selected people themselves, since a change
 * needs more than their ids. Ticking rows goes through one function that keeps both in step. The
 * change button takes a copy of the selected people and opens the dialog with it; a successful
 * save clears the selection. Clicking a row opens that person's drawer instead.
 */
import { useQueryClient } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { SearchSelect } from "@/kernel/pickers/SearchSelect";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { PersonCell } from "@/kit/table/PersonCell";
import { CommissionBalances } from "./commission-blocks";
import { CHANGE_LIMIT, type ChangedPerson } from "../commission-choice";
import { commissionPromotersQuery, structureQuery } from "./commission-queries";
import type { CommissionPromoter } from "./commission-records";
import { changedPersonOf, CommissionChangeDialog } from "../CommissionChangeDialog";
import { structureOption, structureOptions } from "../CommissionChoiceField";
import { structureName } from "./describe-commission";
import { useTeamTenant } from "./useTeamTenant";
import { useCommissionViews } from "./useCommissionViews";

/**
 * Decides who can be ticked in the table, and the drawer uses it too, to offer its change button
 * or explain why there is none. Both conditions must hold: a member of the team who is flagged as
 * collective is still ruled out.
 */
export const isChangeable = ({ person }: CommissionPromoter): boolean => person.onTeam && !person.collective;

export function PromotersCard({ canManage }: { canManage: boolean }) {
  const { t } = useTranslation("promoterCommission");
  const tenant = useTeamTenant();
  const format = useFormat();
  const views = useCommissionViews();
  const cache = useQueryClient();
  const promoters = usePagedList(commissionPromotersQuery(tenant), {
    filters: { structure: "" },
    sort: { key: "balance", direction: "desc" },
    // Sales go on while the page is closed.
    staleTime: 0,
  });

  // A change names each person's version, so those ticked on other pages are remembered with theirs.
  const [ticked, setTicked] = useState<ChangedPerson[]>([]);
  // The people the open dialog works on, taken when the button is clicked; undefined means the
  // dialog is closed. Later ticks or reloads don't alter this list.
  const [changing, setChanging] = useState<ChangedPerson[]>();
  const { selectedIds, onChange } = promoters.selection;
  // Rows of the current page in the form that a change needs. It is rebuilt on each render, so it
  // follows the latest data loaded for the page.
  const shown = promoters.table.data.map((row) => changedPersonOf(tenant, row));
  const peopleOf = (ids: ReadonlySet<string>) => {
    // The rows on show come after the remembered people, and a later entry replaces an earlier one
    // with the same id. If somebody was remembered at version 3 and the page now holds version 4,
    // the change is sent with 4.
    const known = new Map([...ticked, ...shown].map((person) => [person.customerId, person]));
    // An id found neither among the remembered people nor on this page is dropped, as there is no
    // version to send for it.
    return [...ids].flatMap((id) => known.get(id) ?? []);
  };
  // Called without ids, it clears the selection; the clear button, a new sort order and a finished
  // save all use it that way.
  function select(ids: ReadonlySet<string> = new Set()) {
    // People are looked up from the previous ticks plus the current page, so ticks made on other
    // pages survive as long as their ids are still in the set. Calling onChange alone would select
    // ids whose people are forgotten once the page changes.
    setTicked(peopleOf(ids));
    onChange(ids);
  }
  // Exactly CHANGE_LIMIT people are still allowed; one more disables the button and shows the
  // warning.
  const isTooMany = selectedIds.size > CHANGE_LIMIT;

  const columns: DataTableColumn<CommissionPromoter>[] = [
    {
      key: "name",
      title: t("promoters.person"),
      width: "minmax(220px, 3fr)",
      sortable: true,
      // Somebody without a name is listed by email address.
      render: ({ person }) => (
        <PersonCell variant="condensed" name={person.name || person.email} email={person.email} />
      ),
    },
    {
      key: "commission",
      title: t("change.label"),
      width: "minmax(180px, 2fr)",
      // The second line tells where the commission comes from, but for people who are no longer or
      // not on the team that fact takes its place.
      render: ({ person, commission: { structure, source } }) => (
        <span className="tw:flex tw:flex-col">
          {structure ? structureName(structure) : t("describe.none")}
          <span className="tw:text-sm tw:text-ink-soft">
            {person.onTeam ? t(`sources.${source}`, "") : t("promoters.notOnTeam")}
          </span>
        </span>
      ),
    },
    {
      key: "tickets",
      title: t("totals.tickets"),
      width: "110px",
      align: "right",
      sortable: true,
      // Totals come as a list, so the tickets are added up across it: entries with 3 and 2 tickets
      // show 5, and an empty list shows 0.
      render: ({ totals }) => format.number(totals.reduce((count, { tickets }) => count + tickets, 0)),
    },
    {
      key: "balance",
      title: t("totals.balance"),
      width: "minmax(160px, 1.5fr)",
      align: "right",
      sortable: true,
      isMobileSummary: true,
      render: ({ totals }) => <CommissionBalances totals={totals} />,
    },
  ];

  // Gives the filter a label for a structure that is known only by its value. The value carries a
  // "structure:" prefix, which has to come off to get the id that the query expects.
  const find = async (value: string) =>
    structureOption(await cache.fetchQuery(structureQuery(tenant, value.replace("structure:", ""))));
  return (
    <Card
      title={t("promoters.title")}
      data-walkthrough="commission-promoters"
      contentClassName="tw:flex tw:flex-col tw:gap-3"
      rightAction={
        canManage &&
        !promoters.isEmpty && (
          <>
            {selectedIds.size > 0 && (
              <Button variant="transparent" onClick={() => select()}>
                {t("promoters.clear")}
              </Button>
            )}
            <Button
              variant="tertiary"
              disabled={!selectedIds.size || isTooMany}
              onClick={() => setChanging(peopleOf(selectedIds))}
            >
              {selectedIds.size ? t("change.titleMany", { count: selectedIds.size }) : t("drawer.change")}
            </Button>
          </>
        )
      }
    >
      {!promoters.isEmpty && (
        <FilterBar
          {...promoters.filterBar}
          search={{ ...promoters.filterBar.search, placeholder: t("promoters.search") }}
        >
          <SearchSelect
            ariaLabel={t("promoters.structure")}
            placeholder={t("promoters.allStructures")}
            isClearable
            wrapLabels
            source={{ ...structureOptions(tenant), find }}
            value={promoters.filters.structure}
            onChange={(structure: string) => promoters.setFilters({ structure })}
          />
        </FilterBar>
      )}
      {isTooMany && (
        <Callout role="alert" iconName="warning">
          {t("promoters.tooMany", { limit: CHANGE_LIMIT })}
        </Callout>
      )}
      <LoadState
        of={promoters}
        isEmpty={() => promoters.isEmpty}
        empty={<EmptyState title={t("promoters.empty")} description={t("promoters.emptyHint")} />}
      >
        {() => (
          <DataTable
            {...promoters.table}
            aria-label={t("promoters.title")}
            columns={columns}
            getRowId={({ person }) => person.customerId}
            emptyViewProps={{ emptyDataTitle: t("promoters.noMatches") }}
            onSortStateChange={(sort) => {
              // The selection is emptied before the new order is applied, so a sorted list starts
              // with nothing ticked, on this page or any other.
              select();
              promoters.table.onSortStateChange(sort);
            }}
            selection={
              canManage
                ? { selectedIds, onChange: select, isSelectable: isChangeable, labelOf: ({ person }) => person.name }
                : undefined
            }
            onRowClick={({ person }) => views.open("promoters", person.customerId)}
          />
        )}
      </LoadState>
      {changing && (
        <CommissionChangeDialog
          tenant={tenant}
          people={changing}
          onSaved={() => select()}
          onClose={() => setChanging(undefined)}
        />
      )}
    </Card>
  );
}
