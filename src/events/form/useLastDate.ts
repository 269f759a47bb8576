import { useState } from "react";
import { daysMoved } from "@/kernel/format/wall-clock";
import type { MovedDates } from "./field-rules";

/** A field's date, or the one it held before the user cleared it to type another. */
export function useLastDate(date: string): string {
  const [last, setLast] = useState(date);
  if (date && date !== last) setLast(date);
  return date || last;
}

/** Both dates so, and whether the end was moved after the start, and since these fields were last left (`isLeft`). */
export function useLastDates(values: Pick<MovedDates, "startDate" | "endDate">, isLeft = false) {
  const startDate = useLastDate(values.startDate);
  const endDate = useLastDate(values.endDate);
  const [settled, setSettled] = useState({ startDate, endDate });
  const isMoved = settled.startDate !== startDate && daysMoved(settled.startDate, startDate) !== 0;
  const isSettling = isMoved || (isLeft && settled.endDate !== endDate);
  if (isSettling) setSettled({ startDate, endDate });
  return { startDate, endDate, isEndChosen: !isSettling && !!daysMoved(settled.endDate, endDate) };
}
