// Amounts are whole minor units of their currency, as the API sends and takes them.
import type { CurrencyPrice } from "./ticket-type";

/** An add-on, a variant (it has an `addOnGroupId`) or the group of some variants. Groups count their ids apart. */
export interface AddOn {
  id: string;
  name: string;
  description: string | null;
  image: string | null;
  imageUrl: string | null;
  currency: string;
  currencies: CurrencyPrice[];
  /** What a buyer pays, fees included. */
  price: number;
  /** The price that the organiser set. */
  faceValue: number;
  cost: number;
  feeIncluded: boolean;
  isGroup: boolean;
  addOnGroupId: string | null;
  groupName: string | null;
  groupSortOrder: number | null;
  level: string;
  /** What is left to sell; null without a limit. */
  stock: number | null;
  flagLimitToTicketQuantity: boolean;
  limitPerTicket: number | null;
  maxQuantity: number | null;
  active: boolean;
  type: string | null;
  /** Only holders of one of these ticket or table types may buy it. */
  prerequisiteTicketTypeIds: string[] | null;
  equivalentTicketTypeId: string | number | null;
  withholdFromResale: boolean;
  sortOrder: number | null;
  status?: string;
  resellerName?: string | null;
  resellerSurname?: string | null;
  resoldFromOrderId?: string | number | null;
  hasSales: boolean;
}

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
    addOnGroupId?: Id | null;
    prerequisiteTicketTypeIds?: Id[] | null;
  };
}

export interface AddOnsResource {
  attributes?: { add_ons?: AddOnResource[]; add_on_groups?: AddOnResource[] };
}

function toAddOn({ id, attributes: sent = {} }: AddOnResource, group?: AddOnResource): AddOn {
  return {
    id: String(id),
    name: sent.name ?? "",
    description: sent.description ?? null,
    image: sent.image ?? null,
    imageUrl: sent.imageUrl ?? null,
    currency: sent.currency ?? "",
    currencies: sent.currencies ?? [],
    price: sent.price ?? 0,
    faceValue: sent.faceValue ?? 0,
    cost: sent.cost ?? 0,
    feeIncluded: sent.feeIncluded ?? false,
    isGroup: false,
    addOnGroupId: sent.addOnGroupId ? String(sent.addOnGroupId) : null,
    groupName: group?.attributes?.name ?? null,
    groupSortOrder: group?.attributes?.sortOrder ?? null,
    level: sent.level ?? "ticket",
    stock: sent.stock ?? null,
    flagLimitToTicketQuantity: sent.flagLimitToTicketQuantity ?? false,
    limitPerTicket: sent.limitPerTicket ?? null,
    maxQuantity: sent.maxQuantity ?? null,
    active: sent.active ?? false,
    type: sent.type ?? null,
    prerequisiteTicketTypeIds: sent.prerequisiteTicketTypeIds?.map(String) ?? null,
    equivalentTicketTypeId: sent.equivalentTicketTypeId ?? null,
    withholdFromResale: sent.withholdFromResale ?? false,
    sortOrder: sent.sortOrder ?? null,
    status: sent.status ?? undefined,
    resellerName: sent.resellerName ?? null,
    resellerSurname: sent.resellerSurname ?? null,
    resoldFromOrderId: sent.resoldFromOrderId ?? null,
    hasSales: sent.hasSales ?? false,
  };
}

function toGroupRow(group: AddOnResource): AddOn {
  const { name, sortOrder } = group.attributes ?? {};
  return {
    ...toAddOn({ id: group.id, attributes: { name, sortOrder, active: true, stock: 0 } }, group),
    isGroup: true,
  };
}

/** All add-ons and variants, then one row per group. */
export function normalizeAddonsResponse(resource: AddOnsResource | null | undefined): AddOn[] {
  const { add_ons: addOns = [], add_on_groups: groups = [] } = resource?.attributes ?? {};
  const groupOf = ({ attributes }: AddOnResource) =>
    groups.find((group) => String(group.id) === String(attributes?.addOnGroupId));
  return [...addOns.map((addOn) => toAddOn(addOn, groupOf(addOn))), ...groups.map(toGroupRow)];
}

/** An add-on as organisers think of it: a group shows the settings that its variants share. */
export interface AddOnEntry extends AddOn {
  /** Unique among add-ons and groups. */
  key: string;
  variants: AddOn[];
}

const bySortOrder = (a: AddOn, b: AddOn) => (a.sortOrder ?? 0) - (b.sortOrder ?? 0) || a.name.localeCompare(b.name);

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
