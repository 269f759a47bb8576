/*
 * Lists kit in a sortable table, with a search box and a condition filter above it. The filter
 * bar's state comes from the list address hook; the rows are narrowed here on each render and then
 * handed to the table, which does the sorting. Opening a row and the actions in its menu are left
 * to the parent.
 */
import { useColumn } from "@/kernel/lists/columns";
import { useListAddress } from "@/kernel/lists/useListAddress";
import type { Actions } from "@/kit/actions/Actions";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Select } from "@/kit/select/Select";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { NotedCell } from "@/kit/table/NotedCell";
import { searchFor, searchForCode } from "@/kit/values/typed-search";
import { availableOf, kitItems, type KitItem } from "./kit-items";
import { useLostPropertyLabels } from "../lost-property/useLostPropertyLabels";
import { CONDITIONS } from "./KitFields";

interface KitListProps {
  items: KitItem[];
  /**
   * Left out for people who may not manage kit, so their rows have no menu.
   */
  menuOf?: (item: KitItem) => Actions;
  onOpen: (item: KitItem) => void;
}

export function KitList({ items, menuOf, onOpen }: KitListProps) {
  const { t, conditionLabel } = useLostPropertyLabels();
  const column = useColumn<KitItem>();
  // An empty condition means no filter, and clearing the select writes the empty string back.
  const { filterBar, filters, setFilters } = useListAddress({ filters: { condition: "" } }).controls;
  const { value: typed } = filterBar.search;
  // Typed text is tried in two ways: as words in the name and tag together, and as a code against
  // the tag alone.
  const [isFound, isCode] = [searchFor(typed), searchForCode(typed)];
  // Follows the order of CONDITIONS, and the select finds its current option in this same list.
  const conditions = CONDITIONS.map((value) => ({ value, label: conditionLabel(value) }));
  // A row must pass the condition filter and at least one of the two searches. With "Radio" typed
  // and a condition chosen, a radio in another condition stays hidden. A missing tag is searched
  // as empty text, so that the word "undefined" can't match.
  const shown = items.filter(
    ({ name, tag, condition }) =>
      (!filters.condition || condition === filters.condition) && (isFound(`${name} ${tag ?? ""}`) || isCode(tag)),
  );
  return (
    <>
      <FilterBar {...filterBar} search={{ ...filterBar.search, placeholder: t("list.search") }}>
        <Select
          ariaLabel={t("list.condition")}
          placeholder={t("list.condition")}
          isClearable
          options={conditions}
          value={conditions.find(({ value }) => value === filters.condition) ?? null}
          onChange={(option) => setFilters({ condition: option?.value ?? "" })}
        />
      </FilterBar>
      <DataTable
        aria-label={t("views.list")}
        data={shown}
        getRowId={({ id }) => id}
        initialSort={{ key: "name", direction: "asc" }}
        emptyViewProps={{ emptyDataTitle: t("empty.filteredTitle"), emptyDataText: t("empty.filteredBody") }}
        onRowClick={onOpen}
        rowMenu={menuOf}
        columns={[
          {
            key: "name",
            title: t("list.name"),
            sortable: true,
            width: "minmax(200px, 3fr)",
            value: kitItems.nameOf,
            // The cell shows the bare name, while the column's value comes from nameOf. Only hired
            // kit gets a note below.
            render: ({ name, ownership }) => (
              <NotedCell notes={ownership === "hired" && t("ownership.hired")}>
                <span className="tw:font-medium tw:text-ink">{name}</span>
              </NotedCell>
            ),
          },
          { key: "tag", title: t("list.tag"), sortable: true, isMobileSummary: true, render: ({ tag }) => tag || "—" },
          {
            key: "condition",
            title: t("list.condition"),
            sortable: true,
            render: ({ condition }) => <StatusBadge status={condition} texts="eventKit:conditions" />,
          },
          column.count("out", t("list.out")),
          column.count("available", t("list.available"), { value: availableOf, isMobileSummary: true }),
        ]}
      />
    </>
  );
}
