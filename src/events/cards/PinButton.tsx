/*
 * Shows the star that pins or unpins an event. The look and aria-pressed follow event.pinned,
 * while the click and the busy state come from offer, so the button keeps no state of its own.
 */
import { useTranslation } from "react-i18next";
import type { EventListItem } from "@/kernel/events/event-list-item";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import type { EventCardOffer } from "../useEventActions";

export function PinButton({ event, offer }: { event: EventListItem; offer: EventCardOffer }) {
  const { t } = useTranslation("events");
  return (
    <Button
      variant="ghost"
      size="icon-compact"
      aria-label={t("eventCard.pin")}
      aria-pressed={!!event.pinned}
      data-confirms
      aria-disabled={offer.isPinning}
      onClick={offer.togglePin}
      className={event.pinned ? "tw:text-chart-6" : "tw:text-ink-faint"}
      startIcon={<Icon name={event.pinned ? "star-active" : "star"} size={16} />}
    />
  );
}
