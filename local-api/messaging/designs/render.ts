// A design document as the HTML of an email: tables and inline styles, which every email app can show.
import xss from "xss";
import { escapeHtml } from "../../../src/kit/values/escape-html.ts";
import { toWebAddress } from "../../../src/kit/values/web-address.ts";
import {
  BRAND_LOGO_MARKER,
  MERGE_TOKEN,
  SOCIAL_PLATFORMS,
  TEXT_STYLES,
  TEXT_TAGS,
  testLink,
  type DesignBlock,
  type EmailDesignDocument,
  type MergeField,
} from "../../../src/messaging/design-document.ts";
import {
  HEADING_SIZES,
  SIDE_SPACE,
  blockColour,
  inkOn,
  resolveEmailStyle,
  spacingOf,
  type BrandKitValues,
  type ResolvedEmailStyle,
} from "../../../src/messaging/design-style.ts";

type MergeValues = Partial<Record<MergeField["key"], string>>;

/**
 * The values that may reach text-align; drawBlocks turns anything else into "left".
 */
const ALIGNS = ["left", "center", "right"];

/**
 * An address that fails the test leaves a span with the same look, so the words stay readable
 * without a link. `inner` is inserted as HTML, so callers have to escape plain text first.
 */
const link = (href: unknown, css: string, inner: string) =>
  testLink(href) === "ok"
    ? `<a href="${escapeHtml(`${href}`.trim())}" style="${css}">${inner}</a>`
    : `<span style="${css}">${inner}</span>`;

/**
 * Rows are inserted as finished HTML, while the css is escaped because font names can contain
 * quotes.
 */
const table = (rows: string, css = "") =>
  `<table role="presentation" width="100%" cellpadding="0" cellspacing="0" style="${escapeHtml(css)}">${rows}</table>`;

/**
 * Empty text gives an empty string, so no blank line is drawn for a missing detail.
 */
const line = (text: string, css: string) => text && `<div style="${escapeHtml(css)}">${escapeHtml(text)}</div>`;

/**
 * An unusable address gives an empty string. Callers rely on that to fall back to something else
 * or to leave out the wrapper.
 */
const picture = (src: string, alt: string, width: number) =>
  toWebAddress(src)
    ? `<img src="${escapeHtml(src.trim())}" alt="${escapeHtml(alt)}" style="width:${width}%;border:0;vertical-align:top">`
    : "";

function cleanText(html: string, { linkColor }: ResolvedEmailStyle): string {
  return xss(html, {
    whiteList: { ...Object.fromEntries(TEXT_TAGS.map((tag) => [tag, ["style"]])), a: ["href"], img: ["src", "alt"] },
    stripIgnoreTag: true,
    stripIgnoreTagBody: ["script", "style"],
    css: { whiteList: Object.fromEntries(TEXT_STYLES.map((name) => [name, true])) },
    // A returned string replaces the attribute and an empty one drops it. Returning undefined
    // leaves the attribute to the whitelist.
    onTagAttr(tag, name, value) {
      // Undoes the escaping before the test, so that escaping again doesn't double it:
      // "a=1&amp;b=2" becomes "a=1&b=2" and is written once more as "a=1&amp;b=2".
      const address = value.replaceAll("&amp;", "&").trim();
      if (name === "src") return toWebAddress(address) ? `src="${escapeHtml(address)}" style="max-width:100%"` : "";
      if (name !== "href") return;
      return testLink(address) === "ok" ? `href="${escapeHtml(address)}" style="color:${linkColor}"` : "";
    },
  });
}

function drawBlock(block: DesignBlock, style: ResolvedEmailStyle): string {
  const heading = (size: number) => `font:bold ${size}px/1.3 ${style.headingFontFamily};`;
  // The defaults build on each other from left to right: without an ink, the text colour is chosen
  // to suit the fill.
  const button = (text: string, href: string, fill = style.linkColor, ink = inkOn(fill), css = "border-radius:6px") =>
    link(
      href,
      `display:inline-block;padding:12px 24px;font-weight:bold;text-decoration:none;text-align:center;background:${fill};color:${ink};${css}`,
      escapeHtml(text),
    );
  // The text colour follows the panel's fill, and the lines inside inherit it.
  const panel = (colour: unknown, inner: string, css: string) => {
    const fill = blockColour(colour, style, "backgroundColor");
    return `<div style="padding:20px;border-radius:8px;background:${fill};color:${inkOn(fill)};${css}">${inner}</div>`;
  };

  switch (block.type) {
    case "heading": {
      const { text, level, color } = block.data;
      // The level becomes a tag name, so it must be a key of HEADING_SIZES; anything else is drawn
      // as h2.
      const tag = Object.hasOwn(HEADING_SIZES, level) ? level : "h2";
      const css = `margin:0;${heading(HEADING_SIZES[tag])}color:${blockColour(color, style, "textColor")}`;
      return `<${tag} style="${escapeHtml(css)}">${escapeHtml(text)}</${tag}>`;
    }
    case "text":
      // The class is what the style sheet in drawEmail uses to space the paragraphs.
      return `<div class="text" style="color:${blockColour(block.data.color, style, "textColor")}">${cleanText(block.data.html, style)}</div>`;
    case "button": {
      const { text, href, backgroundColor, textColor, borderRadius, fullWidth } = block.data;
      const fill = blockColour(backgroundColor, style, "linkColor");
      // This css ends up after the button's own, so "display:block" overrides the "inline-block"
      // set there.
      const css = `border-radius:${borderRadius}px;${fullWidth ? "display:block" : ""}`;
      return button(text, href, fill, blockColour(textColor, style, "textColor", inkOn(fill)), css);
    }
    case "image": {
      const { src, alt, widthPercent, href } = block.data;
      const { logoUrl, name } = style.brand;
      // A brand without a usable logo gets its name as text in the link colour, so the top of the
      // e-mail isn't empty.
      const shown =
        src === BRAND_LOGO_MARKER
          ? picture(logoUrl ?? "", alt || name, widthPercent) || line(name, `${heading(24)}color:${style.linkColor}`)
          : picture(src, alt, widthPercent);
      // Tested here as well, so that an image without a link isn't wrapped in the span that `link`
      // would draw.
      return testLink(href) === "ok" ? link(href, "text-decoration:none", shown) : shown;
    }
    case "divider": {
      const colour = blockColour(block.data.color, style, "linkColor");
      return `<div style="border-top:${block.data.thickness}px solid ${colour}"></div>`;
    }
    case "spacer":
      return `<div style="height:${block.data.height}px"></div>`;
    case "columns": {
      const { gap, columns } = block.data;
      // Columns hold blocks of their own, so this calls back into drawBlocks. No side space is
      // added, since the row around the columns already has it, and no content is passed, so a
      // content block in a column stays empty.
      const cells = columns.map(({ blocks }) => `<td class="column" valign="top">${drawBlocks(blocks, style, 0)}</td>`);
      // The gap is a cell of its own placed between columns: three columns make five cells.
      return table(`<tr>${cells.join(`<td class="column" width="${gap}"></td>`)}</tr>`, "table-layout:fixed");
    }
    case "event_card": {
      const { imageSrc, name, dateText, venueText, ctaText, ctaHref, backgroundColor } = block.data;
      const poster = picture(imageSrc, name, 100);
      const inner = `${poster && `<div style="margin-bottom:16px">${poster}</div>`}${line(name, heading(20))}${line(dateText, "")}${line(venueText, "")}`;
      return panel(backgroundColor, `${inner}<div style="margin-top:16px">${button(ctaText, ctaHref)}</div>`, "");
    }
    case "ticket_cta": {
      const { headline, subtext, buttonText, href, backgroundColor } = block.data;
      const inner = `${line(headline, heading(20))}${line(subtext, "")}<div style="margin-top:16px">${button(buttonText, href)}</div>`;
      return panel(backgroundColor, inner, "text-align:center");
    }
    case "social": {
      const css = `display:inline-block;margin:0 8px;color:${blockColour(block.data.linkColor, style, "linkColor")}`;
      // Links that fail the test are dropped entirely, as a platform's name without a link is of
      // no use.
      return block.data.links
        .filter(({ url }) => testLink(url) === "ok")
        .map(({ platform, url }) => link(url, css, escapeHtml(`${SOCIAL_PLATFORMS[platform] ?? platform}`)))
        .join("");
    }
    case "footer": {
      const { companyName, addressText, showUnsubscribe, unsubscribeText, color } = block.data;
      const ink = `color:${blockColour(color, style, "textColor")}`;
      // The address is still a merge token at this point and is filled in with the others after
      // drawing.
      const leave = showUnsubscribe ? link("{unsubscribe_url}", ink, escapeHtml(unsubscribeText || "Unsubscribe")) : "";
      return `<div style="font-size:12px;text-align:center;${ink}">${line(companyName, "font-weight:bold")}${line(addressText, "white-space:pre-line")}${leave}</div>`;
    }
    default:
      return "";
  }
}

function drawBlocks(blocks: DesignBlock[], style: ResolvedEmailStyle, side: number, content = ""): string {
  // Just the first content block receives the message. A further one falls to the default case of
  // drawBlock and leaves an empty row.
  const area = blocks.find(({ type }) => type === "content");
  const rows = blocks.map((block) => {
    const [top, bottom] = spacingOf(block);
    // Some kinds of block have no alignment, hence the test for the property before it is
    // compared.
    const align = ALIGNS.find((each) => "align" in block.data && each === block.data.align) ?? "left";
    const inner = block === area ? content : drawBlock(block, style);
    return `<tr><td style="padding:${top}px ${side}px ${bottom}px;text-align:${align}">${inner}</td></tr>`;
  });
  return table(rows.join(""), "table-layout:fixed");
}

/** Fills the merge fields of finished HTML. A token that names no field stays as it is. */
export const fillHtml = (html: string, values: MergeValues) =>
  html.replaceAll(MERGE_TOKEN, (token) => {
    // Cuts off the braces: "{first_name}" becomes "first_name".
    const key = token.slice(1, -1) as MergeField["key"];
    // A field that is present but undefined becomes empty text, whereas a token without a field
    // stays. Values are escaped here because they enter HTML that is already finished.
    return Object.hasOwn(values, key) ? escapeHtml(values[key] ?? "") : token;
  });

interface Email {
  /** Both documents have passed `readDesignDocument`. */
  design: EmailDesignDocument;
  content: EmailDesignDocument;
  brand: BrandKitValues;
  preheader?: string | null;
}

/** One HTML document whose merge fields are still tokens. */
export function drawEmail({ design, content, brand, preheader }: Email): string {
  // The style comes from the design's settings alone, so the message takes on the design's fonts
  // and colours; the content's own settings aren't used.
  const style = resolveEmailStyle(design.settings, brand);
  const hasArea = design.blocks.some(({ type }) => type === "content");
  // A design without a content area still has to show the message, so its blocks go before the
  // design's, which keeps a footer at the end.
  const blocks = hasArea ? design.blocks : [...content.blocks, ...design.blocks];
  // The content is drawn without side space because it sits in a row that already has it; adding
  // it twice would narrow the text.
  const message = drawBlocks(blocks, style, SIDE_SPACE, drawBlocks(content.blocks, style, 0));
  const column = `max-width:${style.contentWidth}px;margin:0 auto;background:${style.contentBackgroundColor};color:${style.textColor};font:16px/1.5 ${style.fontFamily};overflow-wrap:anywhere`;
  // Below 480 pixels the column cells become blocks and stack. The preheader is in the page but
  // hidden, so that mail apps can show it as the preview line beside the subject.
  return `<!doctype html><html><head><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<style>table{font:inherit;color:inherit}.text p{margin:0 0 12px}.text>:last-child{margin-bottom:0}@media (max-width:479px){.column{display:block;width:100%}}</style></head>
<body style="margin:0;background:${style.backgroundColor}">${line(preheader ?? "", "display:none")}${table(
    `<tr><td style="padding:24px 8px">${table(`<tr><td style="padding:10px 0">${message}</td></tr>`, column)}</td></tr>`,
  )}</body></html>`;
}
