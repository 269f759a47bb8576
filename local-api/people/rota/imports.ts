import { refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { addResource } from "../../resource.ts";
import { table } from "../../table.ts";
import { toIso } from "../../times.ts";
import { enter } from "../../workspace/collection.ts";
import { shifts, shownToWorkers } from "../shifts.ts";
import { guessColumns, readSheet, SHEET_FIELDS, type SheetField } from "./sheet.ts";

const fields = { file_name: "", columns: [] as (SheetField | null)[] };
type ImportRow = typeof fields & {
  id: string;
  eventId: string;
  version: number;
  created_at: string;
  rows: string[][];
  /** Once its shifts are on the rota. */
  added: number | null;
};

const imports = table<ImportRow>();

/** By these a shift is the same as one that is on the rota. */
const TELLING = ["starts_at", "ends_at", "department", "role", "zone"] as const;

/** A spreadsheet of shifts: read, looked through, and then added to the rota. */
export function addShiftImportRoutes(api: Api): void {
  const { world } = api;
  /** Whoever takes the same sheet again, with a few more rows, means only those: what was cancelled stays so. */
  const readRows = ({ eventId, rows, columns, added }: ImportRow) => {
    const known = added === null ? shifts(world).all((each) => each.eventId === eventId) : [];
    return readSheet(world, eventId, rows, columns).map((row) => {
      const isThere = known
        // Few sheets name the stage.
        .filter(({ stage_id }) => !row.shift?.stage_id || row.shift.stage_id === stage_id)
        // The rota that is downloaded has it in the place.
        .some((each) =>
          [each, shownToWorkers(world, each)].some((shown) =>
            TELLING.every((field) => (shown[field] || null) === row.shift?.[field]),
          ),
        );
      return isThere ? { ...row, problems: [{ code: "on_rota" }], shift: null } : row;
    });
  };

  const { addAction } = addResource<ImportRow>(api, {
    path: "event/:eventId/shifts/imports",
    table: imports,
    may: "event.edit",
    version: "version",
    fields,
    arrange: (rows) => rows.filter(({ added }) => added === null).toReversed(),
    check: ({ columns }, { before, sent }) => ({
      rows: !before && !(Array.isArray(sent.rows) && sent.rows.length > 1) && "Holds no rows",
      columns: columns.some((field) => field && !SHEET_FIELDS.includes(field)) && "Names an unknown column",
    }),
    onCreate(_, { sent }) {
      const rows = sent.rows as string[][];
      return { rows, columns: guessColumns(rows), created_at: toIso(world.now()), added: null };
    },
    show: (row) => ({
      id: Number(row.id),
      version: row.version,
      file_name: row.file_name,
      created_at: row.created_at,
      added: row.added,
      columns: (row.rows[0] ?? []).map((heading, at) => ({
        heading,
        field: row.columns[at] ?? null,
        example: row.rows.slice(1).find((cells) => cells[at])?.[at] ?? null,
      })),
      rows: readRows(row),
    }),
  });

  addAction("confirm", (row, { user }) => {
    const rows = readRows(row);
    const found = rows.flatMap(({ shift }) => shift ?? []);
    // A colleague may have taken the same sheet meanwhile.
    const isThere = rows.some(({ problems }) => problems.some(({ code }) => code === "on_rota"));
    refuseFields({ rows: !found.length && !isThere && "Holds no shift" });
    if (row.added === null)
      for (const { stage_name: _, ...shift } of found)
        enter(world, "shift", shifts, { ...shift, eventId: row.eventId, cancelled: false }, user);
    return { added: row.added ?? found.length };
  });
}
