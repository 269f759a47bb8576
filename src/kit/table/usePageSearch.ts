import { useState } from "react";
import { searchFor } from "../values/typed-search";

/** Searches the rows that a page already holds, by the values that `valuesOf` lists for each. */
export function usePageSearch<Row>(rows: readonly Row[], valuesOf: (row: Row) => readonly unknown[]) {
  const [searchValue, setSearchValue] = useState("");
  const isFound = searchFor(searchValue);
  return {
    searchValue,
    setSearchValue,
    matchingRows: rows.filter((row) => isFound(...valuesOf(row).map((value) => String(value ?? "")))),
    isSearching: searchValue.trim() !== "",
  };
}
