/*
 * Plays the scanner at an event's entrance. The first page lists the events that have sales, and
 * each links to its own door, where one route both shows the form and handles its posts. A posted
 * code is scanned before the page is built, so the outcome and the list of waiting buyers come
 * from the state after the scan. Staff and zone travel with the form, and so stay chosen from one
 * scan to the next.
 */
import type { Context } from "hono";
import { html } from "hono/html";
import type { Api } from "../api.ts";
import { nameOf } from "../names.ts";
import { findItem, salesOf } from "../sales/ledger.ts";
import type { ScanRefusal } from "../sales/records.ts";
import { DOOR_STAFF, ZONES } from "../sales/seed-scans.ts";
import { scanTicket } from "../sales/writes.ts";
import { entryPasses, scanPass } from "../tickets/passes/entry-passes.ts";
import { addOutsidePage, outsidePage, readForm } from "./frame.ts";

/**
 * Typed by ScanRefusal, so a new kind of refusal doesn't compile until it has a text here.
 */
const REFUSALS: Record<ScanRefusal, string> = {
  unknown_ticket: "No such ticket",
  wrong_event: "This ticket is for another event",
  already_checked_in: "Already checked in",
  not_valid: "This ticket isn't valid",
};

const choice = (label: string, name: string, options: string[], chosen?: string) =>
  html`<label
    >${label}
    <select name="${name}">
      ${options.map((one) => html`<option ${one === chosen && "selected"}>${one}</option>`)}
    </select></label
  >`;

export function addDoor(api: Api): void {
  const { app, world } = api;
  addOutsidePage(api, { name: "door", title: "Door", about: "Scan a ticket, as the door staff's app does." }, () =>
    world.events
      .all(({ hasSales }) => !!hasSales)
      .map(({ id, displayName }) => html`<p class="card"><a href="/_outside/door/${id}">${displayName}</a></p>`),
  );

  app.on(["GET", "POST"], "/_outside/door/:id", async (c: Context) => {
    const event = world.events.find(c.req.param("id"));
    if (!event) return c.redirect("/_outside/door");
    // On a GET there is no form, so the first staff member and the first zone are preselected.
    const { code, staff = DOOR_STAFF[0]!, zone = ZONES[0]! } = c.req.method === "POST" ? await readForm(c) : {};
    const read = { code: code?.trim() ?? "", staff, zone };
    // Entry passes are looked up first; a code that is none of them is tried as a ticket.
    const pass = entryPasses(world).find(read.code);
    // An empty code is falsy and ends here, so the page then shows no outcome.
    const scan = read.code && (pass ? scanPass(world, event, pass, read) : scanTicket(world, event, read));
    const outcome =
      scan &&
      html`<p role="status" class="card ${scan.refusal ? "bad" : "good"}">
        ${scan.refusal ? REFUSALS[scan.refusal] : `Checked in: ${nameOf(pass ?? findItem(world, scan.code)!.holder)}`}
      </p>`;
    // Looks through the last 100 orders and shows at most 8 valid tickets, those of the latest
    // orders first.
    const waiting = salesOf(world, event.id)
      .orders.slice(-100)
      .flatMap(({ tickets }) => tickets.filter(({ status }) => status === "valid"))
      .toReversed()
      .slice(0, 8);
    // The text field and the buyers' buttons share the name code. A clicked button's value comes
    // after the field's, and readForm keeps the last of a repeated name, so the button wins. Scan
    // has no name and stands first, so Enter submits what was typed.
    const form = html`<form method="post">
      <div class="row">${choice("Staff", "staff", DOOR_STAFF, staff)} ${choice("Zone", "zone", ZONES, zone)}</div>
      <label>Ticket code <input name="code" autofocus autocomplete="off" /></label>
      <button>Scan</button>
      ${waiting.length > 0 && html`<p><small>Or let in one of the latest buyers:</small></p>`}
      ${waiting.map(({ id, holder }) => html`<p><button class="quiet" name="code" value="${id}">${nameOf(holder)}, ${id}</button></p>`)}
    </form>`;
    return c.html(outsidePage(`Door of ${event.displayName}`, [outcome, form]));
  });
}
