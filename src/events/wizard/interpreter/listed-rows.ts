/*
 * Merges the rows that a description adds into the rows that a template suggests. The ticket
 * structure is simplified first, because the answer to its question decides which row is the main
 * one. A listed ticket then moves into that row, its price moves on to the price question if the
 * other prices depend on it, and a listed table replaces a template table in the same way. What
 * finds no such place stays an addition.
 */
import type { Translate } from "../templates/apply-template";
import { editTemplateRow } from "../templates/edits";
import type { RowAddition, TemplateEdits } from "../templates/edits";
import { chosenOption, QUESTION, rowKey, strategyQuestion, structureTickets } from "../templates/template";
import type { EventTemplate, TemplateAnswers, TemplateRow } from "../templates/template";
import { mentionsAny, normalise } from "./text";
import { MAIN_TICKETS, SMALL_TICKETS } from "./words";

interface Choice {
  answers: TemplateAnswers;
  edits: TemplateEdits;
}

const SHARE = { small: 0.1, ordinary: 0.25 };

/**
 * A first description lists the organiser's own tickets and tables. They take the place of the template's rather than
 * stand beside them, and share the capacity.
 */
export function fitListedRows(
  template: EventTemplate,
  read: Choice & { hasPrice: boolean },
  text: string,
  t: Translate,
): Choice {
  // A list of small tickets alone can't supply the main one, so it leaves the template's structure
  // as it is unless the text says "general" or "ga".
  const listed = read.edits.additions.filter((row) => row.kind === "tickets" && row.price && !isSmall(row));
  const isOwnList = listed.length > 0 || mentionsAny(text, ["general", "ga"]);
  let { answers, edits } = isOwnList ? withPlainStructure(template, read, text) : read;

  const row = mainRow(structureTickets(template, answers));
  if (row) {
    const key = rowKey("tickets", row);
    // A price already given, for the event or for this very row, wins over the list; the listed
    // ticket then stays an addition.
    const isPriced = read.hasPrice || edits.overrides[key]?.price !== undefined;
    const main = listed.find(({ name }) => mentionsAny(normalise(name), MAIN_TICKETS)) ?? listed[0];
    if (main && !isPriced) edits = replaceRow(edits, key, main);

    // Read only now, since replaceRow may just have put the listed ticket's price here.
    const price = edits.overrides[key]?.price;
    if (isAnchor(row) && price !== undefined && !read.hasPrice) {
      // The main ticket's price is the one that the others follow.
      answers = { ...answers, [QUESTION.price]: price };
      edits = editTemplateRow(edits, key, { price: "" });
    } else if (row.price === 0 && read.hasPrice && Number(answers[QUESTION.price]) > 0) {
      // A template for free events, and a description that names a price.
      const name = t("wizard.templates.rows.generalAdmission");
      edits = editTemplateRow(edits, key, { name, price: answers[QUESTION.price] });
    }
  }

  const ownTable = edits.additions.find(({ kind }) => kind === "tables");
  // The first table without an edit, so that one the description has already changed isn't
  // overwritten.
  const tableKey = template.tables.map((table) => rowKey("tables", table)).find((key) => !edits.overrides[key]);
  if (ownTable && tableKey) edits = replaceRow(edits, tableKey, ownTable);

  return { answers, edits: { ...edits, additions: edits.additions.map(withShare) } };
}

const isSmall = ({ name }: RowAddition) => mentionsAny(normalise(name), SMALL_TICKETS);

const isAnchor = ({ price }: TemplateRow) => typeof price === "object" && price.timesAnchor === 1;

const mainRow = (tickets: readonly TemplateRow[]) => tickets.find(isAnchor) ?? tickets[0];

/** Without the early birds and releases that the template suggests, unless the description speaks of them too. */
function withPlainStructure(template: EventTemplate, choice: Choice, text: string): Choice {
  const strategy = strategyQuestion(template);
  const chosen = strategy && chosenOption(strategy, choice.answers);
  const isNamed = (row: TemplateRow) => rowKey("tickets", row) in choice.edits.overrides;
  const sideRows = (tickets: TemplateRow[] = []) => tickets.filter((row) => row !== mainRow(tickets));
  // Words for the structure, or an edit to one of its side rows, show that it is wanted; removing
  // those rows would lose what was said.
  if (!chosen || mentionsAny(text, chosen.keywords ?? []) || sideRows(chosen.tickets).some(isNamed)) return choice;

  // The sort is stable and the chosen option comes first, so it wins a tie: with side rows of 2, 0
  // and 0, the first option with 0 is taken.
  const plain =
    [chosen, ...strategy.options].toSorted((a, b) => sideRows(a.tickets).length - sideRows(b.tickets).length)[0] ??
    chosen;
  return {
    answers: { ...choice.answers, [strategy.id]: plain.id },
    edits: sideRows(plain.tickets).reduce(
      (edits, row) => editTemplateRow(edits, rowKey("tickets", row), { removed: true }),
      choice.edits,
    ),
  };
}

function replaceRow(edits: TemplateEdits, key: string, addition: RowAddition): TemplateEdits {
  // Compared by identity, so the addition must be the very object from the list; a copy would stay
  // there and be sold twice.
  const additions = edits.additions.filter((other) => other !== addition);
  return editTemplateRow({ ...edits, additions }, key, addition);
}

function withShare(row: RowAddition): RowAddition {
  if (row.kind !== "tickets" || row.price === undefined || row.quantity) return row;
  return { ...row, capacityShare: isSmall(row) ? SHARE.small : SHARE.ordinary };
}
