/*
 * Renders the sections whose content is a list of rows: prices, figures, columns, tabs, folding
 * panels, opening hours and logos. Each passes its own entry of ROW_LIST_BLOCKS and the block's
 * content to readRows, then draws the rows in the order they come. Cells are read through textOf
 * or toPicture, because a row's values aren't sure to be text. Rows are keyed by their position,
 * and apart from the opening hours an empty list gets a placeholder.
 */
import { Fragment } from "react";
import { isTruthySetting } from "../block-fields";
import { toPicture } from "../links";
import { readRows, ROW_LIST_BLOCKS, type Row } from "../row-lists";
import { Picture, Placeholder, SectionHead, SiteLink, Text, type SectionProps } from "../section";

const MOST_LOGOS = 12;

/**
 * Gives an empty string for a missing cell or one that isn't text, so callers can use the result
 * directly as a test.
 */
const textOf = (row: Row, key: string) => (typeof row[key] === "string" ? row[key].trim() : "");

export function PricingTable(of: SectionProps) {
  const tiers = readRows(ROW_LIST_BLOCKS.pricing_table, of.block.content);
  // Two tiers get two columns, any other number the grid of three. Features are one text with a
  // line for each: "Bar\n\nSeat" gives two items, as blank lines are dropped. The button depends
  // on its label alone, so a tier with an address but no label has none.
  return (
    <>
      <SectionHead of={of} />
      <div className={`ksw-grid ${tiers.length === 2 ? "ksw-columns-2" : "ksw-grid-3"}`}>
        {tiers.map((tier, place) => (
          <article key={place} className={`ksw-card ksw-tier ${isTruthySetting(tier.highlighted) ? "ksw-marked" : ""}`}>
            <h3>{textOf(tier, "name")}</h3>
            <p className="ksw-price">
              {textOf(tier, "price")} <small>{textOf(tier, "period")}</small>
            </p>
            <ul>
              {textOf(tier, "features")
                .split("\n")
                .filter((line) => line.trim())
                .map((line, at) => (
                  <li key={at}>{line}</li>
                ))}
            </ul>
            {textOf(tier, "ctaLabel") && (
              <SiteLink view={of.view} href={tier.ctaUrl} className="ksw-button">
                {textOf(tier, "ctaLabel")}
              </SiteLink>
            )}
          </article>
        ))}
      </div>
      {!tiers.length && <Placeholder of={of}>{of.view.t("blockEditor.tiersEmpty")}</Placeholder>}
    </>
  );
}

export function StatsCounter(of: SectionProps) {
  const stats = readRows(ROW_LIST_BLOCKS.stats_counter, of.block.content);
  return (
    <>
      <SectionHead of={of} />
      <dl className="ksw-stats">
        {stats.map((stat, place) => (
          <div key={place}>
            <dt>{textOf(stat, "label")}</dt>
            <dd>{textOf(stat, "value")}</dd>
          </div>
        ))}
      </dl>
      {!stats.length && <Placeholder of={of}>{of.view.t("blockEditor.statsEmpty")}</Placeholder>}
    </>
  );
}

export function Columns(of: SectionProps) {
  const panels = readRows(ROW_LIST_BLOCKS.section_columns, of.block.content);
  // The class follows the number of panels up to four: three panels give ksw-columns-3, and six
  // give ksw-columns-4.
  return (
    <>
      <SectionHead of={of} />
      <div className={`ksw-grid ksw-columns-${Math.min(4, panels.length)}`}>
        {panels.map((panel, place) => (
          <div key={place}>
            {toPicture(panel.image) && <Picture src={toPicture(panel.image)} className="ksw-wide" />}
            {textOf(panel, "title") && <h3>{textOf(panel, "title")}</h3>}
            {textOf(panel, "text") && <p className="ksw-lines">{textOf(panel, "text")}</p>}
          </div>
        ))}
      </div>
      {!panels.length && <Placeholder of={of}>{of.view.t("blockEditor.columnsEmpty")}</Placeholder>}
    </>
  );
}

/** Works without a script: the chosen tab is a radio button. */
export function Tabs(of: SectionProps) {
  const panels = readRows(ROW_LIST_BLOCKS.tabs, of.block.content);
  return (
    <>
      <SectionHead of={of} />
      <div className="ksw-tabs">
        {panels.map((panel, place) => {
          // The block's id is part of both the id and the group's name. Without it, two tab
          // sections on a page would share one group, and choosing a tab in one would clear the
          // other.
          const id = `tab-${of.block.id}-${place}`;
          // The first tab starts out chosen, and from then on the browser keeps the choice. The
          // fragment only carries the key, so button, label and text stay siblings.
          return (
            <Fragment key={place}>
              <input type="radio" id={id} name={`tabs-${of.block.id}`} defaultChecked={place === 0} />
              <label htmlFor={id}>{textOf(panel, "title")}</label>
              <p className="ksw-lines">{textOf(panel, "text")}</p>
            </Fragment>
          );
        })}
      </div>
      {!panels.length && <Placeholder of={of}>{of.view.t("blockEditor.tabsEmpty")}</Placeholder>}
    </>
  );
}

export function Accordion(of: SectionProps) {
  const panels = readRows(ROW_LIST_BLOCKS.accordion, of.block.content);
  // Each panel is a details element of its own, so it opens without a script and several can be
  // open at once.
  return (
    <div className="ksw-narrow">
      <SectionHead of={of} />
      {panels.map((panel, place) => (
        <details key={place} className="ksw-fold">
          <summary>{textOf(panel, "title")}</summary>
          <p className="ksw-lines">{textOf(panel, "text")}</p>
        </details>
      ))}
      {!panels.length && <Placeholder of={of}>{of.view.t("blockEditor.panelsEmpty")}</Placeholder>}
    </div>
  );
}

export function VenueInfo(of: SectionProps) {
  // Without hours the list is left out and the address stands alone, with no placeholder.
  const hours = readRows(ROW_LIST_BLOCKS.venue_info, of.block.content);
  return (
    <>
      <SectionHead of={of} />
      <div className="ksw-grid ksw-columns-2">
        <Text of={of} name="address" className="ksw-lines ksw-large" />
        {hours.length > 0 && (
          <dl className="ksw-hours">
            {hours.map((row, place) => (
              <div key={place}>
                <dt>{textOf(row, "label")}</dt>
                <dd>{textOf(row, "hours")}</dd>
              </div>
            ))}
          </dl>
        )}
      </div>
    </>
  );
}

export function LogoMarquee(of: SectionProps) {
  // Rows without a usable picture are dropped before the cut, so they don't take up any of the 12
  // places, and a list of nothing else counts as empty.
  const logos = readRows(ROW_LIST_BLOCKS.logo_marquee, of.block.content).filter(({ url }) => toPicture(url));
  return (
    <>
      <SectionHead of={of} />
      <div className="ksw-logos">
        {logos.slice(0, MOST_LOGOS).map((logo, place) => (
          <SiteLink key={place} view={of.view} href={logo.link}>
            <Picture src={toPicture(logo.url)} alt={textOf(logo, "alt") || of.view.t("canvas.logoAlt")} />
          </SiteLink>
        ))}
      </div>
      {!logos.length && <Placeholder of={of}>{of.view.t("blockEditor.logosEmpty")}</Placeholder>}
    </>
  );
}
