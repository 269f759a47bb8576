/*
 * Plays the part of Google and Apple sign-in on this server's own addresses. Two scripts define
 * the browser objects that a page expects from the providers, and these open a consent page in a
 * popup. Allowing there issues a token that stands for the typed identity for ten minutes. It
 * returns to the opener as a message, or as a `code` in a redirect when a loopback address was
 * given.
 */
import type { Context } from "hono";
import { html } from "hono/html";
import type { Api } from "../api.ts";
import { addConsentPage } from "../outside/consent.ts";
import { DEMO } from "../seed.ts";
import type { World } from "../world.ts";
import { isLoopback } from "./desktop-handoff.ts";
import { oneTimeTokens } from "./one-time.ts";
import { inlineScript, outsidePage, toScriptValue } from "../outside/frame.ts";

/** Whom a provider's token vouches for, and what it was asked with. */
export interface Identity {
  email: string;
  firstName: string;
  lastName: string;
  /**
   * This field and the two below are copied from the consent page's query, so whoever redeems the
   * token can compare them with its own request.
   */
  nonce?: string;
  code_challenge?: string;
  redirect_uri?: string;
}

/**
 * The provider is part of the kind, so a token from Google isn't found among Apple's identities.
 */
export const identitiesOf = (world: World, provider: "google" | "apple") =>
  oneTimeTokens<Identity>(world, `${provider} identities`, 10);

/**
 * Resolves with what the popup posts, or with null when it was blocked or closed. Only a message
 * from that very window and from this origin counts. Closing is noticed by looking every 300 ms,
 * and `end` stops both the timer and the listener. It runs before popup.close(), so the poll can't
 * answer null first.
 */
const askInWindow = `
const ask = (path) => new Promise((resolve) => {
  const popup = open(path, "provider", "width=460,height=620");
  const end = (answer) => { clearInterval(watch); removeEventListener("message", hear); resolve(answer); };
  const hear = (event) => { if (event.source === popup && event.origin === location.origin) { end(event.data); popup.close(); } };
  const watch = setInterval(() => (!popup || popup.closed) && end(null), 300);
  addEventListener("message", hear);
});`;

/**
 * The outer braces form a block, so `ask` and `settings` don't clash when both providers' scripts
 * are on one page. Spreading window.google keeps whatever else is already there.
 */
const googleClient = `{${askInWindow}
let settings;
window.google = { ...window.google, accounts: { id: {
  initialize: (given) => void (settings = given),
  renderButton(box, { width }) {
    const button = Object.assign(document.createElement("button"), { type: "button", textContent: "Continue with Google" });
    button.style.cssText = "height:40px;border:1px solid #cbc7bd;border-radius:8px;font-weight:500;width:" + width + "px";
    button.onclick = () => ask("/_outside/google/sign-in").then((answer) => answer && settings.callback({ credential: answer.token }));
    box.replaceChildren(button);
  },
} } };
}`;

/**
 * A closed popup makes signIn reject with an error object instead of giving null. The nonce from
 * `init` goes into the query and so ends up in the identity.
 */
const appleClient = `{${askInWindow}
let settings;
window.AppleID = { auth: {
  init: (given) => void (settings = given),
  async signIn() {
    const answer = await ask("/_outside/apple/sign-in?nonce=" + settings.nonce);
    if (!answer) throw { error: "popup_closed_by_user" };
    return { authorization: { id_token: answer.token }, user: { name: answer.name } };
  },
} };
}`;

const fields = html`
  <label>Email <input name="email" type="email" required value="${DEMO.email}" /></label>
  <label>First name <input name="firstName" value="Mara" /></label>
  <label>Last name <input name="lastName" value="Lindqvist" /></label>
  <p><small>Any address works; one that the platform doesn't know becomes a new account.</small></p>
`;

export function addOutsideProviders(api: Api): void {
  const { app, world } = api;
  const script = (code: string) => (c: Context) => c.body(code, 200, { "Content-Type": "text/javascript" });
  app.get("/_outside/google/client.js", script(googleClient));
  app.get("/_outside/apple/client.js", script(appleClient));

  for (const provider of ["google", "apple"] as const) {
    const title = `Sign in with ${provider === "google" ? "Google" : "Apple"}`;
    addConsentPage(api, {
      path: `${provider}/sign-in`,
      title,
      question: () => fields,
      answer(c, choice, { email = "", firstName = "", lastName = "" }) {
        const { nonce, code_challenge, redirect_uri, state = "" } = c.req.query();
        const name = { firstName, lastName };
        const identity = { email, ...name, nonce, code_challenge, redirect_uri };
        // A failing provider hands over a token that vouches for nobody.
        const token = choice === "allow" ? identitiesOf(world, provider).issue(identity) : "failed";
        // There are three outcomes: declining gives an error and no code, allowing gives an issued
        // token, and any other choice gives the text "failed", which no identity is stored under.
        const answer = new URLSearchParams(choice === "decline" ? { error: "access_denied" } : { code: token });
        answer.set("state", state);
        // Without a loopback address the page is taken to be in a popup, and the answer goes to
        // its opener.
        if (isLoopback(redirect_uri)) return c.redirect(`${redirect_uri}?${answer}`);
        // The names are typed text, so they are turned into script values rather than put into the
        // script as they are. The last argument limits delivery to an opener of the same origin.
        const handOver = `opener.postMessage(${toScriptValue({ token, name })}, location.origin)`;
        // After a decline the popup just closes, which the opener's poll turns into null.
        return c.html(outsidePage(title, inlineScript(choice === "decline" ? "close()" : handOver)));
      },
    });
  }
}
