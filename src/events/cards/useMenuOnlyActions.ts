import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import type { EventListItem } from "@/kernel/events/event-list-item";
import type { MenuItem } from "@/kit/actions/CustomContextMenu";
import { buildQuickMenuItems } from "./card-menu";
import type { EventCardOffer } from "../useEventActions";

/** Everything that an event offers as one menu, where there is no room for buttons. */
export function useMenuOnlyActions(event: EventListItem, offer: EventCardOffer): MenuItem[] {
  const { t } = useTranslation("events");
  const navigate = useNavigate();
  const open = (path: string) => void navigate(path, { state: { eventData: event } });
  return buildQuickMenuItems(offer.buttons, offer.menuItems, t, open);
}
