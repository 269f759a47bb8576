import { createElement, type ReactNode } from "react";
import type { SiteBlock } from "../sites/site-records";
import { readBlockField, type BlockFieldDef } from "./block-fields";
import { InlineTextEdit } from "./InlineTextEdit";
import { toSafeLink } from "./links";
import type { SitePageViewProps } from "./view";

/** What a section's renderer works with. */
export interface SectionProps {
  block: SiteBlock;
  view: SitePageViewProps;
  fields: readonly BlockFieldDef[];
}

const fieldOf = ({ fields }: SectionProps, key: string) => fields.find((field) => field.key === key) ?? { key };

export const read = (props: SectionProps, key: string): string =>
  readBlockField(props.block.content, fieldOf(props, key)).trim();

/** A field's text: in the editor it can be changed in place, and an empty one shows its name. */
function renderInlineField(props: SectionProps, key: string, tone?: "light" | "dark"): ReactNode {
  const { block, view, fields } = props;
  const value = read(props, key);
  const field = fields.find((each) => each.key === key);
  if (!view.editing || !field) return value;
  return (
    <InlineTextEdit
      value={value}
      placeholder={view.t(`blockEditor.fields.${field.labelKey}`)}
      aria-label={view.t("canvas.editText")}
      tone={tone}
      multiline={field.type === "textarea"}
      disabled={view.editing.isSaving(block)}
      onCommit={(text) => view.editing?.saveText(block, key, text)}
    />
  );
}

interface TextProps {
  of: SectionProps;
  name: string;
  as?: "h1" | "h2" | "h3" | "p";
  className?: string;
  tone?: "light" | "dark";
}

/** A field's text in an element of its own, which is there only when there is something to see. */
export function Text({ of, name, as = "p", className, tone }: TextProps) {
  const isOffered = of.view.editing?.selectedId === of.block.id && of.fields.some(({ key }) => key === name);
  const isShown = isOffered || read(of, name);
  return isShown ? createElement(as, { className }, renderInlineField(of, name, tone)) : null;
}

/** The heading of a section with the line below it. */
export function SectionHead({ of }: { of: SectionProps }) {
  return (
    <>
      <Text of={of} name="heading" as="h2" className="ksw-heading" />
      <Text of={of} name="subheading" className="ksw-lead" />
      <Text of={of} name="description" className="ksw-lead" />
    </>
  );
}

export function RichText({ html, view }: { html: unknown; view: SitePageViewProps }) {
  if (typeof html !== "string" || !html.trim()) return null;
  // oxlint-disable-next-line react/no-danger -- it is cleaned
  return <div className="ksw-rich" dangerouslySetInnerHTML={{ __html: view.cleanHtml(html) }} />;
}

/** Where an address leads that somebody has typed. */
export function addressIn({ links }: SitePageViewProps, typed: unknown): string | undefined {
  const link = toSafeLink(typed);
  return link && links ? links.toAddress(link) : link;
}

/** A link that visitors follow. In the editor it leads nowhere. */
export function SiteLink(props: { href: unknown; view: SitePageViewProps; className?: string; children: ReactNode }) {
  const { view, className, children } = props;
  const href = addressIn(view, props.href);
  if (!href || view.editing) return <span className={className}>{children}</span>;
  return (
    <a href={href} className={className}>
      {children}
    </a>
  );
}

export function Picture({ src, alt = "", className }: { src: string | undefined; alt?: string; className?: string }) {
  return src ? (
    <img src={src} alt={alt} loading="lazy" className={className} />
  ) : (
    <span className={`ksw-no-picture ${className ?? ""}`} />
  );
}

/** Stands in for what a section doesn't have yet. Visitors don't see such a section at all. */
export function Placeholder({ of, children }: { of: SectionProps; children?: ReactNode }) {
  if (!of.view.editing) return <span className="ksw-nothing" />;
  return <p className="ksw-placeholder">{children ?? of.view.t(`sections.empty`)}</p>;
}
