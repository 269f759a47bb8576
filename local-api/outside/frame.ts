/*
 * Builds the HTML that the outside pages share and keeps the list from which the index is made. An
 * area calls addOutsidePage once at start-up, which records the page and serves it on GET; the
 * area registers its own POST route and reads the body with readForm, where the last of several
 * fields with one name counts. outsidePage is the common shell, and payPage and widgetPage fill it
 * for their own cases. Text put into an html template is escaped, while whatever goes through raw
 * reaches the browser as it stands.
 */
import type { Context } from "hono";
import { html, raw } from "hono/html";
import type { Api } from "../api.ts";
import { table } from "../table.ts";

/**
 * Goes into the page through raw: html would escape the ">" of selectors such as ".row > *", and
 * browsers don't decode entities inside a style element.
 */
const style = `
body { margin: 0; padding: 32px 16px; background: #f6f5f2; color: #1d2026; font: 14px/20px system-ui, sans-serif }
main { max-width: 560px; margin: auto }
h1 { margin: 0 0 4px; font-size: 22px; line-height: 30px }
h2 { margin: 0; font-size: 15px }
p { margin: 6px 0; overflow-wrap: anywhere }
small { color: #555a65 }
article, form, .card { margin-top: 12px; padding: 16px; border: 1px solid #e4e1da; border-radius: 12px; background: #fff }
label { display: block; margin-bottom: 10px }
input, select, textarea, button { box-sizing: border-box; width: 100%; padding: 9px 12px; border: 1px solid #cbc7bd; border-radius: 8px; font: inherit }
button { border: 0; background: #1d2026; color: #fff; cursor: pointer }
a { color: #2b50d6; font-weight: 600 }
button.quiet { border: 1px solid #cbc7bd; background: #fff; color: inherit }
select { background: #fff }
input[type=checkbox] { width: auto }
.row { display: flex; gap: 12px; align-items: center; margin: 8px 0 }
.row > * { flex: 1; margin: 0 }
.row > input[type=number] { flex: 0 0 76px }
.good { border-color: #0f8a6a; background: #eefaf5 }
.bad { border-color: #c23b3b; background: #fdf1f0 }
iframe { width: 100%; height: 320px; border: 0; resize: vertical }
code { font-size: 20px; line-height: 28px; letter-spacing: 3px }`;

/** A page of a service outside the platform, as this machine plays it. */
export const outsidePage = (title: string, body: unknown, { isFramed = false } = {}) =>
  html`<!doctype html>
    <html lang="en">
      <meta charset="utf-8" />
      <meta name="viewport" content="width=device-width, initial-scale=1" />
      <title>${title}</title>
      ${raw(`<style>${style}</style>`)}
      <main>
        <h1>${title}</h1>
        <small
          >Played by the local API: nothing leaves this machine.
          ${!isFramed && html`<a href="/_outside">All outside pages</a>`}</small
        >
        ${body}
      </main>
    </html>`;

/** Where somebody outside pays what they were invoiced, or reads that there is nothing to pay. */
export const payPage = (title: string, { amount, status, note }: { amount: string; status: string; note?: string }) =>
  outsidePage(
    title,
    html`${note && html`<p>${note}</p>`}
    ${
      status === "open"
        ? html`<form method="post"><button>Pay ${amount}</button></form>`
        : html`<p>${amount}: ${status}</p>`
    }`,
  );

/**
 * The id is the last part of the page's address, from which the index builds its link.
 */
export const outsidePages = table<{ id: string; title: string; about: string }>();

/** Serves a page at `/_outside/<name>`, and lists it on the index. */
export function addOutsidePage(
  { app, world }: Api,
  { name, title, about }: { name: string; title: string; about: string },
  bodyOf: (c: Context) => unknown,
): void {
  // Listed under its name, so two areas must not use the same one: they would also claim the same
  // route.
  outsidePages(world).add({ id: name, title, about });
  app.get(`/_outside/${name}`, (c) => c.html(outsidePage(title, bodyOf(c))));
}

/** What a page's form has sent. */
export const readForm = async (c: Context): Promise<Record<string, string | undefined>> =>
  Object.fromEntries(new URLSearchParams(await c.req.text()));

/** A value as a literal of a page's script. */
export const toScriptValue = (value: unknown): string => JSON.stringify(value).replaceAll("<", "\\u003c");

/**
 * The code is not escaped, so a "</script" inside it would end the element early. Values placed in
 * it should pass through toScriptValue, which writes "<" as an escape that JavaScript reads back
 * as the same character. In widgetPage this script must stay before the snippet, or a refusal
 * raised while the snippet runs would find no listener.
 */
export const inlineScript = (code: string) => raw(`<script>${code}</script>`);

/** A page that holds nothing but a widget's snippet, and says why where that is refused. */
export const widgetPage = (title: string, snippet: string) =>
  outsidePage(
    title,
    [
      raw("<style>h1, h1 + small { display: none }</style>"),
      html`<p id="refusal" class="card bad" role="alert" hidden></p>`,
      inlineScript(
        `addEventListener("widget-refused", ({ detail }) => Object.assign(refusal, { textContent: detail, hidden: false }))`,
      ),
      raw(snippet),
    ],
    { isFramed: true },
  );
