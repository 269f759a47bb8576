/*
 * Keeps a weekly posting schedule for each account and turns it into actual moments that are still
 * free. openTimes does that work for three users: the schedule page, nextOpenTime, which picks the
 * time of a post sent to the next slot, and the search for best times. Schedules are saved under a
 * version number, so that two people can't overwrite each other unnoticed. A search is a stored
 * job that the world's clock completes after two seconds unless it was cancelled.
 */
import { TZDate } from "@date-fns/tz";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { DAY, SECOND } from "../../clock.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { brandFor, may, userFor } from "../../rights.ts";
import { table } from "../../table.ts";
import { fromApiTime, toApiTime, toIso } from "../../times.ts";
import type { UserRow, World } from "../../world.ts";
import { accounts } from "../network/accounts.ts";
import { posts } from "../network/posts.ts";

/** The days count from Monday, which is 1. */
interface Slot {
  /**
   * Sunday is 7 here, not 0 as in JavaScript's getDay. The time is "hour:minute" on the clock of
   * the schedule's timezone.
   */
  weekday: number;
  time: string;
}
/**
 * The id is the account's own id, which is how a schedule is found.
 */
interface ScheduleRow {
  id: string;
  timezone: string;
  slots: Slot[];
  updated_at: string;
  updated_by_customer_id: number;
  lock_version: number;
}

const schedules = table<ScheduleRow>();

/**
 * Stands in wherever an account has no saved schedule, so such accounts have open times too.
 */
const SUGGESTED: Pick<ScheduleRow, "timezone" | "slots"> = {
  timezone: "Europe/London",
  slots: [
    { weekday: 2, time: "18:00" },
    { weekday: 4, time: "18:30" },
    { weekday: 6, time: "11:00" },
  ],
};

/** The account's posting times in this window at which nothing is to go out yet. */
function openTimes(world: World, accountId: string | number, from: number, to: number): number[] {
  const { timezone, slots } = schedules(world).find(accountId) ?? SUGGESTED;
  // Drafts with a time hold their slot as well; only cancelled posts free it. The match is to the
  // millisecond, so a post at 18:01 leaves the 18:00 slot open.
  const taken = new Set(
    posts(world)
      .all(({ account_id, status }) => account_id === Number(accountId) && status !== "cancelled")
      .map(({ scheduled_at }) => fromApiTime(scheduled_at ?? "")),
  );
  const found: number[] = [];
  // The extra day on either side covers local days that only partly overlap the window; what falls
  // outside is filtered out below. On a 25-hour day two steps can land on the same local date,
  // hence the Set around the found times.
  for (let day = from - DAY; day < to + DAY; day += DAY) {
    const local = new TZDate(day, timezone);
    for (const { weekday, time } of slots) {
      if (weekday !== (local.getDay() || 7)) continue;
      const [hour = 0, minute = 0] = time.split(":").map(Number);
      // Building the moment from local date parts keeps an 18:00 slot at 18:00 when the clocks
      // change. The plus turns it into milliseconds.
      found.push(+new TZDate(local.getFullYear(), local.getMonth(), local.getDate(), hour, minute, timezone));
    }
  }
  // Slots that have passed are never offered, even if the window starts earlier.
  const first = Math.max(from, Number(world.now()));
  return [...new Set(found)].filter((at) => at >= first && at < to && !taken.has(at)).toSorted((a, b) => a - b);
}

export function nextOpenTime(world: World, accountId: number): number {
  const now = Number(world.now());
  // Looks four weeks ahead. If each slot in that time is taken, or the schedule has none, the user
  // has to choose a time.
  const [next] = openTimes(world, accountId, now, now + 28 * DAY);
  if (!next) throw new Refusal(422, "This account has no open posting time. Choose a time yourself.");
  return next;
}

/**
 * The result stays null until the job is completed, and progress jumps from 0 to the total in that
 * same step.
 */
interface BestTimeRow {
  id: string;
  brand_id: number;
  status: "running" | "completed" | "cancelled";
  progress: { accounts_processed: number; total_accounts: number };
  result: object | null;
  error_message: null;
}
const bestTimes = table<BestTimeRow>();

interface BestTimeRequest {
  account_ids?: number[];
  event_id?: number | null;
  window_start?: string;
  window_end?: string;
}

/** Up to three open times of the chosen accounts, and what to know about them. */
function recommend(
  world: World,
  user: UserRow,
  { account_ids = [], event_id, window_start = "", window_end = "" }: BestTimeRequest,
) {
  const [from, to] = [Date.parse(window_start), Date.parse(window_end)];
  // The times come from the schedule and posts of the first account; the other accounts are listed
  // with each slot but don't influence it.
  const recommended = openTimes(world, account_ids[0]!, from, to).slice(0, 3);
  const published = posts(world).all((post) => account_ids.includes(post.account_id) && post.status === "published");
  const event = world.events.find(event_id ?? undefined);
  // These are the accounts where this user's posts would wait for approval, by the same rule as
  // mustWait in posts.ts. An id without an account gives no warning.
  const waiting = account_ids.filter((id) => {
    const { requires_approval, brandId } = accounts(world).find(id) ?? {};
    return requires_approval && !may(world, user, "brand.social.accounts", brandId);
  });
  // At most three slots come in, in order of time, so the earliest gets the best marks: 90 and
  // "high", then 72 and "medium", then 54 and "low".
  return {
    recommended_slots: recommended.map((at, place) => ({
      starts_at: toIso(at),
      confidence: (["high", "medium", "low"] as const)[place],
      score: 90 - place * 18,
      account_ids,
      reason_codes: ["historical_engagement", event ? "event_countdown" : "clear_calendar"],
    })),
    warnings: [
      ...waiting.map((account_id) => ({ code: "approval_required", severity: "info", account_id })),
      ...(published.length < 5 ? [{ code: "limited_history", severity: "warning", account_id: null }] : []),
      ...(recommended.length ? [] : [{ code: "no_clear_time", severity: "warning", account_id: null }]),
    ],
    evidence: {
      sample_posts: published.length,
      history_days: 60,
      latest_post_at: published[0]?.published_at ?? null,
      event_starts_at: event?.startDate ?? null,
      generated_at: toApiTime(world.now()),
    },
  };
}

export function addPostingTimes({ app, world }: Api): void {
  const publishing = "/api/brand/:brandId/social/publishing";
  const schedulePath = `${publishing}/accounts/:accountId/schedule`;

  // Without a window the open slots run from now for 14 days. An account without a saved schedule
  // counts as version 1, the same number that saving compares with.
  function show(accountId: string, { window_start, window_end }: Record<string, string | undefined>) {
    const saved = schedules(world).find(accountId);
    const from = window_start ? Date.parse(window_start) : Number(world.now());
    const to = window_end ? Date.parse(window_end) : from + 14 * DAY;
    return {
      account_id: Number(accountId),
      lock_version: saved?.lock_version ?? 1,
      source: saved ? "saved" : "suggested",
      timezone: (saved ?? SUGGESTED).timezone,
      slots: (saved ?? SUGGESTED).slots,
      saved: saved ?? null,
      suggested: { ...SUGGESTED, sample_posts: 20, based_on_history: true },
      open_slots: openTimes(world, accountId, from, to).map(toIso),
    };
  }
  // Returns the id so that the check can wrap the argument. A missing account and one of another
  // brand get the same 404.
  const accountFor = (brandId: string, id: string) => {
    if (accounts(world).find(id)?.brandId !== brandId) throw new Refusal(404, "This account doesn't exist");
    return id;
  };

  app.get(schedulePath, (c) => {
    const brand = brandFor(c, "brand.social.publish");
    return c.json({ data: show(accountFor(brand.id, c.req.param("accountId")), c.req.query()) });
  });
  app.put(schedulePath, async (c) => {
    const brand = brandFor(c, "brand.social.publish");
    const id = accountFor(brand.id, c.req.param("accountId"));
    const sent = await readAttributes<ScheduleRow>(c);
    const save = () => {
      const lock_version = schedules(world).find(id)?.lock_version ?? 1;
      // The first save must send version 1 and stores 2. Whoever still holds 1 after that gets a
      // 409, together with the current schedule to start again from.
      if (sent.lock_version !== lock_version)
        throw new Refusal(409, "Somebody else has changed this", { data: show(id, {}) });
      const by = { updated_at: toApiTime(world.now()), updated_by_customer_id: Number(userFor(c, "signedIn").id) };
      schedules(world).add({
        id,
        timezone: sent.timezone,
        slots: sent.slots,
        ...by,
        lock_version: lock_version + 1,
      });
      return { data: show(id, {}) };
    };
    return c.json(oncePerRequestKey(c, world, save, sent));
  });

  const jobsPath = `${publishing}/best-times`;
  app.post(jobsPath, async (c) => {
    const brand = brandFor(c, "brand.social.publish");
    const sent = await readAttributes<BestTimeRequest>(c);
    const user = userFor(c, "signedIn");
    const total_accounts = sent.account_ids?.length ?? 0;
    if (!total_accounts) throw new Refusal(422, "Choose at least one account");
    const job = bestTimes(world).create({
      brand_id: Number(brand.id),
      status: "running",
      progress: { accounts_processed: 0, total_accounts },
      result: null,
      error_message: null,
    });
    // The recommendation is worked out when the timer fires, so posts planned in those two seconds
    // count as taken. A cancelled search is left alone.
    world.clock.after(2 * SECOND, () => {
      const progress = { accounts_processed: total_accounts, total_accounts };
      if (job.status === "running")
        Object.assign(job, { status: "completed", progress, result: recommend(world, user, sent) });
    });
    return c.json({ data: { ...job, id: Number(job.id) } }, 201);
  });
  const jobFor = (brandId: string, id: string) => {
    const job = bestTimes(world).find(id);
    // This table keeps the brand's id as a number, so the text id is converted before comparing.
    if (job?.brand_id !== Number(brandId)) throw new Refusal(404, "This search doesn't exist any more");
    return job;
  };
  app.get(`${jobsPath}/:jobId`, (c) => {
    const job = jobFor(brandFor(c, "brand.social.publish").id, c.req.param("jobId"));
    return c.json({ data: { ...job, id: Number(job.id) } });
  });
  app.post(`${jobsPath}/:jobId/cancel`, (c) => {
    const job = jobFor(brandFor(c, "brand.social.publish").id, c.req.param("jobId"));
    // A search that has ended keeps its status, and the answer simply shows it.
    if (job.status === "running") job.status = "cancelled";
    return c.json({ data: { ...job, id: Number(job.id) } });
  });
}
