import { EVENT_TEMPLATES } from "../templates/catalogue";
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

export const CONFIRM_PHRASES =
  "looks good,look good,looks great,sounds good,perfect,great,happy with,happy,yes,yep,ok,okay,that's it,that's right,all good,good to go,go ahead,love it,done".split(
    ",",
  );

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

/** Changes by a share or a difference, questions, and what the event gets elsewhere: nothing here is set from them. */
export const isNotASetting = (clause: string): boolean =>
  /\bhalf (?:price|off)\b|\b(?:discount|cheaper|dearer|percent|less|\d+ more|double|triple|halve|twice)\b|\b(?:we|i)(?:'ll)? pay\b|^(?:what|how|why|when|who|which|should|does)\b|\bwait(?:ing)?[- ]?list\b|\bcodes?\b|\bquestions?\b/.test(
    clause,
  );

/** "Lunch included", "includes all materials": it comes with the ticket and isn't sold. */
export const isIncluded = (clause: string): boolean =>
  /\b(?:included|includes|including|incl|inclusive|provided|complimentary)\b/.test(clause);

/** Words for whoever comes, and for their places. */
export const ANYBODY =
  "(?:people|persons?|guests?|attendees|pax|ppl|fans|visitors|delegates|covers|seats?|spots?|spaces?|places?|capacity)";
export const PEOPLE = `(?:${ANYBODY}|participants|players|runners|entrants|students|children|kids)`;

/** Words that say nothing by themselves. */
export const FILLERS = new Set(
  "actually a an the of for with and or but at to in on is are be will would it it's its this that we we're we'll we've i i'm i'd i'll my our us you can could please just also too then now new another called named about around make set change raise lower increase reduce want need like should have having there sell selling charge charging buy pay pays go goes going get gets cost costs costing price priced prices ticket tickets type tix entry admission fee person people head each everyone everybody else rest some event show few about up max maximum expecting capacity cover only add".split(
    " ",
  ),
);

const EVENT_WORDS = "event show night evening party day session series gathering celebration".split(" ");

export const EVENT_NAMES = [...EVENT_TEMPLATES.flatMap(({ recommendKeywords }) => recommendKeywords), ...EVENT_WORDS];

/** Whether a text speaks of an event as a whole rather than of a thing for sale. */
export const isEvent = (text: string) => mentionsAny(text, EVENT_NAMES);
