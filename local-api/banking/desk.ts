// The page on which one plays the bank and the people who deal with it.
import { html } from "hono/html";
import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { addOutsidePage, outsidePage, readForm } from "../outside/frame.ts";
import { toMoneyText } from "../sales/figures.ts";
import { table } from "../table.ts";
import type { World } from "../world.ts";
import { bankAccounts } from "./account.ts";
import { post } from "./ledger.ts";
import { readMoney } from "./money.ts";
import { payments, returnPayment } from "./payments.ts";

const TITLE = "Bank desk";
const PATH = "/_outside/bank";

interface DeskForm {
  /** It is posted to `/_outside/bank/<name>`. */
  name: string;
  title: string;
  button: string;
  fields: () => unknown;
  /** Does it, and says what happened. A `Refusal` is shown. */
  submit: (values: Record<string, string | undefined>) => string;
}

const forms = table<DeskForm & { id: string }>();

/**
 * Calls `fields()` at each rendering, so the choices offered are those of the moment, not of when
 * the form was added.
 */
const deskOf = (world: World) =>
  forms(world)
    .all()
    .map(
      ({ name, title, button, fields }) =>
        html`<form method="post" action="${PATH}/${name}" aria-label="${title}">
          <h2>${title}</h2>
          <p></p>
          ${fields()}
          <button>${button}</button>
        </form>`,
    );

/**
 * Puts a form on the desk and opens the route to which it posts. The name is both the form's id in
 * the table and the last part of its path, so it has to be unique and fit for a URL.
 */
export function addDeskForm({ app, world }: Api, form: DeskForm): void {
  forms(world).add({ ...form, id: form.name });
  app.post(`${PATH}/${form.name}`, async (c) => {
    const page = (tone: string, outcome: string) =>
      outsidePage(
        TITLE,
        html`<p class="card ${tone}" role="status">${outcome}</p>
          ${deskOf(world)}`,
      );
    try {
      // `submit` runs before `page` draws the forms again, so their lists are read after whatever
      // it changed.
      return c.html(page("good", form.submit(await readForm(c))));
    } catch (refusal) {
      // A `Refusal` is shown on the desk with its own status. Anything else is an unexpected error
      // and is passed on.
      if (!(refusal instanceof Refusal)) throw refusal;
      return c.html(page("bad", refusal.message), refusal.status);
    }
  });
}

export const deskInput = (label: string, name: string, value = "") =>
  html`<label>${label} <input name="${name}" value="${value}" required /></label>`;

export const deskSelect = (label: string, name: string, options: (readonly [value: string, label: string])[]) =>
  html`<label
    >${label}
    <select name="${name}" required>
      ${options.map(([value, text]) => html`<option value="${value}">${text}</option>`)}
    </select></label
  >`;

export function addBankDesk(api: Api): void {
  const { world } = api;
  const about = "Pay money into a brand's account, or send one of its payments back.";
  addOutsidePage(api, { name: "bank", title: TITLE, about }, () => deskOf(world));

  // A function, so that accounts are looked up at each use: `submit` asks again, and refuses one
  // that has stopped being active since the page was drawn.
  const activeAccounts = () => bankAccounts(world).all(({ status }) => status === "ACTIVE");
  addDeskForm(api, {
    name: "deposit",
    title: "Pay money in",
    button: "Pay in",
    fields: () => [
      deskSelect(
        "Account",
        "brandId",
        activeAccounts().map(({ id, businessName }) => [id, businessName]),
      ),
      deskInput("From", "payer", "Severn Brewery"),
      deskInput("Amount", "amount", "1000"),
      deskInput("Currency", "currency", "GBP"),
    ],
    submit({ brandId, payer, amount, currency }) {
      const account = activeAccounts().find(({ id }) => id === brandId);
      if (!account) throw new Refusal(404, "There is no such account.");
      const money = readMoney(amount, currency?.toUpperCase());
      // This entry names neither an event nor a source, so no event's statement counts it as
      // ticket money or as paid by a link. An empty payer becomes "Deposit".
      post(world, account.id, { ...money, type: "deposit", description: payer || "Deposit" });
      return `${account.businessName} has received ${toMoneyText(money.amount, money.currency)}.`;
    },
  });

  // Takes the last twenty paid rows in the table's order and turns them round: of 25, the 25th
  // comes first and the 6th last.
  const latestPaid = () =>
    payments(world)
      .all(({ status }) => status === "PAID")
      .slice(-20)
      .toReversed();
  addDeskForm(api, {
    name: "return",
    title: "Send a payment back",
    button: "Send back",
    fields: () =>
      deskSelect(
        "Payment",
        "paymentId",
        latestPaid().map((each) => [each.id, `${toMoneyText(each.amount, each.currency)} to ${each.recipientName}`]),
      ),
    submit({ paymentId }) {
      const payment = payments(world).find(paymentId);
      // The status is read again, as the page may be older than the payment's last change. A paid
      // one that has dropped out of the twenty offered is still accepted.
      if (payment?.status !== "PAID") throw new Refusal(404, "There is no such payment to send back.");
      returnPayment(world, payment);
      return `The payment to ${payment.recipientName} has gone back.`;
    },
  });
}
