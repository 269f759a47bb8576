/*
 * Holds a table's page size in state and, where the settings ask for it, in browser storage as
 * well. Storage is read only while the state is first set up; a later choice goes to both.
 */
import { useState } from "react";
import type { DataTableProps } from "./data-table-props";
import type { PageSize } from "./Pagination";
import { browserStorage } from "../browser/stored";

const DEFAULT_SIZE = 20;

type Settings = Pick<DataTableProps<unknown>, "initialPageSize" | "pageSizeOptions" | "persistPageSize" | "persistKey">;

/** The rows on a page, as last chosen on this device where the table remembers it. */
export function usePageSize(settings: Settings): [PageSize, (size: PageSize) => void] {
  const { initialPageSize = DEFAULT_SIZE, pageSizeOptions = [], persistKey } = settings;
  // An explicit `persistPageSize` wins; without one, having a `persistKey` is enough.
  const isKept = settings.persistPageSize ?? persistKey !== undefined;
  const entry = ["table-page-size", persistKey].filter(Boolean).join(":");

  const [size, setSize] = useState<PageSize>(() => {
    const kept = isKept ? browserStorage.read(entry) : null;
    // Compared as text, since the choice is written as a string. A kept "50" that the options no
    // longer list gives way to the initial size.
    return pageSizeOptions.find((option) => String(option) === kept) ?? initialPageSize;
  });

  return [
    size,
    (next) => {
      setSize(next);
      if (isKept) browserStorage.write(entry, String(next));
    },
  ];
}
