import { capitalised } from "@/kit/values/capitalised";
import type { Translate } from "../templates/apply-template";
import { additionKey, editTemplateRow } from "../templates/edits";
import { addedRows, chosenOption, ON, QUESTION, rowKey } from "../templates/template";
import { strategyQuestion, structureTickets } from "../templates/template";
import type { EventTemplate, RowKind, TemplateAnswers, TemplateRow } from "../templates/template";
import { IS_EXTRA, type Offer, type PriceList } from "./price-list";
import { markedPrice } from "./amounts";
import { fillRoom, isAnchor, mainTicket, type Choice } from "./room";
import { asTyped, cutPhrase, mentions, mentionsAny, normalise, wordsOf } from "./text";
import { isNotASetting, isNotForSale, MAIN_TICKETS, ROW_ALIASES, SMALL_TICKETS } from "./words";

interface FirstReading extends Choice {
  /** The questions that the description answers, by id. */
  answered: ReadonlySet<string>;
}

/** What the description leaves to a guess. */
export interface Unsaid {
  /** How many people come. */
  capacity: boolean;
  /** How many there are of each kind of ticket. */
  quantities: boolean;
  /** The rows whose prices it doesn't say. */
  prices: string[];
}

const SHARE = { small: 0.1, ordinary: 0.25 };

/** Puts what a description sells in the place of what the template suggests. */
export function sellOffers(
  template: EventTemplate,
  read: FirstReading,
  list: PriceList,
  message: string,
  t: Translate,
): Choice & { unread: string[]; unsaid: Unsaid } {
  const { offers: priced, unread } = withDeposits(template, list);
  const offers = withEntry(priced, mainTicket(template, read.answers), t);
  const isUnclear = unread.length > 0;
  const isPriceList = offers.some(({ kind }) => kind !== "addons");
  const answers: Record<string, string> = {
    ...read.answers,
    ...(isPriceList && structureFor(template, read, offers)),
  };
  const main = mainTicket(template, answers);
  const suggestions = suggestionsOf(template, answers, t);
  const places = placeOffers(offers, suggestions, main, list.unread);
  const mainOffer = offers.find((offer) => places.get(offer)?.row === main);

  const stated = offers.reduce((sum, { quantity = 0, seats = 1 }) => sum + quantity * Number(seats), 0);
  if (mainOffer?.quantity && !read.answered.has(QUESTION.capacity)) answers[QUESTION.capacity] = String(stated);
  const left = 1 - stated / Number(answers[QUESTION.capacity]);

  let { edits } = read;
  let keyToFill = mainOffer?.quantity ? "" : undefined;
  for (const offer of offers) {
    const { kind, seats, text } = offer;
    const suggestion = places.get(offer);
    const isFreeRow = suggestion?.row.price === 0 && offer.price > 0;
    const name =
      capitalised(asTyped(offer.name, message)) || (isFreeRow && t("wizard.templates.rows.generalAdmission"));
    const isShared = left > 0 && (kind === "tickets" || (kind === "tables" && !!suggestion));
    const quantity = offer.quantity === undefined ? (isShared ? undefined : "") : String(offer.quantity);
    const figures = {
      price: String(offer.price),
      ...(name && { name }),
      ...(quantity !== undefined && { quantity }),
      ...(seats && { seats }),
    };

    if (keyToFill === "" && kind === "tickets" && quantity === undefined && !isSmall(offer))
      keyToFill = suggestion?.key ?? additionKey(edits.additions.length);
    if (suggestion) {
      edits = editTemplateRow(edits, suggestion.key, figures, { keepBlank: true });
      if (suggestion.extraId) answers[suggestion.extraId] = ON;
    } else if (name && !edits.additions.some((other) => other.kind === kind && other.name === name)) {
      const capacityShare = quantity === undefined ? left * (isSmall(offer) ? SHARE.small : SHARE.ordinary) : undefined;
      edits = { ...edits, additions: [...edits.additions, { kind, ...figures, name, capacityShare }] };
    } else unread.push(text);
  }
  if (mainOffer && main && isAnchor(main)) {
    // The other prices follow from it.
    answers[QUESTION.price] = String(mainOffer.price);
    edits = editTemplateRow(edits, rowKey("tickets", main), { price: "" });
  }
  // "VIP £90" alone leaves open what the others pay.
  const isRestOpen = !mainOffer && left > 0 && offers.some(({ kind }) => kind === "tickets");
  // An amount that isn't understood may be what a ticket costs.
  if (isRestOpen || (!isPriceList && isUnclear)) {
    answers[QUESTION.price] = "";
    if (main?.price === 0) edits = editTemplateRow(edits, rowKey("tickets", main), { price: "" }, { keepBlank: true });
  }

  const sold = [...places.values()];
  const isAsked = ({ names, extraId, row }: Suggestion) =>
    (isRestOpen && row === main) ||
    (extraId ? answers[extraId] === ON : !isPriceList || list.prose.some((piece) => mentionsAny(piece, names)));
  const unsold = suggestions.filter((suggestion) => !sold.includes(suggestion));
  for (const { key } of unsold.filter((suggestion) => !suggestion.extraId && !isAsked(suggestion)))
    edits = editTemplateRow(edits, key, { removed: true });

  const uncounted = offers.filter(
    ({ kind, quantity, text }) => kind !== "addons" && quantity === undefined && !unread.includes(text),
  );
  const unsaid = {
    capacity: !mainOffer?.quantity && !read.answered.has(QUESTION.capacity),
    quantities: uncounted.length > 1,
    prices: unsold.filter(isAsked).map(({ row }) => row.name ?? t(row.nameKey)),
  };
  return { answers, edits: fillRoom(template, { answers, edits }, keyToFill), unread, unsaid };
}

/** "We charge a £10 deposit" is a ticket's price where the template sells places for a deposit. */
function withDeposits(template: EventTemplate, { offers, payments, unread }: PriceList) {
  const structures = strategyQuestion(template)?.options ?? [];
  const isTicket = ({ text }: Offer) =>
    structures.some(({ keywords = [] }) => mentionsAny(text, keywords.filter(isNotForSale)));
  const deposits = payments.filter(isTicket).map((payment) => ({ ...payment, name: "" }));
  const others = payments.filter((payment) => !isTicket(payment)).map(({ text }) => text);
  return { offers: [...offers, ...deposits], unread: [...unread, ...others] };
}

/** At a dinner, "dinner £35" is what a seat costs, unless something else lets people in. */
function withEntry(offers: Offer[], main: TemplateRow | undefined, t: Translate): Offer[] {
  if (!main || offers.some((offer) => offer.kind === "tickets" && !isSmall(offer))) return offers;
  const mainName = normalise(main.name ?? t(main.nameKey));
  const entry = offers.find(
    ({ kind, name, text }) =>
      kind === "addons" && !IS_EXTRA.test(text) && mentions(mainName, wordsOf(name).at(-1) ?? name),
  );
  return offers.map((offer) => (offer === entry ? { ...offer, name: "", kind: "tickets" } : offer));
}

const isSmall = ({ name }: Offer) => mentionsAny(name, SMALL_TICKETS);

/** The ticket structure that the offers speak of, else the one with the fewest tickets. */
function structureFor(template: EventTemplate, { answered }: FirstReading, offers: Offer[]): TemplateAnswers {
  const strategy = strategyQuestion(template);
  if (!strategy || answered.has(strategy.id)) return {};
  const named = strategy.options.find(({ keywords = [] }) => offers.some(({ text }) => mentionsAny(text, keywords)));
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
    const aliases = ROW_ALIASES[row.nameKey.split(".").at(-1) ?? ""] ?? [];
    const names = [normalise(row.name ?? t(row.nameKey)), ...aliases, ...keywords];
    return { key: rowKey(kind, row), kind, row, names, extraId };
  };
  return [
    ...structureTickets(template, answers).map((row) => suggest("tickets", row)),
    ...template.tables.map((row) => suggest("tables", row, ["table"])),
    ...template.questions.flatMap((question) => {
      const isExtra = question.kind === "toggle";
      const option = isExtra ? question.options[0] : chosenOption(question, answers);
      return option
        ? addedRows(option).map((row) => suggest(...row, option.keywords, isExtra ? question.id : undefined))
        : [];
    }),
  ];
}

/** Finds the rows that the offers stand for. What most people buy takes the main ticket's place. */
function placeOffers(offers: Offer[], suggestions: Suggestion[], main: TemplateRow | undefined, unread: string[]) {
  const places = new Map<Offer, Suggestion>();
  const place = (offer: Offer | undefined, isMeant: (suggestion: Suggestion) => boolean) => {
    const taken = [...places.values()];
    const found = suggestions.find((suggestion) => isMeant(suggestion) && !taken.includes(suggestion));
    if (offer && found && !places.has(offer)) places.set(offer, found);
  };
  const isSame = (name: string, other: string) => name !== "" && cutPhrase(name, other).trim() === "";
  for (const offer of offers)
    place(offer, ({ kind, names }) => kind === offer.kind && names.some((name) => isSame(offer.name, name)));

  const tickets = offers.filter((offer) => offer.kind === "tickets" && !places.has(offer));
  place(
    tickets.find(({ name, price }) => name === "" && price === 0),
    ({ row }) => row.price === 0,
  );
  // Beside "sprint £45, olympic £65" a relay team isn't what most people buy.
  const isOneOfMany = tickets.length === 1 && unread.some((piece) => markedPrice(piece) && !isNotASetting(piece));
  const mostBought =
    tickets.find(({ name }) => name === "") ??
    tickets.find(({ name, text }) => text.includes(`per ${name}`)) ??
    tickets.find((offer) => mentionsAny(offer.name, MAIN_TICKETS) && !isSmall(offer)) ??
    tickets.find((offer) => !isSmall(offer) && !isOneOfMany);
  place(mostBought, ({ row }) => row === main);
  const ownTable = offers.find((offer) => offer.kind === "tables" && !places.has(offer));
  place(ownTable, ({ kind, extraId }) => kind === "tables" && !extraId);
  return places;
}
