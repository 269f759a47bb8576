import { hashKey, type QueryKey } from "@tanstack/react-query";
import { conflictCopyOf } from "@/kernel/api/failures";
import { readRecord } from "@/kernel/api/loose-values";
import { optional, parse, type Schema } from "@/kernel/api/record";
import { patchQuery } from "@/kernel/cache/patch";
import { queryClient } from "@/kernel/cache/query-client";
import { keyOfPath, refresh } from "@/kernel/cache/refresh";

interface Identified {
  id: string | number;
}

export interface RowChange<Row extends Identified> {
  /** The lists below it are changed. */
  path: string;
  id: Row["id"];
  /** The row as it will be; null takes it out of the lists. */
  change: (row: Row) => Row | null;
  /** Whether a changed row still belongs in a list with these filters. */
  belongs?: (row: Row, filters: Record<string, unknown>) => boolean;
  /** Reads the newer copy that the server sends with a conflict. */
  of?: Schema<Row>;
}

/** Where a list held the row: on which of its pages, if it has several, and at which place. */
interface Held<Row> {
  queryKey: QueryKey;
  page: number | undefined;
  place: number;
  row: Row;
}

type EditRows<Row> = (rows: Row[], page: number | undefined) => Row[];

/** The list of `usePagedList`, of `useShowMore` or of `listQuery`, with its rows edited. Anything else stays. */
export function editList<Row>(data: unknown, edit: EditRows<Row>): unknown {
  if (Array.isArray(data)) return edit(data as Row[], undefined);
  const { rows, pages } = readRecord(data);
  if (Array.isArray(rows)) return { ...readRecord(data), rows: edit(rows as Row[], undefined) };
  if (!Array.isArray(pages)) return data;
  const edited = pages.map((page, at) => ({ ...readRecord(page), rows: edit(readRecord(page).rows as Row[], at) }));
  return { ...readRecord(data), pages: edited };
}

function findRows<Row extends Identified>(path: string, id: Row["id"]): Held<Row>[] {
  const found: Held<Row>[] = [];
  for (const { queryKey, state } of queryClient.getQueryCache().findAll({ queryKey: keyOfPath(path) }))
    editList<Row>(state.data, (rows, page) => {
      const place = rows.findIndex((row) => row.id === id);
      if (place >= 0) found.push({ queryKey, page, place, row: rows[place]! });
      return rows;
    });
  return found;
}

/** What the list under this key was narrowed to. */
export const filtersOf = (queryKey: QueryKey) => readRecord(readRecord(queryKey.at(-1)).filters);

const versionOf = (row: unknown) => Number(readRecord(row).lockVersion ?? 0);

/** The change of each row that came last: only its outcome counts. */
const latest = new Map<string, symbol>();

/**
 * Shows a change in every list at once while it is sent, and then the server's answer. A failure puts back what stood
 * there, unless something newer has come meanwhile. For the `write` of `useWrite`, whose `refreshes` reads the lists again.
 */
export async function changeAtOnce<Row extends Identified, Answer extends Row | void>(
  { path, id, change, belongs = () => true, of }: RowChange<Row>,
  send: () => Promise<Answer>,
): Promise<Answer> {
  // An answer on its way would bring the old row back.
  const reads = findRows<Row>(path, id).map(({ queryKey }) => queryClient.cancelQueries({ queryKey, exact: true }));
  await Promise.all(reads);
  const held = findRows<Row>(path, id);
  const lists = new Map(held.map(({ queryKey }) => [hashKey(queryKey), queryKey]));
  const name = `${path} ${id}`;
  const own = Symbol(name);
  latest.set(name, own);

  function show(next: (row: Row) => Row | null): void {
    for (const queryKey of lists.values()) {
      const filters = filtersOf(queryKey);
      patchQuery(queryKey, (data) =>
        editList<Row>(data, (rows) =>
          rows.flatMap((row) => {
            const changed = row.id === id ? next(row) : row;
            return changed && (changed === row || belongs(changed, filters)) ? [changed] : [];
          }),
        ),
      );
    }
  }
  const shown = new Set<Row>();
  let isRemoval = false;
  show((row) => {
    const changed = change(row);
    if (changed) shown.add(changed);
    else isRemoval = true;
    return changed;
  });

  function putBack({ queryKey, page, place, row }: Held<Row>): void {
    const current = findRows<Row>(path, id).find((each) => hashKey(each.queryKey) === hashKey(queryKey));
    if (current && !shown.has(current.row)) return;
    patchQuery(queryKey, (data) =>
      editList<Row>(data, (rows, at) => {
        if (current) return rows.map((each) => (each.id === id ? row : each));
        return at === page ? rows.toSpliced(place, 0, row) : rows;
      }),
    );
  }

  try {
    const answer = await send();
    // A late answer doesn't take the place of a newer copy.
    if (latest.get(name) === own && answer?.id === id && !isRemoval)
      show((row) => (versionOf(row) > versionOf(answer) ? row : (answer as Row)));
    return answer;
  } catch (failure) {
    if (latest.get(name) === own) {
      for (const each of held) putBack(each);
      const copy = of && parse(optional(of), conflictCopyOf(failure));
      if (copy) show(() => copy);
    }
    void refresh({ path });
    throw failure;
  } finally {
    if (latest.get(name) === own) latest.delete(name);
  }
}
