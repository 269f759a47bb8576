import { isValidElement, type ReactNode } from "react";
import { fieldOf, type DataTableColumn } from "./column";

function asNode(value: unknown): ReactNode {
  if (isValidElement(value)) return value;
  return typeof value === "string" || typeof value === "number" ? value : null;
}

export function cellContent<Row>(column: DataTableColumn<Row>, row: Row, index: number, isNarrow = false): ReactNode {
  const render = (isNarrow && column.renderMobile) || column.render;
  return render ? render(row, index) : asNode(fieldOf(row, column.key));
}
