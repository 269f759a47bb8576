/*
 * Turns a brand's event into a reusable template and leads it from draft through review to
 * publication. A template holds the event's tiers, with prices as multiples of one anchor ticket
 * instead of sums of money. The hooks given to addResource check, fill in and show a row, while
 * the move and review actions share the MOVES table to decide which status may follow. Creating,
 * editing and moving a template each leave a history row. Published templates go into a common
 * list and onto a public page, and a separate route suggests a template from the kinds of events
 * that a brand already has.
 */
import { html } from "hono/html";
import type { CommunityTemplate, CommunityTier } from "../../src/events/wizard/templates/community-templates.ts";
import type { SuggestionAnswer } from "../../src/events/wizard/templates/template-service.ts";
import { Refusal, refuseFields } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { DAY } from "../clock.ts";
import { nameOf } from "../names.ts";
import { outsidePage } from "../outside/frame.ts";
import { SHOP_PATH } from "../outside/checkout.ts";
import { addResource, type Asked } from "../resource.ts";
import { brandFor, may } from "../rights.ts";
import { table } from "../table.ts";
import { addOns } from "../tickets/inventory.ts";
import { typesOfEvent } from "../tickets/ticket-types.ts";
import { toApiTime } from "../times.ts";
import type { EventRow, World } from "../world.ts";

/**
 * Serves both as the resource's fields and, through typeof, as part of TemplateRow, so a field
 * added here is added to both.
 */
const FIELDS = { title: "", summary: "", audience: "", language: "en", event_type: "", anchor_tier: "" };

type TemplateRow = typeof FIELDS & {
  id: string;
  brandId: string;
  contributedBy: string;
  status: "draft" | "in_review" | "published" | "deprecated";
  /**
   * A stored price is a multiple of the anchor's, "free", or undefined where the anchor itself is
   * free.
   */
  tiers: CommunityTier[];
  /**
   * Each move overwrites it, so a move without a reason leaves it empty.
   */
  review_reason?: string;
  revision: number;
};

/**
 * The const assertion keeps "published" a literal; as a plain string it wouldn't fit the status
 * union of TemplateRow.
 */
const shared = { status: "published", audience: "", language: "en", revision: 1 } as const;

/**
 * A function and not a constant, because the templates and their history are both seeded from it
 * and each call builds new objects. Prices are multiples here too: a Child at 0.5 costs half of
 * the anchor, Adult.
 */
const seedTemplates = (): TemplateRow[] => [
  {
    ...shared,
    id: "1",
    brandId: "11",
    contributedBy: "Northlight Festivals",
    event_type: "outdoorEvent",
    title: "Lantern walk",
    summary: "An evening trail for families, with something warm to drink",
    anchor_tier: "Adult",
    tiers: [
      { name: "Adult", kind: "ticket", price: 1 },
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
    event_type: "communityEvent",
    title: "Quiz night",
    summary: "Team tables, and places for those who come alone",
    anchor_tier: "Single player",
    tiers: [
      { name: "Single player", kind: "ticket", price: 1 },
      { name: "Team table", kind: "table", price: 5, quantity: 12 },
    ],
  },
];

export const templatesOf = table<TemplateRow>(seedTemplates);

/**
 * A kind of event that isn't listed, such as outdoorEvent, counts towards no suggestion.
 */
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
    // An event may have several types switched on and then counts once for each that has a
    // template.
    for (const [type, isOn] of Object.entries(eventType)) {
      const id = isOn && TEMPLATE_OF_TYPE[type];
      if (id) (keywords[id] ??= []).push(displayName);
    }
  }
  // The sort is stable, so a tie goes to the template that was met first. With three concerts and
  // two festivals, concert wins and eventCount is 3.
  const [best] = Object.entries(keywords).toSorted(([, a], [, b]) => b.length - a.length);
  if (!best) return null;
  const [id, names] = best;
  return { template: { id }, eventCount: names.length, latestEventName: names.at(-1) ?? "", keywords };
}

/** What everybody can buy of an event: its ticket types, tables and add-ons, at their own prices. */
function tiersOf(world: World, eventId: string): CommunityTier[] {
  // Ticket types that are inactive, hidden or part of a slot group stay out, as do inactive or
  // grouped add-ons below.
  const types = typesOfEvent(world, eventId).filter((row) => row.active && !row.flagHidden && !row.slotGroupId);
  const extras = addOns(world).all((row) => row.eventId === eventId && row.active && !row.addOnGroupId);
  // The spread conditions leave a key out altogether when it doesn't apply. The final map turns a
  // price of 0 or none into "free", which pricedAround then passes through untouched.
  return [
    ...types.map(({ displayName: name, kind, faceValue: price, maxInventory: quantity, ...row }) => ({
      name,
      kind,
      price,
      quantity,
      ...(row.flagAlwaysAvailable === false && { isAfterPrevious: true }),
      ...(row.flagRefundedUponCheckIn && { refundedUponCheckIn: true }),
      ...(kind === "table" && {
        seats: row.seats ?? undefined,
        minGuests: row.minGuests ?? undefined,
        maxGuests: row.maxGuests ?? undefined,
      }),
    })),
    ...extras.map((row) => ({ name: row.name, kind: "addon" as const, price: row.faceValue })),
  ].map((tier) => ({ ...tier, price: tier.price || "free" }));
}

/** Prices as multiples of the anchor's. Around a free one, the organiser sets them. */
function pricedAround(tiers: CommunityTier[], anchor: string): CommunityTier[] {
  // Undefined if no tier has the anchor's name, and "free" if the anchor costs nothing; neither
  // can be divided by.
  const unit = tiers.find(({ name }) => name === anchor)?.price;
  // With an anchor of 20, a tier at 30 becomes 1.5 and a free one stays "free". With a free
  // anchor, the tier at 30 gets an undefined price.
  return tiers.map((tier) =>
    typeof tier.price === "number"
      ? { ...tier, price: typeof unit === "number" ? tier.price / unit : undefined }
      : tier,
  );
}

type Status = TemplateRow["status"];

/** What each move and decision makes of a status. */
const MOVES: Partial<Record<string, { from: Status[]; to: Status; isReview?: boolean }>> = {
  submit: { from: ["draft"], to: "in_review" },
  withdraw: { from: ["in_review", "published"], to: "draft" },
  publish: { from: ["in_review"], to: "published", isReview: true },
  reject: { from: ["in_review"], to: "draft", isReview: true },
  deprecate: { from: ["published"], to: "deprecated", isReview: true },
};

/**
 * The Record part admits further keys, such as actor_name and created_at, as long as their values
 * are strings.
 */
type HistoryRow = { id: string; templateId: string; action: string; reason: string } & Record<string, string>;

/**
 * Gives each seeded template the past that its published status implies: created 40 days before
 * the world started, submitted after 39 and published after 38, counting down. Ids run "1-0",
 * "1-1", "1-2".
 */
const history = table<HistoryRow>((world) =>
  seedTemplates().flatMap(({ id: templateId, contributedBy: actor_name }) =>
    ["create", "submit", "publish"].map((action, place) => ({
      id: `${templateId}-${place}`,
      templateId,
      action,
      reason: "",
      actor_name: action === "publish" ? "" : actor_name,
      created_at: toApiTime(+world.startedAt - (40 - place) * DAY),
    })),
  ),
);

function note({ id }: TemplateRow, action: string, { world, user }: Asked, reason = ""): void {
  const actor_name = nameOf(user);
  history(world).create({ templateId: id, action, reason, actor_name, created_at: toApiTime(world.now()) });
}

/**
 * Serves the organisers' moves and the staff's decisions alike. It returns the new field values
 * and leaves the row itself alone.
 */
function move(template: TemplateRow, asked: Asked, isReview: boolean) {
  const name = String(asked.sent[isReview ? "decision" : "move"]);
  const rule = MOVES[name];
  // An unknown name, a wrong status and a decision sent as a plain move are all refused here. The
  // second question mark matters for a name such as "constructor", which finds an inherited
  // function without a `from`.
  if (!rule?.from?.includes(template.status) || !!rule.isReview !== isReview)
    throw new Refusal(422, "This template can't make that move now");
  const reason = typeof asked.sent.reason === "string" ? asked.sent.reason.trim() : "";
  // Rejecting and deprecating need a reason, and one of spaces alone has been trimmed to nothing.
  // This must come before the note, so that a refused decision leaves no history.
  refuseFields({ reason: isReview && name !== "publish" && !reason && "Required" });
  note(template, name, asked, reason);
  return { status: rule.to, review_reason: reason };
}

export function addEventTemplateRoutes(api: Api): void {
  const { app, world } = api;
  // Looked up anew at each call, so a template appears or vanishes as soon as its status changes.
  const published = () => templatesOf(world).all(({ status }) => status === "published");

  app.get("/api/event-templates", (c) => {
    userOf(c, world);
    // Renames two fields to the spelling that CommunityTemplate uses and leaves out the brand's
    // id, the status and the review reason.
    const data = published().map(({ event_type, anchor_tier, id, title, summary, contributedBy, tiers }) => {
      return { id, title, summary, contributedBy, tiers, eventType: event_type, anchorTier: anchor_tier };
    });
    return c.json({ data: data satisfies CommunityTemplate[] });
  });

  app.get("/api/brands/:id/event-templates/suggestion", (c) => {
    const brand = brandFor(c, "brand.view");
    const events = world.events.all(({ ownerId, flagDraft }) => ownerId === brand.id && !flagDraft);
    return c.json({ data: { pending: false, suggestion: suggestFor(events) } satisfies SuggestionAnswer });
  });

  const resource = addResource(api, {
    path: "brands/:brandId/event-templates",
    table: templatesOf,
    may: "brand.manage",
    only: ["list", "create", "change"],
    fields: FIELDS,
    version: "revision",
    // Runs for creating, when `before` is missing, and for changing. Only a new template needs an
    // event; a later change works on the stored tiers, so edits to the event no longer reach it.
    check({ brandId, title, anchor_tier }, { before, sent }) {
      if (before && before.status !== "draft") throw new Refusal(422, "Only a draft can be changed");
      const event = world.events.find(String(sent.event_id));
      if (!before && event?.ownerId !== brandId) return { event_id: "Not an event of this brand" };
      const tiers = before?.tiers ?? tiersOf(world, String(event?.id));
      // A table or an add-on can't be the anchor, even if its name matches.
      const isAnchor = tiers.some(({ name, kind }) => name === anchor_tier && kind === "ticket");
      return { title: !title.trim() && "Required", anchor_tier: !isAnchor && "Not one of its ticket types" };
    },
    // The tiers and the brand's name are copied at this moment.
    onCreate(template, asked) {
      note(template, "create", asked);
      return {
        status: "draft" as const,
        contributedBy: world.brands.find(template.brandId)?.displayName,
        tiers: pricedAround(tiersOf(world, String(asked.sent.event_id)), template.anchor_tier),
      };
    },
    // These prices are multiples already, and a priced anchor's own is 1, so dividing changes
    // nothing until another tier is named as anchor.
    onChange(template, asked) {
      note(template, "edit", asked);
      return { tiers: pricedAround(template.tiers, template.anchor_tier) };
    },
    show(template, { user }) {
      // Several moves can lead to one status, hence the Set: for staff, a template in review gives
      // draft, published and draft again, which becomes draft and published.
      const allowed = Object.values(MOVES).flatMap((rule) =>
        rule?.from.includes(template.status) && (!rule.isReview || may(world, user, "staff")) ? [rule.to] : [],
      );
      const public_path = template.status === "published" ? `/event-templates/${template.id}` : null;
      return { ...template, available_transitions: [...new Set(allowed)], public_path };
    },
  });
  resource.addAction("move", (template, asked) => move(template, asked, false));
  resource.addAction("review", (template, asked) => move(template, asked, true), "staff");

  // Finds the template through the resource first, then lists its history with the latest entry on
  // top.
  app.get("/api/brands/:brandId/event-templates/:id/history", async (c) => {
    const { id } = await resource.rowFor(c);
    return c.json({
      data: history(world)
        .all(({ templateId }) => templateId === id)
        .toReversed(),
    });
  });

  app.get(`${SHOP_PATH}/event-templates/:id`, (c) => {
    // Searching only the published ones makes a draft's id answer like one that doesn't exist.
    const template = published().find(({ id }) => id === c.req.param("id"));
    if (!template) return c.notFound();
    // The html tag escapes what is put into it, so names and summaries show as plain text. Prices
    // are left out.
    const tiers = template.tiers.map(({ name }) => html`<li>${name}</li>`);
    return c.html(
      outsidePage(
        template.title,
        html`<p>${template.summary}</p>
          <ul>
            ${tiers}
          </ul>`,
      ),
    );
  });
}
