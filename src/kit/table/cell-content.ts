/*
 * Works out what a cell shows: the column's renderer wins, and without one the raw value is
 * narrowed to something React can draw.
 */
import { isValidElement, type ReactNode } from "react";
import { valueIn, type DataTableColumn } from "./column";

export function asNode(value: unknown): ReactNode {
  if (isValidElement(value)) return value;
  return typeof value === "string" || typeof value === "number" ? value : null;
}

/** The text that elements hold as their children; what a component adds by itself isn't in it. */
export function textOf(node: ReactNode): string {
  if (typeof node === "string" || typeof node === "number") return String(node);
  if (Array.isArray(node)) return node.map(textOf).join("");
  return isValidElement<{ children?: ReactNode }>(node) ? textOf(node.props.children) : "";
}

export function cellContent<Row>(column: DataTableColumn<Row>, row: Row, index: number, isNarrow = false): ReactNode {
  const render = (isNarrow && column.renderMobile) || column.render;
  if (render) return render(row, index);
  const value = asNode(valueIn(column, row));
  // Zero is shown as a figure, while an empty string or a boolean becomes a dash, or nothing under
  // a column without a title.
  return value || value === 0 ? value : column.title ? "—" : null;
}
