import { apiClient } from "@/kernel/api/api-client";
import { flag, id, number, optional, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { useWrite } from "@/kernel/form/useWrite";
import { describeLogisticsFailure } from "@/workspace/describe-failure";
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";

/** A link by which a driver sees their day, or a hotel its rooming list, without signing in. */
const ShareLink = record({
  id,
  /** The page's address with its token, given only to whoever makes the link. */
  path: optional(text),
  label: optional(text),
  /** Null for a link that shows every trip. */
  driverName: optional(text),
  isActive: flag,
  expiresAt: text,
  viewCount: number,
  includeContacts: flag,
});
export type ShareLink = Infer<typeof ShareLink>;

export interface ShareLinkDraft {
  driverName?: string | null;
  includeContacts: boolean;
  expiresInDays: number;
}

type SharedPage = { kind: "driver_day" } | { kind: "rooming_list"; accommodationId: string };

/** The links to one kind of page, with the ways to make one and to turn one off. */
export function useShareLinks(eventId: string, page: SharedPage) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "logistics.links" });
  const path = `event/${eventId}/share-links`;
  const subject = { kind: page.kind, subject_id: "accommodationId" in page ? Number(page.accommodationId) : null };
  const shared = { refreshes: { path }, failure: describeLogisticsFailure };
  const links = useQuery(listQuery({ path, params: subject, of: ShareLink }));
  const share = useWrite({
    write: async ({ driverName = null, includeContacts, expiresInDays }: ShareLinkDraft, attempt) => {
      const body = { driver_name: driverName, include_contacts: includeContacts, expires_in_days: expiresInDays };
      return readAnswer(ShareLink, await apiClient.post(path, { ...subject, ...body }, attempt));
    },
    ...shared,
  });
  const revoke = useWrite({
    write: (link: ShareLink) => apiClient.post(`${path}/${link.id}/revoke`),
    success: t("turnedOff"),
    ...shared,
  });
  return { links, share, revoke };
}
