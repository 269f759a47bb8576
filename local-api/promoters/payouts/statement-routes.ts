/*
 * Lists, shows, cancels and makes the statements by which a brand pays its promoters. An order for
 * statements becomes a request that is worked off in rounds on the world's clock, and a client
 * follows it by its id. Each round takes entries that are free and signed off and puts them on one
 * statement per person and currency. A statement's state lies in its steps, so a cancellation adds
 * a step and removes nothing. The checks of version and reason also serve the sign-off routes.
 */
import type { Context } from "hono";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import { userOf, type Api } from "../../api.ts";
import { paged, pageOf, searchIn } from "../../paging.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { may } from "../../rights.ts";
import { groupBy } from "../../rows.ts";
import { table } from "../../table.ts";
import { toEntryAnswer } from "../commission/ledger.ts";
import { madeBy, OF_TENANT, promoterOf } from "../commission/people.ts";
import { isSignedOff } from "./sign-offs.ts";
import { amountOf, freeEntriesOf, payoutsBrandFor, statementNotFound, statements, statusOf } from "./statements.ts";
import { toStatementAnswer, toStatementLines, toStatementRow, type StatementRow } from "./statements.ts";

const MOST_PEOPLE = 500;
const MOST_EVENTS = 50;
/** A request is worked off in so many rounds at most, with a pause between them. */
const ROUNDS = 8;
const PAUSE_MS = 400;

/**
 * An absent currency or an empty list of events sets no limit. The people must be named.
 */
interface Order {
  customer_ids?: (string | number)[];
  currency?: string | null;
  event_ids?: string[];
}

/**
 * The number done counts people, not statements: one person can get two statements in two
 * currencies, or be skipped, and still counts once.
 */
interface RequestRow {
  id: string;
  brand_id: string;
  state: "running" | "done" | "stopped";
  payees: number;
  done: number;
  statements: ReturnType<typeof toStatementRow>[];
  skipped: { customer_id: string; name: string; currency?: string; reason: string }[];
}

const requests = table<RequestRow>();

/**
 * Strict, so a missing version or the string "1" is refused. The refusal carries the present data,
 * from which the client can start again.
 */
export function checkVersion(expected: unknown, data: { version: number }): void {
  if (expected !== data.version) throw new Refusal(409, "Somebody else has changed this", { data });
}

/**
 * The length is taken after trimming. A null becomes the text "null", which is too short as well.
 */
export function reasonOf({ reason = "" }: { reason?: string }): string {
  if (String(reason).trim().length < 10) throw new Refusal(422, "Give a reason", { code: "reason_required" });
  return String(reason).trim();
}

export function addStatementRoutes({ app, world }: Api): void {
  const ONE = `${OF_TENANT}/statements/:statementId`;

  // A statement of another brand is refused just like one that doesn't exist.
  function statementFor(c: Context): StatementRow {
    const brand = payoutsBrandFor(c);
    const row = statements(world).find(c.req.param("statementId"));
    if (row?.brandId !== brand.id) throw statementNotFound();
    return row;
  }

  app.get(`${OF_TENANT}/statements`, (c) => {
    const brand = payoutsBrandFor(c);
    const query = c.req.query();
    const rows = statements(world)
      .all((row) => row.brandId === brand.id && (!query.status || query.status === statusOf(row)))
      .map((row) => toStatementRow(world, row))
      .reverse();
    const found = searchIn(rows, query, ({ id, person, invoice_number }) => [
      `#${id}`,
      person.name,
      person.email,
      invoice_number,
    ]);
    return c.json(paged.meta(pageOf(found, query)));
  });

  app.get(ONE, (c) => c.json({ data: toStatementAnswer(world, statementFor(c)) }));

  app.get(`${ONE}/lines`, (c) => c.json(paged.meta(pageOf(toStatementLines(world, statementFor(c)), c.req.query()))));

  app.get(`${ONE}/lines/:lineId/entries`, (c) => {
    // A line stands for one event, so its id is the event's. The filter makes a new array, and
    // reversing that leaves the statement's own entries in order.
    const entries = statementFor(c).entries.filter(({ eventId }) => eventId === c.req.param("lineId"));
    const page = pageOf(entries.reverse(), c.req.query());
    return c.json(paged.meta({ ...page, rows: page.rows.map((entry) => toEntryAnswer(world, entry)) }));
  });

  app.post(`${ONE}/cancel`, async (c) => {
    const row = statementFor(c);
    const sent = await readAttributes<{ expected_version: number; reason: string }>(c);
    const data = oncePerRequestKey(c, world, () => {
      checkVersion(sent.expected_version, toStatementAnswer(world, row));
      if (statusOf(row) !== "open") throw new Refusal(409, "It isn't open", { code: "statement_not_open" });
      // The reason is checked while the step is being built, so a refusal leaves the steps
      // untouched.
      row.steps.push({ to: "cancelled", ...madeBy(c), reason: reasonOf(sent) });
      return toStatementAnswer(world, row);
    });
    return c.json({ data });
  });

  function start(c: Context, { customer_ids = [], currency, event_ids = [] }: Order): RequestRow {
    const brand = payoutsBrandFor(c);
    // Taken now, because later rounds run from the clock and not within this request.
    const [user, { by }] = [userOf(c, world), madeBy(c)];
    // The ids 3 and "3" become one person, and the limit below counts people after this.
    const people = [...new Set(customer_ids.map(String))];
    refuseFields({
      customer_ids: (!people.length || people.length > MOST_PEOPLE) && `Choose 1 to ${MOST_PEOPLE} people`,
      event_ids: event_ids.length > MOST_EVENTS && `Choose ${MOST_EVENTS} events or fewer`,
    });
    const progress = { payees: people.length, done: 0, statements: [], skipped: [] };
    const request = requests(world).create({ brand_id: brand.id, state: "running", ...progress });

    function work(): void {
      // Asked again in each round. If the user has lost the right in between, the rest is dropped,
      // but statements already made remain.
      if (!may(world, user, "brand.manage", brand.id)) return void (request.state = "stopped");
      // Read anew in each round, because entries may be billed, refunded or reopened during a
      // pause.
      const ready = freeEntriesOf(world, brand)
        .filter((entry) => isSignedOff(world, entry) && (!event_ids.length || event_ids.includes(entry.eventId)))
        .filter((entry) => !currency || entry.currency === currency);
      const byPerson = groupBy(ready, ({ customerId }) => customerId);
      // The size comes from the fixed total, not from those left, or the rounds would shrink and
      // multiply. For 500 people it is 63, which makes seven full rounds and a last one of 59. The
      // splice removes whoever is being handled.
      for (const customerId of people.splice(0, Math.ceil(request.payees / ROUNDS))) {
        const person = promoterOf(world, customerId);
        const own = groupBy(byPerson.get(customerId) ?? [], (entry) => entry.currency);
        if (!own.size) request.skipped.push({ ...person, reason: "nothing_ready" });
        for (const [code, entries] of own) {
          // Refunds can outweigh commission. Such entries stay free and count against a later
          // statement.
          if (amountOf(entries) <= 0) request.skipped.push({ ...person, currency: code, reason: "nothing_owed" });
          else {
            const steps = [{ to: "open" as const, at: +world.now(), by }];
            // One above the last row's id, or 7001 in an empty table. This relies on the last row
            // having the highest id.
            const id = String(Number(statements(world).all().at(-1)?.id ?? 7000) + 1);
            const row = statements(world).add({ id, brandId: brand.id, customerId, currency: code, entries, steps });
            request.statements.push(toStatementRow(world, row));
          }
        }
        request.done++;
      }
      if (people.length) world.clock.after(PAUSE_MS, work);
      else request.state = "done";
    }
    // The first round runs before the answer, so an order for one person is already done in it.
    work();
    return request;
  }

  app.post(`${OF_TENANT}/statement-requests`, async (c) => {
    // Called for its refusal alone, before the body is read.
    payoutsBrandFor(c);
    const sent = await readAttributes<Order>(c);
    // The body goes along because it can carry a request_id, by which a repeated order finds the
    // first request instead of billing again.
    return c.json({ data: oncePerRequestKey(c, world, () => start(c, sent), sent) }, 202);
  });

  app.get(`${OF_TENANT}/statement-requests/:requestId`, (c) => {
    const brand = payoutsBrandFor(c);
    const data = requests(world).find(c.req.param("requestId"));
    if (data?.brand_id !== brand.id) throw new Refusal(404, "There is no such request");
    return c.json({ data });
  });
}
