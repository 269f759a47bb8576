interface Listed {
  id: unknown;
}

/** An opened record as its list has it by now, for a form to follow. One that has left the list stays as it was. */
export function currentOf<Row extends Listed>(rows: readonly Row[] | undefined, opened: Row): Row;
export function currentOf<Row extends Listed>(
  rows: readonly Row[] | undefined,
  opened: Row | "new" | undefined,
): Row | undefined;
export function currentOf<Row extends Listed>(rows: readonly Row[] | undefined, opened: Row | "new" | undefined) {
  return opened === "new" ? undefined : (rows?.find(({ id }) => id === opened?.id) ?? opened);
}
