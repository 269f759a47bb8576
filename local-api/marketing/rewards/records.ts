// Prizes and their awards. Earned prizes are given with a sale, at their moment, and whenever somebody looks.
import { sendMessage } from "../../outside/messages.ts";
import { customers } from "../../sales/customers.ts";
import { table } from "../../table.ts";
import { isCancelled, isDayUnknown } from "../../tickets/inventory.ts";
import { toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { preRegistrationOf } from "../pre-registration.ts";
import { metricOf, scoresOf } from "./metrics.ts";
import { isOf, ownerOf, timeOf, type Owned } from "./scope.ts";
import { emailStyleOf } from "./settings.ts";

/**
 * Both the defaults of a new prize and the source of its type. The casts on null widen a field's
 * type; without them it would accept nothing but null.
 */
export const PRIZE_FIELDS = {
  name: "",
  description: null as string | null,
  image_url: null as string | null,
  display_phase: "always",
  prize_type: "physical",
  upgrade_ticket_type_id: null as number | null,
  quantity_limit: null as number | null,
  details_fields: [] as string[],
  sort_order: 0,
  subject_type: "customer",
  metric: null as string | null,
  target_value: null as number | null,
  award_moment: "manual",
  award_at_preset: null as string | null,
  award_at: null as string | null,
  count_from: null as string | null,
  count_until: null as string | null,
};

export type PrizeRow = typeof PRIZE_FIELDS &
  Owned & {
    id: string;
    /**
     * Set when a prize with a fixed moment has been judged, even if nobody won, and keeps it from
     * being judged again. Prizes given as soon as they are reached don't get it.
     */
    judgedAt?: string;
    /** Until its first winners are made up: they won before the world began, and get no e-mail. */
    isSeed?: boolean;
  };

export const prizes = table<PrizeRow>(() => {
  const reach = (metric: string, target_value: number) => ({
    metric,
    target_value,
    award_moment: "as_soon_as_reached",
  });
  // Takes back the isSeed that the mapping below sets, because the seed is spread last. This prize
  // is won while the world runs, so its winners do get e-mails.
  const atSalesEnd = { award_moment: "at_moment", award_at_preset: "sales_end", isSeed: false };
  const seeds: Partial<PrizeRow>[] = [
    {
      eventId: "101",
      name: "Signed tour poster",
      description: "A2, signed by the whole band.",
      details_fields: ["address"],
      ...reach("referred_tickets", 3),
    },
    {
      eventId: "101",
      name: "Backstage tour",
      prize_type: "experience",
      metric: "top_referrer",
      target_value: 3,
      ...atSalesEnd,
    },
    { eventId: "101", name: "Drinks for two", prize_type: "voucher", quantity_limit: 5 },
    {
      eventId: "108",
      name: "Festival T-shirt",
      details_fields: ["address", "size"],
      quantity_limit: 600,
      ...reach("tickets_bought", 2),
    },
    {
      brandId: "10",
      name: "Lantern Hall tote bag",
      details_fields: ["address"],
      ...reach("brand_referred_tickets", 4),
    },
  ];
  return seeds.map((seed, place) => ({
    ...PRIZE_FIELDS,
    id: String(place + 1),
    sort_order: place,
    isSeed: true,
    ...seed,
  }));
});

export interface AwardRow extends Owned {
  id: string;
  /** It outlives the prize's deletion. */
  prize: PrizeRow;
  customerId: string;
  token: string;
  status: "pending_details" | "ready" | "delivered" | "cancelled";
  details: Record<string, string>;
  /**
   * The value and rank at the time of winning; later refunds don't change them.
   */
  context: { source: string; value?: number; rank?: number };
  history: { action: string; at: string; by?: string; note?: string }[];
}

export const awards = table<AwardRow>();

/**
 * Compares row objects, not ids, so it works as long as a prize stays the same object through its
 * changes. Cancelled awards are included, and callers that don't want them filter them out.
 */
export const awardsFor = (world: World, prize: PrizeRow) => awards(world).all((award) => award.prize === prize);

export const givenOf = (world: World, prize: PrizeRow): number =>
  awardsFor(world, prize).filter(({ status }) => status !== "cancelled").length;

/**
 * A cancelled award frees its place: a limit of 5 with 3 awards, one of them cancelled, leaves 3.
 * No limit gives Infinity.
 */
export const remainingOf = (world: World, prize: PrizeRow): number =>
  Math.max(0, (prize.quantity_limit ?? Infinity) - givenOf(world, prize));

/**
 * A prize that asks for no details is ready at once, as `every` holds for an empty list. An empty
 * answer counts as missing.
 */
export const waitingStatusOf = ({ prize, details }: Pick<AwardRow, "prize" | "details">) =>
  prize.details_fields.every((name) => details[name]) ? "ready" : "pending_details";

/**
 * Worked out on each call and not stored, so a preset follows its event when the dates move.
 */
export function awardMomentOf(world: World, prize: PrizeRow): string | null {
  const event = world.events.find(prize.eventId);
  if (prize.award_moment !== "at_moment") return null;
  const presets: Record<string, string | null | undefined> = {
    sales_end: event?.salesEndDate,
    event_start: event?.startDate,
    preregistration_end: event && preRegistrationOf(world, event.id).preRegEndDate,
  };
  // An unknown preset, or one whose event has no such date, falls back to the prize's own
  // award_at.
  return presets[prize.award_at_preset ?? ""] || prize.award_at;
}

/** An e-mail in the scope's voice. */
export function writeTo(
  world: World,
  owner: Owned,
  customerId: string,
  subject: string,
  body: string,
  link?: { label: string; path: string },
) {
  // The customer has to exist: without a row the destructuring throws.
  const { email, firstName } = customers(world).find(customerId)!;
  const { voice } = emailStyleOf(world, owner);
  const text = [`${voice?.greeting || "Hi"} ${firstName},`, body, voice?.signOff || "See you soon"].join("\n\n");
  sendMessage(world, { to: email, subject, text, link });
}

export const CLAIM_PATH = "/_outside/prizes";

/**
 * Looks neither at the limit nor at earlier awards, so callers have to check both first.
 */
export function giveAward(
  world: World,
  prize: PrizeRow,
  customerId: string,
  context: AwardRow["context"],
  told: { by?: string; note?: string } = {},
) {
  const history = [{ action: "awarded", at: toApiTime(+world.now()), ...told }];
  // Nothing has been answered yet, so this is "ready" just for prizes that ask for nothing; the
  // others get a link to claim with.
  const status = waitingStatusOf({ prize, details: {} });
  const token = crypto.randomUUID();
  const award = awards(world).create({
    ...ownerOf(prize),
    prize,
    customerId,
    token,
    status,
    details: {},
    context,
    history,
  });
  const link = status === "ready" ? undefined : { label: "Claim your prize", path: `${CLAIM_PATH}/${token}` };
  if (!prize.isSeed) writeTo(world, prize, customerId, `You've won: ${prize.name}`, `${prize.name} is yours.`, link);
  else if (Number(award.id) % 3) {
    // Seeded awards get a mix of states by id: 4 becomes ready, 5 delivered, and 6 skips this
    // branch and keeps waiting for its details.
    const answers: Record<string, string> = { address: `${Number(award.id) % 90} Harbour Road, Bristol`, size: "M" };
    award.details = Object.fromEntries(prize.details_fields.map((name) => [name, answers[name]!]));
    award.status = Number(award.id) % 3 === 1 ? "ready" : "delivered";
  }
  return award;
}

function judge(world: World, prize: PrizeRow): void {
  const due = awardMomentOf(world, prize);
  // The moment itself already counts as due. A prize without a moment is never due, and goes on
  // below only if it is given as soon as reached.
  const isDue = !!due && !prize.judgedAt && timeOf(world, prize, due) <= +world.now();
  if (!isDue && prize.award_moment !== "as_soon_as_reached") return;
  // Nobody wins at a cancelled event, nor at the old moment of one whose new day is still to come.
  const event = world.events.find(prize.eventId);
  // Leaves before judgedAt is set, so the prize can still be given once the event has its new day.
  // A postponed event holds back fixed moments alone, not prizes given as soon as reached.
  if (event && (isCancelled(event) || (isDue && isDayUnknown(event)))) return;
  if (isDue) prize.judgedAt = toApiTime(+world.now());
  const target = prize.target_value ?? 1;
  // The rank is the place in the order that scoresOf returns, so this relies on the best coming
  // first.
  const scores = [...scoresOf(world, prize)].map(([id, value], place) => ({ id, value, rank: place + 1 }));
  const ranks = metricOf(prize.metric)?.supports_rank;
  // Includes cancelled awards, so a prize that was taken back isn't given again at the next look.
  const had = new Set(awardsFor(world, prize).map(({ customerId }) => customerId));
  // For a ranked prize a target of 3 means places 1 to 3; otherwise it is the least score. Ranks
  // are set before earlier winners drop out, so the fourth doesn't move up into a place already
  // awarded.
  const winners = scores.filter(({ id, value, rank }) => (ranks ? rank <= target : value >= target) && !had.has(id));
  // When fewer are left than have won, the first in score order get them: 3 winners with 2 left
  // gives to the first 2.
  for (const { id, value, rank } of winners.slice(0, remainingOf(world, prize)))
    giveAward(world, prize, id, { source: "earned", value, ...(ranks && { rank }) });
}

/** Gives the prize at its moment. That may move meanwhile, with its event. */
export function awaitMoment(world: World, id: string): void {
  const prize = prizes(world).find(id);
  const due = prize && !prize.judgedAt && awardMomentOf(world, prize);
  const at = due ? timeOf(world, prize, due) : 0;
  // No moment reads as 0 and stops here too. A moment already past sets no timer; such a prize is
  // given the next time its scope is judged.
  if (at <= +world.now()) return;
  world.clock.at(new Date(at), () => {
    // Looked up again, as the prize may have been deleted while the timer ran.
    const now = prizes(world).find(id);
    if (now) judge(world, now);
    // If the moment has moved to later, this waits for the new one. Once judged, or with the
    // moment past, it ends at the checks above, so it can't go round for ever.
    awaitMoment(world, id);
  });
}

/** The scope's prizes, with all that has been earned by now given. */
export function judgedPrizes(world: World, owner: Owned): PrizeRow[] {
  const rows = prizes(world).all(isOf(owner));
  for (const prize of rows) {
    judge(world, prize);
    // Cleared after the first judging, so the made-up winners stay without an e-mail and those who
    // follow get one.
    prize.isSeed = false;
  }
  return rows;
}

/**
 * An unknown id gives blank names instead of failing. The public name cuts the last name to its
 * initial: "Jo Plaster" becomes "Jo P."
 */
export function customerShown(world: World, id: string) {
  const { firstName = "", lastName = "", email = "" } = customers(world).find(id) ?? {};
  return {
    id: Number(id),
    name: `${firstName} ${lastName}`,
    public_name: `${firstName} ${lastName.charAt(0)}.`,
    email,
  };
}
