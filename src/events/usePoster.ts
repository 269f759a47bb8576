import { useEffect, useState } from "react";
import { asset } from "@/kernel/asset";
import type { EventListItem } from "@/kernel/events/event-list-item";

/** Each card of a page asks for its poster this much later than the one before it. */
export const POSTER_STAGGER_MS = 50;

export const posterOf = ({ thumbnailURL, imageURL, poster }: EventListItem): string =>
  asset(thumbnailURL || imageURL || poster);

/** A card's poster: it loads after the delay, and gives way to the placeholder once it has failed. */
export function usePoster(event: EventListItem, delay = 0) {
  const imageSource = posterOf(event);
  const [shouldLoadImage, setShouldLoadImage] = useState(delay === 0);
  const [failedSource, setFailedSource] = useState<string>();
  useEffect(() => {
    const timer = setTimeout(() => setShouldLoadImage(true), delay);
    return () => clearTimeout(timer);
  }, [delay]);
  return {
    imageSource,
    shouldLoadImage,
    imageError: failedSource === imageSource,
    onImageError: () => setFailedSource(imageSource),
  };
}
