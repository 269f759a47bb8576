// How the sections' records add up to the rows of the tables.
import { labelled } from "@/kit/values/labelled";
import type { AddOnBreakdownRow, ReleaseBreakdownRow, SalesLine, SalesRow, SectionRow } from "../performance-service";
import { amountOf, countOf, groupRows, plus, takingsOf, type Group } from "./figures";

export interface StockedType {
  id: string;
  slotGroupId?: string | number | null;
  stock?: number | null;
}

const typeOf = ({ slotGroupName, releaseType }: ReleaseBreakdownRow) => slotGroupName || releaseType;

/** Of a time-slot group, adults and children have a row each, by their prices. */
function nameOf(rows: Group<ReleaseBreakdownRow>): string {
  const [{ slotGroupName, releaseType }] = rows;
  if (rows.some((row) => row.releaseType !== releaseType)) return typeOf(rows[0]);
  return labelled(slotGroupName !== releaseType && slotGroupName, releaseType);
}

const revenueOf = ({ income, totalGuestRevenue }: ReleaseBreakdownRow) => plus(income, totalGuestRevenue);
const isOnDeposit = ({ depositPercent, pendingToPay }: ReleaseBreakdownRow) => depositPercent > 0 || !!pendingToPay;

/** Whether some money is still to come, so that what is paid and what is pending take the place of the revenue. */
export const hasDepositSales = (rows: readonly ReleaseBreakdownRow[]): boolean =>
  rows.some(({ pendingToPay }) => !!pendingToPay);

/** What is left of the rows' ticket types; of a time-slot group, in all its slots. */
function stockOf(rows: ReleaseBreakdownRow[], tickets: readonly StockedType[]): number | null {
  const ids = new Set(rows.map((row) => row.optionMatrixRecordId));
  const groupIds = new Set(rows.map((row) => row.slotGroupId));
  const types = tickets.filter(({ id, slotGroupId }) => ids.has(id) || (slotGroupId && groupIds.has(`${slotGroupId}`)));
  return tickets.length > 0 ? amountOf(types, ({ stock }) => stock ?? null) : null;
}

function totalOfReleases(rows: Group<ReleaseBreakdownRow>, tickets: readonly StockedType[]) {
  const [first] = rows;
  const revenue = amountOf(rows, revenueOf);
  const currentDeposit = amountOf(rows, (row) => (isOnDeposit(row) ? row.currentDeposit : revenueOf(row)));
  const isOnePlan = rows.every(({ depositPercent }) => depositPercent === first.depositPercent);
  return {
    rows,
    type: typeOf(first),
    name: nameOf(rows),
    orderDate: first.orderDate,
    cost: first.cost,
    stock: stockOf(rows, tickets),
    numSales: countOf(rows, ({ numSales }) => numSales),
    revenue,
    grossRevenue: amountOf(rows, ({ grossIncome }) => grossIncome),
    currentDeposit,
    pendingToPay: amountOf(rows, ({ pendingToPay }) => pendingToPay),
    depositPercent: isOnePlan || !revenue ? first.depositPercent || 100 : ((currentDeposit ?? 0) / revenue) * 100,
  };
}

export type ReleaseTotal = ReturnType<typeof totalOfReleases>;

const RELEASE_KEYS = {
  name: typeOf,
  ticketType: (row) => [typeOf(row), row.cost],
  day: (row) => row.orderDate,
  plan: (row) => [typeOf(row), row.cost, row.depositPercent],
} satisfies Record<string, (row: ReleaseBreakdownRow) => unknown>;

export const releasesBy = (
  key: keyof typeof RELEASE_KEYS,
  rows: readonly ReleaseBreakdownRow[],
  tickets: readonly StockedType[] = [],
): ReleaseTotal[] => groupRows(rows, RELEASE_KEYS[key]).map((group) => totalOfReleases(group, tickets));

const totalOfAddOns = (rows: Group<AddOnBreakdownRow>) => ({
  rows,
  name: rows[0].name,
  group: rows[0].group,
  orderDate: rows[0].orderDate,
  cost: rows[0].cost,
  numSales: countOf(rows, ({ numSales }) => numSales),
  revenue: amountOf(rows, ({ netRevenue }) => netRevenue),
  grossRevenue: amountOf(rows, ({ grossRevenue }) => grossRevenue),
});

export type AddOnTotal = ReturnType<typeof totalOfAddOns>;

export const addOnsBy = (key: "addOn" | "day", rows: readonly AddOnBreakdownRow[]): AddOnTotal[] =>
  groupRows(rows, (row) => (key === "day" ? row.orderDate : [row.group, row.name, row.cost])).map(totalOfAddOns);

/** "Medium" alone says little: outside its group's table a variant carries the group's name. */
export const withGroupName = (row: AddOnBreakdownRow): AddOnBreakdownRow =>
  row.group ? { ...row, name: labelled(row.group, row.name) } : row;

export const addOnDetails = ({ rows }: AddOnTotal): AddOnTotal[] =>
  rows.map((row) => ({
    ...totalOfAddOns([row]),
    revenue: row.netRevenue ?? takingsOf(row.numSales, row.cost, row.refundedAmount),
    grossRevenue: row.grossRevenue ?? takingsOf(row.numSales, row.price, row.refundedAmount),
  }));

export const totalOfSales = (rows: readonly SalesRow[]) => ({
  quantity: countOf(rows, ({ quantity }) => quantity),
  income: amountOf(rows, ({ income }) => income),
  grossIncome: amountOf(rows, ({ grossIncome }) => grossIncome),
});

/** Sales by a stretch of time, the earliest first, each with the tickets sold up to its end. */
function salesBy(rows: readonly SalesRow[], timeOf: (row: SalesRow) => string) {
  let soldSoFar = 0;
  return groupRows(rows, timeOf)
    .map((group) => ({ rows: group, time: timeOf(group[0]), ...totalOfSales(group) }))
    .sort((a, b) => a.time.localeCompare(b.time))
    .map((total) => ({ ...total, soldSoFar: (soldSoFar += total.quantity) }));
}

export const groupSalesByDay = (rows: readonly SalesRow[]) => salesBy(rows, ({ orderDate }) => orderDate);

/** By the hours as the server writes them, so that each lies within its order day. */
export const groupSalesByHour = (rows: readonly SalesRow[]) =>
  salesBy(rows, ({ orderDatetime }) => `${orderDatetime.slice(0, 10)} ${orderDatetime.slice(11, 13)}:00:00`);

export type SalesTotal = ReturnType<typeof salesBy>[number];

export const totalOfLines = (lines: readonly SalesLine[]) => ({
  quantity: countOf(lines, ({ quantity }) => quantity),
  revenue: amountOf(lines, (line) => plus(line.revenue, line.guestRevenue, -(line.refundedAmount ?? 0))),
  grossRevenue: amountOf(lines, (line) => plus(line.grossRevenue, line.pendingToPay, -(line.refundedAmount ?? 0))),
  freeQuantity: countOf(lines, ({ freeQuantity }) => Math.trunc(freeQuantity)),
  ownOrderQuantity: countOf(lines, ({ ownOrderQuantity }) => Math.trunc(ownOrderQuantity)),
});

export function rollUpSalesByTicketType(lines: readonly SalesLine[], byGroup = false) {
  const titleOf = ({ groupName, ticketTypeName }: SalesLine) => (byGroup && groupName) || ticketTypeName;
  return groupRows(lines, titleOf).map((group) => ({ ticketTypeName: titleOf(group[0]), ...totalOfLines(group) }));
}

type PreRegistration = SectionRow<"pre_registration">;

/** Each person or date as its first request, with the tickets of all its requests. */
export const preRegistrationsBy = (key: "name" | "date", rows: readonly PreRegistration[]) =>
  groupRows(rows, (row) => row[key])
    .map((group) => ({
      ...group[0],
      phone: group[0].dataCapture.find(({ name }) => name === "phone")?.value ?? "",
      quantity: countOf(group, ({ quantity }) => quantity),
    }))
    .filter(({ preregId }) => preregId);
