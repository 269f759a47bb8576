/*
 * Serves a brand's e-mail designs and renders messages in them as previews. Creating, changing and
 * removing go through the generic resource, while listing, reading, choosing the default and
 * rendering have routes of their own. Designs leave through show, which puts the sample message
 * into each one and has asPreview fill the merge fields. Which design is the default is kept as
 * default_design_id in the brand's settings, so changing it is guarded by the settings' version,
 * not the design's.
 */
import { createBlock, readDesignDocument } from "../../../src/messaging/design-document.ts";
import { collectDesignIssues } from "../../../src/messaging/design-issues.ts";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { addResource } from "../../resource.ts";
import { brandFor } from "../../rights.ts";
import type { World } from "../../world.ts";
import { mergeValuesOf } from "../letters.ts";
import { actorOf, refuseForeignEvent, settingsOf, textIdOf } from "../records.ts";
import { designOf, designs, designsOf, documentOf, renderEmail, type DesignRow } from "./designs.ts";
import { fillHtml } from "./render.ts";

const PATH = "/api/brands/:brandId/messaging";

/**
 * Stands in as the content wherever a design is rendered without a message of its own: in show,
 * and in the render route when no content is sent.
 */
const SAMPLE_MESSAGE = {
  design_document: documentOf([
    createBlock("heading", { heading: "See you soon, {first_name}" }),
    createBlock("text", { text: "Each email puts its own words, pictures and buttons here." }),
    createBlock("button", { button: "Get tickets" }),
  ]),
};

/** A rendered email with example details in its merge fields. */
export const asPreview = (world: World, brandId: string, html: string, eventId: string | null = null) =>
  fillHtml(html, {
    first_name: "Sam",
    event_name: "Your event",
    event_date: "Saturday 12 June",
    event_time: "19:30",
    venue_name: "Your venue",
    event_url: "#",
    unsubscribe_url: "#",
    ...mergeValuesOf(world, brandId, eventId),
  });

/**
 * A row without a brandId counts as a starter design. The brand is therefore passed separately: it
 * decides which design is the default and whose values fill the preview.
 */
const show = (world: World, brandId: string, { brandId: owner, updatedBy, ...row }: DesignRow) => ({
  ...row,
  source: owner ? "brand" : "starter",
  is_default: designOf(world, brandId).id === row.id,
  updated_by: actorOf(world, updatedBy),
  preview_html: asPreview(world, brandId, renderEmail(world, brandId, SAMPLE_MESSAGE, row.design_document)),
});

interface RenderRequest {
  /** A design by itself, or the one that `content` goes into. */
  document?: object;
  content?: object;
  design_id?: string;
  event_id?: string | number;
  preheader?: string;
}

export function addDesignRoutes(api: Api): void {
  const { app, world } = api;

  addResource(api, {
    path: "brands/:brandId/messaging/designs",
    table: designs,
    may: "brand.messaging",
    only: ["create", "change", "remove"],
    fields: { name: "", design_document: {} },
    version: "version",
    show: (row) => show(world, row.brandId!, row),
    // A document that can't be read or has no blocks is faulty before collectDesignIssues is
    // asked. Of the issues found, only those of level "error" block saving.
    check({ name, design_document }) {
      const document = readDesignDocument(design_document);
      const isFaulty = !document?.blocks.length || collectDesignIssues(document).some(({ level }) => level === "error");
      return { name: !name.trim() && "Required", design_document: isFaulty && "This design has errors." };
    },
    onCreate: (_row, { user }) => ({ updatedBy: user.id }),
    onChange: (_row, { user }) => ({ updatedBy: user.id }),
    // The check asks designOf for the brand's current default, so the settings can't be left
    // pointing at a removed design.
    onRemove({ id, brandId }) {
      if (designOf(world, brandId!).id === id) throw new Refusal(422, "Make another design the default first.");
    },
  });

  app.get(`${PATH}/designs`, (c) => {
    const { id } = brandFor(c, "brand.messaging");
    const shown = designsOf(world, id).map((row) => show(world, id, row));
    // The list drops each document but keeps its rendered preview_html; the route for one design
    // answers both.
    return c.json({ data: shown.map(({ design_document: _document, ...design }) => design) });
  });

  app.get(`${PATH}/designs/:designId`, (c) => {
    const { id } = brandFor(c, "brand.messaging");
    const design = designsOf(world, id).find((row) => row.id === c.req.param("designId"));
    if (!design) throw new Refusal(404, "This design doesn't exist any more");
    return c.json({ data: show(world, id, design) });
  });

  app.post(`${PATH}/designs/:designId/default`, async (c) => {
    const { id } = brandFor(c, "brand.messaging");
    const { version } = await readAttributes<{ version?: number }>(c);
    const makeDefault = () => {
      const design = designOf(world, id, c.req.param("designId"));
      // Comparing ids catches the case where designOf answers another design than the one asked
      // for, which would otherwise become the default unnoticed.
      if (design.id !== c.req.param("designId")) throw new Refusal(404, "This design doesn't exist any more");
      const settings = settingsOf(world, id);
      // With settings at version 4, a request that sends 4 stores the new default and version 5. A
      // second request still sending 4, or one without a version, gets 409 along with the current
      // settings.
      if (version !== settings.version) throw new Refusal(409, "Somebody else has changed this", { data: settings });
      return { data: { ...Object.assign(settings, { default_design_id: design.id, version: version + 1 }) } };
    };
    return c.json(oncePerRequestKey(c, world, makeDefault));
  });

  app.post(`${PATH}/render`, async (c) => {
    const { id } = brandFor(c, "brand.messaging");
    const { document, content, design_id, event_id, preheader } = await readAttributes<RenderRequest>(c);
    const eventId = textIdOf(event_id);
    refuseForeignEvent(world, id, eventId);
    // The design_id and preheader go along with either content, while document is handed to
    // renderEmail separately, as a design that needn't be saved.
    const message = { ...(content ? { design_document: content } : SAMPLE_MESSAGE), design_id, preheader };
    return c.json({ data: { html: asPreview(world, id, renderEmail(world, id, message, document), eventId) } });
  });
}
