/*
 * Plays the buyers' website, from the list of events through an event's page and purchase to the
 * receipt. A request becomes a Shopping: the event, the alternative view if the address names one,
 * and the parameters. The same offersOf draws the form and checks what was posted, so a type that
 * isn't offered can't be bought by naming its field. Checkout steps can unlock types, add credit,
 * change the draft and follow up on the order. A purchase collects a draft, lets the steps prepare
 * it, checks the limits, and only then places the order. A Refusal on the way is shown above the
 * form.
 */
import type { Context } from "hono";
import { html } from "hono/html";
import { toWebAddress } from "../../src/kit/values/web-address.ts";
import { withoutSet } from "../../src/websites/page/without-set.ts";
import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { announcedStartOf, announcedVenueOf, hasEnded } from "../events/event-day.ts";
import { alternativeViews, clockAt, isOnPage } from "../events/event-rules.ts";
import { subscribeAgain } from "../messaging/audiences.ts";
import { groupBy, sum } from "../rows.ts";
import { customers, linkOwner } from "../sales/customers.ts";
import { grossOf, isLive, itemsOf, owedOf, paidOf, toMoneyText } from "../sales/figures.ts";
import { findOrder, ordersWithType, visitsOf } from "../sales/ledger.ts";
import type { Attribution, Order, OrderStatus, Traffic, Visit } from "../sales/records.ts";
import { isAfterLastEntry, placeOrder, ticketLinesOf } from "../sales/writes.ts";
import { attendeeMapOf } from "../site/map/attendee-map.ts";
import {
  addOns,
  addOnStockOf,
  fullAddOnNameOf,
  isCancelled,
  isDayUnknown,
  isPublic,
  soldNameOf,
  ticketTypes,
  type TicketTypeRow,
} from "../tickets/inventory.ts";
import { isAbove, isForEverybody, isHidden, isSoldOut, sellableOf } from "../tickets/on-offer.ts";
import { whenAndWhere } from "../times.ts";
import { publicLineupOf } from "../websites/lineup.ts";
import type { EventRow, World } from "../world.ts";
import { checkoutSteps, SHOP_PATH, shopPathOf, type ShopDraft, type Shopping } from "./checkout.ts";
import { addOutsidePage, inlineScript, outsidePage, readForm } from "./frame.ts";
import { fieldOf, shopForm, type Offer } from "./shop-form.ts";

/**
 * Used where a type or add-on sets no limit of its own.
 */
export const MOST_PER_ORDER = 20;

/**
 * Compares clock texts such as "2099-01-01 10:00:00" in the event's own time, so both bounds must
 * be written in that form. The start is included, the end isn't, and a missing bound leaves that
 * side open.
 */
function isBetween(world: World, event: EventRow, start?: string | null, end?: string | null): boolean {
  const now = clockAt(event, world.now());
  return (!start || start <= now) && (!end || now < end);
}

const haveSalesEnded = (world: World, event: EventRow) =>
  isCancelled(event) ||
  // One that was brought forward may still have its old end of sales.
  hasEnded(world, event) ||
  !isBetween(world, event, "", event.salesEndDate);

/**
 * Doesn't look at stock or at types: an event can be on sale with nothing left to choose.
 */
export const isOnSale = (world: World, event: EventRow) =>
  event.status === "published" && !haveSalesEnded(world, event) && isBetween(world, event, event.salesStartDate);

/** The organiser says until when buyers read that an event is postponed, whether to when, and who is refunded. */
function noticeOf(world: World, event: EventRow): string | undefined {
  if (isCancelled(event)) return "This event is cancelled.";
  // Without an end the notice stays for as long as the event is marked as postponed.
  if (!event.flagPostponed || !isBetween(world, event, "", event.postponedUntil)) return undefined;
  const start = announcedStartOf(event);
  const news = start
    ? `This event is postponed to ${whenAndWhere(start)}.`
    : "This event is postponed. The new date follows.";
  return [news, event.postponedRefundPolicyText].filter(Boolean).join(" ");
}

/** A type may wait until the one before it has sold out. One whose sales have ended holds nothing up. */
function isItsTurn(world: World, event: EventRow, type: TicketTypeRow, onOffer: TicketTypeRow[]): boolean {
  // Needs the list in its sort order, so that the last match is the nearest type before this one.
  // Only the end of sales is checked: a type whose sales haven't begun still holds up the next.
  const before = onOffer
    .filter((other) => isAbove(other, type))
    .findLast(({ salesEnd }) => isBetween(world, event, "", salesEnd));
  // Only an explicit false makes a type wait; a missing value means that it doesn't.
  return type.flagAlwaysAvailable !== false || !before || isSoldOut(world, before);
}

/** What of an event's types buyers can choose at this hour. */
export function typesOnOffer(
  world: World,
  event: EventRow,
  isShown = (type: TicketTypeRow) => isForEverybody(world, event, type),
): TicketTypeRow[] {
  // With an unknown day no entry time can have passed, so nothing is over.
  const isOver = (type: TicketTypeRow) =>
    !isDayUnknown(event) &&
    (isAfterLastEntry(world, event, type) || (!!type.slotGroupId && !isBetween(world, event, "", type.checkInEnd)));
  // Types outside their sales period stay in this list, because isItsTurn must see one that hasn't
  // started. They are dropped in the second filter.
  const types = ticketTypes(world)
    .all((type) => type.eventId === event.id && type.active && isShown(type) && !isOver(type))
    .toSorted((a, b) => a.sortOrder - b.sortOrder);
  return types.filter(
    (type) => isBetween(world, event, type.salesStart, type.salesEnd) && isItsTurn(world, event, type, types),
  );
}

function offersOf(world: World, shopping: Shopping): Offer[] {
  const { event } = shopping;
  // A left of null means no stock limit, and a limit of 0 or null means the general 20. So 7 left
  // without a limit gives 7, 50 left with a limit of 4 gives 4, and null without a limit gives 20.
  const most = (left: number | null, limit?: number | null) => Math.min(left ?? Infinity, limit || MOST_PER_ORDER);
  const steps = checkoutSteps(world).all();
  // A step's unlock is enough by itself: it overrides both the choice of page and the hiding.
  const isShown = (type: TicketTypeRow) =>
    (isOnPage(world, type, shopping.viewId) && !isHidden(world, event, type)) ||
    steps.some((step) => step.unlocks?.(type, shopping));
  const tickets = typesOnOffer(world, event, isShown).map((type): Offer => {
    const holdId = steps.map((step) => step.holdIdOf?.(type, shopping)).find(Boolean);
    // The first step with an answer decides. A count of 0 is an answer here and must not fall
    // through to the stock, so only undefined is passed over.
    const kept = steps.map((step) => step.keptSeatsOf?.(type, shopping)).find((count) => count !== undefined);
    // Cuts the seconds, so that slots of the same type name differ by a text such as "2099-01-01
    // 10:00".
    const start = type.slotGroupName && type.checkInStart?.slice(0, 16);
    const soldAt = toWebAddress(type.externalRedirect);
    return {
      kind: "tickets",
      typeId: type.id,
      holdId,
      name: [soldNameOf(type), start].filter(Boolean).join(", "),
      price: type.faceValue,
      most: soldAt ? 0 : most(kept ?? sellableOf(world, type, holdId), type.maxQuantity),
      soldAt,
    };
  });
  // The view may list numbers while the rows' ids are text. No view, or an empty list, offers all
  // of the event's active add-ons.
  const chosen = alternativeViews(world).find(shopping.viewId)?.addOns?.map(String) ?? [];
  const extras = addOns(world)
    .all((row) => row.eventId === event.id && row.active && (!chosen.length || chosen.includes(row.id)))
    .map((row): Offer => ({
      kind: "addOns",
      typeId: row.id,
      name: fullAddOnNameOf(world, row),
      price: row.faceValue,
      most: most(addOnStockOf(world, row), row.maxQuantity),
    }));
  return [...tickets, ...extras];
}

function trafficOf(c: Context): Traffic {
  const { utm_source: source = "direct", utm_medium: medium = "none", utm_campaign: campaign } = c.req.query();
  const agent = c.req.header("User-Agent") ?? "";
  // The first name found wins, so the order of names matters: Android's agent also says Linux, and
  // Chrome's also says Safari.
  const named = (...names: string[]) => names.find((name) => agent.includes(name)) ?? "Other";
  const device = agent.includes("Mobile") ? "mobile" : "desktop";
  return {
    source,
    medium,
    campaign,
    device,
    system: named("Android", "Windows", "Mac", "Linux"),
    browser: named("Firefox", "Chrome", "Safari"),
  };
}

function creditOf(world: World, shopping: Shopping): Attribution {
  const { ref, friend } = shopping.params;
  // The friend parameter is a customer's id. An event that disables referrals drops it before it
  // is looked up.
  const referrer = shopping.event.flagDisableReferral ? undefined : customers(world).find(friend);
  const own = { viewId: shopping.viewId, promoterId: linkOwner(world, ref)?.id, referrerId: referrer?.id };
  // Steps come after the shop's own credit and win on the same field, a later step over an earlier
  // one. A step without credit gives undefined, which Object.assign skips.
  return Object.assign(
    own,
    ...checkoutSteps(world)
      .all()
      .map((step) => step.credit?.(shopping)),
  );
}

/**
 * Runs on the draft after the steps have prepared it, so it judges the lines that will really be
 * ordered.
 */
function checkLimits(world: World, { minOrder, maxTicketsPerOrder }: EventRow, { buyer, tickets }: ShopDraft): void {
  // The typed address is put in lower case, so spelling it with capitals doesn't start a new
  // allowance.
  const isBuyers = ({ customerId }: Order) => customers(world).find(customerId)?.email === buyer.email.toLowerCase();
  // A type may stand in several lines, for example with different holds, so the lines are added up
  // before any limit is applied.
  const wanted = [...groupBy(tickets, ({ typeId }) => typeId)].map(([typeId, lines]) => ({
    type: ticketTypes(world).find(typeId)!,
    count: sum(lines, ({ quantity }) => quantity),
  }));
  for (const { type, count } of wanted) {
    const { quantityIncrement: step, maxQuantityPerAccount: most } = type;
    // Three tickets in steps of 2 leave 1 and are refused; no step, or 0, sets no rule.
    if (step && count % step) throw new Refusal(422, `${soldNameOf(type)} must be bought in multiples of ${step}`);
    const bought = ordersWithType(world, type)
      .filter(isBuyers)
      .flatMap((order) => order.tickets);
    // Tickets that are no longer live, such as refunded ones, free their share of the allowance.
    const owned = bought.filter((ticket) => ticket.typeId === type.id && isLive(ticket)).length;
    if (most && owned + count > most)
      throw new Refusal(422, `You can have at most ${most} of ${soldNameOf(type)} in all your orders`);
  }
  // Tables count as 0, so an order of tables alone passes the minimum below, which is skipped at
  // 0.
  const count = sum(wanted, (each) => (each.type.kind === "table" ? 0 : each.count));
  if (minOrder && count && count < minOrder) throw new Refusal(422, `Minimum tickets per order: ${minOrder}`);
  if (maxTicketsPerOrder && count > maxTicketsPerOrder)
    throw new Refusal(422, `Maximum tickets per order: ${maxTicketsPerOrder}`);
}

/** An organiser may approve each order, or those with certain types. */
export const firstStatusOf = (event: EventRow, types: TicketTypeRow[]): OrderStatus =>
  [event, ...types].some(({ flagRequireOrderApproval }) => flagRequireOrderApproval) ? "Pending" : "Paid";

/** Whoever pays for the whole table fills it. */
const peopleAt = ({ kind, minGuests, maxGuests, guestPrice }: TicketTypeRow): number =>
  kind === "table" ? ((guestPrice ? minGuests : maxGuests) ?? 1) : 1;

/**
 * Checks run from the event to the buyer, the offers, the add-ons and the limits. They throw
 * before placeOrder, so a refusal here leaves no order behind.
 */
function buy(world: World, shopping: Shopping, details: Attribution & { traffic: Traffic }): Order {
  const { event, params } = shopping;
  const { firstName = "", lastName = "", email = "", phone, promo } = params;
  // Also stops a purchase from a preview, whose page opens although the event isn't published.
  if (!isOnSale(world, event)) throw new Refusal(422, "Tickets aren't on sale");
  if (toWebAddress(event.externalUrl)) throw new Refusal(422, "Tickets are sold on another website");
  if (!/^\S+@\S+$/.test(email)) throw new Refusal(422, "Enter an email address");
  const buyer = { firstName, lastName, email, phone: phone || undefined };
  // Consent to texts needs a phone number besides the ticked box.
  const consents = { optIn: !!params.optIn, smsOptIn: !!params.optIn && !!phone };
  const draft: ShopDraft = { ...details, ...consents, buyer, tickets: [], addOns: [] };
  // Nobody is their own friend.
  if (customers(world).find(draft.referrerId)?.email === email.toLowerCase()) draft.referrerId = undefined;
  for (const offer of offersOf(world, shopping)) {
    // A missing or empty field counts as 0. Text that isn't a number becomes NaN, which isn't
    // above any limit and is skipped below like 0.
    const quantity = Number(params[fieldOf(offer)] || 0);
    if (quantity > offer.most) throw new Refusal(422, `You can have at most ${offer.most} of ${offer.name}`);
    const { typeId, holdId, price } = offer;
    // The offer's kind is also the name of the draft's list.
    if (quantity) draft[offer.kind].push({ typeId, holdId, price, quantity });
  }
  // Waits until all tickets are in the draft, since an add-on is judged by the tickets bought with
  // it.
  for (const { typeId: addOnId, quantity } of draft.addOns) {
    const addOn = addOns(world).find(addOnId)!;
    // An add-on without a list of required types goes with any ticket.
    const tickets = draft.tickets.filter(({ typeId }) => addOn.prerequisiteTicketTypeIds?.includes(typeId) ?? true);
    if (!tickets.length) throw new Refusal(422, `${addOn.name} needs a ticket that it goes with`);
    // A number per ticket goes before the flag, which means one per ticket; with neither, only the
    // offer's own limit holds.
    const perTicket = addOn.limitPerTicket || (addOn.flagLimitToTicketQuantity ? 1 : Infinity);
    // A table counts its people: one table for four, at one drink each, allows 4, so 7 are
    // refused.
    const most = perTicket * sum(tickets, (line) => line.quantity * peopleAt(ticketTypes(world).find(line.typeId)!));
    if (quantity > most) throw new Refusal(422, `You can have at most ${most} of ${addOn.name} with these tickets`);
  }
  const types = draft.tickets.map(({ typeId }) => ticketTypes(world).find(typeId)!);
  // Set before the steps run, so that they find a status on the draft.
  draft.status = firstStatusOf(event, types);
  // Pairs each type with its line by position, so it must run before a step can add or move lines.
  for (const [place, type] of types.entries()) {
    if (type.kind !== "table") continue;
    const line = draft.tickets[place]!;
    // Without a deposit of its own, a table is paid in full.
    line.depositPercent = type.depositPercent ?? 100;
    // Two tables for four make 8 guests. An order without tables leaves the count unset.
    draft.guestCount = (draft.guestCount ?? 0) + line.quantity * peopleAt(type);
  }

  const steps = checkoutSteps(world).all();
  // Must come before the two checks below: a step sets promoCode when it knows the code, and may
  // change the lines that the limits count.
  for (const step of steps) step.prepare?.(draft, shopping);
  if (promo?.trim() && !draft.promoCode) throw new Refusal(422, "This promo code isn't known");
  checkLimits(world, event, draft);
  // Each offer has said how many there are, and what is seated has its seats.
  const order = placeOrder(world, event, draft, { overridesStock: true });
  // Follows the order, so that a refused purchase signs nobody up.
  if (draft.optIn) subscribeAgain(world, event.ownerId, buyer, draft.smsOptIn ? ["email", "sms"] : ["email"]);
  // Steps get the finished order here, with its id, to do what must not happen for a refused one.
  for (const step of steps) step.placed?.(order, shopping);
  return order;
}

/** An embed shows the shop in a frame, as high as its page, and takes over after the purchase. */
const tellPageAround = (isBought: boolean) =>
  inlineScript(`parent.postMessage({ shop: { height: document.body.offsetHeight, isBought: ${isBought} } }, "*")`);

export function addShop(api: Api): void {
  const { app, world } = api;
  const about = "Buy tickets, and see the sale arrive in the dashboard.";
  const linkTo = (event: EventRow) => html`<p class="card"><a href="${shopPathOf(event)}">${event.displayName}</a></p>`;
  addOutsidePage(api, { name: "shop", title: "Shop", about }, () =>
    world.events.all((event) => isOnSale(world, event)).map(linkTo),
  );

  app.get(`${SHOP_PATH}/tour/:slug`, (c) => {
    const tour = world.tours.all(({ slug }) => slug === c.req.param("slug")).at(0);
    if (!tour) return c.html(outsidePage("Shop", html`<p class="card">There is no such tour.</p>`), 404);
    // Leaves out whether sales have begun, so that a tour also shows dates that can't be bought
    // yet.
    const isToCome = (event: EventRow) =>
      event.status === "published" && isPublic(event) && !isCancelled(event) && !hasEnded(world, event);
    const events = world.events.all((event) => tour.eventIds.includes(event.id) && isToCome(event));
    return c.html(outsidePage(tour.displayName, events.map(linkTo)));
  });

  // An event without a public line-up counts as one with no sets and no performers, and gets no
  // section.
  const lineupOf = ({ id }: EventRow) => {
    const { sets = [], performers = [] } = publicLineupOf(world, id) ?? {};
    const set = ({ title, starts_at, stage_name }: (typeof sets)[number]) =>
      html`<li><strong>${title}</strong> ${whenAndWhere(starts_at, stage_name)}</li>`;
    return performers.length || sets.length
      ? html`<section id="lineup" class="card">
          <h2>Line-up</h2>
          <ul>
            ${sets.map(set)} ${withoutSet(performers, sets).map(({ name }) => html`<li><strong>${name}</strong></li>`)}
          </ul>
        </section>`
      : "";
  };

  app.on(["GET", "POST"], `${SHOP_PATH}/event/:slug`, async (c) => {
    // A view's slug goes before an event's. If one matches, the event is found by the view's
    // eventId and the address no longer matters.
    const [view] = alternativeViews(world).all(({ slug }) => slug === c.req.param("slug"));
    const [event] = world.events.all(({ id, slug }) => (view ? id === view.eventId : slug === c.req.param("slug")));
    if (!event || (event.status !== "published" && c.req.query("pk") !== event.previewKey))
      return c.html(outsidePage("Shop", html`<p class="card">There is no such event.</p>`), 404);
    const isBuying = c.req.method === "POST";
    // Posted fields come last and win over the query, while parameters that the form lacks, such
    // as ref, are kept for the purchase.
    const shopping = { event, viewId: view?.id, params: { ...c.req.query(), ...(isBuying && (await readForm(c))) } };
    const notice = noticeOf(world, event);
    const next = world.events.find(String(event.supersededByEventId));
    // The view's venue replaces the event's only if it has a name. It then brings its own hiding
    // along, so the event's date can't reveal or hide it.
    const { displayName, venueHidden, hideVenueUntil } = view?.venue ?? {};
    const venue = displayName
      ? { displayName, flagHidden: !!venueHidden, hideUntil: hideVenueUntil ?? undefined }
      : event.venue;
    const soldAt = toWebAddress(event.externalUrl);
    // A function, because the page is finished in two places: with the plain form, or with a
    // refusal above it.
    const page = (body: unknown) =>
      outsidePage(view?.displayName || event.displayName || "Shop", [
        html`<p>
          ${whenAndWhere(
            view?.startDate || announcedStartOf(event),
            announcedVenueOf(world, { ...event, venue }).displayName,
          )}
        </p>`,
        notice && html`<p class="card">${notice}</p>`,
        next?.status === "published" &&
          haveSalesEnded(world, event) && [html`<p>This event has been replaced:</p>`, linkTo(next)],
        body,
        lineupOf(event),
        attendeeMapOf(world, event.id),
        tellPageAround(false),
      ]);
    // Declared outside the try, so that a refused purchase can show the form again. It is still
    // undefined if the refusal came while the form was being made.
    let form: unknown;
    try {
      const more = checkoutSteps(world)
        .all()
        .map((step) => step.show?.(shopping));
      // Built before the purchase, so after a refusal it shows the offers as they stood when the
      // request came in.
      form = soldAt
        ? html`<p class="card"><a href="${soldAt}">Get tickets</a></p>`
        : shopForm(event, offersOf(world, shopping), shopping.params, more);
      const details = { ...creditOf(world, shopping), traffic: trafficOf(c) };
      const visits = visitsOf(world, event.id);
      // Numbered by its place: with 12 visits recorded, this one would be 13.
      const visit: Visit = { ...details, id: String(visits.length + 1), at: world.now().getTime(), stage: "page" };
      if (!isBuying) {
        // Looking at a preview isn't recorded as a visit.
        if (event.status === "published") visits.push(visit);
        return c.html(page([!isOnSale(world, event) && html`<p class="card">Tickets aren't on sale.</p>`, form]));
      }
      const { id: orderId } = buy(world, shopping, details);
      // The purchase ends the visit that opened the page, if it was opened.
      const last = visits.at(-1);
      // A page visit from before the world started is left alone. Of 12 visits the last is taken
      // off and its id 12 used again, so ids still match their places.
      const opened = last?.stage === "page" && last.at >= world.startedAt.getTime() ? visits.pop() : undefined;
      visits.push({ ...visit, id: opened?.id ?? visit.id, stage: "bought", orderId });
      // Status 303 makes the browser fetch the receipt with a GET, so reloading it doesn't buy
      // again.
      return c.redirect(`${SHOP_PATH}/order/${orderId}`, 303);
    } catch (refusal) {
      // Other errors are real failures and go on to the app; a refusal becomes a page with its own
      // status.
      if (!(refusal instanceof Refusal)) throw refusal;
      return c.html(page([html`<p role="alert" class="card bad">${refusal.message}</p>`, form]), refusal.status);
    }
  });

  app.get(`${SHOP_PATH}/order/:id`, (c) => {
    const order = findOrder(world, c.req.param("id"));
    if (!order) return c.redirect(SHOP_PATH);
    const money = (amount: number) => toMoneyText(amount, order.currency);
    // The first sum takes in all items, the second only the fees of live ones.
    const [items, fees] = [sum(itemsOf(order), grossOf), sum(itemsOf(order).filter(isLive), ({ fee }) => fee)];
    const charges = order.charges.filter(({ type }) => type === "charge");
    const [total, owed] = [items + sum(charges, ({ amount }) => amount), owedOf(order)];
    // Something must be paid and something still owed. With a total of 1000 and 750 owed, the
    // heading says 250 of 1000 paid; otherwise it gives the total and the order's status.
    const isPartlyPaid = owed > 0 && paidOf(order) > 0;
    const receipt = html`<article class="good">
      <h2>
        ${isPartlyPaid ? `${money(total - owed)} of ${money(total)} paid` : `${money(total)}, ${order.status.toLowerCase()}`}
      </h2>
      ${fees > 0 && html`<p>${money(items - fees)} + ${money(fees)} booking fees</p>`}
      ${charges.map(({ name, amount }) => html`<p>${name}: ${money(amount)}</p>`)}
      ${ticketLinesOf(world, order).map((line) => html`<p>${line}</p>`)}
      <p class="row">
        <a href="/_outside/mailbox">Open the mailbox</a> <a href="/_outside/door/${order.eventId}">Go to the door</a>
      </p>
    </article>`;
    // Tells an embedding page that the purchase is done, where the event's page reports false.
    return c.html(outsidePage(`Order ${order.id}`, [receipt, tellPageAround(true)]));
  });

  // The rest of the buyers' site isn't played.
  app.get(`${SHOP_PATH}/*`, (c, next) =>
    c.req.path.startsWith(`${SHOP_PATH}/resources/`) ? next() : c.redirect(SHOP_PATH),
  );
}
