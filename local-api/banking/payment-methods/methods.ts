import { randomBytes } from "node:crypto";
import { DAY } from "../../clock.ts";
import { nameOf } from "../../names.ts";
import { USERS } from "../../seed.ts";
import { table } from "../../table.ts";
import type { EventRow, UserRow, World } from "../../world.ts";

export interface MethodRow {
  id: string;
  brandId: string;
  provider: "stripe" | "xendit";
  provider_account_ref: string;
  nickname: string;
  is_embedded: boolean;
  is_eligible: boolean;
  is_default: boolean;
  connected_by_name: string;
  connected_at: string;
  isArchived?: boolean;
  /** The platform asks the brand to leave this account for one of its own. */
  mustMove?: boolean;
}

export const paymentMethods = table<MethodRow>((world) => {
  const connected = (id: string, brandId: string, nickname: string, days: number, more: Partial<MethodRow>) => ({
    id,
    brandId,
    nickname,
    provider: "stripe" as const,
    provider_account_ref: `acct_${nickname.replaceAll(" ", "")}`,
    is_embedded: false,
    is_eligible: true,
    is_default: false,
    connected_by_name: nameOf(USERS.owner),
    connected_at: new Date(Number(world.startedAt) - days * DAY).toISOString(),
    ...more,
  });
  return [
    connected("1", "10", "Lantern Hall", 420, { is_embedded: true, is_default: true }),
    connected("2", "10", "Comedy nights", 95, {}),
    connected("3", "11", "Northlight", 800, { is_default: true, mustMove: true }),
  ];
});

/** The events whose method is no longer simply their brand's default. */
export const eventMethods = table<{ id: string; methodId: string }>();

export const methodsOf = (world: World, brandId: string) =>
  paymentMethods(world).all((row) => row.brandId === brandId && !row.isArchived);

export const methodWithAccount = (world: World, accountId: string | undefined): MethodRow | undefined =>
  paymentMethods(world).all((row) => row.provider_account_ref === accountId && !row.isArchived)[0];

/** A brand has one as soon as it can take payments. */
export const defaultMethodOf = (world: World, brandId: string) =>
  methodsOf(world, brandId).find(({ is_default }) => is_default);

/** An event that has gone to another brand takes payments for that one. */
export function methodOfEvent(world: World, { id, ownerId }: EventRow): MethodRow | undefined {
  const own = paymentMethods(world).find(eventMethods(world).find(id)?.methodId);
  return own?.brandId === ownerId ? own : defaultMethodOf(world, ownerId);
}

/** What an event says of the method that it takes payments with. */
export const paymentFlagsOf = (method: MethodRow | undefined) => ({
  flagIsStripeConnected: method?.provider === "stripe",
  flagIsStripePaymentMethod: method?.provider !== "xendit",
  flagFundlarkPaymentsReady: method?.provider === "stripe",
});

/** Events that have a method keep it; those without one get this. */
export function makeDefault(world: World, method: MethodRow): void {
  for (const event of world.events.all(({ ownerId }) => ownerId === method.brandId)) {
    const kept = methodOfEvent(world, event);
    if (kept) eventMethods(world).add({ id: event.id, methodId: kept.id });
    else Object.assign(event, paymentFlagsOf(method));
  }
  for (const each of methodsOf(world, method.brandId)) each.is_default = each === method;
}

export function beginMethod(world: World, brandId: string, user: UserRow, more: Partial<MethodRow> = {}): MethodRow {
  return paymentMethods(world).create({
    brandId,
    provider: "stripe",
    provider_account_ref: `${more.provider === "xendit" ? "" : "acct_"}${randomBytes(8).toString("hex")}`,
    nickname: "",
    is_embedded: false,
    is_eligible: false,
    is_default: false,
    connected_by_name: nameOf(user),
    connected_at: world.now().toISOString(),
    ...more,
  });
}

export function activateMethod(world: World, method: MethodRow): void {
  method.is_eligible = true;
  if (!defaultMethodOf(world, method.brandId)) makeDefault(world, method);
}
