/*
 * Shows check-ins by ticket type, by add-on and by member of staff. Each view has countByName
 * gather its check-ins into named rows, adds those rows up for the strip of totals, and hands the
 * same rows to a table, so strip and table agree. In the first two a row opens into its dates and
 * those into hours, all worked out from the members that the row carries. Filters, search and
 * grouping are state of the view that owns them and never change the data passed in.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { DonutPieChart } from "@/kit/charts/DonutPieChart";
import { StatStrip } from "@/kit/display/StatStrip";
import { SwitchField } from "@/kit/inputs/SwitchField";
import { Card } from "@/kit/layout/Card";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { EmptyState } from "@/kit/status/EmptyState";
import { FilterBar } from "@/kit/table/FilterBar";
import { FilterConditionBuilder, newFilterCondition, type FilterCondition } from "@/kit/table/FilterConditionBuilder";
import { searchFor } from "@/kit/values/typed-search";
import { checkedInOf, countByName, getDateRows, passesTagFilters, totalsOf } from "./check-in-figures";
import type { AddOnCheckIn, CheckInData, TicketCheckIn } from "./check-in-service";
import { DateTable, FigureTable, ShareStrip, useFigureColumns, type Counted } from "./figure-tables";

/**
 * Taken from what countByName returns, so the row type follows that function. Row keeps the kind
 * of check-in known, which lets a group's members be counted again by their names.
 */
type NamedRow<Row extends { checkedInAt: string }> = ReturnType<typeof countByName<Row>>[number];

/**
 * A row where nobody is in yet gives null, as it has no dates to open into.
 */
const datesOf = (row: NamedRow<{ checkedInAt: string }>, counted?: Counted) =>
  row.checkedInCount ? <DateTable rows={getDateRows(row.members)} counted={counted} isNestedTable /> : null;

interface TicketTypeCheckInTableProps extends Pick<CheckInData, "tickets"> {
  checkIns: TicketCheckIn[];
  /** Off below the table of time slots, which has totals of its own. */
  hasTotals: boolean;
}

export function TicketTypeCheckInTable({ tickets, checkIns, hasTotals }: TicketTypeCheckInTableProps) {
  const { t } = useTranslation("events", { keyPrefix: "checkin" });
  const { share } = useFigureColumns();
  const [filters, setFilters] = useState<FilterCondition[]>([]);
  // The set leaves each tag once, even if several ticket types carry it. Without any tag the
  // filter button isn't shown at all.
  const tags = [...new Set(tickets.flatMap((type) => type.tags))].map((tag) => ({ value: tag, label: tag }));
  // A condition whose value isn't chosen yet is left out, so adding an empty one doesn't change
  // the table.
  const complete = filters.filter(({ value }) => value !== null);
  // Filtering comes after counting and drops whole rows. A name that matches no ticket type is
  // treated as having no tags, so it stays as long as there are no conditions to fail.
  const rows = countByName(checkIns, (row) => row.ticketType).filter(({ name }) =>
    passesTagFilters(tickets.find((type) => type.displayName === name)?.tags ?? [], complete),
  );
  // No separate state says whether the filter is open: it is open while there are conditions.
  // Hiding it therefore throws them away, and removing the last one closes it.
  return (
    <>
      {tags.length > 0 && (
        <Button
          variant="tertiary"
          fitContent
          onClick={() => setFilters(filters.length ? [] : [{ ...newFilterCondition(), itemId: "tag" }])}
        >
          {t(filters.length ? "hideFilter" : "showFilter")}
        </Button>
      )}
      {filters.length > 0 && (
        <SurfaceCard>
          <FilterConditionBuilder
            items={[{ value: "tag", label: t("tag"), values: tags }]}
            conditions={filters}
            onChange={setFilters}
          />
        </SurfaceCard>
      )}
      {hasTotals && <ShareStrip {...totalsOf(rows)} />}
      <FigureTable<NamedRow<TicketCheckIn>>
        title={t("ticketTypes")}
        aria-label={t("ticketTypes")}
        data={rows}
        columns={[{ key: "name", title: t("ticketType"), sortable: true }, share]}
        getExpandedContent={(row) => datesOf(row)}
      />
    </>
  );
}

export function AddOnCheckInTable({ checkIns }: { checkIns: AddOnCheckIn[] }) {
  const { t } = useTranslation("events", { keyPrefix: "checkin" });
  const { share } = useFigureColumns("addOns");
  const [search, setSearch] = useState("");
  const [isGrouped, setGrouped] = useState(false);
  // Must stay below the hooks, which React needs to run in the same order on every render, whether
  // or not there are add-ons.
  if (!checkIns.length) return <EmptyState iconName="check-in" title={t("noAddOns")} />;

  // Gives "Winter Lights T-shirt · Small", or the bare name where there is no group. Two groups
  // may each have a "Small", and the group keeps them in separate rows.
  const fullName = ({ group, name }: AddOnCheckIn) => (group ? `${group} · ${name}` : name);
  const isFound = searchFor(search);
  // The search looks at the full name even when rows are grouped, so typing a size leaves only
  // that size in each group's count.
  const found = checkIns.filter((row) => isFound(fullName(row)));
  const rows = countByName(found, isGrouped ? (row) => row.group || t("ungrouped") : fullName);
  // Calls itself once at most. In groups, a row opens into a nested table by name, without the
  // group that already stands above it; a row there, or any row when not grouped, opens into its
  // dates.
  const table = (data: NamedRow<AddOnCheckIn>[], isNestedTable = false) => (
    <FigureTable<NamedRow<AddOnCheckIn>>
      title={isNestedTable ? undefined : t("addOns")}
      aria-label={t("addOns")}
      data={data}
      isNestedTable={isNestedTable}
      columns={[{ key: "name", title: t("name"), sortable: true }, share]}
      getExpandedContent={(row) =>
        isGrouped && !isNestedTable
          ? table(
              countByName(row.members, ({ name }) => name),
              true,
            )
          : datesOf(row, "addOns")
      }
    />
  );
  // The totals come from the rows found, so they follow the search. The switch for groups appears
  // only if at least one add-on has a group.
  return (
    <>
      <FilterBar
        search={{ value: search, onChange: setSearch, placeholder: t("searchAddOns") }}
        end={
          checkIns.some(({ group }) => group) && (
            <SwitchField label={t("showInGroups")} checked={isGrouped} onChange={(_, isOn) => setGrouped(isOn)} />
          )
        }
      />
      <ShareStrip {...totalsOf(rows)} counted="addOns" />
      {table(rows)}
    </>
  );
}

export function StaffCheckInPanel({ checkIns }: { checkIns: TicketCheckIn[] }) {
  const { t } = useTranslation("events", { keyPrefix: "checkin" });
  const format = useFormat();
  const { count } = useFigureColumns();
  // Those who haven't arrived are taken out first. They have nobody who let them in and would
  // otherwise be gathered under "others" with the check-ins that name no one.
  const rows = countByName(checkedInOf(checkIns), (row) => row.checkedInBy || t("others"));
  return (
    <>
      <StatStrip
        items={[
          { key: "total", label: t("totalCheckIns"), value: format.number(totalsOf(rows).checkedInCount) },
          { key: "staff", label: t("staffMembers"), value: format.number(rows.length) },
        ]}
      />
      <div className="tw:grid tw:grid-cols-1 tw:items-start tw:gap-4 tw:xl:grid-cols-2">
        <Card title={t("byStaffMember")}>
          <DonutPieChart data={rows.map((row) => ({ label: row.name, value: row.checkedInCount }))} />
        </Card>
        {rows.length > 0 && (
          <FigureTable<NamedRow<TicketCheckIn>>
            title={t("staffMembers")}
            aria-label={t("byStaffMember")}
            isMobileView={false}
            data={rows}
            initialSort={{ key: "checkedInCount", direction: "desc" }}
            columns={[{ key: "name", title: t("name"), sortable: true }, count]}
          />
        )}
      </div>
    </>
  );
}
