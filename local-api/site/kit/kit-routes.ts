/*
 * Serves an event's kit over HTTP: loans and what becomes of them, check-out, entry in bulk,
 * drafts that ask for things back, and the item list itself. Handlers settle the caller's rights
 * and the event first, then check what was sent, and leave most changes of stock to the functions
 * of kit.ts, which work on loans, items and movements together. Check-out, bulk entry and the
 * return of many loans hand their work as a function to oncePerRequestKey, so the checks inside it
 * run with the work. Removed items are remembered per world between the collection's onRemove and
 * the restore route.
 */
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { organisations } from "../../people/organisations.ts";
import type { PersonRef } from "../../people/person-ref.ts";
import { peopleAt, personOf, workerOf } from "../../people/person.ts";
import { searchIn } from "../../paging.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor, userFor } from "../../rights.ts";
import { groupBy } from "../../rows.ts";
import { fromApiTime } from "../../times.ts";
import { addCollection, amend, enter } from "../../workspace/collection.ts";
import { openProposals, proposeToTeam } from "../../workspace/proposals.ts";
import type { World } from "../../world.ts";
import {
  availableOf,
  giveUp,
  kitItemFields,
  kitItems,
  kitLoans,
  kitMovements,
  lend,
  outOf,
  recordMovement,
  stillOutOf,
  takeBack,
  type KitItemRow,
  type KitLoanRow,
} from "../kit.ts";
import { followNewName } from "./order-routes.ts";

const refuse = (code: string, status: 409 | 422 = 422) => new Refusal(status, "This can't be done", { code });
/**
 * Text comes back trimmed. Anything else becomes null, including text of spaces only, so callers
 * need to test for one empty value.
 */
const textOrNull = (sent: unknown) => (typeof sent === "string" && sent.trim()) || null;

const CONDITIONS = ["good", "damaged", "not_in_use"];
/**
 * A condition that wasn't sent turns into the text "undefined", which isn't in the list, so it is
 * refused like any unknown one.
 */
function conditionIn({ condition }: Record<string, unknown>): string {
  if (!CONDITIONS.includes(String(condition))) throw refuse("invalid_condition");
  return String(condition);
}

/** Rows that were removed can be put back. */
const removed = new WeakMap<World, Map<string, KitItemRow>>();

/**
 * A loan to a name that was only typed in has no holder_id and so gets no address. Callers must
 * expect an empty result.
 */
const emailOf = (world: World, { holder_kind, holder_id, eventId }: KitLoanRow) =>
  holder_kind === "organisation"
    ? organisations(world).find(holder_id ?? 0)?.contact_email
    : holder_id &&
      workerOf(world, { person_kind: holder_kind as PersonRef["person_kind"], person_id: holder_id, eventId })?.email;

export function addKitRoutes(api: Api): void {
  const { app, world } = api;
  const base = "/api/event/:eventId/kit";

  app.get(`${base}/people`, (c) => {
    const { id } = eventFor(c, "event.edit");
    // The cut to 20 comes after the search, so a match far down the list is still found.
    const found = searchIn(peopleAt(world, id), c.req.query(), ({ name }) => [name]).slice(0, 20);
    return c.json({
      data: found.map(({ person_kind, person_id, name, role }) => ({ person_kind, person_id, name, role })),
    });
  });

  const { addAction: addLoanAction } = addCollection<KitLoanRow>(api, {
    path: "kit/loans",
    kind: "kit_loan",
    table: kitLoans,
    only: ["list"],
    // Loans leave the list by what is still out and not by lost_at, so a lost loan stays in view,
    // and can be written off, while pieces of it are open.
    arrange: (rows) => rows.filter((loan) => stillOutOf(loan) > 0),
    also(_, loan) {
      // The defaults keep the list working for a loan whose item is no longer found.
      const { name = "", tag = null, condition = "good" } = kitItems(world).find(loan.item_id) ?? {};
      return { item_name: name, item_tag: tag, item_condition: condition, still_out: stillOutOf(loan) };
    },
  });
  // Parts of a loan may come back one by one. With 5 lent and 2 returned, left is 3: 1 to 3 are
  // accepted, 4 and 1.5 are refused. Nothing left is tested first, so a second return gets the 409
  // and not a complaint about its quantity.
  addLoanAction("return", (loan, { user, sent }) => {
    const left = stillOutOf(loan);
    const quantity = Number(sent.quantity);
    if (!left) throw refuse("already_returned", 409);
    if (!(Number.isInteger(quantity) && quantity >= 1 && quantity <= left)) throw refuse("invalid_return_quantity");
    takeBack(world, loan, quantity, { by: user, condition: conditionIn(sent) });
  });
  // Gives up all that is still out in one go; there is no partial loss here. Once lost_at is set,
  // a second report is refused.
  addLoanAction("lost", (loan, { user, sent }) => {
    if (!stillOutOf(loan) || loan.lost_at) throw refuse("not_out", 409);
    giveUp(world, loan, stillOutOf(loan), { by: user, note: textOrNull(sent.note) });
  });
  // Takes lost pieces of a pool out of stock for good: a pool of 20 with 3 lost becomes 17. The
  // loan has to be reported lost first, and items with a tag of their own are refused.
  addLoanAction("write-off", (loan, { user, sent }) => {
    const item = kitItems(world).find(loan.item_id);
    if (!loan.lost_at) throw refuse("not_lost", 409);
    if (!item) throw refuse("write_off_failed", 409);
    if (item.tag) throw refuse("not_a_pool");
    // Must be read before the loan changes, as the result below counts the whole loan as returned.
    const quantity = stillOutOf(loan);
    item.quantity -= quantity;
    const told = { by: user, note: textOrNull(sent.note) };
    recordMovement(world, item, { kind: "written_off", quantity, holder_name: loan.holder_name }, told);
    return { returned_quantity: loan.quantity };
  });
  app.post(`${base}/loans/return-many`, async (c) => {
    const { id } = eventFor(c, "event.edit");
    const by = userFor(c, "signedIn");
    const sent = await readAttributes(c);
    const condition = conditionIn(sent);
    const ids = (sent.loan_ids as number[] | undefined) ?? [];
    if (!ids.length) throw refuse("nothing_selected");
    // Loans of other events, unknown ids and loans that are already back are passed over in
    // silence; it is refused only if none remains. Ids have to arrive as numbers, since includes
    // doesn't match "7" with 7. The answer counts loans, not pieces.
    function returnAll() {
      const chosen = kitLoans(world).all((loan) => loan.eventId === id && ids.includes(Number(loan.id)));
      const out = chosen.filter((loan) => stillOutOf(loan) > 0);
      if (!out.length) throw refuse("already_returned", 409);
      for (const loan of out) takeBack(world, loan, stillOutOf(loan), { by, condition });
      return { returned: out.length };
    }
    return c.json({ data: oncePerRequestKey(c, world, returnAll, sent) });
  });

  app.post(`${base}/check-out`, async (c) => {
    const { id } = eventFor(c, "event.edit");
    const by = userFor(c, "signedIn");
    const sent = await readAttributes(c);
    const holder = (sent.holder ?? {}) as { kind?: string; id?: number; name?: string };
    function handOut() {
      const item = kitItems(world).find(Number(sent.item_id));
      const quantity = Number(sent.quantity);
      // An item that doesn't exist has no eventId, so this one test covers it together with items
      // of other events.
      if (item?.eventId !== id) throw refuse("unknown_item", 409);
      if (item.condition === "not_in_use") throw refuse("item_retired", 409);
      // Stands before the stock check so that a tagged item gets its own answer instead of
      // "not_enough".
      if (item.tag && outOf(world, item)) throw refuse("already_out", 409);
      if (!(Number.isInteger(quantity) && quantity >= 1)) throw refuse("invalid_quantity");
      if (quantity > availableOf(world, item)) throw refuse("not_enough", 409);
      // With an id, the person must be known and the recorded name wins over the one sent. Without
      // an id, the typed name is enough.
      const person = holder.id && personOf(world, { person_kind: holder.kind, person_id: holder.id } as PersonRef);
      if (holder.id && !person) throw refuse("unknown_holder");
      const holder_name = person ? person.name : holder.name?.trim();
      if (!holder_name) throw refuse("holder_required");
      const due_back_at = textOrNull(sent.due_back_at);
      if (due_back_at && !fromApiTime(due_back_at)) throw refuse("invalid_due_back");
      const by_id = { holder_kind: holder.kind ?? "person", holder_id: holder.id ?? null };
      return { id: Number(lend(world, item, { ...by_id, quantity, holder_name, due_back_at }, by).id) };
    }
    return c.json({ data: oncePerRequestKey(c, world, handOut, sent) }, 201);
  });

  app.post(`${base}/bulk`, async (c) => {
    const { id } = eventFor(c, "event.edit");
    const by = userFor(c, "signedIn");
    const sent = await readAttributes(c);
    const { count, first_number, tag_prefix, ...given } = sent;
    const [many, first] = [Number(count), Number(first_number)];
    const fields = { ...kitItemFields, ...(given as Partial<typeof kitItemFields>) };
    if (!fields.name.trim()) throw refuse("name_required");
    if (!(Number.isInteger(many) && many >= 1 && many <= 500)) throw refuse("invalid_bulk_count");
    if (!(Number.isInteger(first) && first >= 0)) throw refuse("invalid_bulk_start");
    function addAll() {
      // Prefix "R-", first number 8 and count 3 give R-8, R-9 and R-10. Numbers aren't padded, and
      // spaces around the prefix are dropped.
      const tags = Array.from({ length: many }, (_, index) => `${textOrNull(tag_prefix) ?? ""}${first + index}`);
      // All tags are compared before the first item is entered, so one clash means that none is
      // added.
      if (kitItems(world).all(({ eventId, tag }) => eventId === id && !!tag && tags.includes(tag)).length)
        throw refuse("tag_taken", 409);
      for (const tag of tags) enter(world, "kit_item", kitItems, { ...fields, tag, quantity: 1, eventId: id }, by);
      return { added: many };
    }
    return c.json({ data: oncePerRequestKey(c, world, addAll, sent) }, 201);
  });

  /** One email for each who still has something, for the team to approve. */
  app.post(`${base}/ask-orin`, (c) => {
    const { id } = eventFor(c, "event.edit");
    const isOut = (loan: KitLoanRow) => stillOutOf(loan) > 0 && !loan.lost_at;
    const out = kitLoans(world).all((loan) => loan.eventId === id && isOut(loan));
    const drafts = [...groupBy(out, ({ holder_name }) => holder_name)].flatMap(([name, loans]) => {
      const email = emailOf(world, loans[0]!);
      // A function because it runs twice: now for the summary, and later in stillHolds, where a
      // text such as "2 × Radio, 1 × Tent" that has changed means the draft no longer fits.
      const thingsOut = () =>
        loans
          .filter(isOut)
          .map((loan) => `${stillOutOf(loan)} × ${kitItems(world).find(loan.item_id)?.name}`)
          .join(", ");
      const things = thingsOut();
      if (!email) return [];
      const title = `Ask ${name} to bring back the kit`;
      // Asking again while nothing has changed finds the open draft instead of making a second
      // one. It still counts as drafted in the answer.
      const earlier = openProposals(world, id).find((draft) => draft.title === title && draft.summary === things);
      return (
        earlier ??
        proposeToTeam(world, id, {
          kind: "kit_return",
          title,
          summary: things,
          section: "kit",
          stillHolds: () => thingsOut() === things,
          action: "send_email",
          payload: {
            to: [email],
            subject: "Kit that you still have",
            body_text: `Hello ${name},\n\nyou still have ${things}. Could you bring it back to the production office?`,
          },
        }) ??
        []
      );
    });
    return c.json({ data: { drafted: drafts.length } });
  });

  const { rowFor } = addCollection<KitItemRow>(api, {
    path: "kit",
    kind: "kit_item",
    section: "kit",
    table: kitItems,
    fields: kitItemFields,
    refersTo: { department: ["department_id"] },
    reasons: { name: "name_required", quantity: "invalid_quantity", tag: "tag_taken", condition: "invalid_condition" },
    also: (_, item) => ({ out: outOf(world, item), available: availableOf(world, item) }),
    // Rules with a code of their own are thrown; the rest come back by field, where false or null
    // means no complaint. `before` is missing for a new item.
    check(item, { others, before }) {
      const { name, quantity, tag, condition } = item;
      // With 5 pieces out, a quantity of 5 is accepted and 4 is refused; otherwise more would be
      // out than exist.
      if (before && quantity < outOf(world, before)) throw refuse("quantity_below_out", 409);
      if (tag && quantity > 1) throw refuse("pool_has_no_tag");
      return {
        name: !name.trim() && "Required",
        quantity: !(quantity >= 1) && "Must be at least 1",
        tag: tag && others.some((other) => other.tag === tag) && "Another item has this tag",
        condition: !CONDITIONS.includes(condition) && "Must be a condition",
      };
    },
    onWritten({ before, after }, { user }) {
      if (before && after) followNewName(world, before, after, user);
    },
    onRemove(item) {
      if (outOf(world, item)) throw refuse("item_out", 409);
      // Keeps a copy, so the restore route has the values of the moment of removal.
      removed.set(world, (removed.get(world) ?? new Map()).set(item.id, { ...item }));
    },
  });

  app.post(`${base}/:id/restore`, (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    const item = removed.get(world)?.get(c.req.param("id"));
    if (item?.eventId !== eventId) throw refuse("unknown_item", 409);
    // The copy stays in the map after a restore. Restoring twice therefore finds the row in place
    // and only answers with its id.
    if (!kitItems(world).find(item.id)) amend<KitItemRow>(world, "kit_item", kitItems(world).add(item), {});
    return c.json({ data: { id: Number(item.id) } });
  });

  app.get(`${base}/:id/history`, async (c) => {
    const { id } = await rowFor(c);
    const rows = kitMovements(world).all(({ item_id }) => item_id === Number(id));
    // Movements are shown in the reverse of the table's order, without the eventId and with a
    // numeric id.
    return c.json({ data: rows.toReversed().map(({ eventId: _, ...row }) => ({ ...row, id: Number(row.id) })) });
  });
}
