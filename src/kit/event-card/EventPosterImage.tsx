/*
 * Draws a poster, or PosterMark when there is none, in a box sized by the variant, with a slanted
 * ribbon over it for a cancelled or postponed event. It doesn't remember a failed load:
 * onImageError tells the caller, who must pass imageError back as true before the mark takes the
 * poster's place.
 */
import { useTranslation } from "react-i18next";
import { cn } from "../cn";
import { isArtwork } from "./card-event";
import { PosterMark } from "./PosterMark";

/**
 * Each ribbon's offset, width and text size are fitted to its box, which clips the ends, so change
 * the two together. The card variant fills its parent, which must therefore have a size.
 */
const variants = {
  card: { box: "tw:size-full", ribbon: "tw:top-7 tw:-left-11 tw:w-44 tw:py-0.5 tw:text-2xs" },
  breadcrumb: { box: "tw:size-21 tw:rounded-control", ribbon: "tw:top-4 tw:-left-7 tw:w-26 tw:text-[8px]/3" },
  condensed: { box: "tw:size-10 tw:rounded-control", ribbon: "tw:top-2.5 tw:-left-4 tw:w-16 tw:text-[6px]/2.5" },
};

interface EventPosterImageProps {
  imageSource?: string | null;
  alt?: string;
  /**
   * Wins over flagPostponed when both are set, in the ribbon's colour and its words.
   */
  flagCancelled?: boolean;
  flagPostponed?: boolean;
  /**
   * When false, a usable poster is not requested and the box shows only its background. The mark
   * stays away, since a poster does exist.
   */
  shouldLoadImage?: boolean;
  imageError?: boolean;
  onImageError?: () => void;
  variant?: keyof typeof variants;
  /** The colour of the placeholder. */
  tint?: string;
  className?: string;
}

/** An event's poster, or the product's mark in its place, under a ribbon when the event is off. */
export function EventPosterImage({
  imageSource,
  alt,
  flagCancelled = false,
  flagPostponed = false,
  shouldLoadImage = true,
  imageError = false,
  onImageError,
  variant = "card",
  tint = "var(--tw-color-accent)",
  className,
}: EventPosterImageProps) {
  const { t } = useTranslation("events", { keyPrefix: "eventImageView" });
  // False for a null or empty source and for one that contains the "waiting_for_artwork" marker,
  // so such a source is never requested as an image.
  const hasPoster = isArtwork(imageSource) && !imageError;
  return (
    <div
      style={{ color: tint }}
      className={cn(
        "tw:relative tw:grid tw:shrink-0 tw:place-items-center tw:overflow-hidden",
        hasPoster && "tw:bg-sunken",
        variants[variant].box,
        className,
      )}
    >
      {hasPoster && shouldLoadImage && (
        <img
          src={imageSource}
          alt={alt ?? t("eventPoster")}
          loading="lazy"
          data-event-poster={variant === "card" ? undefined : ""}
          onError={onImageError}
          className="tw:absolute tw:size-full tw:object-cover tw:transition-opacity tw:duration-300 tw:starting:opacity-0"
        />
      )}
      {!hasPoster && <PosterMark className="tw:absolute tw:inset-0" />}
      {(flagCancelled || flagPostponed) && (
        <span
          className={cn(
            "tw:pointer-events-none tw:absolute tw:-rotate-45 tw:text-center tw:font-bold tw:tracking-wide tw:text-ink",
            flagCancelled ? "tw:bg-danger-line" : "tw:bg-caution-line",
            variants[variant].ribbon,
          )}
        >
          {t(flagCancelled ? "ribbonCancelled" : "ribbonPostponed")}
        </span>
      )}
    </div>
  );
}
