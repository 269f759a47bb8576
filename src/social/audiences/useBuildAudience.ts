/*
 * Returns a write that posts to the audience's build path and reads the answer as a
 * `SocialAudience`, naming the list path as what to refresh.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer } from "@/kernel/api/record";
import { useWrite } from "@/kernel/form/useWrite";
import { changeAtOnce } from "../change-at-once";
import { audiencesPath, SocialAudience } from "./audience";

/** Has the server find an audience's fans. It shows as being built at once. */
export function useBuildAudience(brandId: string) {
  const { t } = useTranslation("socialAudiences");
  const path = audiencesPath(brandId);
  return useWrite({
    write: (id: number, attempt) =>
      changeAtOnce(
        {
          path,
          id,
          // Copies the row instead of mutating it, so whoever holds the former object still has
          // the former status.
          change: (row: SocialAudience): SocialAudience => ({ ...row, status: "building" }),
          of: SocialAudience,
        },
        async () => readAnswer(SocialAudience, await apiClient.post(`${path}/${id}/build`, undefined, attempt)),
      ),
    refreshes: { path },
    failure: t("toast.buildFailed"),
  });
}
