/*
 * Lists the commission structures that a brand or an event can choose from. Both routes resolve
 * the brand or event with its right to manage, then pass the brand's id to one function that
 * filters, searches and pages the rows.
 */
import type { Api } from "../api.ts";
import { paged, pageOf, searchIn } from "../paging.ts";
import { brandFor, eventFor } from "../rights.ts";
import { table } from "../table.ts";

const structure = (id: string, name: string, rate: string, status = "active") => ({
  id,
  scope: "brand",
  brand_id: 10,
  event_id: null as number | null,
  name,
  status,
  kind: "percentage",
  terms: { rate },
});

export const commissionStructures = table(() => [
  structure("1", "Street team", "10"),
  structure("2", "Student ambassadors", "7.5"),
  structure("3", "Headline partners", "15"),
  structure("4", "Launch season", "20", "archived"),
]);

export function addCommissionStructureRoutes({ app, world }: Api): void {
  /** An event's library holds its brand's structures too. */
  function libraryOf(query: Record<string, string>, brandId: string, eventId?: string) {
    // Without a status in the query, archived rows stay out. The brand's route passes no event id,
    // so a row tied to an event can't match there; an event sees brand-wide rows and its own.
    const rows = commissionStructures(world).all(
      (row) =>
        String(row.brand_id) === brandId &&
        (!row.event_id || String(row.event_id) === eventId) &&
        row.status === (query.status ?? "active"),
    );
    return paged.meta(
      pageOf(
        searchIn(rows, query, ({ name }) => [name]),
        query,
      ),
    );
  }

  app.get("/api/brands/:id/commission-structures", (c) =>
    c.json(libraryOf(c.req.query(), brandFor(c, "brand.manage").id)),
  );

  app.get("/api/events/:id/commission-structures", (c) => {
    const { id, ownerId } = eventFor(c, "event.manage");
    return c.json(libraryOf(c.req.query(), ownerId, id));
  });
}
