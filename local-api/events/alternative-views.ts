/*
 * Lists, creates, replaces and deletes the alternative views of one event. Every handler first
 * passes eventIdOf, which asks for the right to edit the event. Bodies go through readView into
 * the stored shape, and toView turns a stored row's id back into the viewId that clients know.
 */
import type { Context } from "hono";
import type { AlternativeView, ViewPayload } from "../../src/events/alternative-views/alternative-view.ts";
import { readAttributes, Refusal, refuseFields } from "../answers.ts";
import type { Api } from "../api.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor } from "../rights.ts";
import { alternativeViews, isSlugTaken } from "./event-rules.ts";

/**
 * The body's own viewId is dropped, because the row's id comes from the path or from the store.
 */
function toStored({ title, venue: sent, viewId: _viewId, ...rest }: ViewPayload["attributes"]) {
  const venue = {
    displayName: sent?.displayName,
    venueStreetNumber: sent?.streetNumber,
    venueStreet: sent?.street,
    city: sent?.city,
    venueState: sent?.state,
    venuePostalCode: sent?.postalCode,
    country: sent?.country,
    venueHidden: sent?.flagHidden,
    venueDisabledAccess: sent?.flagDisabled,
    googlePlaceId: sent?.googlePlaceId,
    latitude: sent?.latitude,
    longitude: sent?.longitude,
    hideVenueUntil: sent?.hideUntil,
    locationInformation: sent?.locationInformation,
  };
  return { ...rest, displayName: title, venue } satisfies Omit<AlternativeView, "viewId">;
}

export function addAlternativeViewRoutes({ app, world }: Api): void {
  const views = alternativeViews(world);
  const eventIdOf = (c: Context) => eventFor(c, "event.edit").id;
  const toView = ({ id, ...view }: { id: string }) => ({ ...view, viewId: id });

  function viewOf(c: Context) {
    const eventId = eventIdOf(c);
    const view = views.find(c.req.param("viewId"));
    // One comparison covers both a view that isn't found and one that belongs to another event, so
    // the two get the same 404.
    if (view?.eventId !== eventId) throw new Refusal(404, "This alternative view doesn't exist");
    return view;
  }

  async function readView(c: Context) {
    const eventId = eventIdOf(c);
    const view = toStored(await readAttributes(c));
    refuseFields({ slug: !/^[\w-]{1,100}$/.test(view.slug ?? "") && "Required" });
    // The event's id is spread last, so an eventId in the body can't attach the view to another
    // event.
    return { ...view, eventId };
  }

  function needFreeSlug(slug: string, viewId?: string) {
    // For a new view viewId is undefined, which exempts no row. Case doesn't count:
    // "Winter-Lights-Members" clashes with "winter-lights-members".
    if (isSlugTaken(world, slug, { viewId }))
      throw new Refusal(422, "An alternative view with this link already exists - please choose a different one.");
  }

  app.get("/api/events/:id/alternative-views", (c) => {
    const eventId = eventIdOf(c);
    return c.json({ data: views.all((view) => view.eventId === eventId).map(toView) });
  });

  app.post("/api/events/:id/alternative-views", async (c) => {
    const sent = await readView(c);
    const view = oncePerRequestKey(c, world, () => {
      // Checked together with the creation: outside this callback, a resent request would meet the
      // slug that its first sending took and be refused.
      needFreeSlug(sent.slug);
      return views.create(sent);
    });
    return c.json({ data: toView(view) }, 201);
  });

  app.put("/api/events/:id/alternative-views/:viewId", async (c) => {
    const { id } = viewOf(c);
    const sent = await readView(c);
    // Passing the view's own id lets it keep its slug.
    needFreeSlug(sent.slug, id);
    return c.json({ data: toView(views.add({ ...sent, id })) });
  });

  app.delete("/api/events/:id/alternative-views/:viewId", (c) => {
    views.remove(viewOf(c).id);
    return c.body(null, 204);
  });
}
