/*
 * Lets a brand manage the accounts it takes ticket money with, and lets an event choose among
 * them. Brand routes list, rename, archive and set the default method, and tell whether the brand
 * must move to an account of its own. Event routes resolve the method in use, offer the eligible
 * ones and store a choice, which is locked once there are paid orders. Fixed quota settings are
 * kept per event beside them. toMethod shapes methods for the answers and holds back internal
 * fields.
 */
import type { Context } from "hono";
import { readAttributes, Refusal, refuseFields, toResource } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { brandFor, eventFor } from "../../rights.ts";
import { revenueOf } from "../../sales/figures.ts";
import { salesOf } from "../../sales/ledger.ts";
import { table } from "../../table.ts";
import type { EventRow } from "../../world.ts";
import { eventMethods, makeDefault, methodOfEvent, methodsOf, paymentFlagsOf, type MethodRow } from "./methods.ts";

const fixedQuotas = table<{ id: string; enabled: boolean; quotas: number[] }>();

/**
 * Taking these three fields out by name keeps them from the answer. A field added to MethodRow is
 * sent unless it is taken out here too.
 */
function toMethod({ brandId: _brandId, isArchived: _isArchived, mustMove: _mustMove, ...method }: MethodRow) {
  const shown = { ...method, can_resume_onboarding: !method.is_embedded && !method.is_eligible };
  return toResource("brand_payment_method", shown);
}

export function addBrandMethodRoutes({ app, world }: Api): void {
  const path = "/api/organizations/:brandId/brand-payment-methods";
  // Searches through methodsOf, so an archived method or another brand's gives 404.
  function methodFor(c: Context): MethodRow {
    const method = methodsOf(world, brandFor(c, "brand.banking").id).find(({ id }) => id === c.req.param("methodId"));
    if (!method) throw new Refusal(404, "This payment method doesn't exist");
    return method;
  }

  // Whoever creates an event is told whether the brand can take its payments.
  app.get(path, (c) => c.json({ data: methodsOf(world, brandFor(c, "brand.createEvents").id).map(toMethod) }));

  app.post(`${path}/:methodId/default`, (c) => {
    const method = methodFor(c);
    if (!method.is_eligible) throw new Refusal(422, "Finish setting up this payment method first");
    makeDefault(world, method);
    return c.json({ data: toMethod(method) });
  });

  app.patch(`${path}/:methodId`, async (c) => {
    const method = methodFor(c);
    const nickname = String((await readAttributes(c)).nickname ?? "").trim();
    refuseFields({ nickname: !nickname && "Required" });
    return c.json({ data: toMethod(Object.assign(method, { nickname })) });
  });

  app.delete(`${path}/:methodId`, (c) => {
    const method = methodFor(c);
    if (method.is_default) throw new Refusal(422, "The default payment method can't be archived");
    // The row stays in the table, so events already tied to this method still resolve to it, while
    // lists and new choices leave it out.
    method.isArchived = true;
    return c.body(null, 204);
  });

  app.get("/api/organizations/:brandId/stripe-account-requirement", (c) => {
    const methods = methodsOf(world, brandFor(c, "brand.createEvents").id);
    // Only a default that must move raises the notice. A brand with just that method gets
    // "pending"; once it has another eligible one that needn't move, "switching"; and once that is
    // the default, null.
    if (!methods.some(({ mustMove, is_default }) => mustMove && is_default)) return c.json({ data: null });
    const hasOwn = methods.some(({ mustMove, is_eligible }) => is_eligible && !mustMove);
    return c.json({ data: { status: hasOwn ? "switching" : "pending", requiresOwnAccount: !hasOwn } });
  });
}

export function addEventMethodRoutes({ app, world }: Api): void {
  const hasPaidOrders = ({ id }: EventRow) => salesOf(world, id).orders.some((order) => revenueOf(order) > 0);
  const selectableFor = ({ ownerId }: EventRow) => methodsOf(world, ownerId).filter(({ is_eligible }) => is_eligible);
  // For an event without a method, the answer holds has_paid_orders alone.
  function current(c: Context, event: EventRow) {
    const method = methodOfEvent(world, event);
    const named = method && { ...toMethod(method).attributes, brand_payment_method_id: Number(method.id) };
    return c.json({ data: { attributes: { ...named, has_paid_orders: hasPaidOrders(event) } } });
  }

  app.get("/api/events/:id/payment-method", (c) => current(c, eventFor(c, "event.manage")));
  app.get("/api/events/:id/selectable-payment-methods", (c) =>
    c.json({ data: selectableFor(eventFor(c, "event.manage")).map(toMethod) }),
  );
  app.put("/api/events/:id/payment-method", async (c) => {
    const event = eventFor(c, "event.manage");
    const { brandPaymentMethodId } = await readAttributes(c);
    // Paid orders lock a method only if there is one, so an event with none can still be given its
    // first.
    if (hasPaidOrders(event) && methodOfEvent(world, event))
      throw new Refusal(422, "This event has paid orders, so its payment method is locked");
    // Ids are stored as text but sent as numbers: 2 finds the method "2", while the text "2" finds
    // nothing.
    const method = selectableFor(event).find(({ id }) => Number(id) === brandPaymentMethodId);
    if (!method) throw new Refusal(422, "This event can't use that payment method");
    // The choice has to be stored before current runs, because that looks the method up again. The
    // flags are copied onto the event so that they match it.
    eventMethods(world).add({ id: event.id, methodId: method.id });
    return current(c, Object.assign(event, paymentFlagsOf(method)));
  });

  app.on(["GET", "POST"], "/api/event/:id/fixed_quota/settings", async (c) => {
    const { id, flagIsFixedQuotaAvailable } = eventFor(c, "event.manage");
    if (!flagIsFixedQuotaAvailable) throw new Refusal(422, "This event can't offer fixed quotas");
    if (c.req.method === "POST") {
      // A POST replaces the whole setting, so a field left out becomes false or an empty list. An
      // empty list is refused only when quotas are enabled.
      const { enabled = false, quotas = [] } = await readAttributes<{ enabled?: boolean; quotas?: number[] }>(c);
      if (enabled && !quotas.length) throw new Refusal(422, "Choose at least one number of quotas");
      fixedQuotas(world).add({ id, enabled, quotas });
    }
    const settings = fixedQuotas(world).find(id) ?? { id, enabled: false, quotas: [] };
    return c.json({ data: toResource("fixed_quota_settings", settings) });
  });
}
