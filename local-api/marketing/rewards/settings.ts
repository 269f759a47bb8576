// The settings are attributes of the event and the brand, and are saved with them.
import { readAttributes, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { brandFor, eventFor } from "../../rights.ts";
import { salesOf } from "../../sales/ledger.ts";
import type { BrandRow, EventRow, World } from "../../world.ts";
import { eventsOf, ownerFor, SCOPES, type Owned } from "./scope.ts";

interface Settings {
  countIndirectForPrizes?: boolean;
  packsEnabled?: boolean;
  referralShareMessage?: string;
  shareChannels?: string[] | null;
  shareCardsAiEnabled?: boolean;
  shareCardsStyle?: string;
  shareCardsAiCap?: number | null;
  shareCardsMonthlyBudgetMinor?: number | null;
  shareCardsDefaultStyle?: string;
  rewardsEmailBranding?: unknown;
  rewardsEmailVoice?: { tone?: string; greeting?: string; signOff?: string } | null;
}

/**
 * A missing row reads as an object without settings, so callers can look up an event or a brand
 * that may not exist and let their own defaults apply.
 */
export const settingsOf = (row: EventRow | BrandRow | undefined) => (row ?? {}) as Settings;

const CHANNELS = ["whatsapp", "instagram", "facebook", "messenger", "x", "telegram", "sms", "email"];
const ON_PHONES = new Set(["instagram", "messenger", "sms"]);
const STYLES = ["poster", "neon", "collage", "minimal"].map((key) => ({ key }));
/**
 * The budget and the cost of a card share one minor unit: 5000 pays for 1250 cards at 4 each.
 */
const [STANDARD_CAP, STANDARD_BUDGET, CARD_COST] = [200, 5000, 4];

/** An event's own e-mail look and voice, else its brand's. */
export function emailStyleOf(world: World, { eventId, brandId }: Owned) {
  const event = world.events.find(eventId);
  // An event that is found decides the brand through its `ownerId`; `brandId` counts only without
  // one. Look and voice fall back separately, but each as a whole: an event's voice with just a
  // tone doesn't take its greeting from the brand.
  const [own, brand] = [settingsOf(event), settingsOf(world.brands.find(event?.ownerId ?? brandId))];
  return {
    look: own.rewardsEmailBranding ?? brand.rewardsEmailBranding ?? null,
    voice: own.rewardsEmailVoice ?? brand.rewardsEmailVoice ?? null,
  };
}

/**
 * Worked out from the orders at each call, not stored: one card for each different referrer, up to
 * the cap. Orders referred by A, A, B and nobody give 2 cards, or 1 under a cap of 1. A cap of 0
 * is kept, as only null or undefined takes the standard one.
 */
function cardsDrawnFor(world: World, event: EventRow): number {
  const { shareCardsAiEnabled, shareCardsAiCap } = settingsOf(event);
  const sharers = new Set(salesOf(world, event.id).orders.flatMap(({ referrerId }) => referrerId ?? []));
  return shareCardsAiEnabled ? Math.min(sharers.size, shareCardsAiCap ?? STANDARD_CAP) : 0;
}

/**
 * Adds up the cards of the brand's events and never reports more than the limit. Events with 200
 * and 50 cards cost 1000; under an own budget of 600, `spent` is 600, which equals the limit and
 * so sets off the `budget_spent` warning. An own budget of 0 still counts as set.
 */
function budgetOf(world: World, brandId: string) {
  const own = settingsOf(world.brands.find(brandId)).shareCardsMonthlyBudgetMinor ?? null;
  const cards = eventsOf(world, { brandId }).reduce((count, event) => count + cardsDrawnFor(world, event), 0);
  const limit = own ?? STANDARD_BUDGET;
  return { isSet: own !== null, limit, spent: Math.min(cards * CARD_COST, limit) };
}

export function addRewardSettingsRoutes({ app, world }: Api): void {
  app.get("/api/events/:eventId/rewards/settings", (c) => {
    const event = eventFor(c, "event.manage");
    const own = settingsOf(event);
    const { limit, spent } = budgetOf(world, event.ownerId);
    // An empty style falls through to the brand's and then to "poster", because `||` is used for
    // it. The channels use `??`, so an empty list stays a choice of no channels.
    const brandStyle = settingsOf(world.brands.find(event.ownerId)).shareCardsDefaultStyle;
    return c.json({
      data: {
        count_indirect_for_prizes: !!own.countIndirectForPrizes,
        packs_enabled: !!own.packsEnabled,
        share_message: own.referralShareMessage || null,
        share_channels: own.shareChannels ?? CHANNELS,
        share_channels_chosen: own.shareChannels ?? null,
        available_share_channels: CHANNELS.map((key) => ({ key, mobile_only: ON_PHONES.has(key) })),
        share_cards: {
          ai_enabled: !!own.shareCardsAiEnabled,
          ai_cap: own.shareCardsAiCap ?? null,
          own_style: own.shareCardsStyle ?? "",
          style: own.shareCardsStyle || brandStyle || "poster",
          available_styles: STYLES,
          default_cap: STANDARD_CAP,
          warnings: [spent >= limit && "budget_spent", !event.imageURL && "no_poster"].filter(Boolean),
          drawn_this_event: cardsDrawnFor(world, event),
        },
        email_voice: { own: own.rewardsEmailVoice, in_force: emailStyleOf(world, { eventId: event.id }).voice },
      },
    });
  });

  app.get("/api/brands/:brandId/rewards/settings", (c) => {
    const brand = brandFor(c, "brand.manage");
    const own = settingsOf(brand);
    const { isSet, limit, spent } = budgetOf(world, brand.id);
    return c.json({
      data: {
        share_cards: {
          monthly_budget_minor: limit,
          monthly_budget_set: isSet,
          default_budget_minor: STANDARD_BUDGET,
          currency: "USD",
          spent_this_month_minor: spent,
          default_style: own.shareCardsDefaultStyle || "poster",
          default_style_set: !!own.shareCardsDefaultStyle,
          available_styles: STYLES,
        },
        email_branding: own.rewardsEmailBranding,
        email_voice: { own: own.rewardsEmailVoice, in_force: own.rewardsEmailVoice },
      },
    });
  });

  // Only these four names are stored by the PATCH below. The anchors make the whole name match,
  // and whatever else was sent is dropped without an error and is missing from the answer.
  const SAVED_HERE = /^(rewardsEmail(Branding|Voice)|shareCards(MonthlyBudgetMinor|DefaultStyle))$/;
  for (const { path } of SCOPES)
    app.patch(`/api/${path}/settings`, async (c) => {
      const { eventId, brandId } = ownerFor(c);
      const sent = await readAttributes<Settings>(c);
      // Checked before anything is written. A budget that is missing or null is read as 0 and
      // raises no message, so null can be sent to return to the standard budget.
      refuseFields({ monthlyBudgetMinor: (sent.shareCardsMonthlyBudgetMinor ?? 0) < 0 && "Must be 0 or more" });
      const values = Object.fromEntries(Object.entries(sent).filter(([name]) => SAVED_HERE.test(name)));
      // For a brand `eventId` is undefined, so the lookup moves on to the brand. The id comes from
      // the row that `ownerFor` found, which is why the brand is taken to exist. The row is
      // changed in place, and names that weren't sent keep their values.
      Object.assign(world.events.find(eventId) ?? world.brands.find(brandId)!, values);
      return c.json({ data: values });
    });
}
