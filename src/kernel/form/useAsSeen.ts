import { useState } from "react";
import { isOutcomeUnknown } from "../api/failures";

/**
 * For a change on top of what a record has, such as "15 minutes later". That may have changed since it was read, by a
 * colleague or by a press without an answer: the next press then asks for the same change again, not for another one. Once
 * that is refused, the record shows as it is by now.
 */
export function useAsSeen<Row>(current: Row, valueOf: (row: Row) => string | null) {
  const [seen, setSeen] = useState<Row | undefined>(current);
  const row = seen && valueOf(seen) !== valueOf(current) ? seen : current;
  return { row, onFailure: (failure: unknown) => setSeen(isOutcomeUnknown(failure) ? row : undefined) };
}
