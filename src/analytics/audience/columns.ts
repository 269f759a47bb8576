import type { Format } from "@/kernel/format/useFormat";
import type { DataTableColumn } from "@/kit/table/column";

type CountKey<Row> = { [Key in keyof Row]: Row[Key] extends number ? Key : never }[keyof Row] & string;

/** A column of whole numbers, sorted and copied as numbers. */
export const countColumn = <Row>(
  format: Format,
  key: CountKey<Row>,
  title: string,
  width = "140px",
): DataTableColumn<Row> => ({
  key,
  title,
  width,
  align: "right",
  sortable: true,
  render: (row) => format.number(row[key] as number),
  copyValueNormalizer: (row) => row[key] as number,
});

/** The count that a folded row shows on a phone, where no heading says what it is. */
export const leadingCountColumn = <Row>(
  format: Format,
  key: CountKey<Row>,
  title: string,
  width?: string,
): DataTableColumn<Row> => ({
  ...countColumn(format, key, title, width),
  isMobileSummary: true,
  renderMobile: (row) => `${title}: ${format.number(row[key] as number)}`,
});
