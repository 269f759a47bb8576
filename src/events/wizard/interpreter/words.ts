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
const REMOVE = /\b(?:remove|delete|drop(?!-)|get rid of|scrap|take out|take off|take away|cut|lose|ditch)\b/;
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

/** What a counted number measures. */
export const SPAN =
  "(?:years?|yrs?|months?|weeks?|days?|evenings?|nights?|hours?|hrs?|minutes?|mins?|sessions?|lessons?|km|miles?|am|pm)";

/** What the event gets elsewhere: neither something for sale nor a number of people. */
const IS_SET_ELSEWHERE = new RegExp(
  [
    "\\b(?:wait(?:ing)?[- ]?list|(?:promo|discount) codes?|questions?)\\b",
    // "2 for 1", "2 for £30"; but "table of 10 for £700"
    "(?<![\\w-])\\d for \\d\\b(?! ?(?:quid|pounds|euros|dollars))|(?<!\\b(?:of|for) )\\b\\d for [$£€¥₹]\\d",
    "\\b(?:\\d+ (?:tickets?|places?|seats?)|(?:max\\w*|limit\\w*|up to|no more than) [a-z ]*\\d+) (?:per|an?|each) (?:person|customer|buyer|order|booking|household)\\b",
    // "4 evenings at £20", "£20 x 4": the price of a part
    `\\b\\d+ ${SPAN} (?:x|at) [$£€¥₹]\\d|[$£€¥₹]\\d[\\d.,]* ?x ?\\d`,
    "\\b(?:reserve|keep|hold|hold back|set aside) \\d|\\b\\d+ (?:[a-z]+ )?(?:are |is )?(?:reserved|kept|held|set aside)\\b",
  ].join("|"),
);

/** Changes by a share or a difference, and questions: nothing here can be set from them. */
export const isNotASetting = (clause: string): boolean =>
  IS_SET_ELSEWHERE.test(clause) ||
  /\bby\s+[$£€¥₹]?\d|\d\s*%|\bpercent\b|\d\s*(?:less|off(?!-)|more|fewer|discount)\b|\bsav(?:es?|ing) [$£€¥₹]?\d|\bcheaper\b|\b(?:(?:double|triple)(?= (?:the|it|that|everything))|halve|half(?![ -](?:marathon|day|term))|twice)\b|^(?:what|how|why|when|who|which|should|does)\b/.test(
    clause,
  );

/** Amounts beside the tickets that nobody pays for a thing. */
export const isNotForSale = (text: string): boolean =>
  /\b(?:budget|rent|(?:venue|room|hall) hire|sponsor\w*|profit|target|salary|rais(?:e|ing)|deposit|donat\w+|suggested|hop(?:e|ing)|aim\w*|goal|win|prizes?|worth|refund\w*|booking fee|minimum spend)\b|\bpay [$£€¥₹]\d[\d.,]* now\b/.test(
    text,
  );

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
  "vip,premium,backstage,platinum,gold,golden circle,front row,ringside,hospitality,student,concession,conc,child,children,kid,senior,family,families,group,couple,supporter,livestream,online".split(
    ",",
  );

const TABLES = "table,booth,cabana";

/** Things that people buy besides getting in. */
const EXTRAS =
  "add-on,addon,extra,merch,merchandise,donation,t-shirt,tshirt,tee,hoodie,poster,programme,brochure,souvenir,engraving,medal,certificate,photo,photograph,meet and greet,raffle,tombola,drink,wine,beer,prosecco,champagne,cocktail,glass,tankard,pairing,voucher,token,breakfast,brunch,lunch,dinner,supper,meal,food,hamper,picnic,buffet,bbq,snack,popcorn,ice cream,goodie bag,gift bag,parking,car park,shuttle,coach,bus,transfer,camping,glamping,campervan,locker,cloakroom,towel,mat,hire,rental,supplement,upgrade,workshop,masterclass";

/** What people pay to get in by: who they are, when they buy or come, and where they are. */
const ENTRY = [
  ...MAIN_TICKETS,
  ...SMALL_TICKETS,
  "men,women,man,woman,lady,ladies,gent,gentleman,gentlemen,girl,boy,guy,lad,person,member,guest,visitor,local,resident,public,teen,teenager,youth,junior,toddler,infant,baby,babies,pensioner,oap,unwaged,unemployed,carer,pair,duo,team,player,runner,walker,rider,swimmer,driver,participant,competitor,entrant,spectator,exhibitor,delegate,attendee,under,over",
  "early bird,earlybird,release,tier,phase,wave,first,final,last,next,last minute,door,gate,day,night,morning,afternoon,evening,matinee,session,monday,tuesday,wednesday,thursday,friday,saturday,sunday,fri,sat,sun,before,after,drop-in,adv,otd,nus",
  "seat,seated,circle,zone,gallery,balcony,box,row,deckchair,sofa,bench,deck,cabin,room,bed,dorm,silver,bronze,stream,virtual",
].join(",");

const anyOf = (words: string) => words.replaceAll("-", "[- ]?").replaceAll(",", "|");
const SOLD = `(?<![\\p{L}\\p{N}])(?:(${anyOf(TABLES)})|(${anyOf(EXTRAS)})|(${anyOf(ENTRY)}))(?:e?s)?(?![\\p{L}\\p{N}])`;
const EACH_SOLD = new RegExp(SOLD, "gu");
const SOLD_AT_END = new RegExp(`(?:${SOLD}|\\b(?:tickets?|pass(?:es)?|entry|admission|prices?))(?: of \\d+)?$`, "u");

export const endsInSold = (text: string): boolean => SOLD_AT_END.test(text);

/** What a name stands for. Its last word decides: a family hamper is a hamper, a photo with a guest is a photo. */
export function saleKindOf(name: string): RowKind | undefined {
  const head = name.replace(/(?<=\S) (?:with|for|until|per|from|plus)\b.*$/, "");
  const last = [...head.matchAll(EACH_SOLD)].at(-1);
  if (!last)
    return /\b(?:ticket|pass)(?:es|s)?\b|\b\d+ ?(?:km?|miles?)$|\bmarathon$/.test(head) ? "tickets" : undefined;
  if (last[1]) return "tables";
  return last[2] ? "addons" : "tickets";
}

/** Words around a name that only lead to its price. */
export const NAME_EDGE =
  "now|make|it|if|you|you're|buy|book|add|also|plus|then|and|or|but|for|per|in|(?<!\\bday )of|(?<!\\b(?:zone|block|row|section|category|cat|tier) )an?|the|with|some|few|just|only|our|we|charge|charging|sell|selling|from|at(?! the)|(?<!\\bcan )eats?|is|are|it's|its|will|be|to|go|goes|gets?|get in|pays?|costs?|costing|priced|(?<!(?:full|half) )prices?|each|pp|person|head|people|everyone|everybody|else|rest|after that|afterwards|(?<!\\bday )tickets?|entry|(?<!general )admission|fee|available|extra|optional|add-?ons?";

/** Other names for the templates' rows, by the last part of their keys. */
export const ROW_ALIASES: Readonly<Record<string, readonly string[]>> = {
  generalAdmission: ["ga", "gen admission", "general entry", "full price"],
  standard: ["ga", "general admission", "regular", "full price"],
  earlyBird: ["earlybird"],
  firstRelease: ["1st release", "tier 1", "phase 1", "first tier"],
  secondRelease: ["2nd release", "tier 2", "phase 2", "second tier"],
  finalRelease: ["third release", "3rd release", "last release", "tier 3", "phase 3", "final tier"],
  singleDay: ["day pass", "single day"],
  child: ["children", "kid"],
};

const KIND_WORDS: [RowKind, string[]][] = [
  ["addons", EXTRAS.split(",")],
  ["tables", TABLES.split(",")],
  ["tickets", ["ticket", "tier", "pass", "admission"]],
];

export const kindNamedIn = (text: string): RowKind | undefined =>
  KIND_WORDS.find(([, words]) => mentionsAny(text, words))?.[0];

export const ROW_NOUN = "(?:ticket types?|tickets?|tiers?|add-?ons?|tables?|booths?|rows?|options?|types?|pass(?:es)?)";

export const MONTH =
  "(?:jan(?:uary)?|feb(?:ruary)?|mar(?:ch)?|apr(?:il)?|may|june?|july?|aug(?:ust)?|sep(?:t|tember)?|oct(?:ober)?|nov(?:ember)?|dec(?:ember)?)";

export const WEEKDAY = "(?:mon|tues|wednes|thurs|fri|satur|sun)day";

/** "under 6", "12 and under", "aged 6 to 12": how old somebody is, neither a price nor a count. */
export const AGES =
  /\b(?:(?:under|over|below|aged?|ages)[ -]\d\d?(?:'?s)?(?: ?(?:-|to) ?\d\d?)?|\d\d? (?:and|&|or) (?:under|over|up|younger|older|below))\b/g;

/** What a counted number means when it doesn't count tickets. */
export const UNIT = `(?:${MONTH}|people|persons?|guests?|attendees|pax|heads|fans|visitors|delegates|participants|players|runners|entrants|covers|children|students|kids|seats|spots|spaces|places|capacity|${SPAN}|teams?|artists|bands|acts|dogs|rounds|%|percent|st|nd|rd|th)`;

export const PEOPLE =
  "(?:people|persons?|guests?|attendees|pax|heads|fans|visitors|delegates|participants|players|runners|riders|walkers|swimmers|entrants|covers|adults|children|kids|students|developers|members|seats|spots|spaces|places|capacity|ppl)";

export const FILLERS = new Set(
  "actually a an the of for with and or at to in on is are be will it it's its this that we we're i i'm i'd my our us some new another called named x please just also then too now each per person head ticket tickets entry admission price priced prices cost costs costing from about around roughly make set change raise lower increase reduce want need like would should have having there sell selling charge charging so standard normal regular general only all everyone euro euros pound pounds quid dollar dollars usd gbp eur".split(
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
