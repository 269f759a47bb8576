import { useState } from "react";

/** A field's date, or the one it held before the user cleared it to type another. */
export function useLastDate(date: string): string {
  const [last, setLast] = useState(date);
  if (date && date !== last) setLast(date);
  return date || last;
}
