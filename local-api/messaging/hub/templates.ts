/*
 * Lets a brand list, read, create, change, copy, switch on or off and delete its message
 * templates. Reading covers the brand's own rows and the ready-made ones built here at load;
 * changing covers only its own. Each write passes through `write`, which finds the brand, joins
 * query and body, and carries out the change under the request's key. Changes to an existing
 * template must name the version they started from, and each one raises it.
 */
import type { Context } from "hono";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import { userOf, type Api } from "../../api.ts";
import { paged, pageOf, searchIn } from "../../paging.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { brandFor } from "../../rights.ts";
import { renderEmail } from "../designs/designs.ts";
import { asPreview } from "../designs/routes.ts";
import { BLANK_TEMPLATE, emailTemplates, type EmailTemplateRow } from "../email-templates.ts";
import { actorOf, eventRefOf, refuseForeignEvent, textIdOf } from "../records.ts";
import { HUB } from "./campaigns.ts";
import { letterOf, plainBodyOf } from "./copy.ts";

/**
 * The fields that are kept beyond the table's own row type; they are optional because rows made
 * elsewhere may lack them.
 */
type Row = EmailTemplateRow & { category?: string; preheader?: string; smsBody?: string; updatedBy?: string };

/**
 * Left out of the list unless this kind is asked for by name.
 */
const GIFT_KIND = "gift_certificates";
// prettier-ignore
const FIELDS = {
  kind: "type", channel: "channel", name: "name", description: "description", category: "category", subject: "subject",
  preheader: "preheader", design_document: "designDocument", sms_body: "smsBody", event_id: "eventId",
};

/** Ready-made ones belong to no brand. */
const STARTERS = (
  [
    ["on_sale", "Tickets are on sale", "Tickets for {event_name} are on sale now."],
    ["reminder", "See you soon", "{event_name} starts at {event_time} on {event_date}, at {venue_name}."],
    ["last_chance", "Last chance", "Only a few tickets are left for {event_name}."],
    ["thank_you", "Thank you for coming", "Thank you for being part of {event_name}."],
  ] as const
).flatMap(([category, name, text]): Row[] => {
  const starter = { ...BLANK_TEMPLATE, brandId: "", eventId: null, category, name };
  // The others are for people who have their tickets.
  const designDocument = letterOf(name, text, category === "on_sale" || category === "last_chance");
  // Each category yields an e-mail and a text, so the four above become eight rows, such as
  // "starter-reminder" and "starter-reminder-text".
  return [
    { ...starter, id: `starter-${category}`, subject: `${name}: {event_name}`, designDocument },
    { ...starter, id: `starter-${category}-text`, channel: "sms", smsBody: `Hi {first_name}. ${text} {event_url}` },
  ];
});

export function addTemplateRoutes({ app, world }: Api): void {
  const PATH = `${HUB}/templates`;
  const brandOf = (c: Context) => brandFor(c, "brand.messaging").id;
  const rowsOf = (brandId: string): Row[] => [
    ...emailTemplates(world)
      .all((row) => row.brandId === brandId)
      .toReversed(),
    ...STARTERS,
  ];

  // The fields taken out here don't go into the answer under their own names; they only feed the
  // derived ones below.
  function show(c: Context, { previewKey, updatedBy, type, brandId, ...row }: Row) {
    // A function, so that nothing is rendered for texts or for uploaded templates, whose body is
    // shown as it is.
    const draw = () => renderEmail(world, brandOf(c), { design_document: row.designDocument, body: row.body });
    return {
      ...row,
      kind: type,
      source: brandId ? "brand" : "starter",
      uploaded: !!previewKey,
      event: eventRefOf(world, row.eventId),
      updated_by: actorOf(world, updatedBy),
      preview_html:
        row.channel === "email" ? asPreview(world, brandOf(c), previewKey ? row.body : draw(), row.eventId) : null,
    };
  }
  function named(c: Context): Row {
    // Searches only this brand's rows and the ready-made ones, so another brand's template gives
    // the same 404 as one that doesn't exist.
    const row = rowsOf(brandOf(c)).find(({ id }) => id === c.req.param("templateId"));
    if (!row) throw new Refusal(404, "This template doesn't exist");
    return row;
  }
  // Finds a template for changing. It refuses in order: unknown (404), ready-made (422), outdated
  // (409).
  function current(c: Context, version: unknown): Row {
    const row = named(c);
    // The ready-made rows are shared by all brands, and writing to one in place would change it
    // for everybody.
    if (!row.brandId) throw new Refusal(422, "A ready-made template can't be changed. Save a copy.");
    // A missing version becomes NaN, which equals nothing, so it is refused too. The refusal
    // carries the present row for the caller to start again from.
    if (Number(version) !== row.version)
      throw new Refusal(409, "Somebody else has changed this", { data: show(c, row) });
    return row;
  }
  // Builds the new row as a copy and checks it before anything is stored, so a refusal leaves
  // `before` as it was.
  function changed(c: Context, before: Omit<Row, "id">, sent: Record<string, unknown>) {
    // Tests for presence, not value: a field sent as null overwrites, while one left out keeps its
    // old value.
    const given = Object.entries(FIELDS).filter(([name]) => name in sent);
    const row = { ...before, version: before.version + 1, updatedBy: userOf(c, world).id };
    Object.assign(row, Object.fromEntries(given.map(([name, own]) => [own, sent[name]])));
    // Has to follow the assignment, which may have brought in a raw event id, and precede the
    // check that the event belongs to the brand.
    row.eventId = textIdOf(row.eventId);
    refuseFields({ name: !row.name?.trim() && "Required" });
    refuseForeignEvent(world, row.brandId, row.eventId);
    // A new design brings a new plain body, so the two can't drift apart. Otherwise the body
    // stays.
    return sent.design_document ? { ...row, body: plainBodyOf(row.designDocument) } : row;
  }
  const write = (carryOut: (c: Context, sent: Record<string, unknown>) => Row) => async (c: Context) => {
    brandOf(c);
    // The body wins over the query. Reading the query as well lets a DELETE name its version in
    // the address.
    const sent = { ...c.req.query(), ...(await readAttributes(c)) };
    // `show` runs inside the keyed step, so the answer is made together with the change.
    return c.json({ data: oncePerRequestKey(c, world, () => show(c, carryOut(c, sent))) });
  };

  app.get(PATH, (c) => {
    const query = c.req.query();
    // A kind, when given, makes the channel irrelevant. Templates that are switched off appear
    // only with status "off", and then alone. One tied to an event is hidden only when a different
    // event is asked for.
    const rows = rowsOf(brandOf(c)).filter(
      ({ type, channel, enabled, eventId }) =>
        (query.kind ? type === query.kind : type !== GIFT_KIND && channel === (query.channel ?? channel)) &&
        !enabled === (query.status === "off") &&
        (!eventId || eventId === (query.event_id ?? eventId)),
    );
    const page = pageOf(
      searchIn(rows, query, ({ name, description, subject }) => [name, description, subject]),
      query,
    );
    // Only the rows of this page are shown in full, which spares rendering previews for the rest.
    return c.json(paged.meta({ ...page, rows: page.rows.map((row) => show(c, row)) }));
  });
  app.get(`${PATH}/:templateId`, (c) => c.json({ data: show(c, named(c)) }));
  // Starts from version 0 because `changed` adds one, so a new template is stored as version 1.
  app.post(
    PATH,
    write((c, sent) =>
      emailTemplates(world).create(
        changed(c, { ...BLANK_TEMPLATE, brandId: brandOf(c), eventId: null, version: 0 }, sent),
      ),
    ),
  );
  // `current` is evaluated first and refuses an outdated version; `changed` then finishes its
  // checks before `Object.assign` touches the stored row.
  app.patch(
    `${PATH}/:templateId`,
    write((c, sent) => Object.assign(current(c, sent.version), changed(c, named(c), sent))),
  );
  app.post(
    `${PATH}/:templateId/:action{(?:duplicate|enable|disable)}`,
    write((c, { version }) => {
      const [row, action] = [current(c, version), c.req.param("action")];
      if (action === "duplicate")
        return emailTemplates(world).create({ ...row, name: `${row.name} (copy)`, version: 1 });
      // With no fields sent, `changed` only raises the version and notes who did it.
      return Object.assign(row, changed(c, row, {}), { enabled: Number(action === "enable") });
    }),
  );
  app.delete(
    `${PATH}/:templateId`,
    write((c, { version }) => {
      const row = current(c, version);
      emailTemplates(world).remove(row.id);
      // Returned after its removal so that the answer can still show what was deleted.
      return row;
    }),
  );
}
