/*
 * Lists, creates and changes the e-mail templates of events and brands. Both writing routes pass
 * through changedBy, which lays the request over an earlier or blank row without saving it; the
 * route then stores the result and show shapes the answer. A body that came from a ZIP file gets a
 * preview key, and the last route serves its HTML under that key instead of the answer carrying
 * it.
 */
import { strFromU8, unzipSync } from "fflate";
import type { Context } from "hono";
import { posix } from "node:path";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { newToken } from "../../auth/one-time.ts";
import { storedBytesAt } from "../../kernel/uploads.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { brandFor, eventFor } from "../../rights.ts";
import { BLANK_TEMPLATE, emailTemplates, type EmailTemplateRow } from "../email-templates.ts";

const PREVIEWS = "/_outside/email-templates";
const MOST_BYTES = 10_000_000;

/** The archive's first HTML file, with its pictures put into it. */
function htmlIn(archive: Uint8Array): string | undefined {
  let bytes = 0;
  const files = unzipSync(archive, {
    // Runs for an entry before it is unpacked and keeps a running total of the declared sizes. The
    // total doesn't fall again, so once it reaches the limit, that entry and those after it are
    // skipped: of 6 MB, 5 MB and 1 KB, just the first is unpacked. Entries under __MACOSX are
    // skipped without being counted.
    filter: ({ name, originalSize }) => !name.startsWith("__MACOSX") && (bytes += originalSize) < MOST_BYTES,
  });
  const page = Object.keys(files).find((name) => /\.html?$/i.test(name));
  if (!page) return undefined;
  return strFromU8(files[page]!).replaceAll(
    /(?<=["'(])[^"'():]{1,200}\.(png|jpe?g|gif|webp)(?=["')])/gi,
    (path, kind) => {
      // Paths are relative to the page's folder: "img/a.png" in "mail/index.html" is looked up as
      // "mail/img/a.png". A picture that isn't among the unpacked files keeps its path.
      const picture = files[posix.join(posix.dirname(page), path)];
      return picture ? `data:image/${kind};base64,${Buffer.from(picture).toString("base64")}` : path;
    },
  );
}

type Sent = Partial<Pick<EmailTemplateRow, "type" | "name" | "description" | "subject" | "enabled">> & {
  design_document?: object;
  body?: string | null;
  zip?: string;
};

async function changedBy(c: Context, before: Omit<EmailTemplateRow, "id">) {
  const { type, name, description, subject, enabled, design_document, body, zip } = await readAttributes<Sent>(c);
  const given = Object.entries({ type, name, description, subject, enabled, designDocument: design_document });
  // Creation passes version 0, so a new template starts at 1.
  const row = { ...before, version: before.version + 1 };
  if (zip) {
    // A file that can't be fetched, one that can't be unpacked and one without a page all end as
    // undefined, and so in the same refusal.
    const html = await storedBytesAt(c.var.world, zip)
      .then(htmlIn)
      .catch(() => undefined);
    refuseFields({ emailtemplate_zip: !html && "This isn't a ZIP file with an HTML file in it." });
    // The stored design no longer matches the new HTML, so it is cleared. The key is new for each
    // upload, which ends the earlier preview address.
    Object.assign(row, { body: html, designDocument: null, previewKey: newToken() });
  } else if (body !== undefined && (body ?? "") !== before.body) {
    Object.assign(row, { body: body ?? "", designDocument: null, previewKey: undefined });
  }
  // This comes after the body was handled, so a design sent together with a new body survives the
  // clearing above. Just undefined is filtered out, which lets `enabled: false` through.
  Object.assign(row, Object.fromEntries(given.filter(([, value]) => value !== undefined)));
  // Checks the merged row, so a change that doesn't mention the name passes with the old one.
  refuseFields({ name: !row.name.trim() && "Required" });
  return row;
}

function show(
  c: Context,
  { id, type, name, description, subject, body, enabled, designDocument, previewKey }: EmailTemplateRow,
) {
  const content = previewKey
    ? { body: null, preview_url: new URL(`${PREVIEWS}/${previewKey}`, c.req.url).href }
    : { body };
  return { id, type, name, description, subject, enabled, ...content, design_document: designDocument ?? undefined };
}

export function addClassicTemplateRoutes({ app, world }: Api): void {
  const rows = () => emailTemplates(world);
  const listed = (c: Context, test: (row: EmailTemplateRow) => boolean) =>
    c.json({
      data: {
        email_templates: rows()
          .all((row) => row.channel === "email" && test(row))
          .map((row) => show(c, row)),
      },
    });

  app.get("/api/events/:id/relationships/email_templates", (c) => {
    const event = eventFor(c, "event.guests");
    return listed(c, ({ eventId }) => eventId === event.id);
  });
  app.get("/api/brand/:id/email_templates", (c) => {
    const brand = brandFor(c, "brand.marketing");
    // An event's templates also carry the brand's id, so they are left out here.
    return listed(c, ({ brandId, eventId }) => brandId === brand.id && !eventId);
  });

  for (const scope of ["event", "brand"]) {
    function originOf(c: Context) {
      if (scope === "brand") return { brandId: brandFor(c, "brand.manage").id, eventId: null };
      const event = eventFor(c, "event.manage");
      return { brandId: event.ownerId, eventId: event.id };
    }
    app.post(`/api/${scope}/:id/email_template`, async (c) => {
      const values = await changedBy(c, { ...BLANK_TEMPLATE, ...originOf(c), version: 0 });
      return c.json(
        {
          data: show(
            c,
            oncePerRequestKey(c, world, () => rows().create(values)),
          ),
        },
        201,
      );
    });
    app.patch(`/api/${scope}/:id/email_template/:templateId`, async (c) => {
      const { brandId, eventId } = originOf(c);
      const row = rows().find(c.req.param("templateId"));
      // Both ids must match, so an event's template can't be changed through its brand's path. A
      // missing row fails the first comparison.
      if (row?.brandId !== brandId || row.eventId !== eventId) throw new Refusal(404, "This template doesn't exist");
      return c.json({ data: show(c, rows().change(row.id, await changedBy(c, row))) });
    });
  }

  app.get(`${PREVIEWS}/:key`, (c) => {
    const [row] = rows().all(({ previewKey }) => previewKey === c.req.param("key"));
    // The sandbox policy has no exceptions, so the browser runs no scripts from the uploaded page.
    return row ? c.html(row.body, 200, { "Content-Security-Policy": "sandbox" }) : c.notFound();
  });
}
