import { cn } from "../cn";
import { wings, WINGS_CANVAS } from "../icons/wings";

/** The one picture for an event without a poster. It fills the box that its classes give it, in the text's colour. */
export function PosterMark({ className }: { className?: string }) {
  return (
    <span
      aria-hidden
      className={cn("tw:grid tw:place-items-center tw:bg-linear-to-br tw:from-current/8 tw:to-current/22", className)}
    >
      <svg viewBox={`0 -90 ${WINGS_CANVAS.width} ${WINGS_CANVAS.height}`} className="tw:w-3/5 tw:max-w-24">
        {wings.map(({ corner, lead, trail }) => (
          <path key={corner} d={lead + trail} fill="currentColor" opacity={corner.startsWith("t") ? 0.5 : 0.3} />
        ))}
      </svg>
    </span>
  );
}
