import { readAttributes, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { csvFile, sendFile } from "../files.ts";
import { eventFor } from "../rights.ts";
import type { Table } from "../table.ts";
import type { WorkspaceRow } from "./collection.ts";

const MOST_ROWS = 5000;
const PRIVATE = /email|phone|contact|dietary/;

/** The lists that can be downloaded, by their names. */
const lists = new Map<string, Table<WorkspaceRow>>();

export const offerExport = <Row extends WorkspaceRow>(path: string, table: Table<Row>): void =>
  void lists.set(path.replaceAll("-", "_"), table as unknown as Table<WorkspaceRow>);

export const addExportRoutes = ({ app, world }: Api): void =>
  void app.post("/api/event/:eventId/workspace/exports", async (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    const asked = await readAttributes<{ list: string; ids: string[]; include_sensitive: boolean }>(c);
    const wanted = new Set(asked.ids?.map(String));
    const rows = lists
      .get(asked.list ?? "")?.(world)
      .all((row) => row.eventId === eventId && wanted.has(row.id));
    if (!rows?.length) throw new Refusal(422, "There is nothing to download", { code: "nothing_to_export" });
    if (rows.length > MOST_ROWS) throw new Refusal(422, "That is too much", { code: "export_too_large" });
    const names = Object.keys(rows[0]!).filter(
      (name) => !/^(eventId|version)$/.test(name) && (asked.include_sensitive || !PRIVATE.test(name)),
    );
    const cells = rows.map((row) => names.map((name) => (row as unknown as Record<string, unknown>)[name]));
    const written = cells.map((row) =>
      row.map((cell) => (typeof cell === "object" && cell ? JSON.stringify(cell) : cell)),
    );
    return sendFile(c, csvFile(`${asked.list}.csv`, [names, ...written]));
  });
