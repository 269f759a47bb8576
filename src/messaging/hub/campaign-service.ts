import { useTranslation } from "react-i18next";
import { useLocation } from "react-router";
import { useGoOn } from "@/kernel/lists/useGoOn";
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer, readSaved } from "@/kernel/api/record";
import { listQuery, pagedQuery, recordQuery } from "@/kernel/cache/queries";
import { queryClient } from "@/kernel/cache/query-client";
import { useEvent, useIsUnpublished } from "@/kernel/events/event-query";
import { hasEventEnded, isEventCancelled } from "@/kernel/events/event-time";
import { useWrite, type Attempt } from "@/kernel/form/useWrite";
import { audienceOf, defaultAudienceFor, mayGoTo } from "../audience-rules";
import { blankDocument } from "../design-document";
import { holdersIn } from "../holders-address";
import { useMessagingPaths } from "./design-editor-slot";
import { messagingPath, toMessagingBody } from "./messaging-api";
import { CampaignPreflight, CampaignTransition, MessagingCampaign } from "./messaging-records";
import type { Channel, MessagingTemplate, Purpose } from "./messaging-records";
import type { CampaignDraft } from "./composer/campaign-draft";
import { contentOfTemplate, groupOfTemplate, purposeOfTemplate } from "./templates/template-rules";

export const campaignPath = (brandId: string, ...steps: string[]) => messagingPath(brandId, "campaigns", ...steps);

export const campaignsQuery = (brandId: string, eventId?: string) =>
  pagedQuery({ path: campaignPath(brandId), of: MessagingCampaign, params: eventId ? { event_id: eventId } : {} });
export const campaignQuery = (brandId: string, id: string) =>
  recordQuery({ path: campaignPath(brandId, id), of: MessagingCampaign });
export const preflightQuery = (brandId: string, id: string) =>
  recordQuery({ path: campaignPath(brandId, id, "preflight"), of: CampaignPreflight });
export const historyQuery = (brandId: string, id: string) =>
  listQuery({ path: campaignPath(brandId, id, "history"), of: CampaignTransition });

export const postForCampaign = async (path: string, body: object, attempt: Attempt) =>
  readAnswer(MessagingCampaign, await apiClient.post(path, toMessagingBody(body), attempt));

type CampaignStep = "send" | "schedule" | "cancel" | "reopen";

/** Gives the campaign as it is then, read again where the answer doesn't hold it. */
export async function takeStep(brandId: string, id: string, step: CampaignStep, body: object, attempt: Attempt) {
  const answer = await apiClient.post(campaignPath(brandId, id, step), toMessagingBody(body), attempt);
  return (
    readSaved(MessagingCampaign, answer, undefined) ??
    queryClient.fetchQuery({ ...campaignQuery(brandId, id), staleTime: 0 })
  );
}

/** Why fans who follow its links can't buy a ticket: the event's page isn't there, or sells nothing, or only to the invited. */
export function useLeadsNowhere(campaign: MessagingCampaign): string | false {
  const { eventId, audience, purpose, designDocument, body, smsBody } = campaign;
  const { t } = useTranslation("messaging");
  const { data: event } = useEvent(eventId);
  const isUnpublished = useIsUnpublished(eventId);
  if (isUnpublished) return !audience.type.endsWith("_team") && t("common:eventUnpublished");
  // A text has no group of fans without a ticket.
  const isToFans = ["brand_fans_not_attending", "brand_sms_subscribers"].includes(audience.type);
  // Last time's audience is told of the next show under last time's event, whose page its button then opens.
  const isOffer =
    isToFans || (purpose === "marketing" && JSON.stringify([designDocument, body, smsBody]).includes("{event_url}"));
  if (!isOffer || !event) return false;
  if (isEventCancelled(event)) return t("checks.cancelled");
  if (hasEventEnded(event)) return t("checks.endPassed");
  return !!event.flagInvitationsOnly && t("checks.invitationsOnly");
}

/** Creates a draft and opens it. */
export function useNewMessageActions(brandId: string, givenEventId = "") {
  const { t } = useTranslation("messaging", { keyPrefix: "newMessage" });
  const { brandPath, event } = useMessagingPaths(brandId);
  const basePath = givenEventId ? `/event/${givenEventId}/messaging` : brandPath;
  const { search } = useLocation();
  const goOn = useGoOn();
  const create = useWrite({
    write: ({ draft }: { draft: Partial<CampaignDraft>; askOrin?: boolean }, attempt) =>
      postForCampaign(campaignPath(brandId), draft, attempt),
    refreshes: { path: [campaignPath(brandId), messagingPath(brandId, "overview")] },
    failure: t("failed"),
    onSuccess: ({ id }, { askOrin }) => goOn(`${basePath}/campaigns/${id}${askOrin ? "?assist=design" : ""}`),
  });
  const holders = holdersIn(search);
  // What is news to the visitors of one performance is wrong for those of the others.
  const ofHolders = event?.hasTimeSlots && !event.isCalledOff ? "event_ticket_types" : holders;
  const addressed = (channel: Channel, purpose: Purpose, eventId: string) => ({
    channel,
    purpose,
    eventId,
    audience:
      ofHolders && purpose === "service"
        ? audienceOf(ofHolders)
        : defaultAudienceFor({ channel, purpose, hasEvent: !!eventId }),
  });
  // All who hold a ticket for what doesn't take place must hear of it, whatever else they agreed to.
  const usualPurpose = event?.isCalledOff || holders ? "service" : "marketing";
  return {
    isPending: create.isPending,
    blank(channel: Channel, { askOrin = false, group = "" } = {}) {
      const purpose = channel === "sms" ? "service" : usualPurpose;
      const draft =
        channel === "sms"
          ? { ...addressed(channel, purpose, givenEventId), name: t("defaultSmsName") }
          : {
              ...addressed(channel, purpose, givenEventId),
              name: t("defaultEmailName"),
              designDocument: blankDocument("content"),
            };
      // What Orin designs for an event to come offers its tickets.
      if (askOrin && event && purpose === "marketing" && !event.isOver)
        draft.audience = audienceOf("brand_fans_not_attending");
      if (group) draft.audience = audienceOf(group);
      return create({ draft, askOrin });
    },
    fromTemplate(template: MessagingTemplate) {
      const eventId = givenEventId || (template.event?.id ?? "");
      const group = groupOfTemplate(template, eventId) ?? holders;
      const draft = addressed(template.channel, purposeOfTemplate(template) ?? usualPurpose, eventId);
      // Those are the usual ones, or only some of them.
      if (group && group !== "event_all" && mayGoTo(draft, audienceOf(group))) draft.audience = audienceOf(group);
      return create({ draft: { ...draft, name: template.name, ...contentOfTemplate(template) } });
    },
  };
}
