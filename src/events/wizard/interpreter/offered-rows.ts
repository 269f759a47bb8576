/*
 * Turns priced offers into answers and row edits for a template, and reports what is still a
 * guess. The ticket structure is settled first, since it decides which rows exist; offers are then
 * matched to rows, one to each at most. Their counts may set the capacity, matched offers fill in
 * their rows, and the others become additions or are returned as unread. Unsold rows are removed
 * last, because that depends on which offers were placed and whether the main price is open. The
 * steps share one local copy of the answers and change it in turn, so their order matters.
 */
import { capitalised } from "@/kit/values/capitalised";
import type { Translate } from "../templates/apply-template";
import { editTemplateRow } from "../templates/edits";
import { addedRows, chosenOption, ON, QUESTION, rowKey } from "../templates/template";
import { strategyQuestion, structureTickets } from "../templates/template";
import type { EventTemplate, RowKind, TemplateAnswers, TemplateRow } from "../templates/template";
import { WEEKDAYS } from "./dates";
import type { Offer, PriceList } from "./offers";
import { fillRoom, isAnchor, mainTicket, type Choice } from "./room";
import { MAIN_TICKETS, SMALL_TICKETS } from "./goods";
import { normalise } from "./normalise";
import { ROW_ALIASES } from "./rows";
import { asTyped, cutPhrase, mentionsAny } from "./text";

interface FirstReading extends Choice {
  /** The questions that the description answers, by id. */
  answered: ReadonlySet<string>;
}

/** What the description leaves to a guess: how many come, for how long, with which tickets, and what some rows cost. */
export interface Unsaid {
  capacity: boolean;
  days: boolean;
  quantities: boolean;
  /**
   * Display names of the rows that stay without an offer of their own.
   */
  prices: string[];
}

const SHARE = { small: 0.1, ordinary: 0.25 };

/** Puts what a description sells in the place of what the template suggests. */
export function sellOffers(
  template: EventTemplate,
  read: FirstReading,
  { offers, prose, unread: unreadPrices }: PriceList,
  message: string,
  t: Translate,
): Choice & { unread: string[]; unsaid: Unsaid } {
  const unread = [...unreadPrices];
  // Add-ons alone don't count: where only parking has a price, the template keeps its structure
  // and its tickets.
  const hasPrices = unreadPrices.length > 0 || offers.some(({ kind }) => kind !== "addons");
  const answers: Record<string, string> = {
    ...read.answers,
    ...(hasPrices && structureFor(template, read, offers)),
  };
  const main = mainTicket(template, answers);
  const suggestions = suggestionsOf(template, answers, t);
  const places = placeOffers(offers, suggestions, main, unread.length > 0);
  const mainOffer = offers.find((offer) => places.get(offer)?.row === main);

  // Counts people, not tickets: 12 tables of 8 and 40 single tickets make 96 + 40 = 136. An offer
  // without a quantity adds 0.
  const stated = offers.reduce((sum, { quantity = 0, seats = 1 }) => sum + Number(quantity) * Number(seats), 0);
  // With a count for the main ticket, the sum is the whole audience and may even lower the
  // template's capacity; without one it can only raise it.
  const isFuller = mainOffer?.quantity || stated > Number(answers[QUESTION.capacity]);
  if (isFuller && !read.answered.has(QUESTION.capacity)) answers[QUESTION.capacity] = String(stated);
  // The part of the room that no count has claimed: 136 of 200 leaves 0.32. At zero or below,
  // nothing is shared out.
  const left = 1 - stated / Number(answers[QUESTION.capacity]);

  let { edits } = read;
  for (const offer of offers) {
    const { kind, seats, text } = offer;
    const suggestion = places.get(offer);
    // "£12 each" is what the evening costs, too.
    const isOther = suggestion?.row.isForOneDay || (suggestion?.row.price === 0 && offer.price !== "0");
    const name = capitalised(asTyped(offer.name, message)) || (isOther && t("wizard.templates.rows.generalAdmission"));
    const isShared = left > 0 && (kind === "tickets" || (kind === "tables" && !!suggestion));
    // Undefined keeps the quantity out of the figures, so that a share can decide it; "" is passed
    // on as a blank.
    const quantity = offer.quantity ?? (isShared ? undefined : "");
    const figures = {
      price: offer.price,
      ...(name && { name }),
      ...(quantity !== undefined && { quantity }),
      ...(seats && { seats }),
    };

    if (suggestion) {
      edits = editTemplateRow(edits, suggestion.key, figures, { keepBlank: true });
      if (suggestion.extraId) answers[suggestion.extraId] = ON;
    } else if (name && !edits.additions.some((other) => other.kind === kind && other.name === name)) {
      // A share of what is left, not of the whole room: with 0.32 left, an ordinary ticket gets
      // 0.32 × 0.25 = 0.08 and a small one 0.032.
      const capacityShare = quantity === undefined ? left * (isSmall(offer) ? SHARE.small : SHARE.ordinary) : undefined;
      edits = { ...edits, additions: [...edits.additions, { kind, ...figures, name, capacityShare }] };
    } else unread.push(text);
  }
  if (mainOffer && main && isAnchor(main)) {
    // The other prices follow from it.
    answers[QUESTION.price] = mainOffer.price;
    edits = editTemplateRow(edits, rowKey("tickets", main), { price: "" });
  }
  // "VIP £90" alone leaves open what the others pay, and a price that isn't understood may be theirs.
  const isByTable = template.tables.length > 0 && offers.every(({ kind }) => kind === "tables");
  // The length check matters for a template without tables: no offers at all would otherwise open
  // the price. Where tables are all that is sold, nobody else need pay.
  const isRestOpen = !mainOffer && left > 0 && (unreadPrices.length > 0 || (offers.length > 0 && !isByTable));
  if (isRestOpen) {
    answers[QUESTION.price] = "";
    // A fixed price of 0 doesn't follow the price question, so blanking the answer alone would
    // leave the ticket free.
    if (main?.price === 0) edits = editTemplateRow(edits, rowKey("tickets", main), { price: "" }, { keepBlank: true });
  }

  const sold = [...places.values()];
  // Tells whether a row without an offer stays: the main one while its price is open, an extra's
  // while the extra is on, and others if nothing was priced or the prose mentions them.
  const isAsked = ({ names, extraId, row }: Suggestion) =>
    (isRestOpen && row === main) ||
    (extraId ? answers[extraId] === ON : !hasPrices || prose.some((piece) => mentionsAny(piece, names)));
  const unsold = suggestions.filter((suggestion) => !sold.includes(suggestion));
  for (const { key } of unsold.filter((suggestion) => !suggestion.extraId && !isAsked(suggestion)))
    edits = editTemplateRow(edits, key, { removed: true });

  // From two of these on, how the room divides between them is a guess.
  const uncounted = offers.filter(
    ({ kind, quantity, text }) => kind !== "addons" && quantity === undefined && !unread.includes(text),
  );
  const unsaid = {
    capacity: !mainOffer?.quantity && !read.answered.has(QUESTION.capacity),
    days: !read.answered.has(QUESTION.days) && (Number(answers[QUESTION.days]) > 1 || WEEKDAYS.test(message)),
    quantities: uncounted.length > 1,
    prices: unsold.filter(isAsked).map(({ row }) => row.name ?? t(row.nameKey)),
  };
  // A stated count for the main ticket stands; fillRoom runs only without one.
  return { answers, edits: mainOffer?.quantity ? edits : fillRoom(template, { answers, edits }), unread, unsaid };
}

const isSmall = ({ name }: Offer) => mentionsAny(name, SMALL_TICKETS);

/** The ticket structure that the offers speak of, else the one with the fewest tickets. */
function structureFor(template: EventTemplate, { answered }: FirstReading, offers: Offer[]): TemplateAnswers {
  const strategy = strategyQuestion(template);
  if (!strategy || answered.has(strategy.id)) return {};
  const named = strategy.options.find(({ keywords = [] }) => offers.some(({ text }) => mentionsAny(text, keywords)));
  // The sort is stable, so the earlier option wins a tie, and one without tickets counts as 0.
  const [plainest] = strategy.options.toSorted((a, b) => (a.tickets?.length ?? 0) - (b.tickets?.length ?? 0));
  const chosen = named ?? plainest;
  return chosen ? { [strategy.id]: chosen.id } : {};
}

/** A row that the template has, or that one of its extras would bring. */
interface Suggestion {
  key: string;
  kind: RowKind;
  row: TemplateRow;
  names: string[];
  extraId?: string;
}

function suggestionsOf(template: EventTemplate, answers: TemplateAnswers, t: Translate): Suggestion[] {
  const suggest = (kind: RowKind, row: TemplateRow, keywords: string[] = [], extraId?: string) => {
    // Aliases are filed under the last part of the key: "wizard.templates.rows.generalAdmission"
    // looks up "generalAdmission".
    const aliases = ROW_ALIASES[row.nameKey.split(".").at(-1) ?? ""] ?? [];
    const names = [normalise(row.name ?? t(row.nameKey)), ...aliases, ...keywords];
    return { key: rowKey(kind, row), kind, row, names, extraId };
  };
  return [
    ...structureTickets(template, answers).map((row) => suggest("tickets", row)),
    ...template.tables.map((row) => suggest("tables", row, ["table"])),
    ...template.questions.flatMap((question) => {
      const isExtra = question.kind === "toggle";
      // A toggle's rows are suggested even while it is off, so that an offer can switch it on.
      // Other questions bring only the rows of their chosen option, without an extraId, and
      // sellOffers may remove those.
      const option = isExtra ? question.options[0] : chosenOption(question, answers);
      return option
        ? addedRows(option).map((row) => (isExtra ? suggest(...row, option.keywords, question.id) : suggest(...row)))
        : [];
    }),
  ];
}

/** Finds the rows that the offers stand for. What most people buy takes the main ticket's place. */
function placeOffers(
  offers: Offer[],
  suggestions: Suggestion[],
  main: TemplateRow | undefined,
  areOthersUnread: boolean,
) {
  const places = new Map<Offer, Suggestion>();
  // Neither an offer nor a row is placed twice and earlier calls win, so the passes below must run
  // from the surest match to the loosest.
  const place = (offer: Offer | undefined, isMeant: (suggestion: Suggestion) => boolean) => {
    const taken = [...places.values()];
    const found = suggestions.find((suggestion) => isMeant(suggestion) && !taken.includes(suggestion));
    if (offer && found && !places.has(offer)) places.set(offer, found);
  };
  // The same if cutting one phrase out of the other leaves nothing. Nameless offers match no row
  // here and wait for the later passes.
  const isSame = (name: string, other: string) => name !== "" && cutPhrase(name, other).trim() === "";
  for (const offer of offers)
    place(offer, ({ kind, names }) => kind === offer.kind && names.some((name) => isSame(offer.name, name)));

  const tickets = offers.filter((offer) => offer.kind === "tickets" && !places.has(offer));
  place(
    tickets.find(({ name, price }) => name === "" && price === "0"),
    ({ row }) => row.price === 0,
  );
  // Tries a ticket without a name, then a word for the main ticket, then "per child" for one
  // called "child", then the first that isn't small. That last rule passes over a lone ticket
  // while other prices are unread, since the main price may be among them.
  const mostBought =
    tickets.find(({ name }) => name === "") ??
    tickets.find((offer) => mentionsAny(offer.name, MAIN_TICKETS) && !isSmall(offer)) ??
    tickets.find(({ name, text }) => text.includes(`per ${name}`)) ??
    tickets.find((offer) => !isSmall(offer) && !(areOthersUnread && tickets.length === 1));
  // Does nothing if an offer has already taken the main row by name.
  place(mostBought, ({ row }) => row === main);
  const ownTable = offers.find((offer) => offer.kind === "tables" && !places.has(offer));
  // Tables of extras are left out, so that an unmatched table doesn't switch an extra on.
  place(ownTable, ({ kind, extraId }) => kind === "tables" && !extraId);
  return places;
}
