// What an auto-reply does once a fan has set it off.
import type { Api } from "../../api.ts";
import { SECOND } from "../../clock.ts";
import { announcedStartOf, hasEnded } from "../../events/event-day.ts";
import { isOnSale } from "../../outside/shop.ts";
import { isCancelled } from "../../tickets/inventory.ts";
import { isSoldOut, typesForEverybody } from "../../tickets/on-offer.ts";
import { fromApiTime, toApiTime } from "../../times.ts";
import type { EventRow, World } from "../../world.ts";
import { aboutEvent, asksForDayOrPlace } from "../accounts/auto-reply.ts";
import { messageFan } from "../network/conversations.ts";
import { listenToFans, type FanAct } from "../network/fan-acts.ts";
import { nameOfFan, type FanRow } from "../network/fans.ts";
import { addressOf, linkOf } from "../network/links.ts";
import { posts } from "../network/posts.ts";
import { bump } from "../network/revisions.ts";
import { settleWork } from "../network/work-items.ts";
import { eventUpdates } from "../network/event-updates.ts";
import { inviteFan } from "./fan-invitations.ts";
import { signups, workflowRuns, workflows, type RunRow, type WorkflowRow } from "./workflows.ts";

const TRIGGERS: Partial<Record<FanAct["type"], string>> = {
  comment: "comment_keyword",
  message: "dm_keyword",
  story_reply: "story_reply",
  story_mention: "story_mention",
};

const plain = (text: string) =>
  ` ${text
    .toLowerCase()
    .replaceAll(/[^\p{L}\p{N}]+/gu, " ")
    .trim()} `;

function hasWord({ trigger_type, trigger_config }: WorkflowRow, text: string): boolean {
  const { words, match } = trigger_config;
  if (trigger_type === "story_mention" || (trigger_type === "story_reply" && !words.length)) return true;
  return words.some((word) => (match === "exact" ? plain(text) === plain(word) : plain(text).includes(plain(word))));
}

const eventOf = (world: World, { action_config }: WorkflowRow) => world.events.find(action_config.event_id);

const isOver = (world: World, event: EventRow) => isCancelled(event) || hasEnded(world, event);

function isOpen(world: World, row: WorkflowRow): boolean {
  const { starts_at, ends_at, ends_with_event } = row.trigger_config;
  const event = eventOf(world, row);
  const now = Number(world.now());
  return (
    row.status === "active" &&
    (!starts_at || fromApiTime(starts_at) <= now) &&
    (!ends_at || now < fromApiTime(ends_at)) &&
    !(ends_with_event && event && isOver(world, event))
  );
}

function isUnderItsPost(world: World, { trigger_config, action_config }: WorkflowRow, { comment }: FanAct): boolean {
  const { media_scope, media_external_ids = [] } = trigger_config;
  if (!comment || media_scope === "all") return true;
  const post = posts(world).find(comment.post_id);
  return media_scope === "event"
    ? post?.event_id === action_config.event_id
    : media_external_ids.includes(post?.external_id ?? "");
}

const runsFor = (world: World, { id }: WorkflowRow, fan?: FanRow) =>
  workflowRuns(world).all((run) => run.workflow_id === Number(id) && (!fan || run.social_user_id === Number(fan.id)));

export function fillIn(world: World, text: string, row: WorkflowRow, fan: FanRow, keyword = ""): string {
  const event = eventOf(world, row);
  const values: Record<string, string | undefined> = {
    first_name: nameOfFan(fan).split(" ")[0],
    username: fan.username,
    event_name: event?.displayName,
    date: event && announcedStartOf(event)?.slice(0, 16),
    link: event && addressOf(world, linkOf(world, `workflow:${row.id}`, event.id, fan.id)),
    keyword,
  };
  return text.replaceAll(/\{(\w+)\}/g, (all, name: string) => values[name] ?? all);
}

type Answer = [outcome: string, text: string];

/** What somebody hears who asks for tickets, by how their sale stands. */
function ticketAnswer(world: World, { action_config: said }: WorkflowRow, event: EventRow, fan: FanRow): Answer {
  const text = (name: string, usual: string) => String(said[name] || usual);
  if (said.require_follow && !fan.follows_account)
    return ["asked_to_follow", text("follow_prompt", "Follow us first, and we'll send you the link.")];
  const [update] = eventUpdates(world).all(
    (row) => row.status === "active" && String(row.event_id) === event.id && row.options.load_reply,
  );
  if (update) return ["held_for_update", [update.reason, update.fan_action].filter(Boolean).join(" ")];
  if (isOver(world, event)) return ["closed", text("closed_message", "{event_name} is over.")];
  if (!isOnSale(world, event))
    return ["not_on_sale", text("not_on_sale_message", "Tickets for {event_name} aren't on sale yet.")];
  if (typesForEverybody(world, event).some((type) => !isSoldOut(world, type)))
    return ["ticket_link", text("message_template", "{link}")];
  if (said.waiting_list_message) return ["waiting_list", String(said.waiting_list_message)];
  return ["sold_out", text("sold_out_message", "{event_name} is sold out.")];
}

function signUp(world: World, { id, action_config: said }: WorkflowRow, fan: FanRow): Answer {
  const at = toApiTime(world.now());
  const follows = !!fan.follows_account;
  const own = { workflow_id: Number(id), social_user_id: Number(fan.id), email: null, invited_at: null };
  const [known] = signups(world).all(
    (row) => row.workflow_id === own.workflow_id && row.social_user_id === own.social_user_id,
  );
  const status = follows ? "awaiting_email" : "awaiting_follow";
  if (!known) signups(world).create({ ...own, status, created_at: at, updated_at: at });
  else if (known.status === "awaiting_follow") Object.assign(known, { status, updated_at: at });
  return follows ? ["presale_signup", String(said.email_prompt)] : ["asked_to_follow", String(said.follow_prompt)];
}

function answerOf(world: World, row: WorkflowRow, { fan, text }: FanAct): Answer | undefined {
  const { action_type, action_config: said } = row;
  const event = eventOf(world, row);
  if (action_type === "story_mention_thanks") {
    const request = said.ask_repost_permission ? ` ${String(said.repost_request)}` : "";
    return ["thanked", `${String(said.message_template)}${request}`];
  }
  if (!event) return undefined;
  if (isCancelled(event)) return ["closed", "{event_name} is cancelled."];
  if (action_type === "send_ticket_link") return ticketAnswer(world, row, event, fan);
  if (action_type === "follower_presale_signup") return signUp(world, row, fan);
  if (action_type === "send_invitation_dm") return ["invitation", String(said.message_template)];
  if (action_type !== "send_event_info") return undefined;
  if (asksForDayOrPlace(text)) return ["answered", aboutEvent(world, event)];
  return [
    "needs_person",
    String(said.handoff_message || "Thanks for your message. Someone from our team will answer you soon."),
  ];
}

function answer(world: World, row: WorkflowRow, act: FanAct): void {
  const { account, fan, comment, conversation, mention, text } = act;
  const today = toApiTime(world.now()).slice(0, 10);
  const sentToday = runsFor(world, row).filter(
    ({ status, created_at }) => status === "sent" && created_at.startsWith(today),
  );
  const { daily_cap } = row.trigger_config;
  const isFull = daily_cap !== null && sentToday.length >= daily_cap;
  const isInvited =
    row.action_type === "send_invitation_dm" && runsFor(world, row, fan).some(({ status }) => status === "sent");
  const said = isFull ? (["daily_limit", ""] as Answer) : answerOf(world, row, act);
  if (!said) return;
  const [outcome, template] = said;
  const run: Omit<RunRow, "id"> = {
    workflow_id: Number(row.id),
    social_user_id: Number(fan.id),
    trigger_type: row.trigger_type,
    trigger_text: text,
    comment_id: comment ? Number(comment.id) : null,
    message_id: null,
    status: isFull || isInvited ? "skipped" : account.status === "active" ? "sent" : "failed",
    outcome,
    error_message: account.status === "active" ? null : "Reconnect this account first",
    created_at: toApiTime(world.now()),
  };
  if (run.status === "sent") {
    if (outcome === "invitation") inviteFan(world, row, fan, row.action_config.ticket_type_ids ?? []);
    run.message_id = messageFan(world, account, fan, fillIn(world, template, row, fan, text), "Auto-reply").id;
    const replies = row.action_config.public_replies ?? [];
    if (comment) {
      const words = replies[runsFor(world, row).length % replies.length];
      if (words) comment.replies.push({ text: words, at: run.created_at, author: "Auto-reply" });
      Object.assign(comment, { private_reply_sent_at: run.created_at, private_reply_dm_id: run.message_id });
    }
    if (outcome !== "needs_person") {
      if (comment) settleWork(world, "comment", comment.id);
      if (conversation) settleWork(world, "dm", conversation.id);
      if (mention) settleWork(world, "mention", mention.id);
    }
  }
  workflowRuns(world).create(run);
  row.last_triggered_at = run.created_at;
  bump(world, row.brandId, "activity");
}

/** What leaves a fan waiting for the answer proper. */
const PROVISIONAL = ["asked_to_follow", "not_on_sale", "held_for_update"];
const isFinal = ({ status, outcome }: RunRow) => status === "sent" && !PROVISIONAL.includes(outcome);

/** A presale goes on as its fan follows the account and then names an e-mail address: the latest that waits for this. */
function goOnSigningUp(world: World, { type, account, fan, text }: FanAct): boolean {
  const awaited = type === "follow" ? "awaiting_follow" : "awaiting_email";
  const all = signups(world).all(
    ({ social_user_id, status, workflow_id }) =>
      social_user_id === Number(fan.id) &&
      ["awaiting_follow", "awaiting_email", "ready"].includes(status) &&
      workflows(world).find(workflow_id)?.account_id === Number(account.id),
  );
  const own = all.findLast(({ status }) => status === awaited) ?? all.at(-1);
  const row = own && workflows(world).find(own.workflow_id);
  if (!row) return false;
  const step = (values: Partial<typeof own>) => {
    Object.assign(own, values, { updated_at: toApiTime(world.now()) });
    bump(world, row.brandId, "activity");
    return true;
  };
  const email = /\S+@\S+\.\w+/.exec(text)?.[0];
  if (type === "message" && /^\s*stop\s*$/i.test(text)) return step({ status: "declined" });
  if (type === "message" && own.status === "awaiting_email" && email) return step({ status: "ready", email });
  if (type !== "follow" || own.status !== "awaiting_follow" || !isOpen(world, row)) return false;
  messageFan(world, account, fan, fillIn(world, String(row.action_config.email_prompt), row, fan), "Auto-reply");
  return step({ status: "awaiting_email" });
}

/** Whoever was asked to follow first gets the link once they do. */
const hasWaitedFor = (world: World, row: WorkflowRow, { type, fan }: FanAct) =>
  type === "follow" &&
  row.action_type === "send_ticket_link" &&
  runsFor(world, row, fan).at(-1)?.outcome === "asked_to_follow";

export function addAnswers({ world }: Api): void {
  listenToFans(world, (act) => {
    if (goOnSigningUp(world, act)) return;
    const { account, fan, comment, text, type } = act;
    const mayAnswer = (row: WorkflowRow) =>
      isOpen(world, row) && !(row.trigger_config.once_per_person && runsFor(world, row, fan).some(isFinal));
    const isSetOff = (row: WorkflowRow) =>
      row.trigger_type === TRIGGERS[type] && hasWord(row, text) && isUnderItsPost(world, row, act);
    const found = workflows(world).all(
      (each) =>
        each.account_id === Number(account.id) &&
        (isSetOff(each) || hasWaitedFor(world, each, act)) &&
        isOpen(world, each),
    );
    const eventId = comment && posts(world).find(comment.post_id)?.event_id;
    const ofEvent = found.filter((each) => eventId && each.action_config.event_id === eventId);
    const row = (ofEvent.length ? ofEvent : found).find(mayAnswer);
    // Two comments in one second bring one answer.
    if (row) world.clock.after(SECOND, () => mayAnswer(row) && answer(world, row, act));
  });
}
