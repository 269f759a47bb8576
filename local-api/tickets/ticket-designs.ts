/*
 * Lets a brand keep ticket designs, and lets an event choose which of them its tickets use.
 * Designs are stored per brand through a shared resource helper, while choices are stored apart
 * from them, each under a key for a brand, an event or a ticket type. Previews draw one sample
 * ticket as a PDF, from a saved design or from a document that is still being edited. Every design
 * id that a request names is first checked against the brand.
 */
import type { Context } from "hono";
import { PDFDocument } from "pdf-lib";
import { readAttributes, Refusal, refuseFields } from "../answers.ts";
import type { Api } from "../api.ts";
import { brandKitOf } from "../brands/guidelines.ts";
import { sendFile } from "../files.ts";
import { nameOf } from "../names.ts";
import { drawTickets } from "../orders/ticket-pdf.ts";
import { addResource, type Asked } from "../resource.ts";
import { brandFor, eventFor } from "../rights.ts";
import type { Item } from "../sales/records.ts";
import { toApiTime } from "../times.ts";
import type { EventRow } from "../world.ts";
import {
  chosenFor,
  designChoices,
  designOf,
  designs,
  startersOf,
  userOfType,
  type Design,
  type DesignRow,
} from "./designs/designs.ts";
import { ticketTypeOf, ticketTypes } from "./inventory.ts";

/** No door admits its code. */
const SAMPLE: Omit<Item, "typeId"> = {
  id: "SAMPLE",
  orderId: "",
  status: "valid",
  price: 2500,
  discount: 0,
  fee: 0,
  refunded: 0,
  holder: { firstName: "Alex", lastName: "Morgan", email: "alex@example.com" },
};

/**
 * In a request `id` is a ticket type's id; the PUT route swaps it for the key that the choice is
 * stored under.
 */
interface Choice {
  id: string;
  design_id?: string | null;
}

export function addTicketDesignRoutes(api: Api): void {
  const { app, world } = api;
  const path = "brands/:brandId/ticket-designs";
  const eventPath = "/api/events/:eventId/ticket-designs";
  const typesOf = (event: EventRow) => ticketTypes(world).all(({ eventId }) => eventId === event.id);
  const eventsOf = (brandId: string) => world.events.all(({ ownerId }) => ownerId === brandId);
  // Giving up a choice stores an empty design id under the key; the entry isn't deleted.
  const choose = (user: string, designId: string | null) =>
    void designChoices(world).add({ id: user, designId: designId ?? "" });

  // A missing design has no brand id and so fails the same comparison. Another brand's design is
  // answered exactly like one that doesn't exist.
  function designFor(brandId: string, id: unknown): DesignRow {
    const design = designs(world).find(String(id));
    if (design?.brandId !== brandId) throw new Refusal(404, "This design doesn't exist any more");
    return design;
  }

  // Without a `typeId` the sample is for the event's first type, or for an empty id if it has
  // none. The finished PDF is loaded once more just to count its pages for the header.
  async function sendSample(c: Context, event: EventRow, design?: Design, typeId = typesOf(event)[0]?.id ?? "") {
    const pdf = await drawTickets(world, event, [{ ...SAMPLE, typeId }], () => design);
    c.header("X-Page-Count", String((await PDFDocument.load(pdf)).getPageCount()));
    return sendFile(c, new File([Buffer.from(pdf)], "ticket-preview.pdf", { type: "application/pdf" }));
  }

  app.get(`/api/${path}/starters`, (c) => c.json({ data: startersOf(world, brandFor(c, "brand.marketing").id) }));
  app.get(`/api/${path}/fonts`, (c) => c.json({ data: brandKitOf(world, brandFor(c, "brand.marketing").id) }));

  app.post(`/api/${path}/preview`, async (c) => {
    const brand = brandFor(c, "brand.marketing");
    const { document, event_id } = await readAttributes<{ document?: Design; event_id?: string }>(c);
    refuseFields({ document: !Array.isArray(document?.blocks) && "Required" });
    // This stands in when the brand has no events, or when `event_id` matches none of them.
    // Without an `event_id`, the brand's first event is used.
    const madeUp = { id: "", ownerId: brand.id, version: 1, status: "draft", displayName: "Your event" };
    const [event = madeUp] = eventsOf(brand.id).filter(({ id }) => !event_id || id === event_id);
    return sendSample(c, event, document);
  });

  const stamp = ({ user }: Asked) => ({ updatedAt: toApiTime(world.now()), updatedBy: nameOf(user) });
  // A copy takes precedence over a starter. An unknown `copyOf` throws a 404, whereas an unknown
  // starter gives undefined, which `check` turns into a field message.
  const sourceOf = (brandId: string, { copyOf, starter }: Asked["sent"]) =>
    copyOf ? designFor(brandId, copyOf) : startersOf(world, brandId).find(({ key }) => key === starter);

  const resource = addResource(api, {
    path,
    table: designs,
    may: "brand.marketing",
    fields: { name: "", document: { blocks: [] } },
    version: "version",
    // A new design is checked for its source and an existing one for its ticket block, as creation
    // takes its document from that source. Spaces alone don't count as a name, but they do count
    // towards the 160 characters.
    check: ({ brandId, name, document }, { before, sent }) => ({
      name: name.trim() ? name.length > 160 && "At most 160 characters" : "Required",
      starter: !before && !sourceOf(brandId, sent) && "There is no such starter",
      document: before && !document.blocks?.some(({ type }) => type === "ticket") && "A design needs a ticket block",
    }),
    // The `!` relies on `check` having refused an unknown starter. The document is cloned so that
    // editing the new design leaves its source as it was.
    onCreate({ id, brandId }, asked) {
      if (asked.sent.makeDefault) choose(`brand/${brandId}`, id);
      return { ...stamp(asked), document: structuredClone(sourceOf(brandId, asked.sent)!.document) };
    },
    onChange: (_, asked) => stamp(asked),
    // Rows are compared by identity, so this needs the lookups to return the stored objects
    // themselves. The empty id asks for the design of the event as a whole; an event counts once,
    // however many of its types use the design.
    show: (row) => ({
      ...row,
      isDefault: chosenFor(world, `brand/${row.brandId}`) === row,
      eventCount: eventsOf(row.brandId).filter((event) =>
        [{ id: "" }, ...typesOf(event)].some(({ id }) => designOf(world, event, id) === row),
      ).length,
    }),
  });

  app.post(`/api/${path}/:id/default`, async (c) => {
    const { id, brandId } = await resource.rowFor(c);
    choose(`brand/${brandId}`, id);
    return c.body(null, 204);
  });

  function showAssignment(event: EventRow) {
    const named = (design?: DesignRow) => (design ? { id: design.id, name: design.name } : null);
    // Types that share one choice, such as the slots of a group, are listed once, by the first of
    // them. That is why the group's name is preferred to the type's own below.
    const types = typesOf(event).filter(
      (type, _, all) => all.find((other) => userOfType(other) === userOfType(type)) === type,
    );
    return {
      data: {
        event_id: event.id,
        brand_id: event.ownerId,
        design_id: chosenFor(world, `event/${event.id}`)?.id ?? null,
        brand_default: named(chosenFor(world, `brand/${event.ownerId}`)),
        designs: designs(world)
          .all(({ brandId }) => brandId === event.ownerId)
          .map(named),
        ticket_types: types.map((type) => ({
          id: type.id,
          name: type.slotGroupName || type.displayName,
          design_id: chosenFor(world, userOfType(type))?.id ?? null,
        })),
      },
    };
  }

  app.get(eventPath, (c) => c.json(showAssignment(eventFor(c, "event.manage"))));

  // Leaving out the event's `design_id` keeps its choice and null clears it. For a listed ticket
  // type, both clear it.
  app.put(eventPath, async (c) => {
    const event = eventFor(c, "event.manage");
    const { design_id, ticket_types = [] } = await readAttributes<Choice & { ticket_types?: Choice[] }>(c);
    const changes = ticket_types.map((type) => ({ ...type, id: userOfType(ticketTypeOf(world, event, type.id)) }));
    if (design_id !== undefined) changes.push({ id: `event/${event.id}`, design_id });
    // Every design is looked up before the first choice is stored, so one wrong id leaves all
    // choices as they were.
    const checked = changes.map(
      (change) => [change.id, change.design_id ? designFor(event.ownerId, change.design_id).id : null] as const,
    );
    for (const [user, designId] of checked) choose(user, designId);
    return c.json(showAssignment(event));
  });

  app.get(`${eventPath}/preview`, (c) => {
    const event = eventFor(c, "event.manage");
    const asked = c.req.query("design_id");
    const design = asked ? designFor(event.ownerId, asked) : designOf(world, event);
    // The sample is for a type that really uses this design, if there is one. Otherwise the id is
    // undefined and `sendSample` falls back to the first type.
    const type = typesOf(event).find(({ id }) => designOf(world, event, id) === design);
    return sendSample(c, event, design?.document, type?.id);
  });
}
