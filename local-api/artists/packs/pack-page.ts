// What somebody sees who opens their link to a pack.
import type { Context } from "hono";
import { html } from "hono/html";
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { outsidePage } from "../../outside/frame.ts";
import { departments } from "../../people/departments.ts";
import { headerOfLink, openLink, type LinkRow } from "../../portals/links.ts";
import { toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { contracts, htmlOf } from "../contracts.ts";
import { documentFilings, documents } from "../documents.ts";
import { eventDays } from "../programme.ts";
import { stages } from "../stages.ts";
import { packLinks } from "./pack-sends.ts";
import { documentPacks, type PackPart } from "./packs.ts";

/** The field by which a contract names its other party, by whom a pack is for. */
const PARTY = {
  performers: "talent_booking_id",
  traders: "sales_vendor_id",
  suppliers: "organisation_id",
} as const;

function fileOf(world: World, documentId?: number | string | null) {
  const row = documents(world).find(documentId ?? 0);
  if (!row) return null;
  const { id, title, original_filename: filename, size_bytes } = row;
  return { key: id, title, filename, size_bytes };
}

function daysOf(world: World, eventId: string, { day_date }: PackPart): string[] {
  if (day_date) return [day_date];
  const days = eventDays(world).all((day) => day.eventId === eventId && day.day_kind === "show");
  const start = world.events.find(eventId)?.startDate;
  return days.length ? days.map(({ date }) => date).sort() : start ? [start.slice(0, 10)] : [];
}

/** What a part holds for one person, by its kind. */
interface PartContent {
  body?: string;
  file?: ReturnType<typeof fileOf>;
  files?: NonNullable<ReturnType<typeof fileOf>>[];
  sheet_name?: string | null;
  days?: string[];
  contracts?: { title: string; status: string; sent_at: string | null; signed_copy: string | null }[];
}

/** The pack as it is for the person whom the link was made for. */
export function packPageOf(world: World, link: LinkRow) {
  const pack = documentPacks(world).find(link.subjectId);
  if (!pack) throw new Refusal(404, "This pack doesn't exist any more");
  const { eventId, name, intro } = pack;
  const [audience = "", personId] =
    packLinks(world)
      .all(({ key }) => key === link.id)[0]
      ?.ref.split("-") ?? [];

  function contentOf(part: PackPart): PartContent {
    switch (part.kind) {
      case "file":
        return { file: fileOf(world, part.document_id) };
      case "day_sheet": {
        const owners = part.sheet_scope === "stage" ? stages : departments;
        return { sheet_name: owners(world).find(part.scope_id ?? 0)?.name ?? null, days: daysOf(world, eventId, part) };
      }
      case "contract": {
        const party = PARTY[audience as keyof typeof PARTY];
        const own = contracts(world).all(
          (row) => row.eventId === eventId && row.status !== "draft" && String(row[party]) === personId,
        );
        return {
          contracts: own.map(({ id, title, status, sent_at }) => ({
            title,
            status,
            sent_at,
            signed_copy: status === "fully_signed" ? `contract-${id}` : null,
          })),
        };
      }
      case "rider": {
        const filings = documentFilings(world).all(
          (row) => row.subject_kind === "artist" && row.subject_ref === personId && !row.archived,
        );
        const riders = filings.filter(
          ({ document_id }) => documents(world).find(document_id)?.ai_document_type === "rider",
        );
        return { files: riders.flatMap(({ document_id }) => fileOf(world, document_id) ?? []) };
      }
      default:
        return { body: part.body ?? "" };
    }
  }

  const event = world.events.find(eventId);
  return {
    ...headerOfLink(world, link),
    event: { name: event?.displayName ?? "", date: event?.startDate?.slice(0, 10) ?? null },
    pack: { name, intro },
    person: { name: link.person },
    expires_at: link.endsAt && toApiTime(link.endsAt),
    items: pack.items.map((part, index) => ({
      id: index + 1,
      kind: part.kind,
      title: part.title || null,
      ...contentOf(part),
    })),
  };
}

export function addPackPage({ app, world }: Api): void {
  const path = "/_outside/pack/:token";
  const opened = (c: Context) => packPageOf(world, openLink(c, "pack"));
  const filesIn = ({ file, files = [], contracts: own = [] }: PartContent) => [
    ...(file ? [file] : []),
    ...files,
    ...own.flatMap(({ title, signed_copy: key }) => (key ? { key, title: `${title}, signed` } : [])),
  ];

  app.get(path, (c) => {
    const page = opened(c);
    const parts = page.items.map(
      (item) =>
        html`<article>
          <h2>${item.title || item.kind.replaceAll("_", " ")}</h2>
          <p>${item.body ?? item.days?.join(", ")}</p>
          ${item.contracts?.map(({ title, status }) => html`<p>${title}: ${status.replaceAll("_", " ")}</p>`)}
          ${filesIn(item).map(({ key, title }) => html`<p><a href="${c.req.path}/files/${key}">${title}</a></p>`)}
        </article>`,
    );
    return c.html(
      outsidePage(page.pack.name, [html`<p>For ${page.person.name}</p>`, html`<p>${page.pack.intro}</p>`, parts]),
    );
  });

  app.get(`${path}/files/:key`, (c) => {
    const file = opened(c)
      .items.flatMap(filesIn)
      .find(({ key }) => key === c.req.param("key"));
    const contract = contracts(world).find(file?.key.split("contract-")[1]);
    if (contract) return c.html(htmlOf(world, contract));
    const address = documents(world).find(file?.key)?.download_url;
    if (!address) throw new Refusal(404, "This file isn't in the pack");
    return c.redirect(address);
  });
}
