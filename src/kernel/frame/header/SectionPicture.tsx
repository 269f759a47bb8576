/*
 * Draws a small square picture for a section, with a fallback for an image that is missing or
 * fails to load: the poster mark for an event, a letter for anything else.
 */
import { useState } from "react";
import { isArtwork } from "@/kit/event-card/card-event";
import { PosterMark } from "@/kit/event-card/PosterMark";
import { asset } from "../../asset";

interface SectionPictureProps {
  name: string;
  imageURL?: string | null;
  isEvent?: boolean;
}

/** The poster of an event, or the logo of a brand or else the first letter of its name. */
export function SectionPicture({ name, imageURL, isEvent = false }: SectionPictureProps) {
  // Holds the address that failed instead of a flag, so a new address gets its own try without a
  // reset.
  const [broken, setBroken] = useState<string>();
  if (isEvent && (!isArtwork(imageURL) || imageURL === broken))
    return <PosterMark className="tw:size-7 tw:shrink-0 tw:rounded-control tw:text-accent" />;
  if (imageURL && imageURL !== broken)
    return (
      <img
        src={asset(imageURL)}
        alt=""
        loading="lazy"
        onError={() => setBroken(imageURL)}
        className="tw:size-7 tw:shrink-0 tw:rounded-control tw:object-cover"
      />
    );
  // Array.from splits by code point, so a name that starts with an emoji isn't cut in the middle
  // of a surrogate pair. An empty name leaves the square blank.
  return (
    <span
      aria-hidden
      className="tw:grid tw:size-7 tw:shrink-0 tw:place-items-center tw:rounded-control tw:bg-accent-soft tw:text-sm tw:font-semibold tw:text-accent-strong"
    >
      {Array.from(name)[0]?.toUpperCase()}
    </span>
  );
}
