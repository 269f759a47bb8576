import type { RowKind } from "../templates/template";
import { mentionsAny } from "./text";

/** What the interpreter listens for. */

export const RESET_PHRASES = [
  "start over",
  "start again",
  "start from scratch",
  "begin again",
  "reset",
  "forget it all",
];

export const SWITCH_PHRASES = [
  "instead",
  "switch to",
  "turn it into",
  "make it a",
  "make this a",
  "change it to a",
  "actually it's",
  "actually a",
  "it's really a",
];

export const CONFIRM_PHRASES = [
  "looks good",
  "look good",
  "looks great",
  "sounds good",
  "perfect",
  "great",
  "happy with",
  "happy",
  "yes",
  "yep",
  "ok",
  "okay",
  "that's it",
  "that's right",
  "all good",
  "good to go",
  "go ahead",
  "love it",
  "done",
];

const ADD =
  /\b(?:add(?!-ons?\b)|adding|include|including|introduce|throw in|put in|set up|offer|restore|bring back|put back)\b/;
const REMOVE = /\b(?:remove|delete|drop|get rid of|scrap|take out|take off|take away|cut|lose|ditch)\b/;
const RENAME = /\b(?:rename|call|name|retitle|relabel|change the name of)\b/;

export const isAddClause = (clause: string): boolean => ADD.test(clause);
export const isRemoveClause = (clause: string): boolean => REMOVE.test(clause) && !isAddClause(clause);
export const isRenameClause = (clause: string): boolean => RENAME.test(clause);
export const hasVerb = (clause: string): boolean =>
  isAddClause(clause) || REMOVE.test(clause) || isRenameClause(clause);
export const afterAddVerb = (clause: string): string | undefined => {
  const verb = ADD.exec(clause);
  return verb ? clause.slice(verb.index + verb[0].length) : undefined;
};

/** Changes by a share or a difference, and questions: nothing here can be set from them. */
export const isNotASetting = (clause: string): boolean =>
  /\bby\s+[$£€¥₹]?\d|\d\s*%|\bpercent\b|\d\s*(?:less|off(?!-)|more|fewer)\b|\bcheaper\b|\b(?:double|triple|halve|half(?![ -](?:marathon|day|term))|twice)\b|^(?:what|how|why|when|who|which|should|does)\b/.test(
    clause,
  );

/** Amounts that organisers mention but don't sell. */
export const isMoneyTalk = (clause: string): boolean =>
  /\b(?:budget|hire|rent|sponsor\w*|profit|target|salary|raising)\b|\braise\s+[$£€¥₹]?\d/.test(clause);

/** "Lunch included", "including all materials": it comes with the ticket and isn't sold. */
export const isIncluded = (clause: string): boolean =>
  /\b(?:includ(?:ed|es|ing)|incl|inclusive|provided|complimentary|comes with)\b/.test(clause) && isPlainThing(clause);

/** Neither counted, priced nor a ticket. */
export const isPlainThing = (clause: string): boolean =>
  !/\d/.test(clause) && !/\b(?:vip|student|child\w*|group|online|early bird|tables?|booths?)\b/.test(clause);

/** What organisers call the ticket that most people buy. */
export const MAIN_TICKETS =
  "ga,general,standard,regular,full price,adult,advance,adv,presale,pre-sale,weekend,full pass,standing,stalls,individual,single seat,non-member".split(
    ",",
  );

/** Tickets that only a few buy, and that never stand for the whole event. */
export const SMALL_TICKETS =
  "vip,premium,backstage,platinum,gold,golden circle,front row,ringside,hospitality,student,concession,child,children,kid,senior,family,group,couple,supporter,livestream,online".split(
    ",",
  );

/** Names that make a number beside them a price, even without a currency. */
export const TICKET_NAMES = [
  ...MAIN_TICKETS,
  ...SMALL_TICKETS,
  ..."on the door,at the door,on the gate,at the gate,on the day,on the night,otd,door price,early bird,seated,circle,member,day pass,day ticket".split(
    ",",
  ),
];

/** Other names for the templates' rows, by the last part of their keys. */
export const ROW_ALIASES: Readonly<Record<string, readonly string[]>> = {
  generalAdmission: ["ga", "gen admission", "general entry", "full price"],
  standard: ["ga", "general admission", "regular", "full price"],
  earlyBird: ["earlybird"],
  firstRelease: ["1st release", "tier 1", "phase 1", "first tier"],
  secondRelease: ["2nd release", "tier 2", "phase 2", "second tier"],
  finalRelease: ["third release", "3rd release", "last release", "tier 3", "phase 3", "final tier"],
  singleDay: ["day pass", "single day"],
  student: ["concession"],
  child: ["children", "kid"],
};

const KIND_WORDS: [RowKind, string[]][] = [
  [
    "addons",
    [
      "add-on",
      "addon",
      "extra",
      "parking",
      "merch",
      "merchandise",
      "t-shirt",
      "poster",
      "drink",
      "voucher",
      "locker",
      "cloakroom",
      "camping",
      "shuttle",
      "programme",
      "lunch",
    ],
  ],
  ["tables", ["table", "booth", "cabana"]],
  ["tickets", ["ticket", "tier", "pass", "admission"]],
];

export const kindNamedIn = (text: string): RowKind | undefined =>
  KIND_WORDS.find(([, words]) => mentionsAny(text, words))?.[0];

export const ROW_NOUN = "(?:ticket types?|tickets?|tiers?|add-?ons?|tables?|booths?|rows?|options?|types?|pass(?:es)?)";

/** What a counted number means when it doesn't count tickets. */
export const UNIT =
  "(?:people|persons?|guests?|attendees|pax|heads|fans|visitors|delegates|participants|players|runners|students|kids|seats|spots|places|capacity|days?|nights?|hours?|hrs?|minutes?|mins?|weeks?|months?|years?|teams?|artists|bands|acts|dogs|rounds|am|pm|km|miles?|%|percent|st|nd|rd|th)";

export const PEOPLE =
  "(?:people|persons?|guests?|attendees|pax|heads|fans|visitors|delegates|participants|players|runners|students|developers|members|seats|spots|places|capacity|ppl)";

export const FILLERS = new Set(
  "a an the of for with and or at to in on is are be will it it's its this that we we're i i'm i'd my our us some new another called named x please just also then too each per person head ticket tickets entry admission price priced prices cost costs costing from about around roughly make set change raise lower increase reduce want need like would should have having there sell selling charge charging so standard normal regular general only all everyone euro euros pound pounds quid dollar dollars usd gbp eur".split(
    " ",
  ),
);

export const EVENT_WORDS = [
  "event",
  "show",
  "night",
  "evening",
  "party",
  "day",
  "session",
  "series",
  "gathering",
  "celebration",
];
