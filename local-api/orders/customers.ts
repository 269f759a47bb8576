// A brand's customers, added up from the ledger whenever they are asked for.
import type { Context } from "hono";
import { searchForPhone } from "../../src/kit/values/typed-search.ts";
import { readAttributes, Refusal, refuseFields } from "../answers.ts";
import type { Api } from "../api.ts";
import { DAY, SECOND } from "../clock.ts";
import { announcedStartOf } from "../events/event-day.ts";
import { csvFile } from "../files.ts";
import { queueExport } from "../kernel/export-tasks.ts";
import { agreedTo } from "../messaging/audiences.ts";
import type { Channel } from "../messaging/records.ts";
import { nameOf } from "../names.ts";
import { pageOf, searchIn } from "../paging.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { brandFor, userFor } from "../rights.ts";
import { sum } from "../rows.ts";
import { customers } from "../sales/customers.ts";
import { convert, revenueOf, ticketCountOf, toDecimal } from "../sales/figures.ts";
import { ordersOfBrand, visitsOf } from "../sales/ledger.ts";
import type { Attribution, CustomerRow, Order } from "../sales/records.ts";
import { table } from "../table.ts";
import { toApiTime } from "../times.ts";
import type { World } from "../world.ts";

/**
 * One person's dealings with one brand. The lists start empty and fill while `brandCustomersOf`
 * walks the ledger, so an entry is complete only once that has returned.
 */
interface BrandCustomer {
  person: CustomerRow;
  /** Whether they may be sent the brand's marketing. */
  agreed: Record<Channel, boolean>;
  orders: Order[];
  /** The orders that came by their link. */
  referred: Order[];
  clicks: number;
}

/** Those who bought from the brand, sold for it or signed up with it, by their ids. */
export function brandCustomersOf(world: World, brandId: string): Map<string, BrandCustomer> {
  const found = new Map<string, BrandCustomer>();
  // Both groups are looked up once for the brand rather than again for each person.
  const [byEmail, byText] = [agreedTo(world, brandId, "email"), agreedTo(world, brandId, "sms")];
  // Finds a person's entry or starts an empty one, so it may be called repeatedly for the same id
  // without losing orders already collected. An id that matches no customer gives undefined, which
  // is why the callers below use `?.` or test the result.
  function entry(id: string | undefined) {
    const person = customers(world).find(id);
    if (person && !found.has(person.id)) {
      const agreed = { email: byEmail.has(person.id), sms: byText.has(person.id) };
      found.set(person.id, { person, agreed, orders: [], referred: [], clicks: 0 });
    }
    return person && found.get(person.id);
  }
  // One referrer at most is credited for an order or a visit: the promoter if there is one, else
  // the referrer.
  const referrerOf = ({ promoterId, referrerId }: Attribution) => entry(promoterId ?? referrerId);
  for (const order of ordersOfBrand(world, brandId)) {
    // An order lands with its buyer here and with its referrer below. Those can be the same
    // person, who then has it in both lists.
    entry(order.customerId)?.orders.push(order);
    referrerOf(order)?.referred.push(order);
  }
  // Visits are counted one by one, so two visits by the same link are two clicks. Visits without a
  // known referrer count for nobody.
  for (const event of world.events.all(({ ownerId }) => ownerId === brandId))
    for (const referrer of visitsOf(world, event.id).map(referrerOf)) if (referrer) referrer.clicks++;
  // Someone who already has an entry keeps it unchanged. The others get one with no orders and no
  // clicks, which is what `isSubscriberOnly` looks for.
  for (const { id, subscribedTo } of customers(world).all()) if (subscribedTo?.includes(brandId)) entry(id);
  return found;
}

/**
 * Sorted, so that the lists and the export's columns come in the same order however the orders are
 * arranged.
 */
const currenciesOf = (orders: Order[]) => [...new Set(orders.map(({ currency }) => currency))].toSorted();
/**
 * Adds up only the orders placed in this currency; the others count as 0 and nothing is converted.
 */
const revenueIn = (orders: Order[], currency: string) =>
  Number(
    toDecimal(
      sum(orders, (order) => (order.currency === currency ? revenueOf(order) : 0)),
      currency,
    ),
  );
const revenueList = (orders: Order[]) =>
  currenciesOf(orders).map((currency) => ({ currency, revenue: revenueIn(orders, currency) }));
/**
 * Each order is converted before it is added, which makes customers with different currencies
 * comparable. It serves sorting and the summary check, while the shown revenue stays in its own
 * currency.
 */
const inDollars = (orders: Order[]) => sum(orders, (order) => convert(revenueOf(order), order.currency, "USD"));
/**
 * The set drops an order that is in both lists. Somebody who buys for 50 by their own link has a
 * total of 50 and a referred revenue of 50, but an impact of 50 and not 100.
 */
const impactOf = ({ orders, referred }: BrandCustomer) => [...new Set([...orders, ...referred])];
/**
 * An order whose ticket count is 0 doesn't make its event attended, and two orders for one event
 * count once.
 */
const eventCountOf = (orders: Order[]) => new Set(orders.filter(ticketCountOf).map(({ eventId }) => eventId)).size;
const isSubscriberOnly = ({ orders, referred, clicks }: BrandCustomer) => !orders.length && !referred.length && !clicks;
const yesOrNo = (isSo: boolean) => (isSo ? "yes" : "no");

/**
 * The keys are the values that `sortBy` may have. The type admits undefined so that a lookup has
 * to be checked before use.
 */
const SORTS: Record<string, ((customer: BrandCustomer) => number | string) | undefined> = {
  name: ({ person }) => nameOf(person),
  usdRatedImpactRevenue: (customer) => inDollars(impactOf(customer)),
  usdRatedTotalRevenue: ({ orders }) => inDollars(orders),
  usdRatedReferredRevenue: ({ referred }) => inDollars(referred),
  eventsAttended: ({ orders }) => eventCountOf(orders),
  ticketsPurchased: ({ orders }) => sum(orders, ticketCountOf),
  referredTickets: ({ referred }) => sum(referred, ticketCountOf),
  impressions: ({ clicks }) => clicks,
};

const collator = new Intl.Collator("en");

/**
 * Without a choice, the customers with the highest impact come first. Any `sortOrder` other than
 * "asc" sorts downwards.
 */
function sorted(rows: BrandCustomer[], sortBy = "usdRatedImpactRevenue", sortOrder = "desc"): BrandCustomer[] {
  const valueOf = SORTS[sortBy];
  if (!valueOf) throw new Refusal(422, "Customers can't be sorted by this");
  // One sort key gives the same type for every row, so testing the first value is enough.
  const compare = (a: number | string, b: number | string) =>
    typeof a === "number" ? a - Number(b) : collator.compare(a, String(b));
  // The value is worked out once per row, because the comparison runs many times and some values
  // add up all of a customer's orders. The sort is stable, so equal customers keep their order in
  // either direction.
  return rows
    .map((row) => ({ row, value: valueOf(row) }))
    .toSorted((a, b) => (sortOrder === "asc" ? 1 : -1) * compare(a.value, b.value))
    .map(({ row }) => row);
}

/**
 * The list, the details and the export all use this shape, so a change here reaches all three. A
 * person without a place has no city or country.
 */
function show(customer: BrandCustomer) {
  const { person, agreed, orders, referred, clicks } = customer;
  return {
    customerId: Number(person.id),
    firstName: person.firstName,
    lastName: person.lastName,
    fullName: nameOf(person),
    email: person.email,
    phone: person.phone,
    city: person.place?.city,
    country: person.place?.country,
    countryCode: person.place?.countryCode,
    brandOptIn: yesOrNo(agreed.email),
    brandSmsOptIn: yesOrNo(agreed.sms),
    eventsAttended: eventCountOf(orders),
    ticketsPurchased: sum(orders, ticketCountOf),
    referredTickets: sum(referred, ticketCountOf),
    impressions: clicks,
    totalRevenue: revenueList(orders),
    referredRevenue: revenueList(referred),
    impactRevenue: revenueList(impactOf(customer)),
    isSubscriberOnly: yesOrNo(isSubscriberOnly(customer)),
  };
}

/**
 * The event has to exist still, as its fields are read without a check. Each ticket repeats the
 * event's details: an order of three tickets gives three equal entries.
 */
function showOrder(world: World, order: Order) {
  const event = world.events.find(order.eventId)!;
  const { id: eventId, displayName, slug, imageURL, venue } = event;
  const booked = {
    eventId,
    eventName: displayName,
    eventSlug: slug,
    eventImageUrl: imageURL,
    eventStartDate: announcedStartOf(event),
  };
  return {
    orderId: order.id,
    eventId,
    status: order.status,
    email: order.billing.email,
    purchasedAt: toApiTime(order.placedAt),
    netRevenue: toDecimal(revenueOf(order), order.currency),
    currency: order.currency,
    disableResale: !!order.isResaleDisabled,
    tickets: order.tickets.map(() => ({ ...booked, venueName: venue?.displayName, venueCity: venue?.city })),
  };
}

/** Where and when somebody agreed to hear from the brand, the latest first. */
export function consentsOf(world: World, brandId: string, person: CustomerRow, orders: Order[]) {
  // An order that doesn't say with whom the buyer agreed counts for this brand, so the orders
  // passed in should be the brand's own.
  const atCheckout = orders
    .filter(({ optIn, smsOptIn, agreedWith = brandId }) => (optIn || smsOptIn) && agreedWith === brandId)
    .map(({ eventId, placedAt }) => ({ source: world.events.find(eventId)!.displayName, at: placedAt }));
  // No time of signing up is read, so one is derived from the id, between 1 and 90 days before the
  // start. For customer 500001 the remainder is 51, which gives 52 days, the same on each request.
  const signedUp = { source: "Event page", at: world.startedAt.getTime() - (1 + (Number(person.id) % 90)) * DAY };
  return [...atCheckout, ...(person.subscribedTo?.includes(brandId) ? [signedUp] : [])]
    .toSorted((a, b) => b.at - a.at)
    .map(({ source, at }) => ({ source, at: toApiTime(at) }));
}

/**
 * A phone number takes precedence over the other searches, and a name over an email address.
 */
function matching(rows: BrandCustomer[], { searchName, searchEmail, searchPhone }: Record<string, string | undefined>) {
  if (searchPhone) {
    const isFound = searchForPhone(searchPhone);
    // People without a phone number never match.
    return rows.filter(({ person }) => !!person.phone && isFound(person.phone));
  }
  const search = searchName ?? searchEmail;
  return searchIn(rows, { search }, ({ person }) => [searchName && nameOf(person), searchEmail && person.email]);
}

/**
 * Each currency adds three columns to the twelve fixed ones, so EUR and USD make eighteen.
 * Headings and lines both go through `currencies` in the same order; a change to one has to be
 * made to the other.
 */
function exportOf(rows: BrandCustomer[]): File {
  // Taken from bought and referred orders alike, so a currency that occurs only in referrals gets
  // its columns too.
  const currencies = currenciesOf(rows.flatMap(impactOf));
  // prettier-ignore
  const headings = [
    "First Name", "Last Name", "Email Address", "Phone Number", "City", "Country", "Events Attended", "Tickets Purchased",
    "Tickets Referred", "Referral Link Clicks", "Brand Opt-In", "Brand SMS Opt-In",
    ...currencies.flatMap((code) => [`Revenue ${code}`, `Referred Revenue ${code}`, `Revenue Impact ${code}`]),
  ];
  const lines = rows.map((row) => {
    const one = show(row);
    // prettier-ignore
    return [
      one.firstName, one.lastName, one.email, one.phone, one.city, one.country, one.eventsAttended, one.ticketsPurchased,
      one.referredTickets, one.impressions, one.brandOptIn, one.brandSmsOptIn,
      ...currencies.flatMap((code) => [row.orders, row.referred, impactOf(row)].map((orders) => revenueIn(orders, code))),
    ];
  });
  return csvFile("customers.csv", [headings, ...lines]);
}

/**
 * One row per brand, with the brand's id. `totals` is text that is only compared, and `readyAt` is
 * a time in milliseconds.
 */
const summaries = table<{ id: string; totals: string; readyAt: number }>();

/** The platform takes a moment over a brand's totals after they have changed. */
function isSummaryRefreshing(world: World, brandId: string, orders: Order[]): boolean {
  // Tickets and dollars joined into one text. A change that leaves both as they were goes
  // unnoticed.
  const [totals, now] = [`${sum(orders, ticketCountOf)} ${inDollars(orders)}`, world.now().getTime()];
  // The first request stores the totals with a `readyAt` of 0, so a brand doesn't start out as
  // refreshing.
  const summary = summaries(world).find(brandId) ?? summaries(world).add({ id: brandId, totals, readyAt: 0 });
  // The new totals are stored along with the deadline, so further requests within the two seconds
  // don't extend it. Another change does.
  if (summary.totals !== totals) Object.assign(summary, { totals, readyAt: now + 2 * SECOND });
  return now < summary.readyAt;
}

/** Both are kept under "brand/customer". */
const notes = table<{ id: string; note: string }>();
/**
 * `of` is built like the key in `openOne`: brand 10, customer 500001.
 */
const socialLinks = table<{ id: string; of: string; social_media: string; url: string }>(() => [
  { id: "1", of: "10/500001", social_media: "Instagram", url: "https://photos.example/night.owl" },
]);

export function addCustomerRoutes({ app, world }: Api): void {
  const path = "/api/crm/customers";

  // Every route here starts with this. What the body says replaces a query parameter of the same
  // name, and the customers are added up afresh, so nothing has to be kept in step with the
  // ledger.
  async function open(c: Context) {
    const sent = { ...c.req.query(), ...(await readAttributes<Record<string, string | undefined>>(c)) };
    const brand = brandFor(c, "brand.customers", String(sent.brandId));
    const all = brandCustomersOf(world, brand.id);
    return { sent, brandId: brand.id, all, rows: [...all.values()] };
  }

  // The lookup is in this brand's customers alone, so a person known only to another brand gets
  // the 404 as well.
  async function openOne(c: Context) {
    const { sent, brandId, all } = await open(c);
    const customer = all.get(c.req.param("id") ?? "");
    if (!customer) throw new Refusal(404, "This isn't one of the brand's customers");
    return { sent, brandId, customer, of: `${brandId}/${customer.person.id}` };
  }

  app.get(path, async (c) => {
    const { sent, brandId, rows } = await open(c);
    const { audience = "all" } = sent;
    // "subscribers" keeps those who only signed up; any value besides that and "all" keeps
    // everyone else.
    const meant = rows.filter((row) => audience === "all" || isSubscriberOnly(row) === (audience === "subscribers"));
    // Filtering comes before paging, so the total in the answer counts the matches and not all
    // customers.
    const page = pageOf(sorted(matching(meant, sent), sent.sortBy, sent.sortOrder), sent, 25);
    // Taken from all rows instead of the page, so the currencies and the refresh check don't
    // change with a search. Referred orders are left out, as their buyers' entries hold them
    // already.
    const orders = rows.flatMap((row) => row.orders);
    const data = {
      customers: page.rows.map(show),
      currencies: currenciesOf(orders).map((currency) => ({ currency })),
      summaryRefreshing: isSummaryRefreshing(world, brandId, orders),
    };
    return c.json({ data, pagination: { total: page.total, limit: page.perPage, offset: page.offset } });
  });

  app.post(`${path}/search`, async (c) => {
    const { sent, rows } = await open(c);
    const found = searchIn(rows, { search: String(sent.query ?? "") }, ({ person }) => [nameOf(person), person.email]);
    // A limit that is missing, 0 or no number becomes 10.
    const hits = found.slice(0, Number(sent.limit) || 10).map(({ person, orders }) => ({
      id: Number(person.id),
      name: nameOf(person),
      email: person.email,
      order_count: orders.length,
    }));
    return c.json({ data: { attributes: { customers: hits } } });
  });

  app.post(`${path}/export`, async (c) => {
    const { rows } = await open(c);
    // The file is built at once from all the brand's customers in the default order; only its
    // delivery is queued.
    const order = { userId: userFor(c, "signedIn").id, type: "export_brand_customers", file: exportOf(sorted(rows)) };
    return c.json({ data: { task_id: queueExport(world, order) } }, 202);
  });

  app.get(`${path}/:id`, async (c) => {
    const { sent, brandId, customer, of } = await openOne(c);
    const { person, orders } = customer;
    // Reversing before the stable sort puts the later of two orders with the same time first.
    const newestFirst = orders.toReversed().toSorted((a, b) => b.placedAt - a.placedAt);
    // The orders have their own paging parameters, renamed here to those that `pageOf` takes.
    const page = pageOf(newestFirst, { limit: sent.ordersLimit, offset: sent.ordersOffset }, 20);
    const details = {
      ...show(customer),
      billingFirstName: person.firstName,
      billingLastName: person.lastName,
      orderCount: orders.length,
      orders: page.rows.map((order) => showOrder(world, order)),
      note: notes(world).find(of)?.note,
      consents: consentsOf(world, brandId, person, orders),
    };
    return c.json({ data: { attributes: [details] } });
  });

  app.put(`${path}/:id/note`, async (c) => {
    const { sent, of } = await openOne(c);
    // A missing note is stored as empty text.
    notes(world).add({ id: of, note: String(sent.note ?? "").trim() });
    return c.body(null, 204);
  });

  app.get(`${path}/:id/social-media`, async (c) => {
    const { of } = await openOne(c);
    return c.json({ data: socialLinks(world).all((link) => link.of === of) });
  });

  // Values are trimmed before the check, so spaces alone count as missing.
  function linkOf(sent: Record<string, string | undefined>) {
    const [name, url] = [String(sent.name ?? "").trim(), String(sent.url ?? "").trim()];
    refuseFields({ name: !name && "Required", url: !url && "Required" });
    return { social_media: name, url };
  }

  app.post(`${path}/:id/social-media`, async (c) => {
    const { sent, of } = await openOne(c);
    return c.json({ data: oncePerRequestKey(c, world, () => socialLinks(world).create({ of, ...linkOf(sent) })) }, 201);
  });

  app.on(["PUT", "DELETE"], `${path}/:id/social-media/:linkId`, async (c) => {
    const { sent, of } = await openOne(c);
    const link = socialLinks(world).find(c.req.param("linkId"));
    // One comparison covers both a link that is gone and one that belongs to another customer or
    // brand.
    if (link?.of !== of) throw new Refusal(404, "This doesn't exist any more");
    // Changes the stored row in place. `linkOf` returns only the name and address, so `id` and
    // `of` stay.
    if (c.req.method === "PUT") return c.json({ data: Object.assign(link, linkOf(sent)) });
    socialLinks(world).remove(link.id);
    return c.body(null, 204);
  });
}
