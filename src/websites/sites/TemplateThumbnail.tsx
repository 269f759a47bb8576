/*
 * Sketches a template's home page as a small stack of section names, coloured by the theme's
 * palette where there is one.
 */
import { useTranslation } from "react-i18next";
import type { SiteTheme } from "./site-queries";
import type { SiteTemplate } from "./site-starts";

const MOST_SECTIONS = 4;

/** What a template's home page consists of, in the colours of a theme. */
export function TemplateThumbnail({ template, theme }: { template: SiteTemplate; theme?: SiteTheme }) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.sections.names" });
  const sections = template.recommendedBlocks.slice(0, MOST_SECTIONS);
  // The card in `TemplateChoice` then shows the template's name alone.
  if (!sections.length) return null;
  // Without a theme all three are undefined, so no inline colours are set and those of the classes
  // apply. With one, place 0 is falsy and takes `primary` behind text in `background`; later
  // places take only the text colour.
  const { background, primary, text } = theme?.tokens.palette ?? {};
  return (
    <span
      aria-hidden
      style={{ background }}
      className="tw:flex tw:flex-col tw:gap-1 tw:rounded-control tw:border tw:border-line tw:bg-sunken tw:p-2 tw:text-xs"
    >
      {sections.map((type, place) => (
        <span
          key={type}
          style={place ? { color: text } : { background: primary, color: background }}
          className="tw:truncate tw:rounded-tag tw:px-1.5 tw:py-0.5 tw:first:bg-surface"
        >
          {t(type, { defaultValue: type })}
        </span>
      ))}
    </span>
  );
}
