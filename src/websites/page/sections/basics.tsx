/*
 * Draws the basic sections from the fields of their block. Each one reads its texts with `read`,
 * turns picture addresses into usable ones with `toPicture`, and leaves texts that can be edited
 * in place to `Text` and `SectionHead`. Where the main content is missing, most fall back to
 * `Placeholder`, which shows a hint in the editor only.
 */
import { toPicture } from "../links";
import { readPhotos } from "../photos";
import { Picture, Placeholder, read, RichText, SectionHead, SiteLink, Text, type SectionProps } from "../section";

/** A button that leads somewhere, by the fields `ctaLabel` and `ctaUrl`. */
function CallToAction({ of, tone }: { of: SectionProps; tone?: "light" | "dark" }) {
  const { selectedId } = of.view.editing ?? {};
  // Visitors need both a text and an address. In the editor the selected block shows the button
  // even when empty, as there would be no place to type its text otherwise.
  if (selectedId !== of.block.id && !(read(of, "ctaLabel") && read(of, "ctaUrl"))) return null;
  return (
    <SiteLink view={of.view} href={read(of, "ctaUrl")} className="ksw-button">
      <Text of={of} name="ctaLabel" as="p" tone={tone} />
    </SiteLink>
  );
}

export function Hero(of: SectionProps) {
  const picture = toPicture(read(of, "url"));
  // Follows the result of `toPicture` and not the field, so an address that gives no picture also
  // gets the light tone.
  const tone = picture ? "dark" : "light";
  return (
    <div className={`ksw-hero ${picture ? "ksw-hero-picture" : ""}`}>
      {picture && <img src={picture} alt="" className="ksw-hero-image" />}
      <div className="ksw-hero-text">
        <Text of={of} name="heading" as="h1" tone={tone} />
        <Text of={of} name="subheading" className="ksw-lead" tone={tone} />
        <CallToAction of={of} tone="dark" />
      </div>
    </div>
  );
}

export function TextSection(of: SectionProps) {
  // The placeholder appears only when the heading is empty too; a heading alone is enough of a
  // section.
  const body = read(of, "body");
  return (
    <div className="ksw-narrow">
      <SectionHead of={of} />
      {body ? <RichText html={body} view={of.view} /> : !read(of, "heading") && <Placeholder of={of} />}
      <CallToAction of={of} tone="dark" />
    </div>
  );
}

export function ImageSection(of: SectionProps) {
  const picture = toPicture(read(of, "url"));
  // Without a picture the caption isn't shown either, even if it has a text.
  if (!picture) return <Placeholder of={of}>{of.view.t("sections.noPicture")}</Placeholder>;
  return (
    <figure className="ksw-figure">
      <SiteLink view={of.view} href={read(of, "link")}>
        <Picture src={picture} alt={read(of, "alt")} />
      </SiteLink>
      <figcaption>
        <Text of={of} name="caption" />
      </figcaption>
    </figure>
  );
}

export function Gallery(of: SectionProps) {
  const { images, photos } = of.block.content;
  // The two lists aren't merged: `photos` counts only when `images` has no pictures.
  const pictures = [images, photos].map(readPhotos).find((list) => list.length) ?? [];
  return (
    <>
      <SectionHead of={of} />
      <div className="ksw-grid ksw-grid-3">
        {pictures.map(({ url, caption }, place) => (
          <figure key={place} className="ksw-figure">
            <Picture src={toPicture(url)} alt={caption} className="ksw-square" />
            {caption && <figcaption>{caption}</figcaption>}
          </figure>
        ))}
      </div>
      {!pictures.length && <Placeholder of={of}>{of.view.t("sections.noPicture")}</Placeholder>}
    </>
  );
}

/**
 * In the editor the button leaves the tab order, and without a label of its own it takes the
 * general one.
 */
export function Concierge(of: SectionProps) {
  return (
    <div className="ksw-panel ksw-centred">
      <SectionHead of={of} />
      <button type="button" className="ksw-button" data-concierge tabIndex={of.view.editing && -1}>
        {read(of, "submitLabel") || of.view.t("sections.ask")}
      </button>
    </div>
  );
}
