import type { Event } from "@/kernel/events/event";

interface Artwork {
  backgroundURL: string;
  titleReplacementImage: string;
}

/** The background and the title image of an event, whose record may hold each under either of two names. */
export const artworkOf = (event: Partial<Event>): Artwork => ({
  backgroundURL: event.backgroundURL || event.backgroundImage || "",
  titleReplacementImage: event.titleReplacementImage || event.titleReplacementImageSvg || "",
});

export const artworkAttributes = ({ backgroundURL, titleReplacementImage }: Artwork): Partial<Event> => ({
  backgroundURL,
  backgroundImage: backgroundURL,
  titleReplacementImage,
  titleReplacementImageSvg: "",
});

/** A new title image, or none, also takes the place of one that is kept as SVG, which the form's attributes don't name. */
export const replacingSvg = <Changes extends object>(changes: Changes): Changes =>
  "titleReplacementImage" in changes ? { ...changes, titleReplacementImageSvg: "" } : changes;
