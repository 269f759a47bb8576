/*
 * Shows one event as a compact link with a line for its status and the section that was opened
 * last. The poster and the menu items come from hooks, while the offer gives the link its path and
 * is also what the menu is built from.
 */
import { useTranslation } from "react-i18next";
import type { EventListItem } from "@/kernel/events/event-list-item";
import { QuickEventLink } from "@/kit/actions/QuickEventLink";
import { EventStatusBadge } from "./cards/EventStatusBadge";
import type { EventCardOffer } from "./useEventActions";
import { useMenuOnlyActions } from "./cards/useMenuOnlyActions";
import { usePoster } from "./usePoster";

/** The pages whose menu entry is called otherwise than their address. */
const TITLES: Record<string, string> = {
  budget: "workspace",
  checkin: "check-in",
  contact: "contacts",
  embeds: "website-embeds",
  faq: "faqs",
  management: "workspace",
  membership: "memberships",
  nft: "settings",
  notes: "internal-notes",
  payment: "payments",
  seating: "seat-map",
  site: "event-site",
};

interface HomeEventCardProps {
  event: EventListItem;
  offer: EventCardOffer;
  lazyLoadDelay?: number;
}

/** The home's compact card: all of its actions are in its menu. */
export function HomeEventCard({ event, offer, lazyLoadDelay }: HomeEventCardProps) {
  const { t } = useTranslation("events");
  const poster = usePoster(event, lazyLoadDelay);
  const menuItems = useMenuOnlyActions(event, offer);
  const { lastSection: word } = event;
  // An address without an entry in TITLES is looked up as it stands: "faq" becomes "faqs", but
  // "orders" stays "orders". A word that has no title gives an empty text instead of its raw key,
  // and the line below then leaves the section out.
  const section = word && t(`nav:titles.${TITLES[word] ?? word}`, { defaultValue: "" });
  return (
    <QuickEventLink
      event={event}
      redirectPath={offer.path}
      isBrandLinked={offer.isBrandLinked}
      actionsProps={{ menuItems }}
      {...poster}
    >
      <p className="tw:mt-0.5 tw:flex tw:flex-wrap tw:items-center tw:gap-x-2 tw:text-xs tw:text-ink-faint">
        <EventStatusBadge event={event} className="tw:shrink-0" />
        {section && <span>{t("eventCard.lastOpenedSection", { section })}</span>}
      </p>
    </QuickEventLink>
  );
}
