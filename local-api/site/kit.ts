import { movesWithEvent } from "../artists/programme.ts";
import { nameOf } from "../names.ts";
import { sum } from "../rows.ts";
import { toApiTime } from "../times.ts";
import { amend, enter, noNumber, noText, workspaceTable, type WorkspaceRow } from "../workspace/collection.ts";
import type { UserRow, World } from "../world.ts";
import { seedEquipmentOrders, seedKitItems, seedKitLoans } from "./seed-kit.ts";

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
  /** Whoever has it: a person of the event by kind and id, an outside team, or "person" with a name alone. */
  holder_kind: "person",
  holder_id: noNumber,
  holder_name: "",
  out_at: "",
  due_back_at: noText,
  returned_quantity: 0,
  returned_at: noText,
  /** Once it won't come back. */
  lost_at: noText,
  /** The line of an outside team's order, as "12/1". */
  order_line: noText,
};

export const kitLoans = workspaceTable(kitLoanFields, seedKitLoans);
export type KitLoanRow = WorkspaceRow & typeof kitLoanFields;

interface OrderLine {
  id: number;
  item_name: string;
  quantity: number;
  price_cents: number;
}

export const equipmentOrderFields = {
  number: "",
  organisation_id: 0,
  /** "requested", "approved", "declined" or "cancelled". */
  status: "requested",
  lines: [] as OrderLine[],
  currency: "GBP",
  /** Days at the event. */
  needed_from: noText,
  needed_until: noText,
  delivery_location: noText,
  note: noText,
  /** "draft", "open", "paid" or "void". */
  invoice: null as { status: string } | null,
  handed_out_at: noText,
  /** With which the team has sent it, so that its page knows it again. */
  request_key: noText,
  history: [] as {
    kind: string;
    actor_kind: string;
    actor_name: string | null;
    note: string | null;
    created_at: string;
  }[],
};

export const equipmentOrders = workspaceTable(equipmentOrderFields, seedEquipmentOrders);
export type EquipmentOrderRow = WorkspaceRow & typeof equipmentOrderFields;

movesWithEvent("equipment_order", equipmentOrders, ({ needed_from, needed_until }, moved) => ({
  needed_from: moved(needed_from),
  needed_until: moved(needed_until),
}));

export const stillOutOf = ({ quantity, returned_quantity }: KitLoanRow): number => quantity - returned_quantity;

/** How many of an item are with somebody, or lost. */
export const outOf = (world: World, { id }: Pick<KitItemRow, "id">): number =>
  sum(
    kitLoans(world).all(({ item_id }) => item_id === Number(id)),
    stillOutOf,
  );

const isUsable = ({ condition }: KitItemRow) => condition !== "not_in_use";

/** All of the same name are alike: whoever orders a radio gets any of them. */
export const kitNamed = (world: World, eventId: string, name: string): KitItemRow[] =>
  kitItems(world).all((item) => item.eventId === eventId && item.name === name && isUsable(item));

/** How many of a name nobody has, also where an approved order holds them. */
export const onSiteOf = (world: World, eventId: string, name: string): number =>
  sum(kitNamed(world, eventId, name), (item) => item.quantity - outOf(world, item));

/** How many of a name nobody has, and no approved order holds. */
export function freeOf(world: World, eventId: string, name: string): number {
  const waiting = equipmentOrders(world).all(
    (order) => order.eventId === eventId && order.status === "approved" && !order.handed_out_at,
  );
  const held = waiting.flatMap(({ lines }) => lines).filter(({ item_name }) => item_name === name);
  return Math.max(0, onSiteOf(world, eventId, name) - sum(held, ({ quantity }) => quantity));
}

export const availableOf = (world: World, item: KitItemRow): number =>
  isUsable(item) ? Math.min(item.quantity - outOf(world, item), freeOf(world, item.eventId, item.name)) : 0;

export const kitMovements = workspaceTable(
  {
    item_id: 0,
    /** "out", "in", "lost" or "written_off". */
    kind: "out",
    quantity: 1,
    holder_name: "",
    condition: noText,
    note: noText,
    by_name: noText,
  },
  (world) =>
    seedKitLoans(world).map(({ id, eventId, item_id, quantity, holder_name, out_at }) => ({
      id,
      eventId,
      item_id,
      quantity,
      holder_name,
      created_at: out_at,
    })),
);

type Move = Pick<KitLoanRow, "quantity" | "holder_kind" | "holder_id" | "holder_name"> &
  Partial<Pick<KitLoanRow, "due_back_at" | "order_line">>;

interface Told {
  by: UserRow;
  condition?: string | null;
  note?: string | null;
}

/** Writes a movement down, and shows everybody how many are left. */
export function recordMovement(
  world: World,
  item: KitItemRow,
  movement: { kind: string; quantity: number; holder_name: string },
  { by, condition = null, note = null }: Told,
): void {
  const by_name = nameOf(by);
  const row = { ...movement, condition, note, by_name, item_id: Number(item.id), eventId: item.eventId };
  enter(world, "kit_movement", kitMovements, row);
  const isDamaged = !!item.tag && !!condition && condition !== item.condition;
  amend<KitItemRow>(world, "kit_item", item, isDamaged ? { condition } : {}, by);
}

export function lend(world: World, item: KitItemRow, move: Move, by: UserRow): KitLoanRow {
  const out_at = toApiTime(world.now());
  const fresh = { ...structuredClone(kitLoanFields), ...move, item_id: Number(item.id), out_at, eventId: item.eventId };
  const loan = enter(world, "kit_loan", kitLoans, fresh, by);
  recordMovement(world, item, { ...move, kind: "out" }, { by });
  return loan;
}

/** Takes some of a loan back. */
export function takeBack(world: World, loan: KitLoanRow, quantity: number, told: Told): void {
  const now = toApiTime(world.now());
  const returned_quantity = loan.returned_quantity + quantity;
  const isBack = returned_quantity === loan.quantity;
  const change = { returned_quantity, returned_at: isBack ? now : null, lost_at: isBack ? null : loan.lost_at };
  amend<KitLoanRow>(world, "kit_loan", loan, change, told.by);
  const item = kitItems(world).find(loan.item_id);
  if (item) recordMovement(world, item, { kind: "in", quantity, holder_name: loan.holder_name }, told);
}

/** Gives some of a loan up; the rest of it is still expected. */
export function giveUp(world: World, loan: KitLoanRow, quantity: number, told: Told): void {
  const lost_at = toApiTime(world.now());
  if (quantity === stillOutOf(loan)) amend<KitLoanRow>(world, "kit_loan", loan, { lost_at }, told.by);
  else {
    amend<KitLoanRow>(world, "kit_loan", loan, { quantity: loan.quantity - quantity }, told.by);
    const { id: _id, version: _version, created_at: _created, updated_at: _updated, ...same } = loan;
    enter(world, "kit_loan", kitLoans, { ...same, quantity, returned_quantity: 0, lost_at }, told.by);
  }
  const item = kitItems(world).find(loan.item_id);
  if (item) recordMovement(world, item, { kind: "lost", quantity, holder_name: loan.holder_name }, told);
}
