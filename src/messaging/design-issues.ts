// What is checked in a document before it is sent. The local API reads this file too.
import { toWebAddress } from "../kit/values/web-address.ts";
import {
  BRAND_LOGO_MARKER,
  MAX_DESIGN_BLOCKS,
  flattenBlocks,
  hasOwnBlocks,
  parseDesignDocument,
  testLink,
  type DesignBlock,
  type DesignMode,
  type EmailDesignDocument,
} from "./design-document.ts";

export interface DesignIssue {
  code: string;
  level: "error" | "warning";
  blockId?: string;
  field?: string;
}

interface IssueOptions {
  mode?: DesignMode;
  purpose?: "marketing" | "service";
  /** The design that a content document goes into. */
  design?: EmailDesignDocument | null;
}

/**
 * The level is bound first, which gives the two makers below. The spreads leave blockId and field
 * out altogether when they aren't passed, so an issue about the whole document has only a code and
 * a level.
 */
const issueOf =
  (level: DesignIssue["level"]) =>
  (code: string, block?: DesignBlock, field?: string): DesignIssue => ({
    code,
    level,
    ...(block && { blockId: block.id }),
    ...(field && { field }),
  });
const error = issueOf("error");
const warning = issueOf("warning");

/**
 * Takes the address from double-quoted, single-quoted and bare href attributes, one capture group
 * for each. Using ?? instead of || keeps an empty quoted address as "", where || would move on to
 * a group that didn't match and give undefined.
 */
const linksIn = (html: string) =>
  [...html.matchAll(/<a\s[^>]*?href\s*=\s*(?:"([^"]*)"|'([^']*)'|([^\s>]+))/gi)].map(
    (found) => found[1] ?? found[2] ?? found[3],
  );

/**
 * A footer counts by its switch alone, whatever its text says. A text block may hold the
 * placeholder anywhere in its HTML, but a button's address must be exactly the placeholder once
 * trimmed.
 */
function carriesUnsubscribe(block: DesignBlock): boolean {
  if (block.type === "footer") return block.data.showUnsubscribe;
  if (block.type === "text") return block.data.html.includes("{unsubscribe_url}");
  return block.type === "button" && block.data.href.trim() === "{unsubscribe_url}";
}

/**
 * A blocked link is an error even where the link is optional. An empty one matters only where
 * isRequired is left on, as for the button of an event card.
 */
function linkIssues(block: DesignBlock, field: string, link: unknown, isRequired = true): DesignIssue[] {
  const outcome = testLink(link);
  if (outcome === "blocked") return [error("link_not_allowed", block, field)];
  return outcome === "empty" && isRequired ? [error("link_missing", block, field)] : [];
}

function blockIssues(block: DesignBlock): DesignIssue[] {
  switch (block.type) {
    case "button":
    case "ticket_cta":
      return linkIssues(block, "href", block.data.href);
    case "event_card":
      return linkIssues(block, "ctaHref", block.data.ctaHref);
    case "image": {
      const { src, alt, href } = block.data;
      const link = linkIssues(block, "href", href, false);
      // The marker stands in for the brand's logo, so neither a web address nor an alt text is
      // asked for, and only the link is checked.
      if (src === BRAND_LOGO_MARKER) return link;
      // A missing source ends the checks here, so an image without source and alt text gets the
      // first warning only.
      if (!toWebAddress(src)) return [warning("image_missing_source", block, "src"), ...link];
      return alt.trim() ? link : [warning("image_missing_alt", block, "alt"), ...link];
    }
    case "social":
      return block.data.links.some(({ url }) => testLink(url) === "ok")
        ? []
        : [warning("social_missing_links", block, "links")];
    case "text": {
      const { html } = block.data;
      const links = linksIn(html).flatMap((link) => linkIssues(block, "html", link, false));
      const hasScript = /<script|<[^<>]*\son\w+\s*=/i.test(html);
      // One link issue is enough for a text block, since they would all point to the same block
      // and field: three blocked links give one error.
      return [...links.slice(0, 1), ...(hasScript ? [warning("script_removed", block, "html")] : [])];
    }
    default:
      return [];
  }
}

export function collectDesignIssues(
  stored: EmailDesignDocument | null | undefined,
  options: DesignMode | IssueOptions = {},
): DesignIssue[] {
  const { mode = "design", purpose, design }: IssueOptions = typeof options === "string" ? { mode: options } : options;
  const document = parseDesignDocument(stored, "content");
  if (document.blocks.length === 0) return [warning("empty_design")];

  const blocks = flattenBlocks(document.blocks);
  const footers = blocks.filter((block) => block.type === "footer");
  // An unset purpose counts as marketing, so the stricter checks apply unless the caller says
  // "service".
  const isMarketing = purpose !== "service";
  const issues: DesignIssue[] = [];
  if (!hasOwnBlocks(document)) issues.push(warning("empty_design"));
  if (blocks.length > MAX_DESIGN_BLOCKS) issues.push(error("too_many_blocks"));

  if (mode === "design") {
    // The first content area is the wanted one and each further one gets its own error: three
    // areas give two errors, on the second and the third.
    const [area, ...extras] = document.blocks.filter(({ type }) => type === "content");
    if (!area) issues.push(error("missing_content_block"));
    issues.push(...extras.map((block) => error("too_many_content_blocks", block)));
    if (isMarketing && hasOwnBlocks(document) && !blocks.some(carriesUnsubscribe))
      issues.push(warning("missing_unsubscribe", footers[0]));
    const unaddressed = footers.find(({ data }) => !data.addressText.trim());
    if (isMarketing && unaddressed) issues.push(warning("missing_address", unaddressed, "addressText"));
  } else {
    for (const block of blocks) if (block.type === "content") issues.push(error("content_block_in_content", block));
    issues.push(...footers.map((block) => warning("footer_in_content", block)));
    // The design around the content may carry the unsubscribe link instead. Without a design there
    // is nothing to judge by, so no error is raised.
    const around = flattenBlocks(parseDesignDocument(design, "content").blocks);
    if (isMarketing && design && ![...around, ...blocks].some(carriesUnsubscribe))
      issues.push(error("design_missing_unsubscribe"));
  }
  return [...issues, ...blocks.flatMap(blockIssues)];
}
