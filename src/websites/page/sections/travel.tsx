/*
 * Renders two kinds of travel section from one component: where to stay, for the block type
 * "accommodation", and how to get there, for any other. The first shows the rooms in the view's
 * data, the second airports, up to three texts and a link to an official source.
 * TravelBlockPreview first works out whether there is anything to show, and in the editor it goes
 * on even if there isn't.
 */
import { isTruthySetting, type BlockContent } from "../block-fields";
import { readRows, ROW_LIST_BLOCKS } from "../row-lists";
import { Placeholder, read, RichText, SectionHead, type SectionProps } from "../section";
import { formatPrice } from "../wording";

const MOST_AIRPORTS = 6;

const textOf = (value: unknown) => (typeof value === "string" ? value.trim() : "");

function readAirports(content: BlockContent) {
  return readRows(ROW_LIST_BLOCKS.getting_there, content)
    .map((row) => {
      const [name, code] = [textOf(row.name), textOf(row.code).toUpperCase()];
      // "Schiphol" with "ams" gives "Schiphol (AMS)", and either one alone is the title by itself.
      // Rows with neither are dropped before the cut to six.
      return {
        title: name && code ? `${name} (${code})` : name || code,
        transfer: textOf(row.transfer_text),
        notes: row.notes,
      };
    })
    .filter(({ title }) => title)
    .slice(0, MOST_AIRPORTS);
}

function RoomsOnSale({ of: { view } }: { of: SectionProps }) {
  const { event, stays } = view.data;
  if (!event || !stays?.length) return null;
  // The price is compared with null, so a price of 0 is still shown, while an unknown one leaves
  // the line out.
  return (
    <div className="ksw-grid ksw-columns-2">
      {stays.map(({ id, name, address, priceFrom, isSoldOut, currency }) => (
        <a key={id} className="ksw-card" href={view.links?.toTickets(event.id)}>
          <h3>{name}</h3>
          <p className="ksw-quiet">{address}</p>
          {isSoldOut
            ? view.t("canvas.events.soldOut")
            : priceFrom !== null &&
              view.t("canvas.events.priceFrom", { price: formatPrice(priceFrom, currency, view.locale) })}
        </a>
      ))}
    </div>
  );
}

/**
 * Each key names both a field of the content and its heading in the translations, and the order
 * here is the order on the page.
 */
const TEXTS = ["transfers", "entry_requirements", "arrival_tip"];

/** How to get there, or where to stay. */
export function TravelBlockPreview(of: SectionProps) {
  const { block, view } = of;
  const { content, blockType } = block;
  const isStay = blockType === "accommodation";
  const source = read(of, "entry_requirements_link");
  // Only a full web address counts as a source; anything else is treated as if there were none.
  const hasSource = /^https?:\/\//i.test(source);
  const isShown = (key: string) => isTruthySetting(content[key] ?? true);
  const hasMore = isStay
    ? isShown("show_room_blocks") && !!view.data.stays?.length
    : hasSource || readAirports(content).length > 0 || TEXTS.some((key) => textOf(content[key]));
  // A heading alone isn't enough for visitors: there must be an intro or something from hasMore.
  if (!view.editing && !hasMore && !textOf(content.intro)) return <Placeholder of={of} />;
  return (
    <div className="ksw-narrow">
      {read(of, "heading") || view.editing ? (
        <SectionHead of={of} />
      ) : (
        <h2 className="ksw-heading">{view.t(`travelBlocks.${isStay ? "accommodation" : "gettingThere"}`)}</h2>
      )}
      <RichText html={content.intro} view={view} />
      {isStay && view.editing && (
        <p className="ksw-panel">
          {view.t(
            isShown("show_room_blocks") || isShown("show_nearby_hotels")
              ? "travelBlocks.publishedAccommodation"
              : "travelBlocks.accommodationHidden",
          )}
        </p>
      )}
      {isStay && isShown("show_room_blocks") && <RoomsOnSale of={of} />}
      {!isStay && (
        <>
          <div className="ksw-grid ksw-columns-2">
            {readAirports(content).map(({ title, transfer, notes }, place) => (
              <article key={place} className="ksw-card">
                <h3>{title}</h3>
                {transfer && <p className="ksw-lines">{transfer}</p>}
                <RichText html={notes} view={view} />
              </article>
            ))}
          </div>
          {TEXTS.map((key) => {
            const isEntry = key === "entry_requirements";
            // The entry requirements also appear without a text if there is a source to link to.
            if (!textOf(content[key]) && !(isEntry && hasSource)) return null;
            return (
              <div key={key}>
                <h3>{view.t(`travelBlocks.${key}`)}</h3>
                <RichText html={content[key]} view={view} />
                {isEntry && hasSource && (
                  <a
                    href={source}
                    target="_blank"
                    rel="noopener noreferrer"
                    onClick={view.editing && ((event) => event.preventDefault())}
                  >
                    {view.t("travelBlocks.officialSource")}
                  </a>
                )}
                {isEntry && !hasSource && view.editing && <p>{view.t("travelBlocks.sourceRequired")}</p>}
              </div>
            );
          })}
        </>
      )}
    </div>
  );
}
