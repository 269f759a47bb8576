/*
 * Lists, shows, creates and changes brands, and fits each answer to the user who asks. Requests
 * pass through `readSettings`, which keeps the fields that this user may set, and answers through
 * `toBrand`, which withholds the bank's fields from those without the right to them. The routes
 * themselves check the right to the brand, so neither helper may be taken for that check.
 */
import type { Context } from "hono";
import type { MetaPixel } from "../../src/kernel/brands/brand.ts";
import { readAttributes, Refusal, refuseFields } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { savedPixels, type SentPixel } from "../events/settings/meta-pixels.ts";
import { slugOf } from "../names.ts";
import { pageOf, searchIn } from "../paging.ts";
import { promoterFeaturesOf } from "../promoters/commission/people.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { brandFor, eventFor, may } from "../rights.ts";
import { joinTeam, roleOn, socialRoleOn } from "../teams.ts";
import type { BrandRow, UserRow, World } from "../world.ts";

/** Only those who may see the brand's money are shown these. */
// prettier-ignore
const PRIVATE_FIELDS = new Set([
  "accountName", "accountNumber", "accountType", "bankName", "bsb", "clabe", "fullAddress", "iban", "ifscNumber",
  "institutionNumber", "ird", "nzbn", "routingNumber", "sortCode", "swiftCode", "transitNumber", "xenditEmail",
  "layloWebhookUrl",
]);

/** What a brand's own people may set; its features and its connections are the platform's. */
// prettier-ignore
const SETTINGS = new Set([
  ...PRIVATE_FIELDS, "displayName", "slug", "imageURL", "website", "currency", "email", "internalSupportEmail",
  "externalSupportEmail", "legalEntity", "legalFirstName", "legalLastName", "addressLine1", "addressLine2", "city",
  "state", "zip", "country", "payout_mode", "flagForceAcceptInvitationByEmailHolder", "description",
  "shortDescription", "taxId", "googleAnalyticsKey", "googleAnalyticsMeasurementId", "googleTagManagerKey", "pagePixels",
  "checkoutPixels", "conversionPixels", "hiveBrandId", "phoneFirstDefault", "seatMapEnabled", "seatProvider",
  "mailchimpListId",
]);

/** The marketing team looks after these too. */
const MARKETING_SETTINGS = new Set(["hiveBrandId", "layloWebhookUrl", "pixels"]);

/**
 * Judges the field and the user, not the brand. Two fields lie outside the common settings and
 * depend on who the user is on the platform.
 */
const maySet = (user: UserRow, field: string) =>
  SETTINGS.has(field) ||
  (field === "exclusive" && user.isSuperAdmin) ||
  (field === "whatsappOtpEnabled" && user.ksStaff);

/** A list reaches this many brands; the others are found by name. */
const REACHABLE = 500;

/**
 * The order of the spreads matters: the brand's own fields come first, and what is worked out for
 * this user replaces them.
 */
function toBrand(world: World, brand: BrandRow, user: UserRow) {
  const role = roleOn(world, user.id, "brand", brand.id);
  const seesBank = may(world, user, "brand.banking", brand.id);
  // The webhook's address goes too when the bank's fields do, which is why it is added again below
  // for those with the marketing right.
  const shown = Object.fromEntries(Object.entries(brand).filter(([name]) => seesBank || !PRIVATE_FIELDS.has(name)));
  const parent = world.brands.find(brand.parentId ?? undefined);
  // Owners and admins are not looked up, so they are never shown with a social role.
  const socialRole = role === "owner" || role === "admin" ? undefined : socialRoleOn(world, user.id, brand.id);
  return {
    flagIsStripeConnectEnabled: true,
    ...shown,
    ...promoterFeaturesOf(brand),
    ...(may(world, user, "brand.marketing", brand.id) && { layloWebhookUrl: brand.layloWebhookUrl }),
    ...(socialRole && { hasSocialAccess: true, socialRole }),
    hasBrandCrmAccess: may(world, user, "brand.customers", brand.id),
    logo: brand.imageURL,
    parent: parent ? { id: parent.id, displayName: parent.displayName } : null,
    isOwner: role === "owner",
    isAdmin: role === "admin",
    isMarketing: role === "marketing",
    canViewSales: may(world, user, "brand.sales", brand.id),
    canExportTransactions: may(world, user, "brand.manage", brand.id),
  };
}

/**
 * For a brand that has its own team: the owner joins it at once. A brand under a parent is created
 * without this.
 */
export function createBrand(world: World, owner: UserRow, values: Omit<BrandRow, "id">): BrandRow {
  const brand = world.brands.create({ flagEnableEventManagement: true, ...values });
  joinTeam(world, owner.id, "brand", brand.id, "owner");
  return brand;
}

/** The settings that a request carries, over the name that the brand has so far. */
async function readSettings(c: Context, name = "") {
  const user = userOf(c, c.var.world);
  // Fields that the user may not set are dropped without an error, so a request can succeed with
  // part of it ignored.
  const sent = Object.entries(await readAttributes(c)).filter(([field]) => maySet(user, field));
  // The present name stands in when none is sent, so a change of another field passes the check
  // below. A name sent as blanks replaces it and is refused.
  const settings: Partial<BrandRow> & { displayName: string } = { displayName: name, ...Object.fromEntries(sent) };
  refuseFields({ displayName: !settings.displayName?.trim() && "Required" });
  return settings;
}

export function addBrandRoutes({ app, world }: Api): void {
  const answer = (c: Context, brand: BrandRow) => c.json({ data: toBrand(world, brand, userOf(c, world)) });

  // Looks at all brands, the one being changed included, so the PATCH route doesn't call it when
  // the slug sent is the present one.
  function needFreeSlug(slug: string | undefined) {
    const isTaken = world.brands.all((brand) => brand.slug === slug).length > 0;
    refuseFields({ slug: isTaken && "Another brand has this address" });
  }

  app.get("/api/brands", (c) => {
    const user = userOf(c, world);
    const query = c.req.query();
    const mine = world.brands.all(
      ({ id, parentId }) => (!query.sub_brands || !!parentId) && may(world, user, "brand.view", id),
    );
    const found = searchIn(mine, query, ({ displayName }) => [displayName]);
    // With 620 matches the pages cover the first 500, while `total` still says 620 and
    // `reachable_total` 500, which tells the page that a search is needed for the rest.
    const { rows, page, total, perPage, offset } = pageOf(found.slice(0, REACHABLE), query, REACHABLE);
    return c.json({
      data: rows.map((brand) => toBrand(world, brand, user)),
      pagination: { page, limit: perPage, offset, total: found.length, reachable_total: total },
    });
  });

  app.get("/api/organizations/associated", (c) => {
    const user = userOf(c, world);
    // Without any `roles[]` the list is empty, and so is the answer.
    const roles = c.req.queries("roles[]") ?? [];
    const brands = world.brands.all(({ id }) => roles.includes(roleOn(world, user.id, "brand", id) ?? ""));
    return c.json({ brands_ids: brands.map(({ id }) => id) });
  });

  app.get("/api/brands/:id", (c) => answer(c, brandFor(c, "brand.view")));

  app.get("/api/events/:id/brand", (c) => {
    // The right that is asked for is to the event, not to its brand; `toBrand` still hides what
    // this user may not see of the brand.
    const brand = world.brands.find(eventFor(c, "event.view").ownerId);
    if (!brand) throw new Refusal(404, "This brand doesn't exist");
    return answer(c, brand);
  });

  app.post("/api/brands", async (c) => {
    const user = userOf(c, world);
    const settings = await readSettings(c);
    // The settings come last, so what was sent wins over the defaults, and a slug is made from the
    // name if none was sent.
    const values = { slug: slugOf(settings.displayName), country: "uk", currency: "GBP", imageURL: null, ...settings };
    // `parentId` is not among the settings, so `readSettings` has dropped it and it is read by
    // itself.
    const { parentId } = await readAttributes<{ parentId?: string }>(c);
    // The right to manage the parent is checked before anything is created under it.
    const parent = parentId ? brandFor(c, "brand.manage", parentId) : undefined;
    const brand = oncePerRequestKey(c, world, () => {
      if (!parent) return createBrand(world, user, values);
      // The check stands inside the callback, next to the creation. Ahead of it, a repeated
      // request could find the slug taken by the brand that it had made itself.
      needFreeSlug(values.slug);
      // Its team is its parent's.
      return world.brands.create({ ...values, currency: parent.currency, parentId: parent.id });
    });
    return answer(c, brand);
  });

  app.patch("/api/brands/:id", async (c) => {
    const sent = await readAttributes<{ pixels?: SentPixel[] }>(c);
    const names = Object.keys(sent);
    // `every` is true of an empty list, so without the check of the length a request with no
    // fields would pass as marketing's. One other field is enough to need the wider right:
    // `pixels` alone is marketing's, `pixels` with `slug` is not.
    const isMarketing = names.length > 0 && names.every((name) => MARKETING_SETTINGS.has(name));
    const { id, displayName, slug, pixels } = brandFor(c, isMarketing ? "brand.marketing" : "brand.manage");
    const settings = await readSettings(c, displayName);
    // Pixels are not in `SETTINGS`, so `readSettings` has left them out. They are put in here,
    // worked out from the saved ones and those sent.
    if (sent.pixels) settings.pixels = savedPixels(pixels as MetaPixel[] | undefined, sent.pixels);
    if (settings.slug !== slug) needFreeSlug(settings.slug);
    return answer(c, world.brands.change(id, settings));
  });
}
