// What an outside team brings as a supplier: it answers for each item, and sends its quotes.
import type { Context } from "hono";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { fileIn, readableText } from "../../artists/document-files.ts";
import {
  addQuote,
  confirmLine,
  hireQuotes,
  hireReplies,
  offerInstead,
  withdrawReply,
} from "../../artists/hire/goods.ts";
import type { PurchaseOrderRow } from "../../artists/deals.ts";
import { orderedFor } from "../../artists/hire/line-view.ts";
import { currencyAt, hireSuppliers, type HireLineRow, type HireSupplierRow } from "../../artists/hire/records.ts";
import { linesOf } from "../../artists/hire/suppliers.ts";
import type { OrganisationRow } from "../../people/organisations.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { sum } from "../../rows.ts";
import { versionsOf } from "../../workspace/changes.ts";
import type { World } from "../../world.ts";
import { changeOrganisation, ORGANISATION_PAGE, type OrganisationSection } from "./opened.ts";

const suppliersOf = (world: World, { id, eventId }: OrganisationRow): HireSupplierRow[] =>
  hireSuppliers(world).all((supplier) => supplier.eventId === eventId && supplier.organisation_id === Number(id));

/** How many of an item an order says that its supplier has. What was changed since counts once it is sent again. */
function sentFor(world: World, order: PurchaseOrderRow, { id }: HireLineRow): number {
  // The earlier states of the order, which must come oldest first for the search below to find the
  // latest one sent.
  const versions = versionsOf(world, "purchase_order", order).map(
    ({ record }) => record as unknown as PurchaseOrderRow,
  );
  // The order as it stands now goes last. If it was sent with 10 and then changed to 6 without
  // being sent, the 10 still counts; once it is sent again, the 6 does. An order that was never
  // sent gives 0.
  const sent = [...versions, order].findLast(({ status }) => status === "sent");
  return sum(sent?.lines.filter((line) => line.hire_line_id === Number(id)) ?? [], ({ quantity }) => quantity);
}

/** Only what the supplier was sent, and as many as their orders say where fewer are needed by now. */
const askedOf = (world: World, supplier: HireSupplierRow) =>
  linesOf(world, supplier)
    .filter(({ line }) => supplier.sent[line.list])
    .map(({ line, quantity, period }) => {
      // An order can come up more than once for a line, and sentFor already adds up all its lines
      // for the item. Without the Set it would be counted twice.
      const orders = [...new Set(orderedFor(world, line).map(({ order }) => order))];
      const ordered = sum(orders, (order) => sentFor(world, order, line));
      // The larger of the two: with 8 needed and 10 ordered it asks for 10, with 12 needed and 10
      // ordered for 12.
      return { line, period, quantity: Math.max(quantity, ordered) };
    });

/**
 * The last reply that wasn't withdrawn, in the order in which the collection holds them, or
 * undefined.
 */
const replyTo = (world: World, { id }: HireLineRow) =>
  hireReplies(world)
    .all(({ line_id, status }) => line_id === Number(id) && status !== "withdrawn")
    .at(-1);

/** The supplier hasn't said yet that it brings this many. */
function needsAnswer(world: World, line: HireLineRow, quantity: number): boolean {
  // A pending reply waits for the team, so the supplier owes nothing. After a confirmation, a line
  // needs an answer again only when more is asked than was promised: 8 promised and 10 asked gives
  // true, unless the last reply was accepted. A missing promise counts as the full quantity.
  const answered = replyTo(world, line)?.status;
  if (answered === "pending") return false;
  if (/^(needed|ordered)$/.test(line.status)) return true;
  return line.status === "confirmed" && (line.promised ?? quantity) < quantity && answered !== "accepted";
}

/**
 * Uses the same two functions as the section below, so the number agrees with the lines it marks
 * with needs_answer.
 */
export const countUnanswered = (world: World, organisation: OrganisationRow): number =>
  suppliersOf(world, organisation)
    .flatMap((supplier) => askedOf(world, supplier))
    .filter(({ line, quantity }) => needsAnswer(world, line, quantity)).length;

export const suppliesSection: OrganisationSection = {
  key: "supplies",
  dataOf(world, organisation) {
    const suppliers = suppliersOf(world, organisation);
    if (!suppliers.length) return undefined;
    return {
      currency: currencyAt(world, organisation.eventId),
      event_name: world.events.find(organisation.eventId)?.displayName,
      suppliers: suppliers.map((supplier) => ({
        id: Number(supplier.id),
        lists: Object.keys(supplier.sent),
        lines: askedOf(world, supplier).map(({ line, quantity, period }) => {
          const { id, list, name, notes, promised, status } = line;
          const reply = replyTo(world, line);
          // The promise is null while the line is needed or ordered; after that, a line without
          // its own number counts as promised in full. A confirmed line can't be changed while a
          // reply is pending.
          return {
            id: Number(id),
            list,
            name,
            notes,
            quantity,
            period,
            promised: /^(needed|ordered)$/.test(status) ? null : (promised ?? quantity),
            needs_answer: needsAnswer(world, line, quantity),
            can_change: reply?.status !== "pending" && status === "confirmed",
            reply: reply && {
              id: Number(reply.id),
              quantity: reply.quantity,
              unit_cents: reply.unit_cents,
              status: reply.status,
              answer_note: reply.answer_note,
            },
          };
        }),
        quotes: hireQuotes(world)
          .all(({ supplier_id }) => supplier_id === Number(supplier.id))
          .map(({ id, list, filename }) => ({ id: Number(id), list, filename })),
      })),
    };
  },
};

export function addSupplyActs({ app, world }: Api): void {
  const path = `${ORGANISATION_PAGE}/supplies`;

  // Works out once per request what the organisation is asked for. Because lineFor searches only
  // there, a line of another supplier, or of a list that wasn't sent, ends in a 404.
  function opened(c: Context) {
    const { link, organisation } = changeOrganisation(c);
    const suppliers = suppliersOf(world, organisation);
    const asked = suppliers.flatMap((supplier) => askedOf(world, supplier));
    const lineFor = (id: unknown) => {
      const found = asked.find(({ line }) => Number(line.id) === Number(id));
      if (!found) throw new Refusal(404, "This is no longer asked for");
      return found;
    };
    return { by: link.person, suppliers, lineFor };
  }

  app.post(`${path}/confirm`, async (c) => {
    const { by, lineFor } = opened(c);
    const sent = await readAttributes<{
      lines: { line_id: number; quantity: number; starts_on?: string; ends_on?: string }[];
    }>(c);
    function confirm(): void {
      // All lines are found and compared before the first is written, so one changed line refuses
      // the whole confirmation. If the page showed 8 and 10 are asked by now, the answer is a 409
      // and no line is confirmed.
      const lines = sent.lines.map((seen) => ({ ...lineFor(seen.line_id), seen }));
      // The team may have changed it since the page was read.
      const isChanged = ({ quantity, period, seen }: (typeof lines)[number]) =>
        quantity !== seen.quantity || period?.starts_on !== seen.starts_on || period?.ends_on !== seen.ends_on;
      if (lines.some(isChanged)) throw new Refusal(409, "This has changed", { code: "version_conflict" });
      for (const { line, quantity } of lines) {
        // A confirmation takes the place of an open offer. Left pending, the offer would keep
        // needsAnswer false and can_change off.
        for (const reply of hireReplies(world).all((each) => each.line_id === Number(line.id)))
          if (reply.status === "pending") withdrawReply(world, reply);
        confirmLine(world, line, { promised: quantity }, by);
      }
    }
    oncePerRequestKey(c, world, confirm, sent);
    return c.json({ data: {} });
  });

  app.post(`${path}/offers`, async (c) => {
    const { lineFor } = opened(c);
    const sent = await readAttributes<{ line_id: number; quantity: number; unit_cents: number | null; note?: string }>(
      c,
    );
    const { quantity, unit_cents = null, note } = sent;
    // Zero is allowed, for a supplier that can bring none. A value of 2.5, -1 or "3" is refused.
    refuseFields({ quantity: !(Number.isSafeInteger(quantity) && quantity >= 0) && "Enter a whole number" });
    const offer = { quantity, unit_cents, note: note?.trim() || null };
    // Goes through lineFor, so an offer can only be made for a line that this organisation is
    // asked for.
    const { id } = oncePerRequestKey(c, world, () => offerInstead(world, lineFor(sent.line_id).line, offer), sent);
    return c.json({ data: { id: Number(id) } }, 201);
  });

  app.post(`${path}/offers/:id/withdraw`, (c) => {
    const { lineFor } = opened(c);
    const reply = hireReplies(world).find(c.req.param("id"));
    // The reply must be there before its line can be looked up. For a line that isn't the
    // organisation's, lineFor throws its own 404 and doesn't return.
    if (!reply || !lineFor(reply.line_id)) throw new Refusal(404, "This is no longer here");
    oncePerRequestKey(c, world, () => withdrawReply(world, reply));
    return c.json({ data: {} });
  });

  app.post(`${path}/:supplierId/quotes`, async (c) => {
    const { suppliers } = opened(c);
    const supplier = suppliers.find(({ id }) => id === c.req.param("supplierId"));
    if (!supplier) throw new Refusal(404, "This is no longer here");
    const { list } = await c.req.parseBody<{ list: string }>();
    // Checked before the file is read: quotes are taken only for lists that this supplier was
    // sent.
    if (!supplier.sent[list]) throw new Refusal(422, "You aren't asked for this list", { code: "unknown_list" });
    const file = await fileIn(c);
    // The file and its text are awaited here because add, which is run under the request key,
    // doesn't wait for anything.
    const text = await readableText(file);
    const quote = { eventId: supplier.eventId, supplier_id: Number(supplier.id), list };
    const add = () => addQuote(world, quote, file, text);
    // The list, the file's name and its size stand for the upload beside the request key, in place
    // of its contents.
    return c.json({ data: oncePerRequestKey(c, world, add, { list, name: file.name, size: file.size }) }, 201);
  });
}
