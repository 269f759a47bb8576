/*
 * Draws one calendar item as a small coloured box. An event and an offer become links to their
 * pages, while a hold becomes a button that hands its id to the caller. All three take their look
 * from lookOf and their text from ItemText, and holds and offers carry a badge as well.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { Badge } from "@/kit/badges/Badge";
import { useHoldTexts } from "../holds/useHoldTexts";
import type { VenueHold } from "../work/records";
import type { CalendarItem } from "./calendar-items";

interface CalendarItemButtonProps {
  item: CalendarItem;
  /** Where several spaces stand together. */
  namesSpace?: boolean;
  /** The space's. */
  colour?: string;
  brandId: string;
  onOpenHold: (holdId: string) => void;
}

/** Something that is on, as it stands in a day; it opens what it is about. */
export function CalendarItemButton({ item, brandId, ...rest }: CalendarItemButtonProps) {
  const { t } = useTranslation("venueOps");
  if (item.kind === "hold") return <HoldButton hold={item.hold} {...rest} />;
  if (item.kind === "event") {
    const { id, name } = item.event;
    return (
      <Link to={`/event/${id}`} title={name} {...lookOf("var(--tw-color-accent)")}>
        <ItemText>{t("calendar.eventItem", { name })}</ItemText>
      </Link>
    );
  }
  // Holds and events have returned above, so the item is narrowed to an offer here. A new kind
  // would need its own branch before this line.
  const { id, status, performerName: performer } = item.offer;
  return (
    <Link to={`/brand/${brandId}/event-operations/offers?offer=${id}`} title={performer} {...lookOf(rest.colour)}>
      <Badge size="small" variant="orin" className="tw:shrink-0" text={t(`offers.status.${status}`)} />
      <ItemText>{t("calendar.offerItem", { performer })}</ItemText>
    </Link>
  );
}

/**
 * The colour is set as the text colour, and the border and the tinted background take it from
 * currentColor. ItemText sets its own ink, so the words don't turn into the space's colour.
 * Without a colour the faint ink is used.
 */
const lookOf = (colour = "") => ({
  style: { color: colour || "var(--tw-color-ink-faint)" },
  className:
    "tw:flex tw:w-full tw:min-w-0 tw:flex-wrap tw:items-center tw:gap-x-1 tw:rounded-tag tw:border-l-2 tw:border-current tw:bg-[color-mix(in_oklab,currentColor_8%,white)] tw:py-0.5 tw:pr-1 tw:pl-1.5 tw:text-left tw:text-xs/5 tw:no-underline tw:hover:brightness-95 tw:pointer-coarse:min-h-10",
});

const ItemText = ({ children }: { children: ReactNode }) => (
  <span className="tw:line-clamp-2 tw:min-w-0 tw:font-medium tw:wrap-normal tw:text-ink tw:print:line-clamp-none">
    {children}
  </span>
);

/**
 * Just these two statuses have a variant of their own. The check in HoldButton narrows the status
 * to these keys, and any other gets the tertiary one.
 */
const BADGES = { confirmed: "success", challenged: "pending" } as const;

interface HoldButtonProps extends Omit<CalendarItemButtonProps, "item" | "brandId"> {
  hold: VenueHold;
}

function HoldButton({ hold, namesSpace, colour, onOpenHold }: HoldButtonProps) {
  const { t } = useTranslation("venueOps");
  const { rankText, spaceNameOf } = useHoldTexts();
  const { id, status, rank, holdFor } = hold;
  const spaceName = spaceNameOf(hold);
  // A confirmed hold no longer shows its place in the queue. A challenged one still shows its
  // rank, with the pending variant.
  const label = status === "confirmed" ? t("calendar.confirmed") : rankText(rank);
  return (
    <button
      type="button"
      title={holdFor}
      aria-label={t("calendar.holdAria", { label, holdFor, space: spaceName })}
      onClick={() => onOpenHold(id)}
      {...lookOf(colour)}
    >
      <Badge
        size="small"
        variant={status === "confirmed" || status === "challenged" ? BADGES[status] : "tertiary"}
        className="tw:shrink-0"
        text={label}
      />{" "}
      <ItemText>
        {holdFor}
        {namesSpace && spaceName && (
          <>
            {" "}
            <span aria-hidden>·</span> {spaceName}
          </>
        )}
      </ItemText>
    </button>
  );
}
