/*
 * Turns a list's plan into table columns, plus helpers that give a record's name and its texts.
 * The first field becomes the leading column; each name in `columns` goes through `columnOf`,
 * which chooses the formatting by the field's `as` and, for `status`, by the name. `textOf` lies
 * beneath names, notes and plain cells alike, so they read a value the same way.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useColumn } from "@/kernel/lists/columns";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import type { DataTableColumn } from "@/kit/table/column";
import { NotedCell } from "@/kit/table/NotedCell";
import { capitalised } from "@/kit/values/capitalised";
import type { AnyPlan, AnyRow, ListName } from "./plans";
import { usePlaceNames } from "./usePlaceNames";

/**
 * A component of its own because `usePlaceNames` is a hook, which a column's `render` callback may
 * not call.
 */
function PlaceName({ of }: { of: AnyRow }) {
  return usePlaceNames().nameOfPlace(of);
}

/** The table's columns, by what kind of field each shows; and what to call a record. */
export function useListColumns(
  { fields, columns, flags = [], note, looks }: AnyPlan,
  list: ListName,
  currency: string,
) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "lists" });
  const format = useFormat();
  const column = useColumn<AnyRow>(currency);
  // `fields` is a list of groups, hence the `flat()` calls below. The first group has to exist,
  // and its first entry is what names a record.
  const [title] = fields[0]!;

  // A choice without a translation falls back to its raw value. Null and undefined become an empty
  // text, while 0 stays "0".
  const textOf = (row: AnyRow, name: string): string => {
    const value = row[name];
    const field = fields.flat().find((each) => each.name === name);
    if (field?.as === "choice" && value) return t(`words.${name}.${String(value)}`, { defaultValue: String(value) });
    if (typeof value === "boolean") return "";
    return Array.isArray(value) ? format.and(value.map(String)) : String(value ?? "");
  };
  const nameOf = (row: AnyRow) => textOf(row, title!.name);

  function columnOf(name: string): DataTableColumn<AnyRow> {
    const field = fields.flat().find((each) => each.name === name);
    // i18next takes the first key that resolves, so a list may word a field its own way and
    // otherwise shares the common label.
    const label = t([`${list}.fields.${name}`, `fields.${name}`]);
    const plain = { key: name, title: label, sortable: true };
    const figure = { value: (row: AnyRow) => row[name] as number | null };
    switch (field?.as) {
      case "count":
        return column.count(name, label, figure);
      case "money":
        return column.money(name, label, {
          ...figure,
          // `field.currency` names the property of the row that holds its currency. If that is
          // empty or missing, the list's currency is used.
          render: (row) => format.money(row[name] as number | null, (row[field.currency!] as string) || currency),
        });
      case "clock":
        return column.venueTime(name, label, { value: (row) => row[name] as string | null });
      case "place":
        return { key: name, title: label, width: "minmax(130px, 1.5fr)", render: (row) => <PlaceName of={row} /> };
      case "flag":
        return {
          ...plain,
          title: t(`${list}.flags`),
          width: "minmax(120px, 1.5fr)",
          // The text comes from the plan's `flags`, not from `row[name]`: one column gathers the
          // words of those set on the row.
          value: (row) =>
            capitalised(format.and(flags.filter((each) => row[each]).map((each) => t(`flagWords.${each}`)))) || "—",
        };
      case "email":
        return { ...plain, width: "minmax(200px, 2.5fr)" };
      default:
    }
    // Reached only when the switch has not returned, as with a `choice` field; a `status` shown as
    // a count would never get the badge.
    if (name === "status")
      return {
        ...plain,
        isMobileSummary: true,
        width: "minmax(140px, 1fr)",
        render: ({ status }) => (
          <StatusBadge status={String(status)} texts="eventManagement:lists.words.status" exceptions={looks} />
        ),
      };
    // The dash is for display only; `value` keeps the empty text.
    return { ...plain, value: (row) => textOf(row, name), render: (row) => textOf(row, name) || "—" };
  }

  const all: DataTableColumn<AnyRow>[] = [
    {
      key: title!.name,
      title: t([`${list}.fields.${title!.name}`, `fields.${title!.name}`]),
      sortable: true,
      width: "minmax(170px, 3fr)",
      value: nameOf,
      render: (row) => (
        <NotedCell notes={note && textOf(row, note)}>
          <span className="tw:font-medium tw:text-ink">{nameOf(row)}</span>
        </NotedCell>
      ),
    },
    ...columns.map(columnOf),
  ];
  // `textsOf` covers the plan's fields whether or not they have a column.
  return { all, nameOf, textsOf: (row: AnyRow) => fields.flat().map(({ name }) => textOf(row, name)) };
}
