import type { Api } from "../../api.ts";
import { eventFor } from "../../rights.ts";
import { daySheetOf, type SheetScope } from "./day-sheet.ts";
import { teamStayOf } from "./whole-stay.ts";

export function addDaySheetRoutes({ app, world }: Api): void {
  const base = "/api/event/:eventId/show-day";

  app.get(`${base}/day-sheet`, (c) => {
    const event = eventFor(c, "event.workspace");
    const { kind, id, day = "" } = c.req.query();
    const scope = { kind: kind as SheetScope["kind"], id: Number(id), day };
    return c.json({ data: daySheetOf(world, event, scope, true) });
  });

  app.get(`${base}/whole-stay/:booking`, (c) => {
    eventFor(c, "event.workspace");
    return c.json({ data: teamStayOf(world, Number(c.req.param("booking"))) });
  });
}
