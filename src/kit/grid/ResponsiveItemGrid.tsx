import { Fragment } from "react";
import { cn } from "../cn";
import { equalColumns, gaps, type ItemGridProps } from "./item-grid";
import { useResponsiveColumns } from "./useResponsiveColumns";
import { VirtualItemGrid } from "./VirtualItemGrid";

interface ResponsiveItemGridProps<Item> extends ItemGridProps<Item> {
  /** The most items that are still drawn all at once. */
  virtualizeThreshold?: number;
  columnsForWidth?: (width: number) => number;
}

// The same breakpoints twice: for a long list, and as styles for a short one.
const defaultColumns = (width: number) => (width >= 1200 ? 3 : width >= 768 ? 2 : 1);
const DEFAULT_COLUMNS = "tw:grid-cols-1 tw:md:grid-cols-2 tw:xl:grid-cols-3";

/** Cards in equal columns; a long list scrolls in a box that draws only what is near. */
export function ResponsiveItemGrid<Item>({
  virtualizeThreshold = 48,
  columnsForWidth,
  ...props
}: ResponsiveItemGridProps<Item>) {
  const columns = useResponsiveColumns(columnsForWidth ?? defaultColumns);
  if (props.items.length > virtualizeThreshold) return <VirtualItemGrid {...props} columns={columns} />;

  // oxlint-disable-next-line no-unused-vars -- the settings of a long list mustn't reach the element
  const {
    items,
    renderItem,
    getItemKey,
    gap = "md",
    estimateRowHeight,
    overscanRows,
    maxHeightClassName,
    ...rest
  } = props;
  return (
    <div
      {...rest}
      className={cn("tw:grid", !columnsForWidth && DEFAULT_COLUMNS, rest.className)}
      style={{ gap: gaps[gap], gridTemplateColumns: columnsForWidth && equalColumns(columns), ...rest.style }}
    >
      {items.map((item, index) => (
        <Fragment key={getItemKey(item, index)}>{renderItem(item, index)}</Fragment>
      ))}
    </div>
  );
}
