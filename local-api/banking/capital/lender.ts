// The lender that offers brands in the United States a line of credit, in a page of its own.
import type { Context } from "hono";
import { html } from "hono/html";
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { oneTimeTokens } from "../../auth/one-time.ts";
import { outsidePage, readForm } from "../../outside/frame.ts";
import { brandFor } from "../../rights.ts";
import { toMoneyText } from "../../sales/figures.ts";
import { table } from "../../table.ts";
import { bankAccounts } from "../account.ts";
import { deskInput } from "../desk.ts";
import { post } from "../ledger.ts";
import { parseAmount } from "../money.ts";

const PATH = "/_outside/lender";
/**
 * In cents, so the whole line is 50,000 dollars.
 */
const LIMIT = 5_000_000;

/** By the brand's id. */
const creditLines = table<{ id: string; drawn: number }>();

export function addLender({ app, world }: Api): void {
  const sessions = () => oneTimeTokens<string>(world, "lender-sessions", 60);
  const dollars = (amount: number) => toMoneyText(amount, "USD");

  app.post("/api/brand/:brandId/capital/session", (c) => {
    const brand = brandFor(c, "brand.manage");
    // The country is compared without regard to case. A brand without one is refused as well.
    if (brand.country?.toUpperCase() !== "US") throw new Refusal(422, "This is for brands in the United States");
    return c.json({ url: `${PATH}?token=${sessions().issue(brand.id)}` });
  });

  // Pays out from the credit line and returns the sentence to show. Problems come back as text
  // too, so the page stays usable after a bad amount.
  function draw(line: { id: string; drawn: number }, typed: string | undefined): string {
    const amount = parseAmount(typed, "USD");
    // The limit is what is left: with 4,900,000 drawn, at most 100,000 cents can follow. An empty,
    // unreadable or zero amount gets the same message.
    if (!amount || amount > LIMIT - line.drawn) return `Enter an amount up to ${dollars(LIMIT - line.drawn)}.`;
    if (bankAccounts(world).find(line.id)?.status !== "ACTIVE") return "Open your Zeviz account first: we pay into it.";
    // The debt and the deposit change together, with no await between them, so no other request
    // can see one without the other. All checks have to come before this point.
    line.drawn += amount;
    post(world, line.id, { type: "other", amount, currency: "USD", description: "Line of credit" });
    return `${dollars(amount)} is in your account.`;
  }

  async function page(c: Context) {
    // The token is only peeked at, since one session loads the page and posts its forms several
    // times.
    const brandId = sessions().peek(c.req.query("token"));
    if (!brandId) throw new Refusal(401, "This session has ended.");
    const lines = creditLines(world);
    const { action, amount, drawn } = c.req.method === "POST" ? await readForm(c) : ({} as Record<string, undefined>);
    // Only applying opens a credit line. Applying again finds the existing line, so the sum drawn
    // isn't reset to 0.
    const line = lines.find(brandId) ?? (action === "apply" ? lines.add({ id: brandId, drawn: 0 }) : undefined);
    // A form that is sent again names a sum that has been overtaken, and draws nothing.
    const outcome = line && action === "draw" && drawn === String(line.drawn) && draw(line, amount);
    // Built after the draw, so the sums shown and the hidden field "drawn" already include it. The
    // next form therefore names the current sum and is accepted.
    const body = line
      ? html`${outcome && html`<p class="card" role="status">${outcome}</p>`}
          <form method="post">
            <h2>${dollars(LIMIT - line.drawn)} available</h2>
            <p>You have drawn ${dollars(line.drawn)} of ${dollars(LIMIT)}.</p>
            ${deskInput("Amount in dollars", "amount")}
            <input type="hidden" name="drawn" value="${line.drawn}" />
            <button name="action" value="draw">Draw</button>
          </form>`
      : html`<form method="post">
          <h2>Up to ${dollars(LIMIT)} for ${world.brands.find(brandId)?.displayName}</h2>
          <p>Draw what you need, when you need it.</p>
          <button name="action" value="apply">Apply</button>
        </form>`;
    return c.html(outsidePage("Larkspur Lending", body, { isFramed: true }));
  }
  app.get(PATH, page);
  app.post(PATH, page);
}
