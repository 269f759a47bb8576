import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { Button, type ButtonProps } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { useHoldTexts } from "../holds/useHoldTexts";
import type { VenueHold } from "../records";
import { useVenueWork } from "../venue-work";
import type { CalendarItem } from "./calendar-items";

const LOOK = {
  variant: "ghost",
  size: "xxs",
  fullWidth: true,
  className: "tw:min-w-0 tw:grid-cols-[minmax(0,1fr)] tw:justify-items-start tw:px-1 tw:pointer-coarse:min-h-9",
} satisfies Partial<ButtonProps>;

const LINE = "tw:flex tw:w-full tw:min-w-0 tw:items-center tw:gap-1 tw:text-left";

interface CalendarItemButtonProps {
  item: CalendarItem;
  /** Where several spaces stand together. */
  namesSpace?: boolean;
  /** The space's. */
  colour?: string;
}

export function CalendarItemButton({ item, namesSpace, colour }: CalendarItemButtonProps) {
  const { t } = useTranslation("venueOps");
  const { brandId } = useVenueWork();
  if (item.kind === "hold") return <HoldButton hold={item.hold} namesSpace={namesSpace} colour={colour} />;
  if (item.kind === "event") {
    const { id, name } = item.event;
    return (
      <Button as={Link} to={`/event/${id}`} title={name} {...LOOK}>
        <span className="tw:block tw:max-w-full tw:truncate">{t("calendar.eventItem", { name })}</span>
      </Button>
    );
  }
  const { id, status, performerName: performer } = item.offer;
  return (
    <Button as={Link} to={`/brand/${brandId}/event-operations/offers?offer=${id}`} title={performer} {...LOOK}>
      <span className={LINE}>
        <Badge size="small" variant="orin" className="tw:shrink-0" text={t(`offers.status.${status}`)} />
        <span className="tw:truncate">{t("calendar.offerItem", { performer })}</span>
      </span>
    </Button>
  );
}

const VARIANTS = { confirmed: "success", challenged: "pending" } as const;

interface HoldButtonProps extends Pick<CalendarItemButtonProps, "namesSpace" | "colour"> {
  hold: VenueHold;
}

function HoldButton({ hold, namesSpace, colour }: HoldButtonProps) {
  const { t } = useTranslation("venueOps");
  const { open } = useOpenRecord("hold");
  const { rankText } = useHoldTexts();
  const { id, status, rank, holdFor, spaceName } = hold;
  const label = status === "confirmed" ? t("calendar.confirmed") : rankText(rank);
  return (
    <Button
      title={holdFor}
      aria-label={t("calendar.holdAria", { label, holdFor, space: spaceName })}
      onClick={() => open(id)}
      {...LOOK}
      style={{ borderLeft: `3px solid ${colour || "transparent"}` }}
    >
      <span className={LINE}>
        <Badge
          size="small"
          variant={status === "confirmed" || status === "challenged" ? VARIANTS[status] : "tertiary"}
          className="tw:shrink-0"
          text={label}
        />
        <span className="tw:truncate">{[holdFor, namesSpace && spaceName].filter(Boolean).join(" · ")}</span>
      </span>
    </Button>
  );
}
