import { useLayoutEffect, useState } from "react";
import { useIsFormOpen } from "../form/open-forms";
import { currentOf } from "./current-of";

/**
 * What is open over its list, by the key that opened it. Once a colleague has removed it, it stays as it was while a form
 * is open over it, or what is typed there would go without a word: saving then says why it can't be done.
 */
export function useStaying<Shown>(shown: Shown, key: unknown): Shown {
  const isFormOpen = useIsFormOpen();
  const [seen] = useState(() => new Map<unknown, Shown>());
  useLayoutEffect(() => {
    if (shown) seen.clear();
    if (shown) seen.set(key, shown);
  }, [shown, key, seen]);
  return shown || !isFormOpen ? shown : (seen.get(key) ?? shown);
}

/** The open row of a list, which stays in the same way. */
export const useOpenRow = <Row extends { id: unknown }>(
  rows: readonly Row[] | undefined,
  id: Row["id"] | null | undefined,
) =>
  useStaying(
    rows?.find((row) => row.id === id),
    id,
  );

/** A list whose rows have forms of their own, which would go with the row. They stay in the same way. */
export function useStayingRows<Row extends { id: unknown }, List extends { data: Row[] | undefined }>(
  list: List,
): List {
  const known = useStaying(useIsFormOpen() ? undefined : list.data, "rows");
  const now = list.data;
  const isIn = (rows: Row[], { id }: Row) => rows.some((row) => row.id === id);
  if (!known || !now || known.every((row) => isIn(now, row))) return list;
  return { ...list, data: [...known.map((row) => currentOf(now, row)), ...now.filter((row) => !isIn(known, row))] };
}
