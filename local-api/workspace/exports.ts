/*
 * Turns rows of a workspace list into a CSV download. Other modules register how the rows of a
 * list are made, and if need be some extra cells, in two maps shared by the whole process; the
 * route looks up both by the name of the list at each request. It keeps the wanted rows of the
 * event, chooses the columns from the first of them, leaves out private fields unless they are
 * asked for, and writes the cells. A list must be registered before it can be downloaded.
 */
import { CSV_COLUMNS, type CsvColumn } from "../../src/workspace/csv-columns.ts";
import { readAttributes, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { csvFile, sendFile } from "../files.ts";
import { eventFor, userFor } from "../rights.ts";
import { mainCurrencyOf, toDecimal } from "../sales/figures.ts";
import type { Table } from "../table.ts";
import type { UserRow, World } from "../world.ts";
import type { WorkspaceRow } from "./collection.ts";

const MOST_ROWS = 5000;
/** By a field's name. The questions of a survey are columns too, and may well hold these words. */
const PRIVATE = /^[a-z_]*(email|phone|contact|dietary)[a-z_]*$/;

type RowsToWrite = (world: World, user: UserRow) => WorkspaceRow[];

/** The lists that can be downloaded, by their names. */
const lists = new Map<string, RowsToWrite>();

export const offerRows = (list: string, rowsOf: RowsToWrite): void => void lists.set(list, rowsOf);

/**
 * Offers a whole table under its path with underscores for hyphens. Each row is copied, and what
 * `also` returns is spread last, so its fields win over those of the row with the same name.
 */
export const offerExport = <Row extends WorkspaceRow>(
  path: string,
  table: Table<Row>,
  also?: (world: World, row: Row, user: UserRow) => object,
): void =>
  offerRows(path.replaceAll("-", "_"), (world, user) =>
    table(world)
      .all()
      .map((row) => ({ ...row, ...also?.(world, row, user) })),
  );

type Cells = Record<string, unknown>;

/** By the list: what its file says beside the columns by which it can be imported again. */
const additions = new Map<string, (world: World, id: string) => Cells>();

export const alsoWrite = (list: string, cellsOf: (world: World, id: string) => Cells): void =>
  void additions.set(list, cellsOf);

/**
 * Import columns use camel case and rows use underscores: `setTime` becomes `set_time`.
 */
const toFieldName = (name: string) => name.replaceAll(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`);

/** Lists that can't be imported have a column for each field. */
function columnsOf(list: string, row: Cells): readonly CsvColumn[] {
  const columns = CSV_COLUMNS[list]?.map((column) => ({ ...column, field: toFieldName(column.field) }));
  // The columns for importing count only if the first row has every one of their fields. With one
  // missing, the file gets a column for each field of that row instead.
  if (columns?.every(({ field }) => field in row)) return columns;
  const names = Object.keys(row).filter((name) => !/^(eventId|version)$/.test(name));
  return names.map((name) => ({ heading: name, field: name, as: "text", fallback: null }));
}

/** A cell as the pages read it when the file is imported again. */
function cellOf(column: CsvColumn, columns: readonly CsvColumn[], row: Cells, eventCurrency: string): unknown {
  const value = row[column.field];
  // Flags come first, so that null and a missing value read as No too.
  if (column.as === "flag") return value ? "Yes" : "No";
  if (column.as === "choice") return column.labels?.[String(value)] ?? value;
  if (typeof value === "object" && value) return JSON.stringify(value);
  // A column of money names the heading of the column that holds its currency, and that column
  // must be among those written. If its cell is null, the main currency of the event is used.
  const currency = columns.find(({ heading }) => heading === column.currency);
  // An amount of 0 or null skips the conversion and is written as it is.
  return column.as === "minor" && value
    ? toDecimal(Number(value), String(row[currency!.field] ?? eventCurrency))
    : value;
}

export const addExportRoutes = ({ app, world }: Api): void =>
  void app.post("/api/event/:eventId/workspace/exports", async (c) => {
    const event = eventFor(c, "event.edit");
    const asked = await readAttributes<{ list: string; ids: string[]; include_sensitive: boolean }>(c);
    // Ids are compared as strings, so 1 and "1" are the same, and repeated ids give one row.
    const wanted = new Set(asked.ids?.map(String));
    const user = userFor(c, "signedIn");
    // An unknown list gives undefined here and is refused below just like a selection without
    // rows. The check on the event keeps out rows of other events, even if their ids were sent.
    const rows = lists
      .get(asked.list ?? "")?.(world, user)
      .filter((row) => row.eventId === event.id && wanted.has(row.id)) as unknown as Cells[];
    if (!rows?.length) throw new Refusal(422, "There is nothing to download", { code: "nothing_to_export" });
    if (rows.length > MOST_ROWS) throw new Refusal(422, "That is too much", { code: "export_too_large" });
    const isOpen = (name: string) => asked.include_sensitive || !PRIVATE.test(name);
    const columns = columnsOf(asked.list!, rows[0]!).filter((column) => isOpen(column.field));
    const more = (row: Cells) => additions.get(asked.list!)?.(world, String(row.id)) ?? {};
    // Extra headings come from the first row and extra cells from each row's own object, so a
    // registered function must return the same keys in the same order for every row.
    const headings = [...columns.map(({ heading }) => heading), ...Object.keys(more(rows[0]!))];
    const cells = rows.map((row) => [
      ...columns.map((column) => cellOf(column, columns, row, mainCurrencyOf(event))),
      ...Object.values(more(row)),
    ]);
    return sendFile(c, csvFile(`${asked.list}.csv`, [headings, ...cells]));
  });
