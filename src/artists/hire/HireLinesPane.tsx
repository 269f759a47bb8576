/*
 * Shows the lines of one list as tables under category or supplier headings, with search, a filter
 * and pages. Filter, grouping and page come from the list address, and all the work is done on the
 * lines in memory. The order of steps matters: lines are filtered, put in group order, cut to one
 * page and then grouped again for display. Opening a line and its menu are left to the caller.
 */
import { useListAddress } from "@/kernel/lists/useListAddress";
import { useColumn } from "@/kernel/lists/columns";
import type { Actions } from "@/kit/actions/Actions";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { Part } from "@/kit/layout/Part";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { NotedCell } from "@/kit/table/NotedCell";
import { Pagination } from "@/kit/table/Pagination";
import { searchFor } from "@/kit/values/typed-search";
import { hireListsWalkthrough } from "@/kit/walkthrough/definitions/artists";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useHireListsFormat } from "../useHireListsFormat";
import {
  groupHireLines,
  hasNoPrice,
  hasTooFew,
  hasTooMany,
  needsReview,
  type HireGrouping,
  type HireLine,
} from "./hire";

/**
 * The keys serve three ends: the value in the address, the options of the select, and the last
 * part of the translation key. Renaming one affects all of them.
 */
const FILTERS: Record<string, (line: HireLine) => boolean> = {
  toReview: needsReview,
  noSupplier: ({ supplier }) => !supplier,
  noPrice: hasNoPrice,
  // The filter step already separates removed lines; the entry is needed for the option to exist.
  removed: ({ removed }) => removed,
};

/**
 * Counts lines, not groups.
 */
const PAGE_SIZE = 50;

interface HireLinesPaneProps {
  /** Of one list, the removed ones too. */
  lines: readonly HireLine[];
  menuOf?: (line: HireLine) => Actions;
  onOpen: (line: HireLine) => void;
}

/** The items of a list, under their categories or suppliers. */
export function HireLinesPane({ lines, menuOf, onOpen }: HireLinesPaneProps) {
  const { t, period, statusLabel } = useHireListsFormat();
  const { permissions } = useWorkspace();
  const column = useColumn<HireLine>();
  const { page, change, controls } = useListAddress({ filters: { show: "", by: "category" } });
  const { filters, setFilters, filterBar } = controls;
  // Whatever else the address holds falls back to category, so by is one of the two groupings.
  const by = (filters.by === "supplier" ? "supplier" : "category") satisfies HireGrouping;

  const isFound = searchFor(filterBar.search.value);
  // An empty or unknown filter lets every line through.
  const isShown = FILTERS[filters.show] ?? (() => true);
  // Removed lines appear under their own filter and nowhere else, even when they would match
  // another one, such as having no supplier.
  const found = lines.filter(
    (line) =>
      line.removed === (filters.show === "removed") &&
      isShown(line) &&
      isFound(line.name, line.category, line.supplier?.name, line.notes),
  );
  // Grouping first puts the lines in the order of their groups. Cutting pages from the ungrouped
  // lines would scatter a category over several pages.
  const sorted = groupHireLines(found, by).flatMap((group) => group.lines);
  // At least one page, so that an empty result still has a valid current page.
  const pages = Math.max(1, Math.ceil(sorted.length / PAGE_SIZE));
  // The page in the address may be past the end once a filter shortens the list: page 9 of 120
  // lines becomes page 3, which holds the last 20.
  const current = Math.min(page, pages);
  // A group that runs over the page's end is split, and its heading appears on both pages.
  const groups = groupHireLines(sorted.slice((current - 1) * PAGE_SIZE, current * PAGE_SIZE), by);

  // The price filter is offered along with the cost column, and the removed one only when there is
  // something to find.
  const options = Object.keys(FILTERS)
    .filter((value) => value !== "noPrice" || permissions.canViewFinance)
    .filter((value) => value !== "removed" || lines.some(({ removed }) => removed))
    .map((value) => ({ value, label: t(`filters.${value}`) }));
  const columns = [
    {
      key: "name",
      title: t("add.name"),
      width: "minmax(220px, 4fr)",
      // The whole line is spread into the translation so that its numbers can fill the text, such
      // as expected and quantity.
      render: (line: HireLine) => (
        <NotedCell
          notes={[
            period(line.period),
            line.notes,
            hasTooFew(line) && t("line.short", { ...line }),
            hasTooMany(line) && t("line.tooMany", { ...line }),
          ]}
        >
          <span className="tw:font-medium tw:text-ink">{line.name}</span>{" "}
          {needsReview(line) && <Badge size="small" variant="pending" text={t("hub.review")} />}
        </NotedCell>
      ),
    },
    column.count("quantity", t("fields.quantity"), { isMobileSummary: true, sortable: false }),
    {
      key: "supplier",
      title: t("fields.supplier"),
      width: "minmax(140px, 2fr)",
      render: ({ supplier }: HireLine) => supplier?.name ?? "—",
    },
    {
      key: "status",
      title: t("fields.status"),
      width: "minmax(120px, 1fr)",
      render: ({ status, list }: HireLine) => (
        <StatusBadge
          status={status}
          text={statusLabel(status, list)}
          exceptions={{ bought: "orin", returned: "silver" }}
        />
      ),
    },
    ...(permissions.canViewFinance ? [column.money("costCents", t("fields.cost"), { sortable: false })] : []),
  ];

  // The active count covers the filter alone, as grouping hides nothing. Column headers after the
  // first table are hidden from sight but stay there for screen readers. Page 1 is written as
  // undefined, so the address names a page only from the second on.
  return (
    <>
      <FilterBar
        {...filterBar}
        activeCount={filters.show ? 1 : 0}
        search={{ ...filterBar.search, placeholder: t("filters.search") }}
        end={
          <SegmentedSwitch<HireGrouping>
            ariaLabel={t("groups.label")}
            options={(["category", "supplier"] as const).map((value) => ({ value, label: t(`groups.${value}`) }))}
            value={by}
            onChange={(value) => setFilters({ by: value })}
          />
        }
      >
        <Select
          isClearable
          ariaLabel={t("filters.label")}
          placeholder={t("filters.all")}
          options={options}
          value={options.find(({ value }) => value === filters.show) ?? null}
          onChange={(option) => setFilters({ show: option?.value ?? "" })}
        />
      </FilterBar>
      {!groups.length && <EmptyState title={t("empty.noMatch")} />}
      <div className="tw:flex tw:flex-col tw:gap-4" data-walkthrough={hireListsWalkthrough.anchors.lines}>
        {groups.map(({ key, title, lines: own }, place) => (
          <Part title={title ?? t(by === "category" ? "groups.noCategory" : "groups.noSupplier")} key={key}>
            <DataTable
              aria-label={title ?? undefined}
              data={own}
              getRowId={({ id }) => id}
              columns={columns}
              // Once is enough to see.
              columnsHeaderClassName={place ? "tw:sr-only" : undefined}
              onRowClick={onOpen}
              rowMenu={menuOf}
            />
          </Part>
        ))}
      </div>
      <Pagination
        rowCount={sorted.length}
        current={current}
        total={pages}
        onChange={(next) => change({ page: next === 1 ? undefined : String(next) })}
      />
    </>
  );
}
