// What the apply page asks. A brand has one set of settings; an event follows it or has its own.
import type { Context } from "hono";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { brandFor, eventFor, userFor } from "../../rights.ts";
import { toMoneyText } from "../../sales/figures.ts";
import { table } from "../../table.ts";
import type { World } from "../../world.ts";
import { effectiveOf } from "../commission/settings.ts";
import { applications, appliedAtOf, belongsTo } from "./records.ts";

/**
 * Also the base of the apply_url sent below. It is resolved against the request's own URL, so the
 * link keeps the host the caller used.
 */
export const APPLY_PATH = "/_outside/apply";

/**
 * For a brand, id and brandId are the same. For an event, brandId is its owner's, which is how the
 * brand's settings are found.
 */
export interface Tenant {
  scope: "brand" | "event";
  id: string;
  brandId: string;
}

interface CustomQuestion {
  key: string;
  label: string;
  type: string;
  required: boolean;
}

/**
 * What applies where neither the tenant nor its brand has saved anything. Spreading this copies
 * the top level alone, so the questions object is shared between readers and has to be replaced,
 * not changed in place.
 */
const DEFAULTS = {
  accepting: false,
  intro: null as string | null,
  questions: {
    social_profiles: "required",
    audience_size: "optional",
    location: "required",
    phone: "optional",
    experience: "optional",
    promotion_plan: "required",
    expected_sales: "optional",
    company: "hidden",
  } as Record<string, string>,
  custom_questions: [] as CustomQuestion[],
  notify_mode: "instant",
  show_earnings: false,
};
/**
 * Follows the value above, whose casts keep intro open to a text and custom_questions open to
 * entries.
 */
type Settings = typeof DEFAULTS;

/** By scope and id. An event that follows its brand again keeps its row, for the version. */
const saved = table<{ id: string; version: number; own?: Settings }>(() => {
  const question = { key: "q1", label: "Can you come to our monthly meet-up?", type: "yes_no", required: false };
  const intro = "Love what we put on? Bring your friends, and earn as you do.";
  return [
    { id: "brand:10", version: 1, own: { ...DEFAULTS, accepting: true } },
    { id: "event:101", version: 1, own: { ...DEFAULTS, accepting: true, intro, custom_questions: [question] } },
  ];
});

/**
 * Own settings win over the brand's, and those over the defaults; they are taken whole, not field
 * by field. The version is that of the tenant's own row even when the values come from the brand:
 * an event at version 2 that follows its brand again gives version 3 with source "brand". Without
 * a row it is 0.
 */
export function settingsOf(world: World, { scope, id, brandId }: Tenant) {
  const { own, version = 0 } = saved(world).find(`${scope}:${id}`) ?? {};
  const ofBrand = saved(world).find(`brand:${brandId}`)?.own;
  return { ...(own ?? ofBrand ?? DEFAULTS), version, source: own ? scope : ofBrand ? "brand" : "default" };
}

export const eventTenant = (world: World, id: string): Tenant => ({
  scope: "event",
  id,
  brandId: world.events.find(id)?.ownerId ?? "",
});

/** The default commission, as the apply page may show it. */
export function earningsOf(world: World, tenant: Tenant) {
  // Versions run newest first, so the first is what applies now.
  const [current] = effectiveOf(world, tenant).structure?.versions ?? [];
  if (!current || !world.brands.find(tenant.brandId)?.flagEnablePromoterCommission) return undefined;
  const { kind, terms } = current;
  // With tiers the first one gives the figure, hence "from": a lowest tier of 5% reads "from 5%
  // per ticket". Otherwise the base rate counts, or the terms themselves when they are a single
  // rate.
  const { rate, amounts = [] } = terms.tiers?.[0] ?? terms.base ?? terms;
  const figure = rate ? `${rate}%` : amounts.map((one) => toMoneyText(one.amount_minor, one.currency)).join(" or ");
  return {
    kind,
    terms,
    text: `${terms.tiers ? "from " : ""}${figure} per ${kind === "flat_per_order" ? "order" : "ticket"}`,
  };
}

/** The brand or event of the request, whose applications its user may review. */
export function reviewedTenant(c: Context, scope: Tenant["scope"]) {
  // The right to manage is asked for together with the record, so a handler has to come through
  // here before it reads or saves.
  const { id } = scope === "brand" ? brandFor(c, "brand.manage") : eventFor(c, "event.manage");
  const tenant = scope === "brand" ? { scope, id, brandId: id } : eventTenant(c.var.world, id);
  return { tenant, user: userFor(c, "signedIn") };
}

export function addApplicationSettingsRoutes({ app, world }: Api): void {
  // Used for reading, after saving and inside the refusal of a stale save, so a client gets the
  // same shape each time. The seven days are a rolling span back from the world's clock.
  const toAnswer = (c: Context, tenant: Tenant) => ({
    ...settingsOf(world, tenant),
    earnings: earningsOf(world, tenant),
    received_last_7_days: applications(world).all(
      (row) => belongsTo(world, row, tenant) && appliedAtOf(row) > +world.now() - 7 * DAY,
    ).length,
    brand_id: Number(tenant.brandId),
    apply_url: tenant.scope === "event" ? new URL(`${APPLY_PATH}/${tenant.id}`, c.req.url).href : null,
  });

  // Leaving own out makes the tenant follow its brand. The check and the write run without an
  // await between them, so no other request can slip in. A missing expected version matches no
  // number and is refused too.
  function save(c: Context, tenant: Tenant, expected: number | undefined, own?: Settings) {
    const current = toAnswer(c, tenant);
    if (expected !== current.version) throw new Refusal(409, "Somebody else changed these settings", { data: current });
    saved(world).add({ id: `${tenant.scope}:${tenant.id}`, version: current.version + 1, own });
    return c.json({ data: toAnswer(c, tenant) });
  }

  for (const scope of ["brand", "event"] as const) {
    const path = `/api/${scope}s/:id/promoter-application-settings`;
    app.get(path, (c) => c.json({ data: toAnswer(c, reviewedTenant(c, scope).tenant), meta: { can_manage: true } }));

    app.put(path, async (c) => {
      const { tenant } = reviewedTenant(c, scope);
      const sent = await readAttributes<Partial<Settings> & { expected_version?: number }>(c);
      // Fields that weren't sent keep their current values. An event that followed its brand
      // thereby gets a full copy, and later changes at the brand no longer reach it.
      const now = { ...settingsOf(world, tenant), ...sent };
      const { accepting, intro, questions, notify_mode, show_earnings, version } = now;
      refuseFields({ custom_questions: now.custom_questions.some(({ label }) => !label) && "A question needs a text" });
      // A question without a key gets one from the version before this save and its place: the
      // first new one of an event at version 1 becomes "event_1_0". As the version rises with each
      // save, a later new question can't get the same key.
      const custom_questions = now.custom_questions.map((question, place) => ({
        ...question,
        key: question.key || `${scope}_${version}_${place}`,
      }));
      // Picked by name, so that version, source and expected_version don't end up in the stored
      // settings.
      const own = { accepting, intro, questions, custom_questions, notify_mode, show_earnings };
      return save(c, tenant, sent.expected_version, own);
    });
  }

  app.post("/api/events/:id/promoter-application-settings/follow-brand", async (c) => {
    const { tenant } = reviewedTenant(c, "event");
    return save(c, tenant, (await readAttributes<{ expected_version?: number }>(c)).expected_version);
  });
}
