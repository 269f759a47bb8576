// Plays the seat chart provider: its script, and what that asks for.
import type { Context } from "hono";
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { chartLinks, charts, rowsOf } from "./charts.ts";
import { installSeatsio, type ShownSection } from "./provider-client.ts";
import { dayOf, seatingOf } from "./seats.ts";

const BASE = "/_outside/seat-charts";
export const SEAT_CHART_SCRIPT_PATH = `${BASE}/client.js`;

export function addSeatChartProvider({ app, world }: Api): void {
  // An unknown chart and a wrong key get the same 403. Chart routes name the chart in their path;
  // the event route passes the one its link names.
  function opened(c: Context, key = c.req.param("key")) {
    const chart = charts(world).find(key);
    if (!chart || chart.designerKey !== c.req.header("Secret-Key")) throw new Refusal(403, "Wrong secret key");
    return chart;
  }

  // The function goes out as its source text, called with the provider's address on this server,
  // so it can use nothing from its module's scope.
  app.get(SEAT_CHART_SCRIPT_PATH, (c) =>
    c.body(`(${installSeatsio})("${new URL(BASE, c.req.url).href}")`, 200, { "Content-Type": "text/javascript" }),
  );

  app.get(`${BASE}/charts/:key`, (c) => c.json(opened(c).draft));
  // The key is checked before the body is read. Events go on showing what is published.
  app.put(`${BASE}/charts/:key`, async (c) => c.json((opened(c).draft = await c.req.json())));

  app.get(`${BASE}/events/:id`, (c) => {
    // An id may name a night too: of "124.x", 124 is the event, and `dayOf` reads the x.
    const event = world.events.find(c.req.param("id").split(".")[0]);
    if (!event) throw new Refusal(404, "There is no such event");
    const chart = opened(c, chartLinks(world).find(event.id)?.chartKey);
    const { statusOf } = seatingOf(world, event, dayOf(world, event, c.req.param("id")));
    const shown = chart.published.map((section): ShownSection => ({
      ...section,
      rows: rowsOf(section).map((row) => ({
        ...row,
        seats: row.seats.map((label) => ({ label, status: statusOf(label).replace("available", "free") })),
      })),
    }));
    return c.json(shown);
  });
}
