/*
 * Shows the photo card for the pass that the token in the address belongs to, and leaves loading,
 * failure and closed links to TokenPage.
 */
import { useParams } from "react-router";
import { passesApi } from "@/people/passes-api";
import { usePassesLabels } from "@/people/usePassesLabels";
import { TokenPage } from "../TokenPage";
import { PhotoCard } from "./PhotoCard";

/** Somebody adds the photo for their own pass. */
export function PassPhotoPage() {
  const { t } = usePassesLabels();
  const { token = "" } = useParams();
  return (
    <TokenPage
      link={passesApi.view(token)}
      width={520}
      keepsLastPage
      hasNoRetry
      texts={{
        loading: t("photoPage.loading"),
        failed: [t("errors.loadTitle"), t("photoPage.loadError")],
        notFound: [t("photoPage.notFoundTitle"), t("photoPage.notFoundBody")],
        // The state isn't looked at: whatever closed the link, the visitor reads the same words.
        closed: () => [t("photoPage.expiredTitle"), t("photoPage.expiredBody")],
      }}
    >
      {(page) => <PhotoCard token={token} page={page} />}
    </TokenPage>
  );
}
