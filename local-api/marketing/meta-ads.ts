/*
 * Lists a brand's Meta ads, previews a new one as HTML and records it. Preview and creation both
 * go through `readAd`, so an ad that is refused in one is refused in the other for the same
 * reasons. The preview stores nothing; creation keeps a flat summary of the nested campaign, ad
 * set and ad.
 */
import { html } from "hono/html";
import type { Context } from "hono";
import type { AdAttributes } from "../../src/marketing/meta-ads/meta-ad.ts";
import { readAttributes, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { DAY } from "../clock.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { brandFor } from "../rights.ts";
import { table } from "../table.ts";

/**
 * The one seeded ad started six days before the world and ends eight days after its start. The
 * casts let the budget and the end be null in rows made later.
 */
const metaAds = table((world) => [
  {
    id: "1",
    brandId: "10",
    name: "Last tickets",
    campaignName: "Winter season",
    accountName: "Lantern Hall Ads",
    objective: "CONVERSIONS",
    dailyBudget: 2500 as number | null,
    currency: "GBP",
    createdAt: new Date(+world.startedAt - 6 * DAY).toISOString(),
    stopTime: new Date(+world.startedAt + 8 * DAY).toISOString() as string | null,
  },
]);

export function addMetaAdRoutes({ app, world }: Api): void {
  const path = "/api/brands/:id/meta-ads";

  // Checks the right to the brand first, then the Meta sign-in, then the event. It returns the
  // event's row beside the sent attributes, so callers needn't look it up again.
  async function readAd(c: Context) {
    const brand = brandFor(c, "brand.marketing");
    const ad = (await readAttributes(c)) as AdAttributes;
    const event = world.events.find(ad.eventId);
    if (!ad.user?.accessToken) throw new Refusal(422, "Sign in to Meta again.");
    // An unknown event gives undefined here and is refused like another brand's event.
    if (event?.ownerId !== brand.id) throw new Refusal(422, "Choose one of this brand's events.");
    return { ...ad, event, brandId: brand.id };
  }

  app.get(path, (c) => {
    const { id } = brandFor(c, "brand.marketing");
    return c.json({ data: metaAds(world).all(({ brandId }) => brandId === id) });
  });

  app.post(`${path}/preview`, async (c) => {
    const { user, adCreative, event } = await readAd(c);
    const { name, message, description, picture } = adCreative.object_story_spec.link_data;
    // An empty picture falls back to the event's image too, because of `||`. If both are empty,
    // the `img` is left out.
    const image = picture || event.imageURL;
    // The `html` tag escapes the values put into it, so typed text shows as text. Its result may
    // be a promise, hence the `await`.
    const post = await html`<body
      style="max-width: 420px; margin: 16px auto; padding: 0 16px; font: 14px/20px system-ui"
    >
      <b>${user.pageName}</b><br /><small>Sponsored</small>
      <p>${message}</p>
      ${image && html`<img src="${image}" alt="" style="display: block; width: 100%; height: 220px; object-fit: cover" />`}
      <div style="padding: 12px; background: #f0f2f5"><b>${name || event.displayName}</b><br />${description}</div>
    </body>`;
    return c.json({ data: { html: post.toString() } });
  });

  app.post(path, async (c) => {
    // Read and checked before the request key comes into play, so a refused ad never reaches the
    // callback that creates a row.
    const { brandId, ad, campaign, adSet, user } = await readAd(c);
    const row = oncePerRequestKey(c, world, () =>
      metaAds(world).create({
        brandId,
        name: ad.name,
        campaignName: campaign.name,
        accountName: user.accountName,
        objective: campaign.objective,
        dailyBudget: adSet.daily_budget,
        currency: user.currency,
        createdAt: new Date(world.now()).toISOString(),
        stopTime: adSet.end_time,
      }),
    );
    return c.json({ data: row }, 201);
  });
}
