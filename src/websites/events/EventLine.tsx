/*
 * Lays out one event as a row with its picture, name, time and place, an optional badge and the
 * caller's controls. Search results and the website's own events are both mapped to `ListedEvent`
 * first, so they look alike.
 */
import type { ReactNode } from "react";
import { useFormat } from "@/kernel/format/useFormat";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import { toPicture } from "../page/links";

export interface ListedEvent {
  id: string;
  name: string;
  /** On the clock at its venue. */
  startsAt: string;
  place: string;
  imageUrl: string;
}

/** An event in a list of the narrow panel, with its controls at the end. */
export function EventLine({ event, badge, children }: { event: ListedEvent; badge?: ReactNode; children?: ReactNode }) {
  // An empty `startsAt` is not formatted, and empty parts are filtered out before joining, so the
  // dot appears only between a time and a place that both exist.
  const format = useFormat();
  const { name, startsAt, place, imageUrl } = event;
  return (
    <div className="tw:flex tw:min-w-0 tw:grow tw:items-center tw:gap-3 tw:py-2">
      <InlineAvatar name={name} imageUrl={toPicture(imageUrl)} size={40} shape="rounded" ariaHidden />
      <div className="tw:flex tw:min-w-0 tw:grow tw:flex-col tw:items-start tw:gap-0.5">
        <span className="tw:font-medium tw:wrap-anywhere">{name}</span>
        <span className="tw:text-sm tw:text-ink-soft">
          {[startsAt && format.venueTime(startsAt), place].filter(Boolean).join(" · ")}
        </span>
        {badge}
      </div>
      {children}
    </div>
  );
}
