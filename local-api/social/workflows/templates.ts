/*
 * Turns a fixed list of ready-made auto-replies into proposals for one event of a brand.
 * templatesFor gathers the brand's usable accounts once, then picks one for each template. A
 * template without a fitting account is still returned, with the reason why it is unavailable.
 * Nothing is stored here: a proposal only carries the settings in the shape of a workflow row.
 */
import { capitalised } from "../../../src/kit/values/capitalised.ts";
import type { World } from "../../world.ts";
import { accounts, type AccountRow } from "../network/accounts.ts";

interface Template {
  key: string;
  /**
   * Set for templates that only run on Instagram. The value itself is returned as
   * unavailable_reason when no such account is found.
   */
  needs?: "needs_follower_check" | "needs_stories";
  trigger_type: string;
  words?: string[];
  action_type: string;
  action_config: Record<string, unknown>;
}

/**
 * Placeholders such as {first_name} and {link} pass through templatesFor unfilled; only the
 * proposal's name gets the event's name here.
 */
const TEMPLATES: Template[] = [
  {
    key: "guest_list",
    trigger_type: "dm_keyword",
    words: ["guest list"],
    action_type: "send_invitation_dm",
    action_config: {
      message_template: "Hi {first_name}, you're on the guest list for {event_name}: {link}",
      create_short_link: true,
    },
  },
  {
    key: "ticket_link",
    trigger_type: "comment_keyword",
    words: ["tickets", "link"],
    action_type: "send_ticket_link",
    action_config: { message_template: "Hi {first_name}, here are your tickets for {event_name}: {link}" },
  },
  {
    key: "presale_list",
    needs: "needs_follower_check",
    trigger_type: "comment_keyword",
    words: ["presale"],
    action_type: "follower_presale_signup",
    action_config: {
      follow_prompt: "Thanks, {first_name}! Follow us first, and we'll go on from there.",
      email_prompt: "Great, you're following us. Which email address should we send your invitation to?",
    },
  },
  {
    key: "waiting_list",
    trigger_type: "dm_keyword",
    words: ["waiting list"],
    action_type: "send_ticket_link",
    action_config: {
      message_template: "Hi {first_name}, there are tickets for {event_name} again: {link}",
      waiting_list_message: "{event_name} is sold out, but you can join the waiting list: {link}",
    },
  },
  {
    key: "know_before_you_go",
    trigger_type: "dm_keyword",
    words: ["when", "where", "parking"],
    action_type: "send_event_info",
    action_config: {},
  },
  {
    key: "story_mention_thanks",
    needs: "needs_stories",
    trigger_type: "story_mention",
    action_type: "story_mention_thanks",
    action_config: { message_template: "Thank you for coming to {event_name}, {first_name}!" },
  },
];

/** The ready-made auto-replies for an event, each on an account that can run it. */
export function templatesFor(world: World, brandId: string, event: { id: string; displayName: string }) {
  const able = accounts(world).all(
    (row) => row.brandId === brandId && row.status === "active" && row.platform !== "tiktok",
  );
  const isInstagram = ({ platform }: AccountRow) => platform === "instagram";
  return TEMPLATES.map(({ key, needs, words = [], action_config, ...types }) => {
    // Without a special need the first usable account in table order is taken, whatever its
    // platform.
    const account = needs ? able.find(isInstagram) : able[0];
    // Having no usable account at all comes before a template's own need. A brand with only a
    // Facebook account gets "needs_stories" for story_mention_thanks, while ticket_link stays
    // available; a brand with none gets "no_account" for both.
    const reason = !able.length ? "no_account" : !account ? needs : null;
    const once = { match: "contains", media_scope: "all", once_per_person: true, ends_with_event: true };
    // What is left in `types` is trigger_type and action_type, so the spread below adds those two
    // under their own names.
    return {
      key,
      available: !reason,
      unavailable_reason: reason,
      recommended: key === "ticket_link",
      account_id: account ? Number(account.id) : null,
      name: `${capitalised(key.replaceAll("_", " "))} for ${event.displayName}`,
      ...types,
      trigger_config: { words, ...once },
      action_config: { event_id: Number(event.id), ...action_config },
    };
  });
}
