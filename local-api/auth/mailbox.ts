/*
 * Serves one HTML page with the stored messages, the last stored first, followed by the
 * authenticator code of each user who has one. The codes are worked out anew on each request, so
 * reloading the page brings them up to date.
 */
import { html } from "hono/html";
import type { Api } from "../api.ts";
import { messagesOf, type Message } from "./messages.ts";
import { outsidePage } from "./outside-page.ts";
import { currentAuthenticatorCode } from "./two-factor.ts";

const letter = ({ to, subject, code, link }: Message) =>
  html`<article>
    <h2>${subject}</h2>
    <small>To ${to}</small>
    ${code && html`<p><code>${code}</code></p>`} ${link && html`<p><a href="${link.path}">${link.label}</a></p>`}
  </article>`;

/** Everybody's e-mails, text messages and authenticator apps on one page, the newest first. */
export function addMailbox({ app, world }: Api): void {
  app.get("/_outside/mailbox", (c) => {
    const apps = world.users.all().flatMap((user) => {
      const code = currentAuthenticatorCode(world, user);
      // The empty list makes flatMap leave out users without a code.
      return code ? [html`<p class="card">Authenticator app of ${user.email}<br /><code>${code}</code></p>`] : [];
    });
    // toReversed gives a copy, so the stored order isn't touched.
    return c.html(outsidePage("Mailbox", [messagesOf(world).all().toReversed().map(letter), apps]));
  });
}
