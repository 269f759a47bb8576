// Plays the seat chart provider: its script, and what that asks for.
import type { Context } from "hono";
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { chartLinks, charts, rowsOf } from "./charts.ts";
import { installSeatCharts, type ShownSection } from "./provider-client.ts";
import { dayOf, seatingOf } from "./seats.ts";

const BASE = "/_outside/seat-charts";
export const SEAT_CHART_SCRIPT_PATH = `${BASE}/client.js`;

export function addSeatChartProvider({ app, world }: Api): void {
  function designed(c: Context) {
    const chart = charts(world).find(c.req.param("key"));
    if (!chart || chart.designerKey !== c.req.header("Designer-Key")) throw new Refusal(403, "Wrong designer key");
    return chart;
  }

  app.get(SEAT_CHART_SCRIPT_PATH, (c) =>
    c.body(`(${installSeatCharts})("${new URL(BASE, c.req.url).href}")`, 200, { "Content-Type": "text/javascript" }),
  );

  app.get(`${BASE}/charts/:key`, (c) => c.json(designed(c).draft));
  app.put(`${BASE}/charts/:key`, async (c) => c.json((designed(c).draft = await c.req.json())));

  // Buyers see the same, so it needs no key.
  app.get(`${BASE}/events/:id`, (c) => {
    const event = world.events.find(c.req.param("id").split(".")[0]);
    const chart = charts(world).find(chartLinks(world).find(event?.id)?.chartKey);
    if (!event || !chart) throw new Refusal(404, "There is no such chart");
    const { statusOf } = seatingOf(world, event, dayOf(world, event, c.req.param("id")));
    const shown = chart.published.map((section): ShownSection => ({
      ...section,
      rows: rowsOf(section).map((row) => ({
        ...row,
        seats: row.seats.map((label) => ({ label, status: statusOf(label) })),
      })),
    }));
    return c.json(shown);
  });
}
