import { numberOr, textOr } from "@/kernel/api/fallback-fields";
import { id, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { collection, toServerBody } from "@/workspace/collection";

const KitItem = record({
  id,
  name: text,
  /** What a desk scans. A batch of the same has none. */
  tag: optional(text),
  quantity: numberOr(1),
  /** How many are with somebody, or lost. */
  out: number,
  /** How many can be handed out: approved orders hold some of the others. */
  available: optional(number),
  /** "own" or "hired". */
  ownership: textOr("own"),
  /** "good", "damaged" or "not_in_use". */
  condition: textOr("good"),
  departmentId: optional(id),
  notes: optional(text),
  version: number,
});
export type KitItem = Infer<typeof KitItem>;

const isInUse = ({ condition }: Pick<KitItem, "condition">): boolean => condition !== "not_in_use";

export function availableOf(item: KitItem): number {
  return isInUse(item) ? (item.available ?? Math.max(0, item.quantity - item.out)) : 0;
}

/** What the event hands out on site, and lends to outside teams. */
export const kitItems = collection({
  path: "kit",
  kind: "kit_item",
  isAlwaysLive: true,
  of: KitItem,
  toBody: ({ id: _id, version: _version, out: _out, available: _available, ...item }) => toServerBody(item),
  label: "eventManagement:records.kitItem",
  errors: "eventKit",
  refersTo: { department: ["departmentId"] },
  nameOf: ({ name, tag }) => [name, tag].filter(Boolean).join(" "),
});
