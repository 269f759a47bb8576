// An automatic answer in plain sentences. The texts stand in the `socialWorkflows` catalogue, the sample values in `social`.
import type { TFunction } from "i18next";
import { useTranslation } from "react-i18next";
import { useEvent } from "@/kernel/events/event-query";
import { useFormat } from "@/kernel/format/useFormat";
import { comma, sentences } from "@/kit/values/sentences";
import type { ActionType, TriggerType } from "./flow-vocabulary";

/**
 * The source of both the MessageVariable type and the names that fillMessageVariables looks for,
 * so a name added here is covered by both. A word in braces that isn't listed is left alone.
 */
const VARIABLES = ["first_name", "username", "event_name", "date", "link", "keyword"] as const;
export type MessageVariable = (typeof VARIABLES)[number];

/** What the networks take in one direct message. */
export const LONGEST_MESSAGE = 1000;

/** What a message's variables stand for in a preview. */
type MessageExample = Partial<Record<MessageVariable, string>>;

/** One without a value stays as it is written. */
export const fillMessageVariables = (message: string, example: MessageExample): string =>
  VARIABLES.reduce((text, name) => text.replaceAll(`{${name}}`, () => example[name] ?? `{${name}}`), message);

/**
 * Accepts a day and a time, with a space or a T between them and optional seconds. A value with
 * only a day, or with a time zone at its end, doesn't match.
 */
const STORED_START = /^\d{4}-\d\d-\d\d[ T]\d\d:\d\d(:\d\d)?$/;

/**
 * Builds the sample values for a preview, preferring what the flow really has, its event and first
 * trigger word, over the catalogue's samples.
 */
export function useMessageExample(
  eventName: string | null | undefined,
  words: readonly string[],
  { eventId, message }: { eventId?: number | null; message: string },
): MessageExample {
  const { t } = useTranslation("social", { keyPrefix: "messageExample" });
  const format = useFormat();
  // The event is needed only for its start, so it is looked up only when the message uses {date}.
  // The condition sits in the argument because a hook must run on every render.
  const start = useEvent(message.includes("{date}") ? eventId : null).data?.startDate;
  // Without a start in the expected form the date is undefined, and the preview keeps {date} as
  // written. An empty event name falls back like a missing one.
  return {
    first_name: t("firstName"),
    username: t("username"),
    event_name: eventName || t("eventFallback"),
    date: start && STORED_START.test(start) ? format.venueTime(start) : undefined,
    link: t("link"),
    keyword: words[0] ?? t("keyword"),
  };
}

const SHOWN_WORDS = 3;

/**
 * Lists up to three words in capitals and counts the rest. For a, b, c, d, e the slice gives A, B,
 * C; C is taken off as the last, "A, B" is joined as the first part, and the result is "A, B or C
 * and 2 more". A single word skips the list text, and no words give an empty string.
 */
function describeWords(t: TFunction<"socialWorkflows">, words: readonly string[]): string {
  const shown = words.slice(0, SHOWN_WORDS).map((word) => word.toUpperCase());
  const last = shown.pop() ?? "";
  const named = shown.length ? t("describe.wordList", { first: shown.join(comma()), last }) : last;
  const more = words.length - SHOWN_WORDS;
  return more > 0 ? `${named} ${t("table.moreWords", { count: more })}` : named;
}

/** "A fan comments TICKETS" */
export function describeTrigger(t: TFunction<"socialWorkflows">, type: TriggerType, words: readonly string[]): string {
  const named = { words: describeWords(t, words) };
  if (type === "dm_keyword") return t("describe.trigger.dm", named);
  if (type === "story_mention") return t("describe.trigger.storyMention");
  // Words are optional for this trigger, so an empty list needs a sentence that doesn't mention
  // them.
  if (type === "story_reply")
    return words.length ? t("describe.trigger.storyReplyWords", named) : t("describe.trigger.storyReply");
  // Reached by comment_keyword, the type that none of the tests above picks out.
  return t("describe.trigger.comment", named);
}

/** "They get the ticket link" */
export const describeAction = (t: TFunction<"socialWorkflows">, type: ActionType): string =>
  t(`describe.action.${type}`);

/**
 * Only the fields that the sentences need, so both form values and plain objects fit. The limit
 * may be text, a number or null.
 */
interface FlowOptions {
  oncePerPerson: boolean;
  endsWithEvent: boolean;
  dailyCap: string | number | null;
}

/** "Answers each person once. Stops when the event ends. No daily limit." */
export function describeOptions(t: TFunction<"socialWorkflows">, options: FlowOptions): string {
  // Null and an empty text become 0, and "abc" becomes NaN; both are falsy and read as no daily
  // limit. The finite check below also rules out Infinity. A limit of "1" gives count 1 and
  // "Answers up to 1 person a day."
  const count = Number(options.dailyCap ?? 0);
  return sentences(
    t(options.oncePerPerson ? "describe.options.once" : "describe.options.everyTime"),
    t(options.endsWithEvent ? "describe.options.endsWithEvent" : "describe.options.untilTurnedOff"),
    count && Number.isFinite(count) ? t("describe.options.dailyCap", { count }) : t("describe.options.noDailyCap"),
  );
}
