/*
 * Holds the e-mail designs that brands can use and joins a message with one of them. A message
 * names a design by id; designOf finds it or falls back to a default, and contentOf turns the
 * message's blocks or plain HTML into a document. renderEmail passes both, with the brand's kit,
 * to drawEmail, and issuesOf runs the checks on the same pair.
 */
import {
  BRAND_LOGO_MARKER,
  BRAND_STYLE,
  createBlock,
  parseDesignDocument,
  type DesignBlock,
  type DesignStyleSettings,
  type EmailDesignDocument,
} from "../../../src/messaging/design-document.ts";
import { collectDesignIssues } from "../../../src/messaging/design-issues.ts";
import { buildBrandKit } from "../../../src/messaging/design-style.ts";
import { guidelinesOf } from "../../brands/guidelines.ts";
import { table } from "../../table.ts";
import type { World } from "../../world.ts";
import { settingsOf } from "../records.ts";
import { drawEmail } from "./render.ts";

export interface DesignRow {
  id: string;
  /** A ready-made design has none. */
  brandId?: string;
  name: string;
  design_document: object;
  version: number;
  updatedBy?: string;
}

/** A document whose blocks have the same ids in every world. */
export const documentOf = (blocks: DesignBlock[], settings: DesignStyleSettings = {}): EmailDesignDocument => ({
  blocks: blocks.map((block, index) => ({ ...block, id: `${block.type}-${index}` })),
  settings,
});

/**
 * The source is a marker, not an address: drawing replaces it with the logo of whichever brand
 * sends the e-mail. That is how one ready-made design can serve several brands.
 */
const logo = (align: "left" | "center") =>
  createBlock("image", {}, { src: BRAND_LOGO_MARKER, widthPercent: 40, align, paddingTop: 16 });
const accentLine = (thickness: number) => createBlock("divider", {}, { color: "brand", thickness });
/**
 * The company name is a merge token that is filled after drawing. An empty address draws no line.
 */
const footer = (addressText = "") =>
  createBlock("footer", { companyName: "{brand_name}", unsubscribe: "Unsubscribe" }, { addressText });

const design = (id: string, name: string, blocks: DesignBlock[], style: DesignStyleSettings = {}): DesignRow => ({
  id,
  name,
  design_document: documentOf(blocks, { ...BRAND_STYLE, ...style }),
  version: 1,
});

/**
 * These two blocks are used in several designs. That works because documentOf copies a block
 * before giving it an id, as in "image-0" or "content-1"; their data objects stay shared and must
 * not be changed in place.
 */
const [area, thinLine] = [createBlock("content"), createBlock("divider")];

/**
 * The first entry is also the last resort of designOf, so the list must not be empty and its order
 * matters.
 */
export const STARTER_DESIGNS = [
  design("starter-classic", "Classic", [logo("center"), area, thinLine, footer()]),
  design("starter-letter", "Letter", [logo("left"), accentLine(2), area, footer()], { backgroundColor: "#ffffff" }),
  design("starter-night", "Night", [logo("center"), accentLine(6), area, footer()], { backgroundColor: "#16181d" }),
];

export const designs = table<DesignRow>(() => {
  const social = createBlock("social", {}, { links: [{ platform: "instagram", url: "https://social.example/hall" }] });
  const blocks = [logo("left"), accentLine(4), area, thinLine, social, footer("12 Lantern Lane, Bristol BS1 4QA")];
  return [{ ...design("1", "House style", blocks), brandId: "10" }];
});

/**
 * The brand's own designs come first, so they win a search by id.
 */
export const designsOf = (world: World, brandId: string): DesignRow[] => [
  ...designs(world).all((row) => row.brandId === brandId),
  ...STARTER_DESIGNS,
];

/** The design of this id; the brand's default where there is none such. */
export function designOf(world: World, brandId: string, designId?: string | null): DesignRow {
  // Searches the brand's designs and the ready-made ones, so another brand's id finds nothing and
  // leads to the default. A null or undefined id matches no row either.
  const find = (wanted: unknown) => designsOf(world, brandId).find(({ id }) => id === wanted);
  return find(designId) ?? find(settingsOf(world, brandId).default_design_id) ?? STARTER_DESIGNS[0]!;
}

interface Message {
  design_document?: object | null;
  /** The plain editor's HTML, for a message without blocks. */
  body?: string | null;
  design_id?: string | null;
  preheader?: string | null;
}

/**
 * Plain HTML is wrapped in a single text block, so both kinds of message are drawn and checked the
 * same way. A design document takes precedence over the body.
 */
const contentOf = ({ design_document, body }: Message) =>
  parseDesignDocument(design_document ?? { blocks: [{ type: "text", data: { html: body } }] }, "content");

/** A campaign, template or automation in its design. Its merge fields are still tokens: see `fillHtml`. */
export function renderEmail(world: World, brandId: string, message: Message, layout?: unknown): string {
  // A layout passed by the caller replaces the stored design, which allows drawing one that isn't
  // saved.
  return drawEmail({
    design: parseDesignDocument(layout ?? designOf(world, brandId, message.design_id).design_document, "design"),
    content: contentOf(message),
    brand: buildBrandKit(guidelinesOf(world, brandId), world.brands.find(brandId)?.displayName ?? "").values,
    preheader: message.preheader,
  });
}

/** What the checks before sending find in a message and its design. */
export function issuesOf(world: World, brandId: string, message: Message & { purpose: "marketing" | "service" }) {
  // Takes the design by the same rule as renderEmail does without a layout, so the checks concern
  // what would be sent.
  const around = parseDesignDocument(designOf(world, brandId, message.design_id).design_document, "design");
  return collectDesignIssues(contentOf(message), { mode: "content", purpose: message.purpose, design: around });
}
