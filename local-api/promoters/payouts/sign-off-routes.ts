/*
 * Shows and changes whether a brand's commission for an event is signed off, which decides if it
 * can go on a statement. Each request is first resolved to an event and the brand that owes for
 * it, reached through the brand or through the event itself. A change is checked against a freshly
 * built answer, then written as a further step, and the answer is built again. Reopening or
 * signing off can also cancel open statements that hold the event's entries.
 */
import type { Context } from "hono";
import { readAttributes, Refusal } from "../../answers.ts";
import { userOf, type Api } from "../../api.ts";
import { paged, pageOf, searchIn } from "../../paging.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { may } from "../../rights.ts";
import { groupBy } from "../../rows.ts";
import { toIsoOrNull } from "../../times.ts";
import type { EventRow, World } from "../../world.ts";
import { entriesOf, eventsOwedFor, exponentOf } from "../commission/ledger.ts";
import { madeBy, OF_TENANT, promoterOf, tenantFor } from "../commission/people.ts";
import { endOf, isSignedOff, signOffId, signOffs, signOffStepsOf, toStepAnswer } from "./sign-offs.ts";
import { checkVersion, reasonOf } from "./statement-routes.ts";
import { amountOf, freeEntriesOf, liveStatementsOf, payoutsBrandFor, statusOf } from "./statements.ts";
import type { StatementRow } from "./statements.ts";

/**
 * Caps the statements named in an answer. The counts beside them give the full number.
 */
const LISTED_STATEMENTS = 10;

interface Change {
  state: "open" | "signed_off";
  expected_version: number;
  confirm_warnings?: boolean;
  reason?: string;
  cancel_open_statements?: boolean;
}

/** An event, and the brand that owes its commission. */
interface Owed {
  event: EventRow;
  brandId: string;
}

/**
 * Splits the live statements that hold at least one entry of this event. Whatever isn't open, such
 * as an approved or paid one, blocks a change.
 */
function statementsWith(world: World, { event, brandId }: Owed) {
  const all = liveStatementsOf(world, brandId).filter(({ entries }) =>
    entries.some(({ eventId }) => eventId === event.id),
  );
  return {
    open: all.filter((row) => statusOf(row) === "open"),
    blocking: all.filter((row) => statusOf(row) !== "open"),
  };
}

function toSignOffAnswer(c: Context, owed: Owed) {
  const { world } = c.var as { world: World };
  const { event, brandId } = owed;
  const steps = signOffStepsOf(world, { brandId, eventId: event.id });
  // The last step decides. After a reopening there is no mark, though the version is 2 and the
  // history still shows the sign-off.
  const mark = isSignedOff(world, { brandId, eventId: event.id }) ? steps.at(-1) : undefined;
  const { open, blocking } = statementsWith(world, owed);
  const refs = (rows: StatementRow[]) =>
    rows
      .slice(0, LISTED_STATEMENTS)
      .map(({ id, customerId }) => ({ id: Number(id), customer_name: promoterOf(world, customerId).name }));
  // The event may have passed to another brand, so its free entries can belong to two. Only those
  // that this brand owes count.
  const owing = freeEntriesOf(world, { scope: "event", id: event.id }).filter((entry) => entry.brandId === brandId);
  const free = groupBy(owing, ({ currency }) => currency);
  // An event without a known end is treated as not ended and carries the warning. Open statements
  // may be cancelled by whoever manages the brand, or by others if they hold this event alone,
  // which is also true when there are none. The history is reversed on a mapped copy, so the
  // stored steps keep their order.
  return {
    brand_id: brandId,
    event_id: event.id,
    event_name: event.displayName,
    event_moved_to_other_brand: event.ownerId !== brandId,
    ends_at: toIsoOrNull(endOf(event)),
    state: mark ? "signed_off" : "open",
    version: steps.length,
    signed_off_at: toIsoOrNull(mark?.at),
    signed_off_by: mark && { name: mark.by },
    warnings: (endOf(event) ?? Infinity) > +world.now() ? ["event_not_ended"] : [],
    can_change: true,
    can_undo: !!mark && !blocking.length,
    blocking_statements: refs(blocking),
    blocking_statement_count: blocking.length,
    open_statements: refs(open),
    open_statement_count: open.length,
    can_cancel_open_statements:
      may(world, userOf(c, world), "brand.manage", brandId) ||
      open.every(({ entries }) => entries.every(({ eventId }) => eventId === event.id)),
    ready: [...free].map(([currency, rows]) => ({
      currency,
      exponent: exponentOf(currency),
      amount_minor: amountOf(rows),
    })),
    history: steps.map((step) => ({ to_state: step.to, ...toStepAnswer(step) })).reverse(),
  };
}

export function addSignOffRoutes({ app, world }: Api): void {
  // Serves both addresses. Under a brand the parameter is the bare event id, such as "101", and
  // not the stored "10/101".
  function owedOf(c: Context): Owed {
    const asked = c.req.param("signOffId");
    const tenant = asked ? payoutsBrandFor(c) : tenantFor(c);
    // Without a parameter the tenant must itself be an event. For any other scope nothing matches,
    // and the 404 follows.
    const event = eventsOwedFor(world, tenant).find(({ id }) => (asked ? id === asked : tenant.scope === "event"));
    if (!event) throw new Refusal(404, "This brand has no such event");
    if (!asked && !world.brands.find(event.ownerId)?.flagEnablePromoterSignOff)
      throw new Refusal(403, "Sign-off isn't switched on for this brand", { code: "not_available" });
    // Under a brand the debt stays with that brand even if the event has moved since. Through the
    // event it is the present owner's.
    return { event, brandId: asked ? tenant.id : event.ownerId };
  }

  app.get(`${OF_TENANT}/sign-offs`, (c) => {
    const query = c.req.query();
    const brand = payoutsBrandFor(c);
    const owing = new Set(entriesOf(world, brand).map(({ eventId }) => eventId));
    const owedFor = ({ id: eventId }: EventRow) => ({ brandId: brand.id, eventId });
    // An event stays listed if it has a sign-off or entries, so one that was signed off doesn't
    // vanish for lack of entries. The latest end comes first, and unknown ends count as 0 and go
    // last.
    const events = eventsOwedFor(world, brand)
      .filter((event) => signOffs(world).find(signOffId(owedFor(event))) || owing.has(event.id))
      .filter((event) => !query.state || isSignedOff(world, owedFor(event)) === (query.state === "signed_off"))
      .sort((a, b) => (endOf(b) ?? 0) - (endOf(a) ?? 0));
    const page = pageOf(
      searchIn(events, query, ({ displayName }) => [displayName]),
      query,
    );
    return c.json(
      paged.meta({ ...page, rows: page.rows.map((event) => toSignOffAnswer(c, { event, brandId: brand.id })) }),
    );
  });

  // Makes all its checks before the first write, so a refusal leaves statements and sign-off as
  // they were.
  function change(c: Context, owed: Owed, sent: Change) {
    const now = toSignOffAnswer(c, owed);
    checkVersion(sent.expected_version, now);
    const refusal = (code: string, count?: number) => new Refusal(409, code, { code, beside: { count } });
    const to = sent.state === "signed_off" ? "signed_off" : "open";
    // Asking for the present state adds no step and leaves the version alone.
    if (to === now.state) return now;

    const { open, blocking } = statementsWith(world, owed);
    // A reopening needs a reason, and a short one is refused here, ahead of the checks on
    // statements.
    const step = { ...madeBy(c), reason: to === "open" ? reasonOf(sent) : undefined };
    if (to === "signed_off" && now.warnings.length && !sent.confirm_warnings) throw refusal("sign_off_warning");
    if (blocking.length) throw refusal("event_on_approved_statement", blocking.length);
    if (open.length && !sent.cancel_open_statements) throw refusal("event_on_open_statement", open.length);
    // Cancelling a statement also frees its entries of other events, so without the right to
    // manage the brand it is refused.
    if (!now.can_cancel_open_statements) throw refusal("statement_has_other_events", open.length);

    for (const { steps } of open) steps.push({ to: "cancelled", ...step });
    const about = { brandId: owed.brandId, eventId: owed.event.id };
    // The stored steps are copied and one is added, so the version rises by one: a signed-off
    // event at version 1 is open at version 2.
    signOffs(world).add({ id: signOffId(about), steps: [...signOffStepsOf(world, about), { to, ...step }] });
    // Built anew, since the cancelled statements have freed entries and the state has changed.
    return { ...toSignOffAnswer(c, owed), cancelling_statements: open.length || null };
  }

  for (const path of [`${OF_TENANT}/sign-offs/:signOffId`, `${OF_TENANT}/sign-off`]) {
    app.get(path, (c) => c.json({ data: toSignOffAnswer(c, owedOf(c)) }));

    app.put(path, async (c) => {
      // Settles access and the event before the body is read.
      const owed = owedOf(c);
      const sent = await readAttributes<Change>(c);
      return c.json({ data: oncePerRequestKey(c, world, () => change(c, owed, sent)) });
    });
  }
}
