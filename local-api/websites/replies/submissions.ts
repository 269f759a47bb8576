/*
 * Lets a brand's managers read the replies to a website's forms, change their status and export
 * them as a CSV file. An export takes three steps: a POST picks the rows and starts a timer, a GET
 * tells how far it is, and another GET sends the file once the status is "ready". The list and the
 * export choose their rows with the same filter, isWanted.
 */
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { SECOND } from "../../clock.ts";
import { csvFile, sendFile } from "../../files.ts";
import { paged } from "../../paging.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { addResource } from "../../resource.ts";
import { brandFor } from "../../rights.ts";
import { table } from "../../table.ts";
import { submissions, toWire, type SubmissionRow } from "../records.ts";
import { SITE_PATH } from "../sites.ts";

const STATUSES = ["new", "read", "archived", "spam"];
const MOST_EXPORTED = 20_000;
const MAKING_MS = 2 * SECOND;

interface Wanted {
  status?: string;
  from?: string;
  to?: string;
  form_type?: string;
  block_id?: string | number;
}

/**
 * A filter that is missing or empty lets every row through. Both days are included, and block_id
 * may come as a number, so it is compared as text.
 */
const isWanted = ({ status, from, to, form_type, block_id }: Wanted, row: SubmissionRow) =>
  (!status || row.status === status) &&
  (!from || row.created_at.slice(0, 10) >= from) &&
  (!to || row.created_at.slice(0, 10) <= to) &&
  (!form_type || row.form_type === form_type) &&
  (!block_id || row.blockId === String(block_id));

/**
 * The rows are picked when the export is asked for, so replies that arrive later aren't in it.
 */
interface ExportRow {
  id: string;
  siteId: string;
  status: "making" | "ready" | "failed";
  rows: SubmissionRow[];
}
const exports = table<ExportRow>();

/** One column for each question that was answered. */
function fileOf(rows: SubmissionRow[]): File {
  // Columns follow the order in which the questions first appear, across forms of different kinds.
  const questions = [...new Set(rows.flatMap(({ fields }) => fields.map(({ label }) => label)))];
  // A question that a reply doesn't have gets an empty cell, which keeps later answers under their
  // own headings. Where a label occurs twice in a reply, the first value is taken.
  const lines = rows.map(({ created_at, form_type, status, fields }) => [
    created_at,
    form_type,
    status,
    ...questions.map((question) => fields.find(({ label }) => label === question)?.value ?? ""),
  ]);
  return csvFile("form-replies.csv", [["Received", "Form", "Status", ...questions], ...lines]);
}

export function addSubmissionRoutes(api: Api): void {
  const { app, world } = api;
  const path = `${SITE_PATH}/submissions`;
  addResource(api, {
    path,
    table: submissions,
    may: "brand.manage",
    only: ["list", "change"],
    fields: { status: "new" },
    // False means that there is no complaint; a text is the message for the field.
    check: ({ status }) => ({ status: !STATUSES.includes(status) && "Choose a status" }),
    perPage: 20,
    list: paged.cursor,
    arrange: (rows, { query }) => rows.filter((row) => isWanted(query, row)).toReversed(),
    show: toWire,
  });

  const show = ({ id, status, rows }: ExportRow) => ({
    data: {
      id: Number(id),
      status,
      can_download: status === "ready",
      expired: false,
      error_code: rows.length > MOST_EXPORTED ? "export_too_large" : null,
    },
  });
  app.post(`/api/${path}/exports`, async (c) => {
    brandFor(c, "brand.manage");
    const wanted = await readAttributes<Wanted>(c);
    refuseFields({ from: !!wanted.from && !!wanted.to && wanted.from > wanted.to && "Must not be after the last day" });
    const siteId = c.req.param("siteId");
    // Handed over uncalled, so that an export is made only when oncePerRequestKey runs it.
    const start = () => {
      const rows = submissions(world).all((row) => row.siteId === siteId && isWanted(wanted, row));
      const made = exports(world).create({ siteId, status: "making", rows });
      // Exactly 20,000 rows still succeed; 20,001 fail. Until the clock gets here, the file route
      // answers 409.
      world.clock.after(MAKING_MS, () => (made.status = rows.length > MOST_EXPORTED ? "failed" : "ready"));
      return made;
    };
    return c.json(show(oncePerRequestKey(c, world, start, wanted)), 201);
  });

  const exportOf = (id: string, siteId: string) => {
    // An unknown id and an export of another site end in the same refusal.
    const found = exports(world).find(id);
    if (found?.siteId !== siteId) throw new Refusal(404, "This download doesn't exist any more");
    return found;
  };
  app.get(`/api/${path}/exports/:id`, (c) => {
    brandFor(c, "brand.manage");
    return c.json(show(exportOf(c.req.param("id"), c.req.param("siteId"))));
  });
  app.get(`/api/${path}/exports/:id/file`, (c) => {
    brandFor(c, "brand.manage");
    const { status, rows } = exportOf(c.req.param("id"), c.req.param("siteId"));
    if (status !== "ready") throw new Refusal(409, "The file isn't ready yet", { code: "export_not_ready" });
    return sendFile(c, fileOf(rows));
  });
}
