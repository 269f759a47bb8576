// Opening accounts at Stripe and Xendit: the platform's routes, and the providers' own pages.
import type { Context } from "hono";
import { html } from "hono/html";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import { userOf, type Api } from "../../api.ts";
import { oneTimeTokens } from "../../auth/one-time.ts";
import { addConsentPage } from "../../outside/consent.ts";
import { inlineScript, outsidePage, readForm } from "../../outside/frame.ts";
import { sendMessage } from "../../outside/messages.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { brandFor, may } from "../../rights.ts";
import { mainCurrencyOf, revenueOf, takingsOf, toMoneyText } from "../../sales/figures.ts";
import { salesOf } from "../../sales/ledger.ts";
import type { World } from "../../world.ts";
import { installConnect } from "./connect-client.ts";
import { activateMethod, beginMethod, methodOfEvent, methodsOf, methodWithAccount, type MethodRow } from "./methods.ts";

/**
 * These paths double as routes. The script path and the Xendit path are registered below through
 * these very constants, while the accounts route further down spells its path out, so a change to
 * `STRIPE_DASHBOARD_URL` has to be made there too.
 */
export const providerSettings = {
  STRIPE_CONNECT_SCRIPT: "/_outside/stripe/connect.js",
  STRIPE_DASHBOARD_URL: "/_outside/stripe/accounts",
  XENDIT_DASHBOARD_URL: "/_outside/xendit",
};

/**
 * Turns the choice made on the consent page into the `stripe_connect` value that the dashboard
 * finds in its return address.
 */
const OUTCOMES = { allow: "success", decline: "cancelled", fail: "failed" };

interface Visit {
  method: MethodRow;
  email: string;
}

/**
 * A method that is already eligible ends this at once, so submitting the same form twice brings no
 * second activation or message. The embedded form needs this, because its secret is only peeked at
 * and can be posted again.
 */
function finishOnboarding(world: World, { method, email }: Visit): void {
  if (method.is_eligible) return;
  activateMethod(world, method);
  // Someone on the hosted page is sent back to the dashboard with the outcome, so only embedded
  // accounts get the message.
  if (!method.is_embedded) return;
  const link = {
    label: "View payouts",
    path: `/managed-payment/payouts?stripe_account_id=${method.provider_account_ref}`,
  };
  sendMessage(world, { to: email, from: "Stripe", subject: "Your account is ready for payouts", link });
}

/**
 * Gives one answer, 404, for an account that doesn't exist and for one of another brand, so the
 * caller can't tell them apart. The right to the brand is checked before the account is looked up.
 */
function accountOf(c: Context, accountId: unknown): MethodRow {
  const { id } = brandFor(c, "brand.banking");
  const method = methodWithAccount(c.var.world, String(accountId));
  if (method?.brandId !== id) throw new Refusal(404, "This brand has no such account");
  return method;
}

export function addHostedOnboarding(api: Api): void {
  const { app, world } = api;
  const visits = oneTimeTokens<Visit & { back: URL }>(world, "stripe onboarding", 60);

  // The three names share one handler, which never looks at the name. Only the query decides
  // whether an account is begun, continued or named.
  for (const name of ["link", "full-link", "existing-link"])
    app.get(`/api/brand/:id/stripe-connect-${name}`, (c) => {
      const { id } = brandFor(c, "brand.banking");
      const user = userOf(c, world);
      const { desktop, return_url, create_new, connected_account_id } = c.req.query();
      // An unfinished hosted account is taken up again rather than adding another at each click.
      // Any non-empty `create_new` asks for a new one, even "0" or "false", since query values are
      // strings.
      const begun = create_new ? undefined : methodsOf(world, id).find((one) => !one.is_embedded && !one.is_eligible);
      // A named account goes before the unfinished one, and has to belong to this brand.
      // `beginMethod` runs only where neither is there.
      const method = connected_account_id
        ? accountOf(c, connected_account_id)
        : (begun ?? beginMethod(world, id, user));
      const complete = `/brand/${id}/stripe-connect-complete${desktop ? "?source=desktop" : ""}`;
      // `return_url` may be a path or a full address, as it is resolved against the request's own.
      // `desktop` counts only where no `return_url` is given.
      const token = visits.issue({ method, email: user.email, back: new URL(return_url ?? complete, c.req.url) });
      return c.json({ data: { connectLink: new URL(`/_outside/stripe/onboarding/${token}`, c.req.url).href } });
    });

  addConsentPage(api, {
    path: "stripe/onboarding/:token",
    title: "Stripe",
    // Only peeks at the token, so that showing the question doesn't use it up. A token that leads
    // to no brand gives no question.
    question(c) {
      const brand = world.brands.find(visits.peek(c.req.param("token"))?.method.brandId);
      return brand && html`<p>Kestrune asks to send the money of <b>${brand.displayName}</b> to your account.</p>`;
    },
    answer(c, choice) {
      // The token is spent whatever the choice is. `back` is taken out here, so that
      // `finishOnboarding` gets the bare visit.
      const { back, ...visit } = visits.spend(c.req.param("token"))!;
      // Declining or failing leaves the method unfinished, so the next visit without `create_new`
      // finds it and carries on with it.
      if (choice === "allow") finishOnboarding(world, visit);
      // Replaces a value left from an earlier round and keeps the rest: "?source=desktop" becomes
      // "?source=desktop&stripe_connect=success". The redirect then drops the host and cuts
      // leading slashes to one, because a browser reads "//name/x" as another host.
      back.searchParams.set("stripe_connect", OUTCOMES[choice]);
      // Only ever to this machine's dashboard.
      return c.redirect(back.pathname.replace(/^\/+/, "/") + back.search);
    },
  });

  // `:page` has to be in the address but isn't read: each page of an account shows the same card.
  app.get("/_outside/stripe/accounts/:account/:page", (c) => {
    const method = methodWithAccount(world, c.req.param("account"));
    return method ? c.html(outsidePage("Stripe", accountCard(world, method))) : c.notFound();
  });
}

const accountCard = (world: World, method: MethodRow) =>
  html`<article>
    <h2>${world.brands.find(method.brandId)?.displayName}</h2>
    <p>${method.provider_account_ref}: ${method.is_eligible ? "takes payments" : "needs more details"}</p>
  </article>`;

/** What each embedded component shows. */
function surfaceOf(world: World, method: MethodRow, name: string) {
  if (name === "account-management") return accountCard(world, method);
  // The form has no action, so it posts to the address it was loaded from, and the secret in that
  // path goes along with the choice.
  if (name === "account-onboarding")
    return html`<form method="post">
      <p>Confirm the details of <b>${world.brands.find(method.brandId)?.displayName}</b> to take payments.</p>
      <div class="row">
        <button name="choice" value="finish">Agree and submit</button>
        <button name="choice" value="later" class="quiet">Save for later</button>
      </div>
    </form>`;
  // Compares the rows themselves, so `methodOfEvent` has to give the same object that the visit
  // holds, not a copy.
  const events = world.events.all((event) => methodOfEvent(world, event) === method);
  const lines = events.flatMap((event) => {
    const { orders } = salesOf(world, event.id);
    // The limit of three is for each event, not for the whole list: two events with five paid
    // orders each give six lines. Any other component name falls through to the balances.
    if (name === "payments")
      return orders
        .filter((order) => revenueOf(order) > 0)
        .slice(-3)
        .map((order) => [`Order ${order.id}`, toMoneyText(revenueOf(order), order.currency)]);
    // What has been paid out has left this account.
    const balance = event.flagFundsRemitted ? 0 : takingsOf(orders, mainCurrencyOf(event));
    // An empty list makes `flatMap` leave the event out, so events without a balance don't show as
    // zero.
    return balance ? [[event.displayName, toMoneyText(balance, mainCurrencyOf(event))]] : [];
  });
  return html`<article>
    <h2>${name === "payments" ? "Latest payments" : "Balance by event"}</h2>
    ${lines.length ? lines.map(([what, amount]) => html`<p class="row"><span>${what}</span><b>${amount}</b></p>`) : html`<p>Nothing yet.</p>`}
  </article>`;
}

export function addEmbeddedAccounts({ app, world }: Api): void {
  // These secrets are peeked at and never spent here, since one secret has to serve both the
  // loading of a frame and the posting of its form.
  const secrets = oneTimeTokens<Visit>(world, "stripe sessions", 60);

  app.post("/api/brand/:id/stripe-connect-create-account", (c) => {
    const method = beginMethod(world, brandFor(c, "brand.banking").id, userOf(c, world), { is_embedded: true });
    return c.json({ data: { connectedAccountId: method.provider_account_ref } });
  });

  app.post("/api/brand/:id/stripe-connect-account-session", async (c) => {
    // The account is checked against the brand before a secret is issued, because the frame's
    // route below asks for nothing but the secret.
    const method = accountOf(c, (await readAttributes(c)).connected_account_id);
    const clientSecret = secrets.issue({ method, email: userOf(c, world).email });
    return c.json({ data: { connectedAccountId: method.provider_account_ref, clientSecret, publishableKey: "local" } });
  });

  // The request names an account but no brand, so the right is checked on the brand that the
  // account belongs to. A missing account and a forbidden one get the same answer.
  app.get("/api/stripe/connect-redirect", (c) => {
    const user = userOf(c, world);
    const method = methodWithAccount(world, c.req.query("connected_account_id"));
    if (!method || !may(world, user, "brand.banking", method.brandId))
      throw new Refusal(404, "There is no such account");
    return c.json({ data: { brandId: Number(method.brandId), connectedAccountId: method.provider_account_ref } });
  });

  // Putting the function into a string sends its source text to the browser. `installConnect` must
  // therefore stand on its own: imports and variables from around it don't exist there.
  app.get(providerSettings.STRIPE_CONNECT_SCRIPT, (c) =>
    c.body(`(${installConnect})()`, 200, { "Content-Type": "text/javascript" }),
  );

  app.on(["GET", "POST"], "/_outside/stripe/embedded/:name/:secret", async (c) => {
    const visit = secrets.peek(c.req.param("secret"));
    // `news` goes into the script as it is, so it has to stay a plain word without quotes, as
    // "expired" and "exit" are.
    const tell = (news: string) => c.html(inlineScript(`parent.postMessage("${news}", "*")`));
    if (!visit) return tell("expired");
    if (c.req.method === "GET")
      return c.html(outsidePage("Stripe", surfaceOf(world, visit.method, c.req.param("name")), { isFramed: true }));
    // "Save for later" changes nothing, yet both buttons tell the parent page "exit", so that word
    // doesn't mean that the account is ready.
    if ((await readForm(c)).choice === "finish") finishOnboarding(world, visit);
    return tell("exit");
  });
}

export function addXendit({ app, world }: Api): void {
  app.post("/api/brand/:id/xendit/create_managed_account", async (c) => {
    const { id } = brandFor(c, "brand.banking");
    const { email = "" } = await readAttributes<{ email?: string }>(c);
    // `false` stands for no complaint. The pattern only wants text without spaces on both sides of
    // an "@": "a@b" passes and "a b@c" doesn't.
    refuseFields({ email: !/^\S+@\S+$/.test(email) && "Enter a valid email address" });
    // Beginning, activating and writing the message all sit inside the callback, so a repeated
    // request key doesn't open a second account or send a second message. The check of the address
    // stays outside.
    const accountId = oncePerRequestKey(c, world, () => {
      const method = beginMethod(world, id, userOf(c, world), { provider: "xendit" });
      activateMethod(world, method);
      const link = { label: "Open Xendit", path: providerSettings.XENDIT_DASHBOARD_URL };
      sendMessage(world, { to: email, from: "Xendit", subject: "Your account is open", link });
      return method.provider_account_ref;
    });
    return c.json({ data: { accountId } });
  });

  app.get(providerSettings.XENDIT_DASHBOARD_URL, (c) =>
    c.html(outsidePage("Xendit", html`<p class="card">Here a brand manages its account, balance and withdrawals.</p>`)),
  );
}
