/*
 * Shows a text block's HTML as React elements instead of inserting the markup. The string is
 * parsed into a separate document, and `draw` walks its nodes, rebuilding listed tags with listed
 * styles and nothing else. Text nodes pass through `MergeTokenText`, which turns tokens into
 * chips.
 */
import { createElement, useMemo, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { camelCase } from "@/kit/values/camel-case";
import { toWebAddress } from "@/kit/values/web-address";
import { MERGE_FIELDS, MERGE_TOKEN, TEXT_STYLES, TEXT_TAGS, testLink } from "../design-document";

/** A text whose merge tokens show as chips. */
export function MergeTokenText({ text }: { text: string }) {
  const { t } = useTranslation("emailDesigner");
  // Relies on `MERGE_TOKEN` having one capture group, so that `split` keeps the tokens at odd
  // indexes. A text that starts with a token yields an empty piece at 0, and the parity still
  // holds.
  return text.split(MERGE_TOKEN).map((piece, index) => {
    if (index % 2 === 0) return piece;
    const field = MERGE_FIELDS.find(({ token }) => token === piece);
    return (
      <span key={index} title={piece} className="tw:rounded-tag tw:box-decoration-clone tw:bg-current/10 tw:px-1">
        {field ? t(`mergeFields.${field.key}`) : piece}
      </span>
    );
  });
}

function draw(node: ChildNode, key: number, linkColor: string): ReactNode {
  if (node instanceof Text) return <MergeTokenText key={key} text={node.data} />;
  if (!(node instanceof Element)) return null;
  const tag = node.localName;
  // Dropped with their content, which would otherwise appear as text.
  if (tag === "script" || tag === "style") return null;
  if (tag === "br") return <br key={key} />;
  if (tag === "img") {
    const address = toWebAddress(node.getAttribute("src"));
    return (
      address && (
        <img
          key={key}
          src={address}
          alt={node.getAttribute("alt") ?? ""}
          className="tw:inline tw:max-w-full tw:align-baseline"
        />
      )
    );
  }
  const children = [...node.childNodes].map((child, index) => draw(child, index, linkColor));
  // An unlisted tag loses its wrapper but keeps its children, so no words vanish. SVG elements
  // aren't `HTMLElement` and go the same way.
  if (!TEXT_TAGS.includes(tag) || !(node instanceof HTMLElement)) return children;
  if (tag === "a") {
    const href = node.getAttribute("href") ?? "";
    if (testLink(href) !== "ok") return children;
    return (
      <a key={key} href={href} tabIndex={-1} style={{ color: linkColor }} onClick={(click) => click.preventDefault()}>
        {children}
      </a>
    );
  }
  // Other attributes are left behind. A style that isn't set reads as "", which React doesn't
  // apply.
  const style = Object.fromEntries(TEXT_STYLES.map((name) => [camelCase(name), node.style.getPropertyValue(name)]));
  return createElement(tag, { key, style }, children);
}

/** A text block's HTML, built element by element from what an email may hold. */
export function DesignHtmlView({ html, linkColor }: { html: string; linkColor: string }) {
  // Parsing again is spared until the HTML changes; `DOMParser` runs no scripts.
  const { body } = useMemo(() => new DOMParser().parseFromString(html, "text/html"), [html]);
  const { t } = useTranslation("emailDesigner");
  return (
    <div className="tw:space-y-3 tw:**:[font-size:revert] tw:**:[font-weight:revert] tw:[&_:is(ul,ol)]:[list-style:revert] tw:[&_:is(ul,ol,blockquote)]:pl-10 tw:[&_a]:pointer-events-none tw:[&_a]:underline">
      {body.textContent.trim() || body.querySelector("img") ? (
        [...body.childNodes].map((node, index) => draw(node, index, linkColor))
      ) : (
        <em>{t("canvas.emptyText")}</em>
      )}
    </div>
  );
}
