/*
 * Holds the ready-made automations that a brand can switch on. Each is written as a flat plan,
 * which recipe() turns into the shape that the list route returns and fromRecipe copies into a new
 * row. The anchor and the offset or threshold decide when it fires, and the purpose whether
 * isWanted may hold it back.
 */
import type { Channel, Purpose } from "../records.ts";

/**
 * In minutes, unlike the clock's constants of the same names; dueAt multiplies offsets by MINUTE.
 */
const [HOUR, DAY] = [60, 24 * 60];

interface Plan {
  key: string;
  name: string;
  description: string;
  /**
   * For "start" and "end" the offset counts from that date. "sell_through" has no fixed moment: it
   * is due at the first look that finds the threshold reached before the event starts.
   */
  anchor: "start" | "end" | "sell_through";
  /** Below 0 is before the anchor. */
  offset_minutes?: number;
  /**
   * Of the places in all the event's ticket types together: with 85, 170 sold of 200 is enough.
   */
  threshold_percent?: number;
  channel?: Channel;
  purpose: Purpose;
  audience: string;
  subject: string;
  /**
   * Goes into both the e-mail's HTML and the text message, so it must read well in each and hold
   * no markup.
   */
  words: string;
}

/**
 * Both channels get starter copy whichever is the default, so an automation can be switched to the
 * other without losing its words.
 */
const recipe = ({ audience, subject, words, channel = "email", ...rest }: Plan) => ({
  ...rest,
  channel,
  channels: ["email", "sms"],
  audience: { type: audience },
  starter_copy: {
    email: { subject, preheader: "", body: `<p>Hi {first_name},</p><p>${words}</p><p>{brand_name}</p>` },
    sms: { sms_body: `Hi {first_name}. ${words}` },
  },
});

export const RECIPES = [
  recipe({
    key: "event_reminder",
    name: "Event reminder",
    description: "Remind ticket holders when and where it is.",
    anchor: "start",
    offset_minutes: -DAY,
    purpose: "service",
    audience: "event_all",
    subject: "Nearly time for {event_name}",
    words: "{event_name} is on {event_date} at {venue_name}. Have your tickets ready.",
  }),
  recipe({
    key: "event_day",
    name: "On the day",
    description: "A short message a few hours before the doors open.",
    anchor: "start",
    offset_minutes: -3 * HOUR,
    channel: "sms",
    purpose: "service",
    audience: "event_all",
    subject: "{event_name}: {event_date}",
    words: "See you at {venue_name} for {event_name}, {event_date} at {event_time}.",
  }),
  recipe({
    key: "thank_you",
    name: "Thank you",
    description: "Thank the people who came, while it's still fresh.",
    anchor: "end",
    offset_minutes: 12 * HOUR,
    purpose: "service",
    audience: "event_checked_in",
    subject: "Thank you for coming to {event_name}",
    words: "Thank you for coming to {event_name}. We hope to see you again soon.",
  }),
  recipe({
    key: "nearly_sold_out",
    name: "Nearly sold out",
    description: "Tell fans without a ticket that few are left.",
    anchor: "sell_through",
    threshold_percent: 85,
    purpose: "marketing",
    audience: "brand_fans_not_attending",
    subject: "{event_name} is nearly sold out",
    words: "The last tickets for {event_name} are going: {event_url}",
  }),
  recipe({
    key: "last_chance",
    name: "Last chance",
    description: "Invite people who left their checkout to come back.",
    anchor: "start",
    offset_minutes: -3 * DAY,
    purpose: "marketing",
    audience: "event_abandoned_carts",
    subject: "Still thinking about {event_name}?",
    words: "There is still time to get tickets for {event_name}: {event_url}",
  }),
];

/**
 * Undefined for an unknown key, which callers have to deal with.
 */
export const recipeOf = (key: string) => RECIPES.find((each) => each.key === key);
