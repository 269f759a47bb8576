import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { nameOf } from "../../names.ts";
import { sendMessage } from "../../outside/messages.ts";
import { addResource } from "../../resource.ts";
import { toApiDay, toIso } from "../../times.ts";
import type { UserRow, World } from "../../world.ts";
import { dealFields, isAgreed, offerFields, venueOffers, type OfferRow, type OfferStatus } from "../offers.ts";
import { dealSummary } from "../settlements/work-out.ts";
import { venueSpaces } from "../spaces.ts";
import { addFeeRoute } from "./fees.ts";
import { checkDeal } from "./templates.ts";

const entered = (world: World, { history }: OfferRow, kind: OfferRow["history"][number]["kind"], user?: UserRow) => [
  ...history,
  {
    id: history.length + 1,
    kind,
    at: toIso(world.now()),
    actor_kind: user ? "person" : "system",
    actor_name: user ? nameOf(user) : null,
  },
];

/** Each step with the states that it leads from, and the one that it leads to. */
const STEPS: Record<string, { from: OfferStatus[]; to: OfferStatus }> = {
  send: { from: ["draft"], to: "sent" },
  accept: { from: ["sent"], to: "accepted" },
  decline: { from: ["sent"], to: "declined" },
  contract: { from: ["accepted"], to: "contracted" },
  withdraw: { from: ["sent"], to: "withdrawn" },
};

function send(world: World, offer: OfferRow): Partial<OfferRow> {
  const isShare = offer.deal_kind === "percentage";
  if (isShare ? !offer.backend_percent : offer.guarantee_cents === null)
    throw new Refusal(422, `Enter the ${isShare ? "percentage" : "guarantee"} before you send the offer.`);
  if (!offer.show_date) throw new Refusal(422, "Enter the show date before you send the offer.");
  if (offer.expires_on && offer.expires_on < toApiDay(world.now()))
    throw new Refusal(422, "The day on which the offer closes has passed. Change it before you send the offer.");
  if (offer.expires_on) lapse(world, offer);
  if (offer.agent_email)
    sendMessage(world, {
      to: offer.agent_email,
      subject: `An offer for ${offer.performer_name}`,
      text: `${offer.performer_name}, ${offer.show_date}: ${dealSummary(offer)}.\n\n${offer.clauses_text ?? ""}`.trim(),
    });
  return { sent_at: toIso(world.now()) };
}

/** An offer without an answer closes with the day that it names. */
function lapse(world: World, { id, expires_on }: OfferRow): void {
  world.clock.at(new Date(Date.parse(expires_on!) + DAY), () => {
    const offer = venueOffers(world).find(id);
    if (offer?.status !== "sent" || offer.expires_on !== expires_on) return;
    const history = entered(world, offer, "expired");
    venueOffers(world).change(id, { status: "expired", history, version: offer.version + 1 });
  });
}

export function addOfferRoutes(api: Api): void {
  const { world } = api;
  addFeeRoute(api);
  for (const offer of venueOffers(world).all(({ status, expires_on }) => status === "sent" && !!expires_on))
    lapse(world, offer);

  const { addAction } = addResource(api, {
    path: "brand/:brandId/venue-ops/offers",
    table: venueOffers,
    may: "brand.manage",
    only: ["list", "read", "create", "change"],
    version: "version",
    fields: offerFields,
    filters: ["status", "event_id", "space_id"],
    search: ({ performer_name, agent_name, deal_type }) => [performer_name, agent_name, deal_type],
    arrange: (rows) => rows.toSorted((one, other) => (other.show_date ?? "z").localeCompare(one.show_date ?? "z")),
    show: (offer) => ({
      ...offer,
      event_name: world.events.find(offer.event_id ?? undefined)?.displayName ?? null,
      space_name: venueSpaces(world).find(offer.space_id ?? undefined)?.name ?? null,
    }),
    check(offer, { before }) {
      if (before && !isAgreed(before) && before.status !== "draft" && before.status !== "sent")
        throw new Refusal(422, "This offer is closed. Make a new one.");
      const { brandId, event_id, space_id, show_date, show_end_date } = offer;
      return {
        ...checkDeal(offer),
        performer_name: !offer.performer_name.trim() && "Enter who the offer is for.",
        event_id: event_id !== null && world.events.find(event_id)?.ownerId !== brandId && "Choose one of your events.",
        space_id:
          space_id !== null && venueSpaces(world).find(space_id)?.brandId !== brandId && "Choose one of your spaces.",
        show_end_date:
          !!show_date &&
          !!show_end_date &&
          show_end_date < show_date &&
          "The last show date must be on or after the first show date.",
      };
    },
    onCreate: (offer, { user }) => {
      const made = { ...offer, history: [] };
      return { status: "draft" as const, sent_at: null, history: entered(world, made, "created", user) };
    },
    onWritten({ before, after }, { user }) {
      if (!before || !after) return;
      if (after.status === "sent" && after.expires_on !== before.expires_on && after.expires_on) lapse(world, after);
      const isTerm = (name: string) => name in dealFields || name === "show_date";
      const termsOf = (offer: OfferRow) => JSON.stringify(Object.entries(offer).filter(([name]) => isTerm(name)));
      if (isAgreed(before) && termsOf(before) !== termsOf(after)) after.history = entered(world, after, "terms", user);
    },
  });

  for (const [name, { from, to }] of Object.entries(STEPS))
    addAction(name, (offer, { user }) => {
      if (!from.includes(offer.status)) throw new Refusal(422, "This offer has moved on. Look at it again.");
      const sent = name === "send" ? send(world, offer) : {};
      return { ...sent, status: to, history: entered(world, offer, to, user) };
    });
}
