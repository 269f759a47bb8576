import { useState } from "react";
import { useIsPrinting } from "../browser/useIsPrinting";

/** The first of a list that is at hand but would take long to draw. The others come by `ShowMoreButton`. */
export function useFirstRows<Row>(all: readonly Row[], pageSize: number) {
  const [most, setMost] = useState(pageSize);
  const isLong = all.length > most;
  const isPrinting = useIsPrinting(isLong);
  return {
    rows: all.slice(0, isPrinting ? undefined : most),
    hasMore: isLong && !isPrinting,
    isLoadingMore: false,
    showMore: () => setMost(most + pageSize),
  };
}
