/*
 * Runs an event's membership plans, the people who hold them and the visits on which they use them
 * up. Joining copies the plan's tickets and items into the member row, and each visit then draws
 * on that copy by id. What is left is never stored, but follows from adding up the member's
 * visits. Members come from seeding or from the public page, which sells a plan only while its
 * event and ticket groups allow it.
 */
import { html } from "hono/html";
import { standingVisits } from "../../../src/tickets/memberships/membership-rules.ts";
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { hasEnded } from "../../events/event-day.ts";
import { csvFile } from "../../files.ts";
import { queueExport } from "../../kernel/export-tasks.ts";
import { addOutsidePage, outsidePage, readForm } from "../../outside/frame.ts";
import { addResource } from "../../resource.ts";
import { eventFor, userFor } from "../../rights.ts";
import { sum } from "../../rows.ts";
import { feeOf, mainCurrencyOf, toMoneyText } from "../../sales/figures.ts";
import type { Person } from "../../sales/records.ts";
import { table } from "../../table.ts";
import type { World } from "../../world.ts";
import { countProblem } from "../checks.ts";
import { isCancelled } from "../inventory.ts";
import { buyerForm, groupNameOf, monthsAfter, readPeople, seededPeople } from "./holders.ts";

interface PlanRow {
  id: string;
  eventId: string;
  name: string;
  description: string;
  imageUrl: string;
  faceValue: number;
  duration: number;
  /**
   * Ticket groups with the number of tickets from each; toMember turns every count into that many
   * single tickets.
   */
  base: { ticketTypeGroupId: string; count: number }[];
  guests: PlanRow["base"];
  additionalItems: { name: string; type: string; quantity: number; sortOrder: number }[];
  version: number;
}

/** A member keeps the tickets and items that the plan had when they joined. */
interface MemberRow extends Person {
  id: string;
  eventId: string;
  membershipId: string;
  membershipName: string;
  expiresAt: string;
  /**
   * The ids count from 1 for each member, so they mean something only together with that member.
   */
  tickets: { id: string; name: string }[];
  items: { id: string; name: string; quantity: number }[];
}

interface VisitRow {
  id: string;
  eventId: string;
  memberId: string;
  createdAt: string;
  updatedAt?: string;
  /**
   * Ids from the member's own tickets that were checked in on this visit.
   */
  ticketIds: string[];
  /** How many of each item, by its id. */
  collected: Record<string, number>;
}

const BLANK = {
  name: "",
  description: "",
  imageUrl: "",
  faceValue: 0,
  duration: 12,
  base: [],
  guests: [],
  additionalItems: [],
};

export const memberships = table<PlanRow>(() => [
  {
    ...BLANK,
    id: "1",
    eventId: "101",
    name: "Friend of the Lantern",
    faceValue: 4500,
    additionalItems: [
      { name: "Tote bag", type: "physical-item", quantity: 1, sortOrder: 1 },
      { name: "Interval drink", type: "miscellaneous", quantity: 4, sortOrder: 2 },
      { name: "Backstage tour", type: "experiential-item", quantity: 1, sortOrder: 3 },
    ],
    version: 1,
  },
  {
    ...BLANK,
    id: "2",
    eventId: "104",
    name: "Makers' Club",
    faceValue: 6000,
    base: [{ ticketTypeGroupId: "300", count: 3 }],
    guests: [{ ticketTypeGroupId: "310", count: 1 }],
    additionalItems: [{ name: "Apron", type: "physical-item", quantity: 1, sortOrder: 1 }],
    version: 1,
  },
]);

/**
 * Turns the plan's rows into single tickets. Three of group 300 and one guest ticket of group 310
 * make four tickets with ids 1 to 4, while the number in the name starts again at 1 for each row.
 * The id of the member is left for the caller or the table to add.
 */
function toMember(world: World, plan: PlanRow, holder: Person): Omit<MemberRow, "id"> {
  const names = [...plan.base, ...plan.guests].flatMap(({ ticketTypeGroupId, count }) =>
    Array.from({ length: count }, (_, place) => `${groupNameOf(world, plan.eventId, ticketTypeGroupId)} ${place + 1}`),
  );
  return {
    ...holder,
    eventId: plan.eventId,
    membershipId: plan.id,
    membershipName: plan.name,
    expiresAt: monthsAfter(world.now(), plan.duration),
    tickets: names.map((name, place) => ({ id: String(place + 1), name })),
    items: plan.additionalItems.map(({ name, quantity }, place) => ({ id: String(place + 1), name, quantity })),
  };
}

/**
 * The first five people join plan 1 and the other three plan 2.
 */
export const members = table<MemberRow>((world) =>
  seededPeople(8, 100).map((holder, place) => ({
    ...toMember(world, memberships(world).find(place < 5 ? "1" : "2")!, holder),
    id: String(place + 1),
  })),
);

/**
 * Member 5 holds plan 1 and has collected the tote bag and two of the four drinks, so two drinks
 * are left.
 */
export const visits = table<VisitRow>(({ startedAt }) => [
  {
    id: "1",
    eventId: "101",
    memberId: "5",
    createdAt: startedAt.toISOString(),
    ticketIds: [],
    collected: { 1: 1, 2: 2 },
  },
]);

/**
 * An item that a visit doesn't mention counts as 0.
 */
const collectedOf = (made: VisitRow[], itemId: string) => sum(made, ({ collected }) => collected[itemId] ?? 0);

export function addMembershipRoutes(api: Api): void {
  const { app, world } = api;
  const visitsOf = ({ id }: MemberRow) => visits(world).all(({ memberId }) => memberId === id);
  // What a buyer pays: the face value plus the fee that the event puts on it. The event has to
  // exist.
  const priceOf = ({ eventId, faceValue }: PlanRow) => faceValue + feeOf(world.events.find(eventId)!, faceValue);
  // An empty list has no bad row, so a plan may come without any tickets.
  const rowsProblem = (eventId: string, rows: PlanRow["base"]) =>
    rows.some(
      ({ ticketTypeGroupId, count }) => !groupNameOf(world, eventId, ticketTypeGroupId) || countProblem(count, 1),
    ) && "Every row needs a ticket type of this event and a quantity";
  // Members are seeded from the plans as they were at the start.
  const seedMembers = () => void members(world);

  addResource(api, {
    path: "event/:eventId/memberships",
    table: memberships,
    may: "event.manage",
    type: "membership",
    fields: BLANK,
    version: "version",
    check(plan) {
      // Has to happen before an edit takes hold. Otherwise members first built after it would be
      // given the edited plan's tickets and items.
      seedMembers();
      return {
        name: !plan.name.trim() && "Required",
        faceValue: countProblem(plan.faceValue),
        duration: countProblem(plan.duration, 1),
        base: rowsProblem(plan.eventId, plan.base),
        guests: rowsProblem(plan.eventId, plan.guests),
      };
    },
    // Members point to their plan by id, so a plan must stay as long as one of them does.
    onRemove({ id }) {
      if (members(world).all(({ membershipId }) => membershipId === id).length)
        throw new Refusal(422, "A membership that has members can't be deleted");
    },
    show: (plan) => ({ ...plan, price: priceOf(plan) }),
    arrange: (rows) => rows,
  });

  addResource(api, {
    path: "event/:eventId/membership-holders",
    table: members,
    may: "event.manage",
    only: ["list"],
    search: ({ firstName, lastName, email, membershipName }) => [firstName, lastName, email, membershipName],
    show: (member) => ({ ...member, visits: visitsOf(member) }),
  });

  addResource(api, {
    path: "event/:eventId/membership-holders/:memberId/visits",
    table: visits,
    may: "event.manage",
    only: ["create", "change"],
    fields: { ticketIds: [], collected: {} },
    // Here others are the visits besides the one being saved, which is why the visit is added to
    // them for the totals. With four drinks allowed and two taken earlier, asking for two more is
    // fine, but three makes 5 and is refused.
    check(visit, { others }) {
      const member = members(world).find(visit.memberId);
      if (member?.eventId !== visit.eventId) throw new Refusal(404, "This member doesn't exist");
      // A ticket has to be the member's own and absent from the other visits. Tickets that this
      // visit already holds stay allowed when it is changed.
      const isFree = (id: string) =>
        member.tickets.some((ticket) => ticket.id === id) && !others.some(({ ticketIds }) => ticketIds.includes(id));
      const isOverdrawn = member.items.some(({ id, quantity }) => collectedOf([...others, visit], id) > quantity);
      return {
        ticketIds: !visit.ticketIds.every(isFree) && "One of these tickets is checked in already",
        collected: isOverdrawn && "That is more than the member has left to collect",
      };
    },
    onCreate: () => ({ createdAt: world.now().toISOString() }),
    onChange: () => ({ updatedAt: world.now().toISOString() }),
  });

  app.post("/api/event/:eventId/membership-usage/export", (c) => {
    const event = eventFor(c, "event.manage");
    const rows = members(world)
      .all(({ eventId }) => eventId === event.id)
      .map((member) => {
        const { firstName, lastName, email, membershipName, expiresAt, items } = member;
        // All three counts start from the same standing visits, so they agree with each other.
        const made = standingVisits(visitsOf(member));
        // These must stay in the order of the last three headings. Items are counted in pieces:
        // one bag and two drinks make 3.
        const counts = [
          made.length,
          sum(made, ({ ticketIds }) => ticketIds.length),
          sum(items, ({ id }) => collectedOf(made, id)),
        ];
        return [firstName, lastName, email, membershipName, expiresAt.slice(0, 10), ...counts];
      });
    const headings = [
      "First name",
      "Last name",
      "Email",
      "Membership",
      "Expires",
      "Visits",
      "Tickets checked in",
      "Items collected",
    ];
    // The file is queued and not sent back here, so the answer is a 202 with the id of the export.
    const id = queueExport(world, {
      userId: userFor(c, "signedIn").id,
      type: "membership_usage_export",
      file: csvFile("membership-usage.csv", [headings, ...rows]),
      summary: { event_id: event.id, list: "membership_usage", rows: rows.length },
    });
    return c.json({ data: { id } }, 202);
  });

  const about = "Become a member, and see your name under the membership's usage.";
  // The event must exist, be neither cancelled nor over, and still have every ticket group that
  // the plan names. A plan without ticket rows passes the last test. Because the event is known to
  // exist, the page below can look it up without a check.
  function isForSale({ eventId, base, guests }: PlanRow): boolean {
    const event = world.events.find(eventId);
    const hasGroup = (row: PlanRow["base"][number]) => !!groupNameOf(world, eventId, row.ticketTypeGroupId);
    return !!event && !isCancelled(event) && !hasEnded(world, event) && [...base, ...guests].every(hasGroup);
  }
  addOutsidePage(api, { name: "memberships", title: "Memberships", about }, () =>
    memberships(world)
      .all(isForSale)
      .map((plan) => {
        const price = toMoneyText(priceOf(plan), mainCurrencyOf(world.events.find(plan.eventId)!));
        return buyerForm(`/_outside/memberships/${plan.id}`, plan.name, price);
      }),
  );
  app.post("/_outside/memberships/:id", async (c) => {
    const plan = memberships(world).find(c.req.param("id"));
    // Tested again on buying, since the plan may have gone off sale after the page was shown.
    if (!plan || !isForSale(plan)) return c.notFound();
    // readPeople takes a list, so the single form is wrapped in one, and a refused form throws
    // before a member is created.
    members(world).create(toMember(world, plan, readPeople([await readForm(c)])[0]!));
    return c.html(outsidePage(plan.name, html`<p class="card good">You are a member.</p>`));
  });
}
