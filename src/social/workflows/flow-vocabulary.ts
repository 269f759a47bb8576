/** What sets an automatic answer off, and what the fan then gets, in the platform's words. */
export const TRIGGER_TYPES = ["comment_keyword", "dm_keyword", "story_reply", "story_mention"] as const;
export const ACTION_TYPES = [
  "send_invitation_dm",
  "follower_presale_signup",
  "send_ticket_link",
  "send_event_info",
  "story_mention_thanks",
] as const;
export type TriggerType = (typeof TRIGGER_TYPES)[number];
export type ActionType = (typeof ACTION_TYPES)[number];

export const isTriggerType = (value: unknown): value is TriggerType => TRIGGER_TYPES.some((type) => type === value);
export const isActionType = (value: unknown): value is ActionType => ACTION_TYPES.some((type) => type === value);
