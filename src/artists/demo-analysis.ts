/*
 * Plays out the life of an uploaded document in the query cache, with timers in place of a server.
 * A new row goes to the top of the event's documents as pending, turns to analyzing after 600 ms
 * and to analyzed after 3500 ms. At that last step the facts kept here for its kind join a second
 * collection, tied to the row by its id.
 */
import { newRequestKey } from "@/kernel/api/request-key";
import { parse } from "@/kernel/api/record";
import { queryClient } from "@/kernel/cache/query-client";
import { changeRows, collectionQuery } from "@/workspace/collection-rows";
import { extractedDataPoints } from "@/workspace/field-records";
import { demoAnalysisSummary, inferDocumentKind, moduleOfKind, type DocumentKind } from "./document-kinds";
import { documents, type ManagedDocument } from "./documents";

const ANALYSIS_STARTS_MS = 600;
const ANALYSIS_ENDS_MS = 3500;

const requirement = (category: string, item: string, quantity: number) => ({
  entityType: "requirement",
  entityLabel: item,
  entityValue: { category, item, quantity },
});

/** What Orin seems to find in a document. */
const POINTS: Partial<Record<DocumentKind, object[]>> = {
  contract: [
    { entityType: "amount", entityKey: "fee", entityLabel: "Fee", entityValue: { amount: 4000, currency: "GBP" } },
    {
      entityType: "contract_term",
      entityKey: "merch_split",
      entityLabel: "Merchandise",
      entityValue: { term: "80/20" },
    },
  ],
  rider: [requirement("hospitality", "Still water, 500 ml", 24), requirement("technical", "DI box", 4)],
  invoice: [{ entityType: "amount", entityLabel: "Total", entityValue: { amount: 1250, currency: "GBP" } }],
};

/** Adds a document to the demonstration, which sends nothing. It seems to be read there all the same. */
export async function addDemoDocument(
  eventId: string,
  { name, size, ...more }: Partial<ManagedDocument> & Pick<ManagedDocument, "name" | "size">,
): Promise<ManagedDocument> {
  // Loads whichever list the cache doesn't hold yet, so that the changes below start from the
  // event's rows. If a load fails, the function rejects here, before a row is added or a timer is
  // set.
  await Promise.all([
    queryClient.ensureQueryData(collectionQuery(documents, eventId)),
    queryClient.ensureQueryData(collectionQuery(extractedDataPoints, eventId)),
  ]);
  const id = `doc-${newRequestKey()}`;
  // The parser takes the server's field names, so the name goes in as title and the size as
  // sizeBytes. What the caller gives besides is spread last and wins over the parsed defaults,
  // such as the subject.
  const document: ManagedDocument = {
    ...parse(documents.of, { id, title: name, sizeBytes: size, status: "pending" }),
    uploadedAt: new Date().toISOString(),
    ...more,
  };
  changeRows(documents, eventId, (rows) => [document, ...rows]);

  const kind = inferDocumentKind(name);
  const summary = demoAnalysisSummary(kind, name);
  // Only the last extension is cut off: "tour.rider.pdf" gets the heading "tour.rider".
  const markdownContent = `# ${name.replace(/\.[^.]*$/, "")}\n\n${summary}`;
  // Merges into the row's analysis instead of replacing it, so fields set by the earlier step
  // stay. Rows with another id are passed on as they are, and if the row is gone nothing changes.
  const analyse = (analysis: object, changes: Partial<ManagedDocument> = {}) =>
    changeRows(documents, eventId, (rows) =>
      rows.map((row) => (row.id === id ? { ...row, ...changes, analysis: { ...row.analysis, ...analysis } } : row)),
    );
  setTimeout(() => analyse({ status: "analyzing", markdownContent }), ANALYSIS_STARTS_MS);
  setTimeout(() => {
    const extractedAt = new Date().toISOString();
    // Undefined for a kind without a module, such as a press release, which then isn't marked as
    // filed automatically either.
    const module = moduleOfKind(kind);
    const read = { status: "analyzed", documentType: kind, analyzedAt: extractedAt, summary, markdownContent };
    analyse(read, { module, moduleAutoAssigned: !!module });
    // The place in the list makes each id unique within the document: a contract's two facts end
    // in "-0" and "-1". A kind without facts gives an empty list.
    const points = (POINTS[kind] ?? []).map((point, place) =>
      parse(extractedDataPoints.of, { ...point, id: `${id}-${place}`, documentId: id, extractedAt }),
    );
    changeRows(extractedDataPoints, eventId, (rows) => [...points, ...rows]);
  }, ANALYSIS_ENDS_MS);
  // The caller gets the row as it was added. Later states reach only the cache.
  return document;
}
