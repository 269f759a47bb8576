/*
 * Decides whether a user may open an event's website, explains why one can't be opened or made,
 * and creates it. `useEventSiteAccess` reads the lookup, `eventSiteMessage` turns such a lookup
 * into translation keys, and `useCreateEventSite` posts to the path that the lookup is read from.
 * Creation names that path among its refreshes, so that the lookup doesn't go on saying there is
 * no site.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { failureStatus } from "@/kernel/api/failures";
import { onlyTrue, trueUnlessDenied } from "@/kernel/api/fallback-fields";
import { optional, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { queryClient } from "@/kernel/cache/query-client";
import { recordQuery } from "@/kernel/cache/queries";
import type { Event } from "@/kernel/events/event";
import { useWrite } from "@/kernel/form/useWrite";
import { getEventRolePermissions } from "@/kernel/roles/event-permissions";
import { isRolloutFlagOn } from "@/kernel/rollout-flags";
import { useStaffView } from "@/kernel/session/staff-view";
import { useAppSelector } from "@/kernel/store/store";
import { inUsersLanguage } from "./in-users-language";
import { siteQuery, sitesPath } from "./site-queries";
import { Site } from "./site-records";

const eventSitePath = (eventId: string) => `events/${eventId}/site`;

/** An event's website, or whether it can have one. */
const EventSiteLookup = record({
  site: optional(Site),
  canCreate: trueUnlessDenied,
  eventSiteSupported: trueUnlessDenied,
  unsupportedReason: optional(text),
  denyReason: optional(text),
  platformName: optional(text),
  canManagePresets: onlyTrue,
});
export type EventSiteLookup = Infer<typeof EventSiteLookup>;

/** Who may open an event's website: those who run the event, once event websites have reached them, and our staff. */
export function useEventSiteAccess({ id: eventId, self }: Event) {
  const { effectiveStaff } = useStaffView(useAppSelector((state) => state.auth.realUser));
  const isManager = getEventRolePermissions(self?.role).isAdminOrOwner;
  const isRolledOut = isRolloutFlagOn("eventSites");
  const canOpen = effectiveStaff || (isRolledOut && isManager);
  // Nothing is requested until `canOpen` is true.
  const lookup = useQuery({
    ...recordQuery({ path: eventSitePath(eventId), of: EventSiteLookup }),
    enabled: canOpen,
  });
  // A failure without a status counts as 0 and leaves access standing, as does a 500; a 403 ends
  // it. Earlier `data` survives a failed re-read, so `lookup.data` alone doesn't show that access
  // has ended.
  const accessEnded = [401, 403, 410].includes(failureStatus(lookup.error) ?? 0);
  // A manager who can't open it is not staff either, so only the rollout is missing: that makes
  // "not yet" the right answer.
  return { canOpen, notAvailableYet: !canOpen && isManager, accessEnded, lookup };
}

/** Why an event's website can't be opened or made: a text below `eventSite`, with its values. */
export function eventSiteMessage(lookup: EventSiteLookup): [keys: string[], values: { platform: string }] | undefined {
  const { site, denyReason, unsupportedReason, eventSiteSupported, canCreate, platformName } = lookup;
  const say = (...keys: string[]): ReturnType<typeof eventSiteMessage> => [
    keys.map((key) => `eventSite.${key}`),
    { platform: site?.platformName || platformName || "" },
  ];
  // Denials are checked before the site, so a denied user gets a message even where a site exists.
  if (denyReason === "not_available_yet") return say("notAvailableYet");
  if (denyReason === "turned_off") return say("turnedOff");
  if (denyReason) return say("notAvailable");
  // An existing site needs no message, whatever `canCreate` says.
  if (site) return undefined;
  // The reason "x" gives `eventSite.unsupported.x`, then `eventSite.unsupported.other` as the
  // fallback for a reason that has no text.
  if (!eventSiteSupported || unsupportedReason)
    return say(`unsupported.${unsupportedReason || "other"}`, "unsupported.other");
  return canCreate ? undefined : say("cannotCreate");
}

export interface EventSiteStartRequest {
  start: "ai" | "blank";
  template_key?: string;
}

export function useCreateEventSite(eventId: string, brandId: string) {
  const { t } = useTranslation("websiteBuilder");
  return useWrite({
    write: async (request: EventSiteStartRequest, attempt) =>
      readAnswer(
        record({ site: Site, aiFill: Site.fields.aiFill }),
        await apiClient.post(eventSitePath(eventId), request, inUsersLanguage(attempt)),
      ),
    // The answer can carry `aiFill` beside the site, so it is folded into the cached record. The
    // `structuralSharing` of `siteQuery` then holds it through later reads until
    // `settings.ai_fill` is there.
    onSuccess: ({ site, aiFill }) =>
      queryClient.setQueryData(siteQuery(brandId, site.id).queryKey, { ...site, aiFill: site.aiFill ?? aiFill }),
    refreshes: { path: [eventSitePath(eventId), sitesPath(brandId)] },
    failure: t("eventSite.start.createFailed"),
  });
}
