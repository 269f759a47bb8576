import { useQuery } from "@tanstack/react-query";
import { toSnakeCase } from "@/kernel/api/record";
import { toServerId } from "@/kernel/api/server-id";
import { listQuery, recordQuery } from "@/kernel/cache/queries";
import { MessagingDesign, MessagingSettings, type CampaignAudience } from "./messaging-records";

/** A path of the brand's messaging family. `refreshes: { path: messagingPath(brandId) }` reads all of the hub again. */
export const messagingPath = (brandId: string, ...steps: string[]): string =>
  [`brands/${brandId}/messaging`, ...steps.map(encodeURIComponent)].join("/");

/** The keys of what is read by POST. They lie outside the family's paths, as no write makes them stale. */
export const messagingKeys = {
  audienceEstimate: (brandId: string, input: string) => ["messaging", brandId, "estimate", input],
  render: (brandId: string, hash: string, preheader: string) => ["messaging", brandId, "render", hash, preheader],
};

/** Only the choices that the audience's type uses. */
const writeAudience = ({ type, ticketTypeIds, addOnIds, emails }: CampaignAudience) => ({
  type,
  ...(type === "event_ticket_types" && { ticket_type_ids: ticketTypeIds.map(toServerId) }),
  ...(type === "event_addon_holders" && { add_on_ids: addOnIds.map(toServerId) }),
  ...(type === "event_specific_emails" && { emails }),
});

/** The body that writes the given fields of a campaign, an automation or a template. An empty id is null. */
export function toMessagingBody(input: { audience?: CampaignAudience } & object): Record<string, unknown> {
  function valueOf(name: string, value: unknown) {
    if (typeof value !== "string" || !name.endsWith("Id")) return value;
    // A design's id is a text.
    return name === "eventId" || name === "seriesId" ? toServerId(value) : value || null;
  }
  const values = Object.entries<unknown>(input).map(([name, value]) => [name, valueOf(name, value)]);
  return toSnakeCase({
    ...Object.fromEntries(values),
    ...(input.audience && { audience: writeAudience(input.audience) }),
  });
}

export const designListQuery = (brandId: string) =>
  listQuery({ path: messagingPath(brandId, "designs"), of: MessagingDesign });
export const useDesignList = (brandId: string) => useQuery(designListQuery(brandId));

export const useMessagingSettings = (brandId: string) =>
  useQuery(recordQuery({ path: messagingPath(brandId, "settings"), of: MessagingSettings }));
