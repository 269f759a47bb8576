/*
 * Serves an event's documents and their filings as two collections that depend on each other.
 * Documents can be listed, read and removed here, filings listed, created and changed. The section
 * in a filing helps decide whether its document counts as financial, and that decides who is given
 * the document's address. So moving a filing out of finance takes the right to see finances.
 */
import { isPassport } from "../../src/artists/document-kinds.ts";
import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { may } from "../rights.ts";
import { toIso } from "../times.ts";
import { showRecord } from "../workspace/changes.ts";
import { addCollection } from "../workspace/collection.ts";
import { documentFields, documentFilings, documents, filedAs, isFinancial } from "./documents.ts";
import { compareReadings } from "./field-readings.ts";

export function addDocumentRoutes(api: Api): void {
  const { world } = api;
  addCollection(api, {
    path: "documents",
    kind: "document",
    section: "documents",
    table: documents,
    fields: documentFields,
    only: ["list", "read", "remove"],
    writers: "event.deleteDocuments",
    arrange: (rows) => rows.toSorted((one, other) => other.created_at.localeCompare(one.created_at)),
    also(_, { id, eventId, title }, user) {
      const seesContent = may(world, user, "event.extractedData", eventId);
      // Two separate bars: a passport, told by the title, needs the right to readings, and a
      // financial document the right to finances. Somebody without readings can still open other
      // papers, but gets no summary.
      const mayOpen =
        (seesContent || !isPassport({ name: title })) &&
        (may(world, user, "event.finances", eventId) || !isFinancial(world, Number(id)));
      return {
        ...(!seesContent && { ai_summary: null }),
        ...(!mayOpen && { preview_url: null, download_url: null }),
      };
    },
  });
  addCollection(api, {
    path: "document-subjects",
    kind: "document_subject",
    table: documentFilings,
    fields: filedAs,
    only: ["list", "create", "change"],
    writers: "event.fileDocuments",
    check(filing, { user, before, others }) {
      if (filing.archived !== !!before?.archived && !may(world, user, "event.archiveDocuments", filing.eventId))
        throw new Refusal(403, "Your role doesn't allow this");
      const { document_id: id, section_key } = filing;
      // Filed elsewhere, it could be read.
      const leavesFinance = isFinancial(world, id) && !isFinancial(world, id, section_key);
      // Moving a filing from "finance" to "catering" turns `isFinancial` from true to false, so it
      // needs this right.
      if (leavesFinance && !may(world, user, "event.finances", filing.eventId))
        throw new Refusal(403, "Your role doesn't allow this");
      const first = others.find((other) => other.document_id === filing.document_id);
      if (first) throw new Refusal(409, "Somebody else has filed this", { data: showRecord(world, user, first) });
      const isOfEvent = documents(world).find(id)?.eventId === filing.eventId;
      const isAnother = !!before && before.document_id !== id;
      return { document_id: (!isOfEvent || isAnother) && "There is no such document" };
    },
    onWritten({ before, after }, { user }) {
      if (!after) return;
      compareReadings(world, after.eventId);
      // Stamped only when `archived` flips, so later edits keep the time and person of the
      // archiving; taking it out of the archive clears both.
      const isNow = after.archived !== !!before?.archived;
      after.updated_by_customer_id = Number(user.id);
      if (isNow) after.archived_at = after.archived ? toIso(world.now()) : null;
      if (isNow) after.archived_by_customer_id = after.archived ? Number(user.id) : null;
    },
  });
}
