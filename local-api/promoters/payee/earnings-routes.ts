// What the signed-in promoter has earned, and the statements that were made of it.
import type { Context } from "hono";
import { Refusal } from "../../answers.ts";
import { userOf, type Api } from "../../api.ts";
import { paged, pageOf } from "../../paging.ts";
import { eventFor } from "../../rights.ts";
import { toEventAnswers, toPersonAnswer } from "../commission/answers.ts";
import { entriesOf, toEntryAnswer } from "../commission/ledger.ts";
import { COMMISSION } from "../commission/people.ts";
import { isSignedOff } from "../payouts/sign-offs.ts";
import { amountOf, freeEntriesOf, statementNotFound, statements } from "../payouts/statements.ts";
import { toStatementAnswer, toStatementLines, toStatementRow } from "../payouts/statements.ts";

const ME = `${COMMISSION}/me`;

export function addMyEarningsRoutes({ app, world }: Api): void {
  const myId = (c: Context) => userOf(c, world).id;

  function answerPage<Row>(c: Context, rows: Row[], show: (row: Row) => unknown = (row) => row) {
    // Rows are cut to the page before `show` runs, so costly answers are worked out for the
    // visible rows alone.
    const page = pageOf(rows, c.req.query(), 25);
    return c.json(paged.meta({ ...page, rows: page.rows.map(show) }));
  }

  // Somebody who has since been given another role still sees what they earned.
  function myEvent(c: Context) {
    const { id, ownerId } = eventFor(c, "event.view");
    // The switch belongs to the brand that owns the event, so the event has to be found first.
    if (!world.brands.find(ownerId)?.flagEnablePromoterCommission)
      throw new Refusal(403, "Commission isn't switched on for this brand", { code: "not_available" });
    return { scope: "event", id } as const;
  }

  function myStatements(c: Context) {
    const id = myId(c);
    // Statements of a brand whose payouts are switched off disappear from the list, and through
    // `myStatement` from the single routes too.
    return statements(world).all(
      (row) => row.customerId === id && !!world.brands.find(row.brandId)?.flagEnablePromoterPayouts,
    );
  }

  function myStatement(c: Context) {
    // Searching one's own statements makes somebody else's id look the same as an unknown one.
    const row = myStatements(c).find(({ id }) => id === c.req.param("statementId"));
    if (!row) throw statementNotFound();
    return row;
  }

  app.get(`${ME}/events`, (c) => {
    const me = myId(c);
    const brands = world.brands.all((brand) => !!brand.flagEnablePromoterCommission);
    // Entries are gathered brand by brand, so an event shows up because something was earned
    // there, whatever the person's role is now.
    const entries = brands.flatMap(({ id }) => entriesOf(world, { scope: "brand", id }, me));
    const unpaidAt = (id: string) =>
      freeEntriesOf(world, { scope: "event", id }).filter(({ customerId }) => customerId === me);
    // Ready means that the entries which are signed off and not yet on a statement come to more
    // than zero. Earned but unsigned commission doesn't count, and neither does what a statement
    // has already taken up.
    return answerPage(c, toEventAnswers(world, entries), (row) => ({
      ...row,
      ready_to_pay: amountOf(unpaidAt(row.event_id).filter((entry) => isSignedOff(world, entry))) > 0,
    }));
  });

  app.get(`${ME}/events/:id`, (c) => {
    // The fields are named one by one, so that anything added to the brand's view of a person
    // doesn't reach the promoter unnoticed.
    const { person, commission, totals, not_earned } = toPersonAnswer(world, myEvent(c), myId(c));
    return c.json({ data: { person, commission, totals, not_earned } });
  });

  app.get(`${ME}/events/:id/entries`, (c) => {
    // Newest first. The id settles entries made at the same moment, which keeps the order steady
    // from page to page.
    const entries = entriesOf(world, myEvent(c), myId(c)).toSorted((a, b) => b.createdAt - a.createdAt || b.id - a.id);
    return answerPage(c, entries, (entry) => toEntryAnswer(world, entry));
  });

  app.get(`${ME}/payouts`, (c) => {
    // Sorted by the first step, so later steps don't move a statement. Each one needs at least one
    // step, or this throws.
    const rows = myStatements(c).toSorted((a, b) => b.steps[0]!.at - a.steps[0]!.at);
    return answerPage(c, rows, (row) => toStatementRow(world, row));
  });
  app.get(`${ME}/payouts/:statementId`, (c) =>
    c.json({ data: toStatementAnswer(world, myStatement(c), { isMine: true }) }),
  );
  app.get(`${ME}/payouts/:statementId/lines`, (c) => answerPage(c, toStatementLines(world, myStatement(c))));
}
