import type { BrandTemplate, SuggestionAnswer } from "../../src/events/wizard/templates/template-service.ts";
import { readAttributes, Refusal } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { brandFor } from "../rights.ts";
import { table } from "../table.ts";
import type { EventRow } from "../world.ts";

export type TemplateRow = BrandTemplate & { brandId: string };

const shared = { status: "published", audience: "", language: "en", revision: 1 } as const;

const seedTemplates = (): TemplateRow[] => [
  {
    ...shared,
    id: "1",
    brandId: "11",
    contributedBy: "Northlight Festivals",
    eventType: "outdoorEvent",
    title: "Lantern walk",
    summary: "An evening trail for families, with something warm to drink",
    anchorTier: "Adult",
    tiers: [
      { name: "Adult", kind: "ticket" },
      { name: "Child", kind: "ticket", price: 0.5 },
      { name: "Under 3", kind: "ticket", price: "free", quantity: 30 },
      { name: "Hot chocolate", kind: "addon", price: 0.15 },
    ],
  },
  {
    ...shared,
    id: "2",
    brandId: "10",
    contributedBy: "Lantern Hall",
    eventType: "communityEvent",
    title: "Quiz night",
    summary: "Team tables, and places for those who come alone",
    anchorTier: "Single player",
    tiers: [
      { name: "Single player", kind: "ticket" },
      { name: "Team table", kind: "table", price: 5, quantity: 12 },
    ],
  },
];

export const templatesOf = table<TemplateRow>(seedTemplates);

const TEMPLATE_OF_TYPE: Partial<Record<string, string>> = {
  concert: "concert",
  clubShow: "clubNight",
  festival: "festival",
  comedyShow: "comedyNight",
  conference: "conference",
  filmScreening: "filmScreening",
  foodFestival: "foodFestival",
};

/** The template for the kind of event that a brand puts on most; the names of its events become keywords. */
function suggestFor(events: EventRow[]): SuggestionAnswer["suggestion"] {
  const keywords: Record<string, string[]> = {};
  for (const { eventType = {}, displayName } of events) {
    for (const [type, isOn] of Object.entries(eventType)) {
      const id = isOn && TEMPLATE_OF_TYPE[type];
      if (id) (keywords[id] ??= []).push(displayName);
    }
  }
  const [best] = Object.entries(keywords).toSorted(([, a], [, b]) => b.length - a.length);
  if (!best) return null;
  const [id, names] = best;
  return { template: { id }, eventCount: names.length, latestEventName: names.at(-1) ?? "", keywords };
}

type Changes = Partial<
  Pick<TemplateRow, "revision" | "title" | "summary" | "audience" | "language"> &
    Record<"event_type" | "anchor_tier", string>
>;

export function addEventTemplateRoutes({ app, world }: Api): void {
  const templates = templatesOf(world);

  app.get("/api/event-templates", (c) => {
    userOf(c, world);
    return c.json({ data: templates.all(({ status }) => status === "published") });
  });

  app.get("/api/brands/:id/event-templates/suggestion", (c) => {
    const brand = brandFor(c, "brand.view");
    const events = world.events.all(({ ownerId, flagDraft }) => ownerId === brand.id && !flagDraft);
    return c.json({ data: { pending: false, suggestion: suggestFor(events) } satisfies SuggestionAnswer });
  });

  app.patch("/api/brands/:id/event-templates/:templateId", async (c) => {
    const brand = brandFor(c, "brand.manage");
    const template = templates.find(c.req.param("templateId"));
    if (template?.brandId !== brand.id) throw new Refusal(404, "This template doesn't exist");
    const given = await readAttributes<Changes>(c);
    if ((given.revision ?? template.revision) !== template.revision)
      throw new Refusal(409, "Somebody else has changed this template", { data: template });
    const changed = templates.change(template.id, {
      title: given.title ?? template.title,
      summary: given.summary ?? template.summary,
      audience: given.audience ?? template.audience,
      language: given.language ?? template.language,
      eventType: given.event_type ?? template.eventType,
      anchorTier: given.anchor_tier ?? template.anchorTier,
      revision: template.revision + 1,
    });
    return c.json({ data: changed });
  });
}
