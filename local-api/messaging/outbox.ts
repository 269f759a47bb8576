// The one way out for a message to fans: `sendCampaign(world, createCampaign(world, {…}), { userId, at })`.
import { Refusal } from "../answers.ts";
import { DAY, MINUTE, SECOND } from "../clock.ts";
import { table } from "../table.ts";
import type { World } from "../world.ts";
import { recipientsOf, type Addressing, type Recipient } from "./audiences.ts";
import { deliver } from "./letters.ts";
import { campaigns, settingsOf, type CampaignRow, type CampaignStatus } from "./records.ts";
import { canSendMarketingTexts } from "./settings.ts";

const SENDING_MS = 2 * SECOND;

/** When each address got marketing, by "<brand's id> <address>". */
const marketingSent = table<{ id: string; at: number[] }>();

export function moveCampaign(world: World, campaign: CampaignRow, status: CampaignStatus, userId?: string): void {
  const at = +world.now();
  campaign.history.push({ status, at, userId });
  Object.assign(campaign, { status, updatedAt: at, version: campaign.version + 1 }, userId && { updatedBy: userId });
  if (status === "draft")
    Object.assign(campaign, { scheduledAt: undefined, failureReason: undefined, approvedBy: undefined });
}

/** The minutes for which a marketing text would now have to wait, on the clock of its event. */
export function quietMinutesLeft(world: World, { brandId, event_id, channel, purpose }: Addressing): number {
  const { quiet_hours_start, quiet_hours_end } = settingsOf(world, brandId);
  if (channel !== "sms" || purpose !== "marketing" || !quiet_hours_start || !quiet_hours_end) return 0;
  const timeZone = world.events.find(event_id ?? undefined)?.timezone || "Europe/London";
  const minuteOf = (time: string) => Number(time.slice(0, 2)) * 60 + Number(time.slice(3, 5));
  const untilEnd = (time: string) => (minuteOf(quiet_hours_end) - minuteOf(time) + 1440) % 1440;
  const left = untilEnd(world.now().toLocaleTimeString("sv-SE", { timeZone }));
  return left <= untilEnd(quiet_hours_start) ? left : 0;
}

/** The audience, less those who have had their week's marketing. */
export function reachedBy(world: World, message: Addressing): Recipient[] {
  const limit = message.purpose === "marketing" && settingsOf(world, message.brandId).weekly_marketing_limit;
  const since = +world.now() - 7 * DAY;
  const countOf = (to: string) =>
    marketingSent(world)
      .find(`${message.brandId} ${to}`)
      ?.at.filter((at) => at > since).length ?? 0;
  return recipientsOf(world, message).filter(({ to }) => !limit || countOf(to) < limit);
}

function finish(world: World, campaign: CampaignRow): void {
  // The number may have been given up since the text was scheduled.
  if (
    campaign.channel === "sms" &&
    campaign.purpose === "marketing" &&
    !canSendMarketingTexts(world, campaign.brandId)
  ) {
    campaign.failureReason = "To send marketing texts, you need your own text number.";
    return moveCampaign(world, campaign, "failed");
  }
  const recipients = reachedBy(world, campaign);
  if (!recipients.length) {
    campaign.failureReason = "Nobody in this group could be reached.";
    return moveCampaign(world, campaign, "failed");
  }
  deliver(world, campaign, recipients);
  if (campaign.origin === "classic") campaign.reached = recipients;
  const now = +world.now();
  for (const { to } of campaign.purpose === "marketing" ? recipients : []) {
    const id = `${campaign.brandId} ${to}`;
    (marketingSent(world).find(id) ?? marketingSent(world).add({ id, at: [] })).at.push(now);
  }
  Object.assign(campaign, { sentAt: now, stats: { recipients: recipients.length, delivered: recipients.length } });
  moveCampaign(world, campaign, "sent", campaign.approvedBy);
}

function start(world: World, campaign: CampaignRow, userId?: string): void {
  const wait = quietMinutesLeft(world, campaign);
  if (wait) return schedule(world, campaign, +world.now() + wait * MINUTE, userId);
  moveCampaign(world, campaign, "sending", userId);
  world.clock.after(SENDING_MS, () => finish(world, campaign));
}

function schedule(world: World, campaign: CampaignRow, at: number, userId?: string): void {
  campaign.scheduledAt = at;
  if (campaign.status !== "scheduled") moveCampaign(world, campaign, "scheduled", userId);
  awaitSchedule(world, campaign);
}

/** A schedule that was cancelled or moved meanwhile, or whose message was deleted, sends nothing. */
export function awaitSchedule(world: World, campaign: CampaignRow): void {
  const at = campaign.scheduledAt ?? 0;
  world.clock.at(new Date(at), () => {
    const isDue = campaign.status === "scheduled" && campaign.scheduledAt === at;
    if (isDue && campaigns(world).find(campaign.id)) start(world, campaign);
  });
}

/** Sends a draft now, or at a later moment. Its audience is worked out when it goes. */
export function sendCampaign(world: World, campaign: CampaignRow, { userId, at }: { userId?: string; at?: Date } = {}) {
  if (campaign.status !== "draft")
    throw new Refusal(422, "This message has already been sent or scheduled.", { code: "not_a_draft" });
  campaign.approvedBy = userId;
  if (at && at > world.now()) schedule(world, campaign, +at, userId);
  else start(world, campaign, userId);
  return campaign;
}
