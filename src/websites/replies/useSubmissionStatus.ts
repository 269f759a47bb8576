/*
 * Gives a component one function that sets a reply's status, and a flag while that runs.
 * useSiteWrite gets the write, the path to refresh and the two messages; within the write,
 * changeAtOnce pairs the change of the cached rows with the request to the server.
 */
import { useTranslation } from "react-i18next";
import { changeAtOnce } from "@/social/change-at-once";
import { useSiteWrite } from "../saving/useSiteWrite";
import { submissionsPath } from "../sites/site-queries";
import type { SiteSubmission } from "../sites/site-records";
import { WebsiteBuilderService } from "../sites/website-builder-service";

type Status = SiteSubmission["status"];

/** Sorts form replies into new, read, archived and spam. Lists show it at once. */
export function useSubmissionStatus(brandId: string, siteId: string) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "submissions" });
  const path = submissionsPath(brandId, siteId);
  const write = useSiteWrite({
    brandId,
    siteId,
    kind: "submissions",
    write: ({ id, changes: { status } }: { id: string; changes: { status: Status } }, attempt) =>
      changeAtOnce(
        {
          path,
          id,
          change: (reply: SiteSubmission) => ({ ...reply, status }),
          // With the filter "new", a reply set to "read" no longer belongs; a list without a
          // status filter keeps it.
          belongs: (reply, filters) => !filters.status || filters.status === reply.status,
        },
        async () => void (await WebsiteBuilderService.updateSubmissionStatus(brandId, siteId, id, status, attempt)),
      ),
    refreshes: { path },
    success: t("toasts.updated"),
    failure: t("errors.updateFailed"),
  });
  return {
    // The `id` and `changes` shape is what isChange looks for, so finishWrite can tell that a
    // newer status replaces an older failed one.
    updateStatus: (id: string, status: Status) => write.start({ id, changes: { status } }),
    isPending: write.isPending,
  };
}
