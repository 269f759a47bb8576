/*
 * Holds the records behind the auto-replies: the settings of each one, the runs it has made and
 * the fans its presale has collected. The three tables are seeded for each world on first use,
 * with times counted back from the world's start. newWorkflow fills in the usual settings for the
 * seeds and for auto-replies made through the API alike. Runs and sign-ups point to a workflow by
 * number, so the seeds of all three tables depend on one another.
 */
import { DAY, HOUR, MINUTE } from "../../clock.ts";
import { chanceOf } from "../../sales/chance.ts";
import { table } from "../../table.ts";
import { toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { ACCOUNTS } from "../network/accounts.ts";
import { FAN_NUMBERS, networkOfFan } from "../network/fans.ts";

interface TriggerConfig {
  words: string[];
  match: "exact" | "contains";
  media_scope: "all" | "selected" | "event";
  media_external_ids?: string[];
  once_per_person: boolean;
  starts_at: string | null;
  ends_at: string | null;
  ends_with_event: boolean;
  daily_cap: number | null;
}

/** The texts for each action are those that the dashboard sends. */
interface ActionConfig {
  event_id?: number;
  ticket_type_ids?: number[];
  public_replies?: string[];
  require_follow?: boolean;
  ask_repost_permission?: boolean;
  /**
   * Lets any further text through under its own key. The values are unknown, so code that reads
   * one has to narrow or cast it first.
   */
  [text: string]: unknown;
}

export interface WorkflowRow {
  /**
   * Its own id and the brand's are strings, while account_id and the references from runs and
   * sign-ups are numbers, so comparisons between them need a conversion.
   */
  id: string;
  brandId: string;
  account_id: number;
  name: string;
  status: "active" | "paused";
  trigger_type: string;
  trigger_config: TriggerConfig;
  action_type: string;
  action_config: ActionConfig;
  last_triggered_at: string | null;
  created_by_customer_id: number | null;
  lock_version: number;
  created_at: string;
  updated_at: string;
}

type Settings = Pick<WorkflowRow, "name" | "account_id" | "trigger_type" | "action_type" | "action_config"> & {
  trigger_config: Partial<TriggerConfig>;
};

/**
 * Returns a complete row except for its id, which the table's create or the seeding adds.
 */
export function newWorkflow(
  world: World,
  brandId: string,
  { trigger_config, ...settings }: Settings,
  userId?: string,
): Omit<WorkflowRow, "id"> {
  const at = toApiTime(world.now());
  const usual: TriggerConfig = {
    words: [],
    match: "contains",
    media_scope: "all",
    once_per_person: true,
    starts_at: null,
    ends_at: null,
    ends_with_event: true,
    daily_cap: null,
  };
  // Later entries win, so the settings replace the values above them. The trigger settings are
  // merged one by one: { words: ["foxes"], daily_cap: 200 } keeps "contains", "all" and
  // once_per_person from the usual ones.
  return {
    brandId,
    status: "paused",
    last_triggered_at: null,
    created_by_customer_id: userId ? Number(userId) : null,
    lock_version: 1,
    created_at: at,
    updated_at: at,
    ...settings,
    trigger_config: { ...usual, ...trigger_config },
  };
}

const [INSTAGRAM, FACEBOOK] = [Number(ACCOUNTS.instagram), Number(ACCOUNTS.facebook)];

/**
 * The place in this list decides the id, the first being "1". SEEDED_RUNS, the seeded sign-ups and
 * the tests refer to these numbers, so a new seed belongs at the end.
 */
const SEEDS: (Settings & { isOn: boolean })[] = [
  {
    name: "Ticket link under every post",
    isOn: true,
    account_id: INSTAGRAM,
    trigger_type: "comment_keyword",
    trigger_config: { words: ["tickets", "link", "price", "where to buy"] },
    action_type: "send_ticket_link",
    action_config: {
      event_id: 101,
      message_template: "Hi {first_name}, here are your tickets for {event_name}: {link}",
      sold_out_message: "{event_name} is sold out. Thank you for asking!",
      public_replies: ["We've sent you a message!", "Look into your messages 💌"],
    },
  },
  {
    name: "Presale of The Velvet Foxes",
    isOn: true,
    account_id: INSTAGRAM,
    trigger_type: "dm_keyword",
    trigger_config: { words: ["foxes"], daily_cap: 200 },
    action_type: "follower_presale_signup",
    action_config: {
      event_id: 102,
      ticket_type_ids: [],
      follow_prompt: "Thanks, {first_name}! Follow us first, and we'll go on from there.",
      email_prompt: "Great, you're following us. Which email address should we send your invitation to?",
    },
  },
  {
    name: "Guest list for the opening night",
    isOn: false,
    account_id: INSTAGRAM,
    trigger_type: "story_reply",
    trigger_config: { words: [] },
    action_type: "send_invitation_dm",
    action_config: {
      event_id: 101,
      ticket_type_ids: [],
      message_template: "Hi {first_name}, you're invited to {event_name}: {link}",
      create_short_link: true,
    },
  },
  {
    name: "Questions about the opening night",
    isOn: true,
    account_id: FACEBOOK,
    trigger_type: "dm_keyword",
    trigger_config: { words: ["when", "where", "parking"], once_per_person: false },
    action_type: "send_event_info",
    action_config: { event_id: 101, handoff_message: "" },
  },
  {
    name: "Thanks for stories",
    isOn: true,
    account_id: INSTAGRAM,
    trigger_type: "story_mention",
    trigger_config: { ends_with_event: false },
    action_type: "story_mention_thanks",
    action_config: {
      message_template: "Thank you for the mention, {first_name}!",
      ask_repost_permission: true,
      repost_request: "May we share your story on our account?",
    },
  },
  {
    name: "Vouchers in the live stream",
    isOn: false,
    account_id: INSTAGRAM,
    trigger_type: "live_comment",
    trigger_config: { words: ["voucher"] },
    action_type: "send_voucher",
    action_config: { event_id: 101 },
  },
];

/** The seeded ones from the latest on are 1 to 6. */
export const workflows = table<WorkflowRow>((world) =>
  SEEDS.map(({ isOn, ...settings }, place) => {
    // The first seed is made 12 days before the start and the sixth 17 days, so the list runs from
    // new to old. Reversing it at the end gives the table its order from the oldest on.
    const at = toApiTime(Number(world.startedAt) - (place + 12) * DAY);
    const row = newWorkflow(world, "10", settings, "1");
    // Counted by place, also past paused seeds: the active ones went off 1, 6, 16 and 21 hours
    // before the start, and the paused ones never did.
    const last_triggered_at = isOn ? toApiTime(Number(world.startedAt) - (place * 5 + 1) * HOUR) : null;
    const status = isOn ? ("active" as const) : ("paused" as const);
    return { ...row, id: String(place + 1), status, last_triggered_at, created_at: at, updated_at: at };
  }).toReversed(),
);

/** One time that an auto-reply went off. */
export interface RunRow {
  id: string;
  workflow_id: number;
  social_user_id: number;
  trigger_type: string;
  trigger_text: string;
  comment_id: number | null;
  message_id: number | null;
  status: "sent" | "skipped" | "failed";
  outcome: string;
  error_message: string | null;
  created_at: string;
}

const fansOn = (platform: string) => FAN_NUMBERS.filter((number) => networkOfFan(number) === platform);

/**
 * Only seeds that are on have runs. Texts and outcomes are each repeated by place, so for workflow
 * 1 every third run pairs "price??" with "sold_out".
 */
const SEEDED_RUNS: [workflowId: number, platform: string, count: number, texts: string[], outcomes: string[]][] = [
  [1, "instagram", 34, ["TICKETS", "Where is the link?", "price??"], ["ticket_link", "ticket_link", "sold_out"]],
  [2, "instagram", 18, ["FOXES", "foxes please"], ["presale_signup", "asked_to_follow"]],
  [4, "facebook", 9, ["When do the doors open?", "Is there parking?"], ["answered", "needs_person"]],
  [5, "instagram", 5, ["Us, every winter, at @lanternhall"], ["thanked"]],
];

/**
 * Each run of a workflow goes to another fan of its platform, which needs at least as many fans
 * there as the count, and lies 7 hours before the previous one: 34 runs reach back 238 hours. Ids
 * are given after sorting by time, so a higher id is never an earlier run.
 */
export const workflowRuns = table<RunRow>((world) =>
  SEEDED_RUNS.flatMap(([workflow_id, platform, count, texts, outcomes]) =>
    Array.from({ length: count }, (_, place) => ({
      workflow_id,
      social_user_id: fansOn(platform)[place]!,
      trigger_type: workflows(world).find(workflow_id)!.trigger_type,
      trigger_text: texts[place % texts.length]!,
      comment_id: null,
      message_id: null,
      status: "sent" as const,
      outcome: outcomes[place % outcomes.length]!,
      error_message: null,
      created_at: toApiTime(Number(world.startedAt) - (place + 1) * 7 * HOUR),
    })),
  )
    .toSorted((a, b) => a.created_at.localeCompare(b.created_at))
    .map((run, place) => ({ id: String(place + 1), ...run })),
);

/** A fan whom a presale has collected. */
export interface SignupRow {
  id: string;
  workflow_id: number;
  social_user_id: number;
  /**
   * "purchased" is missing here because it is never stored; signupStatusOf in routes.ts derives it
   * from the orders.
   */
  status: "awaiting_follow" | "awaiting_email" | "ready" | "invited" | "declined";
  email: string | null;
  invited_at: string | null;
  created_at: string;
  updated_at: string;
}

/**
 * Repeated over the fans by place. With three "ready" in seven, 30 fans come to 13 ready, 5
 * awaiting an email and 4 each awaiting a follow, invited and declined.
 */
const SIGNUP_STATES = ["ready", "awaiting_email", "ready", "awaiting_follow", "ready", "invited", "declined"] as const;

export const signups = table<SignupRow>((world) =>
  fansOn("instagram")
    .slice(0, 30)
    .map((number, place) => {
      const status = SIGNUP_STATES[place % SIGNUP_STATES.length]!;
      // Only these two states imply an address, and launch relies on it when it writes to each
      // ready fan.
      const hasEmail = status === "ready" || status === "invited";
      const at = toApiTime(Number(world.startedAt) - chanceOf(number).between(60, 14_000) * MINUTE);
      // Ids are given before the sorting by time, unlike those of the runs, so here they don't
      // tell who signed up first.
      return {
        id: String(place + 1),
        workflow_id: 2,
        social_user_id: number,
        status,
        email: hasEmail ? `fan${number}@post.example` : null,
        invited_at: status === "invited" ? at : null,
        created_at: at,
        updated_at: at,
      };
    })
    .toSorted((a, b) => a.created_at.localeCompare(b.created_at)),
);
