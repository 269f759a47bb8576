// The accounts that people pay into. Their money joins the brand's one balance of its currency.
import type { Context } from "hono";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { sendFile } from "../../files.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { isCurrency, toMoneyText } from "../../sales/figures.ts";
import { table } from "../../table.ts";
import { roleOn } from "../../teams.ts";
import { toApiDay, toIso } from "../../times.ts";
import type { World } from "../../world.ts";
import { BANK, bankAccounts, bankFor, SEEDED, type Bank } from "../account.ts";
import { addDeskForm, deskInput, deskSelect } from "../desk.ts";
import { movementsOf, post, type Movement } from "../ledger.ts";
import { readMoney } from "../money.ts";
import { exchange } from "../rates.ts";
import { bankPage, bankRefusal, refuseInvalid } from "../wire.ts";
import { toMovementAnswer } from "./history.ts";

interface GlobalAccountRow {
  id: string;
  brandId: string;
  country: string;
  currency: string;
  methods: string[];
  nickname?: string;
  /**
   * When set, deposits are exchanged into this currency before they reach the ledger.
   */
  convertsTo?: string;
  openedAt: number;
  /**
   * Closing keeps the row, so its transactions and account letter can still be asked for.
   */
  isClosed?: boolean;
  /**
   * Choosing one account clears this on the brand's others that hold the same currency.
   */
  isCapitalRevenue?: boolean;
}

/**
 * Both accounts take the opening time of the bank account itself, which decides how far back
 * unnamed deposits may count as theirs.
 */
export const globalAccounts = table<GlobalAccountRow>((world) => {
  const { id: brandId, openedAt } = bankAccounts(world).find(SEEDED.brandId)!;
  return [
    {
      id: "1",
      brandId,
      openedAt,
      country: "GB",
      currency: "GBP",
      methods: ["LOCAL", "SWIFT"],
      nickname: "Main account",
    },
    { id: "2", brandId, openedAt, country: "DE", currency: "EUR", methods: ["LOCAL"], nickname: "European tours" },
  ];
});

/** In which the money that comes into it joins the balance. */
export const heldCurrencyOf = ({ convertsTo, currency }: GlobalAccountRow): string => convertsTo ?? currency;

/** A deposit that names no account came into the brand's first of its currency. */
export function cameInto(world: World, row: GlobalAccountRow): (movement: Movement) => boolean {
  // Closed accounts count here too, so closing the first doesn't hand its earlier deposits to the
  // next one.
  const [first] = globalAccounts(world).all((each) => each.brandId === row.brandId && each.currency === row.currency);
  // A sourceId settles the matter alone: one from a payment link belongs to no account, and a
  // converted deposit still matches though its currency differs from the account's. Without a
  // sourceId, the row must be the very object the table holds, as it is compared by identity.
  return ({ type, sourceId, currency, at }) =>
    sourceId
      ? sourceId === `account_${row.id}`
      : type === "deposit" && row === first && currency === row.currency && at >= row.openedAt;
}

/**
 * How many digits follow the country, the check digits and any bank letters. A country that isn't
 * listed gets no IBAN.
 */
const IBAN_DIGITS: Record<string, number> = { AE: 19, DE: 18, DK: 14, EE: 16, GB: 14, IL: 19, NL: 10, PL: 24 };
/**
 * Used for local transfers. Other countries fall back to a bank_code in toAnswer.
 */
const ROUTING: Record<string, [type: string, value: string]> = {
  AU: ["bsb", "999001"],
  GB: ["sort_code", "999001"],
  US: ["aba", "999000011"],
};

/**
 * Builds the account part first and then the check digits by the standard mod 97 rule, so the
 * result passes an ordinary IBAN check.
 */
function ibanOf(country: string, number: string): string | null {
  if (!IBAN_DIGITS[country]) return null;
  // Padding and then cutting from the left fits any listed length and keeps the end, where the
  // account number is. Number 40000001 gives 99900140000001 for GB, with 14 digits, and 0140000001
  // for NL, with 10.
  const rest =
    (["GB", "NL"].includes(country) ? "ZEVZ" : "") + `999001${number}`.padStart(24, "0").slice(-IBAN_DIGITS[country]);
  // The country and two zeros go to the end, and each letter becomes a number from A = 10 to Z =
  // 35, so GB00 turns into 161100.
  const digits = `${rest}${country}00`.replaceAll(/\D/g, (letter) => String(Number.parseInt(letter, 36)));
  // The number is too long for exact ordinary arithmetic, hence BigInt. For account 1 in GB the
  // remainder is 94, and 98 - 94 gives 4, padded to 04.
  return `${country}${String(98n - (BigInt(digits) % 97n)).padStart(2, "0")}${rest}`;
}

const toRevenueSource = ({ id, isCapitalRevenue }: GlobalAccountRow) =>
  isCapitalRevenue ? { global_account_id: id, enabled: true } : null;

function toAnswer({ account }: Bank, row: GlobalAccountRow) {
  // Derived from the id and not stored: id 1 becomes 40000001.
  const number = `40${row.id.padStart(6, "0")}`;
  const [type, value] = ROUTING[row.country] ?? ["bank_code", "999"];
  return {
    id: row.id,
    nick_name: row.nickname ?? null,
    status: row.isClosed ? "CLOSED" : "ACTIVE",
    country_code: row.country,
    account_name: account.businessName,
    account_number: number,
    iban: ibanOf(row.country, number),
    swift_code: row.methods.includes("SWIFT") ? `ZEVZ${row.country}22` : null,
    institution: { name: "Zeviz Partner Bank" },
    supported_features: row.methods.map((method) => ({
      currency: row.currency,
      transfer_method: method,
      routing_codes: method === "LOCAL" ? [{ type, value }] : [],
    })),
    deposit_conversion_currency: row.convertsTo ?? null,
    capital_revenue_source: toRevenueSource(row),
    created_at: toIso(row.openedAt),
  };
}

/**
 * Stricter than the "manage" intent: the user's role on the brand itself must be owner.
 */
const mayChooseRevenue = ({ world, user, brand }: Bank) => roleOn(world, user.id, "brand", brand.id) === "owner";

/**
 * Finds the account in the path for the caller's brand. Reading works on a closed account, while
 * managing one is refused with a 409.
 */
function accountFor(c: Context, intent: "read" | "manage" = "read") {
  const bank = bankFor(c, intent);
  const row = globalAccounts(bank.world).find(c.req.param("id"));
  if (row?.brandId !== bank.brand.id) throw bankRefusal(404, "GLOBAL_ACCOUNT_NOT_FOUND", "There is no such account");
  if (intent === "manage" && row.isClosed) throw bankRefusal(409, "GLOBAL_ACCOUNT_CLOSED", "This account is closed");
  // The answer is built when it is called, so a handler that changes the row first sends the new
  // state. That counts on the table changing the row in place.
  return { bank, row, answer: () => c.json({ global_account: toAnswer(bank, row) }) };
}

interface Opening {
  country_code?: string;
  currency?: string;
  payment_methods?: string[];
  nick_name?: string;
  deposit_conversion_currency?: string;
}

export function addGlobalAccounts(api: Api): void {
  const { app, world } = api;
  const path = `${BANK}/global-accounts`;
  const rows = () => globalAccounts(world);

  // One handler serves both lists. The list for capital revenue leaves out closed accounts, which
  // can't be chosen.
  for (const name of ["global-accounts", "capital-revenue-accounts"])
    app.get(`${BANK}/${name}`, (c) => {
      const bank = bankFor(c);
      const own = rows().all((row) => row.brandId === bank.brand.id && (name === "global-accounts" || !row.isClosed));
      const page = bankPage(c, own, (row) => toAnswer(bank, row), "pageAfter");
      return c.json({ ...page, can_manage_capital_revenue_accounts: mayChooseRevenue(bank) });
    });

  app.get(`${path}/:id`, (c) => accountFor(c).answer());

  app.post(path, async (c) => {
    const bank = bankFor(c, "manage");
    const sent = await readAttributes<Opening>(c);
    const { country_code: country = "", currency = "", payment_methods: methods = [] } = sent;
    const convertsTo = sent.deposit_conversion_currency;
    // Each field holds either a message or something falsy when it is fine. An array of one method
    // turns into that method's name, so an empty list and "LOCAL,SWIFT" are both refused.
    refuseInvalid({
      country_code: !/^[A-Z]{2}$/.test(country) && "Choose a country",
      currency: !isCurrency(currency) && "This bank can't receive that currency",
      payment_methods: !["LOCAL", "SWIFT"].includes(String(methods)) && "Choose how people pay",
      deposit_conversion_currency: convertsTo && !isCurrency(convertsTo) && "We can't convert into that currency",
    });
    // Deposits that name no account and came before openedAt aren't counted as this account's.
    const own = { brandId: bank.brand.id, nickname: sent.nick_name, openedAt: world.now().getTime() };
    const row = oncePerRequestKey(c, world, () => rows().create({ ...own, country, currency, methods, convertsTo }));
    return c.json({ global_account: toAnswer(bank, row) }, 201);
  });

  app.post(`${path}/:id/update`, async (c) => {
    const { row, answer } = accountFor(c, "manage");
    const { nick_name: nickname } = await readAttributes<Opening>(c);
    refuseInvalid({ nick_name: !nickname?.trim() && "Enter a name for this account" });
    rows().change(row.id, { nickname });
    return answer();
  });

  app.post(`${path}/:id/close`, (c) => {
    const { row, answer } = accountFor(c, "manage");
    // The capital revenue choice has to move to another account first, or closing would leave it
    // on an account that takes no more changes.
    if (row.isCapitalRevenue)
      throw bankRefusal(
        409,
        "CAPITAL_REVENUE_ACCOUNT",
        "Choose another revenue deposit account in this currency before you close this one.",
      );
    rows().change(row.id, { isClosed: true });
    return answer();
  });

  app.on("POST", [`${path}/:id/capital-revenue`, `${BANK}/capital-revenue-accounts/:id`], async (c) => {
    const { bank, row } = accountFor(c, "manage");
    if (!mayChooseRevenue(bank)) throw bankRefusal(403, "NOT_OWNER", "Only the brand's owner can choose this");
    // Anything but a literal true switches the choice off.
    const isChosen = (await readAttributes(c)).enabled === true;
    // Compares the currency in which money is held, not the account's own: a EUR account that
    // converts to GBP competes with a GBP account.
    const isReplaced = (each: GlobalAccountRow) =>
      each.brandId === row.brandId && heldCurrencyOf(each) === heldCurrencyOf(row);
    // This clears the chosen row as well, so it must come before the change below that sets it.
    // Switching off leaves the other accounts alone.
    if (isChosen) for (const each of rows().all(isReplaced)) each.isCapitalRevenue = false;
    return c.json({ capital_revenue_source: toRevenueSource(rows().change(row.id, { isCapitalRevenue: isChosen })) });
  });

  app.get(`${path}/:id/transactions`, (c) => {
    const { row } = accountFor(c);
    const deposits = movementsOf(world, row.brandId).filter(cameInto(world, row));
    return c.json(bankPage(c, deposits.toReversed(), toMovementAnswer, "pageAfter"));
  });

  // Asks for read access, so a closed account gets a letter too, and its opening sentence says
  // that it is closed.
  app.post(`${path}/:id/statement`, async (c) => {
    const { bank, row } = accountFor(c);
    const answer = toAnswer(bank, row);
    // Pairs of label and value. Those without a value are dropped at the end, such as the IBAN of
    // a US account.
    const facts = [
      ["Account holder", answer.account_name],
      ["Bank", answer.institution.name],
      ["Country", row.country],
      ["Currency", row.currency],
      ["Account number", answer.account_number],
      ...answer.supported_features.flatMap(({ routing_codes }) =>
        routing_codes.map(({ type, value }) => [type.replace("_", " ").toUpperCase(), value]),
      ),
      ["IBAN", answer.iban ?? ""],
      ["SWIFT code", answer.swift_code ?? ""],
      ["Opened on", toApiDay(row.openedAt)],
    ].filter(([, value]) => value);
    const opening = `On ${toApiDay(world.now())} we confirm that this account is ${row.isClosed ? "closed" : "open"}.`;
    // Loaded here so that the PDF code is read in when a letter is first asked for, not at start.
    const { bankPdf } = await import("./bank-pdf.ts");
    return sendFile(
      c,
      await bankPdf(`account-letter-${answer.account_number}.pdf`, "Account letter", [[opening], [], ...facts]),
    );
  });

  // Read afresh at each call, so accounts opened or closed since the start are taken into account.
  const open = () => rows().all(({ isClosed }) => !isClosed);
  addDeskForm(api, {
    name: "account-deposit",
    title: "Pay into a currency account",
    button: "Send to the account",
    fields: () => [
      deskSelect(
        "Currency account",
        "accountId",
        open().map(({ id, nickname, country, currency }) => [id, `${nickname ?? country} (${currency})`]),
      ),
      deskInput("Sender", "payer", "Harbour Sponsors"),
      deskInput("Sum", "amount", "500"),
    ],
    submit({ accountId, payer, amount }) {
      // Looked up again among the open accounts, because the chosen one may have closed after the
      // form was shown.
      const row = open().find(({ id }) => id === accountId);
      if (!row) throw new Refusal(404, "There is no such account.");
      const sent = readMoney(amount, row.currency);
      // The sum is read in the account's currency, but what gets posted is the bought side, in the
      // currency the account holds.
      const { buy } = exchange(row.currency, heldCurrencyOf(row), "sell", sent.amount);
      // The sourceId is what cameInto goes by; after a conversion the currency alone would no
      // longer lead back to this account.
      post(world, row.brandId, {
        ...buy,
        type: "deposit",
        description: payer || "Deposit",
        sourceId: `account_${row.id}`,
      });
      return `${toMoneyText(buy.amount, buy.currency)} has arrived.`;
    },
  });
}
