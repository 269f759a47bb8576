/*
 * Lets a collective sell for a host, which is an event, a brand or a tour, and works out the
 * commission this earns. Either side may propose a deployment through engage, and the other side
 * answers through respond; both sets of routes share these two functions. The times they write to
 * from and to decide later which orders count. Reports match those orders to members by promoter
 * and by the spells in which each belonged to the collective, and add the members' lines up to a
 * total.
 */
import type { Context } from "hono";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { nameOf } from "../../names.ts";
import { shopPathOf } from "../../outside/checkout.ts";
import { sendMessage } from "../../outside/messages.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { may, userFor } from "../../rights.ts";
import { sum } from "../../rows.ts";
import { customerFor, customers, personOf } from "../../sales/customers.ts";
import { convert, grossOf, isAwaitingPayment, itemsOf, mainCurrencyOf, ticketCountOf } from "../../sales/figures.ts";
import { toMinor, totalsOf } from "../../sales/figures.ts";
import { salesOf } from "../../sales/ledger.ts";
import { table } from "../../table.ts";
import { managersOf, recordOf, type Scope } from "../../teams.ts";
import type { UserRow, World } from "../../world.ts";
import { collectiveFor, collectives, daysAgo, membershipOf, membersOf, type CollectiveRow } from "./records.ts";

type Side = "collective" | "host";
const COMMISSION_TYPES = ["none", "percentage", "flat_per_ticket", "flat_per_order"] as const;

interface Terms {
  /**
   * A percentage is taken from commissionBase; the flat types count tickets or orders and ignore
   * the base.
   */
  commissionType: (typeof COMMISSION_TYPES)[number];
  /** Percent, or an amount in whole units of the host's currency. */
  commissionValue: number;
  commissionBase: "net" | "gross";
}

interface SentTerms {
  commission_type?: Terms["commissionType"];
  commission_value?: number;
  commission_base?: Terms["commissionBase"];
}

interface EngagementRow extends Terms {
  id: string;
  collectiveId: string;
  hostType: Scope;
  hostId: string;
  /**
   * A pending row becomes active or declined when the other side answers. Both pending and active
   * rows can be ended, and nothing here reopens an ended or declined one.
   */
  status: "pending" | "active" | "ended" | "declined";
  initiatedBy: Side;
  /**
   * Milliseconds, set when the deployment becomes active. A row that was never accepted has no
   * start, even if it was ended and so has an end.
   */
  from?: number;
  to?: number;
}

const engagements = table<EngagementRow>((world) => {
  const base = { collectiveId: "1", hostType: "event", initiatedBy: "host", commissionBase: "net" } as const;
  const from = daysAgo(world, 200);
  return [
    { ...base, id: "781", hostId: "107", status: "ended", commissionType: "none", commissionValue: 0, from },
    { ...base, id: "782", hostId: "101", status: "active", commissionType: "percentage", commissionValue: 10, from },
    { ...base, id: "783", hostId: "105", status: "pending", commissionType: "flat_per_ticket", commissionValue: 2.5 },
  ];
});

function eventsOf(world: World, { hostType, hostId }: EngagementRow) {
  // For a tour that is found, includes answers true or false, and neither is nullish, so the
  // comparison after ?? is left to brands and events.
  const ofTour = hostType === "tour" ? world.tours.find(hostId)?.eventIds : undefined;
  return world.events.all(
    ({ id, ownerId }) => ofTour?.includes(id) ?? (hostType === "brand" ? ownerId : id) === hostId,
  );
}

/**
 * The brand's own currency comes first, then the main currency of the first event covered, and
 * pounds if there is neither.
 */
function currencyOf(world: World, row: EngagementRow): string {
  const [event] = eventsOf(world, row);
  const ofBrand = row.hostType === "brand" ? world.brands.find(row.hostId)?.currency : undefined;
  return ofBrand ?? (event ? mainCurrencyOf(event) : "GBP");
}

/**
 * Serves deployments and members' spells alike, with both ends included. A missing end means still
 * running, while a missing start means never begun: { from: 100 } holds 150, but {} holds nothing,
 * since Infinity <= 150 is false.
 */
const isWithin = (at: number, { from = Infinity, to = Infinity }: { from?: number; to?: number }) =>
  from <= at && at <= to;

/** The collective that was owed commission for what somebody sold for an event or a brand then, if there was one. */
export function collectivePaidFor(
  world: World,
  customerId: string,
  host: { scope: Scope; id: string },
  at: number,
): CollectiveRow | undefined {
  // Customers and members are linked by email alone, so the two must be spelt the same.
  const email = customers(world).find(customerId)?.email;
  // An event is also covered by a deployment for its brand or tour. A brand or tour must be the
  // host itself.
  const isOfHost = (row: EngagementRow) =>
    host.scope === "event"
      ? eventsOf(world, row).some(({ id }) => id === host.id)
      : row.hostType === host.scope && row.hostId === host.id;
  const sellsFor = (collectiveId: string) =>
    membersOf(world, collectiveId).some(
      (member) => member.email === email && member.spells.some((spell) => isWithin(at, spell)),
    );
  // Both periods must hold the moment of the sale: the deployment's and the seller's own
  // membership. If several rows fit, the first in the table wins.
  const [row] = engagements(world).all(
    (one) => one.commissionType !== "none" && isWithin(at, one) && isOfHost(one) && sellsFor(one.collectiveId),
  );
  return collectives(world).find(row?.collectiveId);
}

/** The deployment nearest to an event counts its sales, so that a collective is paid for each once. */
const NEAREST_FIRST: Scope[] = ["event", "tour", "brand"];

/**
 * Say a collective works for a brand from 100 on, and for one of its events from 200 to 300. That
 * event's order at 250 counts for the event's deployment, and its order at 150 for the brand's.
 * Orders of the brand's other events stay with the brand.
 */
function ordersDuring(world: World, row: EngagementRow) {
  // Only deployments of the same collective compete; another collective's don't take orders away
  // here.
  const isNearer = (other: EngagementRow) =>
    other.collectiveId === row.collectiveId &&
    NEAREST_FIRST.indexOf(other.hostType) < NEAREST_FIRST.indexOf(row.hostType);
  const nearer = engagements(world)
    .all(isNearer)
    .map((other) => ({ other, eventIds: eventsOf(world, other).map(({ id }) => id) }));
  return eventsOf(world, row).flatMap(({ id }) => {
    const rivals = nearer.filter(({ eventIds }) => eventIds.includes(id));
    // A nearer deployment takes an order only if it was running at that moment, so one that is
    // pending or was declined takes none.
    return salesOf(world, id).orders.filter(
      (order) =>
        !isAwaitingPayment(order) &&
        isWithin(order.placedAt, row) &&
        !rivals.some(({ other }) => isWithin(order.placedAt, other)),
    );
  });
}

function reportOf(world: World, row: EngagementRow) {
  const currency = currencyOf(world, row);
  const during = ordersDuring(world, row);
  const lines = membersOf(world, row.collectiveId).flatMap((member) => {
    // Somebody who was invited but never joined has no spells and can't have sold anything.
    if (!member.spells.length) return [];
    const { id } = customerFor(world, personOf(member));
    const orders = during.filter(
      ({ promoterId, placedAt }) => promoterId === id && member.spells.some((spell) => isWithin(placedAt, spell)),
    );
    // Active members are listed even with no sales; former ones only if they sold something in
    // this period.
    if (!orders.length && member.status !== "active") return [];
    const { tickets: ticketsSold, revenue } = totalsOf(orders, currency);
    // Adds up each order in its own currency first, then converts, so that orders in different
    // currencies can be summed.
    const grossRevenue = sum(orders, (order) => convert(sum(itemsOf(order), grossOf), order.currency, currency));
    // The commission is stored in whole units but paid in minor ones: 2.5 pounds a ticket is 250
    // pence, so 3 tickets earn 750.
    const flat = toMinor(row.commissionValue, currency);
    // All four amounts are worked out and the type picks one. Percentages are rounded for each
    // member: 10 percent of 1005 is 100.5, which gives 101. Orders without tickets earn no
    // flat_per_order.
    const commissionOwed = {
      none: 0,
      percentage: Math.round(((row.commissionBase === "gross" ? grossRevenue : revenue) * row.commissionValue) / 100),
      flat_per_ticket: flat * ticketsSold,
      flat_per_order: flat * orders.filter(ticketCountOf).length,
    }[row.commissionType];
    return { collectiveMemberId: member.id, name: nameOf(member), ticketsSold, grossRevenue, commissionOwed, currency };
  });
  const names = ["ticketsSold", "grossRevenue", "commissionOwed"] as const;
  // Summed from the rounded lines, so the total agrees with what the members' lines show.
  const aggregate = Object.fromEntries(names.map((name) => [name, sum(lines, (line) => line[name])]));
  return { aggregate: { ...aggregate, currency }, members: lines.toSorted((a, b) => b.ticketsSold - a.ticketsSold) };
}

export function addEngagementRoutes({ app, world }: Api): void {
  // Besides hostId, the host's id appears under a key that depends on its type; a deployment for
  // event 101 also carries shopProductId "101".
  const show = (row: EngagementRow) => ({
    ...row,
    [{ event: "shopProductId", brand: "shopManufacturerId", tour: "shopTourId" }[row.hostType]]: row.hostId,
    hostName: recordOf(world, row.hostType, row.hostId)?.displayName,
    collectiveName: collectives(world).find(row.collectiveId)?.name,
    currency: currencyOf(world, row),
  });
  type Shown = ReturnType<typeof show>;
  const ofCollective = (id: string) => engagements(world).all(({ collectiveId }) => collectiveId === id);
  // Codes are stored in capitals, so a typed one is trimmed and raised to capitals before it is
  // compared.
  function byCode(code = "") {
    const [row] = collectives(world).all(({ inviteCode }) => inviteCode === code.trim().toUpperCase());
    if (!row) throw new Refusal(404, "There is no collective with this code");
    return row;
  }

  // Writes to the side that didn't propose. In a collective these are its active members above the
  // plain role, in a host its managers.
  function askForAnswer({ initiatedBy, collectiveId, collectiveName, hostType, hostId, hostName }: Shown) {
    const managers = membersOf(world, collectiveId).filter(
      ({ role, status }) => status === "active" && role !== "collective_member",
    );
    const [asked, subject, path] =
      initiatedBy === "host"
        ? [managers, `${hostName} invites ${collectiveName} to sell`, `/collectives/${collectiveId}/deployments`]
        : [
            managersOf(world, hostId, hostType),
            `${collectiveName} would like to sell for ${hostName}`,
            `/${hostType}/${hostId}/collectives`,
          ];
    for (const { email: to } of asked) sendMessage(world, { to, subject, link: { label: "Answer", path } });
  }

  type Parties = Pick<EngagementRow, "collectiveId" | "hostType" | "hostId">;
  type SentHost = { host_type: Scope; host_id: string };
  function engage(c: Context, user: UserRow, initiatedBy: Side, parties: Parties, terms: SentTerms) {
    const { collectiveId, hostType, hostId } = parties;
    const {
      commission_type: commissionType = "none",
      commission_value: commissionValue = 0,
      commission_base: commissionBase = "net",
    } = terms;
    // The checks, the new row and the messages share one callback, so a request for which it
    // doesn't run causes none of them.
    const data = oncePerRequestKey(c, world, () => {
      // A percentage must be above 0 and at most 100; a flat amount has no upper limit. With the
      // type none, the value isn't checked.
      const isFit = commissionValue > 0 && (commissionType !== "percentage" || commissionValue <= 100);
      refuseFields({
        host_id: !(["event", "brand", "tour"].includes(hostType) && recordOf(world, hostType, hostId)) && "Required",
        commission_type: !COMMISSION_TYPES.includes(commissionType) && "Required",
        commission_value: commissionType !== "none" && !isFit && "This isn't a possible commission",
      });
      // Ended and declined deployments don't stand in the way, so the same two sides can start
      // again with a new row.
      const isOpen = (row: EngagementRow) => row.status === "pending" || row.status === "active";
      if (ofCollective(collectiveId).some((row) => isOpen(row) && row.hostType === hostType && row.hostId === hostId))
        throw new Refusal(422, "This collective and this host already have a deployment");
      // Whoever speaks for both sides has nobody to wait for.
      const role = membershipOf(world, collectiveId, user.id)?.role ?? "collective_member";
      // The user needs a managing role in the collective and the right to manage the host. The
      // deployment then starts at once, and nobody is written to.
      const isAgreed = role !== "collective_member" && may(world, user, `${hostType}.manage`, hostId);
      const state = isAgreed
        ? { status: "active" as const, from: world.now().getTime() }
        : { status: "pending" as const };
      const values = { ...parties, ...state, initiatedBy, commissionType, commissionValue, commissionBase };
      const row = show(engagements(world).create(values));
      if (!isAgreed) askForAnswer(row);
      return row;
    });
    return c.json({ data }, 201);
  }

  // The callers pass only the rows of their own side, so the id of somebody else's deployment ends
  // in the 404.
  async function respond(c: Context, side: Side, rows: EngagementRow[]) {
    const { action } = await readAttributes<{ action?: string }>(c);
    const row = rows.find(({ id }) => id === c.req.param("engagementId"));
    if (!row) throw new Refusal(404, "This deployment doesn't exist");
    const now = world.now().getTime();
    // Whoever proposed can't accept or decline on the other's behalf, but can still end it, which
    // withdraws a pending proposal.
    const isAsked = row.status === "pending" && row.initiatedBy !== side;
    if (action === "accept" && isAsked) Object.assign(row, { status: "active", from: now });
    else if (action === "decline" && isAsked) row.status = "declined";
    else if (action === "end" && (row.status === "active" || row.status === "pending"))
      Object.assign(row, { status: "ended", to: now });
    else throw new Refusal(422, `This deployment is ${row.status}`);
    return c.json({ data: show(row) });
  }

  const own = "/api/collectives/:collectiveId";
  app.get(`${own}/engagements`, (c) => {
    const { collective, self } = collectiveFor(c);
    const data = ofCollective(collective.id).map((row) => {
      // Only an active deployment for an event gets a link. Its ref is the member's customer id,
      // the one that reportOf compares with promoterId to credit the sale.
      const event = row.status === "active" && row.hostType === "event" && world.events.find(row.hostId);
      const path = event && shopPathOf(event, { ref: customerFor(world, personOf(self)).id });
      return { ...show(row), promoterLink: path ? new URL(path, c.req.url).href : null };
    });
    return c.json({ data: data.toReversed() });
  });
  app.post(`${own}/engagements`, async (c) => {
    const { collective, user } = collectiveFor(c, { manages: true });
    const { host_type: hostType, host_id: hostId, ...terms } = await readAttributes<SentHost & SentTerms>(c);
    return engage(c, user, "collective", { collectiveId: collective.id, hostType, hostId }, terms);
  });
  app.post(`${own}/engagements/:engagementId/respond`, (c) =>
    respond(c, "collective", ofCollective(collectiveFor(c, { manages: true }).collective.id)),
  );
  app.get(`${own}/sales`, (c) => {
    // Without a start there was never a period to sell in, so such rows get no report.
    const started = ofCollective(collectiveFor(c, { manages: true }).collective.id).filter(({ from }) => from);
    return c.json({
      data: started.toReversed().map((row) => ({ engagement: show(row), report: reportOf(world, row) })),
    });
  });

  // Lets a signed-in user see whom a code belongs to before proposing anything; only id, name and
  // purpose are given out.
  app.get("/api/collective-codes/:code", (c) => {
    userFor(c, "signedIn");
    const { id, name, purpose } = byCode(c.req.param("code"));
    return c.json({ data: { id, name, purpose } });
  });

  for (const hostType of ["event", "brand", "tour"] as const) {
    const path = `/api/${hostType}s/:id/collective-engagements`;
    // Checks the right to manage this host before any row is read, and each of the three routes
    // below goes through it.
    function open(c: Context) {
      const hostId = c.req.param("id")!;
      const user = userFor(c, `${hostType}.manage`, hostId);
      return {
        hostId,
        user,
        rows: engagements(world).all((row) => row.hostType === hostType && row.hostId === hostId),
      };
    }
    // A host sees the collective's combined sales, and none of its members.
    const withSales = (row: EngagementRow) => ({
      ...show(row),
      aggregate: row.from ? reportOf(world, row).aggregate : null,
    });
    app.get(path, (c) => c.json({ data: open(c).rows.toReversed().map(withSales) }));
    app.post(path, async (c) => {
      const { hostId, user } = open(c);
      const { code, ...terms } = await readAttributes<SentTerms & { code?: string }>(c);
      return engage(c, user, "host", { collectiveId: byCode(code).id, hostType, hostId }, terms);
    });
    app.post(`${path}/:engagementId/respond`, (c) => respond(c, "host", open(c).rows));
  }
}
