/*
 * Tells the client what the agent may do for the signed-in user on the page in view. The page
 * context in a request header picks an event, a brand or neither. Rights on that subject and the
 * features granted to the user then decide whether the agent is enabled, and whether it may also
 * write.
 */
import type { AgentPageContext } from "../../src/assistant/protocol/run-records.ts";
import { userOf, type Api } from "../api.ts";
import { may } from "../rights.ts";

export function addCapabilityRoutes({ app, world }: Api): void {
  app.get("/api/me/agent/capabilities", (c) => {
    const user = userOf(c, world);
    const context: Partial<AgentPageContext> = JSON.parse(
      decodeURIComponent(c.req.header("X-Agent-Page-Context") ?? "{}"),
    );
    const event = world.events.find(context.event_id ?? undefined);
    // An event's owner comes before the context's own brand_id, so a context that names both is
    // judged by the event's brand.
    const brand = world.brands.find(event?.ownerId ?? context.brand_id ?? undefined);
    const granted = user.intelligenceFeatures ?? [];
    const isOnTeam = event
      ? may(world, user, "event.view", event.id)
      : !brand || may(world, user, "brand.view", brand.id);
    const enabled = isOnTeam && (granted === "all" || granted.includes("agent"));
    // With neither event nor brand in view, one brand in which the user may create events is
    // enough.
    const mayWrite = event
      ? may(world, user, "event.edit", event.id)
      : (brand ? [brand] : world.brands.all()).some(({ id }) => may(world, user, "brand.createEvents", id));
    const writesEligible = enabled && mayWrite;
    return c.json({
      data: {
        enabled,
        features: granted === "all" ? [] : granted,
        allFeatures: granted === "all",
        writesEligible,
        safetyLevels: writesEligible ? ["read", "write"] : ["read"],
        brandId: brand && enabled ? Number(brand.id) : null,
        liveVoice: enabled,
        feedbackVoice: true,
      },
    });
  });
}
