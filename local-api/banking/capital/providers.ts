// Providers, their destinations, and the bank account of each, which brands get as a recipient of their own.
import type { Context } from "hono";
import { readAttributes } from "../../answers.ts";
import { userOf, type Api } from "../../api.ts";
import { searchIn } from "../../paging.ts";
import { may } from "../../rights.ts";
import { isCurrency } from "../../sales/figures.ts";
import type { UserRow, World } from "../../world.ts";
import { bankAccounts, PLATFORM_ACCOUNT_ID } from "../account.ts";
import { beneficiaries } from "../beneficiaries.ts";
import { beneficiarySchema } from "../beneficiary-schema.ts";
import { authoriseComponents, requireSca } from "../security.ts";
import { bankRefusal, oncePerRequestId, refuseInvalid } from "../wire.ts";
import { agreements, brandNameOf, cursorPage, destinations, isShort, materializations } from "./records.ts";
import { providers, rollouts, templates, toProvider } from "./records.ts";
import type { BankAccount, DestinationRow, MaterializationRow, ProviderRow, TemplateRow } from "./records.ts";
import { isActive } from "./repayments.ts";

const PROVIDERS = "/api/banking/capital/providers";
/**
 * The names after the colons are the ones that `providerFor` and `destinationFor` read with
 * `c.req.param`, so renaming one here means renaming it there.
 */
const DESTINATION = `${PROVIDERS}/:providerId/destinations/:destinationId`;
const ROLLOUT = "/api/banking/capital/rollouts/:rolloutId";

/**
 * The body as it was sent, with nothing checked yet. Any field may be missing, so handlers fall
 * back to an empty text before they test a value.
 */
type Sent = Record<string, string | undefined>;

const banksWith = (world: World, user: UserRow, brandId: string) => may(world, user, "brand.banking", brandId);

/** The platform's staff, or somebody who runs a brand with an account. */
function capitalUser(c: Context): UserRow {
  const { world } = c.var;
  const user = userOf(c, world);
  // Staff get no test of their own here: they pass when `may` grants them `brand.banking` on at
  // least one account's id, just like a brand's people. In a world without bank accounts nobody
  // passes.
  if (bankAccounts(world).all(({ id }) => banksWith(world, user, id)).length) return user;
  throw bankRefusal(403, "NOT_OWNER_OR_ADMIN", "Only an owner or admin can do this");
}

/**
 * A provider without `addedBy`, like the seeded one, can be changed by staff alone, since
 * undefined never equals a user's id.
 */
export const mayChange = (world: World, user: UserRow, provider: ProviderRow) =>
  provider.addedBy === user.id || may(world, user, "staff");

/**
 * Seeing reaches further than changing. An agreement in any state is enough, even a rejected one,
 * as long as the user has banking rights on its brand.
 */
const maySee = (world: World, user: UserRow, provider: ProviderRow) =>
  mayChange(world, user, provider) ||
  agreements(world).all((row) => row.providerId === provider.id && banksWith(world, user, row.brandId)).length > 0;

/**
 * Checks run from the widest to the narrowest: the user, then whether they may see the provider,
 * then whether they may change it. The id comes from the path unless the caller passes one, as the
 * rollout routes do because their path names no provider.
 */
export function providerFor(c: Context, intent: "read" | "change", id = c.req.param("providerId")): ProviderRow {
  const { world } = c.var;
  const [user, provider] = [capitalUser(c), providers(world).find(id)];
  // A provider that exists but is hidden from this user gets the same 404 as one that doesn't
  // exist, so the answer gives away nothing about it.
  if (!provider || !maySee(world, user, provider)) throw bankRefusal(404, "NOT_FOUND", "There is no such provider");
  // This comes after the 404 on purpose: a 403 confirms that the provider exists, which by now the
  // user is known to be allowed to see.
  if (intent === "change" && !mayChange(world, user, provider))
    throw bankRefusal(403, "FORBIDDEN", "Only Kestrune, or whoever added this provider, can change it");
  return provider;
}

function destinationFor(c: Context, intent: "read" | "change"): DestinationRow {
  const provider = providerFor(c, intent);
  const row = destinations(c.var.world).find(c.req.param("destinationId"));
  // One test covers two cases. A missing row gives undefined, which differs from the provider's
  // id, and so does a destination that belongs to another provider.
  if (row?.providerId !== provider.id) throw bankRefusal(404, "NOT_FOUND", "There is no such destination");
  return row;
}

/**
 * With `||`, an empty account number falls through to the IBAN as well as a missing one. With
 * neither, the result is falsy, which the templates route uses to refuse the account.
 */
const numberOf = ({ beneficiary: { bank_details: bank } }: BankAccount) => bank.account_number || bank.iban || "";

/** The bank is slow to confirm an account whose number ends so. */
const isSlow = (account: BankAccount) => numberOf(account).endsWith("9999");

/**
 * The recipient takes the id that the materialization already holds, so an agreement's
 * `beneficiaryId` can point at it. The account is deep-copied because several brands' recipients
 * can come from one template, and a change to one of them must not reach the template or the
 * others.
 */
export function addRecipient(world: World, { beneficiaryId: id, brandId }: MaterializationRow, account: BankAccount) {
  const made = { id, brandId, createdAt: world.now().getTime(), nickname: null, isCapital: true };
  beneficiaries(world).add({ ...structuredClone(account), ...made, trust: { state: "trusted" } });
}

/** The brand's recipient for this account, which is asked of the bank where there is none. */
export function materialize(world: World, template: TemplateRow, brandId: string): MaterializationRow {
  const rows = materializations(world);
  // Looking first makes this repeatable: a template and a brand have one row between them, however
  // often it is called. The rollout routes rely on that and call it several times within one
  // request.
  const [known] = rows.all((row) => row.templateId === template.id && row.brandId === brandId);
  if (known) return known;
  // Template 3 for brand 10 gives `ben_capital_3_10`. The id is built from both, so no two pairs
  // of table ids made here share a recipient.
  const beneficiaryId = `ben_capital_${template.id}_${brandId}`;
  // The row and its recipient are made even where the bank is slow. `isConfirmed` is then false,
  // and it is up to the caller to hold back until it turns true.
  const made = rows.create({ templateId: template.id, brandId, beneficiaryId, isConfirmed: !isSlow(template.account) });
  addRecipient(world, made, template.account);
  return made;
}

/**
 * This builds the refusal and leaves throwing it to the caller, so that the caller can record its
 * own state first.
 */
export const stillUnconfirmed = () =>
  bankRefusal(409, "capital_materialization_creation_pending", "The bank hasn't confirmed this recipient yet");

/**
 * The id must match exactly, so a missing one is refused too. Callers run this before they mark
 * anything as confirmed, since knowing the bank's id is the proof that the account was made there.
 */
export function checkBankId(row: { beneficiaryId: string }, sent: unknown): void {
  refuseInvalid({ beneficiary_id: sent !== row.beneficiaryId && "The bank gave this account another id" });
}

/**
 * Rejected agreements and those already repaid in full are left out, as they have nothing more to
 * send to the account. The result can shrink without anybody editing an agreement, when a last
 * repayment arrives, and that also makes an earlier review stale.
 */
const affectedBy = (world: World, destinationId: string) =>
  agreements(world).all(
    (row) => row.destinationId === destinationId && (row.state === "pending" || isActive(world, row)),
  );

/**
 * Gives a message, or false where the reference is fine. One capital or digit and then 2 to 63
 * further characters make the 3 to 64 of the message. The format is tested first, so by the time
 * `taken` is searched the reference is known to be a text.
 */
const referenceProblem = (reference: string | undefined, taken: string[]) =>
  (!/^[A-Z\d][A-Z\d._-]{2,63}$/.test(reference ?? "") && "Use 3 to 64 letters, digits, dots, dashes or underscores") ||
  (taken.includes(reference!) && "This reference is already in use");

export function addProviderRoutes({ app, world }: Api): void {
  // The provider's id and the template's id are pulled out so that the rest doesn't carry them
  // into the answer. Callers learn only whether an account is set, through `has_account`.
  const toDestination = ({ id, providerId: _provider, templateId, ...row }: DestinationRow) => ({
    ...row,
    id: Number(id),
    has_account: !!templateId,
  });

  // The authorisation is made for the same `platform/…` key that `readChange` later demands
  // through `requireSca`. The two must stay alike, or a template change could not be matched with
  // its authorisation.
  app.post("/api/admin/airwallex-platform-accounts/:accountId/sca/authorize", async (c) => {
    capitalUser(c);
    if (c.req.param("accountId") !== PLATFORM_ACCOUNT_ID) throw bankRefusal(404, "NOT_FOUND", "No such account");
    return c.json(await authoriseComponents(c, `platform/${PLATFORM_ACCOUNT_ID}`));
  });

  app.post("/api/admin/airwallex-platform-accounts/:accountId/beneficiary-schema", async (c) => {
    capitalUser(c);
    return c.json(beneficiarySchema(await c.req.json()));
  });

  app.get(PROVIDERS, (c) => {
    const user = capitalUser(c);
    // Hidden providers are dropped before searching and paging, so the total and the cursors count
    // only what this user may see.
    const seen = providers(world).all((row) => maySee(world, user, row));
    const found = searchIn(seen, c.req.query(), (row) => [row.display_name, row.provider_reference]);
    return c.json(cursorPage(c, found, toProvider));
  });

  app.post(PROVIDERS, async (c) => {
    const user = capitalUser(c);
    const sent = await readAttributes<Sent>(c);
    // Checking and creating share one callback. Were the checks outside it, a repeated request
    // would be measured against its own first result and be told that its reference is in use.
    const row = oncePerRequestId(c, sent, () => {
      const { provider_reference = "", display_name = "", legal_name } = sent;
      // A reference must be unique among all providers, including those that this user can't see.
      const all = providers(world).all();
      const taken = all.map((each) => each.provider_reference);
      refuseInvalid({
        provider_reference: referenceProblem(provider_reference, taken),
        display_name: isShort(display_name, 3),
      });
      // Storing the user's id as `addedBy` is what lets them see and change the provider
      // afterwards, before any agreement exists.
      return providers(world).create({ provider_reference, display_name, legal_name, addedBy: user.id, userIds: [] });
    });
    return c.json({ item: toProvider(row) }, 201);
  });

  app.get(`${PROVIDERS}/:providerId/destinations`, (c) => {
    const provider = providerFor(c, "read");
    const query = c.req.query();
    // A filter that is absent or empty lets each row through. With `account_currency=GBP` alone,
    // the country isn't looked at.
    const fits = (row: DestinationRow) =>
      (["account_currency", "bank_country_code"] as const).every((name) => !query[name] || query[name] === row[name]);
    const own = destinations(world).all((row) => row.providerId === provider.id && fits(row));
    const found = searchIn(own, query, (row) => [row.display_name, row.destination_reference]);
    // `routing_configured` is read from `own`, which the two filters have narrowed but the text
    // search has not. A search without a hit can therefore still report true.
    return c.json({
      ...cursorPage(c, found, toDestination),
      routing_available: true,
      routing_configured: own.some((row) => row.templateId),
      permissions: { can_manage: mayChange(world, userOf(c, world), provider) },
    });
  });

  app.post(`${PROVIDERS}/:providerId/destinations`, async (c) => {
    const { id: providerId } = providerFor(c, "change");
    const sent = await readAttributes<Sent>(c);
    const row = oncePerRequestId(c, sent, () => {
      const { destination_reference = "", display_name = "", bank_country_code = "", account_currency = "" } = sent;
      // Unlike a provider's reference, a destination's has to be unique only within its provider,
      // so two providers may both use `MAIN-GBP`.
      const own = destinations(world).all((each) => each.providerId === providerId);
      const taken = own.map((each) => each.destination_reference);
      refuseInvalid({
        destination_reference: referenceProblem(destination_reference, taken),
        display_name: isShort(display_name, 3),
        bank_country_code: !/^[A-Z]{2}$/.test(bank_country_code) && "Choose a country",
        account_currency: !isCurrency(account_currency) && "Choose a currency we can pay in",
      });
      const values = { destination_reference, display_name, bank_country_code, account_currency };
      // The new destination has no `templateId`, so it reports no account until `putInPlace` gives
      // it one.
      return destinations(world).create({ ...values, providerId });
    });
    return c.json({ item: toDestination(row) }, 201);
  });

  addTemplateRoutes({ app, world });
  addRolloutRoutes({ app, world });
}

interface SentTemplate {
  request_id?: string;
  platform_account_id?: string;
  /**
   * The template that the user was shown in the review. Null and missing both mean that there was
   * none.
   */
  expected_current_template_id?: number | null;
  expected_affected_agreements?: number;
  reason?: string;
  beneficiary?: BankAccount;
  beneficiary_id?: string;
}

function addTemplateRoutes({ app, world }: Pick<Api, "app" | "world">): void {
  const rolloutOf = (template?: TemplateRow) => (template?.rolloutId ? { id: Number(template.rolloutId) } : null);
  const toAnswer = (template: TemplateRow) => ({ item: { id: Number(template.id) }, rollout: rolloutOf(template) });

  // The steps that both template routes share. Rights are checked before the body is read, and the
  // strong authentication comes last, so a request with a short reason or a wrong account is
  // refused before that is asked for.
  async function readChange(c: Context) {
    const destination = destinationFor(c, "change");
    const sent = await readAttributes<SentTemplate>(c);
    refuseInvalid({
      platform_account_id: sent.platform_account_id !== PLATFORM_ACCOUNT_ID && "There is no such platform account",
      reason: isShort(sent.reason, 20),
    });
    requireSca(c, `platform/${PLATFORM_ACCOUNT_ID}`);
    return { destination, sent };
  }

  // Refuses a change based on an outdated review. Ids are stored as text but sent as numbers, so 1
  // is compared as "1", and null or a missing id matches a destination without a template. The
  // count has no such leniency: it must be sent even when it is 0.
  function checkReview(destination: DestinationRow, sent: SentTemplate): void {
    const isSameTemplate = String(sent.expected_current_template_id ?? "") === (destination.templateId ?? "");
    if (!isSameTemplate || sent.expected_affected_agreements !== affectedBy(world, destination.id).length)
      throw bankRefusal(409, "capital_template_review_stale", "This account or its agreements have changed");
  }

  // Makes the template the destination's account. Agreements keep their present recipient for now;
  // each brand moves over when its rollout item completes.
  function putInPlace(destination: DestinationRow, template: TemplateRow): void {
    // A brand with several agreements gets a single item. Agreements of brands 11, 10 and 11 give
    // item 1 for brand 11 and item 2 for brand 10.
    const brandIds = [...new Set(affectedBy(world, destination.id).map(({ brandId }) => brandId))];
    const items = brandIds.map((brandId, at) => ({ id: at + 1, brandId, state: "pending" as const }));
    template.isConfirmed = true;
    destination.templateId = template.id;
    // With no brand affected there is nothing to roll out, so `rolloutId` stays unset and the
    // answer carries a null rollout.
    if (items.length) template.rolloutId = rollouts(world).create({ templateId: template.id, items }).id;
  }

  app.get(`${DESTINATION}/template-review`, (c) => {
    const destination = destinationFor(c, "read");
    const current = templates(world).find(destination.templateId);
    // One unfinished item keeps the rollout open. Without a template or a rollout this is
    // undefined, which is answered as null.
    const isOpen = rollouts(world)
      .find(current?.rolloutId)
      ?.items.some(({ state }) => state !== "completed");
    // `current_template_id` and `affected_agreements` are what the client sends back as its
    // expected values, and `checkReview` compares them with the state at that time.
    return c.json({
      current_template_id: current ? Number(current.id) : null,
      affected_agreements: affectedBy(world, destination.id).length,
      account_ending: current && numberOf(current.account).slice(-4),
      request_id: current?.requestId,
      open_rollout_id: isOpen ? rolloutOf(current)?.id : null,
    });
  });

  app.post(`${DESTINATION}/templates`, async (c) => {
    const { destination, sent } = await readChange(c);
    const template = oncePerRequestId(c, sent, () => {
      const { beneficiary, transfer_methods = ["LOCAL" as const] } = sent.beneficiary ?? {};
      const bank = beneficiary?.bank_details;
      // Without bank details the first comparison is false, so the second never reads from
      // undefined. That also makes the assertion on `beneficiary` below hold, because the refusal
      // in between stops a request without one.
      const fits =
        bank?.account_currency === destination.account_currency &&
        bank.bank_country_code === destination.bank_country_code;
      refuseInvalid({ beneficiary: !fits && "The account must be in the destination's country and currency" });
      const account = { beneficiary: beneficiary!, transfer_methods };
      refuseInvalid({ beneficiary: !numberOf(account) && "Enter the account's number" });
      // The review is checked before anything is created, so a stale request leaves no template
      // behind.
      checkReview(destination, sent);
      const values = { destinationId: destination.id, requestId: sent.request_id!, account };
      const made = templates(world).create({ ...values, beneficiaryId: "", isConfirmed: false });
      // The bank's id contains the row's own id, which exists only after `create`. Template 2
      // becomes `ben_t2`.
      made.beneficiaryId = `ben_t${made.id}`;
      // A slow account is kept as an unconfirmed template, and the destination goes on using its
      // old one. The row has to stay, because reconciling looks it up by its request id.
      if (!isSlow(account)) putInPlace(destination, made);
      return made;
    });
    // This stands outside the callback because a pending template is still a result worth keeping:
    // the 409 tells the client to reconcile, not that nothing was made.
    if (template.isConfirmed) return c.json(toAnswer(template), 201);
    throw bankRefusal(409, "capital_template_creation_pending", "The bank hasn't confirmed this account yet");
  });

  app.post(`${DESTINATION}/templates/reconcile`, async (c) => {
    const { destination, sent } = await readChange(c);
    // `request_id` here is the one sent when the template was created, and it is matched within
    // this destination only.
    const [template] = templates(world).all(
      (row) => row.destinationId === destination.id && row.requestId === sent.request_id,
    );
    if (!template) throw bankRefusal(404, "NOT_FOUND", "This account never reached the bank. Start again.");
    checkBankId(template, sent.beneficiary_id);
    // A template that is already confirmed is answered again unchanged, so repeating the request
    // starts no second rollout. For an unconfirmed one the review is checked anew, since
    // agreements may have changed while the bank was busy.
    if (!template.isConfirmed) {
      checkReview(destination, sent);
      putInPlace(destination, template);
    }
    return c.json(toAnswer(template));
  });
}

function addRolloutRoutes({ app, world }: Pick<Api, "app" | "world">): void {
  function rolloutFor(c: Context) {
    capitalUser(c);
    const rollout = rollouts(world).find(c.req.param("rolloutId"));
    if (!rollout) throw bankRefusal(404, "NOT_FOUND", "There is no such rollout");
    // A rollout knows only its template, so the provider is reached through the template and its
    // destination. The assertions rely on those rows still being there.
    const destination = destinations(world).find(templates(world).find(rollout.templateId)!.destinationId)!;
    // Called for its refusals, not its result. Reading a rollout thus needs the right to change
    // the provider, too.
    providerFor(c, "change", destination.providerId);
    return { rollout, destination };
  }

  function itemFor(c: Context) {
    const { rollout, destination } = rolloutFor(c);
    const item = rollout.items.find(({ id }) => String(id) === c.req.param("itemId"));
    if (!item) throw bankRefusal(404, "NOT_FOUND", "This brand isn't part of the rollout");
    // Once a newer template is in place, going on with this rollout would move the brand to an
    // account that is no longer in use. The rollout can still be read, as that route doesn't come
    // through here.
    if (destination.templateId !== rollout.templateId)
      throw bankRefusal(409, "capital_rollout_superseded", "This account has been replaced again since");
    // Making the recipient is put off until a route asks for it, so a reconcile refused for the
    // item's state creates nothing.
    const recipient = () => materialize(world, templates(world).find(rollout.templateId)!, item.brandId);
    // Points all the brand's pending or active agreements for this destination at the new
    // recipient before the item counts as completed. Completing an item twice sets the same values
    // again.
    const complete = () => {
      for (const agreement of affectedBy(world, destination.id))
        if (agreement.brandId === item.brandId) agreement.beneficiaryId = recipient().beneficiaryId;
      item.state = "completed";
      return c.json({ item: { id: item.id, state: item.state } });
    };
    return { item, recipient, complete };
  }

  app.get(ROLLOUT, (c) => {
    const { id, items } = rolloutFor(c).rollout;
    const named = items.map(({ brandId, ...item }) => ({
      ...item,
      brand_id: Number(brandId),
      brand_name: brandNameOf(world, brandId),
    }));
    return c.json({ id: Number(id), items: named });
  });

  app.post(`${ROLLOUT}/items/:itemId/continue`, (c) => {
    const { item, recipient, complete } = itemFor(c);
    if (recipient().isConfirmed) return complete();
    // The state is set before the refusal is thrown, because reconciling accepts an item in this
    // state alone.
    item.state = "awaiting_reconciliation";
    throw stillUnconfirmed();
  });

  app.post(`${ROLLOUT}/items/:itemId/reconcile`, async (c) => {
    const { item, recipient, complete } = itemFor(c);
    if (item.state !== "awaiting_reconciliation")
      throw bankRefusal(409, "capital_rollout_reconciliation_not_pending", "This brand isn't waiting for the bank");
    // The id is compared before the confirmation is stored, so a wrong one leaves the item waiting
    // and it can be tried again.
    checkBankId(recipient(), (await readAttributes<Sent>(c)).beneficiary_id);
    // `recipient()` finds the same materialization each time, so a later `continue` sees it as
    // confirmed.
    recipient().isConfirmed = true;
    return complete();
  });
}
