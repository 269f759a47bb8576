import { useState } from "react";
import { useIsPrinting } from "../browser/useIsPrinting";

/**
 * The first of a list that is at hand but would take long to draw, and those that `isKept` names. The others come by
 * `ShowMoreButton`.
 */
export function useFirstRows<Row>(all: readonly Row[], pageSize: number, isKept: (row: Row) => boolean = () => false) {
  const [most, setMost] = useState(pageSize);
  const isPrinting = useIsPrinting(all.length > most);
  const rows = all.filter((row, place) => isPrinting || place < most || isKept(row));
  return {
    rows,
    hasMore: rows.length < all.length,
    isLoadingMore: false,
    showMore: () => setMost(most + pageSize),
  };
}
