/*
 * Shows the messages that the platform has sent, as two pages over one table: isText decides by
 * the recipient whether a message belongs to the phones or to the mailbox. Both hand their share
 * to inbox, which searches, pages and renders it through letter. The mailbox also lists the
 * current authenticator codes below the letters. Replies are posted to routes of other areas.
 */
import type { Context } from "hono";
import { html } from "hono/html";
import type { Api } from "../api.ts";
import { currentAuthenticatorCode } from "../auth/two-factor.ts";
import { pageOf, searchIn } from "../paging.ts";
import { toApiTime } from "../times.ts";
import { addOutsidePage } from "./frame.ts";
import { messagesOf, type Message } from "./messages.ts";

/** A body is its sender's markup: it runs no script, has no origin, and loads nothing from other machines. */
const sandboxed = (body: string) =>
  html`<iframe
    title="Body"
    sandbox="allow-popups allow-popups-to-escape-sandbox"
    srcdoc="${`<meta http-equiv="Content-Security-Policy" content="default-src 'self' data:; style-src 'unsafe-inline'"><base target="_blank">${body}`}"
  ></iframe>`;

/**
 * The id goes into the address, so the receiving route knows which message is answered.
 */
const replyForm = (id: string) =>
  html`<details>
    <summary>Reply</summary>
    <form method="post" action="/_outside/messages/${id}/reply">
      <label>Your reply <input name="text" required /></label>
      <button>Send reply</button>
    </form>
  </details>`;

/**
 * Sent as multipart, without which the browser would post the files' names but not their contents.
 */
const agentReplyForm = (id: string) =>
  html`<details>
    <summary>Reply as the agent</summary>
    <form method="post" enctype="multipart/form-data" action="/_outside/agents/${id}/reply">
      <label>Your reply <input name="text" value="Yes, we accept." /></label>
      <label>Contract, rider or invoice <input type="file" name="files" multiple /></label>
      <button>Send reply</button>
    </form>
  </details>`;

/**
 * The styled version takes the place of the plain text, whereas html is shown in addition to
 * either. Plain text is escaped and gets a paragraph per line; both kinds of markup go into the
 * sandboxed frame.
 */
const letter = ({
  id,
  inbox: repliesReach,
  act,
  at,
  to,
  from,
  replyTo,
  subject,
  text,
  styled,
  html: body,
  code,
  link,
}: Message) =>
  html`<article>
    <h2>${subject}</h2>
    <small>To ${to}${from && `, from ${from}`}${replyTo && `, replies to ${replyTo}`}, ${toApiTime(at)} UTC</small>
    ${styled ? sandboxed(styled) : text?.split("\n").map((line) => html`<p>${line}</p>`)} ${body && sandboxed(body)}
    ${code && html`<p><code>${code}</code></p>`} ${link && html`<p><a href="${link.path}">${link.label}</a></p>`}
    ${repliesReach && replyForm(id)} ${act && agentReplyForm(id)}
  </article>`;

/**
 * Accepts "+1 (555) 010-0000": a plus, bracket or digit, then at least one more digit, space,
 * bracket or hyphen. An email address fails on its "@".
 */
const isText = ({ to }: Message) => /^[+(\d][\d ()-]+$/.test(to);

function inbox(c: Context, messages: Message[]) {
  const { q = "", page, replied } = c.req.query();
  // Reversed before paging, so that page one holds the messages added last.
  const found = searchIn(messages.toReversed(), { q }, ({ to, subject }) => [to, subject]);
  const shown = pageOf(found, { page }, 20);
  // Keeps the search while turning pages but drops replied, so the notice doesn't follow the
  // reader. The search form sends q alone, which starts a new search at the first page.
  const turn = (to: number, label: string) =>
    html`<a href="?${new URLSearchParams({ q, page: String(to) }).toString()}">${label}</a>`;
  return html`<form>
      <input type="search" name="q" value="${q}" aria-label="Search" placeholder="Search by recipient or subject" />
    </form>
    ${replied && html`<p class="card good">Reply sent</p>`} ${shown.rows.map(letter)}
    ${!shown.total && html`<p class="card">No messages yet</p>`}
    <p class="row">
      ${shown.page > 1 && turn(shown.page - 1, "Newer")} ${shown.hasMore && turn(shown.page + 1, "Older")}
    </p>`;
}

export function addMailbox(api: Api): void {
  const { world } = api;
  const about = "Everybody's emails, the newest first, and their authenticator apps.";
  addOutsidePage(api, { name: "mailbox", title: "Mailbox", about }, (c) => {
    // Users without a current code add no card.
    const apps = world.users.all().flatMap((user) => {
      const code = currentAuthenticatorCode(world, user);
      return code ? [html`<p class="card">Authenticator app of ${user.email}<br /><code>${code}</code></p>`] : [];
    });
    return [
      inbox(
        c,
        messagesOf(world).all((message) => !isText(message)),
      ),
      apps,
    ];
  });
  addOutsidePage(api, { name: "texts", title: "Text messages", about: "What arrives on everybody's phones." }, (c) =>
    inbox(c, messagesOf(world).all(isText)),
  );
}
