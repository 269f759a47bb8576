import type { RowKind } from "../templates/template";
import { mentionsAny } from "./text";

const list = (words: string) => words.split(",");

/** What organisers call the ticket that most people buy. */
export const MAIN_TICKETS = list(
  "ga,general,general admission,standard,regular,full price,adult,advance,adv,presale,weekend,weekend pass,festival pass,full pass,standing,stalls,individual,single seat,non-member",
);

/** Tickets that only a few buy, and that never stand for the whole event. */
export const SMALL_TICKETS = list(
  "vip,premium,backstage,platinum,gold,front row,ringside,hospitality,student,concession,conc,child,children,kid,senior,family,group,couple,supporter,livestream,online",
);

const OTHER_TICKETS = list(
  "early bird,earlybird,1st release,2nd release,3rd release,first release,second release,third release,final release,last release,tier,pass,on the door,at the door,on the night,on the day,men,women,lady,ladies,gent,girl,boy,member,guest,visitor,local,resident,teenager,youth,junior,under,over,pensioner,unwaged,carer,team,player,runner,participant,spectator,delegate",
);

/** What also stands beside times, dates and numbers of places. */
const TIMES_AND_PLACES = list(
  "door,otd,release,session,day,night,morning,afternoon,evening,matinee,weekday,monday,tuesday,wednesday,thursday,friday,saturday,sunday,midnight,seat,seated,circle,zone,gallery,balcony,box,row,deckchair,sofa,room,10k,5k,mile,marathon",
);

const TABLES = list("table,booth");

/** Things that people buy besides getting in. */
const EXTRAS = list(
  "merch,merchandise,t-shirt,tshirt,hoodie,poster,programme,brochure,souvenir,photo,medal,meet and greet,raffle,tombola,drink,tea,coffee,wine,beer,prosecco,champagne,cocktail,glass,voucher,token,breakfast,lunch,dinner,supper,meal,food,cake,hamper,picnic,buffet,bbq,snack,popcorn,parking,car park,shuttle,coach,bus,camping,glamping,locker,cloakroom,workshop,masterclass",
);

const lastWord = (words: string[]) =>
  new RegExp(
    `(?<![\\p{L}\\p{N}])(?:${words.join("|").replaceAll("-", "[- ]?")})(?:e?s)?(?: (?:of )?\\d[\\d-]*(?:'?s)?)?$`,
    "u",
  );

const GOODS: { kind: RowKind; isPlain: boolean; name: RegExp }[] = [
  { kind: "tables", isPlain: true, name: lastWord(TABLES) },
  { kind: "addons", isPlain: true, name: lastWord(EXTRAS) },
  { kind: "tickets", isPlain: true, name: lastWord([...MAIN_TICKETS, ...SMALL_TICKETS, ...OTHER_TICKETS]) },
  { kind: "tickets", isPlain: false, name: lastWord(TIMES_AND_PLACES) },
];
const LONGEST_NAME = 4;

/**
 * What a name stands for, by its last word: a family hamper is a hamper, a photo with a guest is a photo. Behind a plain
 * one a number without a currency is its price.
 */
export function goodsNamed(name: string) {
  const head = name.replace(/(?<=\S)(?: tickets?)?(?: (?:with|without|for|per)\b.*)?$/, "");
  return head.split(" ").length > LONGEST_NAME ? undefined : GOODS.find((goods) => goods.name.test(head));
}

const KIND_WORDS: [RowKind, string[]][] = [
  ["addons", ["add-on", "addon", "extra", "donation", ...EXTRAS]],
  ["tables", TABLES],
  ["tickets", ["ticket", "tier", "pass", "admission"]],
];

export const kindNamedIn = (text: string): RowKind | undefined =>
  KIND_WORDS.find(([, words]) => mentionsAny(text, words))?.[0];

export const ROW_NOUN = "(?:ticket types?|tickets?|tiers?|add-?ons?|tables?|booths?|rows?|options?|types?|pass(?:es)?)";
