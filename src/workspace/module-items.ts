/*
 * Declares the collection of needed things, each tied to a module and a subject. Module names are
 * translated both ways: `emModule` reads the server's spelling and takes an unknown one as
 * "other", while `toBody` writes "travelAndAccommodation" as "travel_and_accommodation".
 */
import { textOr } from "@/kernel/api/fallback-fields";
import { id, number, oneOf, optional, record, text, type Infer } from "@/kernel/api/record";
import { toServerId } from "@/kernel/api/server-id";
import { collection } from "./collection";
import { emModule, moduleToServer } from "./modules";
import { subjectBody, withSubject } from "./subject";

const ModuleItem = withSubject(
  record({
    id,
    module: emModule,
    subjectKind: textOr("event"),
    subjectId: optional(text),
    name: text,
    quantity: number,
    notes: optional(text),
    /** What would do instead. */
    alternative: optional(text),
    status: oneOf("todo", "done"),
    sourceDocumentId: optional(text),
    version: number,
  }),
);
export type ModuleItem = Infer<typeof ModuleItem>;

/** What is needed, by the part of the work that provides it. */
export const moduleItems = collection({
  path: "module-items",
  kind: "module_item",
  of: ModuleItem,
  // Whatever isn't picked out by name stays in `item` and is sent, so a field added to the record
  // goes to the server unless it is taken out here.
  toBody: ({ id: _, version: __, module, subject, sourceDocumentId, ...item }) => ({
    ...item,
    ...subjectBody(subject),
    module: moduleToServer(module),
    source_document_id: toServerId(sourceDocumentId),
  }),
  label: "eventManagement:records.moduleItem",
  nameOf: ({ name }) => name,
});
