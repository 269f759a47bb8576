// Amounts are whole minor units of their currency, as the API sends and takes them.
import { readRecord, readText } from "@/kernel/api/loose-values";
import {
  amount,
  field,
  flag,
  id,
  list,
  number,
  optional,
  parse,
  record,
  text,
  whereSent,
  type Infer,
} from "@/kernel/api/record";
import { textOrNumber } from "@/kernel/events/event";
import { compareNames } from "@/kit/values/compare-names";
import { labelled } from "@/kit/values/labelled";
import { CurrencyPrice } from "./ticket-type";

/** An add-on, a variant (it has an `addOnGroupId`) or the group of some variants. Groups count their ids apart. */
export const AddOn = record({
  id,
  name: text,
  description: optional(text),
  image: optional(text),
  imageUrl: optional(text),
  currency: text,
  currencies: list(CurrencyPrice),
  /** What a buyer pays, fees included. */
  price: amount,
  /** The price that the organiser set. */
  faceValue: amount,
  cost: amount,
  feeIncluded: flag,
  isGroup: flag,
  addOnGroupId: field((value) => (value ? (readText(value) ?? null) : null)),
  groupName: optional(text),
  groupSortOrder: optional(number),
  level: field((value) => readText(value) ?? "ticket"),
  /** What is left to sell; null without a limit. */
  stock: optional(number),
  flagLimitToTicketQuantity: flag,
  limitPerTicket: optional(number),
  maxQuantity: optional(number),
  active: flag,
  type: optional(text),
  /** Only holders of one of these ticket or table types may buy it. */
  prerequisiteTicketTypeIds: optional(list(text)),
  equivalentTicketTypeId: optional(textOrNumber),
  withholdFromResale: flag,
  sortOrder: optional(number),
  hasSales: flag,
  ...whereSent({
    status: text,
    resellerName: optional(text),
    resellerSurname: optional(text),
    resoldFromOrderId: optional(textOrNumber),
  }),
});
export type AddOn = Infer<typeof AddOn>;

export interface VariantPayload {
  name: string;
  stock: number | null;
}

/** The attributes of a save; an update names only what it changes. */
export interface AddOnPayload {
  name: string;
  /** The face value. */
  price: number;
  stock: number | null;
  description: string;
  imageUrl?: string | null;
  active: boolean;
  prerequisiteTicketTypeIds: string[] | null;
  flagLimitToTicketQuantity: boolean;
  maxQuantity: number | null;
  limitPerTicket: number | null;
  withholdFromResale: boolean;
  sortOrder?: number;
  currencies?: CurrencyPrice[];
  /** Makes a new add-on a group of these variants, which share its other settings. */
  variants?: VariantPayload[];
  /** Makes a new add-on one more variant of this group. */
  addOnGroupId?: string;
}

type Id = string | number;
type Sent<Record> = { [Field in keyof Record]?: Record[Field] | null };

export interface AddOnResource {
  id: Id;
  attributes?: Sent<Omit<AddOn, "id" | "addOnGroupId" | "prerequisiteTicketTypeIds">> & {
    displayName?: string | null;
    addOnGroupId?: Id | null;
    prerequisiteTicketTypeIds?: Id[] | null;
  };
}

export interface AddOnsResource {
  attributes?: { add_ons?: object[]; add_on_groups?: object[] };
}

function toAddOn({ id, attributes }: AddOnResource, group?: AddOnResource): AddOn {
  const { name: groupName, sortOrder: groupSortOrder } = group?.attributes ?? {};
  const name = attributes?.name || attributes?.displayName || `#${id}`;
  return parse(AddOn, { ...attributes, id, name, isGroup: false, groupName, groupSortOrder });
}

function toGroupRow(group: AddOnResource): AddOn {
  const { name, sortOrder } = group.attributes ?? {};
  return {
    ...toAddOn({ id: group.id, attributes: { name, sortOrder, active: true, stock: 0 } }, group),
    isGroup: true,
  };
}

/** An entry without attributes has their fields itself. */
const resources = list(field((sent) => ({ attributes: sent, ...readRecord(sent) }) as AddOnResource));
const AddOnLists = record({ addOns: resources, addOnGroups: resources });

/** All add-ons and variants, then one row per group. */
export function normalizeAddonsResponse(resource: AddOnsResource | null | undefined): AddOn[] {
  const { addOns, addOnGroups: groups } = parse(AddOnLists, resource);
  const groupOf = ({ attributes }: AddOnResource) =>
    groups.find((group) => String(group.id) === String(attributes?.addOnGroupId));
  return [...addOns.map((addOn) => toAddOn(addOn, groupOf(addOn))), ...groups.map(toGroupRow)];
}

/** What can be chosen of an event's add-ons: a group only by its variants, as "Shirt: M", since jackets have an M too. */
export const addOnOptionsOf = (addOns: readonly Pick<AddOn, "id" | "name" | "isGroup" | "groupName">[] = []) =>
  addOns
    .filter(({ isGroup }) => !isGroup)
    .map(({ id: value, name, groupName }) => ({ value, label: labelled(groupName, name) }));

/** An add-on as organisers think of it: a group shows the settings that its variants share. */
export interface AddOnEntry extends AddOn {
  /** Unique among add-ons and groups. */
  key: string;
  variants: AddOn[];
}

const bySortOrder = (a: AddOn, b: AddOn) => (a.sortOrder ?? 0) - (b.sortOrder ?? 0) || compareNames(a.name, b.name);

/** The add-ons in the order of their sale, each with its variants. */
export function toAddOnEntries(rows: readonly AddOn[]): AddOnEntry[] {
  const groupIds = new Set(rows.filter((row) => row.isGroup).map((row) => row.id));
  return rows
    .filter((row) => !groupIds.has(row.addOnGroupId ?? ""))
    .map((row): AddOnEntry => {
      if (!row.isGroup) return { ...row, key: row.id, variants: [] };
      const variants = rows.filter((variant) => variant.addOnGroupId === row.id).toSorted(bySortOrder);
      const isUnlimited = variants.some(({ stock }) => stock === null);
      return {
        ...(variants[0] ?? row),
        id: row.id,
        key: `group-${row.id}`,
        name: row.name,
        sortOrder: row.sortOrder,
        isGroup: true,
        addOnGroupId: null,
        active: variants.some(({ active }) => active),
        hasSales: variants.some(({ hasSales }) => hasSales),
        stock: isUnlimited ? null : variants.reduce((sum, { stock }) => sum + (stock ?? 0), 0),
        variants,
      };
    })
    .toSorted(bySortOrder);
}
