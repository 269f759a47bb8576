import { preRegistrations } from "../analytics/sign-ups.ts";
import { customers } from "../sales/customers.ts";
import { isLive, namesOn, toldAbout } from "../sales/figures.ts";
import { ordersOfBrand, salesOf, visitsOf } from "../sales/ledger.ts";
import type { Item, Order, Person } from "../sales/records.ts";
import { table } from "../table.ts";
import { teamOf, type Role, type Scope } from "../teams.ts";
import type { EventRow, World } from "../world.ts";
import type { Channel, Purpose } from "./records.ts";

export interface Audience {
  type: string;
  /** Ticket types, table types or time slots. */
  ticket_type_ids?: string[];
  /** Of those, only tickets that were checked in. */
  checked_in_only?: boolean;
  add_on_ids?: string[];
  emails?: string[];
}

/** Whom a message is for; a campaign is one. */
export interface Addressing {
  brandId: string;
  event_id: string | null;
  channel: Channel;
  purpose: Purpose;
  audience: Audience;
  /** Of one that goes out by itself. */
  automationId?: string;
}

export type Recipient = Person & { to: string };

/** By "<brand's id> <address>". */
export const unsubscribed = table<{ id: string }>();

export const addressOn = (channel: Channel, { email, phone = "" }: Person): string =>
  channel === "sms" ? phone : email.toLowerCase();

export const hasUnsubscribed = (world: World, brandId: string, to: string) =>
  !!unsubscribed(world).find(`${brandId} ${to}`);

/** Whoever agrees anew is written to again. */
export function subscribeAgain(world: World, brandId: string, person: Person, channels: Channel[]): void {
  for (const channel of channels) unsubscribed(world).remove(`${brandId} ${addressOn(channel, person)}`);
}

/** By their ids, who has agreed to the brand's e-mails, or texts, and not unsubscribed. */
export const agreedTo = (world: World, brandId: string, channel: Channel): Set<string> =>
  new Set(
    subscribersOf(world, brandId, channel)
      .filter((person) => !hasUnsubscribed(world, brandId, addressOn(channel, person)))
      .map(({ id }) => id),
  );

/** Who has agreed to the brand's e-mails, or to texts to the number that they have now. */
function subscribersOf(world: World, brandId: string, channel: Channel) {
  const agreed = ordersOfBrand(world, brandId).filter(
    ({ optIn, smsOptIn, agreedWith = brandId }) => (channel === "sms" ? smsOptIn : optIn) && agreedWith === brandId,
  );
  const markOf = (id: string, phone = "") => (channel === "sms" ? `${id} ${phone}` : id);
  const marks = new Set(agreed.map(({ customerId, billing }) => markOf(customerId, billing.phone)));
  return customers(world).all(
    ({ id, phone, subscribedTo }) =>
      marks.has(markOf(id, phone)) || (channel === "email" && !!subscribedTo?.includes(brandId)),
  );
}

function groupsOf(world: World, { brandId, event_id, audience, automationId }: Addressing) {
  const eventId = event_id ?? "";
  const people = (ids: (string | undefined)[]): Person[] => ids.flatMap((id) => customers(world).find(id) ?? []);
  const orders = () => salesOf(world, eventId).orders;
  const buyers = (test: (order: Order) => boolean) =>
    people(
      orders()
        .filter(test)
        .map(({ customerId }) => customerId),
    );
  type Test = (ticket: Item) => boolean;
  const ticketsOf = ({ tickets }: Order, test: Test = () => true) =>
    tickets.filter((each) => isLive(each) && test(each));
  const peopleOf = (named: (ticket: Item, order: Order) => Person[], test?: Test): Person[] =>
    orders().flatMap((order) =>
      ticketsOf(order, test)
        .flatMap((ticket) => named(ticket, order))
        .map((person) => {
          const account = person.email === order.billing.email && customers(world).find(order.customerId);
          return account || person;
        }),
    );
  /** Whose name is on the tickets. A guest who was named later takes the buyer's place. */
  const holders = (test?: Test) => peopleOf(namesOn, test);
  const withTicket = (test?: Test) => peopleOf(toldAbout, test);
  /** Nobody is reminded by itself of a ticket or an add-on that is still to be approved or paid. */
  const isMeant: Test = ({ status }) => !automationId || status !== "pending";
  const without = (these: Person[], those: Person[]) => {
    const known = new Set(those.map(({ email }) => email.toLowerCase()));
    return these.filter(({ email }) => !known.has(email.toLowerCase()));
  };
  const came = () => holders(({ checkIn }) => !!checkIn);
  const waiting = () => people(salesOf(world, eventId).waitingList.map(({ customerId }) => customerId));
  const registered = () =>
    preRegistrations(world)
      .all((row) => row.eventId === eventId)
      .map(({ name, email }): Person => ({ firstName: name.split(" ")[0] ?? "", lastName: "", email }));
  const team = (scope: Scope, id: string, only?: Role): Person[] =>
    teamOf(world, scope, id)
      .filter(({ enabled, role }) => enabled && (!only || role === only))
      .flatMap(({ userId }) => world.users.find(userId) ?? []);
  const named = () => {
    const known = new Map([...subscribersOf(world, brandId, "email"), ...withTicket()].map((one) => [one.email, one]));
    const emails = (audience.emails ?? []).map((email) => email.trim().toLowerCase());
    return emails.map((email) => known.get(email) ?? { firstName: "", lastName: "", email });
  };
  return {
    event_all: () => withTicket(isMeant),
    event_ticket_types() {
      const isChosen = (ticket: Item) =>
        isMeant(ticket) && !!audience.ticket_type_ids?.map(String).includes(ticket.typeId);
      if (!audience.checked_in_only) return withTicket(isChosen);
      return holders((ticket) => isChosen(ticket) && !!ticket.checkIn);
    },
    event_checked_in: came,
    event_not_checked_in: () => without(holders(isMeant), came()),
    event_orders_no_checked_in: () =>
      buyers((order) => ticketsOf(order, isMeant).length > 0 && !order.tickets.some(({ checkIn }) => checkIn)),
    event_waiting_list: () => without(waiting(), withTicket()),
    event_waiting_list_all: waiting,
    event_preregistered: () => without(registered(), withTicket()),
    event_preregistered_all: registered,
    event_abandoned_carts: () =>
      without(people(visitsOf(world, eventId).map((visit) => visit.abandoned?.customerId)), withTicket()),
    event_refunded: () => buyers(({ refunds }) => refunds.length > 0),
    event_opted_in: () => withTicket(),
    event_sms_opted_in: () => withTicket(),
    event_addon_holders: () =>
      buyers(({ addOns }) =>
        addOns.some((item) => isLive(item) && isMeant(item) && audience.add_on_ids?.map(String).includes(item.typeId)),
      ),
    event_influencers: () => team("event", eventId, "promoter"),
    /** Buyers whose friends have bought. */
    event_referrers: () => people(orders().map(({ referrerId }) => referrerId)),
    event_specific_emails: named,
    event_team: () => team("event", eventId),
    brand_subscribers: () => subscribersOf(world, brandId, "email"),
    brand_sms_subscribers: () => subscribersOf(world, brandId, "sms"),
    brand_fans_not_attending: () => without(subscribersOf(world, brandId, "email"), withTicket()),
    brand_team: () => team("brand", brandId),
  };
}

export const needsEvent = (type: string): boolean => type.startsWith("event_") || type === "brand_fans_not_attending";

/**
 * Everybody whom a message would reach now, once per address. Marketing goes only to those who agreed to it (a team
 * needs no asking), and neither it nor a message to subscribers reaches anybody who has unsubscribed.
 */
export function recipientsOf(world: World, message: Addressing): Recipient[] {
  const { brandId, event_id, channel, purpose, audience } = message;
  const groups: Record<string, () => Person[]> = groupsOf(world, message);
  if (!Object.hasOwn(groups, audience.type)) return [];
  if (needsEvent(audience.type) && world.events.find(event_id ?? "")?.ownerId !== brandId) return [];

  const needsConsent =
    purpose === "marketing"
      ? !audience.type.endsWith("_team")
      : /subscribers|opted_in|fans|abandoned/.test(audience.type);
  const agreed = needsConsent && new Set(subscribersOf(world, brandId, channel).map(({ email }) => email));
  const found = new Map<string, Recipient>();
  for (const person of groups[audience.type]!()) {
    const { firstName, lastName, email, phone } = person;
    const to = addressOn(channel, person);
    if (!to || found.has(to) || (agreed && !agreed.has(email.toLowerCase()))) continue;
    if ((agreed || purpose === "marketing") && hasUnsubscribed(world, brandId, to)) continue;
    found.set(to, { firstName, lastName, email, phone, to });
  }
  return [...found.values()];
}

/** Everybody with a ticket, who are written to about the event whatever they agreed to. */
export const ticketHoldersOf = (world: World, { id, ownerId }: EventRow): Recipient[] =>
  recipientsOf(world, {
    brandId: ownerId,
    event_id: id,
    channel: "email",
    purpose: "service",
    audience: { type: "event_all" },
  });
