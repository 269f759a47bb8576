import { useState } from "react";

/** Searches the rows that a page already holds, by the values that `valuesOf` lists for each. */
export function usePageSearch<Row>(rows: readonly Row[], valuesOf: (row: Row) => readonly unknown[]) {
  const [searchValue, setSearchValue] = useState("");
  const query = searchValue.trim().toLocaleLowerCase();
  const matches = (value: unknown) => value != null && String(value).toLocaleLowerCase().includes(query);
  return {
    searchValue,
    setSearchValue,
    matchingRows: rows.filter((row) => !query || valuesOf(row).some(matches)),
    isSearching: query !== "",
  };
}
