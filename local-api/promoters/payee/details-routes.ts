// The signed-in promoter's own billing details and bank accounts.
import type { Context } from "hono";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import { userOf, type Api } from "../../api.ts";
import { beneficiaries } from "../../banking/beneficiaries.ts";
import { beneficiarySchema, checkBeneficiary } from "../../banking/beneficiary-schema.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { toIsoOrNull } from "../../times.ts";
import type { World } from "../../world.ts";
import { COMMISSION } from "../commission/people.ts";
import { CONSENT_VERSION, displayOf, payees, reviewOf, reviews, SECURITY_WAIT } from "./payees.ts";
import { recipientsOf, type Account, type BankDetails, type Billing, type Payee } from "./payees.ts";

const DETAILS = `${COMMISSION}/me/payout-details`;
const ACCOUNTS = `${DETAILS}/bank-accounts`;
const MAX_ACCOUNTS = 3;
/**
 * In percent, with the two decimals that `saveBilling` demands. They are only suggested to the
 * client; other countries get no suggestion.
 */
const USUAL_TAX_RATES: Record<string, string> = { GB: "20.00", DE: "19.00", FR: "20.00", IE: "23.00", AU: "10.00" };

type SentBilling = Partial<Billing> & { invoice_language?: string; self_billing_consent?: boolean };
type SentAccount = { transfer_method?: "LOCAL" | "SWIFT"; fields?: BankDetails["beneficiary"] };

function payeeOf(c: Context): Payee {
  const { world } = c.var;
  const { id } = userOf(c, world);
  // The record is made on first use, even by a mere read. It begins at version 0, which is what a
  // first change has to send as `expected_version`.
  return payees(world).find(id) ?? payees(world).add({ id, version: 0, accounts: [] });
}

function toDetailsAnswer(world: World, { id, version, billing, invoiceLanguage, consent, accounts }: Payee) {
  const brandsOf = (currency: string) =>
    world.brands.all().flatMap((brand) => {
      // Reading can write: `reviewOf` opens a review where a brand has none in force yet. It gives
      // nothing for a brand without payouts, or one where nothing was earned in this currency, and
      // the brand is then left out.
      const review = reviewOf(world, brand.id, id, currency);
      if (!review) return [];
      const { outcome = "waiting", requestedAt, reason } = review;
      const ready_at = toIsoOrNull(requestedAt + SECURITY_WAIT);
      return { brand_id: brand.id, brand_name: brand.displayName, status: outcome, ready_at, reason };
    });
  // The full tax number is taken out before the rest is spread into the answer. Of "123456789" the
  // client sees "•••• 789".
  const { tax_number: number, ...shown } = billing ?? {};
  return {
    version,
    billing: billing ? { ...shown, tax_number_hint: number ? `•••• ${number.slice(-3)}` : null } : null,
    invoice_language: invoiceLanguage,
    self_billing_consent: consent && { version: consent.version, consented_at: toIsoOrNull(consent.at) },
    current_consent_version: CONSENT_VERSION,
    suggested_tax_rate: USUAL_TAX_RATES[billing?.country_code ?? ""],
    bank_accounts: accounts.map(({ details, ...account }) => ({
      id: Number(account.id),
      currency: account.currency,
      display: displayOf(details),
      bank_country_code: details.beneficiary.bank_details.bank_country_code,
      brands: brandsOf(account.currency),
    })),
  };
}

/** A route that changes the details, once per request key and only on their current version. */
const changing =
  <Sent>(change: (payee: Payee, sent: Sent, c: Context) => void) =>
  async (c: Context) => {
    const { world } = c.var;
    const payee = payeeOf(c);
    const { expected_version, ...sent } = await readAttributes(c);
    // The version is compared inside the callback, so that a repeated key isn't refused for the
    // version that its own first run raised. Nothing is awaited between the comparison and the
    // increment, so two changes sent with the same version can't both pass.
    oncePerRequestKey(c, world, () => {
      if (expected_version !== payee.version)
        throw new Refusal(409, "These details have changed", { data: toDetailsAnswer(world, payee) });
      // A refusal thrown in here skips the increment but undoes nothing, so each change has to
      // finish its checks before it writes.
      change(payee, sent as Sent, c);
      return ++payee.version;
    });
    return c.json({ data: toDetailsAnswer(world, payee) });
  };

function saveBilling(payee: Payee, { invoice_language, self_billing_consent, ...sent }: SentBilling, c: Context) {
  // The client has only seen the hint, so a number that is left out means "keep the saved one".
  // Somebody who isn't registered for tax loses the saved number.
  const tax_number = sent.tax_registered ? (sent.tax_number ?? payee.billing?.tax_number) : null;
  refuseFields({
    legal_name: !sent.legal_name && "Required",
    address_line_1: !sent.address_line_1 && "Required",
    city: !sent.city && "Required",
    country_code: !/^[A-Z]{2}$/.test(sent.country_code ?? "") && "Choose a country",
    tax_number: sent.tax_registered && !/^[\w./-]{6,20}$/.test(tax_number ?? "") && "This isn't a tax number",
    tax_rate: sent.tax_registered && !/^\d\d?\.\d\d$/.test(sent.tax_rate ?? "") && "This isn't a tax rate",
    self_billing_consent: !self_billing_consent && "Required",
  });
  // Replaces the billing details as a whole: apart from the tax number, an optional field that
  // isn't sent is gone.
  payee.billing = { ...(sent as Billing), tax_number };
  payee.invoiceLanguage = invoice_language;
  // Saving again under the same version keeps the time of the first consent.
  if (payee.consent?.version !== CONSENT_VERSION) payee.consent = { version: CONSENT_VERSION, at: +c.var.world.now() };
}

function readAccount({ transfer_method, fields }: SentAccount, c: Context): Omit<Account, "id"> {
  const details: Partial<BankDetails> = { transfer_methods: transfer_method && [transfer_method], beneficiary: fields };
  // Has to come before the next line: it refuses bad details and narrows the partial type, without
  // which the currency couldn't be read.
  checkBeneficiary(details);
  return { details, currency: details.beneficiary.bank_details.account_currency!, savedAt: +c.var.world.now() };
}

function accountOf({ accounts }: Payee, c: Context): Account {
  // Looks among the payee's own accounts, so somebody else's account id ends in the same 404 as
  // one that doesn't exist.
  const account = accounts.find(({ id }) => id === c.req.param("accountId"));
  if (!account) throw new Refusal(404, "This bank account is gone", { code: "recipient_not_found" });
  return account;
}

/** No brand can pay into the account's details any longer. */
function withdraw(world: World, payee: Payee, { currency }: Account) {
  // Approved and rejected reviews are superseded as well. `reviewOf` then opens a new one for
  // whatever account holds this currency, and the security wait starts over from the time it was
  // saved.
  for (const review of reviews(world).all((one) => one.customerId === payee.id && one.currency === currency))
    review.outcome = "superseded";
  for (const { id } of recipientsOf(world, payee.id, currency)) beneficiaries(world).remove(id);
}

export function addPayoutDetailsRoutes({ app, world }: Api): void {
  app.get(DETAILS, (c) => c.json({ data: toDetailsAnswer(world, payeeOf(c)) }));
  app.put(`${DETAILS}/billing`, changing(saveBilling));

  app.post(`${ACCOUNTS}/schema`, async (c) => {
    userOf(c, world);
    return c.json({ data: beneficiarySchema(await readAttributes(c)) });
  });

  app.post(
    ACCOUNTS,
    changing<SentAccount>(({ accounts, version }, sent, c) => {
      if (accounts.length >= MAX_ACCOUNTS) throw new Refusal(422, "You can't add more bank accounts.");
      const account = readAccount(sent, c);
      const isTaken = accounts.some(({ currency }) => currency === account.currency);
      refuseFields({ currency: isTaken && `You already have a ${account.currency} account. Change that one instead.` });
      // The id is the version that this change leads to, so it isn't given out twice: an account
      // added at version 4 is "5", deleting it leads to version 6, and the next one is "7".
      accounts.push({ id: String(version + 1), ...account });
    }),
  );

  app.put(
    `${ACCOUNTS}/:accountId`,
    changing<SentAccount>((payee, sent, c) => {
      const [account, next] = [accountOf(payee, c), readAccount(sent, c)];
      // Reviews and recipients are found by currency, so an account that changed its own would
      // lose its link to them.
      refuseFields({ currency: next.currency !== account.currency && "An account keeps its currency." });
      // Nothing compares old and new details, so saving the same ones again also costs the
      // approval.
      withdraw(world, payee, account);
      // Overwrites details and `savedAt` but keeps the id, as `readAccount` returns none.
      Object.assign(account, next);
    }),
  );

  app.delete(
    `${ACCOUNTS}/:accountId`,
    changing((payee, _, c) => {
      const account = accountOf(payee, c);
      withdraw(world, payee, account);
      payee.accounts = payee.accounts.filter((one) => one !== account);
    }),
  );
}
