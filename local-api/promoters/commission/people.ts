import type { Context } from "hono";
import { Refusal } from "../../answers.ts";
import { userOf } from "../../api.ts";
import type { TeamInvitationRow } from "../../auth/team-invitations.ts";
import { nameOf } from "../../names.ts";
import { brandFor, eventFor } from "../../rights.ts";
import { customers, linkOwner, madeUpCustomer, PROMOTER_IDS } from "../../sales/customers.ts";
import type { Person } from "../../sales/records.ts";
import { USERS } from "../../seed.ts";
import { permissions, teamOf } from "../../teams.ts";
import type { BrandRow, UserRow, World } from "../../world.ts";
import { settleCommission } from "./ledger.ts";
import {
  brandIdOf,
  commissionSettings,
  eventsOf,
  libraryOf,
  settingId,
  type Choice,
  type Made,
  type Tenant,
} from "./settings.ts";

export const COMMISSION = "/api/promoter-commission";
export const OF_TENANT = `${COMMISSION}/:scope{brand|event}/:id`;

/** The brand or event of a path below `OF_TENANT`, for somebody who may manage its commission. */
export function tenantFor(c: Context): Tenant {
  const { world } = c.var;
  const tenant: Tenant =
    c.req.param("scope") === "event"
      ? { scope: "event", id: eventFor(c, "event.manage").id }
      : { scope: "brand", id: brandFor(c, "brand.manage").id };
  if (!world.brands.find(brandIdOf(world, tenant))?.flagEnablePromoterCommission)
    throw new Refusal(403, "Commission isn't switched on for this brand", { code: "not_available" });
  return tenant;
}

export const madeBy = (c: Context): Made => ({ at: +c.var.world.now(), by: nameOf(userOf(c, c.var.world)) });

/** A promoter has one id as a user and as a customer. */
export function promoterOf(world: World, id: string) {
  const person = world.users.find(id) ?? customers(world).find(id);
  return { customer_id: id, name: person ? nameOf(person) : "", email: person?.email ?? "" };
}

/** The ids of the promoters in the team. A brand's include those of its single events. */
export function teamPromotersOf(world: World, tenant: Tenant): Set<string> {
  const eventIds = new Set(eventsOf(world, tenant).map(({ id }) => id));
  const ofEvents = permissions(world).all(({ scope, scopeId }) => scope === "event" && eventIds.has(scopeId));
  const team = [...teamOf(world, tenant.scope, tenant.id), ...ofEvents];
  return new Set(team.filter(({ role, enabled }) => enabled && role === "promoter").map(({ userId }) => userId));
}

/** Sets the default or, with customers, their own commission, for sales from now on. */
export function setCommission(
  world: World,
  tenant: Tenant,
  change: Choice & Made,
  customerIds: (string | undefined)[] = [undefined],
): void {
  settleCommission(world, tenant);
  for (const customerId of customerIds) {
    const id = settingId(tenant, customerId);
    const changes = [change, ...(commissionSettings(world).find(id)?.changes ?? [])];
    commissionSettings(world).add({ id, tenant, customerId, changes });
  }
}

/** Gives who has accepted an invitation a link that sells, and the commission that came with it, else the default. */
export function welcomePromoter(world: World, user: UserRow, invitation: TeamInvitationRow): void {
  linkOwner(world, user.id);
  const { resourceType: scope, resourceId, commission, invitedBy: by = "" } = invitation;
  if (scope === "tour") return;
  const tenant = { scope, id: resourceId };
  const mode = commission?.mode ?? "default";
  const structureId = libraryOf(world, tenant).find(({ id }) => id === String(commission?.structure_id))?.id;
  if (mode !== "structure" || structureId)
    setCommission(world, tenant, { mode, structureId, at: +world.now(), by }, [user.id]);
}

/** Gives somebody an account, with the demo password, and a place as promoter in these brands' teams. */
export function addPromoter(world: World, person: Person & { id: string }, brandIds: string[]): void {
  const { id, firstName, lastName, email } = person;
  if (!world.users.find(id)) world.users.add({ ...structuredClone(USERS.promoter), id, firstName, lastName, email });
  for (const scopeId of brandIds)
    permissions(world).add({
      id: `${scopeId}0${id}`,
      userId: id,
      scope: "brand",
      scopeId,
      role: "promoter",
      enabled: true,
    });
}

export const PROMOTER_FEATURES = {
  flagEnablePromoterCommission: true,
  flagEnablePromoterPayouts: true,
  flagEnablePromoterSignOff: true,
};

/** As they are answered: a brand without one of them says so. */
export const promoterFeaturesOf = (brand?: BrandRow) =>
  Object.fromEntries(Object.keys(PROMOTER_FEATURES).map((name) => [name, !!brand?.[name]]));

/** Gives the demo account's brands commission, payouts and sign-off, and the people whose links sold their tickets. */
export function switchPromotersOn(world: World): void {
  for (const id of ["10", "11"]) world.brands.change(id, PROMOTER_FEATURES);
  for (const id of PROMOTER_IDS.slice(1)) addPromoter(world, madeUpCustomer(Number(id) - 500_000), ["10", "11"]);
  addPromoter(world, USERS.promoter, ["11"]);
}
