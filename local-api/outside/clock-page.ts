/*
 * Serves the page that moves the local API's clock forward. A button posts its label, the handler
 * turns that into a span to advance by, and the redirect loads the page again with the new time.
 */
import { html } from "hono/html";
import type { Api } from "../api.ts";
import { DAY, HOUR, MINUTE } from "../clock.ts";
import { toApiTime } from "../times.ts";
import { addOutsidePage, readForm } from "./frame.ts";

/**
 * The keys are both the buttons' text and the values they post.
 */
const STEPS = new Map([
  ["A minute", MINUTE],
  ["An hour", HOUR],
  ["A day", DAY],
  ["A week", 7 * DAY],
]);

export function addClockPage(api: Api): void {
  const { app, world } = api;
  const about = "Move the platform's time forward, and what is scheduled happens.";
  addOutsidePage(
    api,
    { name: "clock", title: "Clock", about },
    () =>
      html`<form method="post">
        <h2>${toApiTime(world.now())} UTC</h2>
        <p>${about} The browser's own clock stays as it is.</p>
        <div class="row">
          ${[...STEPS.keys()].map((step) => html`<button name="step" value="${step}">${step}</button>`)}
        </div>
      </form>`,
  );
  app.post("/_outside/clock", async (c) => {
    // A missing or unknown step advances the clock by 0.
    world.clock.advance(STEPS.get((await readForm(c)).step ?? "") ?? 0);
    return c.redirect(c.req.path, 303);
  });
}
