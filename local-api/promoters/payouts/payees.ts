// What a brand owes: each entry of the commission ledger is in exactly one of a payee's sums.
import type { Api } from "../../api.ts";
import { paged, pageOf, searchIn } from "../../paging.ts";
import { groupBy, sum } from "../../rows.ts";
import { toIsoOrNull } from "../../times.ts";
import type { World } from "../../world.ts";
import { entriesOf, exponentOf, lastEntryId, type Entry } from "../commission/ledger.ts";
import { OF_TENANT, promoterOf } from "../commission/people.ts";
import type { Tenant } from "../commission/settings.ts";
import { displayOf, payees, reviewOf } from "../payee/payees.ts";
import { isSignedOff, signOffs } from "./sign-offs.ts";
import {
  amountOf,
  freeEntriesOf,
  liveStatementsOf,
  payoutsBrandFor,
  statements,
  statusOf,
  totalOf,
} from "./statements.ts";

/**
 * A payee is a person in one currency, so somebody who is owed pounds and euros has two rows.
 */
const keyOf = ({ customerId, currency }: Pick<Entry, "customerId" | "currency">) => `${customerId} ${currency}`;

/**
 * The ledger's entries decide who is listed. Statements and free entries are only joined to them
 * by key, and a payee without either gets zero sums.
 */
function payeesOf(world: World, brand: Tenant) {
  const byPayee = groupBy(liveStatementsOf(world, brand.id), keyOf);
  const freeByPayee = groupBy(freeEntriesOf(world, brand), keyOf);
  return [...groupBy(entriesOf(world, brand), keyOf)].map(([key, entries]) => {
    const { customerId, currency } = entries[0]!;
    const own = byPayee.get(key) ?? [];
    const free = freeByPayee.get(key) ?? [];
    const having = (status: string) => own.filter((row) => statusOf(row) === status);
    const total = (status: string) => sum(having(status), totalOf);
    // Several statements can be open at once. The sum open_minor counts them all, while
    // open_statement describes the last one.
    const open = having("open").at(-1);
    // The lowest entry id serves as payee_id: entries 14, 9 and 22 give 9. It holds as long as
    // later entries get higher ids.
    return {
      payee_id: entries.reduce((first, { id }) => Math.min(first, id), Infinity),
      ...promoterOf(world, customerId),
      currency,
      exponent: exponentOf(currency),
      ready_minor: amountOf(free.filter((entry) => isSignedOff(world, entry))),
      waiting_minor: amountOf(free.filter((entry) => !isSignedOff(world, entry))),
      open_minor: total("open"),
      payable_minor: total("approved"),
      paid_minor: total("paid"),
      open_statement: open && { id: Number(open.id), commission_minor: amountOf(open.entries) },
      approved_statements: having("approved").length,
      last_paid_at: toIsoOrNull(having("paid").at(-1)?.payment?.at),
    };
  });
}

/**
 * Joined to the rows of the shown page only, so neither filter nor sort can use these fields. A
 * person without saved billing details counts as "missing".
 */
function detailsOf(world: World, brandId: string, customerId: string, currency: string) {
  const review = reviewOf(world, brandId, customerId, currency);
  return {
    billing_details: payees(world).find(customerId)?.billing ? "complete" : "missing",
    bank_details: review && { status: review.outcome ?? "waiting", display: displayOf(review.details) },
  };
}

const SUMS = ["waiting", "ready", "open", "payable", "paid"] as const;
/**
 * An unknown name gives undefined and is ignored like an absent one, so just the five names above
 * reach the lookup of a row's sum.
 */
const sumNamed = (name: string | undefined) => SUMS.find((one) => one === name);

export function addPayeeListRoutes({ app, world }: Api): void {
  app.get(`${OF_TENANT}/payees`, (c) => {
    const query = c.req.query();
    const [filter, sort] = [sumNamed(query.filter), sumNamed(query.sort)];
    const brand = payoutsBrandFor(c);
    // The filter drops sums of zero and below. Equal sums give 0, which falls through to the name,
    // as does a missing sort.
    const rows = payeesOf(world, brand)
      .filter((row) => (!query.currency || row.currency === query.currency) && (!filter || row[`${filter}_minor`] > 0))
      .sort((a, b) => (sort && a[`${sort}_minor`] - b[`${sort}_minor`]) || a.name.localeCompare(b.name));
    // Turns the whole order round, so names within equal sums run from Z to A.
    if (query.direction === "desc") rows.reverse();
    const page = pageOf(
      searchIn(rows, query, ({ name, email }) => [name, email]),
      query,
    );
    const shown = page.rows.map((row) => ({ ...row, ...detailsOf(world, brand.id, row.customer_id, row.currency) }));
    // Counts the steps of all brands' statements and sign-offs. Each move adds a step, so a
    // changed number tells a client that its figures may be old: statements with 1 and 3 steps and
    // a sign-off with 1 give 5.
    const journal = sum([...statements(world).all(), ...signOffs(world).all()], ({ steps }) => steps.length);
    const as_of = { entry_id: lastEntryId(world), journal_entry_id: journal };
    return c.json({ ...paged.meta({ ...page, rows: shown }), as_of });
  });
}
