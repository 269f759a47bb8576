import type { Api } from "../api.ts";
import { sum } from "../rows.ts";
import { addCollection, noNumber, noText, workspaceTable, type WorkspaceRow } from "../workspace/collection.ts";
import type { World } from "../world.ts";
import { seedKitItems, seedKitLoans } from "./seed-kit.ts";

export const kitItemFields = {
  name: "",
  /** Unique at the event. A batch of the same has none. */
  tag: noText,
  quantity: 1,
  /** "own" or "hired". */
  ownership: "own",
  /** "good", "damaged" or "not_in_use". */
  condition: "good",
  department_id: noNumber,
  notes: noText,
};

/** What the event hands out on site, and lends to outside teams. */
export const kitItems = workspaceTable(kitItemFields, seedKitItems);
export type KitItemRow = WorkspaceRow & typeof kitItemFields;

export const kitLoanFields = {
  item_id: 0,
  quantity: 1,
  /** Whoever has it: a person of the event by kind and id, or "person" with a name alone. */
  holder_kind: "person",
  holder_id: noNumber,
  holder_name: "",
  out_at: "",
  due_back_at: noText,
  returned_quantity: 0,
  returned_at: noText,
  /** Once it won't come back. */
  lost_at: noText,
};

export const kitLoans = workspaceTable(kitLoanFields, seedKitLoans);

/** How many of an item are with somebody, or lost. */
export const outOf = (world: World, { id }: Pick<KitItemRow, "id">): number =>
  sum(
    kitLoans(world).all(({ item_id }) => item_id === Number(id)),
    ({ quantity, returned_quantity }) => quantity - returned_quantity,
  );

export const addKitRoutes = (api: Api) =>
  addCollection<KitItemRow>(api, {
    path: "kit",
    kind: "kit_item",
    section: "kit",
    table: kitItems,
    fields: kitItemFields,
    refersTo: { department: ["department_id"] },
    reasons: { name: "name_required", quantity: "invalid_quantity", tag: "tag_taken" },
    also: (world, item) => ({ out: outOf(world, item) }),
    check: ({ name, quantity, tag }, { others }) => ({
      name: !name.trim() && "Required",
      quantity: !(quantity >= 1) && "Must be at least 1",
      tag: tag && others.some((other) => other.tag === tag) && "Another item has this tag",
    }),
  });
