import { getWhiteLabelConfig, type WhiteLabelEntry } from "@/kernel/frame/white-label";
import { useAppSelector } from "@/kernel/store/store";
import { buildPublicEventUrl } from "@/kernel/events/event";

/** The domain's white-label settings of the event forms. */
export const eventFormConfig = (): WhiteLabelEntry =>
  getWhiteLabelConfig()["/event/:id/details"]?.children?.EventForm ?? {};

/** What stands before the slug in the address of an event, or of one of its alternative views. */
export function eventUrlPrefix(field: "EventUrlRow" | "EventUrlField" = "EventUrlRow"): string {
  const configured = eventFormConfig().children?.[field]?.behavior?.eventUrl;
  return typeof configured === "string" ? configured : buildPublicEventUrl({});
}

export function venueFlagsConfig() {
  const node = eventFormConfig().children?.EventVenue?.children?.EventVenueFlags ?? {};
  const settings: Record<string, unknown> = { ...node, ...node.behavior, ...node.appearance };
  return {
    showApplyTax: !!settings.showApplyTax,
    hideDisabledAccess: !!settings.hideDisabledAccess,
    hideRsvpInformation: !!settings.hideSendAlternativeInformationForRSVPs,
    hideToggleLabel: node.messages?.hideToggleLabel,
  };
}

export const useIsVlDomain = (): boolean => useAppSelector((state) => state.shared.isVlDomain);
