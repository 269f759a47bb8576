/*
 * Keeps each brand's contract templates and the routes to read, add and edit them. A brand begins
 * with one template for each kind in STARTERS, and adding another starts from the same texts. The
 * clauses hold placeholders such as {{fee}}, to be filled in when a contract is drafted;
 * placeholdersIn finds those still open, and a contract with one left can't be sent.
 */
import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { addResource } from "../resource.ts";
import { table } from "../table.ts";
import type { World } from "../world.ts";

export interface Clause {
  /**
   * Contracts go by this and not by the title: a "fee" clause follows the fee, a "deposit" one
   * keeps its days, and "show" and "talk" name the full run of days.
   */
  key: string;
  title: string;
  /** What stands in double braces comes from each agreement. */
  body: string;
}

interface ContractTemplateRow {
  id: string;
  brandId: string;
  name: string;
  /** "performer", "speaker", "trader" or "supplier". */
  kind: string;
  clauses: Clause[];
  version: number;
}

const clause = (key: string, title: string, body: string): Clause => ({ key, title, body });

const cancellation = clause(
  "cancellation",
  "Cancellation",
  "Either side may cancel in writing until 30 days before the show. After that, whoever cancels pays the other's costs.",
);

const DEPOSIT = "A deposit of 50% of the fee is due 30 days before the show, and the rest on the day of the show.";

/**
 * The order matters, as the place of a kind goes into its template's id: for brand "3", performer
 * gets "31" and supplier "34".
 */
const STARTERS: Record<string, Clause[]> = {
  performer: [
    clause("show", "The show", "{{counterparty}} performs at {{event_name}} on {{show_date}}."),
    clause("fee", "Fee", "The organiser pays {{fee}}."),
    clause("deposit", "Deposit", DEPOSIT),
    clause(
      "rider",
      "Riders",
      "The organiser provides what the riders ask for, as both sides have agreed in the advance.",
    ),
    cancellation,
  ],
  speaker: [
    clause("talk", "The talk", "{{counterparty}} speaks at {{event_name}} on {{show_date}}."),
    clause("fee", "Fee", "The organiser pays {{fee}} within 14 days of the event."),
    cancellation,
  ],
  trader: [
    clause("pitch", "The pitch", "{{counterparty}} trades at {{event_name}} on {{show_date}}."),
    clause("fee", "Pitch fee", "The trader pays {{fee}} before the event."),
    clause("insurance", "Insurance", "The trader has public liability insurance, and shows it before setting up."),
    cancellation,
  ],
  supplier: [
    clause("work", "The work", "{{counterparty}} supplies {{event_name}} on {{show_date}}, as ordered."),
    clause("payment", "Payment", "The organiser pays each invoice that matches its order within 30 days."),
    cancellation,
  ],
};

/**
 * Gives out the array in STARTERS itself and no copy, so clauses have to be replaced and not
 * changed in place.
 */
const starter = (kind: string) => ({ name: `Standard ${kind} agreement`, kind, clauses: STARTERS[kind]! });

/** Each brand's usual terms. */
export const contractTemplates = table<ContractTemplateRow>(({ brands }) =>
  brands.all().flatMap(({ id: brandId }) =>
    Object.keys(STARTERS).map((kind, place) => ({
      id: `${brandId}${place + 1}`,
      brandId,
      version: 1,
      ...starter(kind),
    })),
  ),
);

export const templatesAt = (world: World, eventId: string): ContractTemplateRow[] => {
  // An event that isn't found has no brandId, which matches no template, so the list is empty.
  const brandId = world.events.find(eventId)?.ownerId;
  return contractTemplates(world).all((template) => template.brandId === brandId);
};

/** "deposit" beside "deposit_cents" and the like: whatever a text asks for in double braces. */
export const placeholdersIn = (clauses: Clause[]): string[] => [
  ...new Set(clauses.flatMap(({ body }) => [...body.matchAll(/{{(\w+)}}/g)].map(([, name = ""]) => name))),
];

/** The brand's own, or with a `starter`'s kind a new one in plain English. */
export const addContractTemplateRoutes = (api: Api) =>
  addResource(api, {
    path: "brand/:brandId/contract-templates",
    table: contractTemplates,
    may: { read: "brand.view", write: "brand.manage" },
    version: "version",
    fields: { name: "", clauses: [] as Clause[] },
    // A new template takes its name and clauses from the starter, so only the starter is checked.
    // A change needs a name and at least one clause, none of them blank.
    check({ name, clauses }, { before, sent }) {
      if (!before && STARTERS[String(sent.starter)]) return {};
      if (!before) throw new Refusal(422, "There is no such starter");
      return {
        name: !name.trim() && "Required",
        clauses: (!clauses.length || clauses.some(({ body }) => !body.trim())) && "Each clause needs a text",
      };
    },
    onCreate: (_, { sent }) => starter(String(sent.starter)),
  });
