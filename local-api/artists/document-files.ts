// The files of an event's documents, and what is read in them.
import type { Context } from "hono";
import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { SECOND } from "../clock.ts";
import { textOf } from "../events/faq-documents.ts";
import { sendFile } from "../files.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { may, userFor } from "../rights.ts";
import { table } from "../table.ts";
import { toIso } from "../times.ts";
import { showRecord, tellWorkspace } from "../workspace/changes.ts";
import { amend, enter } from "../workspace/collection.ts";
import { extractedData, extractedDataFields } from "../workspace/fields.ts";
import { isSwitchedOff } from "../workspace/orin-settings.ts";
import { runPipeline } from "../workspace/pipeline.ts";
import type { UserRow, World } from "../world.ts";
import { documentFields, documentFilingFields, documentFilings, documents } from "./documents.ts";
import { compareReadings } from "./field-readings.ts";
import { paperPdf } from "./paper-pdf.ts";
import { readPaper } from "./paper-reader.ts";
import { seededPaper } from "./seed-papers.ts";

/**
 * 25 × 1024² = 26,214,400 bytes. `fileIn` refuses only what is larger, so a file of exactly this
 * size passes.
 */
const MOST_BYTES = 25 * 1024 ** 2;

/** By the secret that stands in the file's address. */
const files = table<{ id: string; file: File }>();

/** The address of a file, for whoever is given it. */
export function keepFile(world: World, file: File): string {
  const id = crypto.randomUUID();
  files(world).add({ id, file });
  return `/api/document-files/${id}`;
}

/** The file of a request's form. */
export async function fileIn(c: Context, name = "file", mostBytes = MOST_BYTES): Promise<File> {
  const { [name]: file } = await c.req.parseBody();
  if (!(file instanceof File)) throw new Refusal(422, "Choose a file", { code: "no_file" });
  if (file.size > mostBytes) throw new Refusal(413, "This file is larger than 25 MB", { code: "file_too_big" });
  return file;
}

/** What stands in a file; "" where there is nothing to read, such as a picture, and nothing for a broken one. */
export const readableText = async (file: File): Promise<string | undefined> =>
  /\.(pdf|docx|txt|md|csv)$/i.test(file.name) ? textOf(file).catch(() => undefined) : "";

/**
 * `text` decides how the reading can end: undefined makes the document fail, while "" can still be
 * analyzed. An `artistId` of null or 0 leaves the document unfiled.
 */
interface Arrival {
  eventId: string;
  file: File;
  /** As `readableText` gives it. */
  text?: string;
  source?: string;
  /** The act that it is about, where that is known. */
  artistId?: number | null;
}

type Reader = (world: World, document: { id: string; eventId: string; title: string }, text: string) => void;
/**
 * One list for the module, not one per world, so each reader is handed the world whose document
 * was read.
 */
const readers: Reader[] = [];

/** For whoever looks for something in what documents say. */
export const onDocumentRead = (look: Reader): void => void readers.push(look);

/** Puts a file among the event's documents and has it read, by the world's clock. */
export function takeDocument(
  world: World,
  { eventId, file, text, source = "manual", artistId }: Arrival,
  user?: UserRow,
) {
  // Entered as "pending", the default of `documentFields`. The caller gets this row back at once,
  // before the timed steps below have run.
  const row = enter(
    world,
    "document",
    documents,
    {
      ...documentFields,
      eventId,
      title: file.name,
      original_filename: file.name,
      size_bytes: file.size,
      download_url: keepFile(world, file),
      source_type: source,
    },
    user,
  );
  if (artistId) {
    const filing = { eventId, document_id: Number(row.id), subject_kind: "artist", subject_ref: String(artistId) };
    enter(world, "document_subject", documentFilings, { ...documentFilingFields, ...filing }, user);
  }
  const brandId = world.events.find(eventId)?.ownerId ?? "";
  runPipeline(world, "document", { brandId, id: row.id, title: file.name, eventId }, text === undefined);
  // `next()` is called only while the document still exists, so removing it midway stops the
  // reading as well as the change of status.
  const become = (seconds: number, next: () => Partial<typeof row>) =>
    world.clock.after(seconds * SECOND, () => {
      if (documents(world).find(row.id)) amend(world, "document", row, next());
    });
  // Seconds count from the upload, not from the step before: converting at 1, analyzing at 3,
  // analyzed or failed at 4.
  become(1, () => ({ status: "converting" }));
  become(3, () => ({ status: "analyzing" }));
  become(4, () => {
    // The switch is looked up at the fourth second, so one turned during the wait still counts. A
    // failed document gets no readings, reaches no readers and sends no "document.analyzed".
    if (text === undefined || isSwitchedOff(world, eventId, "read_documents")) return { status: "failed" };
    const { kind, summary, facts } = readPaper(file.name, text);
    const at = toIso(world.now());
    for (const fact of facts)
      enter(world, "extracted_data_point", extractedData, {
        ...extractedDataFields,
        ...fact,
        eventId,
        document_id: Number(row.id),
        extracted_at: at,
      });
    // The facts are entered before this, so the comparison and the readers can count on them. The
    // row still says "analyzing" here, since `amend` gets the new status only when this function
    // returns.
    compareReadings(world, eventId);
    for (const look of readers) look(world, row, text);
    // The answer depends on the viewer: without the right to readings the summary is null, but the
    // kind and the number of facts are still told.
    const toldTo = (viewer: UserRow) => ({
      document_type: kind,
      summary: may(world, viewer, "event.extractedData", eventId) ? summary : null,
      extracted_field_count: facts.length,
    });
    tellWorkspace(world, eventId, "document.analyzed", toldTo, row.id);
    return { status: "analyzed", ai_document_type: kind, ai_summary: summary, ai_analyzed_at: at };
  });
  return row;
}

export function addDocumentFileRoutes({ app, world }: Api): void {
  app.post("/api/brand/:brandId/documents/upload", async (c) => {
    const { event_id: eventId } = await c.req.parseBody();
    const event = world.events.find(String(eventId));
    // An event of another brand gets the same answer as one that doesn't exist. A form without
    // `event_id` ends here too, as it looks for "undefined".
    if (!event || event.ownerId !== c.req.param("brandId")) throw new Refusal(404, "This event doesn't exist");
    const user = userFor(c, "event.fileDocuments", event.id);
    // Infinity replaces the default limit, so `fileIn` refuses nothing here for its size.
    const file = await fileIn(c, "file", Infinity);
    // Read before `take`, which runs without waiting and needs the text ready.
    const text = await readableText(file);
    const take = () => takeDocument(world, { eventId: event.id, file, text }, user);
    const row = oncePerRequestKey(c, world, take, { name: file.name, size: file.size });
    return c.json({ data: showRecord(world, user, row, "document") }, 201);
  });

  app.get("/api/brand/:brandId/documents/:id", (c) => {
    const row = documents(world).find(c.req.param("id"));
    if (!row || world.events.find(row.eventId)?.ownerId !== c.req.param("brandId"))
      throw new Refusal(404, "This doesn't exist any more");
    return c.json({ data: showRecord(world, userFor(c, "event.workspace", row.eventId), row, "document") });
  });

  app.get("/api/document-files/:key", async (c) => {
    const key = c.req.param("key");
    const paper = seededPaper(world, key);
    // A kept file comes first; the PDF of a seeded paper is made only when there is none, and anew
    // at each request.
    const file = files(world).find(key)?.file ?? (paper && (await paperPdf(paper.name, paper.text)));
    if (!file) throw new Refusal(404, "This file doesn't exist any more");
    return sendFile(c, file);
  });
}
