/*
 * Holds the campaigns and sends their messages one fan at a time on the world's clock. `act`
 * decides whether an action is allowed and returns what it changes; the caller writes that to the
 * row and then calls `sendOn`, which sets up a chain of timed steps. Each step reads the row
 * again, sends at most one message and plans the next, so the row's status and `lock_version` are
 * what stop a chain. Recipients are chosen at launch and once more at the first step, and from
 * then on only their states change.
 */
import { Refusal } from "../../answers.ts";
import { DAY, HOUR, SECOND } from "../../clock.ts";
import { nameOf } from "../../names.ts";
import { USERS } from "../../seed.ts";
import { table } from "../../table.ts";
import { isCancelled } from "../../tickets/inventory.ts";
import { fromApiTime, toApiTime } from "../../times.ts";
import type { EventRow, World } from "../../world.ts";
import { friendGroups } from "../graph/friend-groups.ts";
import { accounts, ACCOUNTS } from "../network/accounts.ts";
import { messageFan } from "../network/conversations.ts";
import { fans, nameOfFan, type FanRow } from "../network/fans.ts";
import { addressOf, linkOf, linksOf, pastCampaignAt } from "../network/links.ts";
import { askForWork } from "../network/work-items.ts";
import { canWriteTo, openCommentOf, targetsOf, type TargetCriteria } from "./targets.ts";

type Status = "draft" | "queued" | "running" | "paused" | "completed" | "failed" | "cancelled";

/**
 * One fan's place in a campaign. It starts as waiting and is settled once: sent, skipped if the
 * fan can't be written to at that moment, or failed if the account isn't active.
 */
interface Recipient {
  fanId: string;
  state: "waiting" | "sent" | "failed" | "skipped";
  /** The message in the fan's conversation. */
  noteId?: string | number;
}

/** One message to many fans. */
export interface CampaignRow {
  id: string;
  brandId: string;
  account_id: number;
  event_id: number | null;
  name: string;
  campaign_type: string;
  template_id: number | null;
  message_template: string;
  target_criteria: TargetCriteria;
  destination_url: string;
  scheduled_at: string | null;
  status: Status;
  /**
   * Stays null until the first step runs. While it's null, that step may still replace the
   * recipients.
   */
  started_at: string | null;
  completed_at: string | null;
  created_by_customer_id: number | null;
  /**
   * A chain of steps remembers the value that it began with and ends when the row has another one.
   */
  lock_version: number;
  created_at: string;
  updated_at: string;
  /**
   * Empty in a draft. The order of the list is the order of sending.
   */
  recipients: Recipient[];
}

type NewCampaign = Pick<CampaignRow, "brandId" | "account_id" | "name" | "message_template"> & Partial<CampaignRow>;

/**
 * Fills in a draft's defaults. The given values are spread last, so they win over the defaults,
 * the dates and the status included.
 */
export const newCampaign = (values: NewCampaign, at: Date | number): Omit<CampaignRow, "id"> => ({
  event_id: null,
  campaign_type: "smart_segment",
  template_id: null,
  target_criteria: {},
  destination_url: "",
  scheduled_at: null,
  status: "draft",
  started_at: null,
  completed_at: null,
  created_by_customer_id: Number(USERS.owner.id),
  lock_version: 1,
  created_at: toApiTime(at),
  updated_at: toApiTime(at),
  recipients: [],
  ...values,
});

const INVITATION = "Hi {first_name}, here are your tickets for {event_name}: {link}";

export const campaigns = table<CampaignRow>((world) => {
  const start = Number(world.startedAt);
  const past = pastCampaignAt(world);
  const [closest, next] = friendGroups(world).all();
  const seeded: [name: string, values: Partial<CampaignRow>][] = [
    [
      "Tickets for the opening night are out",
      {
        status: "completed",
        started_at: toApiTime(past),
        completed_at: toApiTime(past + HOUR),
        created_at: toApiTime(past - DAY),
        recipients: linksOf(world, "campaign:1").map(({ fanId }) => ({ fanId: fanId!, state: "sent" })),
      },
    ],
    [
      "Bring your friends to the opening night",
      { campaign_type: "friend_group", target_criteria: { group_ids: [Number(closest!.id)] } },
    ],
    [
      "A word to the loudest voices",
      { campaign_type: "influencer_outreach", target_criteria: { tiers: ["macro", "mid"] }, status: "cancelled" },
    ],
    [
      "Your friends are going",
      { campaign_type: "fomo", target_criteria: { exclude_customers: true }, status: "failed" },
    ],
    [
      "Everybody under the countdown",
      {
        campaign_type: "bulk_post",
        target_criteria: { media_id: 1 },
        status: "queued",
        scheduled_at: toApiTime(start + 2 * DAY),
      },
    ],
    [
      "The second circle",
      { campaign_type: "friend_group", target_criteria: { group_ids: [Number(next!.id)] }, status: "paused" },
    ],
  ];
  return seeded.map(([name, values], place) => {
    const own = { brandId: "10", account_id: Number(ACCOUNTS.instagram), event_id: 101, message_template: INVITATION };
    // The rows are dated from nine days before the start, for the first, to four days before, for
    // the sixth. The first one's own `created_at` then replaces that date.
    const row = { id: String(place + 1), ...newCampaign({ ...own, name, ...values }, start - (9 - place) * DAY) };
    // Drafts stay without recipients until they're launched, and the completed campaign brings its
    // own, taken from its links.
    if (row.status !== "draft" && !row.recipients.length) chooseRecipients(world, row);
    if (row.status === "failed") for (const each of row.recipients) each.state = "failed";
    // This has an effect only on the queued campaign, whose first step is set for two days after
    // the start. The others aren't under way, so `sendOn` returns at once.
    sendOn(world, row);
    return row;
  });
});

/**
 * Replaces the whole list and with it all states, so it must not run once a message has been sent.
 */
function chooseRecipients(world: World, row: CampaignRow): void {
  row.recipients = targetsOf(world, row).map(({ id }) => ({ fanId: id, state: "waiting" }));
}

/**
 * A destination URL wins and goes out as it is. Otherwise the fan gets a link for the event, filed
 * under the campaign's key, by which clicks and orders are looked up later.
 */
const linkFor = (world: World, row: CampaignRow, fan: FanRow) =>
  row.event_id && !row.destination_url
    ? addressOf(world, linkOf(world, `campaign:${row.id}`, row.event_id, fan.id))
    : row.destination_url;

function send(world: World, row: CampaignRow, recipient: Recipient): void {
  const account = accounts(world).find(row.account_id)!;
  const fan = fans(world).find(recipient.fanId)!;
  // Checked again at the moment of sending, because the time in which a fan may be written to can
  // run out after the recipients were chosen.
  if (!canWriteTo(world, account, fan)) return void (recipient.state = "skipped");
  const values: Record<string, string | undefined> = {
    first_name: nameOfFan(fan).split(" ")[0],
    username: fan.username,
    event_name: world.events.find(row.event_id ?? undefined)?.displayName,
    link: linkFor(world, row, fan),
  };
  // A placeholder without a value stays as it was typed. In a campaign without an event, "Hi
  // {first_name}, see {event_name}" becomes "Hi Ana, see {event_name}" for a fan called Ana Silva.
  const text = row.message_template.replaceAll(/\{(\w+)\}/g, (all, name: string) => values[name] ?? all);
  const sender = world.users.find(row.created_by_customer_id ?? undefined);
  const comment = openCommentOf(world, account, fan);
  const { id } = messageFan(world, account, fan, text, sender ? nameOf(sender) : "Assistant");
  // The mark makes `openCommentOf` pass over this comment from now on, so one comment allows one
  // private reply. It's set even when an open conversation would have been enough to write.
  if (comment) Object.assign(comment, { private_reply_sent_at: toApiTime(world.now()), private_reply_dm_id: id });
  Object.assign(recipient, { state: "sent", noteId: id });
}

/**
 * The wait before each message, the first included. Five fans are reached at 3, 6, 9, 12 and 15
 * seconds.
 */
const PACE = 3 * SECOND;
const isUnderWay = ({ status }: CampaignRow) => status === "queued" || status === "running";
const isAhead = (world: World, { scheduled_at }: CampaignRow) =>
  !!scheduled_at && fromApiTime(scheduled_at) > Number(world.now());

/** Goes from one fan to the next, for as long as nobody pauses or cancels it. */
export function sendOn(world: World, campaign: CampaignRow): void {
  // The version is kept as it is now, for the steps to compare with.
  const { id, lock_version, scheduled_at } = campaign;
  if (!isUnderWay(campaign)) return;
  function sendNext(): void {
    const row = campaigns(world).find(id);
    // Ends the chain without a trace if the row is gone, has changed its version or isn't under
    // way. The status alone wouldn't do: after a quick pause and resume, the old chain would find
    // a running campaign and send beside the new one.
    if (row?.lock_version !== lock_version || !isUnderWay(row)) return;
    const at = toApiTime(world.now());
    // Until it starts, people buy and comment, and comments are hidden.
    if (!row.started_at) chooseRecipients(world, row);
    Object.assign(row, { status: "running", started_at: row.started_at ?? at, updated_at: at });
    const waiting = row.recipients.filter(({ state }) => state === "waiting");
    // An account that no longer exists counts as signed out too.
    const isSignedOut = accounts(world).find(row.account_id)?.status !== "active";
    if (isSignedOut) {
      const { brandId, account_id, event_id, name } = row;
      for (const each of waiting) each.state = "failed";
      askForWork(world, { kind: "campaign_alert", title: name, subject_id: Number(id), brandId, account_id, event_id });
    } else if (waiting[0]) send(world, row, waiting[0]);
    // `waiting` was listed before the send, so a length of 1 means that the last fan has just been
    // dealt with. A length of 0, when nobody fits any more, completes the campaign as well.
    if (isSignedOut || waiting.length <= 1)
      Object.assign(row, { status: isSignedOut ? "failed" : "completed", completed_at: at });
    else world.clock.after(PACE, sendNext);
  }
  // A scheduled time that has already passed, for instance during a pause, isn't used: the first
  // step then comes after the usual wait.
  if (isAhead(world, campaign)) world.clock.at(new Date(fromApiTime(scheduled_at!)), sendNext);
  else world.clock.after(PACE, sendNext);
}

/**
 * Completed, failed and cancelled are in no `from` list, so no action leads out of them.
 */
const ACTIONS = {
  launch: { from: ["draft"], to: "queued" },
  pause: { from: ["queued", "running"], to: "paused" },
  resume: { from: ["paused"], to: "running" },
  cancel: { from: ["draft", "queued", "running", "paused"], to: "cancelled" },
} satisfies Record<string, { from: Status[]; to: Status }>;
type CampaignAction = keyof typeof ACTIONS;
export const CAMPAIGN_ACTIONS = Object.keys(ACTIONS) as CampaignAction[];

/** What an action changes. `sendOn` follows once the row is written. */
export function act(world: World, row: CampaignRow, action: CampaignAction): Partial<CampaignRow> {
  const { from, to } = ACTIONS[action];
  if (!from.some((status) => status === row.status))
    throw new Refusal(422, "This campaign has moved on. Read the list again.");
  const at = toApiTime(world.now());
  // Cancel and pause return before the checks below, so a campaign can be stopped even if its
  // event is cancelled or its account is signed out.
  if (action === "cancel") return { status: to, updated_at: at, completed_at: at };
  if (action === "pause") return { status: to, updated_at: at };
  const event = world.events.find(row.event_id ?? undefined);
  if (event && isCancelled(event)) throw new Refusal(422, `${event.displayName} is cancelled`);
  if (accounts(world).find(row.account_id)?.status !== "active") throw new Refusal(422, "Reconnect the account first");
  // Written straight to the row, not returned, because the next line has to know whether anybody
  // was found.
  if (action === "launch") chooseRecipients(world, row);
  if (!row.recipients.length) throw new Refusal(422, "Nobody fits this campaign yet");
  // Before the scheduled time, both launch and resume give "queued". After it, or without one, a
  // launch gives "queued" and a resume "running".
  return { status: isAhead(world, row) ? "queued" : to, updated_at: at };
}

/** Fans get no more messages that sell a cancelled event. */
export function pauseCampaignsFor(world: World, event: EventRow): void {
  // Only campaigns under way are taken, since `act` refuses to pause any other. The version is
  // raised by hand, so the step already on the clock ends even if somebody resumes the campaign
  // before it's due.
  for (const row of campaigns(world)
    .all(({ event_id }) => String(event_id) === event.id)
    .filter(isUnderWay))
    Object.assign(row, act(world, row, "pause"), { lock_version: row.lock_version + 1 });
}

/** Creates a campaign that starts at once. */
export function launch(world: World, values: NewCampaign): CampaignRow {
  // The row has to be in the table before `sendOn`, whose steps look it up by id. The changes from
  // `act` are written in between, because `sendOn` ignores a draft.
  const row = campaigns(world).create(newCampaign(values, world.now()));
  Object.assign(row, act(world, row, "launch"));
  sendOn(world, row);
  return row;
}
