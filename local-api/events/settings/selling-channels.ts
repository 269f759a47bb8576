/*
 * Lets a brand switch its sales on a platform on or off, and an event pause them for itself. Both
 * kinds of switch share one table, told apart by the owner in the id. An event's view starts from
 * its brand's view and lays its own switch over it. Writes go through one function that checks the
 * fields, the owner's own condition and the revision, in that order, before it stores anything.
 */
import type { Context } from "hono";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { brandFor, eventFor } from "../../rights.ts";
import { table } from "../../table.ts";
import type { EventRow } from "../../world.ts";

const PLATFORMS = [
  { platformId: "lumen", platformName: "Lumen Assistant", platformLogo: null },
  { platformId: "juniper", platformName: "Juniper AI", platformLogo: null },
];

/** By "brand/10/lumen" for a brand that sells, and by "event/101/lumen" for an event that is paused. */
export const channelSwitches = table(() => [{ id: "brand/10/lumen", isOn: true, revision: 1 }]);

export function addSellingChannelRoutes({ app, world }: Api): void {
  // A switch that nobody has touched has no row and reads as off at revision 0, so a first change
  // must send revision 0. For a brand isOn means selling, for an event it means paused.
  const switchOf = (owner: string, platformId: string) => {
    const id = `${owner}/${platformId}`;
    return channelSwitches(world).find(id) ?? { id, isOn: false, revision: 0 };
  };
  const ofBrand = (brandId: string) =>
    PLATFORMS.map((platform) => {
      const { isOn, revision } = switchOf(`brand/${brandId}`, platform.platformId);
      return { ...platform, selling: isOn, revision };
    });
  const ofEvent = (event: EventRow) =>
    ofBrand(event.ownerId).map(({ selling, ...platform }) => {
      // This revision replaces the brand's in the result, because it is the one that a pause or
      // resume has to send back.
      const { isOn, revision } = switchOf(`event/${event.id}`, platform.platformId);
      return { ...platform, brandSelling: selling, paused: isOn, revision };
    });

  // The order of the pair matters: the first action stores isOn as true, so "pause" switches an
  // event's row on.
  async function change(c: Context, owner: string, [on, off]: string[], check?: (platformId: string) => void) {
    const sent = await readAttributes<{ platformId: string; action: string; revision: number }>(c);
    refuseFields({
      platformId: !PLATFORMS.some(({ platformId }) => platformId === sent.platformId) && "This platform is not known",
      action: ![on, off].includes(sent.action) && "This action is not known",
    });
    oncePerRequestKey(c, world, () => {
      check?.(sent.platformId);
      const { id, revision } = switchOf(owner, sent.platformId);
      // If two people both read revision 1, the first change stores 2 and the second gets this
      // refusal instead of overwriting it.
      if (revision !== sent.revision) throw new Refusal(409, "Somebody else has changed this channel");
      return channelSwitches(world).add({ id, isOn: sent.action === on, revision: revision + 1 });
    });
  }

  app.get("/api/brands/:brandId/selling-channels", (c) => c.json({ data: ofBrand(brandFor(c, "brand.view").id) }));
  app.get("/api/events/:eventId/selling-channels", (c) => c.json({ data: ofEvent(eventFor(c, "event.view")) }));

  app.post("/api/brands/:brandId/selling-channels", async (c) => {
    const { id } = brandFor(c, "brand.manage");
    await change(c, `brand/${id}`, ["turn_on", "turn_off"]);
    return c.json({ data: ofBrand(id) });
  });

  app.post("/api/events/:eventId/selling-channels", async (c) => {
    const event = eventFor(c, "event.manage");
    await change(c, `event/${event.id}`, ["pause", "resume"], (platformId) => {
      // This guards resuming as well as pausing.
      if (!switchOf(`brand/${event.ownerId}`, platformId).isOn)
        throw new Refusal(422, "The brand doesn't sell on this platform", { code: "brand_not_selling" });
    });
    return c.json({ data: ofEvent(event) });
  });
}
