/*
 * Stores the things an event needs as rows with a module, a quantity and a status, and serves them
 * through addCollection, with one field set for both the table and what a client may send.
 */
import type { Api } from "../api.ts";
import { addCollection, noNumber, noText, workspaceTable } from "./collection.ts";
import { seedModuleItems } from "./seed.ts";

/** Something that is needed, in the list of its module. */
export const moduleItemFields = {
  module: "technical",
  subject_kind: "event",
  subject_id: noText,
  name: "",
  quantity: 1,
  notes: noText,
  alternative: noText,
  /** "todo" or "done". */
  status: "todo",
  source_document_id: noNumber,
};

const moduleItems = workspaceTable(moduleItemFields, seedModuleItems);

export const addModuleItemRoutes = (api: Api) =>
  addCollection(api, {
    path: "module-items",
    kind: "module_item",
    table: moduleItems,
    fields: moduleItemFields,
    // The quantity is tested as !(quantity >= 1) so that NaN is refused as well as 0; quantity < 1
    // would let it through.
    check: ({ name, quantity, status }) => ({
      name: !name.trim() && "Required",
      quantity: !(quantity >= 1) && "Must be 1 or more",
      status: !["todo", "done"].includes(status) && "Must be todo or done",
    }),
    reasons: { name: "item_name", quantity: "item_quantity", status: "item_status" },
  });
