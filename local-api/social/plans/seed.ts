/*
 * Makes the starting content plans and their ideas, with all days counted from the start of the
 * world. There are three plans, one archived, one draft and one active, and all forty ideas belong
 * to the active one, whose id is 3. That plan's dates and the days of its ideas are worked out
 * separately, from the same 11 days back and the same LENGTH, so they have to be changed together.
 */
import { DAY } from "../../clock.ts";
import { USERS } from "../../seed.ts";
import { toApiDay, toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { ACCOUNTS } from "../network/accounts.ts";
import type { PlanItemRow, PlanRow } from "./plans.ts";

const IDEAS: [title: string, concept: string, kind: string][] = [
  ["The first lantern", "One lantern is lit in the dark hall. Nothing else.", "reel"],
  ["Who builds the lights", "Callum shows his workshop and the tools that he made himself.", "carousel"],
  ["Two hundred lanterns", "Count them from the balcony, sped up.", "video"],
  ["The choir's warm-up", "The choir sings one line of the opening song.", "reel"],
  ["What to wear", "Three looks for a cold evening, from the team.", "photo"],
  ["The way in", "From the station to the door in thirty seconds, step-free.", "reel"],
  ["Ask us anything", "Collect questions in a story, and answer them the next day.", "story"],
  ["A night in numbers", "Metres of cable, cups of tea, hours of sleep.", "carousel"],
];
/**
 * One phase for each round through IDEAS. Eight ideas and 40 items make five rounds, so more items
 * than that would need more phases.
 */
const PHASES = ["announce", "build_interest", "reveal", "on_sale", "last_chance"];
const DIRECTIONS = ["Short and warm, with the ticket link.", "", "Ask a question at the end."];

const ITEMS = 40;
const LENGTH = 20;

export function seedPlans(world: World): PlanRow[] {
  const dayOf = (days: number) => toApiDay(Number(world.startedAt) + days * DAY);
  const at = toApiTime(Number(world.startedAt) - 5 * DAY);
  const by = Number(USERS.owner.id);
  // What the three plans share. Spreading it copies references, so the rows returned here hold the
  // same account_ids array.
  const plan = {
    brandId: "10",
    account_ids: [Number(ACCOUNTS.instagram), Number(ACCOUNTS.facebook)],
    asset_ids: [] as number[],
    created_by_customer_id: by,
    updated_by_customer_id: by,
    lock_version: 1,
    created_at: at,
    updated_at: at,
  };
  return [
    {
      ...plan,
      id: "1",
      event_id: null,
      title: "Summer at Lantern Hall",
      brief: "Look back at the season's best evenings.",
      objective: "engage",
      starts_on: dayOf(-180),
      ends_on: dayOf(-120),
      status: "archived",
    },
    {
      ...plan,
      id: "2",
      event_id: null,
      title: "Behind the scenes in January",
      brief: "Show the people who run the house when it is closed.",
      objective: "behind_scenes",
      starts_on: dayOf(10),
      ends_on: dayOf(30),
      status: "draft",
    },
    {
      ...plan,
      id: "3",
      event_id: 101,
      title: "Winter Lights countdown",
      brief: "Sell the last tickets for the opening night, and tell fans what to expect.",
      objective: "sell_tickets",
      starts_on: dayOf(-11),
      ends_on: dayOf(LENGTH - 12),
      status: "active",
      asset_ids: [711, 713, 714],
    },
  ];
}

export function seedPlanItems(world: World): PlanItemRow[] {
  // The same day as starts_on of plan 3. Its ends_on is day 8, which makes 20 days with both ends
  // counted.
  const start = Number(world.startedAt) - 11 * DAY;
  const row = (place: number, planId: string): PlanItemRow => {
    const [title, concept, media_kind] = IDEAS[place % IDEAS.length]!;
    // Places 0 to 7 are round 0 and keep the plain title. Place 8 is round 1 and becomes "The
    // first lantern, part 2".
    const round = Math.floor(place / IDEAS.length);
    // Forty items over 20 days make two a day: places 0 and 1 fall on the first day, and place 39
    // on day 19 after it, the plan's last. The first 18 are ready, except for places 0, 5, 10 and
    // 15, which are skipped, and the rest are still ideas. Every third item, from place 1 on, has
    // no assignee, and every fourth, from place 0 on, has an asset.
    return {
      id: String(place + 1),
      brandId: "10",
      planId,
      planned_on: toApiDay(start + Math.floor((place * LENGTH) / ITEMS) * DAY),
      phase: PHASES[round]!,
      title: round ? `${title}, part ${round + 1}` : title,
      concept,
      caption_direction: DIRECTIONS[place % DIRECTIONS.length]!,
      media_kind,
      status: place < 18 ? (place % 5 ? "ready" : "skipped") : "idea",
      assignee_customer_id: [Number(USERS.socialCurator.id), null, Number(USERS.admin.id)][place % 3]!,
      asset_ids: place % 4 ? [] : [711],
      updated_by_customer_id: Number(USERS.owner.id),
      lock_version: 1,
      updated_at: toApiTime(start),
    };
  };
  // The "3" has to match the id of the active plan in seedPlans.
  return Array.from({ length: ITEMS }, (_, place) => row(place, "3"));
}
